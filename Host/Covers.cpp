/*
 * Loads a cover from its folder into the memory store on demand, then lets that store answer.
 */
#include "Host/Covers.h"

#include <fstream>
#include <iterator>
#include <span>
#include <utility>
#include <vector>

#include "Platform/Graphics/UIImage.h"

namespace Host {

void Covers::asyncImage(std::string forKey, CGSize size, Completion completion) {
  const auto file = folder_ / (forKey + ".png");
  // A key like "a/b" gives another parent folder and isn't read. The comparison needs folder_
  // without a trailing slash.
  if (!imageInMemory(forKey, size) && file.parent_path() == folder_) {
    std::ifstream stream(file, std::ios::binary);
    const std::vector<char> bytes(std::istreambuf_iterator<char>(stream), {});
    if (const auto image = UIImage::withData(std::as_bytes(std::span(bytes)))) setImage(image, forKey);
  }
  MemoryImageStore::asyncImage(std::move(forKey), size, std::move(completion));
}

}
