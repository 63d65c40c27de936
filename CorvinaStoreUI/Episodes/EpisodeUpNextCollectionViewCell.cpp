/*
 * Shows one episode as a square artwork with four texts below it, and keeps them current after the
 * cell is filled. applyModel stores the episode, then starts two feeds that outlast the call: the
 * play state, which drives the reason, the title's font and the playing mark, and the link to the
 * show, which may arrive later and is shared between cells through a cache. Both feeds ask for a
 * new layout, and layoutSubviews places the texts by their line counts. Taps and accessibility
 * actions run the same stored actions, so a text without one offers nothing.
 */
#include "CorvinaStoreUI/Episodes/EpisodeUpNextCollectionViewCell.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/LegacyArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"
#include "CorvinaStoreUI/Episodes/EpisodeUpNextDimensions.h"
#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "CorvinaStoreUI/Playback/InlineNowPlayingIndicator.h"
#include "CorvinaStoreUI/Playback/NowPlayingIndicator.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Comes off the width of the reason only while the mark shows; a hidden mark leaves the reason its
// full width.
constexpr CGFloat nowPlayingIndicatorSpacing = 6;

// Shared by all cells, so an episode that scrolls back in finds its link without asking the
// library again. The cache is allocated once and never destroyed, which keeps it usable while
// other statics are torn down at exit.
Cache<std::string, Combine::Subject<std::optional<ShowLinkInfo>>>& showLinks() {  // by the uuid of the episode
  static auto& cache = *new auto(make<Cache<std::string, Combine::Subject<std::optional<ShowLinkInfo>>>>(true));
  return *cache;
}

// Needs a podcast for the showTitle kind, which showLinkAction checks before it calls this.
std::string showLinkText(const ShowLinkInfo& info) {
  constexpr int mostCounted = 20;
  // Up to 20 the number is part of the text; from 21 on a text without a number takes its place.
  // So 20 newer episodes are counted and 21 are just "newer".
  const auto counted = [&](const char* format, const char* otherwise) {
    return info.count <= mostCounted ? localizedFormattedString(format, info.count) : localizedString(otherwise);
  };
  switch (info.kind) {
    case ShowLinkInfo::Kind::showTitle:
      return info.podcast->title().value_or("");
    case ShowLinkInfo::Kind::show:
      return localizedString("iOS.Corvina.MoreEpisodes");
    case ShowLinkInfo::Kind::newerEpisodes:
      return counted("NEWER_EPISODES_FORMAT", "iOS.Corvina.NewerEpisodes");
    case ShowLinkInfo::Kind::moreEpisodes:
      return counted("MORE_EPISODES_FORMAT", "iOS.Corvina.MoreEpisodes");
    // New episodes have no upper limit: 25 of them still read as 25, where 25 newer ones would
    // lose their number.
    case ShowLinkInfo::Kind::newEpisodes:
      break;
  }
  return localizedFormattedString("NEW_EPISODES_FORMAT", info.count);
}

// Null when there is nothing to link to. The text travels as the action's title, so the label and
// the action can't disagree.
Ref<Action> showLinkAction(const std::optional<ShowLinkInfo>& info) {
  if (!info || !info->podcast) return nullptr;
  const auto action = make<FlowAction>(FlowPage::podcast, info->podcast);
  action->setTitle(showLinkText(*info));
  action->setPageUrl(URL::parse(info->podcast->uuid()));
  return action;
}

// Adds up the spaces from baseline to baseline, which reaches the baseline of the last text, and
// one line height for each further line a text has room for. On the phone each text has one line,
// so only the four spaces count; on the pad the title adds one more line.
CGFloat upNextTextHeight(const UITraitCollection& traits) {
  const auto& dimensions = EpisodeUpNextDimensions::dimensionsFor(traits);
  CGFloat height = 0;
  for (const auto* dimension : dimensions.all()) {
    const auto line = dimension->useCase.font(traits)->lineHeight();
    // Lines are rounded up to whole pixels: at a scale of 2, a line of 20.3 points counts as 20.5.
    height += dimension->space().value(traits) +
              (dimension->sizingNumberOfLines - 1) * roundedToScaleOf(line, traits, FloatingPointRoundingRule::up);
  }
  const auto last = dimensions.showLinkInfo.useCase.font(traits);
  // Adds what the last line needs below its baseline at the text size of these traits, less the
  // part that may hang below the cell. layoutSubviews gives that part back to the texts, so both
  // must use lastLabelDescent.
  return height + std::abs(last->descender()) + std::abs(last->leading()) - dimensions.lastLabelDescent();
}

}

