#include "Platform/UIKit/Layers/CALayerArchive.h"

#include <array>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"

namespace {
struct Reader {
  Ref<Error> error{};  // the first thing that was wrong; whatever comes after it doesn't matter

  template <class T> T fail(std::string message) {
    if (!error) error = make<Error>(std::move(message));
    return T();
  }

  template <std::size_t count> std::array<double, count> numbers(const JSON& json) {
    std::array<double, count> result{};
    if (!json.is_array() || json.size() != count)
      return fail<decltype(result)>("Not a list of numbers: " + json.dump());
    for (std::size_t i = 0; i < count; i++) result[i] = number(json[i]);
    return result;
  }
  double number(const JSON& json) {
    return json.is_number() || json.is_boolean() ? json.is_boolean() ? json.get<bool>() : json.get<double>()
                                                 : fail<double>("Not a number: " + json.dump());
  }

  // The property's present value says what the numbers stand for.
  CAValue value(const JSON& json, const CAValue& present) {
    return match<CAValue>(
        present, [&](double) { return number(json); },
        [&](CGPoint) {
          auto n = numbers<2>(json);
          return CGPoint{n[0], n[1]};
        },
        [&](CGSize) {
          auto n = numbers<2>(json);
          return CGSize{n[0], n[1]};
        },
        [&](const CGRect&) {
          auto n = numbers<4>(json);
          return CGRect(n[0], n[1], n[2], n[3]);
        },
        [&](const CATransform3D&) {
          auto n = numbers<6>(json);
          return CATransform3D{n[0], n[1], n[2], n[3], n[4], n[5]};
        },
        [&](const Ref<UIColor>&) {
          auto n = numbers<4>(json);
          return UIColor::rgb(n[0], n[1], n[2], n[3]);
        },
        [&](const auto&) { return fail<CAValue>("Not a property that a file can hold: " + json.dump()); });
  }

  Ref<CAAnimation> animation(const JSON& json, const CALayer& layer) {
    if (stringAt(json, "class") != "CAKeyframeAnimation") return fail<Ref<CAAnimation>>("Not a keyframe animation");
    auto keyPath = stringAt(json, "keyPath").value_or("");
    auto result = make<CAKeyframeAnimation>(keyPath);
    std::vector<CAValue> values;
    for (auto& each : arrayAt(json, "values").value_or(JSON::array()))
      values.push_back(value(each, layer.value(keyPath)));
    std::vector<double> times;
    for (auto& each : arrayAt(json, "keyTimes").value_or(JSON::array())) times.push_back(number(each));
    std::vector<CAMediaTimingFunction> functions;
    for (auto& each : arrayAt(json, "timingFunctions").value_or(JSON::array())) {
      auto n = numbers<4>(each);
      functions.push_back({{n[0], n[1]}, {n[2], n[3]}});
    }
    result->setValues(std::move(values));
    result->setKeyTimes(std::move(times));
    result->setTimingFunctions(std::move(functions));
    result->setDuration(numberAt(json, "duration").value_or(0));
    result->setRepeatCount(numberAt(json, "repeatCount").value_or(0));
    return result;
  }

  Ref<CALayer> layer(const JSON& json) {
    auto result = make<CALayer>();
    for (auto& [key, each] : json.items()) {
      if (key == "class") continue;
      if (key == "sublayers") {
        for (auto& sublayer : each) result->addSublayer(as<CALayer>(object(sublayer).as<Object>()));
      } else if (key == "animations") {
        for (auto& animation : each)
          result->add(this->animation(animation, *result), stringAt(animation, "key").value_or(""));
      } else {
        result->setValue(value(each, result->value(key)), key);
      }
    }
    return result;
  }

  Any object(const JSON& json) {
    if (json.is_string()) return json.get<std::string>();
    if (json.is_number() || json.is_boolean()) return number(json);
    if (json.is_array()) {
      std::vector<Any> list;
      for (auto& each : json) list.push_back(object(each));
      return list;
    }
    if (!json.is_object()) return fail<Any>("Nothing that an archive can hold: " + json.dump());
    if (json.contains("class"))
      return json["class"] == "CALayer" ? Any(layer(json)) : fail<Any>("Not a layer: " + json["class"].dump());
    std::map<std::string, Any> dictionary;
    for (auto& [key, each] : json.items()) dictionary[key] = object(each);
    return dictionary;
  }
};
}

Result<Any> unarchiveLayers(const JSON& archive) {
  Reader reader;
  auto result = reader.object(archive);
  if (reader.error) return reader.error;
  return result;
}
