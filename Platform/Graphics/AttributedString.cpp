/*
 * Holds a UTF-8 text with attributes for ranges counted in UTF-16 units. Runs cover the text from
 * 0 to its end without gaps, in order, and equal neighbours are joined after each change; length()
 * and the search for a run rely on this. Places note at intervals which byte belongs to which
 * unit, so that substring() need not count from the start. Changes go through content_.edit(),
 * which leaves copies of the text as they were. Ranges from callers are clamped first.
 */
#include "Platform/Graphics/AttributedString.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIImage.h"

std::size_t std::hash<CorvinaKit::NSParagraphStyle>::operator()(const CorvinaKit::NSParagraphStyle& style) const {
  return CorvinaKit::hashOf(style.alignment, style.lineBreakMode, style.baseWritingDirection, style.lineSpacing,
                            style.firstLineHeadIndent, style.headIndent);
}

std::size_t std::hash<CorvinaKit::NSTextAttachment>::operator()(const CorvinaKit::NSTextAttachment& attachment) const {
  // Pictures of one size share a hash, so comparing has to tell them apart.
  return attachment.image ? CorvinaKit::hashOf(attachment.image->size())
                          : 0;  // an address may soon be another picture's
}

namespace CorvinaKit {

AttributedString::AttributedString(std::string text, TextAttributes attributes) {
  constexpr NSInteger distance = 256;
  if (text.empty()) return;
  if (!isUTF8(text)) text = utf8(codePoints(text));  // two broken ends would join when appended
  std::vector<Place> places;
  Place end;
  // The step runs after the body, when places.back() is where this piece began and `end` where it
  // stopped. 600 ASCII letters get places at 0, 256 and 512.
  for (std::string_view rest = text; !rest.empty(); rest.remove_prefix(end.byte - places.back().byte)) {
    places.push_back(end);
    const auto next = rest.substr(0, byteRange(rest, {0, distance}).length);
    // Counts what was really cut off, so a place stays right even if the piece isn't exactly 256
    // units long.
    end = {end.unit + utf16Length(next), end.byte + next.size()};
  }
  content_ = Content{std::move(text), {{{0, end.unit}, std::move(attributes)}}, std::move(places)};
}

AttributedString::AttributedString(const NSTextAttachment& attachment)
    : AttributedString("\uFFFC", {{NSAttributedStringKey::attachment, attachment}}) {}

const std::string& AttributedString::string() const { return content_->text; }
NSInteger AttributedString::length() const { return runs().empty() ? 0 : runs().back().range.end(); }
NSRange AttributedString::fullRange() const { return {0, length()}; }

NSRange AttributedString::clamped(NSRange range) const {
  // {-4, -1} becomes {0, 0}, and {0, NSNotFound} the whole text. A negative start isn't taken off
  // the length: of ten units, {-4, 6} gives {0, 6}.
  auto start = std::clamp<NSInteger>(range.location, 0, length());
  return {start, std::clamp<NSInteger>(range.length, 0, length() - start)};
}

std::vector<AttributedString::Run>::const_iterator AttributedString::run(NSInteger at) const {
  // A binary search for the first run that ends behind `at`. At or beyond the length, that is
  // runs().end().
  return std::ranges::partition_point(runs(), [&](const Run& run) { return run.range.end() <= at; });
}

const TextAttributes& AttributedString::attributes(NSInteger at) const {
  static const auto& none = *new TextAttributes;
  const auto found = run(at);
  // Before the start, run() would find the first run, hence the check for negative places.
  return at < 0 || found == runs().end() ? none : *found->attributes;
}

std::vector<AttributedString::Run> AttributedString::runs(NSRange in) const {
  in = clamped(in);
  // A list of its own, so callers may change the text while they loop over it.
  std::vector<Run> result;
  for (auto next = run(in.location); next != runs().end() && next->range.location < in.end(); ++next)
    result.push_back({next->range.intersection(in), next->attributes});
  return result;
}

std::vector<AttributedString::ValueRun> AttributedString::runs(const NSAttributedStringKey& key, NSRange in) const {
  std::vector<ValueRun> result;
  for (const auto& run : runs(in)) {
    auto found = run.attributes->find(key);
    std::optional<AttributeValue> value;
    if (found != run.attributes->end()) value = found->second;
    // A missing value counts like any other: the results cover the range without gaps, and runs
    // that differ only in other attributes become one.
    if (!result.empty() && result.back().value == value) {
      result.back().range.length += run.range.length;
    } else {
      result.push_back({run.range, std::move(value)});
    }
  }
  return result;
}

AttributedString AttributedString::substring(NSRange range) const {
  range = clamped(range);
  if (range.length == 0) return {};
  if (range == fullRange()) return *this;
  // The last place at or before the start. There is one, as the first lies at 0. With places at 0,
  // 256 and 512, location 600 begins at 512 and has 88 units left to count.
  const auto before = *std::prev(std::ranges::upper_bound(content_->places, range.location, {}, &Place::unit));
  AttributedString result(CorvinaKit::substring(std::string_view(string()).substr(before.byte),
                                                {range.location - before.unit, range.length}));
  auto parts = runs(range);
  for (auto& part : parts) part.range.location -= range.location;
  parts.back().range.length = result.length() - parts.back().range.location;  // half of a character is the whole one
  // The new text was built with one run without attributes, which the parts now replace. Its
  // places are its own already.
  result.content_.edit().runs = std::move(parts);
  return result;
}

// Looks only at the runs from `first` to `last` and their neighbours: a text may have thousands, and as many changes.
static void joinEqualRuns(std::vector<AttributedString::Run>& runs, std::size_t first, std::size_t last) {
  if (runs.empty()) return;
  // Includes the run at `last`, the neighbour behind the changed ones, if there is one.
  const auto end = runs.begin() + std::min(last + 1, runs.size());
  auto joined = runs.begin() + (first > 0 ? first - 1 : 0);
  for (auto next = joined + 1; next < end; ++next) {
    if (joined->attributes == next->attributes) {
      // `joined` is the last run kept. For A A B, the first A grows over the second, B moves up to
      // the second slot, and the third is erased below.
      joined->range.length += next->range.length;
    } else if (++joined != next) {
      *joined = std::move(*next);
    }
  }
  if (joined + 1 < end) runs.erase(joined + 1, end);
}

void AttributedString::append(const AttributedString& other) {
  if (runs().empty()) return void(*this = other);
  const auto added = other.content_;  // which may be this text's own
  auto& [text, runs, places] = content_.edit();
  // Taken before the text and runs grow, as both numbers shift what is added.
  const Place end{length(), text.size()};
  const auto present = runs.size();
  text += added->text;
  for (const auto& run : added->runs)
    runs.push_back({{end.unit + run.range.location, run.range.length}, run.attributes});
  for (const auto& place : added->places) places.push_back({end.unit + place.unit, end.byte + place.byte});
  // Only the seam can have equal neighbours: the last run from before and the first one added.
  joinEqualRuns(runs, present, present);
}

template <class Change> void AttributedString::change(NSRange range, Change change) {
  range = clamped(range);
  if (range.length == 0) return;
  auto& runs = content_.edit().runs;
  const auto startRun = [&](NSInteger at) {  // a run that begins there, or the end
    // An index, because inserting makes iterators invalid.
    const auto index = std::size_t(run(at) - runs.begin());
    if (index == runs.size() || runs[index].range.location == at) return index;
    auto rest = runs[index];
    rest.range = {at, rest.range.end() - at};
    runs[index].range.length -= rest.range.length;
    runs.insert(runs.begin() + index + 1, std::move(rest));
    return index + 1;
  };
  // For {3, 4} in a run of ten units, the first cut leaves {0, 3} and {3, 7}, the second {3, 4}
  // and {7, 3}; `first` is 1 and `last` 2. The start is cut first, since a later cut behind it
  // doesn't move its index.
  const auto first = startRun(range.location), last = startRun(range.end());
  for (auto i = first; i < last; ++i) change(runs[i].attributes.edit());
  joinEqualRuns(runs, first, last);
}

void AttributedString::addAttribute(const NSAttributedStringKey& key, AttributeValue value, NSRange range) {
  change(range, [&](TextAttributes& attributes) { attributes.insert_or_assign(key, value); });
}

void AttributedString::addAttributes(const TextAttributes& attributes, NSRange range) {
  change(range, [&](TextAttributes& present) {
    for (const auto& [key, value] : attributes) present.insert_or_assign(key, value);
  });
}

void AttributedString::removeAttribute(const NSAttributedStringKey& key, NSRange range) {
  change(range, [&](TextAttributes& attributes) { attributes.erase(key); });
}

AttributedString operator+(AttributedString left, const AttributedString& right) {
  left.append(right);
  return left;
}

void NSAttributedString::init(AttributedString value) { value_ = std::move(value); }

void NSAttributedString::init(std::string text, TextAttributes attributes) {
  value_ = AttributedString(std::move(text), std::move(attributes));
}

const AttributedString& NSAttributedString::value() const { return value_; }
const std::string& NSAttributedString::string() const { return value_.string(); }
NSInteger NSAttributedString::length() const { return value_.length(); }

}
