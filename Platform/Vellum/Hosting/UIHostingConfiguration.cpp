#include "Platform/Vellum/Hosting/UIHostingConfiguration.h"

#include "Platform/Vellum/Hosting/HostingView.h"

namespace Vellum {

Ref<UIView> UIHostingConfiguration::makeContentView() const { return make<HostingView>(content); }

}
