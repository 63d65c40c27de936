/*
 * Reads actions that show something over the current page, such as sheets and alerts, and sets up
 * those that are made in code from closures or models. A read method begins with that of Action,
 * which fills the common fields, and then adds its own. A loading view is controlled from afar
 * through a token.
 */
#include "AppFamily/MercatorKit/Actions/DialogActions.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/Foundation/Any.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::MercatorKit {

void ClosureAction::init(std::optional<std::string> title, Closure closure) {
  title_ = std::move(title);
  closure_ = std::move(closure);
}

void CompoundAction::read(ModelReader& in) {
  Action::read(in);
  in("actions", actions_);
}

void SheetAction::read(ModelReader& in) {
  Action::read(in);
  in("sheetTitle", asLine(sheetTitle_));
  in("message", asLines(message_));
  in("actions", actions_);
  in("isCancelable", isCancelable_);
}

void AlertAction::read(ModelReader& in) {
  Action::read(in);
  in("message", asLines(message_));
  in("isCancelable", isCancelable_);
  in("buttonActions", buttonActions_);
  in("style", style_);
}

// Offers the sign-in form if the error says that the user is signed out. Other errors are left to
// the caller.
void askForAccount(const Ref<Error>& after, UIView& from) {
  if (!as<SignedOutError>(after)) return;
  const auto form = make<AlertAction>();
  form->setStyle(AlertActionStyle::authenticate);
  // The view is both the origin of the action and the place where the search for a runner begins.
  runAction(form, strong(&from), from);
}

void ShareSheetAction::read(ModelReader& in) {
  Action::read(in);
  in.required("data", data_);
}

void OverflowAction::init(Ref<ExpressibleByJSON> model, CellMaker cellType, Ref<ArtworkLoader> artworkLoader) {
  model_ = std::move(model);
  cellType_ = std::move(cellType);
  artworkLoader_ = std::move(artworkLoader);
}

// For callers that have an object graph, which must be able to supply the artwork loader.
void OverflowAction::init(Ref<ExpressibleByJSON> model, CellMaker cellType, Ref<BaseObjectGraph> graph) {
  init(std::move(model), std::move(cellType), graph->inject<ArtworkLoader>());
}

LoadingAction::ViewToken::ViewToken(Weak<LoadingActionController> controller) : controller_(std::move(controller)) {}

void LoadingAction::ViewToken::hide() const {
  // The token does not keep the controller alive. Once that is gone, hide and update have no
  // effect.
  if (const auto controller = controller_.lock()) controller->hide();
}

void LoadingAction::ViewToken::update(Configuration configuration) const {
  if (const auto controller = controller_.lock()) controller->update(std::move(configuration));
}

}
