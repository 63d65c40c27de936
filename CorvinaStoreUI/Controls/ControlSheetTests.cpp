#include <gmock/gmock.h>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/ContextMenuButton.h"
#include "CorvinaStoreUI/Controls/FilterButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/BookmarkNavButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/ExpandableFollowButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowNavButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/PrimaryButtonView.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Controls/Mac/MacButton.h"
#include "CorvinaStoreUI/Controls/Mac/MacSegmentedControl.h"
#include "CorvinaStoreUI/Controls/Mac/MacSubscribeButton.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Playback/DownloadButton.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

using Views = std::vector<Ref<UIView>>;
using State = UIControl::State;
constexpr auto navBar = GlyphButton::AutolayoutMode::navBar;

// Every control in each of its states, on one page.
struct Sheet {
  explicit Sheet(const Ref<UIWindow>& window) {
    rows->setLayoutMargins({16, 16, 16, 16});
    rows->setLayoutMarginsRelativeArrangement(true);
    addConstrainedSubviews(*window, {rows});
    NSLayoutConstraint::activate({rows->topAnchor().constraintEqualTo(window->topAnchor()),
                                  rows->leadingAnchor().constraintEqualTo(window->leadingAnchor())});
    glyphButtons();
    headerButtons();
    textButtons();
    macButtons();
    links();
  }

