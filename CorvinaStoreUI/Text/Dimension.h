// Lengths that follow the text size: stated for the size "large", together with the font that they stand beside.
#pragma once

#include <string>

#include "CorvinaStoreUI/Primitives/IdiomAwareValue.h"
#include "CorvinaStoreUI/Text/FontSource.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/Rounding.h"

namespace CorvinaKit {

struct UITraitCollection;
struct UITraitEnvironment;

namespace CorvinaStoreUI {

struct Dimension {
  static constexpr auto defaultRoundingRule = FloatingPointRoundingRule::toNearestOrAwayFromZero;

  IdiomAwareValue<CGFloat> idiomAwareConstant = 0;
  FontSource source{};

  // In whole points. Scaling that is aware of the language leaves the amount to the font.
  CGFloat value(const UITraitCollection& compatibleWith, FloatingPointRoundingRule rule = defaultRoundingRule,
                bool useLanguageAwareScaling = false) const;
  CGFloat value(const UITraitEnvironment& in, FloatingPointRoundingRule rule = defaultRoundingRule,
                bool useLanguageAwareScaling = false) const;
  std::string description() const, debugDescription() const;
  bool operator==(const Dimension&) const = default;

  static const Dimension &zero(), &bodySpacing20(), &bodySpacing32(), &bodySpacing20Copy(), &sectionFooterHeight();
};

struct DimensionEdgeInsets {
  CGFloat constantTop = 0, constantLeading = 0, constantBottom = 0, constantTrailing = 0;
  FontSource source{};
  NSDirectionalEdgeInsets value(const UITraitCollection& compatibleWith,
                                FloatingPointRoundingRule rule = Dimension::defaultRoundingRule) const;
  std::string debugDescription() const;
  bool operator==(const DimensionEdgeInsets&) const = default;
};

CGSize scaled(const FontSource& source, CGSize size, const UITraitCollection& compatibleWith,
              FloatingPointRoundingRule rule = Dimension::defaultRoundingRule);

}

}