// The height is the width, for the square artwork, plus the texts: a cell 160 wide with 84 of text
// is 244 high. layoutSubviews splits the cell the same way.
ShelfCell EpisodeUpNextCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&,
                                                     const UITraitCollection& traits) {
  return {.layout = ShelfGrid{.columns = Grid::d,
                              .cellHeight = {.fractionOfWidth = 1, .absolute = upNextTextHeight(traits)},
                              .fixedHeightPosition = ShelfCellFixedHeightPosition::below}};
}

// The artwork views exist before the base class is set up, so artworkView and artworkContainer
// have something to return if they are called during it. The dimensions come next, because the
// mark and every label are made from them.
void EpisodeUpNextCollectionViewCell::init(CGRect frame) {
  artworkView_ = make<LegacyArtworkWithPlaybackStatusView>();
  artworkContainer_ = make<ArtworkContainer>(ArtworkContainer::Style::general, artworkView_);
  UICollectionViewCell::init(frame);
  dimensions_ = &EpisodeUpNextDimensions::dimensionsFor(traitCollection());
  contentView()->setLayoutMargins({});
  // Without app services the cell has no mark, and later code that touches it checks for that
  // first.
  if (const auto* app = AppServices::shared())
    nowPlayingIndicator_ = app->libraryViewControllerProvider->makeInlineNowPlayingIndicator();
  if (nowPlayingIndicator_) {
    nowPlayingIndicator_->view()->setTintColor(dimensions_->reason.color);
    // Starts out invisible, which matches showsNowPlayingIndicator_ being false.
    nowPlayingIndicator_->view()->setAlpha(0);
    contentView()->addSubview(nowPlayingIndicator_->view());
  }
  contentView()->addSubview(artworkContainer_);

  // The lines that the cell has room for are one budget that the texts share: 4 on the phone, 5 on
  // pad and Mac. The group must be replaced before the first makeLabel, since makeLabel registers
  // each label in it.
  int lines = 0;
  for (const auto* dimension : dimensions_->all()) lines += dimension->sizingNumberOfLines;
  lineCountLayoutGroup_ = LineCountLayoutGroup(lines);
  // The order of these calls is the order of the labels in labelLayout_.
  reasonLabel_ = makeLabel(dimensions_->reason);
  titleLabel_ = makeLabel(dimensions_->title);
  summaryLabel_ = makeLabel(dimensions_->summary);
  showLinkInfoLabel_ = makeLabel(dimensions_->showLinkInfo);
  reasonLabel_->setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::reason));
  titleLabel_->setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::title));
  summaryLabel_->setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::summary));
  showLinkInfoLabel_->setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::showLinkInfo));

  // The pointer interaction sits on the label itself, so the label has to accept events.
  showLinkInfoLabel_->setUserInteractionEnabled(true);
  showLinkInfoLabel_->addInteraction(make<UIPointerInteraction>(weak<UIPointerInteractionDelegate>(this)));
  installHoverGestureRecognizer();
  // One recognizer on the whole cell serves the title, the link and the artwork; targetAt tells
  // them apart by position.
  tapRecognizer_ = make<UITapGestureRecognizer>(TargetAction(this, &EpisodeUpNextCollectionViewCell::tapped));
  addGestureRecognizer(tapRecognizer_);
}

// Registers the label in both layouts: one decides how many lines it gets, the other where it
// goes. A label made any other way would be left out of layoutSubviews.
Ref<DynamicTypeLabel> EpisodeUpNextCollectionViewCell::makeLabel(const EpisodeUpNextDimension& dimension) {
  const auto label = make<DynamicTypeLabel>(dimension.useCase, dimension.maxNumberOfLines);
  label->setTextColor(dimension.color);
  labelLayout_.labelAttributes.push_back({label, dimension.space(), true, true});
  lineCountLayoutGroup_.addLabel(label, dimension.maxNumberOfLines, dimension.priority);
  contentView()->addSubview(label);
  return label;
}

// The episode

void EpisodeUpNextCollectionViewCell::configure(const ModernShelf::ItemPresentation&,
                                                const Ref<BaseObjectGraph>& objectGraph) {
  // Only stored here; updateReason reads it the next time the play state is reported.
  storeDataProvider_ = objectGraph->optional<StoreDataProvider>();
}

