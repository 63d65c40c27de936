// What is reported of bad documents and of failures.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

using ValidationIncident = JSONContext::Incident;
class JSError : public Error {};

class StoreDataDiagnostics {
 public:
  virtual ~StoreDataDiagnostics() = default;
  virtual void report(const std::vector<ValidationIncident>& incidents) = 0;
  virtual void report(Ref<Error> error, LogType type) = 0;
};

// Both go to the current configuration's diagnostics, with the address of the document or picture; what it asks for is
// left out.
void reportIncidents(std::vector<ValidationIncident> incidents, const std::optional<URL>& in = {});
void reportFailure(const Ref<Error>& error, const URL& of);

}
