/*
 * Hands out named loading handles and records their names, in the order they finish, in one shared
 * list.
 */
#include "AppFamily/CorvinaUI/ExtendedLaunchController.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/SharedValue.h"

namespace CorvinaKit::CorvinaUI {

static std::vector<std::string>& finishedNames() {
  static auto& names = sharedValue<std::vector<std::string>>();
  return names;
}

void LoadingHandle::init(std::string name) { name_ = std::move(name); }

void LoadingHandle::finishedLoading(const Ref<Error>&) {
  // Taking the name out lets a handle report just once; a second call finds nothing. An error
  // counts as finishing too.
  if (auto name = std::exchange(name_, std::nullopt)) finishedNames().push_back(*std::move(name));
}

Ref<LoadingHandle> ExtendedLaunchController::getLoadingHandle(std::string name) {
  return make<LoadingHandle>(std::move(name));
}

std::vector<std::string> ExtendedLaunchController::finished() { return finishedNames(); }

}
