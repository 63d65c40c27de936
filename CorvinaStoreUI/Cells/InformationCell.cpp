#include "CorvinaStoreUI/Cells/InformationCell.h"

#include <cmath>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using ItemKind = ModernShelf::ItemKind;

bool isRow(ItemKind kind) { return kind == ItemKind::informationInline || kind == ItemKind::informationStackedInline; }

UIBackgroundConfiguration backgroundOf(ItemKind kind, bool isClickable) {
  auto background = isClickable ? UIBackgroundConfiguration::listPlainCell() : UIBackgroundConfiguration::clear();
  if (kind == ItemKind::information) {
    background.cornerRadius = 7;
    background.backgroundInsets = {-8, -8, -8, -8};
  }
  return background;
}

}

ShelfCell InformationCell::shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection&) {
  if (isRow(of.itemKind))
    return {.layout = ShelfList{.separatorMode = {.layout = ShelfCellListSeparatorMode::Layout::marginToMargin}}};
  // On a phone a date needs half of the width.
  return {.layout = ShelfGrid{
              .columns = Grid{{2, 2, 2, 3, 3, 3, 3, 3}}, .cellHeight = {.absolute = 100}, .usesEstimatedHeight = true}};
}

void InformationCell::configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>&) {
  kind_ = presentation.itemKind;
}
void InformationCell::setReloadHandler(const ModernShelf::ItemPresentation&, Block handler) {
  reload_ = std::move(handler);
}

void InformationCell::applyModel(const Ref<Information>& model) {
  information_ = model;
  const auto font = Platform::preferred(Fonts::subhead, Fonts::title3)();
  const auto action = actionIn(model->value());
  auto content = defaultContentConfiguration();
  content.text = model->title();
  content.textProperties = {.font = font, .color = UIColor::secondaryLabel()};
  content.secondaryText = action ? action->title() : std::get<std::string>(model->value());
  content.secondaryTextProperties = {.font = font,
                                     .color = action ? Theme::appTintColor() : UIColor::label(),
                                     .numberOfLines = model->isExpanded() ? 0 : 1};
  content.prefersSideBySideTextAndSecondaryText = kind_ == ItemKind::informationInline;
  if (!isRow(kind_)) {
    content.axesPreservingSuperviewLayoutMargins = UIListContentConfiguration::Axes::none;
    content.directionalLayoutMargins = {};
  }
  setContentConfiguration(content);
  setBackgroundConfiguration(backgroundOf(kind_, model->clickAction() != nullptr));
  setAccessibilityTraits(action ? UIAccessibilityTraits::button : UIAccessibilityTraits::none);
  updateChevron();
}

void InformationCell::updateChevron() {
  using Style = ActionPresentationStyle;
  const auto action = information_ ? actionIn(information_->value()) : nullptr;
  const auto style = action ? action->presentationStyle() : Style::none;
  const bool isShown = kind_ == ItemKind::informationStackedInline && (style & Style::chevronInCompactWidth) &&
                       !(style & Style::chevron) && isCompact(traitCollection());
  if (isShown == accessories().empty()) setAccessories(std::vector<UICellAccessory>(isShown ? 1 : 0));
}

void InformationCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewListCell::traitCollectionDidChange(previous);
  updateChevron();
}

bool InformationCell::isCut() const {
  const auto& views = contentView()->subviews();
  const auto content = views.empty() ? nullptr : as<UIListContentView>(views.front());
  const auto label = content ? content->secondaryTextLabel() : nullptr;
  const CGRect place = label ? CGRect({}, {label->bounds().width(), INFINITY}) : CGRect();
  return label && label->textRect(place, 0).height() > label->bounds().height();
}

Ref<Action> InformationCell::selectionAction() {
  if (information_ && information_->clickAction()) return information_->clickAction();
  if (!information_ || information_->isExpanded() || !isCut()) return nullptr;
  // The cell may show something else by the time this runs.
  return make<ClosureAction>(std::nullopt, [information = information_, reload = reload_](const Any&) {
    information->setExpanded(true);
    if (reload) reload();
  });
}

}
