/*
 * Turns the state of the presenter into what the account page shows, and sends taps and typing
 * back to it. The collection view asks for heights and announces the views about to be seen; both
 * paths read the presenter through the same helpers, row and footerType, so that measured and
 * shown content agree. What is typed goes straight to the presenter, from which a field is filled
 * again when its cell returns. The callbacks hold their targets weakly, since cells may outlive
 * them.
 */
#include "CorvinaStoreUI/Account/AccountCollectionViewDelegate.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "AppFamily/MercatorKit/Presenters/AccountPresenter.h"
#include "CorvinaStoreUI/Cells/TextInputCollectionViewCell.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/PageTraitEnvironment.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = AccountSectionKind;
using FooterType = AccountSectionSupplementaryView::DisplayType;

// The rows of a credentials section by item number. Code below takes any item other than the
// password row for the account name when it fills a field.
constexpr NSInteger accountNameRow = 0, passwordRow = 1;
// The first is the room above and below the whole list, the second the room between neighbouring
// sections.
constexpr CGFloat roomAroundAccountSections = 32, roomBetweenAccountSections = 20;

template <class T> bool isSection(const AccountPresenter& presenter, NSInteger section) {
  return std::holds_alternative<T>(presenter.sectionKind(section).value);
}

}

void AccountCollectionViewDelegate::init(Ref<AccountPresenter> presenter, Ref<PageTraitEnvironment> pageTraits) {
  presenter_ = std::move(presenter);
  pageTraits_ = std::move(pageTraits);
}

// Selection

bool AccountCollectionViewDelegate::shouldHighlightItemAt(UICollectionView& view, const IndexPath& indexPath) {
  // The same answer as for selection, so a row that can't be chosen doesn't light up under a
  // finger either.
  return shouldSelectItemAt(view, indexPath);
}
bool AccountCollectionViewDelegate::shouldSelectItemAt(UICollectionView&, const IndexPath& indexPath) {
  return presenter_->shouldSelectItem(indexPath);
}
void AccountCollectionViewDelegate::didSelectItemAt(UICollectionView& view, const IndexPath& indexPath) {
  presenter_->didSelectItem(indexPath);
  // Rows act like buttons: the presenter hears of the tap, then the mark fades instead of staying
  // on the row.
  view.deselectItem(indexPath, true);
}

// Rows

AccountRow AccountCollectionViewDelegate::row(const IndexPath& at) const {
  using TitleColor = AccountRow::TitleColor;
  const Accessory chevron{Accessory::Kind::chevron};
  // Title first, as every kind has one; the match adds what is particular to the kind. Whatever a
  // branch leaves alone keeps the default of AccountRow, and credentials add nothing, as their
  // cells are filled by configureField.
  AccountRow row{.title = presenter_->title(at)};
  match(
      presenter_->sectionKind(at.section()).value, [](const Kind::Credentials&) {},
      [&](const Kind::SignInButton&) {
        // Either answer is enough for the tint; the title turns grey when both say no.
        const bool isEnabled = presenter_->isSignInButtonEnabled() || presenter_->canSignIn();
        row.titleColor = isEnabled ? TitleColor::tint : TitleColor::secondary;
      },
      [&](const Kind::Button&) { row.titleColor = TitleColor::tint; },
      [&](const Kind::AccountSummary&) {
        row.image = presenter_->accountImage();
        row.subtitle = presenter_->subtitle(at);
        row.accessory = chevron;
      },
      [&](const Kind::Disclosure&) {
        row.subtitle = presenter_->subtitle(at);
        row.accessory = chevron;
      },
      [&](const std::vector<AccountLink>& links) {
        row.isFirst = at.item() == 0;
        // With three links, item 2 is the last, as 2 + 1 >= 3. An item past the end after a change
        // counts as last too, and leaves below without reading the list.
        row.isLast = at.item() + 1 >= NSInteger(links.size());
        row.detail = presenter_->detail(at);
        if (at.item() >= NSInteger(links.size())) return;  // the layout may ask between a change and its reload
        if (links[at.item()].kind == AccountLink::Kind::navigation) {
          row.accessory = chevron;
        } else {
          row.titleColor = TitleColor::tint;
        }
      });
  return row;
}

void AccountCollectionViewDelegate::willDisplay(UICollectionView& view, const Ref<UICollectionViewCell>& cell,
                                                const IndexPath& indexPath) {
  // Margins come before the content: configureField reads them for the divider and lays the cell
  // out to measure its caption.
  cell->setLayoutMargins(pageTraits_->pageMarginInsets());
  // A cell is of one of the two types, and the cast yields nothing for the other, so one of these
  // lines takes effect.
  if (const auto row = as<AccountDetailCollectionViewCell>(cell)) row->apply(this->row(indexPath));
  if (const auto field = as<TextInputCollectionViewCell>(cell)) configureField(view, *field, indexPath);
}

