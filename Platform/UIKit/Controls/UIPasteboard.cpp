#include "Platform/UIKit/Controls/UIPasteboard.h"

#include <utility>

UIPasteboard& UIPasteboard::general() {
  static auto& shared = *new UIPasteboard;
  return shared;
}

std::optional<std::string> UIPasteboard::string() const { return string_; }
void UIPasteboard::setString(std::optional<std::string> text) { string_ = std::move(text); }
