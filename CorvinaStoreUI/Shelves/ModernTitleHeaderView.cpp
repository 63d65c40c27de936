/*
 * Fills the header of a shelf. The way in is apply, which stores the header and then sets artwork,
 * order of labels, title and subtitle from it. The title takes one of three forms: it opens a
 * menu, it is a link, or it is plain text, perhaps with a button beside it. In the first two,
 * titleButton_ lies over artwork and texts and takes the taps. Later changes of traits fill the
 * title again from the stored header_, and constraints measure from the baselines of the texts, so
 * they must be renewed when the column changes.
 */
#include "CorvinaStoreUI/Shelves/ModernTitleHeaderView.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/EmitLifecycle.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/PageRenderController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelUI/Separator.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Controls/Bars/ToolbarBlurEffect.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButton.h"
#include "CorvinaStoreUI/Controls/HoverStyle.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGSize artworkSize{40, 40};
constexpr CGFloat titleButtonOutset = 6;

bool isButtonBelowLabels(const UITraitCollection& traits) {
  return isAccessibilityCategory(traits.preferredContentSizeCategory) && isCompact(traits);
}

class ShelfTitleRow : public UIStackView {  // stands on the line of its texts, also beside taller artwork
 public:
  // The last view is the column of texts, as buildViews adds it after the artwork. A view added
  // behind it would take over the baseline.
  Ref<UIView> viewForFirstBaselineLayout() override { return arrangedSubviews().back(); }
};

bool isEmpty(const std::optional<std::string>& text) { return !text || text->empty(); }

// Either the style flag or the class makes an action a menu; null is none.
bool opensMenu(const Ref<Action>& action) {
  return action && (action->presentationStyle() & ActionPresentationStyle::showsAsMenu || as<MenuAction>(action));
}

// A link without a title of its own, or with an empty one, is called by the localized SEE_ALL; no
// link gives an empty name.
std::string nameOfLink(const Ref<Action>& link) {  // where the shelf has none
  return !link ? "" : isEmpty(link->title()) ? localizedString("SEE_ALL") : *link->title();
}

Ref<NSAttributedString> titleWithSymbol(const std::string& title, const std::string& symbol, const Ref<UIFont>& font,
                                        const Ref<UIColor>& color, bool isRightToLeft) {
  // As an attachment the symbol flows with the text, so it follows the last word of a title that
  // wraps.
  AttributedString sign(NSTextAttachment{
      UIImage::systemNamed(symbol, UIImageSymbolConfiguration::withFont(font, UIImageSymbolScale::small))});
  sign.addAttribute(NSAttributedStringKey::foregroundColor, color, sign.fullRange());
  // The space doesn't break, which keeps the symbol from standing alone on a line.
  auto text = AttributedString(title + "\u00A0") + sign;
  // The direction is the page's, not that of the title's letters. So the symbol comes at the
  // page's trailing end even after a title in a script that runs the other way.
  text.addAttribute(
      NSAttributedStringKey::paragraphStyle,
      NSParagraphStyle{.baseWritingDirection = isRightToLeft ? UIUserInterfaceLayoutDirection::rightToLeft
                                                             : UIUserInterfaceLayoutDirection::leftToRight},
      text.fullRange());
  return make<NSAttributedString>(std::move(text));
}

}

void ModernTitleHeaderView::init(CGRect frame) {
  UICollectionReusableView::init(frame);
  setLayoutMargins({});
  setPreservesSuperviewLayoutMargins(true);
  // The views and constraints have to exist first, since the steps below use them. buildViews puts
  // button_ into no stack; that is left to stackButton.
  buildViews();
  stackButton();
  applyStyle();
  setSeparatorOptions(separatorOptions_);
  // Starts out empty. The object graph may be null here because it is used just for loading
  // artwork.
  apply(std::nullopt, nullptr);
}

