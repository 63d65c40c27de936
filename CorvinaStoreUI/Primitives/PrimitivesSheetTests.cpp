/*
 * Paints a set of views onto one window in each of a list of appearances and checks that none of
 * their texts is cut. A Sheet is filled by its constructor: each section makes its views and hands
 * them to row(), which places them side by side and moves y_ down, so the order of the calls is
 * the order on the page. The Sheet has to be made while the window's traits are the current ones,
 * because fonts and layout direction are read from them. Afterwards only the cycle view changes,
 * shortly before the page is painted.
 */
#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Primitives/CornerFadeView.h"
#include "CorvinaStoreUI/Primitives/CycleView.h"
#include "CorvinaStoreUI/Primitives/MirroredViewContainer.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "CorvinaStoreUI/Primitives/StackView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/LabelLayouts.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Everything that can be seen of the primitives, on one page.
class Sheet {
 public:
  // The cycle view and y_ have their initial values before this body runs, so the sections can use
  // both. Each section starts where the one before it left y_.
  explicit Sheet(Ref<UIWindow> window) : window_(std::move(window)) {
    corners();
    shadows();
    gradients();
    stacks();
    texts();
    labels();
    turns();
    mirror();
  }
  // turns() starts with the first label, so asking for the last hosted view makes a change that
  // the painting can show.
  void changeTheTurn() { cycle_->show(cycle_->hostedViews().back()); }

 private:
  // The 420 is the width the test gives its window. Less a margin of 16 on both sides, a row has
  // 388 to share.
  static constexpr CGFloat margin = 16, gap = 16, width = 420 - 2 * margin;

