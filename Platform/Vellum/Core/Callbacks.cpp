// The modifiers that tell others what happens: coming and going, changes, received values, preferences. They all run at
// the end of a round.
#include <algorithm>
#include <any>
#include <memory>
#include <utility>
#include <vector>

#include "Platform/Vellum/Core/NodeTree.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::Vellum {

namespace {

// Counting as flow keeps the wrapper out of layout: Node::items() hands the items of a flow child
// on to its parent, so adding a callback gives a stack no extra item.
struct CallbackElement : Element {
  View content;
  explicit CallbackElement(View content) : content(std::move(content)) {}
  bool isFlow() const override { return true; }
};

// Passes its single content through unchanged. Answering hasCallbacks() with true is what puts the
// node into NodeTree::listeners(), and so gets roundEnded() called once per round.
template <class E> struct CallbackNode : NodeOf<E> {
  void evaluate() override { this->setContent(this->self().content); }
  bool hasCallbacks() const override { return true; }
  std::shared_ptr<const E> held() const {  // stays, even if its own callback replaces the view
    return std::static_pointer_cast<const E>(this->element_);
  }
};

struct AppearanceElement : CallbackElement {
  Block appeared, disappeared;
  AppearanceElement(View content, Block appeared, Block disappeared)
      : CallbackElement(std::move(content)), appeared(std::move(appeared)), disappeared(std::move(disappeared)) {}
  struct Live : CallbackNode<AppearanceElement> {
    void roundEnded() override {
      // A hidden tree may still go through rounds. Nothing may appear then, and setShown(false)
      // has already called disappear() itself.
      if (!tree_->isShown()) return;
      if (!isSeen()) return disappear();
      // The flag is set before the action is looked at, so it also records appearing where only
      // onDisappear was given. In the first seen round exchange returns false and the action runs;
      // in the second it returns true and nothing happens.
      if (!std::exchange(isShown_, true) && self().appeared) held()->appeared();
    }
    // Reached from roundEnded() when the content is left out, from setShown(false), and from
    // runCallbacks() for departed nodes. Whichever comes first resets the flag, so the action runs
    // once for each appearance. It must not use tree_, which is already null for a departed node.
    void disappear() override {
      if (std::exchange(isShown_, false) && self().disappeared) held()->disappeared();
    }