// Fields

// The captions of both rows get the same width, so that the fields stand below each other.
static void alignCaptions(UICollectionView& view, TextInputCollectionViewCell& cell, const IndexPath& indexPath) {
  // The caption has a new text by now, and its frame shows the width for it only after a layout.
  cell.layoutIfNeeded();
  const IndexPath other{indexPath.item() == accountNameRow ? passwordRow : accountNameRow, indexPath.section()};
  // Nothing while the other row is not on view. With captions of 70 and 90, the row shown first
  // keeps 70 for the moment; when the second appears it finds the first and gives 90 to both.
  const auto partner = as<TextInputCollectionViewCell>(view.cellForItem(other));
  const auto width = std::max(cell.textLabel()->frame().width(), partner ? partner->textLabel()->frame().width() : 0);
  if (partner) partner->setMinTextLabelWidth(width);
  cell.setMinTextLabelWidth(width);
}

// Runs each time a cell is about to be seen, as the cell may have served the other row before.
// Text, secrecy, dividers and callbacks therefore depend on the row on every call.
void AccountCollectionViewDelegate::configureField(UICollectionView& view, TextInputCollectionViewCell& cell,
                                                   const IndexPath& indexPath) {
  const auto& field = cell.textInputField();
  const auto title = presenter_->title(indexPath);
  cell.textLabel()->setText(title);
  field->setAccessibilityLabel(title);
  field->setPlaceholder(presenter_->placeholder(indexPath));
  // Brings the start and end of editing here, where activeTextField_ follows them.
  field->setDelegate(weak(this));
  field->setAutocapitalizationType(UITextAutocapitalizationType::none);
  field->setAutocorrectionType(UITextAutocorrectionType::no);
  field->setEnablesReturnKeyAutomatically(true);

  const bool isPassword = indexPath.item() == passwordRow;
  field->setSecureTextEntry(isPassword);
  // The presenter holds what was typed so far, so a field that scrolled away or was reloaded gets
  // its text back.
  field->setText(isPassword ? presenter_->password() : presenter_->accountName());
  cell.setShowTopDivider(!isPassword);
  cell.setTopDividerInsets(UIEdgeInsets());
  cell.setShowBottomDivider(true);
  // The line between the two rows starts at the caption, with a leading margin of 16 at x = 16,
  // while the one below the password reaches the edge. The inset is given as leading and resolved
  // to left or right for the direction of the view.
  const auto beforeCaption = isPassword ? 0 : cell.directionalLayoutMargins().leading;
  cell.setBottomDividerInsets(resolved({0, beforeCaption, 0, 0}, view.effectiveUserInterfaceLayoutDirection()));
  using Self = AccountCollectionViewDelegate;
  if (isPassword) {
    field->setReturnKeyType(UIReturnKeyType::done);
    // Each change of the text is handed on at once, so signIn, which gets no arguments, can work
    // with what the presenter holds.
    cell.setTextChangedCallback(weakly(this, [](Self& self, const auto& text) { self.presenter_->setPassword(text); }));
    cell.setReturnPressedCallback(weakly(this, [](Self& self) { self.presenter_->signIn(); }));
  } else {
    field->setKeyboardType(UIKeyboardType::emailAddress);
    cell.setTextChangedCallback(
        weakly(this, [](Self& self, const auto& text) { self.presenter_->setAccountName(text); }));
    // Return in the name moves on to the password. The index path is copied into the callback and
    // the cell looked up when the key is pressed; if that row is off the screen then, nothing
    // happens.
    cell.setReturnPressedCallback(
        weakly(&view, [next = IndexPath(passwordRow, indexPath.section())](UICollectionView& view) {
          if (const auto cell = as<TextInputCollectionViewCell>(view.cellForItem(next))) cell->becomeFirstResponder();
        }));
  }
  // Last, because it measures a caption whose text and margins must be set.
  alignCaptions(view, cell, indexPath);
}

void AccountCollectionViewDelegate::textFieldDidBeginEditing(UITextField& field) { activeTextField_ = weak(&field); }
void AccountCollectionViewDelegate::textFieldDidEndEditing(UITextField&) { activeTextField_.reset(); }

// Headers and footers

