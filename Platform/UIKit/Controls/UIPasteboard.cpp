/*
 * Keeps a single shared text in memory until connect supplies a reader and a writer; reads and
 * writes then go to these and leave the stored text untouched.
 */
#include "Platform/UIKit/Controls/UIPasteboard.h"

#include <utility>

namespace CorvinaKit {

UIPasteboard& UIPasteboard::general() {
  static auto& shared = *new UIPasteboard;
  return shared;
}

std::optional<std::string> UIPasteboard::string() const { return reader_ ? reader_() : string_; }

void UIPasteboard::setString(std::optional<std::string> text) {
  if (writer_) return writer_(text);
  string_ = std::move(text);
}

void UIPasteboard::connect(Reader reader, Writer writer) {
  reader_ = std::move(reader);
  writer_ = std::move(writer);
}

}
