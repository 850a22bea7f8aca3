/*
 * Reads uncompressed WAVE files into clips, changes their speed, fading and length, and writes
 * them out again. read checks the format and keeps the samples in whole blocks, a block being one
 * sample for each channel; the edits rely on this and keep it so. edited works on a copy, in a
 * fixed order that decides what the milliseconds refer to. toFile writes a new file with nothing
 * but format and samples.
 */
#include "sound/WaveClip.h"

#include <algorithm>
#include <optional>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/sound.h"

namespace sound {

namespace {

// The only format code that read accepts, and the one that toFile writes.
constexpr std::uint16_t pcm = 1;
constexpr std::size_t headerSize = 12;      // "RIFF", the size of all that follows, "WAVE"
constexpr std::size_t chunkHeaderSize = 8;  // a name, and the size of its content
// The part of the format chunk that is used; a longer one is accepted and its rest ignored.
constexpr std::size_t formatSize = 16;
/// A sound that would become longer stays as it is.
constexpr std::uint64_t mostBytes = std::uint64_t(1) << 30;

/// The first chunk of a name from a place on, which then is the one behind it. Nothing when it is
/// not there, or says that it is longer than the file.
std::optional<std::string_view> findChunk(std::string_view file, std::string_view name,
                                          std::size_t& place) {
  while (place + chunkHeaderSize <= file.size()) {
    const std::string_view found = file.substr(place, 4);
    const std::uint64_t size = numberAt<std::uint32_t>(file, place + 4);
    place += chunkHeaderSize;
    // The loop condition leaves place within the file, so this subtraction can't wrap.
    if (size > file.size() - place) return std::nullopt;
    const std::string_view content = file.substr(place, size);
    // Chunks begin at even places.
    place += size + size % 2;
    // place already lies behind this chunk, so a further search goes on from there.
    if (found == name) return content;
  }
  return std::nullopt;
}

std::uint32_t toMilliseconds(std::uint64_t bytes, const WaveFormat& format) {
  // Limited rather than wrapped if the number is too large. The format must have passed read, or
  // the divisor might be 0.
  return std::uint32_t(std::min<std::uint64_t>(bytes * 1000 / format.bytesPerSecond, UINT32_MAX));
}

}  // namespace

Outcome<WaveClip> WaveClip::read(std::string_view file) {
  const auto refuse = [](TextId reason) { return Result::failure(reason); };
  if (file.size() < headerSize || !file.starts_with("RIFF") || file.substr(8, 4) != "WAVE")
    return refuse(texts::soundNoWave);
  std::size_t place = headerSize;
  const auto format = findChunk(file, "fmt ", place);
  if (!format || format->size() < formatSize) return refuse(texts::soundDamaged);
  if (numberAt<std::uint16_t>(*format, 0) != pcm) return refuse(texts::soundCompressed);
  WaveClip clip;
  clip.format_ = {.channels = numberAt<std::uint16_t>(*format, 2),
                  .samplesPerSecond = numberAt<std::uint32_t>(*format, 4),
                  .bytesPerSecond = numberAt<std::uint32_t>(*format, 8),
                  .blockSize = numberAt<std::uint16_t>(*format, 12),
                  .bitsPerSample = numberAt<std::uint16_t>(*format, 14)};
  const WaveFormat& f = clip.format_;
  // Rounded up to whole bytes: 12 bits take 2.
  const int bytesPerSample = (f.bitsPerSample + 7) / 8;
  const bool isSound = f.channels > 0 && f.samplesPerSecond > 0 && f.bytesPerSecond > 0 &&
                       f.bitsPerSample > 0 && f.blockSize == f.channels * bytesPerSample;
  // Searched for from behind the format, so samples in front of it are not found.
  const auto samples = findChunk(file, "data", place);
  if (!isSound || !samples) return refuse(texts::soundDamaged);
  // Drops an unfinished block at the end: 10 bytes in blocks of 4 leave 8. The check above
  // guarantees that the block size isn't 0.
  clip.samples_ = samples->substr(0, samples->size() - samples->size() % f.blockSize);
  return clip;
}

std::uint32_t WaveClip::GetDurationMs() const {
  // No samples means 0 without a division, even if no format has been set.
  return samples_.empty() ? 0 : toMilliseconds(samples_.size(), format_);
}

WaveClip WaveClip::edited(const Edits& edits) const {
  WaveClip clip = *this;
  // Comes first, so that the times of fading and trimming count in the changed sound. 1000 means
  // unchanged speed.
  if (edits.speed != 1000) clip.ApplySpeed(edits.speed);
  // What is cut off afterwards takes its part of the fading with it.
  if (edits.fadeIn != 0) clip.ApplyFade(edits.fadeIn, End::start);
  if (edits.fadeOut != 0) clip.ApplyFade(edits.fadeOut, End::end);
  if (edits.trimStart != 0) clip.ApplyTrim(edits.trimStart, End::start);
  if (edits.trimEnd != 0) clip.ApplyTrim(edits.trimEnd, End::end);
  return clip;
}

std::uint64_t WaveClip::bytesIn(std::uint32_t milliseconds) const {
  const std::uint64_t bytes = std::uint64_t(format_.bytesPerSecond) * milliseconds / 1000;
  // Rounded down, so that a region never begins or ends inside a block.
  return bytes - bytes % format_.blockSize;
}

void WaveClip::ApplySpeed(std::uint32_t thousandths) {
  const std::uint64_t length = samples_.size() * std::uint64_t(thousandths) / 1000;
  if (length > mostBytes) return;
  const std::size_t block = format_.blockSize;
  std::string slower;
  slower.reserve(length);
  // Repeats or skips whole blocks: 2000 takes blocks 0, 0, 1, 1 and makes the sound twice as long,
  // 500 takes 0, 2, 4. For 0 the loop doesn't run, so nothing is divided by it and the clip
  // becomes empty.
  for (std::uint64_t i = 0; i < length / block; ++i)
    slower.append(samples_, std::size_t(i * 1000 / thousandths) * block, block);
  samples_ = std::move(slower);
}

void WaveClip::ApplyFade(std::uint32_t milliseconds, End at) {
  const std::uint64_t region = bytesIn(milliseconds);
  const std::uint64_t size = samples_.size();
  const bool isKnown =
      format_.channels <= 2 && (format_.bitsPerSample == 8 || format_.bitsPerSample == 16);
  // Other formats stay as they are, and so does a clip shorter than the fading at its end.
  if (region == 0 || !isKnown || (at == End::end && region > size)) return;
  const std::uint64_t first = at == End::start ? 0 : size - region;
  const std::uint64_t last = at == End::start ? std::min(region, size) : size;
  for (std::uint64_t place = first; place < last; place += format_.blockSize) {
    // Rises from 0 at the start, or falls from 100 towards 0 at the end. All channels of a block
    // get the same value.
    const int percent = int((at == End::start ? place : size - place) * 100 / region);
    for (std::uint64_t i = place; i < place + format_.blockSize; i += format_.bitsPerSample / 8) {
      if (format_.bitsPerSample == 8) {
        constexpr int silence = 128;
        // Samples of 8 bits are unsigned with silence at 128, so they are scaled around it: 228 at
        // 50 percent becomes 178.
        const int sample = static_cast<unsigned char>(samples_[i]) - silence;
        samples_[i] = char(sample * percent / 100 + silence);
      } else {
        const int sample = numberAt<std::int16_t>(samples_, i) * percent / 100;
        // Samples of 16 bits are signed, with the lower byte first.
        samples_[i] = char(sample);
        samples_[i + 1] = char(sample >> 8);
      }
    }
  }
}

void WaveClip::ApplyTrim(std::uint32_t milliseconds, End at) {
  const std::uint64_t duration = GetDurationMs();
  // Kept in proportion to the duration: 250 of 1000 ms off 8000 bytes leave 6000. The comparison
  // also covers a duration of 0, which would otherwise be divided by.
  std::uint64_t kept =
      milliseconds >= duration ? 0 : (duration - milliseconds) * samples_.size() / duration;
  kept -= kept % format_.blockSize;
  if (at == End::start) {
    samples_.erase(0, samples_.size() - kept);
  } else {
    samples_.resize(kept);
  }
}

std::string WaveClip::toFile() const {
  std::string file = "RIFF";
  // What the first size counts besides the samples: "WAVE", both chunk headers and the format, 36
  // bytes.
  constexpr std::size_t beforeSamples = 4 + chunkHeaderSize + formatSize + chunkHeaderSize;
  appendNumber(file, std::uint32_t(beforeSamples + samples_.size() + samples_.size() % 2));
  file += "WAVEfmt ";
  appendNumber(file, std::uint32_t(formatSize));
  appendNumber(file, pcm);
  appendNumber(file, format_.channels);
  appendNumber(file, format_.samplesPerSecond);
  appendNumber(file, format_.bytesPerSecond);
  appendNumber(file, format_.blockSize);
  appendNumber(file, format_.bitsPerSample);
  file += "data";
  appendNumber(file, std::uint32_t(samples_.size()));
  file += samples_;
  // The filling byte counts in the size of the file but not in that of the chunk: with 5 bytes of
  // samples these are 42 and 5.
  if (samples_.size() % 2 != 0) file += '\0';
  return file;
}

}  // namespace sound

Outcome<std::string> CheckWaveFile(const std::filesystem::path& path) {
  auto file = readFile(path, sound::WaveClip::largestFile);
  if (!file) return file;
  // The clip only serves as a test; the caller gets the bytes of the file unchanged.
  if (const auto clip = sound::WaveClip::read(*file); !clip) return clip.result();
  return file;
}