void ModernTitleHeaderView::buildViews() {
  using Event = UIControl::Event;
  backgroundView_ = make<UIVisualEffectView>();
  artworkView_ = make<ArtworkView>();
  artworkView_->setClipsToBounds(true);  // pictures of another shape
  titleLabel_ = make<DynamicTypeLabel>(style_.titleUseCase, 0);
  titleLabel_->setAccessibilityTraits(UIAccessibilityTraits::header);
  subtitleLabel_ = make<DynamicTypeLabel>(style_.subtitleUseCase, 0);
  subtitleLabel_->setTextColor(UIColor::secondaryLabel());

  button_ = make<HeaderButton>(CGRect());
  button_->setTouchOutsideMargin({10, 10, 10, 10});
  // Just below required: a long title wraps before the button is squeezed, yet the layout can
  // still be solved when there is no room at all.
  button_->setContentCompressionResistancePriority(999, UIAxis::horizontal);
  button_->setHoverStyle(defaultFloatingView());

  verticalSubStack_ = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::leading);
  // Spacing now counts from baseline to baseline, which is what titleSubtitleSpace is applied as.
  verticalSubStack_->setBaselineRelativeArrangement(true);
  horizontalSubStack_ = make<ShelfTitleRow>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, 12);
  addArrangedSubviews(*horizontalSubStack_, {artworkView_, verticalSubStack_});
  horizontalParentStack_ = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::firstBaseline, 10);
  // Equal spacing puts the texts at the leading end and the button at the trailing one, with at
  // least 10 points between them.
  horizontalParentStack_->setDistribution(UIStackView::Distribution::equalSpacing);
  horizontalParentStack_->addArrangedSubview(horizontalSubStack_);

  titleButton_ = make<UIButton>();
  titleButton_->setAccessibilityTraits(UIAccessibilityTraits::header | UIAccessibilityTraits::button);
  // Its size comes from the row it covers. With the lowest priorities its own content can neither
  // stretch nor squeeze that row.
  titleButton_->setContentCompressionResistancePriority(1, UIAxis::both);
  titleButton_->setContentHuggingPriority(1, UIAxis::both);
  titleButton_->addTarget({this, &ModernTitleHeaderView::titleButtonPressed}, Event::touchDown);
  // Each way in which a touch can end or leave is listed, or the row would stay dimmed.
  titleButton_->addTarget({this, &ModernTitleHeaderView::titleButtonReleased},
                          Event::touchDragOutside | Event::touchDragExit | Event::touchUpInside |
                              Event::touchUpOutside | Event::touchCancel);
  separator_ = make<UIView>();
  separator_->setBackgroundColor(UIColor::separator());
  addConstrainedSubviews(*this, {backgroundView_, horizontalParentStack_, titleButton_});
  // This one gets its frame in layoutSubviews, so it isn't added with the constrained views.
  addSubview(separator_);

  topConstraint_ = verticalSubStack_->firstBaselineAnchor().constraintEqualTo(topAnchor());
  // Written from the bottom edge to the baseline, so that bottomSpace counts as a positive
  // constant, as topSpace does.
  bottomConstraint_ = bottomAnchor().constraintEqualTo(verticalSubStack_->lastBaselineAnchor());
  const auto margins = layoutMarginsGuide();
  NSLayoutConstraint::activate({topConstraint_, bottomConstraint_,
                                horizontalParentStack_->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
                                horizontalParentStack_->trailingAnchor().constraintEqualTo(margins->trailingAnchor())});
  NSLayoutConstraint::activate(sizeConstraints(*artworkView_, artworkSize));
  NSLayoutConstraint::activate(fullSizeSubviewConstraints(*this, backgroundView_));
  // Negative insets make the button larger than the row: 200 by 40 becomes 212 by 52.
  constexpr auto outset = -titleButtonOutset;
  NSLayoutConstraint::activate(
      fullSizeSubviewConstraints(*horizontalSubStack_, titleButton_, {outset, outset, outset, outset}));
}

void ModernTitleHeaderView::setStyle(const Style& style) {
  // Styles are told apart by their id. One with other fonts but the same id is stored without
  // being applied to the labels and the button.
  const bool isNew = style.id != style_.id;
  style_ = style;
  if (isNew) applyStyle();
}

