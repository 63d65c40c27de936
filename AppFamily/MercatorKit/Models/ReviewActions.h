// The row below reviews with the links to write one and to get help.
#pragma once

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class Action;

class ReviewActions : public ShelfModel {
 public:
  MERCATOR_PROPERTY(Ref<Action>, writeReviewAction, setWriteReviewAction)
  MERCATOR_PROPERTY(Ref<Action>, supportAction, setSupportAction)
  void read(ModelReader& in) override;
};

}
