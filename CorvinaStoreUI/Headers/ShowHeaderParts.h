// What the two headers of a show do alike.
#pragma once

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

enum class UIFontTextStyle;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

class FadingDescriptionLabel;
class IntermediateButton;
class ShowMetadataView;

bool hasCover(const ShowHeader& header);  // else the artwork of its background stands for it
HeaderModel::PrimaryArtwork artworkBesideTexts(const ShowHeader& header);
void showDescription(const ShowHeader& of, UIFontTextStyle style, FadingDescriptionLabel& in);  // at today's text size
void showSecondaryAction(const ShowHeader& of, IntermediateButton& in);
void showMetadata(const ShowHeader& of, const BaseObjectGraph& objectGraph, ShowMetadataView& in);

}

}
