/*
 * Lays out the rows of forms and sections and paints the rounded groups and separators behind
 * them. One element serves both: a form's rows stand apart and scroll, while a section's rows
 * touch and share a group under an optional header. A section marks itself with a layout value, by
 * which the form around it knows to add neither insets nor a group. Placing the rows also records
 * the shapes, which are then handed to the painting closure.
 */
#include "Platform/Vellum/Controls/Form.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Drawing/Canvas.h"
#include "Platform/Vellum/Drawing/Color.h"
#include "Platform/Vellum/Drawing/Font.h"
#include "Platform/Vellum/Drawing/PaintingNode.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"
#include "Platform/Vellum/Drawing/Text.h"
#include "Platform/Vellum/Layout/ScrollView.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaKit::Vellum {

namespace {

constexpr CGFloat groupGap = 20, groupCornerRadius = 10;
constexpr EdgeInsets rowInsets{11, 16, 11, 16};

struct IsSectionKey {
  using Value = bool;
  static Value defaultValue() { return false; }
};

// Rows below each other on rounded groups. Within a section they share one group, within a form each has its own, but
// sections, which bring theirs.
struct RowsElement : Element {
  Children rows;
  bool isForm;
  RowsElement(Children rows, bool isForm) : rows(std::move(rows)), isForm(isForm) {}

  struct Live : NodeOf<RowsElement, PaintingNode> {
    void evaluate() override { contents_ = self().rows; }
    CGSize measure(ProposedViewSize proposal) override {
      // Without a proposed width the widest row decides; with one, the result is never narrower
      // than the proposal.
      CGSize size{proposal.width.value_or(0), 0};
      for (auto* row : items()) {
        auto each = sizeOfRow(*row, proposal.width);
        // The gap is added only below something that has height. Two form rows of 42 give 42 + 20
        // + 42 = 104.
        size = {std::max(size.width, each.width), size.height + each.height + (size.height > 0 ? gap() : 0)};
      }
      return size;
    }
    void placed(ProposedViewSize) override {
      // Cleared first, since placed() can run again and would otherwise add to the old shapes.
      groups_.clear();
      separators_.clear();
      auto width = frame().width();
      CGFloat y = 0;
      for (auto* row : items()) {
        auto height = sizeOfRow(*row, width).height;
        auto insets = insetsOf(*row);
        auto offered = offer(*row, width);
        auto size = row->sizeThatFits(offered);
        // Measured from the other side when right to left: in a width of 260, a row 50 wide starts
        // at 260 - 16 - 50 = 194.
        auto x = environment_.isRightToLeft() ? width - insets.leading - size.width : insets.leading;
        // Rows are placed in the coordinates of frame(), while groups and separators start from 0
        // within it. The size must be the answer to the same proposal that is passed along.
        row->place({{frame().minX() + x, frame().minY() + y + insets.top}, size}, offered);
        if (self().isForm && !isSection(*row)) groups_.push_back({0, y, width, height});
        // Only between rows, so the first one, at y = 0, gets none.
        if (!self().isForm && y > 0) separators_.push_back(y);
        y += height + gap();
      }
      // A section has no gap, so y is now exactly the height of all its rows.
      if (!self().isForm && y > 0) groups_.push_back({0, 0, width, y});
      // The closure takes copies, so painting does not depend on the members, which the next
      // placement clears.
      paint([groups = groups_, separators = separators_, isRightToLeft = environment_.isRightToLeft()](
                CGContext& context, CGRect bounds) {
        context.setFillColor(UIColor::secondarySystemGroupedBackground()->cgColor());
        for (auto& group : groups) context.fill(CGPath::roundedRect(group, groupCornerRadius));
        context.setFillColor(UIColor::separator()->cgColor());
        for (auto y : separators)
          context.fill(CGRect(isRightToLeft ? 0 : rowInsets.leading, y, bounds.width() - rowInsets.leading, 0.5));
      });
    }
    void present(Canvas& canvas) override {
      // The groups are painted before the content, so that they lie behind the rows.
      PaintingNode::present(canvas);
      presentContent(canvas);
    }

   private:
    CGFloat gap() const { return self().isForm ? groupGap : 0; }
    static bool isSection(Node& row) {
      auto* value = row.layoutValue(typeid(IsSectionKey));
      // A row without the key gives a null pointer and counts as an ordinary row.
      return value && *std::any_cast<bool>(value);
    }
    static EdgeInsets insetsOf(Node& row) { return isSection(row) ? EdgeInsets{} : rowInsets; }
    static ProposedViewSize offer(Node& row, std::optional<CGFloat> width) {
      auto insets = insetsOf(row);
      // Never below 0, even if the insets are wider than the row. A width of 260 leaves 228 for
      // the content.
      if (width) width = std::max(0.0, *width - insets.leading - insets.trailing);
      return {width, {}};
    }
    static CGSize sizeOfRow(Node& row, std::optional<CGFloat> width) {
      auto insets = insetsOf(row);
      auto size = row.sizeThatFits(offer(row, width));
      return {size.width + insets.leading + insets.trailing, size.height + insets.top + insets.bottom};
    }
    std::vector<CGRect> groups_;
    std::vector<CGFloat> separators_;
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

}

Form::Form(Children rows)
    : View(ScrollView(View(std::make_shared<RowsElement>(std::move(rows), true)).padding(groupGap))
               .background(Color(UIColor::systemGroupedBackground()))) {}

// The mark goes on the outermost view, because that is the row the form looks at. The header is
// inset by as much as the rows, so their leading edges line up.
Section::Section(std::string header, Children rows)
    : View(VStack(HorizontalAlignment::leading, 6,
                  {header.empty() ? View()
                                  : Text(std::move(header))
                                        .font(Font::footnote())
                                        .foregroundStyle(Color::secondary())
                                        .padding(Edge::horizontal, rowInsets.leading),
                   View(std::make_shared<RowsElement>(std::move(rows), false))})
               .layoutValue<IsSectionKey>(true)) {}

}
