#include "Platform/Foundation/TableFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>
#include <system_error>

#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

namespace {

class OpenFile {
 public:
  explicit OpenFile(int descriptor) : descriptor_(descriptor) {}
  OpenFile(const OpenFile&) = delete;
  ~OpenFile() {
    if (descriptor_ >= 0) close(descriptor_);
  }
  int descriptor() const { return descriptor_; }

 private:
  int descriptor_;
};

// A link to a file stays one.
std::filesystem::path linkedFile(std::filesystem::path path) {
  constexpr int mostLinks = 40;
  std::error_code failure;
  for (int i = 0; i < mostLinks && std::filesystem::is_symlink(path, failure); ++i)
    path = path.parent_path() / std::filesystem::read_symlink(path, failure);
  return path;
}

bool writeAll(int descriptor, std::string_view contents) {
  while (!contents.empty()) {
    const auto written = write(descriptor, contents.data(), contents.size());
    if (written <= 0) return false;
    contents.remove_prefix(written);
  }
  return fsync(descriptor) == 0;
}

Result<bool> replaceFile(const std::filesystem::path& path, std::string_view contents) {
  const auto newFile = path.string() + ".new";  // one that a crash has left is used again
  const OpenFile file(open(newFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_CLOEXEC, S_IRUSR | S_IWUSR));
  if (file.descriptor() < 0) return make<Error>("No new file can be made beside " + path.string());
  if (writeAll(file.descriptor(), contents) && std::rename(newFile.c_str(), path.c_str()) == 0) return true;
  unlink(newFile.c_str());
  return make<Error>("Can't write " + path.string());
}

}

Result<bool> changeTable(const std::string& file, const std::map<std::string, JSON>& changes) {
  const auto path = linkedFile(file);
  const auto folder = path.has_parent_path() ? path.parent_path() : std::filesystem::path(".");
  const OpenFile lock(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  flock(lock.descriptor(), LOCK_EX);  // until it is closed

  auto table = JSON::object();
  std::error_code failure;
  if (std::filesystem::exists(path, failure)) {
    const auto contents = contentsOf(URL::file(path));
    if (!contents) return contents.error();
    auto present = parseJSON(contents.value());
    if (present && present.value().isObject()) {
      table = std::move(present).value();
    } else {
      std::filesystem::rename(path, path.string() + ".damaged", failure);
      if (failure) return make<Error>("Can't set aside the damaged " + path.string());
    }
  }
  for (const auto& [key, value] : changes) {
    if (value.isNull()) {
      table.erase(key);
    } else {
      table[key] = value;
    }
  }
  return replaceFile(path, table.dump(2) + "\n");
}

}
