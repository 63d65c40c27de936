/*
 * Writes arguments into a printf-like format, where the type of the argument decides how it looks
 * and the conversion letter matters little. formattedWith first picks the plural form, then copies
 * plain text up to a percent sign and lets PlaceholderReader read what follows it. The argument
 * found for the placeholder goes through written, which applies the style, and then through
 * padded. A placeholder that can't be read or has no argument stays in the text as it stands.
 */
#include "Platform/Foundation/Format.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "Platform/Foundation/Numbers.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

namespace {
struct Placeholder {
  std::size_t length = 0;  // in the format, with the percent sign
  std::optional<std::size_t> position{};  // counted from 1
  bool isPublic = false, isZeroPadded = false;
  std::size_t width = 0;
  std::optional<int> precision{};
  char conversion = 0;
};

// Reads what follows a percent sign. None where it is no placeholder.
class PlaceholderReader {
 public:
  explicit PlaceholderReader(std::string_view text) : text_(text) {}

  std::optional<Placeholder> read() {
    Placeholder result;
    if (take('{')) {
      auto end = text_.find('}', at_);
      if (end == text_.npos) return std::nullopt;
      result.isPublic = text_.substr(at_, end - at_).starts_with("public");
      at_ = end + 1;
    }
    // The digits may be a position, as in "%2$@", or a flag and width, as in "%02d". Without a "$"
    // behind them the reader goes back, so that the 0 of "%02d" is read again as the zero flag and
    // the 2 as the width.
    auto beforePosition = at_;
    if (auto position = number(); position && take('$')) {
      result.position = position;
    } else {
      at_ = beforePosition;
    }
    result.isZeroPadded = take('0');
    result.width = number().value_or(0);
    // A point without digits means precision 0.
    if (take('.')) result.precision = int(number().value_or(0));
    // Length modifiers say nothing here, as the argument carries its own type.
    while (take('l')) {}
    constexpr std::string_view conversions = "@sdiuf%";
    if (at_ == text_.size() || conversions.find(text_[at_]) == conversions.npos) return std::nullopt;
    result.conversion = text_[at_];
    result.length = at_ + 1;
    return result;
  }

 private:
  bool take(char wanted) {
    bool isThere = at_ < text_.size() && text_[at_] == wanted;
    at_ += isThere;
    return isThere;
  }

  std::optional<std::size_t> number() {
    // The cap applies after each digit, so long digit runs can't overflow. It also bounds the
    // padding and the digits that fixed has to hold.
    constexpr std::size_t largest = 100;
    std::optional<std::size_t> value;
    for (; at_ < text_.size() && text_[at_] >= '0' && text_[at_] <= '9'; ++at_)
      value = std::min(value.value_or(0) * 10 + std::size_t(text_[at_] - '0'), largest);
    return value;
  }

  std::string_view text_;
  // Starts behind the percent sign, which the text still contains.
  std::size_t at_ = 1;
};

std::string fixed(double value, int precision) {
  // Large enough for the widest value: 1e308 has 309 digits, and with a sign, the point and 100
  // decimals that makes 411 characters.
  char digits[512];
  auto end = std::to_chars(std::begin(digits), std::end(digits), value, std::chars_format::fixed, precision);
  return std::string(digits, end.ptr);
}

std::string written(const FormatArgument& argument, const Placeholder& placeholder, FormatStyle style) {
  if (auto text = std::get_if<std::string>(&argument)) {
    // Texts are hidden in the redacted style unless marked public. Numbers are written in each
    // style.
    if (style == FormatStyle::localized) return isolated(*text);
    return style == FormatStyle::redacted && !placeholder.isPublic ? "<private>" : *text;
  }
  // The text case has returned above; its branch is here because match needs one for each type.
  auto number = match(
      argument, [](const std::string& text) { return text; },
      [&](auto value) {
        return placeholder.conversion == 'f' ? fixed(double(value), placeholder.precision.value_or(6))
                                             : describe(value);
      });
  return style == FormatStyle::localized ? withSeparators(number) : number;
}

// The width counts characters, not bytes. Zeros go behind a minus sign and never before a text: -7
// in "%03d" becomes "-07", while "é" in "%3@" gets two spaces.
std::string padded(std::string text, const Placeholder& placeholder, bool isNumber) {
  auto length = std::size_t(characterCount(text));
  if (length >= placeholder.width) return text;
  bool hasZeros = placeholder.isZeroPadded && isNumber;
  return text.insert(hasZeros && text.starts_with('-') ? 1 : 0, placeholder.width - length, hasZeros ? '0' : ' ');
}

// A format may hold several forms, in the order of pluralForms and split by pluralSeparator. The
// first integer argument picks one; texts and fractional numbers are passed over, and without an
// integer it is "other".
std::string_view fittingForm(std::string_view format, std::span<const FormatArgument> arguments) {
  if (format.find(pluralSeparator) == format.npos) return format;
  std::string fitting = "other";
  for (const auto& argument : arguments) {
    const auto number = std::get_if<std::int64_t>(&argument);
    const auto unsignedNumber = std::get_if<std::uint64_t>(&argument);
    if (!number && !unsignedNumber) continue;
    fitting = pluralForm(number ? double(*number) : double(*unsignedNumber));
    break;
  }
  for (const auto& form : pluralForms()) {
    const auto end = format.find(pluralSeparator);
    // With the forms "one" and "other" and a fitting "other", the first round cuts off the text up
    // to the separator and the second returns the rest. A format with too few forms gives its last
    // one.
    if (form == fitting || end == format.npos) return format.substr(0, end);
    format.remove_prefix(end + 1);
  }
  return format;
}
}

std::string formattedWith(std::string_view format, std::span<const FormatArgument> arguments, FormatStyle style) {
  format = fittingForm(format, arguments);
  std::string result;
  std::size_t next = 0;
  while (true) {
    auto percent = format.find('%');
    result += format.substr(0, percent);
    if (percent == format.npos) return result;
    format.remove_prefix(percent);
    auto placeholder = PlaceholderReader(format).read();
    // A percent sign that starts no placeholder is copied alone, so what follows is searched
    // again: "%{public %@" still fills its "%@".
    auto spelling = format.substr(0, placeholder ? placeholder->length : 1);
    format.remove_prefix(spelling.size());
    // Handled before the index is chosen, so that "%%" uses up no argument.
    if (placeholder && placeholder->conversion == '%') {
      result += '%';
      continue;
    }
    // Position 0 turns into an index past the end.
    auto index = !placeholder ? arguments.size() : placeholder->position ? *placeholder->position - 1 : next++;
    // An unreadable placeholder has the index arguments.size(), so it is dereferenced here only
    // when there is one. Explicit positions leave the running index as it was.
    if (index < arguments.size()) {
      const auto& argument = arguments[index];
      result += padded(written(argument, *placeholder, style), *placeholder, argument.index() != 0);
    } else {
      result += spelling;
    }
  }
}

}
