/*
 * Haptic feedback is written down here instead of played: each generator turns its enum value into
 * a name and appends it to one process-wide log, which can be read and cleared.
 */
#include "Platform/UIKit/Controls/UIFeedbackGenerator.h"

#include <utility>

namespace CorvinaKit {

namespace {
std::vector<std::string>& log() {
  // It is allocated and not deleted, so the log stays usable during static destruction.
  static auto& shared = *new std::vector<std::string>;
  return shared;
}
}

const std::vector<std::string>& FeedbackLog::played() { return log(); }
void FeedbackLog::add(std::string name) {
  constexpr std::size_t most = 100;
  // The oldest name makes room, so after 101 additions the first is gone and 100 remain.
  if (log().size() == most) log().erase(log().begin());
  log().push_back(std::move(name));
}
void FeedbackLog::reset() { log().clear(); }

void UIImpactFeedbackGenerator::init(Style style) {
  Object::init();
  style_ = style;
}
void UIImpactFeedbackGenerator::impactOccurred() {
  static constexpr const char* names[] = {"impact light", "impact medium", "impact heavy"};
  // The enum value is the index, so the names must stay in the order of the enum.
  FeedbackLog::add(names[static_cast<int>(style_)]);
}
void UINotificationFeedbackGenerator::notificationOccurred(Type type) {
  static constexpr const char* names[] = {"notification success", "notification warning", "notification error"};
  FeedbackLog::add(names[static_cast<int>(type)]);
}

}
