/*
 * Builds a share sheet whose items decide what to hand over only when the receiver is known. Each
 * shared text or link is wrapped in a provider, in the given order, and the provider looks at the
 * activity type when its item is asked for. Copying is the special case: texts turn empty, links
 * stay full, and a note appears afterwards.
 */
#include "CorvinaStoreUI/Controls/Presentation/ActivityViewController.h"

#include <utility>
#include <vector>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

class LinkProvider : public UIActivityItemProvider {
 public:
  void init(ShareItem::Link link) {
    link_ = std::move(link);
    // The empty URL is just the placeholder; item() delivers the real one.
    UIActivityItemProvider::init(URL());
  }
  Any item() override {
    const auto type = activityType();
    // With no activity yet, or one of these three, the full link goes out. A message gets the
    // short one, or the full one if the link has no short form.
    const bool wantsShort = type && type != UIActivityType::nearbyTransfer && type != UIActivityType::mail &&
                            type != UIActivityType::copyToPasteboard;
    return wantsShort ? link_.shortUrl.value_or(link_.url) : link_.url;
  }

 private:
  ShareItem::Link link_;
};

class TextProvider : public UIActivityItemProvider {
 public:
  void init(std::string text) {
    text_ = std::move(text);
    UIActivityItemProvider::init("");
  }
  Any item() override {  // who copies wants the link alone
    // The empty string keeps the item's place in the list.
    return activityType() == UIActivityType::copyToPasteboard ? std::string() : text_;
  }

 private:
  std::string text_;
};

}

void ActivityViewController::init(const ShareSheetData& data) {
  std::vector<Any> items;
  for (const auto& item : data.items) {
    items.push_back(match<Any>(
        item.value, [](const std::string& text) { return make<TextProvider>(text); },
        [](const ShareItem::Link& link) { return make<LinkProvider>(link); }));
  }
  UIActivityViewController::init(std::move(items));
  setExcludedActivityTypes({UIActivityType::addToReadingList, UIActivityType::assignToContact,
                            UIActivityType::postToPhotoSite, UIActivityType::print, UIActivityType::saveToCameraRoll});
}

std::vector<Any> ActivityViewController::perform(UIActivityType type) {
  // The base class does the copying first, so the note comes up only after it.
  auto given = UIActivityViewController::perform(type);
  if (type == UIActivityType::copyToPasteboard)  // nothing else shows it
    make<HUDViewController>(HUDType{.title = "SHARE_SHEET_LINK_COPIED", .drawsCheckMark = true})->present();
  return given;
}

std::optional<std::string> ActivityViewController::titleForActivity(UIActivityType type) {
  return type == UIActivityType::copyToPasteboard ? std::optional(localizedString("SHARE_SHEET_COPY_LINK"))
                                                  : std::nullopt;
}

}
