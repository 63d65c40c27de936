#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Primitives/CornerFadeView.h"
#include "CorvinaStoreUI/Primitives/CycleView.h"
#include "CorvinaStoreUI/Primitives/MirroredViewContainer.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "CorvinaStoreUI/Primitives/StackView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

// Everything that can be seen of the primitives, on one page.
class Sheet {
 public:
  Sheet(CGFloat height, const UITraitCollection& traits) {
    window->setBackgroundColor(Theme::backgroundColor());
    window->makeKeyAndVisible();
    window->resize({420, height}, traits);
    window->performAsCurrent([this] { fill(); });
    RunLoop::main().turn();
  }
  ~Sheet() { window->setHidden(true); }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<CycleView> cycle = make<CycleView>();
  Ref<UILabel> next{};

 private:
  static constexpr CGFloat margin = 16, gap = 16, width = 420 - 2 * margin;

  static Ref<UILabel> label(const std::string& text, UIFontTextStyle style, int lines = 1) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::preferredFont(style, UITraitCollection::current()));
    label->setText(text);
    label->setNumberOfLines(lines);
    return label;
  }

  void row(const std::vector<Ref<UIView>>& views, CGFloat height) {
    const auto each = (width - gap * CGFloat(views.size() - 1)) / CGFloat(views.size());
    CGFloat x = margin;
    for (const auto& view : views) {
      window->addSubview(view);
      view->setFrame(leadingRect({x, y_, each, height}, *window));
      x += each + gap;
    }
    y_ += height + gap;
  }

  void fill() {
    corners();
    shadows();
    gradients();
    stacks();
    texts();
    const auto mirrored = make<UILabel>();
    mirrored->setText("Mirrored");
    mirrored->setFont(UIFont::boldSystemFont(28));
    mirrored->setTextColor(Theme::appTintColor());
    mirrored->setTextAlignment(NSTextAlignment::center);
    row({make<MirroredViewContainer<UILabel>>(mirrored, MirroredView::Direction::down,
                                              MirrorHeight{MirrorHeight::Kind::fractionOfHeight, 0.5})},
        70);
  }

  void corners() {
    std::vector<Ref<UIView>> views;
    for (const auto style : {CornerStyle::circular, CornerStyle::continuous}) {
      for (const auto corners : {UIRectCorner::allCorners, UIRectCorner::topLeft | UIRectCorner::topRight}) {
        const auto view = make<RoundedCornerView>();
        const auto content = make<UIView>(CGRect(0, 0, 100, 30));
        view->setBackgroundColor(Theme::secondaryBackgroundColor());
        content->setBackgroundColor(Theme::appTintColor());
        view->addSubview(content);
        view->setBorderColor(Theme::secondaryTextColor());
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
    y_ += gap;
  }

  void gradients() {
    std::vector<Ref<UIView>> views;
    const Gradient byAppearance{.colors = {Theme::corvinaPurpleColor(), UIColor::white()},
                                .darkColors = {{Theme::corvinaLightPurpleColor(), UIColor::black()}},
                                .startPoint = {0, 0},
                                .endPoint = {1, 1}};
    auto radial = byAppearance;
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

  void stacks() {
    for (const auto alignment : {StackView::Alignment::center, StackView::Alignment::lastBaseline}) {
      const auto stack = make<StackView>();
      stack->setBackgroundColor(Theme::pillBackgroundColor());
      stack->setAlignment(alignment);
      stack->setSpacing(8);
      if (alignment == StackView::Alignment::center) stack->setDistribution(StackView::Distribution::equalSpacing);
      stack->addSubview(label("One", UIFontTextStyle::caption1));
      stack->addSubview(label("Two", UIFontTextStyle::title3));
      stack->addSubview(label("Three", UIFontTextStyle::footnote));
      row({stack}, stack->sizeThatFits({width, 200}).height);
    }
    y_ += gap;
  }

  void texts() {
    const auto text = label(
        "A conversation about the sea and those who cross it in small boats, alone, for no better reason than that it "
        "is there and that the wind is fair.",
        UIFontTextStyle::subheadline, 2);
    const auto height = text->sizeThatFits({width, 0}).height;
    const auto more = label("MORE", UIFontTextStyle::subheadline);
    more->setTextColor(Theme::appTintColor());
    const auto size = more->sizeThatFits({});
    const auto fade = make<CornerFadeView>(CGRect(0, 0, width, height));
    const bool isRightToLeft =
        UITraitCollection::current().layoutDirection == UIUserInterfaceLayoutDirection::rightToLeft;
    fade->setAlignment(isRightToLeft ? CornerFadeView::Alignment::bottomLeft : CornerFadeView::Alignment::bottomRight);
    fade->setSafetyCutoutSize(size);
    fade->setFadeLength(40);
    text->setMask(fade);
    row({text}, height);
    window->addSubview(more);
    more->setFrame(fade->safetyCutoutRect().offsetBy(margin, text->frame().minY()));

    cycle->setBackgroundColor(Theme::secondaryBackgroundColor());
    const auto first = label("The first", UIFontTextStyle::headline);
    next = label("The second", UIFontTextStyle::headline);
    for (const auto& view : {first, next}) cycle->host(view, {4, 12, 4, 12}, UIRectEdge::none);
    row({cycle}, first->sizeThatFits({}).height + 8);
    cycle->show(first);
  }

  CGFloat y_ = 24;
};

TEST(PrimitivesSheet, showsAllPrimitivesInEveryAppearance) {
  resetFamily();
  for (const auto& [name, traits] : appearancesToPaint()) {
    SCOPED_TRACE(name);
    const Sheet sheet(name == "largest text" ? 1100 : 640, traits);
    RunLoop::main().run(1);
    sheet.cycle->show(sheet.next);
    RunLoop::main().run(0.15);
    EXPECT_THAT(cutTexts(*sheet.window), testing::ElementsAre());
    Painting("primitives " + name, sheet.window->bounds().size,
             [&](CGContext& context) { sheet.window->paint(context); });
  }
  resetFamily();
}

}
}
