#pragma once

#include <filesystem>
#include <string>

#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/Names.h"

namespace Host {

class Covers : public MemoryImageStore {  // of the library's shows, by their names; read when they are first asked for
 public:
  void init(std::filesystem::path folder) { folder_ = std::move(folder); }
  void asyncImage(std::string forKey, CGSize size, Completion completion) override;

 private:
  std::filesystem::path folder_;
};

}
