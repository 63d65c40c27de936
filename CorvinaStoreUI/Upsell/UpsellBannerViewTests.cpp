#include "CorvinaStoreUI/Upsell/UpsellBannerView.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Upsell/EntitlementBadgeView.h"
#include "CorvinaStoreUI/Upsell/SubscriptionNameAreaView.h"
#include "CorvinaStoreUI/Upsell/UpsellArtworkView.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

Ref<Action> titled(const std::string& title) {
  const auto action = make<Action>();
  action->setTitle(title);
  return action;
}

ArtworkModel picture(CGSize size, const Ref<UIColor>& color) {
  const auto image = UIGraphicsImageRenderer(size, {}).image([&] {
    color->setFill();
    UIRectFill(CGRect({}, size));
  });
  return {.urlTemplate = "",
          .width = size.width,
          .height = size.height,
          .backgroundColor = color,
          .fetchImage = [image](CGSize, const std::function<void(Ref<UIImage>)>& completion) { completion(image); }};
}

Ref<UpsellBanner> offer() {
  const auto banner = make<UpsellBanner>();
  banner->setShortTitle("Lanternfold Plus");
  banner->setSubtitle("Try it free for a week");
  banner->setCta("Try");
  banner->setSubscriptionName("Lanternfold");
  banner->setAction(titled("Offer"));
  banner->setArtwork(picture({57, 57}, UIColor::rgb(0.8, 0.3, 0.1)));
  banner->setArtworkShowsPlus(true);
  banner->setChannelLinkAction(titled("Channel"));
  return banner;
}

Ref<UpsellBanner> offerWith(const std::function<void(UpsellBanner&)>& change) {
  const auto banner = offer();
  change(*banner);
  return banner;
}

Ref<UpsellBannerView> show(const Ref<UpsellBanner>& model, CGFloat pageWidth, const Ref<ArtworkLoader>& loader) {
  const auto banner = make<UpsellBannerView>(UpsellBannerView::LayoutStyle::compact);
  banner->setSizeClass(SizeClass(pageWidth));
  banner->applyModel(model, loader);
  const auto width = std::min(pageWidth - 32, UpsellBannerView::maximumWidth);
  banner->widthAnchor().constraintEqualToConstant(width)->setActive(true);
  return banner;
}

TEST(UpsellBanner, looksRightInEachForm) {
  resetSystem();
  const std::vector<Ref<UpsellBanner>> offers{
      offerWith([](UpsellBanner& banner) {
        banner.setShortTitle("Every episode, early and without adverts.");
        banner.setCta("Try It Free");
      }),
      offerWith([](UpsellBanner& banner) { banner.setPrefersStackedLabels(true); }),
      offerWith([](UpsellBanner& banner) {
        banner.setShowsEntitlementsArrow(true);
        banner.setEntitlementsAction(titled("Open"));
        banner.setSubtitleAction(titled("Sign in"));
      }),
      offerWith([](UpsellBanner& banner) {
        banner.setSubscriptionName(std::nullopt);
        banner.setArtwork(std::nullopt);
      })};
  const auto fill = [&](const Ref<UIWindow>& window) {
    const auto loader = startServicesOfTestApp()->inject<ArtworkLoader>();
    const auto width = window->bounds().width();
    const auto column = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::leading, 12);
    for (const auto& model : offers) column->addArrangedSubview(show(model, width, loader));
    column->addArrangedSubview(show(offer(), 320, loader));
    const auto tiles = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::top, 24);
    const auto addTile = [&](CGFloat side, CGFloat pageWidth, bool isEntitled) {
      const auto tile = make<UpsellArtworkView>();
      tile->setArtworkSize({270, 270});
      tile->setSizeClass(SizeClass(pageWidth));
      tile->widthAnchor().constraintEqualToConstant(side)->setActive(true);
      tile->apply({.artwork = picture({270, 270}, UIColor::rgb(0.1, 0.4, 0.5))}, offer(), isEntitled, loader);
      tiles->addArrangedSubview(tile);
    };
    addTile(270, width, false);
    addTile(270, width, true);
    addTile(180, 500, false);
    addTile(120, 320, false);
    const auto page = make<UIView>();
    addFillingSubview(*window, page);
    addConstrainedSubviews(*page, {column, tiles});
    NSLayoutConstraint::activate({column->topAnchor().constraintEqualTo(page->topAnchor(), 50),
                                  column->leadingAnchor().constraintEqualTo(page->leadingAnchor(), 16),
                                  tiles->topAnchor().constraintEqualTo(column->topAnchor()),
                                  tiles->leadingAnchor().constraintEqualTo(column->trailingAnchor(), 24)});
  };
  showInEachForm("offers in pages", fill, [](const Ref<UIWindow>& window, const std::string& form) {
    EXPECT_THAT(cutTexts(*window), IsEmpty()) << form;
  });
}

