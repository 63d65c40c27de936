// Pictures of what is painted again and again, each found by all that decides how it looks. Those that nobody has used
// for longest make room for new ones.
#pragma once

#include <QImage>
#include <QPoint>
#include <list>
#include <unordered_map>
#include <utility>

namespace CorvinaKit {

struct KeptPicture {
  QImage picture{};
  QPoint start{};  // of the picture, seen from the place of what it shows
};

template <class Key, class Hash> class KeptPictures {
 public:
  explicit KeptPictures(qint64 mostPixels) : mostPixels_(mostPixels) {}

  template <class Paint> const KeptPicture& find(Key key, const Paint& paint) {  // which makes one that isn't there
    const auto [place, isNew] = places_.try_emplace(std::move(key));
    if (!isNew) {
      entries_.splice(entries_.begin(), entries_, place->second);
      return entries_.front().kept;
    }
    entries_.push_front({&place->first, paint()});
    place->second = entries_.begin();
    pixels_ += sizeOf(entries_.front());
    while (pixels_ > mostPixels_ && entries_.size() > 1) {
      pixels_ -= sizeOf(entries_.back());
      places_.erase(places_.find(*entries_.back().key));
      entries_.pop_back();
    }
    return entries_.front().kept;
  }

 private:
  struct Entry {
    const Key* key;
    KeptPicture kept;
  };
  static qint64 sizeOf(const Entry& entry) { return qint64(entry.kept.picture.width()) * entry.kept.picture.height(); }

  qint64 mostPixels_, pixels_ = 0;
  std::list<Entry> entries_{};  // the last one that was used comes first
  std::unordered_map<Key, typename std::list<Entry>::iterator, Hash> places_{};
};

}
