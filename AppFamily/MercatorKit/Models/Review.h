// What a listener wrote of a show.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class Action;

// A review row that can be clicked or unfolded. The two are independent: toggling never touches
// the click action, and read can set both.
class Review : public ShelfModel, public ClickableModel {
 public:
  // The texts are optional, so a view must cope with a review that has only a rating.
  MERCATOR_PROPERTY(std::optional<std::string>, title, setTitle)
  MERCATOR_PROPERTY(std::optional<std::string>, dateText, setDateText)
  MERCATOR_PROPERTY(std::optional<std::string>, body, setBody)
  MERCATOR_PROPERTY(std::optional<std::string>, reviewerName, setReviewerName)
  MERCATOR_PROPERTY(unsigned, rating, setRating)
  MERCATOR_PROPERTY(bool, isExpanded, setExpanded)
  MERCATOR_PROPERTY(bool, mayExpandInPlace, setMayExpandInPlace)
  void toggleExpanded();
  // Null when none was set or read.
  Ref<Action> clickAction() const override;
  void setClickAction(Ref<Action> action);
  void read(ModelReader& in) override;

 protected:
  // Shared by the getter, the setter and read.
  Ref<Action> clickAction_;
};

}
