/*
 * Writes a sine wave as a WAV file of 16-bit samples into the temporary directory when made, and
 * removes it when destroyed. The samples are worked out first, because the header that precedes
 * them states their size.
 */
#include "Platform/Media/Testing.h"

#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <vector>

#include "Platform/Foundation/UUID.h"

namespace CorvinaKit {

ToneFile::ToneFile(double seconds, double frequency, int channels) {
  constexpr std::uint32_t rate = 44100, bytes = 2, loudness = 20000;
  path_ = std::filesystem::temp_directory_path() / ("tone-" + UUID::random().uuidString() + ".wav");
  std::vector<std::int16_t> samples;
  // Each step adds one frame, the same sample for every channel; the peak of 20000 stays within
  // the 32767 of 16 bits.
  for (std::uint32_t i = 0; i < seconds * rate; ++i)
    samples.insert(samples.end(), std::size_t(channels),
                   std::int16_t(loudness * std::sin(2 * std::numbers::pi * frequency * i / rate)));
  std::ofstream file(path_, std::ios::binary);
  // Writes as many bytes as the type has, so the casts below set the width of each field.
  const auto write = [&](auto value) { file.write(reinterpret_cast<const char*>(&value), sizeof value); };
  const auto size = std::uint32_t(samples.size() * bytes);
  file << "RIFF";
  // What follows this field: one second in stereo has 176400 bytes of samples, so 176436.
  write(size + 36);
  file << "WAVEfmt ";
  write(std::uint32_t(16));
  write(std::uint16_t(1));
  write(std::uint16_t(channels));
  write(rate);
  write(rate * channels * bytes);
  write(std::uint16_t(channels * bytes));
  write(std::uint16_t(8 * bytes));
  file << "data";
  write(size);
  file.write(reinterpret_cast<const char*>(samples.data()), size);
}

ToneFile::~ToneFile() {
  // With it remove() reports a failure instead of throwing, which would end the program in a
  // destructor.
  std::error_code failure;
  std::filesystem::remove(path_, failure);
}

}
