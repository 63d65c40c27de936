/*
 * Makes readable text of C++ types, enum cases and numbers. Type names go through demangled, which
 * drops the library's own namespace, and then either keep their scopes, joined by dots, or lose
 * them. caseNames cuts names out of a list as the compiler spells it, and describe writes the
 * shortest digits that read back as the same number.
 */
#include "Platform/Foundation/Describe.h"

#include <cxxabi.h>

#include <cctype>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <memory>

namespace CorvinaKit {

namespace {
void removeAll(std::string& text, std::string_view what) {
  for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos;) text.erase(at, what.size());
}

std::string demangled(const std::type_info& type) {
  // The demangler allocates with malloc, hence free; on failure it gives null and the raw name is
  // used.
  std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                   std::free);
  std::string text = name ? name.get() : type.name();
  removeAll(text, "(anonymous namespace)::");
  removeAll(text, "CorvinaKit::");
  for (std::size_t at = 0; (at = text.find("> >", at)) != std::string::npos;) text.erase(at + 1, 1);
  return text;
}

template <class Number> std::string shortest(Number value) {
  if (std::isnan(value)) return "nan";
  auto size = std::abs(value);
  // 3 becomes 3.0, but 1e16 becomes 1e+16. The bounds are cast because a float 0.0001 is slightly
  // less than the double and would otherwise miss the plain form.
  bool isPlain = size == 0 || (size >= Number(0.0001) && size < Number(1e16));
  char digits[64];
  auto end = std::to_chars(std::begin(digits), std::end(digits), value,
                           isPlain ? std::chars_format::fixed : std::chars_format::scientific);
  std::string text(digits, end.ptr);
  return isPlain && text.find('.') == std::string::npos ? text + ".0" : text;
}
}

std::string qualifiedTypeName(const std::type_info& type) {
  auto name = demangled(type);
  for (std::size_t at = 0; (at = name.find("::", at)) != std::string::npos;) name.replace(at, 2, ".");
  return name;
}

std::string typeName(const std::type_info& type) {
  auto full = demangled(type);
  std::string name;
  std::vector<std::size_t> starts{0};  // where the present name began, for each open bracket
  for (std::size_t at = 0; at < full.size(); ++at) {
    char character = full[at];
    if (character == ':' && full.compare(at, 2, "::") == 0) {
      // Cuts back to where the present name began, which is after the last open bracket or space.
      // Behind a closed bracket that is the outer start, so the bracketed part goes, too.
      name.resize(starts.back());
      ++at;
      continue;
    }
    name += character;
    if (character == '<' || character == '(') starts.push_back(name.size());
    if ((character == '>' || character == ')') && starts.size() > 1) starts.pop_back();
    if (character == ' ') starts.back() = name.size();
  }
  return name;
}

// "… Values = {Shelf::Kind::grid, (Shelf::Kind)1, …}]", where clang writes <…>
std::vector<std::string> caseNames(std::string_view spelledCases) {
  std::vector<std::string> names;
  auto begin = spelledCases.find("Values = ") + 10;
  int depth = 0;
  for (auto at = begin; at < spelledCases.size(); ++at) {
    char character = spelledCases[at];
    if (character == '<' || character == '(') ++depth;
    if (character == '>' || character == ')') --depth;
    // Under clang the opening bracket was skipped with the prefix, so its closing one takes depth
    // to -1.
    const bool isEnd = character == '}' || depth < 0;
    if (depth > 0 || (character != ',' && !isEnd)) continue;
    auto name = spelledCases.substr(begin, at - begin);
    // A value without a name is spelled as a cast with a digit behind it. It gets an empty entry,
    // so that places in the result still match the values.
    if (auto type = name.rfind(')'); type != name.npos && std::isdigit(name[type + 1])) name = {};
    if (auto scope = name.rfind("::"); scope != name.npos) name.remove_prefix(scope + 2);
    if (name.ends_with('_')) name.remove_suffix(1);
    names.emplace_back(name);
    begin = at + 2;
    if (isEnd) break;
  }
  return names;
}

std::string describe(double value) { return shortest(value); }
std::string describe(float value) { return shortest(value); }

}
