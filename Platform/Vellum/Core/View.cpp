/*
 * Wraps a view in an element that groups views, gives them an identity or changes the environment
 * below them. A modifier leaves its receiver as it is and returns a new view whose element holds a
 * copy of it. The element's Live node passes that content on when it is evaluated, and `continues`
 * adds the identity or the key to what the base class compares between an old and a new element.
 */
#include "Platform/Vellum/Core/View.h"

#include <utility>

namespace CorvinaKit::Vellum {

namespace {

struct GroupElement : Element {
  Children views;
  explicit GroupElement(Children views) : views(std::move(views)) {}
  struct Live : NodeOf<GroupElement> {
    void evaluate() override { contents_ = self().views; }
  };
  bool isFlow() const override { return true; }
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct IdentifiedElement : Element {
  std::string identity;
  View content;
  IdentifiedElement(std::string identity, View content) : identity(std::move(identity)), content(std::move(content)) {}
  struct Live : NodeOf<IdentifiedElement> {
    void evaluate() override { setContent(self().content); }
  };
  bool continues(const Element& previous) const override {
    // The cast relies on the base check having refused other kinds of element, so that check has
    // to come first.
    return Element::continues(previous) && identity == static_cast<const IdentifiedElement&>(previous).identity;
  }
  const std::string* id() const override { return &identity; }
  bool isFlow() const override { return true; }
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct EnvironmentElement : Element {
  const std::type_info& key;
  std::function<void(EnvironmentValues&)> change;
  View content;
  EnvironmentElement(const std::type_info& key, std::function<void(EnvironmentValues&)> change, View content)
      : key(key), change(std::move(change)), content(std::move(content)) {}
  struct Live : NodeOf<EnvironmentElement> {
    void evaluate() override { setContent(self().content); }
    EnvironmentValues childEnvironment() override {  // the same one again while nothing has changed
      // Both copies start from the incoming environment and only derived_ is changed, which leaves
      // from_ as the measure for the next comparison.
      if (made_ != element_ || !from_.identical(environment_)) {
        made_ = element_;
        from_ = derived_ = environment_;
        self().change(derived_);
      }
      return derived_;
    }

   private:
    ElementRef made_;
    EnvironmentValues from_, derived_;
  };
  bool continues(const Element& previous) const override {
    return Element::continues(previous) && key == static_cast<const EnvironmentElement&>(previous).key;
  }
  bool isFlow() const override { return true; }
  Ref<Node> makeNode() const override { return make<Live>(); }
};

}

Group::Group(Children views) : View(std::make_shared<GroupElement>(std::move(views))) {}

View View::id(std::string identity) const {
  return View(std::make_shared<IdentifiedElement>(std::move(identity), *this));
}

View View::changingEnvironment(const std::type_info& key, EnvironmentChange change) const {
  return View(std::make_shared<EnvironmentElement>(key, std::move(change), *this));
}

// With false the element is still made but changes nothing: inside an outer disabled(true),
// disabled(false) stays disabled. The key is the same for both, so flipping the flag keeps the
// kind of element.
View View::disabled(bool disabled) const {
  return changingEnvironment(typeid(IsEnabledKey), [disabled](EnvironmentValues& values) {
    if (disabled) values.set<IsEnabledKey>(false);
  });
}

View View::colorScheme(ColorScheme scheme) const { return environment<ColorSchemeKey>(scheme); }
View View::dynamicTypeSize(UIContentSizeCategory size) const { return environment<DynamicTypeSizeKey>(size); }

}
