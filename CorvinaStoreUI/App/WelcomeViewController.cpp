/*
 * Builds the welcome sheet, fits it to the page and lets the user acknowledge it. viewDidLoad()
 * makes the views and constraints once; viewDidLayoutSubviews() then fills in the measures and
 * decides whether the content scrolls. The button and the Return key both lead to
 * acknowledgeTerms(), which clears the flag, dismisses the sheet and, once that is done, runs the
 * deferred blocks. The flag also decides which message is logged when the sheet goes.
 */
#include "CorvinaStoreUI/App/WelcomeViewController.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/Services/WLPrivacyLinkController.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// The size asked for by constraints that can break, so a page of another size, such as a phone's,
// overrules it.
constexpr CGSize sheetSize{640, 580};
constexpr CGFloat beside = 70;
// The vertical distances for pages of normal height. belowIcon runs to the first baseline of the
// title and aboveFeatures starts at its last baseline, so both include part of a line of text.
struct Measures {
  CGFloat aboveIcon = 58, icon = 80, belowIcon = 40, aboveFeatures = 44;
};
// Saves 46 points above the icon, 32 on the icon, 6 below it and 12 above the features: 96 in all.
constexpr Measures onLowPages{.aboveIcon = 12, .icon = 48, .belowIcon = 34, .aboveFeatures = 32};
constexpr auto largestText = UIContentSizeCategory::extraExtraExtraLarge;  // that the sheet has room for
constexpr UILayoutPriority low = 250;

// With equalCentering the spacing is a minimum; room left over goes between the centres of the
// views.
Ref<UIStackView> centeringStack(UIStackView::Axis axis, UIStackView::Alignment alignment, CGFloat spacing) {
  const auto stack = make<UIStackView>(axis, alignment, spacing);
  stack->setDistribution(UIStackView::Distribution::equalCentering);
  return stack;
}

}

// Only stores the block. Even if the flag is already cleared, it waits for the next run of
// acknowledgeTerms() to finish its dismissal.
void WelcomeViewController::deferUntilAcknowledged(Block block) {
  acknowledgementCompletionBlocks_.push_back(std::move(block));
}

// Makes the button on the first call and returns the same one afterwards, so it can be asked for
// before the view has loaded. Title and action are added in viewDidLoad(); the font is set here,
// except on the Mac, where the button keeps its own.
Ref<UIButton> WelcomeViewController::continueButton() {
  if (!continueButton_) {
    continueButton_ = UIButton::buttonWithType(UIButton::ButtonType::macProminent);
    continueButton_->setRole(UIButton::Role::primary);
    if (!isMac()) {
      const auto title = continueButton_->titleLabel();
      title->setFont(UIFont::preferredFont(UIFontTextStyle::body));
      title->setAdjustsFontForContentSizeCategory(true);
    }
  }
  return continueButton_;
}

std::vector<UIKeyCommand> WelcomeViewController::keyCommands() {
  return {{.input = "\r", .action = {this, &WelcomeViewController::acknowledgeTerms}}};
}

void WelcomeViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  const auto root = view();
  root->setBackgroundColor(UIColor::systemBackground());
  // Text sizes above this, such as the accessibility ones, are held at this size in the whole
  // sheet.
  root->setMaximumContentSizeCategory(largestText);

  scrollView_ = make<UIScrollView>();
  // With no automatic insets the bounds of the scroll view are the whole room, which is what
  // viewDidLayoutSubviews() compares the content with.
  scrollView_->setContentInsetAdjustmentBehavior(UIScrollView::ContentInsetAdjustmentBehavior::never);
  content_ = make<UIView>();
  // Added without constraints, because viewDidLayoutSubviews() sets its frame by hand.
  scrollView_->addSubview(content_);

  const auto icon = make<UIImageView>(UIImage::named("welcome_app_icon"));
  const auto header = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::titleEmph(), 2);
  header->setText(localizedString("WELCOME_TITLE"));
  header->setTextAlignment(NSTextAlignment::center);
  header->setAccessibilityTraits(UIAccessibilityTraits::header);
  const auto features = makeFeatureList();
  const auto start = continueButton();
  start->setTitle(localizedString("WELCOME_START_BUTTON_TITLE"), UIControl::State::normal);
  start->setAccessibilityIdentifier("corvina.welcomeView.startButton");
  start->addTarget({this, &WelcomeViewController::acknowledgeTerms}, UIControl::Event::touchUpInside);

  const auto stack = centeringStack(UIStackView::Axis::vertical, UIStackView::Alignment::center, 0);
  // The tests reach the features as the third view of this stack, so a change of order has to be
  // made there too.
  addArrangedSubviews(*stack, {icon, header, features});
  const auto privacy = WLPrivacyLinkController::link(kZTCorvinaPrivacyIdentifier);
  // The link may be missing, and then the features are the last view of the stack. The child is
  // added before its view and told of the move after it, as UIKit asks of containers.
  if (privacy) {
    privacy->setDisplayLargeIcon(true);
    addChild(privacy);
    stack->addArrangedSubview(privacy->view());
    privacy->didMove(strong(this));
  }
  addConstrainedSubviews(*root, {scrollView_, start});  // which stays in sight on phones where the rest has to scroll
  addConstrainedSubviews(*content_, {stack});

  endOfSight_ = make<UIView>();
  endOfSight_->setBackgroundColor(UIColor::separator());
  addConstrainedSubviews(*root, {endOfSight_});

  const auto margins = content_->layoutMarginsGuide();
  // Starts at zero size; the constants of these and of the two distances below are set on layout,
  // when the height of the page is known.
  iconSize_ = sizeConstraints(*icon, {});
  NSLayoutConstraint::activate(iconSize_);
  belowIcon_ = header->firstBaselineAnchor().constraintEqualTo(icon->bottomAnchor());
  // At 251 this beats the 250 that ties the stack to the top margin. Where both cannot hold, the
  // gap below the title stays and the stack leaves the margin.
  aboveFeatures_ = withPriority(features->topAnchor().constraintEqualTo(header->lastBaselineAnchor()), low + 1);
  // Whichever view comes last is tied to the bottom margin, so that the height of the content can
  // be worked out from its parts.
  const Ref<UIView> aboveStart = privacy ? privacy->view() : features;
  // The line at the end of the scroll view is one pixel high: 0.5 points at scale 2, a third of a
  // point at scale 3. The lower bound of 1 keeps an unset scale of 0 from dividing by zero.
  NSLayoutConstraint::activate(
      {scrollView_->topAnchor().constraintEqualTo(root->topAnchor()),
       scrollView_->leadingAnchor().constraintEqualTo(root->leadingAnchor()),
       scrollView_->trailingAnchor().constraintEqualTo(root->trailingAnchor()),
       scrollView_->bottomAnchor().constraintEqualTo(start->topAnchor(), -18),
       start->centerXAnchor().constraintEqualTo(root->centerXAnchor()),
       start->bottomAnchor().constraintEqualTo(root->bottomAnchor(), -24),
       stack->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
       stack->trailingAnchor().constraintEqualTo(margins->trailingAnchor()),
       endOfSight_->leadingAnchor().constraintEqualTo(root->leadingAnchor()),
       endOfSight_->trailingAnchor().constraintEqualTo(root->trailingAnchor()),
       endOfSight_->topAnchor().constraintEqualTo(scrollView_->bottomAnchor()),
       endOfSight_->heightAnchor().constraintEqualToConstant(1 / std::max(traitCollection().displayScale, 1.0)),
       belowIcon_, aboveFeatures_, aboveStart->bottomAnchor().constraintEqualTo(margins->bottomAnchor()),
       start->widthAnchor().constraintGreaterThanOrEqualToConstant(200),
       withPriority(root->heightAnchor().constraintEqualToConstant(sheetSize.height), highestBreakable),
       withPriority(root->widthAnchor().constraintEqualToConstant(sheetSize.width), highestBreakable),
       withPriority(stack->topAnchor().constraintEqualTo(margins->topAnchor()), low)});
  if (privacy) {
    privacy->view()->setMaximumContentSizeCategory(largestText);
    // Required, so the privacy text is not squeezed when the page is short; the content grows and
    // scrolls instead.
    privacy->view()->setContentCompressionResistancePriority(1000, UIAxis::vertical);
    privacy->view()->topAnchor().constraintGreaterThanOrEqualTo(features->bottomAnchor(), 20)->setActive(true);
  }
  if (const auto navigation = navigationController()) navigation->setNavigationBarHidden(true, false);
}

