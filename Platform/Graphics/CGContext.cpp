/*
 * Draws with Qt's painter into a stack of pictures, the layers, of which the last receives what is
 * painted. Each layer has a stack of states with transform, clip and blend mode. Shapes go through
 * paint(), which applies the transform, or through paintPixels() if they are already in pixels of
 * the whole picture. Clips that aren't plain rectangles keep a copy of what was there, and mix it
 * back when their state ends; so each saveGState() needs its restoreGState(), and each layer its
 * end. paintCount_ tells whether anything was painted in between.
 */
#include "Platform/Graphics/CGContext.h"

#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <utility>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/KeptShapes.h"
#include "Platform/Graphics/PictureMemory.h"
#include "Platform/Graphics/QtRuntime.h"
#include "Platform/Graphics/ResizedPicture.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/Graphics/ScrollingPixels.h"

namespace CorvinaKit {

namespace {

constexpr CGFloat longestSide = 16384;  // of a picture, in pixels
constexpr CGFloat imprecision = 0.001;  // of places, in pixels
constexpr int manyPixels = 500'000;  // worth several threads

// One for each thread, so a context made current on one isn't seen by another.
thread_local CGContext* current = nullptr;

QRectF qRect(const CGRect& rect) { return {rect.minX(), rect.minY(), rect.width(), rect.height()}; }
// At other scales than 1 and 2, edges between two pixels lie a little beside them. There, what is below would show, and
// what lies beside would count, too.
CGRect withoutImprecision(const CGRect& pixels) {
  const auto edge = [](CGFloat place) {
    const auto whole = std::round(place);
    // 10.0004 becomes 10, while 10.3 is a real place within a pixel and stays.
    return std::abs(place - whole) < imprecision ? whole : place;
  };
  const auto x = edge(pixels.minX()), y = edge(pixels.minY());
  return {x, y, edge(pixels.maxX()) - x, edge(pixels.maxY()) - y};
}
CGRect allPixelsOf(const CGRect& rect) { return withoutImprecision(rect).integral(); }
QRect wholePixels(const CGRect& rect) { return qRect(allPixelsOf(rect)).toRect(); }
// Halfway between two, a rounding error would decide, and another one after the page has been scrolled.
CGFloat nearestPixel(CGFloat place) { return std::floor(place + 0.5 + imprecision); }
CGRect onWholePixels(const CGRect& rect) {
  const auto x = nearestPixel(rect.minX()), y = nearestPixel(rect.minY());
  // The size comes from the rounded edges, not from a rounded width: rectangles that share an edge
  // still share it afterwards.
  return {x, y, nearestPixel(rect.maxX()) - x, nearestPixel(rect.maxY()) - y};
}
// The painter cuts on whole pixels. If an edge lies within one, that pixel would only be tinted.
QRectF everywhereIn(const CGRect& clip) { return qRect(clip.insetBy(-1, -1)); }
QTransform qTransform(const CGAffineTransform& transform) {
  return {transform.a, transform.b, transform.c, transform.d, transform.tx, transform.ty};
}

QPainter::CompositionMode compositionMode(CGBlendMode mode) {
  switch (mode) {
    case CGBlendMode::normal:
      return QPainter::CompositionMode_SourceOver;
    case CGBlendMode::sourceIn:
      return QPainter::CompositionMode_SourceIn;
    case CGBlendMode::destinationIn:
      return QPainter::CompositionMode_DestinationIn;
    case CGBlendMode::destinationOut:
      return QPainter::CompositionMode_DestinationOut;
    case CGBlendMode::plusLighter:
      return QPainter::CompositionMode_Plus;
    case CGBlendMode::plusDarker:
      return QPainter::CompositionMode_Multiply;
  }
  return QPainter::CompositionMode_SourceOver;
}

QImage filled(QImage picture, Qt::GlobalColor color) {
  picture.fill(color);
  return picture;
}
// At least one pixel, since a painter can't begin on a picture without any.
QImage emptyPicture(const QSize& size) { return filled(newPicture(size.expandedTo({1, 1})), Qt::transparent); }

void prepare(QPainter& painter) {
  // To be repeated after each begin(), which resets the painter's hints.
  painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
}

// Some rows at a time: to blend higher pictures, Qt starts several threads and waits for them, which only pays for
// large ones.
void drawPixels(QPainter& painter, QPoint at, const QImage& picture, const QRect& part) {
  constexpr int fewRows = 64;
  // A picture of 1000 × 400 pixels is below the limit and is drawn in seven strips, the last 16
  // rows high.
  const int rows = part.width() * part.height() < manyPixels ? fewRows : part.height();
  for (int row = 0; row < part.height(); row += rows)
    painter.drawImage(at + QPoint(0, row), picture,
                      QRect(part.left(), part.top() + row, part.width(), std::min(rows, part.height() - row)));
}

// The rasteriser crashes at endless numbers.
bool arePaintable(std::initializer_list<CGFloat> numbers) {
  // Refuses what isn't a number, too, as any comparison with it is false.
  return std::ranges::all_of(numbers, [](CGFloat number) { return std::abs(number) < 1e9; });
}

// How much of a row is shown in so many pixels. Qt begins where the picture is cut, and cuts the step from pixel to
// pixel to a 65536th: unless it is such a one anyway, parts of a scaled picture differ from the whole.
double widthInSteps(int width, double pixels) {
  constexpr double parts = 65536, hair = 1e-4;  // more than rounding errors
  // 100 pixels shown in 300 would advance by 21845.33 parts each. Rounded down to 21845, they
  // cover 99.9985 pixels of the source, and each step is the same wherever the picture is cut.
  const double step = std::floor(width / pixels * parts + hair);
  // The hair keeps the step from being rounded down once more, and the minimum keeps it from
  // reaching beyond the picture. Below one pixel, or one part, the whole width is used.
  return pixels >= 1 && step >= 1 ? std::min((step + hair) / parts * pixels, double(width)) : width;
}

// Locations from 0 to 1, rising, and where these two lie between the original start and end.
struct Stops {
  QGradientStops stops{};
  CGFloat first = 0, last = 1;
};

Stops sortedStops(const CGGradient& gradient) {
  std::vector<std::pair<CGFloat, QColor>> stops;
  auto count = gradient.colors.size();
  for (std::size_t i = 0; i < count; ++i) {
    // Colours without a location are spread evenly by their index: three of them lie at 0, 0.5 and
    // 1.
    auto location = i < gradient.locations.size() ? gradient.locations[i] : count > 1 ? i / (count - 1.0) : 0;
    if (arePaintable({location})) stops.emplace_back(location, qColor(gradient.colors[i]));
  }
  if (stops.empty()) return {};
  // Stable, because two colours at one place form a hard edge, whose sides must not be swapped.
  std::ranges::stable_sort(stops, {}, &std::pair<CGFloat, QColor>::first);

  constexpr CGFloat hardEdge = 1e-6;  // two stops at one place would replace each other
  // The last is kept a little beyond the first, so that a single stop, or several at one place,
  // neither divides by zero below nor gives a line without length.
  Stops result{.first = stops.front().first, .last = std::max(stops.back().first, stops.front().first + hardEdge)};
  CGFloat previous = -hardEdge;
  for (auto& [location, color] : stops) {
    // Locations 0.2, 0.6, 0.6 and 1 become 0, 0.5, 0.500001 and 1. Starting one hair below 0 lets
    // the first one be 0.
    previous = std::max((location - result.first) / (result.last - result.first), previous + hardEdge);
    result.stops.append({std::min(previous, 1.0), color});
  }
  return result;
}

// The rows of the box, with those of two pictures whose pixels for it begin at `start`.
template <class Write>
void forEachRow(QImage& picture, const QRect& box, CGPoint start, const CGImage& first, const CGImage& second,
                Write write) {
  const auto inside = box.intersected(picture.rect());
  // What the box loses at the picture's left or top edge is skipped in the sources as well: a box
  // that begins at -5 reads from five pixels further on.
  const int x = int(start.x) + inside.x() - box.x(), y = int(start.y) + inside.y() - box.y();
  const auto rowOf = [](const CGImage& image, int x, int y) {
    return reinterpret_cast<const std::uint32_t*>(image.qImage().constScanLine(y)) + x;
  };
  for (int row = 0; row < inside.height(); ++row)
    write(reinterpret_cast<std::uint32_t*>(picture.scanLine(inside.y() + row)) + inside.x(), rowOf(first, x, y + row),
          rowOf(second, x, y + row), std::size_t(inside.width()));
}

CGFloat scaleOf(const CGAffineTransform& transform) {
  // The root of the change in area: mirroring doesn't matter, and 2 by 8 counts as 4.
  return std::sqrt(std::abs(transform.a * transform.d - transform.b * transform.c));
}

}

struct CGContext::State {
  // Where a clip isn't a rectangle. The painter's own clip paths become rectangles, and lose their soft edges, where
  // all rows that are seen reach equally far: parts of a picture would differ from the whole.
  struct Cut {
    QRect place{};  // in the picture of the layer
    QImage before{}, inside{};  // what was there, and white for what may change
    long paintCount = 0;  // at that time
  };
  CGAffineTransform transform{};  // from points to pixels of the whole picture
  CGRect clip{};  // a box around it, in such pixels
  std::vector<Cut> cuts{};  // not those of the states around it
  CGColor fillColor{};
  CGBlendMode blendMode = CGBlendMode::normal;
};

// A painter and the picture it paints on. The painter is declared after the picture and so is
// destroyed before it. It points at the member, not at the constructor's parameter of the same
// name, and layers are therefore held by reference and never copied.
struct CGContext::Layer {
  Layer(QImage picture, QPoint origin, State state) : picture(std::move(picture)), origin(origin), states{state} {
    painter.begin(&this->picture);
    prepare(painter);
  }
  void show(QImage pixels) {
    // Beginning anew forgets the painter's clip and its saved states, so the callers do this only
    // while the layer has a single state.
    painter.end();
    picture = std::move(pixels);
    painter.begin(&picture);
    prepare(painter);
  }
  QImage picture;
  QPoint origin;
  std::vector<State> states;
  QPainter painter;  // keeps the clip
};

void CGContext::init(CGSize size, CGFloat scale, bool isOpaque, const CGContext* last) {
  startQt();
  auto pixels = [&](CGFloat length) {
    const auto count = pixelsIn(length, scale, FloatingPointRoundingRule::up);
    // Limited before it becomes an int. Nothing, less than nothing and what isn't a number give
    // one pixel.
    return count > 1 ? int(std::min(count, longestSide)) : 1;
  };
  const QSize all(pixels(size.width), pixels(size.height));
  const bool isAsLarge = last && last->memory_ && last->memory_->hasRoomFor(all);
  memory_ = isAsLarge ? last->memory_ : std::make_shared<PictureMemory>(all);
  // Filled in any case, since shared memory may still hold what the last context painted.
  layers_ = {std::make_shared<Layer>(
      filled(PictureMemory::picture(memory_, all), isOpaque ? Qt::white : Qt::transparent), QPoint(),
      State{.transform = CGAffineTransform::scale(scale, scale), .clip = CGRect(0, 0, all.width(), all.height())})};
}

CGContext::State& CGContext::state() const { return layers_.back()->states.back(); }

void CGContext::saveGState() {
  layers_.back()->states.push_back(state());
  layers_.back()->painter.save();
  // The copy starts without cuts: those of the outer state are to be mixed back when that one
  // ends, not twice.
  state().cuts.clear();
}

void CGContext::restoreGState() {
  // The first state belongs to the layer itself, so one call too many does nothing.
  if (layers_.back()->states.size() == 1) return;
  // While the state is still there, as its cuts are read from it.
  putBackOutside();
  layers_.back()->states.pop_back();
  layers_.back()->painter.restore();
}

void CGContext::concatenate(const CGAffineTransform& transform) {
  // The new transform acts first: after a scale of 2, moving by 10 points puts the origin at pixel
  // 20.
  state().transform = transform.concatenating(state().transform);
}

void CGContext::narrowClip(const CGRect& box) {
  auto clip = state().clip.intersection(box);
  state().clip = clip.isNull() ? CGRect() : clip;
}

void CGContext::clipToPixels(const CGRect& box) {
  narrowClip(box);
  auto& [picture, origin, states, painter] = *layers_.back();
  // The painter counts from the corner of its layer's picture, the state from that of the whole
  // one. The state keeps the exact box, the painter gets whole pixels.
  painter.setClipRect(wholePixels(box).translated(-origin), Qt::IntersectClip);
}

void CGContext::prepareForMoves() {
  // The work gets a weak reference and the size, so it doesn't keep the context alive; the block
  // it returns looks again whether the context is still there.
  DispatchQueue::main().performBeside([self = weak(this), size = layers_.front()->picture.size()]() -> Block {
    if (self.expired()) return [] {};  // a window that changes its size has a new picture in each frame
    const Ref<ScrollingPixels> pixels = ScrollingPixels::forSize(size);
    return [self, pixels] {
      const auto context = self.lock();
      if (context && pixels) context->take(pixels);
    };
  });
}

void CGContext::take(const Ref<ScrollingPixels>& pixels) {
  auto& layer = *layers_.front();
  // show() would lose the clips of open states, so the context then keeps the picture it has.
  if (layer.states.size() > 1) return;
  auto picture = pixels->picture();
  // Copies the bytes as one block, for which both pictures need the same size and row length.
  std::memcpy(picture.bits(), layer.picture.constBits(), std::size_t(picture.sizeInBytes()));
  scrolling_ = pixels;
  layer.show(std::move(picture));
  // The picture has left this memory, and a context made after this one finds none to take over.
  memory_ = nullptr;
}

void CGContext::movePixels(const CGRect& within, int right, int down) {
  auto& layer = *layers_.front();
  const auto box = wholePixels(within).intersected(layer.picture.rect());
  // The quick way only goes up or down, and ends in show(), hence no open states.
  if (right == 0 && layer.states.size() == 1 && scrolling_ && scrolling_->isQuickFor(box, down)) {
    scrolling_->move(box, down);
    return layer.show(scrolling_->picture());
  }
  putBack(within);
  auto& picture = layer.picture;
  // Only pixels whose source is in the box as well are moved. With 100 rows and 30 down, rows 30
  // to 99 come from 0 to 69, and the first 30 keep their old pixels until they are painted.
  const auto to = box.intersected(box.translated(right, down));
  const auto stride = picture.bytesPerLine();
  constexpr int pixel = 4;
  auto* first = picture.bits() + to.left() * pixel;
  for (int i = 0; i < to.height(); ++i) {
    const int row = down > 0 ? to.bottom() - i : to.top() + i;  // none is overwritten before it has moved
    // memmove, because source and target overlap within a row when the move is sideways.
    std::memmove(first + row * stride, first + (row - down) * stride - right * pixel, std::size_t(to.width()) * pixel);
  }
}

// Before anything is painted or read there.
void CGContext::putBack(const CGRect& at) const {
  if (scrolling_) scrolling_->putBackFor(wholePixels(at));
}

Ref<CGImage> CGContext::pixels(const CGRect& box) const {
  putBack(box);
  return make<CGImage>(copied(layers_.front()->picture, wholePixels(box)));
}

void CGContext::setPixels(const CGRect& box, const CGImage& picture) {
  putBack(box);
  // Written straight into the lowest layer: transform, clip and blend mode don't count, and
  // paintCount_ doesn't rise. The picture is passed twice because the helper wants two; the second
  // is ignored.
  forEachRow(layers_.front()->picture, wholePixels(box), {}, picture, picture,
             [](std::uint32_t* to, const std::uint32_t* from, const std::uint32_t*, std::size_t count) {
               std::copy_n(from, count, to);
             });
}

void CGContext::mixPixels(const CGRect& box, const CGImage& first, const CGImage& second, CGFloat share,
                          CGPoint start) {
  putBack(box);
  forEachRow(layers_.front()->picture, wholePixels(box), start, first, second,
             [=](std::uint32_t* to, const std::uint32_t* from, const std::uint32_t* others, std::size_t count) {
               // The namespace is needed, as the method hides the function of that name. A share
               // of 0 leaves the first picture, 1 the second.
               CorvinaKit::mixPixels(to, from, others, count, share);
             });
}

void CGContext::clip(const CGRect& to) {
  auto& transform = state().transform;
  // A turned rectangle is no longer one in pixels, and is clipped as a path with soft edges.
  if (transform.b != 0 || transform.c != 0) return clip(CGPath::rect(to));
  narrowClip(transform.apply(to));
  auto& [picture, origin, states, painter] = *layers_.back();
  // The state keeps the exact clip and the painter the nearest whole pixels, so plain clips have
  // no soft edges and need no cut.
  painter.setClipRect(qRect(onWholePixels(state().clip)).toRect().translated(-origin), Qt::IntersectClip);
}

void CGContext::clip(const CGPath& to) {
  const auto path = to.applying(state().transform);
  const auto box = path.boundingBox();
  // An outline with endless edges can't be drawn, so nothing is shown from here on.
  if (!arePaintable({box.minX(), box.minY(), box.maxX(), box.maxY()})) return clipToPixels({});
  clipToPixels(allPixelsOf(box));
  cut(state().clip, path.painterPath());
}

void CGContext::clip(const CGRect& to, const CGCornerRadii& radii, CGCornerCurve curve) {
  if (radii == CGCornerRadii()) return clip(to);
  const auto& transform = state().transform;
  // One factor must fit all radii, and corners must stay where they are: turned, mirrored or
  // unevenly scaled ones take the general way.
  if (transform.b != 0 || transform.c != 0 || transform.a != transform.d || transform.a <= 0)
    return clip(CGPath::roundedRect(to, radii, curve));
  clip(to);
  const auto scale = transform.a;
  // Rounded as clip() has just done it, so the corners meet the straight edges.
  const auto box = onWholePixels(transform.apply(to));
  const CGCornerRadii inPixels{radii.topLeft * scale, radii.topRight * scale, radii.bottomLeft * scale,
                               radii.bottomRight * scale};
  const auto outline = CGPath::roundedRect(box, inPixels, curve).painterPath();
  // Only the rows with corners are put back.
  constexpr CGFloat continuousReach = 1.3;  // how many radii such curves begin before the corner
  const auto radius = std::max({0., inPixels.topLeft, inPixels.topRight, inPixels.bottomLeft, inPixels.bottomRight});
  const auto reach = std::min(std::ceil(radius * continuousReach), std::ceil(box.height() / 2));
  // With 100 rows and a radius of 10, the cuts take rows 0 to 13 and 87 to 100, and those between
  // need no copy. With 21 rows and a radius of 20, the reach is 11 and the second cut gets the
  // other 10, so the two never overlap.
  const auto lower = std::max(reach, box.height() - reach);
  cut({box.minX(), box.minY(), box.width(), reach}, outline);
  cut({box.minX(), box.minY() + lower, box.width(), box.height() - lower}, outline);
}

void CGContext::clip(const CGRect& to, const CGImage& mask) {
  clip(to);
  cut(state().clip, [&](QPainter& painter) {
    // Turned upside down as in draw(): the first row of the mask lies at maxY.
    painter.setTransform(
        qTransform(CGAffineTransform{1, 0, 0, -1, to.minX(), to.maxY()}.concatenating(state().transform)), true);
    painter.drawImage(QRectF(0, 0, to.width(), to.height()), mask.qImage());
    painter.resetTransform();
    // Keeps the alpha of the mask and replaces its colours by white. The transform is reset
    // before, so that the viewport covers the whole picture.
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(painter.viewport(), Qt::white);
  });
}

void CGContext::cut(const CGRect& pixels, const QPainterPath& to) {
  cut(pixels, [&](QPainter& painter) {
    if (isWorthKeeping(to)) return paintKeptShape(painter, to, {1, 1, 1}, pixels);
    painter.fillPath(to, Qt::white);
  });
}

void CGContext::cut(const CGRect& pixels, const std::function<void(QPainter&)>& drawInside) {
  const auto visible = pixels.intersection(state().clip);
  if (visible.isEmpty()) return;
  // Scrolled pixels must be in place before they are copied.
  putBack(visible);
  const auto& layer = *layers_.back();
  const auto place = wholePixels(visible).translated(-layer.origin).intersected(layer.picture.rect());
  if (place.isEmpty()) return;
  // Remembers the pixels as they are now, with the count by which putBackOutside() sees whether
  // they were painted on since.
  State::Cut next{place, copied(layer.picture, place), emptyPicture(place.size()), paintCount_};
  QPainter painter(&next.inside);
  prepare(painter);
  // Lets `drawInside` use pixels of the whole picture, though this one only begins at `place`.
  painter.translate(-layer.origin - place.topLeft());
  drawInside(painter);
  painter.end();
  state().cuts.push_back(std::move(next));
}

void CGContext::putBackOutside() {
  auto& picture = layers_.back()->picture;
  auto& cuts = state().cuts;
  // From the last to the first: a later cut was copied when the earlier ones were already there,
  // and so has to be undone before them.
  for (; !cuts.empty(); cuts.pop_back()) {
    const auto& [place, before, inside, countBefore] = cuts.back();
    if (paintCount_ == countBefore) continue;
    for (int row = 0; row < place.height(); ++row) {
      auto* pixels = reinterpret_cast<std::uint32_t*>(picture.scanLine(place.y() + row)) + place.x();
      // Where `inside` is opaque, what was painted stays; where it is empty, the old pixel
      // returns; on a soft edge with half the alpha, each gives about half.
      CorvinaKit::mixPixels(pixels, reinterpret_cast<const std::uint32_t*>(before.constScanLine(row)), pixels,
                            reinterpret_cast<const std::uint32_t*>(inside.constScanLine(row)),
                            std::size_t(place.width()));
    }
  }
}

CGRect CGContext::clipBounds() const {
  auto toPoints = state().transform.inverted();
  // A transform that can't be inverted, such as a scale of 0, shows nothing, so the bounds are
  // empty.
  return toPoints ? toPoints->apply(state().clip) : CGRect();
}

bool CGContext::isOnPixels(const CGRect& rect) const {
  auto& transform = state().transform;
  if (transform.b != 0 || transform.c != 0) return false;
  const auto pixels = transform.apply(rect);
  return std::ranges::all_of(std::array{pixels.minX(), pixels.minY(), pixels.maxX(), pixels.maxY()}, [](CGFloat edge) {
    // The limit also keeps out endless edges, so draw() can turn the result into whole numbers.
    return std::abs(edge) < longestSide && std::abs(edge - std::round(edge)) < imprecision;
  });
}

CGColor CGContext::fillColor() const { return state().fillColor; }
void CGContext::setFillColor(CGColor color) { state().fillColor = color; }
void CGContext::setBlendMode(CGBlendMode mode) { state().blendMode = mode; }

void CGContext::fill(const CGRect& rect) {
  // Endless rectangles become finite by this before they reach the painter.
  const auto visible = rect.intersection(clipBounds());
  if (visible.isEmpty()) return;
  const auto& transform = state().transform;
  if (transform.b != 0 || transform.c != 0 || !arePaintable({transform.a, transform.d, transform.tx, transform.ty}))
    return paint([&](QPainter& painter) { painter.fillRect(qRect(visible), qColor(fillColor())); });
  // Worked out here and not by the painter, so that an edge at 30.0003 ends at 30 and leaves no
  // faint line.
  const auto pixels = qRect(withoutImprecision(transform.apply(visible)));
  paintPixels(state().blendMode, [&](QPainter& painter) { painter.fillRect(pixels, qColor(fillColor())); });
}

void CGContext::fill(const CGPath& path) {
  const auto& transform = state().transform;
  const auto& bounds = path.boundingBox();
  const auto isUpright = transform.b == 0 && transform.c == 0 && arePaintable({transform.tx, transform.ty});
  // Kept shapes are outlines in pixels, painted in normal mode. Other modes, turned shapes and
  // endless bounds go on to the painter below.
  if (state().blendMode == CGBlendMode::normal && isUpright &&
      arePaintable({bounds.minX(), bounds.minY(), bounds.maxX(), bounds.maxY()}))
    if (const auto outline = path.applying(transform).painterPath(); isWorthKeeping(outline))
      return paintPixels(CGBlendMode::normal,
                         [&](QPainter& painter) { paintKeptShape(painter, outline, fillColor(), state().clip); });
  paint([&](QPainter& painter) { painter.fillPath(path.painterPath(), qColor(fillColor())); });
}

void CGContext::stroke(const CGPath& path, CGColor color, const CGStroke& stroke) {
  // Also stops what isn't a number. Qt would draw a width of 0 as a line one pixel wide.
  if (!(stroke.width > 0)) return;
  QPen pen(qColor(color), stroke.width, Qt::SolidLine, stroke.cap == CGStroke::End::round ? Qt::RoundCap : Qt::FlatCap,
           stroke.join == CGStroke::Join::round ? Qt::RoundJoin : Qt::SvgMiterJoin);
  pen.setMiterLimit(stroke.miterLimit);
  paint([&](QPainter& painter) { painter.strokePath(path.painterPath(), pen); });
}

void CGContext::clear(const CGRect& rect) {
  saveGState();
  // This mode takes away as much as the paint's alpha, whatever its colour. The saved state gives
  // the caller's mode and colour back.
  setBlendMode(CGBlendMode::destinationOut);
  setFillColor({});
  fill(rect);
  restoreGState();
}

void CGContext::draw(const CGImage& image, const CGRect& in) {
  auto& transform = state().transform;
  // With y pointing up in points, a picture stands upright in pixels, and its rows can be copied
  // without being mirrored.
  if (transform.a > 0 && transform.d < 0 && isOnPixels(in)) {
    const auto pixels = qRect(transform.apply(in)).toRect();
    // Smooth scaling takes many times as long, and several threads. Only pictures that move or are enlarged need it,
    // but for blurred ones behind bars.
    constexpr int much = 4;
    const bool isReduced = pixels.width() <= image.width() && pixels.height() <= image.height();
    // 40 × 40 pixels shown as 160 × 160 are enlarged by hand; as 100 × 100 they are left to the
    // painter.
    const bool isBlurred = pixels.width() >= much * image.width() && pixels.height() >= much * image.height() &&
                           pixels.width() * pixels.height() < manyPixels;
    if (isReduced && !pixels.isEmpty()) return copy(image, pixels);
    if (isBlurred) return enlarge(image, pixels);
  }
  // The lengths of the sides in pixels, which are right for turned pictures, too.
  CGSize shown{in.width() * std::hypot(transform.a, transform.b), in.height() * std::hypot(transform.c, transform.d)};
  paint([&](QPainter& painter) {
    painter.translate(in.minX(), in.maxY());
    painter.scale(1, -1);
    const auto& picture = image.qImage(shown);
    // The source is measured on the picture just received, whose size may differ from that of
    // `image`.
    painter.drawImage(QRectF(0, 0, in.width(), in.height()), picture,
                      QRectF(0, 0, widthInSteps(picture.width(), shown.width), picture.height()));
  });
}

void CGContext::copy(const CGImage& image, const QRect& pixels) {
  const auto picture = image.scaled(pixels.width(), pixels.height());
  paintPixels(state().blendMode, [&](QPainter& painter) {
    // The picture already has the size it is shown in, so there is nothing to smooth.
    painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
    drawPixels(painter, pixels.topLeft(), picture, picture.rect());
  });
}

// Some rows at a time: they don't leave the processor's cache.
void CGContext::enlarge(const CGImage& image, const QRect& pixels) {
  // Rows outside the clip are not worked out at all; those inside are made in full width.
  const auto seen = wholePixels(state().clip).intersected(pixels);
  if (seen.isEmpty()) return;
  const EnlargedRows rows(image.qImage(), pixels.size());
  const auto width = std::size_t(pixels.width());
  const bool isOpaque = std::ranges::all_of(image.pixels(), [](std::uint32_t pixel) { return pixel >> 24 == 255; });
  constexpr int rowsAtOnce = 16;
  // The pictures below only borrow this buffer, which is filled again after each has been drawn.
  std::vector<std::uint32_t> some(width * rowsAtOnce);
  paintPixels(state().blendMode, [&](QPainter& painter) {
    for (int top = seen.top(); top <= seen.bottom(); top += rowsAtOnce) {
      // bottom() is the last row itself, hence the 1. Rows 5 to 40 are drawn as 16, 16 and 4.
      const int count = std::min(rowsAtOnce, seen.bottom() + 1 - top);
      for (int row = 0; row < count; ++row)
        rows.write(top - pixels.top() + row, some.data() + width * std::size_t(row));
      painter.drawImage(QPoint(pixels.left(), top),
                        QImage(reinterpret_cast<const uchar*>(some.data()), pixels.width(), count,
                               isOpaque ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied));
    }
  });
}

void CGContext::drawLinearGradient(const CGGradient& gradient, CGPoint start, CGPoint end) {
  auto [stops, first, last] = sortedStops(gradient);
  if (stops.empty() || !arePaintable({start.x, start.y, end.x, end.y})) return;
  auto pointAt = [&](CGFloat location) {
    return QPointF(start.x + (end.x - start.x) * location, start.y + (end.y - start.y) * location);
  };
  // The stops were stretched to 0 to 1, so the line shrinks to match: with locations 0.25 and
  // 0.75, a line from 0 to 100 becomes one from 25 to 75.
  QLinearGradient brush(pointAt(first), pointAt(last));
  brush.setStops(stops);
  // Fills the clip, not just the line's length: beyond its ends the outer colours go on.
  paint([&](QPainter& painter) { painter.fillRect(everywhereIn(clipBounds()), brush); });
}

void CGContext::drawRadialGradient(const CGGradient& gradient, CGPoint center, CGSize radii) {
  auto [stops, first, last] = sortedStops(gradient);
  if (stops.empty() || !arePaintable({center.x, center.y, radii.width, radii.height})) return;
  auto reach = std::max(last, 1e-6);
  QRadialGradient circle(QPointF(0, 0), reach);
  // Back from the stretched stops to distances from the center, as shares of the reach: 0.5 and 2
  // radii become 0.25 and 1. What lies before the center is put on it.
  for (auto& [location, color] : stops) location = std::clamp((first + location * (last - first)) / reach, 0.0, 1.0);
  circle.setStops(stops);
  QBrush brush(circle);
  // The circle becomes an ellipse here. A radius of 0 is replaced by a tiny one, as the transform
  // couldn't be inverted otherwise.
  brush.setTransform(qTransform({std::max(radii.width, 1e-6), 0, 0, std::max(radii.height, 1e-6), center.x, center.y}));
  paint([&](QPainter& painter) { painter.fillRect(everywhereIn(clipBounds()), brush); });
}

void CGContext::drawShadow(const CGPath& outline, const CGShadow& shadow) {
  const auto& transform = state().transform;
  const auto deviation = shadow.radius * scaleOf(transform);
  const auto path = outline.applying(
      CGAffineTransform::translation(shadow.offset.width, shadow.offset.height).concatenating(transform));
  // Three deviations out, a blur has faded to almost nothing, so a shadow whose box misses the
  // clip can be left out.
  const auto box = path.boundingBox().insetBy(-3 * deviation, -3 * deviation);
  if (!arePaintable({box.minX(), box.minY(), box.maxX(), box.maxY()})) return;
  if (box.intersection(state().clip).isEmpty()) return;
  paintPixels(CGBlendMode::normal, [&](QPainter& painter) {
    paintKeptShape(painter, path.painterPath(), shadow.color, state().clip, deviation);
  });
}

void CGContext::beginTransparencyLayer() {
  auto inside = state();
  // The cuts and the blend mode belong to the state outside: they take effect when the finished
  // layer is painted there.
  inside.cuts.clear();
  inside.blendMode = CGBlendMode::normal;
  const auto pixels = wholePixels(inside.clip);
  // Only as large as the clip. With its corner at (100, 50), pixel (0, 0) of the layer stands for
  // that place.
  layers_.push_back(std::make_shared<Layer>(emptyPicture(pixels.size()), pixels.topLeft(), inside));
}

void CGContext::beginTransparencyLayer(const CGRect& area) {
  const auto clip = state().clip;
  narrowClip(allPixelsOf(state().transform.apply(area)));
  beginTransparencyLayer();
  // The state outside gets its clip back at once, while the layer keeps the narrow one and a
  // smaller picture. The painter outside was never narrowed.
  layers_[layers_.size() - 2]->states.back().clip = clip;
}

// A mix of the pictures before and after: with letters, sums of light and all else as they look when they are opaque.
void CGContext::paintFaded(const CGRect& area, CGFloat opacity, const std::function<void()>& draw) {
  if (opacity >= 1) return draw();
  saveGState();
  clipToPixels(allPixelsOf(state().transform.apply(area)));
  const auto& layer = *layers_.back();
  putBack(state().clip);
  const auto box = wholePixels(state().clip).translated(-layer.origin).intersected(layer.picture.rect());
  // If nothing of the area is visible, `draw` isn't called.
  if (!box.isEmpty()) {
    const auto before = make<CGImage>(copied(layer.picture, box));
    const auto countBefore = paintCount_;
    draw();
    if (paintCount_ != countBefore)
      forEachRow(layers_.back()->picture, box, {}, *before, *before,
                 [=](std::uint32_t* to, const std::uint32_t* from, const std::uint32_t*, std::size_t count) {
                   CorvinaKit::mixPixels(to, from, to, count, opacity);
                 });
  }
  restoreGState();
}

Ref<CGContext::Layer> CGContext::popLayer() {
  auto layer = layers_.back();
  while (layer->states.size() > 1) restoreGState();
  // The loop leaves the layer's first state, whose own cuts are still to be mixed back.
  putBackOutside();
  layers_.pop_back();
  // Ended before the picture is handed on, as a picture takes one painter at a time.
  layer->painter.end();
  return layer;
}

Ref<CGImage> CGContext::takeTransparencyLayer() {
  return layers_.size() > 1 ? make<CGImage>(popLayer()->picture) : nullptr;
}

void CGContext::endTransparencyLayer(CGFloat alpha, CGBlendMode mode, const CGShadow* shadow) {
  // The lowest layer stays, so an end without a beginning does nothing.
  if (layers_.size() == 1) return;
  const auto layer = popLayer();
  if (shadow) {
    auto& transform = state().transform;
    auto offset = transform.apply({shadow->offset.width, shadow->offset.height});
    // The offset is a direction, not a place, so the translation it got from apply() is taken off
    // again: 3 points at a scale of 2 are 6 pixels wherever the origin lies.
    CGPoint at{layer->origin.x() + offset.x - transform.tx, layer->origin.y() + offset.y - transform.ty};
    auto color = shadow->color;
    color.alpha *= alpha;
    paintPixels(CGBlendMode::normal, [&](QPainter& painter) {
      auto blurred = make<CGImage>(layer->picture)->blurred(shadow->radius * scaleOf(transform))->qImage();
      QPainter tint(&blurred);
      // Keeps the blurred alpha and replaces the colours by that of the shadow, whose own alpha
      // counts as opacity below.
      tint.setCompositionMode(QPainter::CompositionMode_SourceIn);
      tint.fillRect(blurred.rect(), qColor({color.red, color.green, color.blue}));
      tint.end();
      painter.setOpacity(painter.opacity() * color.alpha);
      painter.drawImage(QPointF(at.x, at.y), blurred);
    });
  }
  if (mode == CGBlendMode::plusLighter && alpha < 1) {  // with an opacity, sums would be cut off before it counts
    QPainter fade(&layer->picture);
    fade.setCompositionMode(QPainter::CompositionMode_DestinationIn);
    // The exchange leaves 1 for the painter below, or the opacity would count twice.
    fade.fillRect(layer->picture.rect(), qColor({0, 0, 0, std::exchange(alpha, 1)}));
  }
  paintPixels(mode, [&](QPainter& painter) {
    painter.setOpacity(alpha);
    drawPixels(painter, layer->origin, layer->picture, layer->picture.rect());
  });
}

QImage CGContext::pixelsOfAllLayers(const QRect& in) const {
  auto picture = copied(layers_.front()->picture, in);
  QPainter painter(&picture);
  for (std::size_t layer = 1; layer < layers_.size(); ++layer)
    painter.drawImage(layers_[layer]->origin - in.topLeft(), layers_[layer]->picture);
  return picture;
}

Ref<CGImage> CGContext::snapshot(const CGRect& rect, CGFloat scale) const {
  const auto place =
      state().transform.apply(rect).intersection({-longestSide, -longestSide, 3 * longestSide, 3 * longestSide});
  if (wholePixels(place).isEmpty()) return make<CGImage>(QImage());  // a rounding error is all that is seen
  putBack(place);
  const bool isInLayer = layers_.size() > 1;
  const auto ofAllLayers = isInLayer ? pixelsOfAllLayers(wholePixels(place)) : QImage();
  const auto& picture = isInLayer ? ofAllLayers : layers_.front()->picture;
  // The picture of several layers was already cut to this place, and is used from its corner.
  const auto pixels = isInLayer ? picture.rect() : wholePixels(place);
  if (!(scale > 0)) return make<CGImage>(copied(picture, pixels));
  constexpr auto up = FloatingPointRoundingRule::up;
  const auto size =
      QSizeF(pixelsIn(rect.width(), scale, up), pixelsIn(rect.height(), scale, up)).toSize().expandedTo({1, 1});
  // From 400 × 200 pixels, 200 × 100 is the largest size that goes this way. Places reaching
  // beyond the picture are left to Qt.
  const bool isMuchSmaller = 2 * size.width() <= pixels.width() && 2 * size.height() <= pixels.height();
  if (isMuchSmaller && picture.rect().contains(pixels)) return make<CGImage>(reducedPicture(picture, pixels, size));
  return make<CGImage>(picture.copy(pixels).scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}

Ref<CGImage> CGContext::image() const { return make<CGImage>(copied(qImage(), qImage().rect())); }

const QImage& CGContext::qImage() const { return qImage({0, 0, longestSide, longestSide}); }
const QImage& CGContext::qImage(const CGRect& of) const {
  putBack(of);
  // The picture itself, not a copy: later painting shows in it.
  return layers_.front()->picture;
}

void CGContext::paint(const std::function<void(QPainter&)>& draw) {
  auto& [a, b, c, d, tx, ty] = state().transform;
  if (!arePaintable({a, b, c, d, tx, ty})) return;
  paintPixels(state().blendMode, [&](QPainter& painter) {
    // Combined with the painter's present transform; replacing that would lose the shift by the
    // layer's origin.
    painter.setTransform(qTransform(state().transform), true);
    draw(painter);
  });
}

void CGContext::paintLetters(const std::function<void(QPainter&)>& draw) {
  ++letterCount_;
  paint(draw);
}

void CGContext::paintPixels(CGBlendMode mode, const std::function<void(QPainter&)>& draw) {
  // Cuts and paintFaded() compare this count to see whether there is anything to mix.
  paintCount_++;
  putBack(state().clip);
  auto& [picture, origin, states, painter] = *layers_.back();
  // Keeps the shift, the mode and whatever `draw` sets, such as opacity or hints, from reaching
  // the next call.
  painter.save();
  painter.translate(-origin);
  painter.setCompositionMode(compositionMode(mode));
  draw(painter);
  painter.restore();
}

QColor qColor(const CGColor& color) {
  // What isn't a number fails the comparison and becomes 0.
  auto limited = [](CGFloat value) { return float(value > 0 ? std::min(value, 1.0) : 0); };
  return QColor::fromRgbF(limited(color.red), limited(color.green), limited(color.blue), limited(color.alpha));
}

CGContext* UIGraphicsGetCurrentContext() { return current; }
// Contexts can be nested: the outer one is kept and becomes current again in the destructor, and
// what is set meanwhile ends with the saved state.
CurrentContext::CurrentContext(CGContext& context) : context_(context), outer_(std::exchange(current, &context)) {
  context_.saveGState();
}
CurrentContext::~CurrentContext() {
  context_.restoreGState();
  current = outer_;
}

void UIRectFill(const CGRect& rect) {
  if (current) current->fill(rect);
}

}