  // The font is taken from the current traits once, when the label is made, so a call outside
  // performAsCurrent could pick a font of another text size.
  static Ref<UILabel> label(const std::string& text, UIFontTextStyle style, int lines = 1) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::preferredFont(style, UITraitCollection::current()));
    label->setText(text);
    label->setNumberOfLines(lines);
    return label;
  }

  // Gives all views the same width and puts the gap only between them: four views get (388 - 3 *
  // 16) / 4 = 85 each, a single one gets the whole 388. The list must not be empty, since its size
  // less one is computed unsigned.
  void row(const std::vector<Ref<UIView>>& views, CGFloat height) {
    const auto each = (width - gap * CGFloat(views.size() - 1)) / CGFloat(views.size());
    CGFloat x = margin;
    for (const auto& view : views) {
      window_->addSubview(view);
      view->setFrame(leadingRect({x, y_, each, height}, *window_));
      x += each + gap;
    }
    // The gap below is part of the row, so a section that needs no more air than this leaves y_
    // alone.
    y_ += height + gap;
  }

  // Two corner styles times two sets of corners make four views in one row.
  void corners() {
    std::vector<Ref<UIView>> views;
    for (const auto style : {CornerStyle::circular, CornerStyle::continuous}) {
      for (const auto corners : {UIRectCorner::allCorners, UIRectCorner::topLeft | UIRectCorner::topRight}) {
        const auto view = make<RoundedCornerView>();
        // With 100 the content is wider than its column of 85 and it lies in the top corners, so
        // the clipping shows at the corners and at the side.
        const auto content = make<UIView>(CGRect(0, 0, 100, 30));
        view->setBackgroundColor(Theme::secondaryBackgroundColor());
        content->setBackgroundColor(Theme::appTintColor());
        view->addSubview(content);
        view->setBorderColor(Theme::secondaryTextColor());
        // The border appears here, before corners and radius are known. The two setters below pass
        // their values on to it.
        view->setBorderWidth(corners == UIRectCorner::allCorners ? 1 : 4);
        view->setRoundedCorners(corners);
        view->setCornerRadius(20, style);
        views.push_back(view);
      }
    }
    row(views, 60);
  }

  void shadows() {
    std::vector<Ref<UIView>> views;
    for (const auto& shadow :
         {Shadow::large(), Shadow::medium(), Shadow::artwork(), Shadow::hover(), Shadow::subtle()}) {
      const auto view = make<ShadowView>();
      view->setBackgroundColor(UIColor::tertiarySystemBackground());
      view->setCornerRadius(10, CornerStyle::continuous);
      view->setShadow(shadow);
      views.push_back(view);
    }
    row(views, 50);
    // Shadows reach below their views, the large one by an offset of 15 and its blur, so the next
    // row starts a second gap further down.
    y_ += gap;
  }

  void gradients() {
    std::vector<Ref<UIView>> views;
    // Has colours of its own for the dark appearance, so this one and its radial copy differ
    // between light and dark pages.
    const Gradient byAppearance{.colors = {Theme::corvinaPurpleColor(), UIColor::white()},
                                .darkColors = {{Theme::corvinaLightPurpleColor(), UIColor::black()}},
                                .startPoint = {0, 0},
                                .endPoint = {1, 1}};
    auto radial = byAppearance;
    // The copy keeps its end point in the corner, so the radial gradient runs from the centre to
    // there.
    radial.startPoint = {0.5, 0.5};
    radial.type = CAGradientLayerType::radial;
    for (const auto& gradient :
         {Gradient::topScrim(), Gradient::uberBackground(), Gradient::hoverOverlayA(), byAppearance, radial}) {
      const auto view = make<GradientView>();
      view->setBackgroundColor(Theme::lockupBackgroundColor());
      view->setGradient(gradient);
      views.push_back(view);
    }
    row(views, 60);
  }

  // Three labels of different text styles make the alignments distinguishable: centred in one row,
  // on a common last baseline in the other.
  void stacks() {
    for (const auto alignment : {StackView::Alignment::center, StackView::Alignment::lastBaseline}) {
      const auto stack = make<StackView>();
      stack->setBackgroundColor(Theme::pillBackgroundColor());
      stack->setAlignment(alignment);
      stack->setSpacing(8);
      // Only the centred stack spreads its labels over the width. The other one keeps the default
      // distribution.
      if (alignment == StackView::Alignment::center) stack->setDistribution(StackView::Distribution::equalSpacing);
      stack->addSubview(label("One", UIFontTextStyle::caption1));
      stack->addSubview(label("Two", UIFontTextStyle::title3));
      stack->addSubview(label("Three", UIFontTextStyle::footnote));
      // The height is asked for after the labels are in, because it depends on them.
      row({stack}, stack->sizeThatFits({width, 200}).height);
    }
    y_ += gap;
  }

  void texts() {
    const auto text = label(
        "A conversation about the sea and those who cross it in small boats, alone, for no better reason than that it "
        "is there and that the wind is fair.",
        UIFontTextStyle::subheadline, 2);
    // Measured at the full row width before the row is made, since the fade needs the same height
    // as the text it masks.
    const auto height = text->sizeThatFits({width, 0}).height;
    const auto more = label("MORE", UIFontTextStyle::subheadline);
    more->setTextColor(Theme::appTintColor());
    const auto size = more->sizeThatFits({});
    const auto fade = make<CornerFadeView>(CGRect(0, 0, width, height));
    const bool isRightToLeft =
        UITraitCollection::current().layoutDirection == UIUserInterfaceLayoutDirection::rightToLeft;
    // The cutout belongs where the last line ends, which is on the left when the text runs from
    // right to left.
    fade->setAlignment(isRightToLeft ? CornerFadeView::Alignment::bottomLeft : CornerFadeView::Alignment::bottomRight);
    fade->setSafetyCutoutSize(size);
    fade->setFadeLength(40);
    text->setMask(fade);
    row({text}, height);
    // Goes into the window and not into the text, whose mask would hide it along with the words it
    // stands in for.
    window_->addSubview(more);
    // The cutout is in the coordinates of the fade, which begin at the corner of the text. Moving
    // it by the margin and the top of the text gives window coordinates, so row() must have placed
    // the text first.
    more->setFrame(fade->safetyCutoutRect().offsetBy(margin, text->frame().minY()));
  }

  // The same texts, with a place for two lines and with places that follow the lines.
  void labels() {
    const bool isLargest =
        UITraitCollection::current().preferredContentSizeCategory >= UIContentSizeCategory::accessibilityMedium;
    const auto fixed = make<UIView>(), wrapping = make<UIView>();
    // Placed while still empty, because the layouts below need the bounds of the cards. The
    // largest text sizes get three times the height.
    row({fixed, wrapping}, isLargest ? 330 : 110);
    // Makes a new set of labels for each card, as a view can have only one superview, and returns
    // the attributes for the layout to use.
    const auto fill = [](UIView& card, CGFloat spaceOfTitle) {
      card.setBackgroundColor(Theme::secondaryBackgroundColor());
      std::vector<FixedSpaceLabelLayout::Attributes> labels{
          {label("Today", UIFontTextStyle::caption1), {20, UIFontTextStyle::caption1}},
          {label("Small boats on a wide sea", UIFontTextStyle::headline, 2), {spaceOfTitle, UIFontTextStyle::headline}},
          {label("", UIFontTextStyle::footnote), {20, UIFontTextStyle::footnote}, true},
          {label("42 min", UIFontTextStyle::footnote), {20, UIFontTextStyle::footnote}}};
      for (const auto& attributes : labels) card.addSubview(attributes.label);
      return labels;
    };
    // Both cards have the same size, (388 - 16) / 2 = 186 wide, so one area of 170 serves for
    // both.
    const auto area = fixed->bounds().insetBy(8, 0);
    // The title gets 42 here, the place for two lines, and 22 in the other card, whose layout is
    // the wrapping one.
    FixedSpaceLabelLayout{fill(*fixed, 42)}.layout(area, *fixed);
    WrappingLabelLayout{fill(*wrapping, 22)}.layout(area, *wrapping);
  }

  void turns() {
    cycle_->setBackgroundColor(Theme::secondaryBackgroundColor());
    const auto first = label("The first", UIFontTextStyle::headline);
    const auto second = label("The second", UIFontTextStyle::headline);
    for (const auto& view : {first, second}) cycle_->host(view, {4, 12, 4, 12}, UIRectEdge::none);
    // The 8 are the insets of 4 above and below the label.
    row({cycle_}, first->sizeThatFits({}).height + 8);
    cycle_->show(first);
  }

  void mirror() {
    const auto text = make<UILabel>();
    text->setText("Mirrored");
    text->setFont(UIFont::boldSystemFont(28));
    text->setTextColor(Theme::appTintColor());
    text->setTextAlignment(NSTextAlignment::center);
    // The mirrored label goes downwards, so the row of 70 has to hold the text and its reflection.
    row({make<MirroredViewContainer<UILabel>>(text, MirroredView::Direction::down,
                                              MirrorHeight{MirrorHeight::Kind::fractionOfHeight, 0.5})},
        70);
  }

  Ref<UIWindow> window_{};
  Ref<CycleView> cycle_ = make<CycleView>();
  CGFloat y_ = 24;
};

