// Sounds, and the actions that come with them.
#include "Fuzz.h"
#include "document/operations/Behaviours.h"
#include "sound/WaveClip.h"

namespace fuzz {

std::vector<std::string> examples() {
  // A sample of two channels, with another part before it.
  using namespace std::string_literals;
  // The size 0x38 is 56: 4 for WAVE, 12 for note with the zero that pads it to an even length, 24
  // for fmt and 16 for data. The s at the end keeps the zeros inside, at which a plain literal
  // would be cut.
  const std::string wave =
      "RIFF\x38\0\0\0WAVEnote\3\0\0\0abc\0fmt \x10\0\0\0\1\0\2\0\x44\xAC\0\0\x10\xB1\2\0\4\0\x10\0"
      "data\x08\0\0\0\1\2\3\4\5\6\7\x08"s;
  const BEHAVIOR_LIST_PROP list{
      .label = "start",
      .records = {{.kind = BEHAVIORITEM::goTo, .target = "Wheel", .mode = 2, .number = -3},
                  {.kind = BEHAVIORITEM::link, .text = "example.org", .text2 = "_blank"}}};
  return {wave, document::toBytes(list)};
}

void read(std::string_view input) {
  if (const auto clip = sound::WaveClip::read(input)) {
    // Bytes of the input choose the edit, each times 10, so from 0 to 2550. The remainder lets
    // short inputs serve too.
    const auto number = [input](std::size_t place) {
      return std::uint32_t(static_cast<unsigned char>(input[place % input.size()])) * 10;
    };
    const sound::WaveClip edited =
        clip->edited({number(0), number(1), number(2), number(3), number(4)});
    // Cuts must fall between blocks, never inside one.
    if (edited.samples().size() % edited.format().blockSize != 0) __builtin_trap();
    if (!sound::WaveClip::read(edited.toFile())) __builtin_trap();
  }
  // What was whole comes back.
  const BEHAVIOR_LIST_PROP list = document::behavioursFrom(input);
  if (!(document::behavioursFrom(document::toBytes(list)) == list)) __builtin_trap();
}

}  // namespace fuzz
