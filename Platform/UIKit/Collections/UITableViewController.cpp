/*
 * Makes a table as its view when that is loaded, and serves it as both data source and delegate.
 */
#include "Platform/UIKit/Collections/UITableViewController.h"

namespace CorvinaKit {

void UITableViewController::init(UITableView::Style style) {
  UIViewController::init();
  style_ = style;
}

void UITableViewController::loadView() {
  auto table = make<UITableView>(CGRect(), style_);
  setView(table);
  // Weak, because the controller holds the table through its view.
  table->setDataSource(weak(this));
  table->setDelegate(weak(this));
}
Ref<UITableView> UITableViewController::tableView() { return as<UITableView>(view()); }
Ref<UIScrollView> UITableViewController::contentScrollView() { return tableView(); }

}
