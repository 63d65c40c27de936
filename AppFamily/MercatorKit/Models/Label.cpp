/*
 * Holds an identifier and a content given through init; a click gives the action within that
 * content, or null for text.
 */
#include "AppFamily/MercatorKit/Models/Label.h"

#include "AppFamily/MercatorKit/Actions/Action.h"

namespace CorvinaKit::MercatorKit {

void Label::init(std::string identifier, Content content) {
  identifier_ = std::move(identifier);
  content_ = std::move(content);
}

std::string Label::identifier() const { return identifier_; }
Ref<Action> Label::clickAction() const { return actionIn(content_); }

}
