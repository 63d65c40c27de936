/*
 * Splits the channels into centred rows of equally wide buttons, sized from the parent's width and
 * not from its own. body() settles the columns, gaps and cell width, takes the row lengths from
 * rowLengths() and has lockup() build each cell. One index runs on through all the rows and ties a
 * cell to its channel, its metrics and its identity.
 */
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionChannelLockupView.h"

#include <algorithm>
#include <string>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Cells/CircleLockupView.h"
#include "CorvinaStoreUI/Primitives/ImpressMetricsModifier.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

// Rows are filled greedily, then the last may borrow one from the row before: 7 in 3 columns goes
// from 3, 3, 1 to 3, 2, 2. With two columns a loan would only move the gap. Columns must be
// positive or the loop wouldn't end; no channels give no rows.
std::vector<int> MultipleSubscriptionChannelLockupView::rowLengths(int channels, int columns) {
  std::vector<int> rows;
  for (; channels > 0; channels -= columns) rows.push_back(std::min(channels, columns));
  if (columns >= 3 && rows.size() >= 2 && rows.back() == 1) {
    rows.back()++;
    rows[rows.size() - 2]--;
  }
  return rows;
}

Vellum::View MultipleSubscriptionChannelLockupView::body() const {
  const auto width = parentGeometry.size.width;
  const SizeClass sizeClass(width);
  const auto columns = sizeClass.index == 0 ? 2 : std::max(grid.columns[sizeClass.index], 1);
  const CGFloat spacing = isMac() ? 8 : 10, margin = sizeClass.isTabletWide() ? 40 : sizeClass.margins(width);
  // With a width of 390, a margin of 20, a gap of 10 and two columns this is (390 - 10 - 40) / 2 =
  // 170. A parent without width yet gives 0, not a negative size.
  const auto lockupWidth = std::max<CGFloat>((width - spacing * (columns - 1) - 2 * margin) / columns, 0);

  Vellum::Children rows;
  int index = 0;
  for (const auto length : rowLengths(int(channels.size()), columns)) {
    Vellum::Children lockups;
    for (const auto end = index + length; index < end; index++) lockups.push_back(lockup(index, lockupWidth));
    rows.push_back(Vellum::HStack(Vellum::VerticalAlignment::center, spacing, std::move(lockups)));
  }
  return Vellum::VStack(Vellum::HorizontalAlignment::center, spacing, std::move(rows))
      .frame({.maxWidth = width})
      .padding(Vellum::Edge::horizontal, margin);
}

Vellum::View MultipleSubscriptionChannelLockupView::lockup(int index, CGFloat width) const {
  const ModernShelf::ItemPresentation presentation{.itemKind = ModernShelf::ItemKind::channelLockup};
  UITraitCollection traits;
  traits.preferredContentSizeCategory = textSize();
  const auto type = CircleLockupView::shelfCell(presentation, traits);
  const CGSize size{width, type.grid()->cellHeight.forWidth(width)};

  const auto& channel = channels[index];
  const auto label = Vellum::View(CircleLockupView(presentation, channel))
                         .environment<CellSizeKey>(size)
                         .frame({.width = size.width, .height = size.height})
                         .foregroundStyle(Vellum::Color::primary())
                         .modifier(impressMetrics(channel, index, metricsController()));
  return Vellum::Button([show = showChannelAction, channel] { show(channel); }, label)
      .buttonStyle(Vellum::PlainButtonStyle())
      .id(std::to_string(index));
}

}
