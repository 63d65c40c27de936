/*
 * Reads the fields that a showcase adds to an editorial card, once the card has read its own.
 */
#include "AppFamily/MercatorKit/Models/Showcase.h"

#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void Showcase::read(ModelReader& in) {
  EditorialCard::read(in);
  in("overlayCaption", asLine(overlayCaption_));
  in("showsThumbnail", showsThumbnail_);
  in("thumbnailArtwork", thumbnailArtwork_);
  in("playAction", playAction_);
  // Comes after "playAction" is read, because it is handed that action.
  nameEpisode(in, playAction_, {});
}

}