TEST(PrimitivesSheet, showsAllPrimitivesInEveryAppearance) {
  resetFamily();
  for (const auto& [name, traits] : appearancesToPaint()) {
    SCOPED_TRACE(name);
    const auto window = make<UIWindow>();
    window->setBackgroundColor(Theme::backgroundColor());
    // The largest text needs a taller window: its stacks, texts and cards grow, the cards alone
    // from 110 to 330.
    window->resize({420, name == "largest text" ? 1250.0 : 690.0}, traits);
    window->setHidden(false);
    // Optional, so that the sheet can be made inside the block below and still be there after it.
    std::optional<Sheet> sheet;
    window->performAsCurrent([&] { sheet.emplace(window); });
    // Gives the page a second to settle, so that what is painted later differs from rest only by
    // the change of turn.
    RunLoop::main().run(1);
    sheet->changeTheTurn();
    // Short on purpose: the page is checked and painted 0.15 seconds after the change.
    RunLoop::main().run(0.15);
    EXPECT_THAT(cutTexts(*window), testing::ElementsAre());
    Painting("primitives " + name, window->bounds().size, [&](CGContext& context) { window->paint(context); });
    window->setHidden(true);
  }
  // Leaves the shared state as the test found it, for those that run after it.
  resetFamily();
}

}
}
