#pragma once

#include <vector>

#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

// Logs what is wrong with the store's data, and shows it to developers.
class MercatorDiagnostics : public Object, public StoreDataDiagnostics {
 public:
  void report(const std::vector<ValidationIncident>& incidents) override;
  void report(Ref<Error> error, LogType type) override;
};

}