  void row(const Views& views) {
    const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, 12);
    addArrangedSubviews(*row, views);
    rows->addArrangedSubview(row);
  }

  static Ref<GlyphButton> glyph(GlyphButtonStyle style, const std::function<void(GlyphButton&)>& change = {}) {
    const auto button = make<GlyphButton>(CGRect{}, Glyph::HeaderButtons::bookmarked, Glyph::Color(), style,
                                          GlyphButton::Layout::glyphOnly, navBar);
    if (change) change(*button);
    return button;
  }
  void glyphButtons() {
    using enum GlyphButtonStyle;
    const auto active = [](GlyphButton& button) { button.setActive(true); };
    const auto badge = [](GlyphButton& button) { button.setBadgeSymbolName("pause.circle.fill"); };
    const auto pressed = [](GlyphButton& button) { button.setHighlighted(true); };
    const auto pointed = [](GlyphButton& button) { button.willEnter(*make<UIPointerInteraction>(weak(&button)), {}); };
    row({glyph(default_), glyph(blurryBackground), glyph(filledBackground), glyph(filledBackground, pressed),
         glyph(filledBackground, pointed), glyph(blurryBackground, active), glyph(filledBackground, active),
         glyph(filledBackground, badge)});
  }

  void headerButtons() {
    using Kind = FollowButtonState::Kind;
    using Downloads = FollowButtonState::AutoDownload;
    Views follow, wide;
    for (const auto& state :
         {FollowButtonState{Kind::follow}, FollowButtonState{Kind::loading},
          FollowButtonState{Kind::followed, Downloads::on}, FollowButtonState{Kind::followed, Downloads::paused},
          FollowButtonState{Kind::followed, Downloads::off}}) {
      const auto button = make<FollowNavButton>("show", graph);
      button->setFollowState(state);
      follow.push_back(button);
    }
    row(follow);
    using Reported = FollowState::Kind;
    for (const auto& state : {FollowState{Reported::notFollowed}, FollowState{Reported::inProgress},
                              FollowState{Reported::followed}, FollowState{Reported::followed, true}}) {
      const auto button = make<ExpandableFollowButton>();
      button->followStateDidChange(state, {}, CapacityLevel::enough);
      wide.push_back(button);
    }
    row(wide);

    Views others;
    using Download = DownloadButtonState::Kind;
    for (const auto& state : {DownloadButtonState{}, DownloadButtonState{Download::waiting},
                              DownloadButtonState{Download::running, 0.4}, DownloadButtonState{Download::downloaded}}) {
      const auto button = make<DownloadButton>(
          DownloadButtonStyle{Glyph::HeaderButtons::download,
                              {.lineWidth = 2.5, .stopGlyphSize = CGSize{7, 7}, .stopGlyphCornerRadius = 1.5},
                              Glyph::HeaderButtons::downloaded,
                              state.kind == Download::downloaded},
          navBar);
      button->setStyle(GlyphButtonStyle::filledBackground);
      button->update(state);
      others.push_back(button);
    }
    for (const bool isBookmarked : {false, true}) {
      const auto button = make<BookmarkNavButton>(OrrinId{"42"}, graph, navBar);
      button->update(isBookmarked);
      others.push_back(button);
    }
    const auto menu = make<ContextMenuButton>(CGRect{}, Glyph::HeaderButtons::more, make<ShowOffer>(), graph);
    menu->setTranslatesAutoresizingMaskIntoConstraints(false);
    NSLayoutConstraint::activate(sizeConstraints(*menu, GlyphButton::navBarSize));
    others.push_back(menu);
    others.push_back(make<DynamicContextMenuButton>(CGRect{}));
    row(others);
  }

  void textButtons() {
    Views onBlur, onFill;
    for (const bool isBusy : {false, true}) {
      const auto vibrant = make<VEVButtonContainer>(VEVButtonStyle{.glyph = Glyph{"play.fill", 13}, .rounded = isBusy});
      vibrant->content()->setTitle("Play", State::normal);
      const auto round = make<RoundHeaderButton>(CGRect{});
      round->setTitle("Subscribe", State::normal);
      for (const auto& each : {Ref<UIView>(vibrant), Ref<UIView>(round)})
        NSLayoutConstraint::activate({each->heightAnchor().constraintEqualToConstant(44)});
      onBlur.push_back(vibrant);
      onBlur.push_back(round);
      if (isBusy) vibrant->setProgressVisible(true), round->setProgressVisible(true);

      const auto filter = make<FilterButton>(FilterButton::defaultConfiguration());
      auto configuration = *filter->configuration();
      configuration.title = isBusy ? "Downloaded" : "All Episodes";
      filter->setConfiguration(configuration);
      filter->setSelected(isBusy);
      onFill.push_back(filter);
    }
    row(onBlur);
    row(onFill);
  }

  void macButtons() {
    using enum MacButton::Style;
    for (const auto fill : {MacButton::Fill::keyColor, MacButton::Fill::lightKeyColor, MacButton::Fill::clear}) {
      Views buttons;
      for (const auto style : {standard, rounded, round, text, sheet}) {
        const auto glyph = style == text || style == sheet ? MacButton::Symbol::none : MacButton::Symbol::play;
        const auto button = make<MacButton>(style, glyph, fill);
        if (style != round) button->setTitle("Play", State::normal);
        buttons.push_back(button);
      }
      row(buttons);
    }
    const auto busy = make<MacButton>(tall, MacButton::Symbol::none, MacButton::Fill::keyColor);
    busy->setTitle("Continue", State::normal);
    busy->setProgressVisible(true);
    const auto follow = make<MacSubscribeButton>(), followed = make<MacSubscribeButton>();
    follow->update({PodcastOfferState::Kind::notFollowing, "Follow"});
    followed->update({PodcastOfferState::Kind::following});
    row({busy, follow, followed});

    Views controls;
    for (const auto style : {MacSegmentedControl::Style::chrome, MacSegmentedControl::Style::clear}) {
      const auto control =
          make<MacSegmentedControl>(style, std::vector<MacSegmentedControl::Item>{{"Day"}, {"Week"}, {"Month"}});
      control->setSelectedSegmentIndex(1);
      controls.push_back(control);
    }
    row(controls);
  }

  void links() {
    const auto action = make<FlowAction>(FlowPage::search);
    action->setTitle("The Night Shift");
    const auto link = make<ChevronButton>(CGRect{});
    link->setFontUseCase(IdiomSpecificFontUseCase::subhead());
    link->setAction(action);
    link->setTintColor(Theme::appTintColor());
    Views views{link};
    for (const auto style : {PrimaryButtonView::Style::round, PrimaryButtonView::Style::roundedRect}) {
      const auto view = make<PrimaryButtonView>(style, graph);
      view->applyArtwork(ArtworkModel{.urlTemplate = "https://catalogue.example/art/1/{w}x{h}{c}.{f}",
                                      .backgroundColor = Theme::corvinaPurpleColor()});
      view->applyAction(action);
      views.push_back(view);
    }
    const auto legacy = make<LegacyPrimaryButtonView>();
    legacy->icon()->setBackgroundColor(Theme::corvinaPurpleColor());
    legacy->button()->setAction(action);
    views.push_back(legacy);
    for (const auto& view : views) row({view});
  }

  Ref<BaseObjectGraph> graph = startServicesOfTestApp();
  Ref<UIStackView> rows = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::leading, 12);
};

TEST(ControlSheet, showsEveryControlInEachState) {
  resetSystem();
  for (const auto& [name, traits] : appearancesToPaint()) {
    SCOPED_TRACE(name);
    const auto window = make<UIWindow>();
    window->setBackgroundColor(Theme::backgroundColor());
    window->setTintColor(Theme::appTintColor());
    window->resize({520, name == "largest text" ? 1100.0 : 860.0}, traits);
    window->makeKeyAndVisible();
    std::optional<Sheet> sheet;
    window->performAsCurrent([&] { sheet.emplace(window); });
    RunLoop::main().run(1.1);
    EXPECT_THAT(cutTexts(*window), testing::ElementsAre());
    Painting("controls " + name, window->bounds().size, [&](CGContext& context) { window->paint(context); });
    window->setHidden(true);
  }
  resetSystem();
}

}
}
