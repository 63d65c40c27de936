/*
 * Declares an object that carries the helpers of a store provider, set together by init, and later
 * the provider itself.
 */
#pragma once

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class MetricsRecorder;
class NetworkObserver;
class StoreDataDiagnostics;
class StoreDataProvider;

class ClientConfiguration : public Object {  // what a StoreDataProvider is made from
 public:
  void init(Ref<StoreDataDiagnostics> diagnostics, Ref<MetricsRecorder> metricsRecorder,
            Ref<NetworkObserver> networkObserver);
  // Null until init has run on some configuration.
  static Ref<ClientConfiguration> current();  // the last one made
  const Ref<StoreDataDiagnostics>& diagnostics() const { return diagnostics_; }
  const Ref<MetricsRecorder>& metricsRecorder() const { return metricsRecorder_; }
  const Ref<NetworkObserver>& networkObserver() const { return networkObserver_; }
  // Isn't among init's parameters, because a provider can be made from a configuration, which then
  // has to exist before it.
  MERCATOR_PROPERTY(Ref<StoreDataProvider>, storeDataProvider, setStoreDataProvider)

 private:
  Ref<StoreDataDiagnostics> diagnostics_;
  Ref<MetricsRecorder> metricsRecorder_;
  Ref<NetworkObserver> networkObserver_;
};

}
