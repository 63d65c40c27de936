// A text that may be folded.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Graphics/AttributedString.h"

namespace CorvinaKit::MercatorKit {

// A shelf item whose text is already converted once read has run, so drawing code need not parse
// markup.
class Paragraph : public ShelfModel {
 public:
  // The content together with the way it was made. Changing kind alone doesn't convert the
  // content; use fromZeml for that.
  struct Text {
    enum class Kind { plain, attributedWithLists, attributed } kind = Kind::plain;
    LanguageAwareString content{};
    static Text fromZeml(const std::string& zeml, Kind kind = Kind::attributed);  // in the font of paragraphs
  };
  // Separate from Text::Kind: this is read from its own key and plays no part in choosing the
  // fonts in fromZeml.
  enum class Style { body, footnote, description };
  MERCATOR_PROPERTY(Text, text, setText)
  MERCATOR_PROPERTY(Style, style, setStyle)
  MERCATOR_PROPERTY(std::optional<NSTextAlignment>, alignment, setAlignment)
  MERCATOR_PROPERTY(bool, isCollapsed, setCollapsed)
  MERCATOR_PROPERTY(bool, isLinkDetectionEnabled, setLinkDetectionEnabled, true)
  void read(ModelReader& in) override;
};

}
