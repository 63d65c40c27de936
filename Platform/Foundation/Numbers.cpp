/*
 * Writes numbers the way the current locale does, through ICU, and tells which plural form a
 * number takes. The functions obtain their formatter or rules from keptForLocale under a key, then
 * format and convert to UTF-8. Whatever shapes a formatter besides the locale has to be part of
 * that key, or a formatter kept for other settings would be used.
 */
#include "Platform/Foundation/Numbers.h"

#include <unicode/errorcode.h>
#include <unicode/numberformatter.h>
#include <unicode/plurrule.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "Platform/Foundation/Locale.h"

namespace CorvinaKit {

using icu::number::LocalizedNumberFormatter, icu::number::NumberFormatter, icu::number::Precision;

namespace {
const LocalizedNumberFormatter& decimalFormatter(int minimum, int maximum) {
  // Both limits form the key, since each pair of them needs a formatter of its own.
  return keptForLocale(std::pair(minimum, maximum), [&](const char* locale) {
    return NumberFormatter::withLocale(locale)
        .precision(Precision::minMaxFraction(minimum, maximum))
        .sign(UNUM_SIGN_NEGATIVE);  // no -0
  });
}

std::string numberInUtf8(const icu::number::FormattedNumber& number) {
  icu::ErrorCode status;
  std::string text;
  return number.toString(status).toUTF8String(text);
}

// By the formatter that `change` makes of the locale's plain one, for each key.
template <class Change> std::string integerText(std::int64_t value, const Change& change, int key = 0) {
  icu::ErrorCode status;
  // compactText and percentText share key 0, but each passes its own type of Change. That makes
  // two instances of this template, whose lambdas differ in type as well.
  const auto& formatter =
      keptForLocale(key, [&](const char* locale) { return change(NumberFormatter::withLocale(locale)); });
  return numberInUtf8(formatter.formatInt(value, status));
}

const icu::PluralRules& pluralRules() {
  return *keptForLocale(0, [](const char* locale) {
    icu::ErrorCode status;
    return std::unique_ptr<icu::PluralRules>(icu::PluralRules::forLocale(locale, status));
  });
}
}

std::optional<std::string> decimalText(double value, DecimalStyle style) {
  if (!std::isfinite(value)) return std::nullopt;
  // Limits are forced into 0 to 15, and a maximum below the minimum is raised to it: 4 and 2
  // become 4 and 4.
  const int minimum = std::clamp(style.minimumFractionDigits, 0, 15);
  icu::ErrorCode status;
  return numberInUtf8(
      decimalFormatter(minimum, std::clamp(style.maximumFractionDigits, minimum, 15)).formatDouble(value, status));
}

std::string compactText(std::int64_t value) {
  return integerText(value, [](const auto& plain) { return plain.notation(icu::number::Notation::compactShort()); });
}

std::string percentText(double fraction) {
  // Rounds to whole percent with halves away from zero, so 0.125 gives 13. Infinity and NaN become
  // 0, because llround has no defined result for them.
  return integerText(std::isfinite(fraction) ? std::llround(fraction * 100) : 0,
                     [](const auto& plain) { return plain.unit(icu::NoUnit::percent()); });
}

std::string digitsText(std::int64_t value, int atLeast) {
  // Pads but does not cut: with atLeast 2, 7 becomes 07 and 123 stays 123 in a locale with Latin
  // digits. Grouping is off, so long numbers get no separators.
  const auto width = icu::number::IntegerWidth::zeroFillTo(atLeast);
  return integerText(
      value, [&](const auto& plain) { return plain.grouping(UNUM_GROUPING_OFF).integerWidth(width); }, atLeast);
}

std::string withSeparators(const std::string& number) {
  const auto point = number.find('.');
  // Counts the digits after the point so that trailing zeros survive. "1234.50" has 7 characters
  // with the point at 4, hence 2 digits, and English gives 1,234.50.
  const int digits = point == number.npos ? 0 : int(number.size() - point - 1);
  icu::ErrorCode status;
  const auto text = decimalFormatter(digits, digits).formatDecimal(number, status);
  // Text that ICU cannot read as a number is returned unchanged.
  return status.isSuccess() ? numberInUtf8(text) : number;
}

const std::vector<std::string>& pluralForms() {
  // Lists the keywords of the current locale's rules. English has "one" and "other" for cardinal
  // numbers.
  return keptForLocale(0, [](const char*) {
    icu::ErrorCode status;
    const std::unique_ptr<icu::StringEnumeration> names(pluralRules().getKeywords(status));
    std::vector<std::string> forms;
    while (const auto* name = names->next(nullptr, status)) forms.emplace_back(name);
    return forms;
  });
}

std::string pluralForm(double number) {
  std::string form;
  // In English, 1 selects "one" and 2 selects "other".
  return pluralRules().select(number).toUTF8String(form);
}

}
