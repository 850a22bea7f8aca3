// Sounds as the program has them: samples that are played as they are. They come from WAVE files,
// and what shortens, stretches or fades one leaves its file as it was.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/Result.h"

namespace sound {

/// What is done to a sound before it is played. Times are milliseconds.
struct Edits {
  /// In thousandths: 2000 makes it slower, and twice as long.
  std::uint32_t speed = 1000;
  std::uint32_t fadeIn = 0;
  std::uint32_t fadeOut = 0;
  std::uint32_t trimStart = 0;
  /// Of what the trim of the start has left.
  std::uint32_t trimEnd = 0;

  friend bool operator==(const Edits&, const Edits&) = default;
};

struct WaveFormat {
  std::uint16_t channels = 0;
  std::uint32_t samplesPerSecond = 0;
  std::uint32_t bytesPerSecond = 0;
  /// One sample of all channels.
  std::uint16_t blockSize = 0;
  std::uint16_t bitsPerSample = 0;

  friend bool operator==(const WaveFormat&, const WaveFormat&) = default;
};

/// What it holds is whole: the format has no zeros, and the samples fill their blocks.
class WaveClip {
 public:
  static constexpr std::uint64_t largestFile = std::uint64_t(512) << 20;

  /// A failure says what is wrong with the file.
  static Outcome<WaveClip> read(std::string_view file);

  const WaveFormat& format() const { return format_; }
  const std::string& samples() const { return samples_; }
  std::uint32_t GetDurationMs() const;

  WaveClip edited(const Edits& edits) const;
  /// As a file again.
  std::string toFile() const;

 private:
  void ApplySpeed(std::uint32_t thousandths);
  enum class End { start, end };
  void ApplyFade(std::uint32_t milliseconds, End at);
  void ApplyTrim(std::uint32_t milliseconds, End at);
  std::uint64_t bytesIn(std::uint32_t milliseconds) const;

  WaveFormat format_;
  std::string samples_;
};

}  // namespace sound

/// Whether a file can become a sound of a drawing; answers the whole file.
Outcome<std::string> CheckWaveFile(const std::filesystem::path& path);