TEST(UpsellBanner, saysWhoseOfferItIsByAWordmarkOrAText) {
  resetSystem();
  const auto loader = startServicesOfTestApp()->inject<ArtworkLoader>();
  const auto line = make<SubscriptionNameAreaView>();
  const auto wordmark = picture({120, 30}, UIColor::white());
  for (const auto& shown : {std::optional<ArtworkModel>(), std::optional(wordmark), std::optional<ArtworkModel>()}) {
    line->applyModel(offerWith([&](UpsellBanner& banner) { banner.setWordmarkArtwork(shown); }), loader);
    EXPECT_EQ(line->titleLabel()->isHidden(), shown.has_value());
    EXPECT_EQ(line->wordmarkArtworkView()->isHidden(), !shown);
  }
  resetSystem();
}

TEST(UpsellBanner, aTileKeepsNothingOfTheLastShow) {
  resetSystem();
  const auto loader = startServicesOfTestApp()->inject<ArtworkLoader>();
  const auto tile = make<UpsellArtworkView>(CGRect(0, 0, 270, 400));
  tile->setArtworkSize({270, 270});
  const ArtworkModel cover{
      .urlTemplate = "https://catalogue.example/art/soup-weather/{w}x{h}{c}.{f}", .width = 270, .height = 270};
  tile->apply({.artwork = cover}, offer(), false, loader);
  RunLoop::main().run(1);
  EXPECT_TRUE(tile->artworkView()->image());
  EXPECT_TRUE(tile->contains(*tile->bannerView()));
  tile->apply({.artwork = cover}, nullptr, false, loader);
  tile->apply({}, nullptr, false, loader);  // while the cover may still be on its way
  RunLoop::main().run(1);
  EXPECT_FALSE(tile->artworkView()->image());
  EXPECT_FALSE(tile->contains(*tile->bannerView()));
  resetSystem();
}

TEST(UpsellBanner, runsWhatIsTapped) {
  resetSystem();
  const auto loader = startServicesOfTestApp()->inject<ArtworkLoader>();
  const auto page = make<RecordingPage>(CGRect(0, 0, 390, 844));
  const auto window = make<UIWindow>();
  window->addSubview(page);
  window->makeKeyAndVisible();
  const auto banner = make<UpsellBannerView>(UpsellBannerView::LayoutStyle::compact);
  addConstrainedSubviews(*page, {banner});
  NSLayoutConstraint::activate({banner->centerXAnchor().constraintEqualTo(page->centerXAnchor()),
                                banner->centerYAnchor().constraintEqualTo(page->centerYAnchor()),
                                banner->widthAnchor().constraintEqualToConstant(358)});
  const auto titlesAfterTaps = [&](const Ref<UpsellBanner>& model) {
    banner->applyModel(model, loader);
    window->layoutIfNeeded();
    page->runner->actions.clear();
    const auto area = banner->bounds();
    const auto& button = banner->benefitButton();
    const auto nearButton = button->convertTo(CGPoint{button->bounds().midX(), -6}, banner.get());
    for (const auto point : {nearButton, banner->subtitleLabel()->convertTo(CGPoint{20, 8}, banner.get()),
                             CGPoint{area.maxX() - 40, 20}, CGPoint{area.midX(), area.midY()}}) {
      InputDispatcher::shared().tap(banner.get(), point);
      RunLoop::main().run(1);
    }
    std::vector<std::string> titles;
    for (const auto& action : page->runner->actions) titles.push_back(*action->title());
    return titles;
  };
  EXPECT_THAT(titlesAfterTaps(offer()), ElementsAre("Offer", "Channel", "Channel", "Channel"));
  EXPECT_THAT(titlesAfterTaps(offerWith([](UpsellBanner& banner) {
                banner.setSubtitleAction(titled("Sign In"));
                banner.setEntitlementsAction(titled("Open"));
              })),
              ElementsAre("Offer", "Sign In", "Channel", "Open"));
  EXPECT_THAT(titlesAfterTaps(offerWith([](UpsellBanner& banner) { banner.setChannelLinkAction(nullptr); })),
              ElementsAre("Offer"));
  EXPECT_THAT(titlesAfterTaps(offerWith([](UpsellBanner& banner) { banner.setCta(std::nullopt); })),
              ElementsAre("Offer", "Channel", "Channel", "Channel"));

  const auto purchase = make<ChannelOfferAction>();
  banner->applyModel(offerWith([&](UpsellBanner& banner) { banner.setAction(purchase); }), loader);
  page->runner->actions.clear();
  const auto place = banner->benefitButton()->convertTo(CGPoint{20, 10}, banner.get());
  for (int clicks = 0; clicks < 2; clicks++) {
    InputDispatcher::shared().tap(banner.get(), place);
    RunLoop::main().run(0.5);  // else it is the rest of a double click, which the toolkit leaves out
  }
  EXPECT_THAT(page->runner->actions, ElementsAre(purchase)) << "while it is being bought";
  window->setHidden(true);
  resetSystem();
}

}
}
