// A text on a shelf. No JSON model, so without menu and artwork.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Models/TextOrAction.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class Action;

class Label : public Object, public ModernShelfItem, public ClickableModel {
 public:
  using Content = TextOrAction;
  void init(std::string identifier, Content content);
  std::string identifier() const override;
  const Content& content() const { return content_; }
  Ref<Action> clickAction() const override;  // the content, if it is one

 private:
  std::string identifier_;
  Content content_;
};

}
