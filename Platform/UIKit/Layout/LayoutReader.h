// Reads the views and constraints below one host into the input of the solver. Any question may change the tree: views
// are held weakly, and whoever adds or removes something meanwhile lets the engine begin with a new reader.
#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <unordered_map>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Layout/LayoutInput.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"

namespace CorvinaKit {

class UILayoutGuide;
class UIView;

class LayoutReader {
 public:
  struct Wish {  // for the size of the host, while it is measured
    CGSize size{}, content{};
    std::array<double, 2> priorities{};
  };
  struct Item {
    Weak<UIView> view{};  // or the owner of the guide
    Weak<UILayoutGuide> guide{};
    UIEdgeInsets insets{};  // between its frame and what constraints see of it
    bool isPlaced = false, isGuide = false, isContentOld = false;
    CGSize intrinsic{};
    CGSize wrapped{-1, -1};  // the height that the content needs at that width
  };
  struct Range {
    std::size_t first = 0, end = 0;
  };
  explicit LayoutReader(UIView& host);
  static CGRect placeOf(const UIView& view);  // by the model, without transforms

  const LayoutInput& read(const std::optional<Wish>& wish);  // asks for what may have changed
  // Whatever has become narrower than its content may need more height. True: the input has changed.
  bool readWrapped(const std::vector<CGRect>& places, bool isHostMeasured);
  const LayoutInput& input() const { return input_; }

  // These mustn't be called while it reads.
  void add(NSLayoutConstraint& constraint);
  void remove(const NSLayoutConstraint& constraint);

  void constraintDidChange(const NSLayoutConstraint& constraint);
  void constraintsDidChange();  // all
  bool contentDidChange(const UIView& view);  // false: it isn't known here
  bool isPlaced(const UIView& view) const;  // by the solver
  bool hasNewFrame(const UIView& view) const;  // one that constraints depend on

  const std::vector<Item>& items() const { return items_; }  // the host first; as in the input
  Range itemsIn(const UIView& superview) const;  // those that are placed there, guides too
  Ref<NSLayoutConstraint> constraint(std::size_t row) const { return rows_[row].constraint; }
  bool asksForPlaces() const { return asksForPlaces_; }  // constraints lean on what views say of their present place

 private:
  struct Row {
    Ref<NSLayoutConstraint> constraint{};
    bool isOld = true;
    bool isAsked = false;  // views were asked for a part of it, who may answer differently the next time
  };
  void collect(UIView& view);
  std::size_t addItem(UIView& view, const Ref<UILayoutGuide>& guide, bool isPlaced);
  std::optional<std::size_t> find(const Object& object) const;
  std::size_t itemOf(const Ref<UIView>& view);
  std::size_t rowOf(const NSLayoutConstraint& constraint) const;  // where it is or would be

  void readContent(std::size_t index, const std::optional<Wish>& wish);
  void writeLength(std::size_t index, const UIView& view, int axis, CGFloat length);
  std::array<double, 4> given(std::size_t index, const UIView& view) const;
  void readGiven(std::size_t index, const std::optional<Wish>& wish);
  void readRow(std::size_t index);
  void add(const NSLayoutOperand& operand, double factor, bool isMirrored, const UIView& keeper,
           LayoutInput::Row& into);
  void addPlace(const Ref<UILayoutItem>& item, NSLayoutAttribute attribute, double factor, const UIView& keeper,
                LayoutInput::Row& into);

  LayoutInput input_{};
  std::vector<Item> items_{};
  std::vector<Row> rows_{};
  std::unordered_map<const Object*, std::size_t> indices_{};
  std::unordered_map<const UIView*, Range> subviews_{};
  bool asksForPlaces_ = false, isAsking_ = false;
};

}