// Needs a model. It is stored before anything else is fetched or followed, because fetchShowLink
// and updateReason read episode_.
void EpisodeUpNextCollectionViewCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  // A recycled cell may still be drawn as hovered from the episode before.
  CorvinaStoreUI::setHovering(*this, false, false);
  episode_ = model;
  artworkView_->configure(model);
  artworkContainer_->configure(model);
  titleLabel_->setText(model->title());
  const auto summary = rowText(model->summary());
  // An empty summary is passed as null, so the label holds no text at all.
  summaryLabel_->setAttributedText(summary->string().empty() ? nullptr : summary);
  // Elsewhere both actions stay null, so only the link to the show takes taps and a tap on the
  // rest selects the cell.
  if (isMac()) {
    artworkAction_ = model->subtitleAction();
    titleAction_ = titleAction(*model);
    titleLabel_->setUserInteractionEnabled(titleAction_ != nullptr);
    summaryLabel_->setUserInteractionEnabled(titleAction_ != nullptr);
  }
  fetchShowLink();

  // Without this, a recycled cell in a window would fade the mark in or out for a change that is
  // only a change of episode.
  performWithoutAnimation([&] {
    playbackStatusPresenter_ = followPlayState(episodeStateIdentifier(*model), weak(this));
    // With nothing to follow, no state would be reported, so an empty one is applied by hand to
    // set the reason and the title's font.
    if (!playbackStatusPresenter_) playStateDidChange({});
  });
  // titleAction_ may have come or gone under a pointer that hasn't moved.
  updateHoverUnderlines();
  setNeedsLayout();
}

Ref<ArtworkView> EpisodeUpNextCollectionViewCell::artworkView() const { return artworkView_; }
// As wide as the cell and just as high, like the frame that layoutSubviews gives the container.
CGSize EpisodeUpNextCollectionViewCell::preferredArtworkSize() const {
  const auto width = contentView()->bounds().width();
  return {width, width};
}

// Play state

void EpisodeUpNextCollectionViewCell::playStateDidChange(const EpisodePlayState& state) {
  playState_ = state;
  updateReason();
  titleLabel_->setFontUseCase(state.isNotStarted() ? dimensions_->unplayedTitle : dimensions_->title.useCase);
  const auto mark = nowPlayingIndicatorState(state);
  // The mark is set before it fades in, so it never appears with an old state. Inactive isn't
  // passed on, so it keeps its last look while it fades out.
  if (nowPlayingIndicator_ && mark != NowPlayingIndicatorState::inactive) nowPlayingIndicator_->setState(mark);
  showNowPlayingIndicator(state.current() != nullptr);
  setNeedsLayout();
}

void EpisodeUpNextCollectionViewCell::updateReason() {
  EyebrowBuilder::Options options{
      .context = EyebrowBuilder::Hearken{playState_}, .uppercase = true, .showsSubscriptionBadge = true};
  if (storeDataProvider_) options.explicitSymbol = storeDataProvider_->explicitSymbol();
  reasonLabel_->setText(make<EyebrowBuilder>(episode_, options)->caption());
}

// Calls that change nothing return early, so repeated reports of a state don't restart the fade.
void EpisodeUpNextCollectionViewCell::showNowPlayingIndicator(bool shows) {
  if (!nowPlayingIndicator_ || std::exchange(showsNowPlayingIndicator_, shows) == shows) return;
  // The layout is done inside the change, so the reason slides aside together with the fade
  // instead of jumping at the next layout pass.
  const auto change = [this] {
    nowPlayingIndicator_->view()->setAlpha(showsNowPlayingIndicator_ ? 1 : 0);
    setNeedsLayout();
    layoutIfNeeded();
  };
  if (!window() || !areAnimationsEnabled()) return change();
  animate(0.1, change);
}

// The link to the show

void EpisodeUpNextCollectionViewCell::fetchShowLink() {
  showLink_ = {};
  setShowLinkInfoAction(nullptr);
  const auto episode = as<LibraryEpisodeLockup>(episode_);
  const auto* app = AppServices::shared();
  if (!episode || !app) return;
  if (const auto known = showLinks().get(episode->uuid())) return follow(*known);
  answerOf(app->libraryDataProvider->showLinkInfo(episode->uuid()))
      ->then(weakly(this, [episode](EpisodeUpNextCollectionViewCell& self, const Result<ShowLink>& link) {
        if (!link)
          return MCRLog("can't fetch episode count observer for podcast: " + episode->podcastUuid() +
                            " due to error: " + link.error()->description(),
                        LogType::fault);
        if (!link.value()) return;
        // Cached before the cell is compared, so the answer serves later cells even if this one
        // has moved on. If it asked for A and now shows B, A's answer is kept but not followed.
        showLinks().set(episode->uuid(), link.value());
        const auto shown = as<LibraryEpisodeLockup>(self.episode_);
        // Compared by uuid, not by object, so a fresh model of the same episode still gets its
        // link.
        if (shown && shown->uuid() == episode->uuid()) return self.follow(link.value());
        Logger().info(
            "CANCEL subscription to fetched observer because the underlying model changed, probably due to "
            "cell recycling. Episode currently applied to this cell: %{public}s Episode associated to "
            "fetched oberver: %{public}s",
            self.episode_->title().value_or("nil"), episode->title().value_or("nil"));
      }));
}