void ModernTitleHeaderView::applyStyle() {
  titleLabel_->setFontUseCase(style_.titleUseCase);
  subtitleLabel_->setFontUseCase(style_.subtitleUseCase);
  button_->setFontUseCase(style_.buttonUseCase);
  button_->setPreferredSymbolConfiguration(style_.buttonSymbolConfiguration, UIControl::State::normal);
  applySpacing();
}

// Sets constants and spacing but makes no constraints, so it can run again whenever the text size
// changes the values.
void ModernTitleHeaderView::applySpacing() {
  const auto traits = traitCollection();
  topConstraint_->setConstant(style_.topSpace.value(traits));
  verticalSubStack_->setSpacing(style_.titleSubtitleSpace.value(traits));
  bottomConstraint_->setConstant(style_.bottomSpace.value(traits));
}

void ModernTitleHeaderView::updateConstraints() {
  UICollectionReusableView::updateConstraints();
  applySpacing();
}

// At the largest text sizes a narrow page has no room beside the title.
void ModernTitleHeaderView::stackButton() {
  const auto traits = traitCollection();
  // This stands before the early return because the effect depends on light or dark, which can
  // change while the button stays where it is.
  backgroundView_->setEffect(ToolbarBlurEffect::effectForAppearance(traits.userInterfaceStyle));
  const bool isStacked = isButtonBelowLabels(traits);
  if (isButtonStacked_ == isStacked) return;
  isButtonStacked_ = isStacked;
  button_->removeFromSuperview();
  (isStacked ? verticalSubStack_ : horizontalParentStack_)->addArrangedSubview(button_);
  renewBaselines();
}

// They are those of the views that the column held when the constraints were made.
void ModernTitleHeaderView::renewBaselines() {
  // Turning them off and on ties them to the views that are first and last now, such as the
  // subtitle when it has moved above the title.
  for (const auto& constraint : {topConstraint_, bottomConstraint_}) {
    constraint->setActive(false);
    constraint->setActive(true);
  }
}

void ModernTitleHeaderView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionReusableView::traitCollectionDidChange(previous);
  stackButton();
  // Leads to updateConstraints, which takes the spaces for the new traits.
  setNeedsUpdateConstraints();
  constexpr auto ofSymbol = UITrait::layoutDirection | UITrait::preferredContentSizeCategory;
  // The title's symbol depends on direction and text size. Other changes, such as to dark, leave
  // the text as it is; without previous traits it is made anew.
  if (previous && !(previous->differences(traitCollection()) & ofSymbol)) return;
  showTitle();  // it may have been filled out of sight
  invalidateIntrinsicContentSize();
}

void ModernTitleHeaderView::setSeparatorOptions(SeparatorOptions options) {
  separatorOptions_ = options;
  separator_->setHidden(options == SeparatorOptions::none);
  setNeedsLayout();
}

void ModernTitleHeaderView::layoutSubviews() {
  UICollectionReusableView::layoutSubviews();
  const auto margins = directionalLayoutMargins();
  const auto end = separatorOptions_ == SeparatorOptions::marginToEdge ? 0 : margins.trailing;
  // On a page 375 wide with margins of 16 the line is 343 long, or 359 when it runs to the edge.
  // leadingRect takes the place from the leading side.
  separator_->setFrame(leadingRect(
      {margins.leading, 0, bounds().width() - margins.leading - end, Separator::thickness(traitCollection())}, *this));
}

// It lies in front of the items. What overhangs those is seen through it, and tapped there.
Ref<UIView> ModernTitleHeaderView::hitTest(CGPoint point, UIEvent* event) {
  const auto hit = UICollectionReusableView::hitTest(point, event);
  // A control keeps its touches in either case. Elsewhere the header takes them just while its
  // background shows; null passes them on to what lies behind.
  return as<UIControl>(hit) || !backgroundView_->isHidden() ? hit : nullptr;
}

