#pragma once

#include <string>

#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace MercatorKit {
class FileStoreDataProvider;
}

namespace Host {

using namespace MercatorKit;

class CatalogueImages : public MemoryImageStore {  // the covers of shows, read when they are first asked for
 public:
  void init(Ref<FileStoreDataProvider> catalogue);
  void asyncImage(std::string forKey, CGSize size, Completion completion) override;

 private:
  Ref<FileStoreDataProvider> catalogue_;
};

}