FooterType AccountCollectionViewDelegate::footerType(NSInteger section) const {
  // The kind is asked before the text, so the sign-in section has its link whatever footerText
  // returns.
  if (isSection<Kind::SignInButton>(*presenter_, section)) return FooterType::footerLink;
  return presenter_->footerText(section) ? FooterType::footerText : FooterType::spacer;
}

void AccountCollectionViewDelegate::willDisplaySupplementaryView(UICollectionView&,
                                                                 const Ref<UICollectionReusableView>& supplementaryView,
                                                                 const std::string& elementKind,
                                                                 const IndexPath& indexPath) {
  const auto view = as<AccountSectionSupplementaryView>(supplementaryView);
  // Plain views, like those the data source returns for elements of no section, have nothing to
  // fill in.
  if (!view) return;
  const auto section = indexPath.section();
  const bool isFooter = elementKind == UICollectionElementKindSectionFooter;
  view->setLayoutMargins(pageTraits_->pageMarginInsets());
  view->setDisplayType(isFooter ? footerType(section) : FooterType::header);
  view->setCentered(isFooter && (isSection<Kind::SignInButton>(*presenter_, section) ||
                                 isSection<Kind::AccountSummary>(*presenter_, section)));
  // Headers are set to no text explicitly, so that nothing stays from an earlier use of the view.
  view->setText(isFooter ? presenter_->footerText(section) : std::nullopt);
  // The index path is copied, so the link reports the section this view is shown for until the
  // next display replaces the action.
  view->setButtonAction(weakly(
      this, [indexPath](AccountCollectionViewDelegate& self) { self.presenter_->didSelectFooterLink(indexPath); }));
}

// Heights

CGFloat AccountCollectionViewDelegate::heightForHeaderViewInTableLayout(UICollectionView&) {
  return roomAroundAccountSections;
}
CGFloat AccountCollectionViewDelegate::heightForFooterViewInTableLayout(UICollectionView& view) {
  const auto sections = presenter_->numberOfSections();
  // Without this the line below would ask for the footer of section -1.
  if (sections < 1) return 0;
  // The last section's own footer counts towards the 32: if it is 20 high, 12 are added here, and
  // if it is 40 high, none.
  return std::max(roomAroundAccountSections - heightForFooterInSection(view, sections - 1), 0.0);
}
CGFloat AccountCollectionViewDelegate::heightForHeaderInSection(UICollectionView&, NSInteger section) {
  // Buttons bring their own room above them; all other sections start right below what stands
  // before.
  return isSection<Kind::Button>(*presenter_, section) ? roomBetweenAccountSections : 0;
}

CGFloat AccountCollectionViewDelegate::heightForFooterInSection(UICollectionView& view, NSInteger section) {
  // A section without rows takes no room, even if the presenter has a footer text for it.
  if (presenter_->numberOfItems(section) < 1) return 0;
  auto margins = pageTraits_->pageMarginInsets();
  // Only the bottom margin is replaced; the sides stay those of the page, which decide where the
  // text wraps.
  margins.bottom = isSection<Kind::SignInButton>(*presenter_, section) ? 0 : roomBetweenAccountSections;
  const auto size = AccountSectionSupplementaryView::size(view.frame().size, margins, presenter_->footerText(section),
                                                          footerType(section), pageTraits_->traitCollection());
  // Rounded up to whole pixels, so that the footer is not lower than its text.
  return roundedToScaleOf(size.height, *pageTraits_, FloatingPointRoundingRule::up);
}

CGFloat AccountCollectionViewDelegate::heightForRowAt(UICollectionView& view, const IndexPath& indexPath) {
  const auto size = view.frame().size;
  const auto traits = pageTraits_->traitCollection();
  const auto margins = pageTraits_->pageMarginInsets();
  // Measured from the same row that willDisplay applies, so a change in row() reaches height and
  // content alike.
  if (!isSection<Kind::Credentials>(*presenter_, indexPath.section()))
    return AccountDetailCollectionViewCell::estimatedSize(size, margins, row(indexPath), traits).height;
  std::vector<std::string> captions;  // the fields of both rows stand alike
  for (const auto row : {accountNameRow, passwordRow})
    captions.push_back(presenter_->title(IndexPath(row, indexPath.section())).value_or(""));
  // Asked once for both captions: if a long one forces its field below, the other row follows and
  // the two look alike. A missing title counts as an empty caption.
  const bool isBelow =
      TextInputCollectionViewCell::wantsFieldBelow(captions, size.width - margins.left - margins.right, traits);
  const bool isFirst = indexPath.item() == accountNameRow;
  return TextInputCollectionViewCell::estimatedSize(size.width, isFirst, true, traits, isBelow).height;
}

}