void ModernTitleHeaderView::setForceHideButton(bool hides) {
  forceHideButton_ = hides;
  updateButtonVisibility();
}

void ModernTitleHeaderView::updateButtonVisibility() {
  const auto state = UIControl::State::normal;
  // Without title and image there is nothing to show, whatever the flag says.
  button_->setHidden(forceHideButton_ || (isEmpty(button_->title(state)) && !button_->image(state)));
}

void ModernTitleHeaderView::apply(const std::optional<Header>& header, const Ref<BaseObjectGraph>& objectGraph) {
  // Stored before the rest, because showTitle reads header_ and not the argument.
  header_ = header.value_or(Header());
  backgroundView_->setHidden(!header_.titleContextAction);
  const bool hasBothTexts = !isEmpty(header_.title) && !isEmpty(header_.subtitle);  // only they are as high as artwork
  showArtwork(hasBothTexts ? header_.artwork : std::nullopt, objectGraph);
  arrangeLabels(header_.displaySubtitleAsEyebrow);
  showTitle();
  subtitleLabel_->setText(header_.subtitle);
  subtitleLabel_->setHidden(isEmpty(header_.subtitle));
  invalidateIntrinsicContentSize();  // so that the list asks for the height anew
}

void ModernTitleHeaderView::arrangeLabels(bool subtitleFirst) {
  auto labels = subtitleFirst ? std::vector<Ref<UIView>>{subtitleLabel_, titleLabel_}
                              : std::vector<Ref<UIView>>{titleLabel_, subtitleLabel_};
  // The new list replaces the whole column, so a button stacked there has to be named again, at
  // the end.
  if (isButtonStacked_ == true) labels.push_back(button_);
  // In the usual order nothing moves, and the constraints needn't be renewed.
  if (verticalSubStack_->arrangedSubviews() == labels) return;
  verticalSubStack_->setArrangedSubviews(std::move(labels));
  renewBaselines();
}

void ModernTitleHeaderView::showTitle() {
  const auto title = header_.title.value_or("");
  const auto action = header_.action ? header_.action->action : nullptr;
  const bool hasMenu = opensMenu(header_.titleContextAction);
  const bool isLink = header_.action && header_.action->kind == HeaderAction::Kind::titleLink;
  const bool leadsOn = !hasMenu && isLink && !forceHideButton_;
  // A menu takes the title for itself, so an action goes to the button then, even one of kind
  // titleLink. Without a menu, a titleLink leaves the button without an action.
  const bool hasButton = hasMenu || (header_.action && !isLink);
  if (hasMenu) {
    setTitleAction(header_.titleContextAction);
    titleLabel_->setAttributedText(
        titleWithSymbol(title, "chevron.down", Fonts::title2SemiBold(), UIColor::tintColor(), isRightToLeft()));
  } else if (leadsOn) {
    setTitleAction(action);
    titleLabel_->setAttributedText(titleWithSymbol(title, isRightToLeft() ? "chevron.left" : "chevron.right",
                                                   Fonts::title2EmphShort(), UIColor::secondaryLabel(),
                                                   isRightToLeft()));
  } else {
    setTitleAction(nullptr);
    const bool isButtonAlone = hasButton && title.empty() && isEmpty(header_.subtitle);
    titleLabel_->setText(isButtonAlone ? " " : title);  // it needs a line to stand on
  }
  setAction(*button_, hasButton ? action : nullptr, true);
  // Comes after setAction, as it looks at the title and image that the button has now.
  updateButtonVisibility();
  accessibilityHasContextAction_ = hasButton;
  constexpr auto outset = titleButtonOutset;
  titleButton_->setHoverStyle(hasMenu ? std::optional(defaultFloatingView({outset, outset, outset, outset}))
                                      : std::nullopt);
  horizontalParentStack_->setAccessibilityLabel(title);
  // A link whose title is empty would have nothing to be read out, so it gets the name of its
  // action.
  titleButton_->setAccessibilityLabel(leadsOn && title.empty() ? nameOfLink(action) : title);
}

