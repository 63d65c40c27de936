// A row that offers a channel's subscription.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

// The name is enough for the Refs below; UpsellBanner.cpp includes the header before it reads an
// action.
class Action;

// A plain record that read() fills. Texts and artwork are optional and can say that they are
// missing; the four flags are plain bools and can't. A new property also needs its line in read(),
// where each JSON key is written out.
class UpsellBanner : public ShelfModel {
 public:
  // Whoever shows the row must cope with any of these texts being absent while others are there,
  // as read() accepts every combination.
  MERCATOR_PROPERTY(std::optional<std::string>, shortTitle, setShortTitle)
  MERCATOR_PROPERTY(std::optional<std::string>, subtitle, setSubtitle)
  MERCATOR_PROPERTY(std::optional<std::string>, cta, setCta)
  MERCATOR_PROPERTY(std::optional<std::string>, subscriptionName, setSubscriptionName)
  MERCATOR_PROPERTY(std::optional<std::string>, channelLinkTitle, setChannelLinkTitle)
  MERCATOR_PROPERTY(std::optional<std::string>, appName, setAppName)
  MERCATOR_PROPERTY(std::optional<std::string>, benefitsText, setBenefitsText)
  MERCATOR_PROPERTY(std::optional<ArtworkModel>, artwork, setArtwork)
  MERCATOR_PROPERTY(std::optional<ArtworkModel>, wordmarkArtwork, setWordmarkArtwork)
  MERCATOR_PROPERTY(bool, artworkShowsPlus, setArtworkShowsPlus)
  MERCATOR_PROPERTY(bool, prefersStackedLabels, setPrefersStackedLabels)
  MERCATOR_PROPERTY(bool, showsEntitlementsArrow, setShowsEntitlementsArrow)
  MERCATOR_PROPERTY(bool, showsCaption, setShowsCaption)
  MERCATOR_PROPERTY(Ref<Action>, action, setAction)
  MERCATOR_PROPERTY(Ref<Action>, subtitleAction, setSubtitleAction)
  MERCATOR_PROPERTY(Ref<Action>, channelLinkAction, setChannelLinkAction)
  MERCATOR_PROPERTY(Ref<Action>, entitlementsAction, setEntitlementsAction)
  void read(ModelReader& in) override;
};

}
