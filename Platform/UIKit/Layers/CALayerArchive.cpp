/*
 * Rebuilds layers, with their sublayers and keyframe animations, from parsed JSON.
 * unarchiveLayers() chooses by the kind of JSON: plain values become doubles or strings, lists and
 * objects without a class become containers, and an object of the class CALayer goes to layer().
 * That hands its sublayers back to unarchiveLayers(), so the two recurse together. A refused class
 * in a container, a sublayer or an animation ends the whole call with an error, while a property
 * whose value doesn't fit is passed over.
 */
#include "Platform/UIKit/Layers/CALayerArchive.h"

#include <map>
#include <vector>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

namespace {

// Items that aren't numbers count as 0 instead of being dropped, so the others keep their places
// and the count stays right for callers that check it: ["a", 2] gives {0, 2}. Anything but a list
// gives an empty result.
std::vector<double> numbers(const JSON& list) {
  std::vector<double> result;
  if (!list.isArray()) return result;
  for (auto& item : list) result.push_back(item.isNumber() ? item.number() : 0);
  return result;
}

// Lists of numbers become what the property holds.
CAValue value(const JSON& archived, const CAValue& present = {}) {
  // Plain values ignore what is present, so a number archived for a point comes back as a double.
  // It is up to the caller to compare the kinds.
  if (archived.isNumber()) return archived.number();
  if (archived.isBoolean()) return archived.boolean() ? 1.0 : 0.0;
  if (archived.string()) return *archived.string();
  auto parts = numbers(archived);
  // The count has to match exactly: three numbers for a CGRect give an empty value, not a
  // rectangle filled up with 0.
  auto has = [&](std::size_t count) { return parts.size() == count; };
  return match<CAValue>(
      present,
      [&](const CGPoint&) {
        return has(2) ? CAValue(CGPoint{parts[0], parts[1]}) : CAValue();
      },
      [&](const CGSize&) {
        return has(2) ? CAValue(CGSize{parts[0], parts[1]}) : CAValue();
      },
      [&](const CGRect&) { return has(4) ? CAValue(CGRect(parts[0], parts[1], parts[2], parts[3])) : CAValue(); },
      [&](const CATransform3D&) {
        return has(6) ? CAValue(CATransform3D{parts[0], parts[1], parts[2], parts[3], parts[4], parts[5]}) : CAValue();
      },
      [&](const Ref<UIColor>&) {
        return has(4) ? CAValue(UIColor::rgb(parts[0], parts[1], parts[2], parts[3])) : CAValue();
      },
      [](const auto&) { return CAValue(); });
}

CAMediaTimingFunction timingFunction(const JSON& archived) {
  auto parts = numbers(archived);
  // Any count but four falls back to linear, so a broken entry in a list of functions still takes
  // its place and the later ones don't move up.
  return parts.size() == 4 ? CAMediaTimingFunction{{parts[0], parts[1]}, {parts[2], parts[3]}}
                           : CAMediaTimingFunction::linear();
}

Ref<Error> unknownClass(const std::string& name) { return make<Error>("Unknown class in a layer archive: " + name); }

Result<Ref<CAAnimation>> animation(const JSON& archived) {
  auto name = stringAt(archived, "class").value_or("");
  // A missing class reads as an empty name and is refused like a wrong one.
  if (name != "CAKeyframeAnimation") return unknownClass(name);
  auto animation = make<CAKeyframeAnimation>(stringAt(archived, "keyPath").value_or(""));
  std::vector<CAValue> values;
  for (auto& item : arrayAt(archived, "values").value_or(JSON::array())) values.push_back(value(item));
  animation->setValues(std::move(values));
  animation->setKeyTimes(numbers(arrayAt(archived, "keyTimes").value_or(JSON())));
  std::vector<CAMediaTimingFunction> functions;
  for (auto& item : arrayAt(archived, "timingFunctions").value_or(JSON::array()))
    functions.push_back(timingFunction(item));
  animation->setTimingFunctions(std::move(functions));
  if (auto function = arrayAt(archived, "timingFunction")) animation->setTimingFunction(timingFunction(*function));
  animation->setDuration(numberAt(archived, "duration").value_or(0));
  animation->setBeginTime(numberAt(archived, "beginTime").value_or(0));
  animation->setRepeatCount(numberAt(archived, "repeatCount").value_or(0));
  // Without a number in the archive this counts as 1, so only an archived 0 keeps the animation
  // after its end.
  animation->setRemovedOnCompletion(numberAt(archived, "isRemovedOnCompletion").value_or(1) != 0);
  return Ref<CAAnimation>(animation);
}

Result<Ref<CALayer>> layer(const JSON& archived) {
  auto layer = make<CALayer>();
  for (auto& [key, item] : archived.items()) {
    if (key == "class" || key == "sublayers" || key == "animations") continue;
    // The value that the new layer already has tells which kind the property needs, so it must be
    // read first. For "position": "broken" a string meets a point, the indexes differ, and the
    // layer keeps its default.
    auto present = layer->value(key), restored = value(item, present);
    if (present.index() == restored.index()) layer->setValue(restored, key);
  }
  for (auto& item : arrayAt(archived, "sublayers").value_or(JSON::array())) {
    auto sublayer = unarchiveLayers(item);
    if (!sublayer) return sublayer.error();
    // An entry that is restored as something else, such as a number or a dictionary, is left out
    // without an error.
    if (auto found = sublayer.value().as<CALayer>()) layer->addSublayer(found);
  }
  for (auto& item : arrayAt(archived, "animations").value_or(JSON::array())) {
    auto added = animation(item);
    if (!added) return added.error();
    layer->add(added.value(), stringAt(item, "key").value_or(""));
  }
  return layer;
}

}

Result<Any> unarchiveLayers(const JSON& archive) {
  // value() gives a double for both kinds, true being 1.0, so std::get can't throw here.
  if (archive.isNumber() || archive.isBoolean()) return Any(std::get<double>(value(archive)));
  if (archive.string()) return Any(*archive.string());
  if (archive.isArray()) {
    std::vector<Any> list;
    for (auto& item : archive) {
      auto restored = unarchiveLayers(item);
      if (!restored) return restored.error();
      list.push_back(restored.value());
    }
    return Any(std::move(list));
  }
  // Null ends here as an empty Any and keeps its place in a list: ["a", 1, null] gives three
  // entries.
  if (!archive.isObject()) return Any();
  if (auto name = stringAt(archive, "class")) {
    if (*name != "CALayer") return unknownClass(*name);
    auto restored = layer(archive);
    return restored ? Result<Any>(Any(restored.value())) : restored.error();
  }
  std::map<std::string, Any> dictionary;
  for (auto& [key, item] : archive.items()) {
    auto restored = unarchiveLayers(item);
    if (!restored) return restored.error();
    dictionary.emplace(key, restored.value());
  }
  return Any(std::move(dictionary));
}

}
