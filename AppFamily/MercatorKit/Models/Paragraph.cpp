/*
 * Reads a paragraph and turns marked-up content into styled text. The text may come as a bare
 * string or as an object with a kind, and readValue brings both to the same Text.
 */
#include "AppFamily/MercatorKit/Models/Paragraph.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit::MercatorKit {

// Parses the markup with a body font and an emphasized font, and tags the result with kind.
Paragraph::Text Paragraph::Text::fromZeml(const std::string& zeml, Kind kind) {
  const ZemlConfiguration fonts{Platform::preferred(Fonts::body(), UIFont::systemFont(15)),
                                Platform::preferred(Fonts::bodyEmph(), UIFont::boldSystemFont(15))};
  return {kind, {attributedString(zeml, fonts)->value()}};
}

static bool readValue(ModelReader& in, Paragraph::Text& value) {  // a text, or an object that says how to read it
  // A bare string only sets the content; kind keeps its value, which is plain for a fresh Text.
  if (in.json().string()) return in.take(value.content);
  in("kind", value.kind);
  in.required("content", value.content);
  // Needs both kind and content, so it follows their reads. The whole Text is replaced, hence kind
  // is passed along: attributedWithLists would otherwise become the default, attributed.
  if (value.kind != Paragraph::Text::Kind::plain) value = Paragraph::Text::fromZeml(value.content.string(), value.kind);
  return true;
}

void Paragraph::read(ModelReader& in) {
  ShelfModel::read(in);
  in.required("text", text_);
  in("style", style_);
  in("alignment", alignment_);
  in("isCollapsed", isCollapsed_);
  in("isLinkDetectionEnabled", isLinkDetectionEnabled_);
}

}
