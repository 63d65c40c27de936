/*
 * Reads language and writing direction from a locale's identifier through ICU, and keeps one
 * process-wide choice that gives way to the main bundle's locale while its identifier is empty.
 */
#include "Platform/Foundation/Locale.h"

#include <unicode/locid.h>

#include "Platform/Foundation/Bundle.h"

namespace CorvinaKit {

namespace {
Locale& chosenLocale() {
  static auto& locale = *new Locale;
  return locale;
}
}

std::string Locale::language() const { return icu::Locale(identifier.c_str()).getLanguage(); }
bool Locale::isRightToLeft() const { return icu::Locale(identifier.c_str()).isRightToLeft(); }

const Locale& Locale::current() {
  return chosenLocale().identifier.empty() ? Bundle::main()->locale() : chosenLocale();
}

void Locale::setCurrent(Locale locale) { chosenLocale() = std::move(locale); }

}