// The subscription lasts as long as showLink_ holds it; assigning a new one ends the old. Every
// value sent replaces the link, and an empty one removes it.
void EpisodeUpNextCollectionViewCell::follow(const ShowLink& link) {
  showLink_ =
      link->sink(weakly(this, [](EpisodeUpNextCollectionViewCell& self, const std::optional<ShowLinkInfo>& info) {
        self.setShowLinkInfoAction(showLinkAction(info));
      }));
}

// The only place that sets the action, so the label's text is always its title. A null action
// empties the label.
void EpisodeUpNextCollectionViewCell::setShowLinkInfoAction(Ref<Action> action) {
  showLinkInfoAction_ = std::move(action);
  showLinkInfoLabel_->setText(showLinkInfoAction_ ? showLinkInfoAction_->title() : std::nullopt);
  updateHoverUnderlines();
  setNeedsLayout();
}

// Layout

void EpisodeUpNextCollectionViewCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  const auto bounds = contentView()->bounds();
  const auto width = bounds.width();
  artworkContainer_->setFrame({0, 0, width, width});
  // Starts right below the artwork and reaches past the cell by the descent that the height left
  // out. A cell of 160 by 244 with a descent of 5 gives the texts 89 from y = 160. The floor of 0
  // covers a cell lower than it is wide.
  const CGRect texts{0, width, width, std::max<CGFloat>(bounds.height() - width + dimensions_->lastLabelDescent(), 0)};
  lineCountLayoutGroup_.layout(texts.size);
  labelLayout_.layout(texts, *this);
  // The summary begins at the cell's leading edge, even if its own language runs the other way.
  const auto summary = summaryLabel_->frame();
  // Cut down to the width the text needs, so there is no spare room in which it could align to the
  // far side; never wider than the cell.
  const auto summaryWidth = std::min(summaryLabel_->sizeThatFits(summary.size).width, width);
  summaryLabel_->setFrame(leadingRect({0, summary.minY(), summaryWidth, summary.height()}, *contentView()));
  placeNowPlayingIndicator();
}

// Must follow a fresh layout of the labels. Run twice on the same frame, it would narrow the
// reason twice.
void EpisodeUpNextCollectionViewCell::placeNowPlayingIndicator() {  // on the baseline of the reason, which makes room
  if (!nowPlayingIndicator_) return;
  auto reason = reasonLabel_->frame();
  const auto size = nowPlayingIndicator_->size(std::floor(reasonLabel_->font()->lineHeight()));
  const auto baseline = reason.minY() + roundedToScaleOf(reasonLabel_->firstBaselineFromTop(), *reasonLabel_,
                                                         FloatingPointRoundingRule::up);
  // Placed even while invisible, so it fades in where it belongs. Its bottom edge sits on the
  // baseline.
  nowPlayingIndicator_->view()->setFrame(
      {{isRightToLeft() ? reason.maxX() - size.width : reason.minX(), baseline - size.height}, size});
  if (!showsNowPlayingIndicator_) return;
  // With a mark 12 wide, 18 are taken: a reason from 0 to 160 then runs from 18 to 160. Right to
  // left, the mark sits at 148 and the reason runs from 0 to 142.
  const auto taken = size.width + nowPlayingIndicatorSpacing;
  reason.size.width = std::max<CGFloat>(reason.width() - taken, 0);
  if (!isRightToLeft()) reason.origin.x += taken;
  reasonLabel_->setFrame(reason);
}

// Taps

bool EpisodeUpNextCollectionViewCell::isInTitleArea(CGPoint point) const {  // the title's column below the artwork
  const auto title = titleLabel_->frame();
  const auto top = artworkContainer_->frame().maxY();
  return surrounds({title.minX(), top, title.width(), bounds().maxY() - top}, point);
}
bool EpisodeUpNextCollectionViewCell::isInShowLinkInfoArea(CGPoint point) const {
  return !showLinkInfoLabel_->isHidden() && surrounds(showLinkInfoLabel_->frame(), point);
}

