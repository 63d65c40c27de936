#pragma once

#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class NetworkObserverDelegate {
 public:
  virtual ~NetworkObserverDelegate() = default;
  virtual void reachabilityDidChange(bool isReachable) = 0;
};
class NetworkObserver : public Object {  // knows whether the network is there
 public:
  void init();
  Ref<NetworkObserverDelegate> delegate() const { return delegate_.lock(); }
  void setDelegate(Weak<NetworkObserverDelegate> delegate) { delegate_ = std::move(delegate); }
  static bool isReachable();
  static void setReachable(bool reachable);  // the host's and the tests'; every delegate hears of a change

 private:
  Weak<NetworkObserverDelegate> delegate_;
};

}
