/*
 * Makes views of attributed text: lays the text out, measures it within limits of width, height
 * and lines, and paints it in the foreground style. A text view keeps its string with attributes
 * only this framework knows; on evaluation the node turns them into fonts and attachments with the
 * help of the environment. Measuring and placing then go through the same cache of layouts, which
 * is emptied when the resolved content changes. Modifiers on texts return new texts, whereas those
 * on views only set environment values that the node reads later.
 */
#include "Platform/Vellum/Drawing/Text.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <utility>

#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Format.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Drawing/Image.h"
#include "Platform/Vellum/Drawing/PaintingNode.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"

namespace CorvinaKit::Vellum {

namespace {

using Key = NSAttributedStringKey;
// Neither can be settled when the text is written: bold needs the font around it and a symbol
// needs the environment for its image. They stay marks until the text is resolved.
const Key boldAttribute{"Vellum.Bold"}, symbolAttribute{"Vellum.Symbol"};

// Compared by the image's element pointer and not by pixels, which keeps comparing texts cheap.
struct Symbol {
  Image image;
  bool operator==(const Symbol& other) const { return image.element() == other.image.element(); }
};

struct TextElement : Element {
  AttributedString text;
  explicit TextElement(AttributedString text) : text(std::move(text)) {}
  struct Live;
  Ref<Node> makeNode() const override;
};

// What the layout understands, in place of what only views know.
AttributedString resolved(const AttributedString& text, const EnvironmentValues& environment) {
  bool isUppercase = environment.get<TextCaseKey>() == TextCase::uppercase;
  AttributedString result;
  for (auto& run : text.runs(text.fullRange())) {
    auto attributes = *run.attributes;
    // Each run starts from a fresh copy of the environment, so that the font or weight of one
    // doesn't carry over to the next.
    auto around = environment;
    auto* font = valueOf<Font>(attributes, Font::attribute);
    auto* isBold = valueOf<bool>(attributes, boldAttribute);
    if (font) around.set<FontKey>(*font);
    if (isBold) around.set<BoldKey>(true);
    // Runs with neither font nor bold get no font here and fall back to the default one. Font and
    // weight are set first, so that bold also works on an inherited font.
    if (font || isBold) attributes.insert_or_assign(Key::font, inheritedFont(around));
    if (auto* symbol = valueOf<Symbol>(attributes, symbolAttribute)) {
      auto image = symbol->image.uiImage(around);
      // A symbol without an image disappears from the text together with its placeholder
      // character.
      if (!image) continue;
      AttributedString attachment(NSTextAttachment{image});
      // The attachment takes over the run's attributes, so that it keeps the font and other marks
      // of the text it stands in.
      attachment.addAttributes(attributes, attachment.fullRange());
      result.append(attachment);
    } else {
      auto piece = text.substring(run.range).string();
      result.append({isUppercase ? uppercased(piece) : std::move(piece), std::move(attributes)});
    }
  }
  return result;
}

TextDefaults defaultsOf(const EnvironmentValues& environment) {
  bool isRightToLeft = environment.isRightToLeft();
  TextDefaults defaults{.font = inheritedFont(environment),
                        .layoutDirection = isRightToLeft ? UIUserInterfaceLayoutDirection::rightToLeft
                                                         : UIUserInterfaceLayoutDirection::leftToRight};
  auto alignment = environment.get<TextAlignmentKey>();
  // Centre and trailing are set here; leading keeps the default. Trailing depends on direction: it
  // is left where text runs from right to left.
  if (alignment == HorizontalAlignment::center) defaults.alignment = NSTextAlignment::center;
  if (alignment == HorizontalAlignment::trailing)
    defaults.alignment = isRightToLeft ? NSTextAlignment::left : NSTextAlignment::right;
  return defaults;
}

}

struct TextElement::Live : NodeOf<TextElement, PaintingNode> {
  ViewSpacing spacing() override {
    // Taken from the unbroken layout, because no width is known yet. The node reports the first
    // baseline and the distance from the last baseline to the bottom: a last line that ends at 40
    // with its baseline at 34 gives 6.
    auto whole = layout(unlimited, 0);
    if (whole->lines().empty()) return {ViewSpacing::text};
    auto& last = whole->lines().back();
    return {ViewSpacing::text, whole->lines().front().baseline, last.rect.maxY() - last.baseline};
  }

