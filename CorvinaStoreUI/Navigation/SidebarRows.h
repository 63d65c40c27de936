// What the rows of the sidebar look like, at rest, selected and while the listener edits the list.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/OutlineItem.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit::CorvinaStoreUI {

using SidebarDataSource = UICollectionViewDiffableDataSource<TabMenu::Group, OutlineItem>;

class SidebarHeaderCell : public UICollectionViewListCell {};

SidebarDataSource::CellProvider makeSidebarRows();

}