// The link is tested before the title, whose area covers it; the other way round, a title action
// would swallow its taps. What is left falls to the artwork's action, which may be null.
EpisodeUpNextCollectionViewCell::Target EpisodeUpNextCollectionViewCell::targetAt(CGPoint point) {
  if (showLinkInfoAction_ && isInShowLinkInfoArea(point)) return {showLinkInfoAction_, showLinkInfoLabel_};
  if (titleAction_ && isInTitleArea(point)) return {titleAction_, titleLabel_};
  return {artworkAction_, strong(this)};
}

bool EpisodeUpNextCollectionViewCell::gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) {
  if (&recognizer != tapRecognizer_.get()) return UICollectionViewCell::gestureRecognizerShouldBegin(recognizer);
  return targetAt(recognizer.location(this)).action != nullptr;  // else the tap selects the episode
}

void EpisodeUpNextCollectionViewCell::tapped() {
  // Looked up again instead of kept from gestureRecognizerShouldBegin, as the link can change or
  // vanish in between.
  const auto target = targetAt(tapRecognizer_->location(this));
  if (target.action) runAction(target.action, target.sender, *this);
}

std::vector<UIAccessibilityCustomAction> EpisodeUpNextCollectionViewCell::accessibilityCustomActions() const {
  using Self = EpisodeUpNextCollectionViewCell;
  // The method is const, but the handlers run actions on the cell and need it mutable.
  auto* self = const_cast<Self*>(this);
  std::vector<UIAccessibilityCustomAction> actions;
  if (titleAction_)
    actions.push_back({titleLabel_->text().value_or(""), weakly(self, &Self::accessibilityActivateTitleAction)});
  if (showLinkInfoAction_)
    actions.push_back(
        {showLinkInfoLabel_->text().value_or(""), weakly(self, &Self::accessibilityActivateShowLinkInfoAction)});
  return actions;
}

// Checks again, because the action may be gone by the time it is called. The local reference keeps
// the action alive even if running it gives the cell a new model.
bool EpisodeUpNextCollectionViewCell::accessibilityActivateTitleAction() {
  if (const auto action = titleAction_) return runAction(action, titleLabel_, *this), true;
  return false;
}
bool EpisodeUpNextCollectionViewCell::accessibilityActivateShowLinkInfoAction() {
  if (const auto action = showLinkInfoAction_) return runAction(action, showLinkInfoLabel_, *this), true;
  return false;
}

// Pointer

void EpisodeUpNextCollectionViewCell::updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer) {
  const auto point = recognizer.location(this);
  // Both can be true at once, as the title's area includes the link; updateHoverUnderlines lets
  // the link win.
  isHoveringOnTitle_ = isHovering && isInTitleArea(point);
  isHoveringOnShowLink_ = isHovering && isInShowLinkInfoArea(point);
  updateHoverUnderlines();
}

void EpisodeUpNextCollectionViewCell::updateHoverUnderlines() {
  if (!isMac()) return;
  setUnderlined(*titleLabel_, isHoveringOnTitle_ && !isHoveringOnShowLink_ && titleAction_);
  setUnderlined(*showLinkInfoLabel_, isHoveringOnShowLink_);
}

// Only the drawn text reacts, not the empty rest of the label's frame. The location is in the
// label's coordinates, because the interaction was added to the label.
std::optional<UIPointerRegion> EpisodeUpNextCollectionViewCell::regionFor(UIPointerInteraction&, CGPoint location,
                                                                          const UIPointerRegion&) {
  const auto text = showLinkInfoLabel_->textRect(showLinkInfoLabel_->bounds());
  return text.contains(location) ? std::optional(UIPointerRegion{.rect = text}) : std::nullopt;
}

std::optional<UIPointerStyle> EpisodeUpNextCollectionViewCell::styleFor(UIPointerInteraction&, const UIPointerRegion&) {
  // Negative insets enlarge: text of 100 by 20 gets a highlight of 120 by 28.
  const auto text = showLinkInfoLabel_->textRect(showLinkInfoLabel_->bounds()).inset({-4, -10, -4, -10});
  return UIPointerStyle{.effect = UIPointerStyle::Effect::highlight,
                        .preview = make<UITargetedPreview>(showLinkInfoLabel_),
                        .shape = UIPointerShape{.rect = showLinkInfoLabel_->convertTo(text, this)}};
}

}
