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
  return attachment.image ? CorvinaKit::hashOf(attachment.image->size())
                          : 0;  // an address may soon be another picture's
}

namespace CorvinaKit {

AttributedString::AttributedString(std::string text, TextAttributes attributes)
    : text_(isUTF8(text) ? std::move(text) : utf8(codePoints(text))) {  // two broken ends would join when appended
  if (auto length = utf16Length(text_)) runs_.push_back({{0, length}, std::move(attributes)});
}

AttributedString::AttributedString(const NSTextAttachment& attachment)
    : AttributedString("\uFFFC", {{NSAttributedStringKey::attachment, attachment}}) {}

const std::string& AttributedString::string() const { return text_; }
NSInteger AttributedString::length() const { return runs_.empty() ? 0 : runs_.back().range.end(); }
NSRange AttributedString::fullRange() const { return {0, length()}; }

NSRange AttributedString::clamped(NSRange range) const {
  auto start = std::clamp<NSInteger>(range.location, 0, length());
  return {start, std::clamp<NSInteger>(range.length, 0, length() - start)};
}

std::vector<AttributedString::Run>::const_iterator AttributedString::run(NSInteger at) const {
  return std::partition_point(runs_.begin(), runs_.end(), [&](const Run& run) { return run.range.end() <= at; });
}

TextAttributes AttributedString::attributes(NSInteger at) const {
  auto found = run(at);
  return at < 0 || found == runs_.end() ? TextAttributes{} : found->attributes;
}

std::vector<AttributedString::Run> AttributedString::runs(NSRange in) const {
  in = clamped(in);
  std::vector<Run> result;
  for (auto next = run(in.location); next != runs_.end() && next->range.location < in.end(); ++next) {
    auto start = std::max(next->range.location, in.location), end = std::min(next->range.end(), in.end());
    result.push_back({{start, end - start}, next->attributes});
  }
  return result;
}

std::vector<AttributedString::ValueRun> AttributedString::runs(const NSAttributedStringKey& key, NSRange in) const {
  std::vector<ValueRun> result;
  for (const auto& run : runs(in)) {
    auto found = run.attributes.find(key);
    std::optional<AttributeValue> value;
    if (found != run.attributes.end()) value = found->second;
    if (!result.empty() && result.back().value == value) {
      result.back().range.length += run.range.length;
    } else {
      result.push_back({run.range, std::move(value)});
    }
  }
  return result;
}

AttributedString AttributedString::substring(NSRange range) const {
  AttributedString result;
  range = clamped(range);
  result.text_ = CorvinaKit::substring(text_, range);
  result.runs_ = runs(range);
  for (auto& run : result.runs_) run.range.location -= range.location;
  // Half of a character is taken as the whole one.
  if (!result.runs_.empty()) result.runs_.back().range.length += utf16Length(result.text_) - result.length();
  return result;
}

void AttributedString::append(const AttributedString& other) {
  const auto start = length();
  const auto present = runs_.size();
  text_ += other.text_;
  auto added = other.runs_;
  for (auto& run : added) run.range.location += start;
  runs_.insert(runs_.end(), std::make_move_iterator(added.begin()), std::make_move_iterator(added.end()));
  joinEqualRuns(present, present);
}

template <class Change> void AttributedString::change(NSRange range, Change change) {
  range = clamped(range);
  if (range.length == 0) return;
  const auto startRun = [&](NSInteger at) {  // a run that begins there, or the end
    const auto found = runs_.begin() + (run(at) - runs_.begin());
    const auto index = std::size_t(found - runs_.begin());
    if (found == runs_.end() || found->range.location == at) return index;
    auto rest = *found;
    rest.range = {at, found->range.end() - at};
    found->range.length = at - found->range.location;
    runs_.insert(found + 1, std::move(rest));
    return index + 1;
  };
  const auto first = startRun(range.location), last = startRun(range.end());
  for (auto i = first; i < last; ++i) change(runs_[i].attributes);
  joinEqualRuns(first, last);
}

// Looks only at the runs from `first` to `last` and their neighbours: a text may have thousands, and as many changes.
void AttributedString::joinEqualRuns(std::size_t first, std::size_t last) {
  if (runs_.empty()) return;
  const auto end = runs_.begin() + std::min(last + 1, runs_.size());
  auto joined = runs_.begin() + (first > 0 ? first - 1 : 0);
  for (auto next = joined + 1; next < end; ++next) {
    if (joined->attributes == next->attributes) {
      joined->range.length += next->range.length;
    } else if (++joined != next) {
      *joined = std::move(*next);
    }
  }
  if (joined + 1 < end) runs_.erase(joined + 1, end);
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
