/*
 * Ties a caller's emptying block to two notifications, so that one registration empties a cache
 * both when the app enters the background and when emptyBackgroundCaches() asks for it by hand.
 */
#include "AppFamily/CorvinaFoundation/Cache.h"

#include <string>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit::CorvinaFoundation {

static const std::string& emptyBackgroundCachesNotification() {
  // Allocated and never freed, so the name stays valid even for a post made while statics are
  // being destroyed.
  static const auto& name = *new std::string("CorvinaFoundationEmptyBackgroundCachesNotification");
  return name;
}

void emptyInBackground(Object& owner, Block removeAll) {
  const auto empty = [removeAll = std::move(removeAll)](Object&) { removeAll(); };
  auto& center = NotificationCenter::defaultCenter();
  center.addObserver(&owner, empty, UIApplicationDidEnterBackgroundNotification);
  center.addObserver(&owner, empty, emptyBackgroundCachesNotification());
}

void emptyBackgroundCaches() { NotificationCenter::defaultCenter().post(emptyBackgroundCachesNotification()); }

}
