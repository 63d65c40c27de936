/*
 * Shows an error message and, if the model has an action, an outlined button that runs it. The
 * shelf gets only an estimated height, since the message may wrap to several lines.
 */
#include "CorvinaStoreUI/Cells/ErrorCell.h"

#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct ErrorButtonStyle {
  Vellum::View makeBody(const Vellum::ButtonStyleConfiguration& configuration) const {
    // strokeBorder draws inside the shape, so the outline adds nothing to the size that label and
    // padding give.
    const auto outline = Vellum::RoundedRectangle(4).strokeBorder(Vellum::Color::secondary(), 1);
    return configuration.label.buttonStyle(Vellum::PlainButtonStyle())
        .font(Vellum::Font::subheadline())
        .foregroundStyle(Vellum::Color::secondary())
        .padding(Vellum::Edge::horizontal, 16)
        .padding(Vellum::Edge::vertical, 3)
        .overlay(outline);
  }
};

}

ErrorCell::ErrorCell(const ModernShelf::ItemPresentation&, Ref<ErrorModel> model) : model(std::move(model)) {}

Vellum::View ErrorCell::body() const {
  // Stays an empty view when there is no action, so the stack below has the same form in both
  // cases.
  Vellum::View button;
  if (const auto& action = model->action())
    button = Vellum::Button(action->closure, Vellum::Text(action->title)).buttonStyle(ErrorButtonStyle());
  // The fixed width makes longer messages wrap in a narrow centred column instead of running
  // across the whole row.
  return Vellum::VStack({Vellum::Text(model->message())
                             .font(Vellum::Font::body())
                             .foregroundStyle(Vellum::Color::secondary())
                             .multilineTextAlignment(Vellum::HorizontalAlignment::center)
                             .frame({.width = 220}),
                         Vellum::TextBaselineRelativeSpacer(messageToButtonSpace()), button})
      .padding(8);
}

ShelfCell ErrorCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  // 80 is a starting value that usesEstimatedHeight marks as such, not a limit for the content.
  return {.layout =
              ShelfGrid{.cellHeight = {.absolute = 80}, .usesEstimatedHeight = true, .ignoresLayoutMargins = true}};
}

InteractionContext::View ErrorCell::interactionContextView(const ModernShelf::ItemPresentation&,
                                                           const Ref<ErrorModel>&) {
  return InteractionContext::View::other;
}

}
