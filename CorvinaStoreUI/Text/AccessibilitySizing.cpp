// The five accessibility text sizes count as the largest of the others, for the whole process and from its start on,
// unless a feature flag allows them. Nobody calls this file: the build names it to the linker.
#include "AppFamily/Names.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/UIContentSizeCategory.h"

namespace CorvinaKit {

namespace CorvinaStoreUI {
namespace {

using Preference = UIContentSizeCategoryPreference;

Preference::Getter& originalPreferredContentSizeCategory() {
  static auto& getter = *new Preference::Getter;
  return getter;
}

UIContentSizeCategory cappedPreferredContentSizeCategory(const Preference& preference) {
  const auto category = originalPreferredContentSizeCategory()(preference);
  return isAccessibilityCategory(category) ? UIContentSizeCategory::extraExtraExtraLarge : category;
}

}
}

extern "C" void MXDisableAccessibilitySizing() {
  using namespace CorvinaStoreUI;
  const Logger log;
  if (FeatureFlags::isEnabled("Corvina", "AllowAXTextSizes") || originalPreferredContentSizeCategory()) return;
  if (!Preference::getter()) return log.error("Could not disable accessibility sizing for dynamic type");
  originalPreferredContentSizeCategory() = Preference::getter();
  Preference::getter() = cappedPreferredContentSizeCategory;
  log.info("Accessibility sizing disabled for dynamic type");
}

[[maybe_unused]] static const bool isInstalled = (MXDisableAccessibilitySizing(), true);

}
