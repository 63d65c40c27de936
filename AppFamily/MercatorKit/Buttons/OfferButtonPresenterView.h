// What a presenter asks of a button that follows, buys or downloads. It keeps its ring after hideLoading() and errors,
// since the presenter always gives it another look next.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Base/PresenterView.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controls/TargetAction.h"

namespace CorvinaKit::MercatorKit {

class OfferButtonPresenterView : public virtual PresenterView {
 public:
  enum class Theme { default_, filled, white };
  using PresenterView::show;
  virtual void show(const std::string& text, Theme theme) = 0;
  virtual void showProgress(double fraction) = 0;
  virtual void showRedownload() = 0;
  virtual void addButtonTapped(TargetAction action) = 0;
  virtual void removeAllActions(const Object* target) = 0;
};

}
