#include "Platform/Foundation/Locale.h"

#include <algorithm>
#include <iterator>
#include <string_view>
#include <utility>

namespace CorvinaKit {

namespace {
struct Separators {
  std::string_view language, decimal, grouping;
};

const Separators& separators(std::string_view language) {
  static constexpr std::string_view space = "\u00A0", narrowSpace = "\u202F";
  static constexpr Separators table[] = {
      {"en", ".", ","},   {"bg", ",", space}, {"ca", ",", "."},   {"cs", ",", space}, {"da", ",", "."},
      {"de", ",", "."},   {"el", ",", "."},   {"es", ",", "."},   {"fi", ",", space}, {"fr", ",", narrowSpace},
      {"hr", ",", "."},   {"hu", ",", space}, {"id", ",", "."},   {"it", ",", "."},   {"nb", ",", space},
      {"nl", ",", "."},   {"no", ",", space}, {"pl", ",", space}, {"pt", ",", "."},   {"ro", ",", "."},
      {"ru", ",", space}, {"sk", ",", space}, {"sv", ",", space}, {"tr", ",", "."},   {"uk", ",", space},
      {"vi", ",", "."},
  };
  auto found = std::find_if(std::begin(table), std::end(table),
                            [&](const Separators& entry) { return entry.language == language; });
  return found == std::end(table) ? table[0] : *found;
}

Locale& currentLocale() {
  static auto& locale = *new Locale;
  return locale;
}
}

std::string Locale::language() const { return identifier.substr(0, identifier.find_first_of("_-")); }
std::string Locale::decimalSeparator() const { return std::string(separators(language()).decimal); }
std::string Locale::groupingSeparator() const { return std::string(separators(language()).grouping); }

const Locale& Locale::current() { return currentLocale(); }
void Locale::setCurrent(Locale locale) { currentLocale() = std::move(locale); }

std::string withSeparators(std::string number) {
  auto start = number.find_first_of("0123456789");
  if (start == number.npos) return number;
  auto end = std::min(number.find_first_not_of("0123456789", start), number.size());
  if (end < number.size() && number[end] == '.') number.replace(end, 1, Locale::current().decimalSeparator());
  while (end > start + 3) {
    end -= 3;
    number.insert(end, Locale::current().groupingSeparator());
  }
  return number;
}

}
