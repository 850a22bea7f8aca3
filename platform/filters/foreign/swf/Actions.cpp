#include "filters/foreign/swf/Actions.h"

#include <algorithm>
#include <bit>

#include "filters/foreign/swf/Bits.h"
#include "sound/WaveClip.h"

namespace foreign::swf {

namespace {

enum Code : std::uint8_t {
  play = 0x06,
  stop = 0x07,
  switchQuality = 0x08,
  stopSounds = 0x09,
  setProperty = 0x23,
  gotoFrame = 0x81,
  getUrl = 0x83,
  waitForFrame = 0x8A,
  setTarget = 0x8B,
  gotoLabel = 0x8C,
  push = 0x96,
  jump = 0x99,
  getUrlInto = 0x9A
};

class Script {
 public:
  explicit Script(int frame) : frame_(frame) {}

  void add(const Action& action) {
    using Kind = Action::Kind;
    switch (action.kind) {
      case Kind::play:
        return onTarget(action, [&] { simple(Code::play); });
      case Kind::stop:
        return onTarget(action, [&] { simple(Code::stop); });
      case Kind::goTo:
        return onTarget(action, [&] {
          if (action.label.empty()) {
            goToFrame(action.frame);
          } else {
            withText(gotoLabel, action.label);
          }
          simple(Code::play);
        });
      case Kind::load:
        return load(action, action.address);
      case Kind::unload:
        return load(action, "");
      case Kind::stopSounds:
        return simple(Code::stopSounds);
      case Kind::switchQuality:
        return simple(Code::switchQuality);
      case Kind::show:
        return setVisible(action.target, true);
      case Kind::hide:
        return setVisible(action.target, false);
      case Kind::link:
        return withText(getUrl, action.address, action.window);
      case Kind::waitFor:
        return waitFor(action.frame);
    }
  }

  std::string finish() {
    simple(0);
    return std::move(bytes_);
  }

 private:
  void simple(std::uint8_t code) { bytes_ += char(code); }
  void withContent(Code code, std::string_view content) {
    bytes_ += char(code);
    appendNumber(bytes_, std::uint16_t(content.size()));
    bytes_ += content;
  }
  template <class... Texts>
  void withText(Code code, const Texts&... texts) {
    std::string content;
    (appendText(content, texts), ...);
    // Longer ones than a script can hold would break all that follows.
    if (content.size() <= 0xFFFF) withContent(code, content);
  }
  void pushText(std::string_view text) {
    std::string content(1, '\0');
    appendText(content, text);
    if (content.size() <= 0xFFFF) withContent(push, content);
  }
  void pushNumber(float number) {
    std::string content(1, '\1');
    appendNumber(content, std::bit_cast<std::uint32_t>(number));
    withContent(push, content);
  }

  template <class Do>
  void onTarget(const Action& action, Do act) {
    // The movie itself is named too: a button may lie within a group.
    withText(setTarget, pathTo(action.target));
    act();
    withText(setTarget, "");
  }
  static std::string pathTo(const std::string& name) { return '/' + name; }

  void goToFrame(int frame) {
    std::string number;
    appendNumber(number, std::uint16_t(std::clamp(frame - 1, 0, 0xFFFF)));
    withContent(gotoFrame, number);
  }

  void load(const Action& action, const std::string& movie) {
    if (action.target.empty())
      return withText(getUrl, movie, "_level" + std::to_string(std::max(action.level, 0)));
    pushText(movie);
    pushText(pathTo(action.target));
    constexpr char intoTarget = 0x40;
    withContent(getUrlInto, std::string(1, intoTarget));
  }

  void setVisible(const std::string& target, bool isVisible) {
    constexpr float visibility = 7;
    pushText(pathTo(target));
    pushNumber(visibility);
    pushNumber(isVisible ? 1 : 0);
    simple(setProperty);
  }

  void waitFor(int frame) {
    // As long as that frame has not come, the one action that leads past the way back is skipped.
    std::string wait;
    appendNumber(wait, std::uint16_t(std::clamp(frame - 1, 0, 0xFFFF)));
    wait += char(1);
    withContent(waitForFrame, wait);
    constexpr std::int16_t lengthOfWayBack = 5 + 1 + 1;
    std::string past;
    appendNumber(past, lengthOfWayBack);
    withContent(jump, past);
    goToFrame(std::max(frame_ - 1, 1));
    simple(Code::play);
    // What follows waits, too.
    simple(0);
  }

  int frame_;
  std::string bytes_;
};

/// One sample, of 16 bits.
std::int16_t sampleAt(const sound::WaveClip& clip, std::size_t block, int channel) {
  const sound::WaveFormat& format = clip.format();
  const int bytes = (format.bitsPerSample + 7) / 8;
  const std::size_t place =
      block * format.blockSize + std::size_t(std::min<int>(channel, format.channels - 1) * bytes);
  if (bytes == 1)
    return std::int16_t((static_cast<unsigned char>(clip.samples()[place]) - 128) * 256);
  // The two highest bytes.
  return numberAt<std::int16_t>(clip.samples(), place + std::size_t(bytes) - 2);
}

}  // namespace

std::string actionBytes(const std::vector<Action>& actions, int frame) {
  Script script(frame);
  for (const Action& action : actions) script.add(action);
  return script.finish();
}

std::optional<std::string> soundTag(std::uint16_t number, std::string_view waveFile) {
  const auto clip = sound::WaveClip::read(waveFile);
  if (!clip || clip->samples().empty()) return std::nullopt;
  // Players know four speeds, each twice the one before.
  constexpr std::uint32_t slowest = 5512, fastest = 44100;
  std::uint32_t speed = slowest;
  std::uint8_t step = 0;
  while (speed * 1.1 < clip->format().samplesPerSecond && speed < fastest) {
    ++step;
    speed = fastest >> (3 - step);
  }
  const std::uint64_t blocks = clip->samples().size() / clip->format().blockSize;
  const std::uint64_t count = blocks * speed / clip->format().samplesPerSecond;
  constexpr std::uint64_t most = std::uint64_t(1) << 28;
  if (count == 0 || count > most) return std::nullopt;
  const bool isStereo = clip->format().channels > 1;

  std::string bytes;
  appendNumber(bytes, number);
  constexpr std::uint8_t lowestByteFirst = 3, sixteenBits = 1;
  bytes += char(lowestByteFirst << 4 | step << 2 | sixteenBits << 1 | int(isStereo));
  appendNumber(bytes, std::uint32_t(count));
  for (std::uint64_t i = 0; i < count; ++i) {
    const std::size_t block =
        std::size_t(std::min(i * clip->format().samplesPerSecond / speed, blocks - 1));
    for (int channel = 0; channel <= int(isStereo); ++channel)
      appendNumber(bytes, sampleAt(*clip, block, channel));
  }
  constexpr int defineSound = 14;
  std::string tag;
  appendTag(tag, defineSound, bytes);
  return tag;
}

}  // namespace foreign::swf
