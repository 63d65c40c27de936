/*
 * Shows a title above the address of a store page. The title stands in a bar of its own unless a
 * navigation controller is there to show it. init keeps title and URL, viewDidLoad builds the
 * label, and each layout pass stacks bar, label and free area from top to bottom, handing the last
 * to layOutContent for a subclass to fill.
 */
#include "Platform/UIKit/Controllers/StorePageViewController.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit {

void StorePageViewController::init(const std::string& title, std::optional<URL> url) {
  UIViewController::init();
  setTitle(title);
  url_ = std::move(url);
}
void StorePageViewController::prepare(Block completion) {
  // An empty completion is dropped here, so the run loop is not handed a block that cannot be
  // called.
  if (completion) RunLoop::main().perform(std::move(completion));
}

void StorePageViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(UIColor::systemBackground());
  address_ = make<UILabel>();
  address_->setNumberOfLines(0);
  address_->setAdjustsFontForContentSizeCategory(true);
  address_->setFont(UIFont::preferredFont(UIFontTextStyle::footnote, traitCollection()));
  address_->setTextColor(UIColor::secondaryLabel());
  if (url_ && showsAddress())
    address_->setText(url_->host().value_or("") + url_->path());  // the query may hold a token
  view()->addSubview(address_);
}

void StorePageViewController::addBar() {
  bar_ = make<UINavigationBar>();
  bar_->setItems({navigationItem()}, false);
  view()->addSubview(bar_);
}

void StorePageViewController::viewWillLayoutSubviews() {
  UIViewController::viewWillLayoutSubviews();
  constexpr CGFloat margin = 16;
  auto room = view()->bounds().inset(view()->safeAreaInsets());
  if (!bar_ && !navigationController()) addBar();
  // The bar starts at the very top and covers the inset too: with an inset of 20 and a full height
  // of 44 it ends at 64, and the address begins at 80.
  if (bar_) bar_->setFrame({0, 0, view()->bounds().width(), room.minY() + bar_->fullHeight()});
  room = room.insetBy(margin, 0);
  auto top = (bar_ ? bar_->frame().maxY() : room.minY()) + margin;
  auto height = address_->sizeThatFits({room.width(), 0}).height;
  address_->setFrame({room.minX(), top, room.width(), height});
  top += height + margin;
  // A long address can use up the page; the height then stays at 0 instead of turning negative.
  layOutContent({room.minX(), top, room.width(), std::max<CGFloat>(room.maxY() - margin - top, 0)});
}
void StorePageViewController::layOutContent(CGRect) {}

}
