/*
 * Builds a form of sliders that edit numbers in one dictionary of the user defaults. Each property
 * is a section with a start and, unless it is a single value, an end, both from 0 to 1. A slider's
 * change goes through a clamp that keeps the end from falling below the start, and is then written
 * back. The rows share the dictionary, so a write reads it again and replaces one key.
 */
#include "CorvinaStoreUI/Debug/ScrollConfigurationView.h"

#include <algorithm>
#include <optional>

#include "Platform/Foundation/Format.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Vellum::View;

struct ConfigurableProperty {
  std::string title{}, baseKey{};
  bool singleValue = false;  // a place where something flips, not a way on which it changes
};

// One value that isn't a number discards the whole dictionary, the good numbers too. As store()
// starts from this result, the next change then writes a dictionary with just its own key.
JSON storedConfiguration(const std::string& key) {  // empty unless all of it are numbers
  const auto stored = NSUserDefaults::standard()->dictionary(key).value_or(JSON::object());
  return std::ranges::all_of(stored, &JSON::isNumber) ? stored : JSON::object();
}

struct SliderView {
  std::string startKey{};
  std::optional<std::string> endKey{};
  std::string baseDictKey{};
  // The end stays at 1 for a single value, so that the clamp leaves its start alone: with a start
  // of 0.9 the end remains max(1, 0.9) = 1.
  Vellum::State<double> startValue{0}, endValue{1};

  static SliderView of(const ConfigurableProperty& property, const std::string& baseDictKey);
  View body() const;

 private:
  void startValueChanged() const;
  void endValueChanged() const;
  void clamp() const;
  void store(const std::string& key, double value) const;
};

SliderView SliderView::of(const ConfigurableProperty& property, const std::string& baseDictKey) {
  const auto startKey = property.baseKey + "Start", endKey = property.baseKey + "End";
  const auto stored = storedConfiguration(baseDictKey);
  const auto start = numberAt(stored, startKey).value_or(0);
  if (property.singleValue) return {.startKey = startKey, .baseDictKey = baseDictKey, .startValue = start};
  // The stored pair may lack an end or have one below the start. With a start of 0.6 and no end,
  // the end becomes max(0, 0.6) = 0.6.
  return {startKey, endKey, baseDictKey, start, std::max(numberAt(stored, endKey).value_or(0), start)};
}

View SliderView::body() const {
  const auto slider = [](const char* name, const Vellum::State<double>& value) {
    // The label prints six decimals, so 0.6 reads "Start: 0.600000"; the slider moves in steps of
    // 0.05.
    return Vellum::Group({View(Vellum::Text(formatted("%@: %lf", name, value()))).font(Vellum::Font::footnote()),
                          Vellum::Slider(value.binding(), {0, 1}, 0.05)});
  };
  constexpr CGFloat spacing = 5, spaceBelow = 20;
  return Vellum::VStack(Vellum::HorizontalAlignment::leading, spacing,
                        {slider("Start", startValue), endKey ? slider("End", endValue) : View()})
      .padding(Vellum::Edge::bottom, spaceBelow)
      .onChange(startValue(), [*this](double, double) { startValueChanged(); })
      .onChange(endValue(), [*this](double, double) { endValueChanged(); });
}

// The start takes the end along; the end stops at the start.
void SliderView::startValueChanged() const {
  // If the start goes to 0.6 while the end is at 0.4, the clamp lifts the end to 0.6. That counts
  // as a change of the end, whose own handler stores it, so this one stores the start alone.
  clamp();
  store(startKey, startValue());
}
void SliderView::endValueChanged() const {
  clamp();
  if (endKey) store(*endKey, endValue());
}
void SliderView::clamp() const {
  // The order decides which value gives way. A start of 0.6 and an end of 0.2 become 0.6 and 0.6;
  // with the two steps swapped they would become 0.2 and 0.2.
  endValue.set(std::max(endValue(), startValue()));
  startValue.set(std::min(startValue(), endValue()));
}
void SliderView::store(const std::string& key, double value) const {
  // Read afresh because other sliders may have written their keys since this view was made.
  auto configuration = storedConfiguration(baseDictKey);
  configuration[key] = value;
  NSUserDefaults::standard()->set(baseDictKey, std::move(configuration));
}

}

View ScrollConfigurationView::body() const {
  // Built on first use and never destroyed, so no destructor runs for it at exit. The base keys
  // are part of the stored keys: changing one here leaves earlier settings unread.
  static const auto& properties =
      *new std::vector<ConfigurableProperty>{{"Navigation Title Opacity", "navigationTitleOpacity"},
                                             {"Navigation Background Opacity", "navigationBarBackgroundOpacity"},
                                             {"Background Opacity", "backgroundOpacity"},
                                             {"Tint Color Interpolation", "tintColor"},
                                             {"Status Bar Mode Threshold", "statusBarModeThreshold", true},
                                             {"Button Mode Threshold", "buttonModeThreshold", true}};
  Vellum::Children rows = {
      View(Vellum::Text::localized(
               "All values are relative. Example: If the header has a height of 300 pt and the start value is set to "
               "0.3 it will start interpolating between 0 - 1 when 0.3 * 300 or 90pts is off the screen. The end value "
               "determines when it will reach 1.0."))
          .font(Vellum::Font::footnote())
          .foregroundStyle(Vellum::Color::secondary())};
  for (const auto& property : properties)
    rows.push_back(Vellum::Section(property.title, {SliderView::of(property, baseKey)}));
  return Vellum::Form(std::move(rows));
}

}