 protected:
  void evaluate() override {
    Content content{resolved(self().text, environment_), defaultsOf(environment_),
                    environment_.get<TruncationModeKey>()};
    // Layouts survive an evaluation that changes only things like colour or line limit, as neither
    // is part of the content.
    if (content != content_) {
      content_ = std::move(content);
      layouts_.clear();
    }
    // Forgotten even if the content is the same, because the style may have changed; otherwise
    // placed would find the same layout and keep the old painting.
    drawn_ = nullptr;
    // Negative limits count as 0, which means no limit.
    lineLimit_ = std::max(0, environment_.get<LineLimitKey>());
    style_ = ShapeStyle::foreground().resolved(environment_);
    // Taken from the text as written, before any uppercasing. An empty text is no accessibility
    // element.
    view()->setAccessibilityElement(!self().text.string().empty());
    view()->setAccessibilityLabel(self().text.string());
  }

  CGSize measure(ProposedViewSize proposal) override {
    if (content_.text.length() == 0) return {};
    // Without width the text still keeps the height of one line. The case must be settled here,
    // since a width of 0 further down means unlimited.
    if (proposal.width && *proposal.width <= 0) return {0, content_.defaults.font->lineHeight()};
    auto size = fitting(proposal)->size();
    // Rounded up to whole pixels so that the last letter isn't squeezed: 50.2 becomes 50.5 at a
    // scale of 2. The result is then held to the width offered, which the rounding could exceed.
    auto width = roundedToScale(size.width, environment_.get<DisplayScaleKey>(), FloatingPointRoundingRule::up);
    return {std::min(width, proposal.width.value_or(width)), size.height};
  }

  void placed(ProposedViewSize proposal) override {
    if (content_.text.length() == 0 || frame().width() <= 0) {
      // Forgetting the layout makes sure that the text is painted again once it has room, even if
      // the layout is the same as before.
      drawn_ = nullptr;
      return paint({});
    }
    auto layout = fitting(proposal);
    if (layout == drawn_) return;
    drawn_ = layout;
    paint(
        [layout, style = *style_](CGContext& context, CGRect bounds) {
          auto left = std::numeric_limits<CGFloat>::max();  // the frame is as wide as the text, not as what was offered
          // The indent common to all lines is taken off. If centred lines start at 30 and 10, the
          // text moves left by 10 and they keep their distance from each other. Negative starts
          // count as 0, so the text never moves right.
          for (auto& line : layout->lines()) left = std::min(left, std::max(0.0, line.usedRect.minX()));
          context.saveGState();
          if (layout->size().width > bounds.width() + overhang)
            context.clip(bounds);  // a last line that isn't truncated
          // The letters serve as a stencil, so gradients and images run across the whole frame and
          // not over each letter anew.
          style.fill(context, bounds, [&](const Ref<UIColor>& color) {
            layout->draw(context, {bounds.minX() - left, bounds.minY()}, color);
          });
          context.restoreGState();
        },
        style_->blendMode(), [](CGRect bounds) { return bounds.insetBy(-letterReach, -letterReach); });
  }

 private:
  static constexpr CGFloat unlimited = 0;  // as text containers have it
  static constexpr CGFloat overhang = 0.5;  // beyond the frame that is no reason to leave a line out
  struct Content {
    AttributedString text{};
    TextDefaults defaults{};
    NSLineBreakMode truncationMode = NSLineBreakMode::byTruncatingTail;
    bool operator==(const Content&) const = default;
  };
  struct Known {
    CGFloat width = 0;
    int lines = 0;
    Ref<TextLayout> layout{};
  };

