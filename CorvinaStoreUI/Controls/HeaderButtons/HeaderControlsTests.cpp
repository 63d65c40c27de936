/*
 * Exercises two header controls without any page around them: a button row that is filled,
 * refilled and emptied, and a follow button that is sent one state after another. Both tests begin
 * with resetSystem, so that nothing from an earlier test counts. What is checked is what the
 * controls show afterwards: image, title, handlers and size.
 */
#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "CorvinaStoreUI/Artwork/CachingArtworkView.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/ExpandableFollowButton.h"
#include "CorvinaStoreUI/Headers/PrimaryButtonView.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(HeaderControls, aReusedProviderRowKeepsNothingOfTheLastShow) {
  resetSystem();
  const auto row = make<PrimaryButtonView>(PrimaryButtonView::Style::roundedRect, startServicesOfTestApp());
  const auto artwork = [](const std::string& name) {
    return ArtworkModel{.urlTemplate = "https://catalogue.example/none/" + name + "/{w}x{h}{c}.{f}"};
  };
  const auto action = make<FlowAction>(FlowPage::podcast);
  action->setTitle("Last Show");
  row->applyAction(action);
  row->applyArtwork(artwork("last"));
  // Gives the first load time to end before an icon is put in by hand, so that a late result can't
  // disturb the checks below.
  RunLoop::main().run(1);
  row->icon()->setImage(UIImage::systemNamed("play.fill"));
  // The same artwork again must keep the picture; a different one must clear it at once, even if
  // nothing comes to replace it.
  row->applyArtwork(artwork("last"));
  EXPECT_TRUE(row->icon()->image());
  row->applyArtwork(artwork("next"));  // which fails to load
  EXPECT_FALSE(row->icon()->image());
  row->applyArtwork({});
  EXPECT_TRUE(row->icon()->isHidden());

  row->applyAction(nullptr);
  EXPECT_EQ(row->button()->title(), std::nullopt);
  EXPECT_FALSE(row->button()->hasActions(UIControl::Event::touchUpInside));
  resetSystem();
}

TEST(HeaderControls, theWideFollowButtonShrinksToItsWholeSymbol) {
  resetSystem();
  const auto button = make<ExpandableFollowButton>();
  EXPECT_TRUE(button->isHidden());
  const auto report = [&](const FollowState& state) {
    button->followStateDidChange(state, {}, CapacityLevel::enough);
    button->sizeToFit();
    return button->bounds().size;
  };
  EXPECT_GT(report({FollowState::Kind::notFollowed}).width, 60);
  const auto parts = button->subviews().size();
  // Repeated on purpose: the count of subviews taken before must still hold after three equal
  // reports, so a state that comes again adds no parts.
  for (int times = 0; times < 3; ++times) EXPECT_EQ(report({FollowState::Kind::inProgress}), CGSize(28, 28));
  EXPECT_EQ(button->subviews().size(), parts);
  EXPECT_EQ(report({FollowState::Kind::followed}), CGSize(28, 28));
  // An image view as large as its image neither cuts the symbol off nor scales it.
  EXPECT_EQ(button->imageView()->bounds().size, button->image(UIControl::State::normal)->size());
}

}
}
