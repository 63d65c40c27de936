/*
 * Builds the content from the current proxy and fills the offered width, whose measured size then
 * updates the proxy.
 */
#include "CorvinaStoreUI/Primitives/SizeClassReader.h"

#include "CorvinaStoreUI/Primitives/ViewModifiers.h"

namespace CorvinaKit::CorvinaStoreUI {

Vellum::View SizeClassReader::body() const {
  return content(proxy()).frame({.maxWidth = Vellum::infinity}).modifier(withSizing([*this](CGSize size) {
    proxy.set(SizeClassProxy(size.width));
  }));
}

}
