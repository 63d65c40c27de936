// Something to hear, for tests.
#pragma once

#include <string>

#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

class ToneFile {  // a sound of one pitch in all its channels, in a file that goes with this object
 public:
  explicit ToneFile(double seconds, double frequency = 440, int channels = 2);
  ToneFile(const ToneFile&) = delete;
  ~ToneFile();
  URL url() const { return URL::file(path_); }
  const std::string& path() const { return path_; }

 private:
  std::string path_;
};

}
