// Holds the search field at the top of the sidebar.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaKit::CorvinaStoreUI {

class SearchFieldHeaderView : public UICollectionReusableView {
 public:
  const Ref<UIView>& contentView() const { return contentView_; }
  void setContentView(Ref<UIView> view) { contentView_ = std::move(view); }  // who sets it also adds it
  void layoutSubviews() override;

 private:
  Ref<UIView> contentView_;
};

}
