// A row "title: value" in the list of facts about a show or an episode.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Models/TextOrAction.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class Action;

class Information : public ShelfModel, public ClickableModel {
 public:
  using Value = TextOrAction;
  MERCATOR_PROPERTY(std::optional<std::string>, title, setTitle)
  MERCATOR_PROPERTY(Value, value, setValue)
  MERCATOR_PROPERTY(bool, isExpanded, setExpanded)
  Ref<Action> clickAction() const override;  // else the value's
  void setClickAction(Ref<Action> action);
  void read(ModelReader& in) override;

 protected:
  Ref<Action> clickAction_;
};

}