  // As many lines as the limit and the offered height allow, at least one.
  Ref<TextLayout> fitting(ProposedViewSize proposal) {
    auto width = proposal.width && *proposal.width < infinity ? *proposal.width : unlimited;
    // The unlimited layout is tried first and used for any width it fits in, so short texts need
    // only one layout however often the offer changes. It can still have several lines if the text
    // contains breaks.
    auto whole = layout(unlimited, 0);
    if (width != unlimited && whole->size().width > width) whole = layout(width, 0);
    auto count = static_cast<int>(whole->lines().size()), allowed = count;
    if (lineLimit_ > 0) allowed = std::min(allowed, lineLimit_);
    if (proposal.height) {
      auto lowest = *proposal.height + overhang;
      while (allowed > 1 && whole->lines()[static_cast<std::size_t>(allowed - 1)].rect.maxY() > lowest) --allowed;
    }
    // Only when lines are dropped is a new layout made with that maximum, so that the truncation
    // mode can mark the cut.
    return allowed < count ? layout(width, allowed) : whole;
  }

  // Looked up by exact width and line count. The list is short, as it starts anew with each change
  // of content. The container's height is left at 0, so height is limited through the line count
  // alone.
  Ref<TextLayout> layout(CGFloat width, int lines) {
    for (auto& known : layouts_)
      if (known.width == width && known.lines == lines) return known.layout;
    NSTextContainer container{
        .size = {width, 0}, .maximumNumberOfLines = lines, .lineBreakMode = content_.truncationMode};
    layouts_.push_back({width, lines, make<TextLayout>(content_.text, container, content_.defaults)});
    return layouts_.back().layout;
  }

  Content content_;
  int lineLimit_ = 0;
  std::optional<ShapeStyle> style_;
  std::vector<Known> layouts_;  // by what was offered, until the content changes
  Ref<TextLayout> drawn_;
};

// Defined down here because Live has to be complete before a node can be made of it.
Ref<Node> TextElement::makeNode() const { return make<Live>(); }

Text::Text(std::string verbatim) : Text(AttributedString(std::move(verbatim))) {}
Text::Text(AttributedString text) : View(std::make_shared<TextElement>(std::move(text))) {}
// The symbol hangs on one object replacement character, which gives the attribute something to
// cover and makes symbols join with + like any other text.
Text::Text(const Image& symbol)
    : Text(AttributedString("\uFFFC", {{symbolAttribute, AttributeValue(Symbol{symbol})}})) {}

Text Text::localized(const std::string& key, const std::vector<std::string>& arguments) {
  const std::vector<FormatArgument> all(arguments.begin(), arguments.end());
  return Text(formattedWith(Bundle::main()->localizedString(key), all, FormatStyle::localized));
}

// The cast holds because the constructors all end in the one that stores a TextElement.
const AttributedString& Text::content() const { return static_cast<const TextElement&>(*element()).text; }

// Works on a copy and covers the whole string. To style only a part, set the attribute on that
// part before joining it with +.
Text Text::withAttribute(const NSAttributedStringKey& key, const AttributeValue& value) const {
  auto text = content();
  text.addAttribute(key, value, text.fullRange());
  return Text(std::move(text));
}

Text Text::font(Font font) const { return withAttribute(Font::attribute, AttributeValue(std::move(font))); }
Text Text::bold() const { return withAttribute(boldAttribute, AttributeValue(true)); }
Text operator+(const Text& left, const Text& right) { return Text(left.content() + right.content()); }

// Like the modifiers below, it applies to all texts inside the view, unless one sets its own value
// further in.
View View::lineLimit(int lines) const { return environment<LineLimitKey>(lines); }
View View::multilineTextAlignment(HorizontalAlignment alignment) const {
  return environment<TextAlignmentKey>(alignment);
}
View View::truncationMode(NSLineBreakMode mode) const { return environment<TruncationModeKey>(mode); }
View View::textCase(TextCase textCase) const { return environment<TextCaseKey>(textCase); }

}
