/*
 * Builds small RIFF sound files in memory, byte by byte, and hands them to WaveClip::read. The
 * tests then look at what the clip holds: its length, its samples after fades, trims and changes
 * of speed, and the reason given when a file is refused. Expected samples are worked out from rate
 * and sample size, so each test picks numbers that make the sums come out even.
 */
#include "base/LittleEndian.h"
#include "sound/WaveClip.h"

using sound::WaveClip;

namespace {

/// `tag` 1 is an uncompressed sound. The data says of itself that it is `surplus` bytes longer.
std::string waveFile(int channels, int rate, int bits, const std::string& samples, int tag = 1,
                     int surplus = 0) {
  const int block = channels * bits / 8;
  std::string format;
  appendNumber(format, std::uint16_t(tag));
  appendNumber(format, std::uint16_t(channels));
  appendNumber(format, std::uint32_t(rate));
  appendNumber(format, std::uint32_t(rate * block));
  appendNumber(format, std::uint16_t(block));
  appendNumber(format, std::uint16_t(bits));
  // The underscores stand where RIFF keeps its overall size, so reading must not depend on that
  // number. The chunk after LIST is 3 bytes long, "odd", and the underscore behind it pads it to
  // an even length. A reader that forgets the padding looks for "fmt " one byte too early.
  std::string file = "RIFF____WAVELIST";
  appendNumber(file, std::uint32_t(3));
  file += "odd_fmt ";
  appendNumber(file, std::uint32_t(format.size()));
  file += format + "data";
  appendNumber(file, std::uint32_t(int(samples.size()) + surplus));
  return file + samples;
}

WaveClip clip(const std::string& file) {
  auto read = WaveClip::read(file);
  EXPECT_TRUE(read) << read.reason();
  return read ? *read : WaveClip();
}

}  // namespace

TEST(WaveClip, FilesThatAreNoPlainSoundAreRefused) {
  const std::string samples(100, 'x');
  std::string withoutChannels = waveFile(1, 8000, 8, samples);
  // Ten bytes on from "fmt " (4 for the name, 4 for the size, 2 for the tag) is the low byte of
  // the channel count. The block size stays 1, so only the count is wrong.
  withoutChannels[withoutChannels.find("fmt ") + 10] = 0;
  // The header takes 56 bytes, so a cut at 60 leaves 4 of the 100 samples that the data chunk
  // announces.
  for (const std::string& file :
       {std::string(), std::string("RIFF"), waveFile(1, 8000, 8, samples, 3),
        waveFile(1, 8000, 8, samples, 1, 1), waveFile(1, 0, 8, samples), withoutChannels,
        waveFile(1, 8000, 8, samples).substr(0, 60)}) {
    const auto read = WaveClip::read(file);
    EXPECT_FALSE(read);
    EXPECT_FALSE(read.reason().empty());
  }
}

TEST(WaveClip, TellsHowLongItIs) {
  // Two channels of 16 bits make 4 bytes a frame, and 44100 frames make 176400 bytes a second.
  const WaveClip cd = clip(waveFile(2, 44100, 16, std::string(30 * 176400, '\0')));
  EXPECT_EQ(cd.GetDurationMs(), 30000u);
  EXPECT_EQ(clip(cd.toFile()).samples(), cd.samples());
}

TEST(WaveClip, FadesAtItsEnds) {
  // Samples of 8 bits are unsigned with silence at 128, so 228 is 100 above it. The fade spans
  // 11025 samples; at 5513, half way, 128 + 50 gives 178.
  const WaveClip mono = clip(waveFile(1, 11025, 8, std::string(22050, char(228))));
  const std::string in = mono.edited({.fadeIn = 1000}).samples();
  EXPECT_EQ(static_cast<unsigned char>(in[0]), 128);
  EXPECT_EQ(static_cast<unsigned char>(in[5513]), 178);
  EXPECT_EQ(in.substr(11025), mono.samples().substr(11025));

  std::string loud;
  for (int i = 0; i < 2 * 44100; ++i) appendNumber(loud, std::int16_t(i % 2 == 0 ? 1000 : -1000));
  const WaveClip stereo = clip(waveFile(2, 44100, 16, loud));
  // Half a second is 22050 frames or 88200 bytes. Its middle is 44100 bytes before the end, where
  // both channels are halved, each with its own sign.
  const std::string out = stereo.edited({.fadeOut = 500}).samples();
  EXPECT_EQ(out.substr(0, loud.size() - 88200), loud.substr(0, loud.size() - 88200));
  EXPECT_EQ(numberAt<std::int16_t>(out, out.size() - 44100), 500);
  EXPECT_EQ(numberAt<std::int16_t>(out, out.size() - 44098), -500);
  EXPECT_EQ(stereo.edited({.fadeOut = 1001}).samples(), loud) << "longer than the sound";
}

TEST(WaveClip, StretchesAndTrims) {
  const WaveClip four = clip(waveFile(1, 1000, 16, "aabbccdd"));
  // At 1000 frames a second one frame lasts one millisecond. Speed is the new length in
  // thousandths: 2000 doubles each frame, 500 keeps every second one. The last case shows that
  // trimming comes after it: "aabbccdd" becomes "aacc", and losing 1 ms leaves "cc".
  const std::pair<sound::Edits, const char*> cases[] = {
      {{.speed = 2000}, "aaaabbbbccccdddd"}, {{.speed = 500}, "aacc"}, {{.speed = 0}, ""},
      {{.trimStart = 1}, "bbccdd"},          {{.trimEnd = 3}, "aa"},   {{.trimEnd = 4}, ""},
      {{.speed = 500, .trimStart = 1}, "cc"}};
  for (const auto& [edits, samples] : cases) EXPECT_EQ(four.edited(edits).samples(), samples);
}