// The content fills the sheet, or scrolls on a phone too small for it.
void WelcomeViewController::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  // The measures have to be in place before the fitting below, since the needed height depends on
  // them.
  const auto measures = isLow(traitCollection()) ? onLowPages : Measures();
  content_->setLayoutMargins({measures.aboveIcon, beside, 0, beside});
  for (const auto& side : iconSize_) side->setConstant(measures.icon);
  belowIcon_->setConstant(measures.belowIcon);
  aboveFeatures_->setConstant(measures.aboveFeatures);
  const auto room = scrollView_->bounds().size;
  // Width is binding at priority 1000, while the height of 0 asks for the smallest that holds the
  // content. In a room 400 high, content that needs 520 gets 520 and scrolls with the line shown;
  // content that needs 350 is stretched to 400 and the line is hidden.
  const auto needed = content_->systemLayoutSizeFitting({room.width, 0}, 1000).height;
  const auto size = CGSize{room.width, std::max(room.height, needed)};
  content_->setFrame({{}, size});
  scrollView_->setContentSize(size);
  endOfSight_->setHidden(needed <= room.height);
}

Ref<UIStackView> WelcomeViewController::makeFeatureList() {
  const auto list = centeringStack(UIStackView::Axis::vertical, UIStackView::Alignment::leading, 30);
  list->addArrangedSubview(makeFeatureRow(localizedString("MAC_WELCOME_TITLE_A"),
                                          localizedString("MAC_WELCOME_DESCRIPTION_A"),
                                          "list.portrait.on.rectangle.portrait.angled.fill"));
  list->addArrangedSubview(makeFeatureRow(localizedString("MAC_WELCOME_TITLE_B"),
                                          localizedString("MAC_WELCOME_DESCRIPTION_B"),
                                          "square.3.layers.3d.top.filled"));
  return list;
}

Ref<UIStackView> WelcomeViewController::makeFeatureRow(const std::string& title, const std::string& description,
                                                       const std::string& symbolName) {
  const auto row = centeringStack(UIStackView::Axis::horizontal, UIStackView::Alignment::center, 10);
  const auto texts = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::leading);
  const auto titleLabel = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::captionEmph(), 2);
  titleLabel->setText(title);
  const auto descriptionLabel = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::caption(), 0);
  descriptionLabel->setText(description);
  addArrangedSubviews(*texts, {titleLabel, descriptionLabel});

  const auto symbol = UIImage::systemNamed(
      symbolName, {.pointSize = 30, .weight = UIFontWeight::semibold, .scale = UIImageSymbolScale::medium});
  // A symbol that cannot be found leaves a row with just its texts. Otherwise the fixed width of
  // 42 lines up the texts of the rows, however wide each symbol is: they start at 10 + 42 + 10 =
  // 62 points or more.
  if (symbol) {
    const auto image = make<UIImageView>(symbol);
    image->setContentMode(UIView::ContentMode::scaleAspectFit);
    row->addArrangedSubview(image);
    NSLayoutConstraint::activate({image->leadingAnchor().constraintEqualTo(row->leadingAnchor(), 10),
                                  image->widthAnchor().constraintEqualToConstant(42)});
  }
  row->addArrangedSubview(texts);
  return row;
}

void WelcomeViewController::viewWillAppear(bool animated) {
  UIViewController::viewWillAppear(animated);
  MCRLog("Showing welcome screen", LogType::default_);
}

void WelcomeViewController::viewWillDisappear(bool animated) {
  UIViewController::viewWillDisappear(animated);
  // acknowledgeTerms() clears the flag before it dismisses, so the error is logged when something
  // else closes the sheet while the flag is still set.
  if (isAcknowledgementRequired_) {
    MCRLog("Dismissing welcome screen BUT USER HAS NOT ACKNOWLEDGED", LogType::error);
  } else {
    MCRLog("Dismissing welcome screen after user has acknowledged", LogType::default_);
  }
}

void WelcomeViewController::acknowledgeTerms() {
  MCRLog("User did acknowledge welcome screen", LogType::default_);
  isAcknowledgementRequired_ = false;
  // The strong reference keeps the controller alive until its blocks have run. They wait for the
  // completion so that they do not run while the sheet is still on its way out.
  dismiss(true, [self = strong(this)] { self->runAcknowledgementCompletionBlocks(); });
}

void WelcomeViewController::runAcknowledgementCompletionBlocks() {
  // The list is emptied before the first block runs. A second call therefore finds nothing to
  // repeat, and a block that defers another adds to the new list, not to the one being walked,
  // which would invalidate the loop.
  for (const auto& block : std::exchange(acknowledgementCompletionBlocks_, {})) block();
}

}
