/*
 * Delivers notifications through one subject for each name, made when somebody first asks for that
 * name. Publishers hand out that subject, filtered by sender if one is given, and observers are
 * subscriptions to such publishers, kept in a list. Taking an observation off the list destroys
 * its subscription.
 */
#include "Platform/Foundation/NotificationCenter.h"

#include <algorithm>
#include <iterator>

namespace CorvinaKit {

NotificationCenter& NotificationCenter::defaultCenter() {
  static auto& center = *new NotificationCenter;
  return center;
}

void NotificationCenter::post(const std::string& name, const Ref<Object>& object, JSON userInfo) {
  // A name that nobody has asked for has no subject, so the post is dropped and not kept for later
  // observers.
  if (const auto found = posts_.find(name); found != posts_.end()) {
    found->second->send({name, object, std::move(userInfo)});
  }
}

Combine::AnyPublisher<Notification> NotificationCenter::publisher(const std::string& name, const Object* object) {
  auto& posts = posts_[name];
  if (!posts) posts = make<Combine::PassthroughSubject<Notification>>();
  if (!object) return *posts;
  // The sender is compared by address only and is not kept alive, whereas the captured subject
  // lives as long as the publisher.
  return Combine::AnyPublisher<Notification>([posts, object](const Combine::Subscriber<Notification>& subscriber) {
    return posts->sink([=](const Notification& notification) {
      if (notification.object.get() == object) subscriber.receiveValue(notification);
    });
  });
}

void NotificationCenter::add(const Weak<Object>& observer, std::function<void(const Notification&)> action,
                             const std::string& name, const Object* object) {
  // Observers that died without removing themselves are cleared out whenever another one is added.
  removeWhere([](const Observation& observation) { return observation.observer.expired(); });
  // The bare address is kept beside the weak reference because an observer may remove itself in
  // its destructor, when the weak reference has already expired.
  observations_.push_back(
      {observer, observer.lock().get(), name, object, publisher(name, object).sink(std::move(action))});
}

Ref<Object> NotificationCenter::addObserver(const std::string& name, std::function<void(const Notification&)> block) {
  const auto token = make<Object>();
  // The block owns its own token, so the observation goes on when the caller drops the returned
  // reference. It ends when removeObserver gets the token's address.
  add(
      token, [token, block = std::move(block)](const Notification& notification) { block(notification); }, name,
      nullptr);
  return token;
}

void NotificationCenter::removeObserver(const Object* observer) {
  removeWhere([=](const Observation& observation) { return observation.address == observer; });
}

void NotificationCenter::removeObserver(const Object* observer, const std::string& name, const Object* object) {
  removeWhere([&](const Observation& observation) {
    // Without a sender, the observations of this name go whichever sender they were limited to.
    return observation.address == observer && observation.name == name && (!object || observation.object == object);
  });
}

void NotificationCenter::removeWhere(const std::function<bool(const Observation&)>& condition) {
  // Those that stay keep their order at the front. The others move into a local vector, which is
  // destroyed only after the list has been shortened.
  const auto end = std::stable_partition(observations_.begin(), observations_.end(), std::not_fn(condition));
  // What the blocks own goes last, since its destructors may come back here.
  const std::vector<Observation> removed(std::make_move_iterator(end), std::make_move_iterator(observations_.end()));
  observations_.erase(end, observations_.end());
}

}