   private:
    // One placed item is enough. Content without items counts as seen, as there is nothing a
    // layout could leave out.
    bool isSeen() {  // a layout may leave it out
      auto& all = items();
      return all.empty() || std::any_of(all.begin(), all.end(), [](Node* item) { return item->isPlaced(); });
    }
    bool isShown_ = false;
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct WatchingElement : CallbackElement {
  std::any value;
  // Compares two values whose type only the caller knows; both must hold the type this function
  // was made for.
  bool (*same)(const std::any&, const std::any&);
  std::function<void(const std::any&, const std::any&)> action;
  bool initial;
  WatchingElement(View content, std::any value, decltype(same) same, decltype(action) action, bool initial)
      : CallbackElement(std::move(content)),
        value(std::move(value)),
        same(same),
        action(std::move(action)),
        initial(initial) {}
  struct Live : CallbackNode<WatchingElement> {
    // With the values 3, 3, 5 over three rounds, the first finds last_ empty and calls action(3,
    // 3) only if initial is set, the second does nothing, and the third calls action(3, 5). last_
    // is renewed before the action runs, so a change made by the action is compared with the
    // newest value in the next round.
    void roundEnded() override {
      auto element = held();
      auto old = std::exchange(last_, element->value);
      if (!old.has_value()) {
        if (element->initial) element->action(element->value, element->value);
      } else if (!element->same(old, element->value)) {
        element->action(old, element->value);
      }
    }

   private:
    std::any last_;
  };
  // A node that went on with another comparison would hand it an old value of the wrong type.
  // Refusing makes reconcile() build a new node, whose last_ starts empty.
  bool continues(const Element& previous) const override {
    return Element::continues(previous) && same == static_cast<const WatchingElement&>(previous).same;
  }
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct ReceivingElement : CallbackElement {
  std::function<Combine::AnyCancellable(std::function<void(const void*)>)> subscribe;
  std::function<void(const void*)> action;
  ReceivingElement(View content, decltype(subscribe) subscribe, decltype(action) action)
      : CallbackElement(std::move(content)), subscribe(std::move(subscribe)), action(std::move(action)) {}
  struct Live : CallbackNode<ReceivingElement> {
    void roundEnded() override {  // a new view may speak of another source
      // Holding the element itself, not just its address, means that a later element can't be
      // mistaken for this one by reusing its memory.
      if (listeningTo_ == element_) return;
      listeningTo_ = element_;
      auto element = held();
      // The old subscription lives until the end of this method, so the new one is made before the
      // old is cancelled, and a shared source isn't left without subscribers in between.
      auto old = std::exchange(subscription_, {});
      // The closure has its own copy of the action and refers to neither node nor element, so it
      // doesn't depend on how long they live.
      subscription_ = element->subscribe([action = element->action](const void* value) { action(value); });
    }

   private:
    ElementRef listeningTo_;
    Combine::AnyCancellable subscription_;
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct PreferenceElement : CallbackElement {
  // A reference is enough, since type_info objects last until the program ends.
  const std::type_info& key;
  std::any value;
  PreferenceElement(View content, const std::type_info& key, std::any value)
      : CallbackElement(std::move(content)), key(key), value(std::move(value)) {}
  // Built on NodeOf and not on CallbackNode: it has nothing to do at the end of a round and only
  // answers when a listener above collects.
  struct Live : NodeOf<PreferenceElement> {
    void evaluate() override { setContent(self().content); }
    // The pointer leads into the element and is good only while the node keeps that element. Null
    // for another key lets collect() go on to the children.
    const std::any* preference(const std::type_info& asked) const override {
      return self().key == asked ? &self().value : nullptr;
    }
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct PreferenceListener : CallbackElement {
  using Action = std::function<void(const std::vector<const std::any*>&, std::any&)>;
  const std::type_info& key;
  Action action;
  PreferenceListener(View content, const std::type_info& key, Action action)
      : CallbackElement(std::move(content)), key(key), action(std::move(action)) {}
  struct Live : CallbackNode<PreferenceListener> {
    // Without any value below, the action isn't called and last_ stays as it was. The collected
    // pointers belong to elements further down, so the action must not keep them.
    void roundEnded() override {
      auto element = held();
      std::vector<const std::any*> values;
      collect(*this, element->key, values);
      if (!values.empty()) element->action(values, last_);
    }

   private:
    // The outermost value on each path wins, because the search doesn't go below a node that
    // answers. If a view sets 1 around one that sets 2, and a sibling after it sets 3, the result
    // is 1, 3, in the order of the children.
    static void collect(const Node& node, const std::type_info& key, std::vector<const std::any*>& values) {
      if (auto* value = node.preference(key)) {
        values.push_back(value);
        return;
      }
      for (auto& child : node.children())
        if (child) collect(*child, key, values);
    }
    // Handed to the action by reference, as its memory from one round to the next.
    std::any last_;
  };
  // last_ belongs to one key, so a listener for another key must start with a new node.
  bool continues(const Element& previous) const override {
    return Element::continues(previous) && key == static_cast<const PreferenceListener&>(previous).key;
  }
  Ref<Node> makeNode() const override { return make<Live>(); }
};

}

// The missing half is a null block, which Live tests before calling.
View View::onAppear(Block action) const {
  return View(std::make_shared<AppearanceElement>(*this, std::move(action), nullptr));
}

View View::onDisappear(Block action) const {
  return View(std::make_shared<AppearanceElement>(*this, nullptr, std::move(action)));
}

View View::watching(std::any value, SameValue same, std::function<void(const std::any&, const std::any&)> action,
                    bool initial) const {
  return View(std::make_shared<WatchingElement>(*this, std::move(value), same, std::move(action), initial));
}

View View::receiving(Subscribe subscribe, std::function<void(const void*)> action) const {
  return View(std::make_shared<ReceivingElement>(*this, std::move(subscribe), std::move(action)));
}

View View::settingPreference(const std::type_info& key, std::any value) const {
  return View(std::make_shared<PreferenceElement>(*this, key, std::move(value)));
}

View View::watchingPreferences(const std::type_info& key, PreferenceAction action) const {
  return View(std::make_shared<PreferenceListener>(*this, key, std::move(action)));
}

}
