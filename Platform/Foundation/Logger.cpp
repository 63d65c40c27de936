/*
 * Formats each logged message into a plain and a redacted text, then prints it to standard error
 * or hands it to captures. A LogCapture registers itself for as long as it lives, and while one is
 * active nothing is printed. One mutex guards both the list of captures and what is appended to
 * them, so threads take turns.
 */
#include "Platform/Foundation/Logger.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <mutex>

namespace CorvinaKit {

namespace {
// Any thread may log.
struct Captures {
  std::mutex mutex;
  std::vector<LogCapture*> active;
};

Captures& captures() {
  static auto& shared = *new Captures;
  return shared;
}

// Texts from outside could clear the terminal, or forge lines.
std::string withoutControls(std::string_view text) {
  std::string result;
  const auto isBetween = [](char character, int first, int last) {
    const int code = static_cast<unsigned char>(character);
    return code >= first && code <= last;
  };
  // UTF-8 writes the controls 0x80 to 0x9F as C2 and a second byte. The C2 is skipped and only the
  // second byte is spelled out, so C2 9B becomes \x9b, while the letter C3 A9 passes unchanged. A
  // newline becomes \x0a.
  for (std::size_t at = 0; at < text.size(); ++at) {
    const bool isLong = text[at] == '\xC2' && at + 1 < text.size() && isBetween(text[at + 1], 0x80, 0x9F);
    if (isLong) ++at;
    if (isLong || isBetween(text[at], 0, 0x1F) || text[at] == '\x7F') {
      constexpr std::string_view digits = "0123456789abcdef";
      const auto code = static_cast<unsigned char>(text[at]);
      result += {'\\', 'x', digits[code / 16], digits[code % 16]};
    } else {
      result += text[at];
    }
  }
  return result;
}

bool isVerbose() {
  // Looked up once, so changing the environment later has no effect.
  static const bool isWanted = std::getenv("LOG_DEBUG") != nullptr;
  return isWanted;
}

// People at a terminal read what went wrong. Files and pipes get all.
bool isWrittenTo(int stream, LogType type) {
  return type == LogType::error || type == LogType::fault || isVerbose() || !isatty(stream);
}
}

bool Logger::isEnabled(LogType type) const {
  if (isVerbose() || (type != LogType::info && type != LogType::debug)) return true;
  std::lock_guard lock(captures().mutex);
  return !captures().active.empty();
}

void Logger::write(LogType type, std::string_view format, std::span<const FormatArgument> arguments) const {
  // Formatted before the lock is taken, because the mutex is not recursive and formatting that
  // logged something itself would wait forever.
  LogLine line{subsystem_, category_, type, formattedWith(format, arguments, FormatStyle::plain),
               formattedWith(format, arguments, FormatStyle::redacted)};
  std::lock_guard lock(captures().mutex);
  if (captures().active.empty() && isWrittenTo(STDERR_FILENO, type)) {
#ifdef NDEBUG
    // Only the printed text depends on the build. Captures get the line with both texts.
    const auto message = withoutControls(line.publicMessage);
#else
    const auto message = withoutControls(line.message);
#endif
    auto source = subsystem_.empty() ? "" : "[" + subsystem_ + ":" + category_ + "] ";
    std::fprintf(stderr, "%s%s: %s\n", source.c_str(), caseName(type).c_str(), message.c_str());
  }
  for (auto capture : captures().active) capture->lines_.push_back(line);
}

void printLine(std::string_view text, LogType type) {
  std::lock_guard lock(captures().mutex);
  if (captures().active.empty() && isWrittenTo(STDOUT_FILENO, type)) std::printf("%s\n", withoutControls(text).c_str());
  // Captures keep the raw text. Controls are escaped for the console only.
  for (auto capture : captures().active) capture->printed_.emplace_back(text);
}

LogCapture::LogCapture() {
  std::lock_guard lock(captures().mutex);
  captures().active.push_back(this);
}

LogCapture::~LogCapture() {
  std::lock_guard lock(captures().mutex);
  std::erase(captures().active, this);
}

}