void ModernTitleHeaderView::setTitleAction(const Ref<Action>& action) {
  setAction(*titleButton_, action, false);
  titleButton_->setHidden(!action);
  // The header may be filled anew under a finger, and a button hidden by that might not hear of
  // the touch's end. The row is made opaque here in any case.
  titleButtonReleased();
}

// The button lies over the row and has no look of its own, so the row shows the press.
void ModernTitleHeaderView::titleButtonPressed() { horizontalSubStack_->setAlpha(0.5); }
void ModernTitleHeaderView::titleButtonReleased() { horizontalSubStack_->setAlpha(1); }

void ModernTitleHeaderView::showArtwork(const std::optional<ArtworkModel>& artwork,
                                        const Ref<BaseObjectGraph>& objectGraph) {
  if (artwork != artwork_) {  // nothing of the last shelf's may stay or arrive
    // Lets go of the subscription that loadArtwork stored. The same artwork skips this block and
    // keeps its picture while it is asked for again.
    artworkLoad_ = {};
    artworkView_->setRequestIdentifier(std::nullopt);
    artworkView_->setImage(nullptr);
  }
  artwork_ = artwork;
  artworkView_->setHidden(!artwork);
  // From here on there is artwork, so the object graph must not be null.
  if (!artwork) return;
  artworkView_->setBackgroundColor(artwork->backgroundColor ? artwork->backgroundColor
                                                            : Theme::secondaryBackgroundColor());
  artworkView_->setImageSize(artwork->size());
  artworkView_->setAlignment(ArtworkAlignment::bottom, ArtworkAspectRule::aspectFill);
  // Styles other than round become a rounded rectangle, whatever the model asks for.
  artworkView_->setStyle(artwork->style == ArtworkStyle::round ? ArtworkStyle::round : ArtworkStyle::roundedRect);
  loadArtwork(*artwork, objectGraph);
}

void ModernTitleHeaderView::loadArtwork(const ArtworkModel& artwork, const Ref<BaseObjectGraph>& objectGraph) {
  // The feature flag chooses between two loaders. The first is handed the view itself; the second
  // publishes images, which the sink below puts into the view.
  if (!isFeatureEnabled(Corvina::modernArtworkLoading)) {
    const auto config = artwork.config(artworkSize, ContentMode::scaleAspectFill, ArtworkFormat::png);
    return objectGraph->inject<ArtworkLoader>()->fetchArtwork(config, MCRResourceLoadReason::onScreen, true,
                                                              artworkView_, false);
  }
  const auto images = objectGraph->inject<ImageProvider>()->load({.model = artwork,
                                                                  .targetSize = artworkSize,
                                                                  .contentMode = Vellum::ContentMode::fill,
                                                                  .displayScale = UIScreen::main()->scale()});
  const auto reported = emitPageRenderResourceEvents(images, objectGraph->optional<PageRenderController>(), true);
  // The subscription lasts as long as it is stored here, and a new load replaces it. The view is
  // held weakly, so a load doesn't keep it alive.
  artworkLoad_ =
      emitLifecycle(reported, Loggers::artwork(), "ModernTitleHeader")
          .sink(weakly(artworkView_.get(), [](ArtworkView& view, const Ref<UIImage>& image) { view.setImage(image); }));
}

CGFloat ModernTitleHeaderView::roughHeightEstimate(const Header& header, const Style& style,
                                                   const UITraitCollection& traits) {
  // Adds up the spaces without measuring text. As they run from baseline to baseline, that comes
  // close for titles of one line; further lines aren't counted. With 30 above, 10 below and 20
  // between, a title alone gives 40, one with a subtitle 60, and a button stacked below these 80.
  const auto space = style.titleSubtitleSpace.value(traits);
  auto height = style.topSpace.value(traits) + style.bottomSpace.value(traits);
  if (!isEmpty(header.subtitle)) height += space;
  if (header.action && isButtonBelowLabels(traits)) height += space;
  return height;
}

}
