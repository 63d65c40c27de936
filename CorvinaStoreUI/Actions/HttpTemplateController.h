// Asks for the blanks of a request template: an alert with a field for each, whose OK sends the request.
#pragma once

#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit {

class UIAlertAction;
class UIAlertController;

namespace MercatorKit {
class ActionRunner;
}

namespace CorvinaStoreUI {

class FlowController;

class HttpTemplateController : public Object, public UITextFieldDelegate {  // its alert keeps it
 public:
  void init(Ref<ActionRunner> actionRunner, Ref<HttpTemplateAction> templateAction, Any actionSender);
  void present(FlowController& flowController);
  bool textFieldShouldChangeCharacters(UITextField& field, NSRange in, const std::string& replacement) override;

 private:
  void addActions(UIAlertController& alert);
  void configure(UITextField& field, std::size_t index);
  void updateOKActionEnabled();
  void submit();

  Ref<ActionRunner> actionRunner_;
  Ref<HttpTemplateAction> templateAction_;
  std::vector<HttpTemplateParameter> parameters_;  // the action is shared and may change while the alert shows
  Any actionSender_;
  std::vector<Ref<UITextField>> textFields_;  // one for each parameter
  Weak<UIAlertAction> okAction_;
};

}

}
