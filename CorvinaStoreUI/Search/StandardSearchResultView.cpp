/*
 * Lays out a result as a picture with a title and a second text beside it; shows and channels
 * share resultWithTexts and differ in the shape of the picture and the sizing of the title.
 */
#include "CorvinaStoreUI/Search/StandardSearchResultView.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Search/SearchResultParts.h"
#include "Platform/Vellum/Drawing/Text.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

static View resultWithTexts(SearchResultArtwork artwork, View primary, const std::string& secondary) {
  const auto secondLine = Text(secondary).foregroundStyle(Color::secondary()).lineLimit(1);
  const auto texts = VStack(HorizontalAlignment::leading, std::nullopt, {std::move(primary), secondLine});
  return HStack(VerticalAlignment::center, 10, {std::move(artwork), texts.font(CUITextStyle::subhead)});
}
static View title(const std::string& text) { return Text(text).foregroundStyle(Color::primary()).lineLimit(2); }

View StandardSearchResultView::body() const {
  // Fixed in height but not in width, the title may take its second line instead of being cut when
  // height is short.
  return resultWithTexts({.artwork = artwork}, title(primary).fixedSize(false, true), secondary);
}

View ChannelSearchResultView::body() const {
  return resultWithTexts({.artwork = artwork, .shape = Circle()}, title(primary), secondary);
}

}
