#pragma once

#include <vector>

#include "AppFamily/MercatorKit/Store/StoreServices.h"
#include "AppFamily/Names.h"

namespace CorvinaStoreUI {

class MercatorDiagnostics : public Object, public StoreDataDiagnostics {  // logs what is wrong with the store's data
 public:
  void report(const std::vector<ValidationIncident>& incidents) override;
  void report(Ref<Error> error, LogType type) override;
};

}
