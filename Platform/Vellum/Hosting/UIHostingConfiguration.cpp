/*
 * Turns a configuration into a view by hosting its content in a HostingView.
 */
#include "Platform/Vellum/Hosting/UIHostingConfiguration.h"

#include "Platform/Vellum/Hosting/HostingView.h"

namespace CorvinaKit::Vellum {

Ref<UIView> UIHostingConfiguration::makeContentView() const { return make<HostingView>(content); }

}
