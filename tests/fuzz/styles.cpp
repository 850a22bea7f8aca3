// What carries styles beside drawings: lists of styles and of colour styles, and presets.
#include "fuzz/Fuzz.h"
#include "styles/ColourStyles.h"
#include "styles/PresetFile.h"
#include "styles/StoredText.h"
#include "styles/WStyleList.h"

namespace {

// The first byte tells which of them follows.
constexpr char named = 'S', colours = 'C', preset = 'P';

}  // namespace

std::vector<std::string> fuzz::examples() {
  WStyleList list;
  TXT_Attributes look;
  look.character.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(1, 2, 3));
  look.set = {text::Field::fill, text::Field::size, text::Field::bullet};
  (void)list.add(styles::Kind::paragraphText, "List", look);
  styles::ColourStyles all;
  // What add returns goes into the call for Light below, so Steel has to come first.
  const auto steel = all.add({.name = "Steel", .colour = colour::Colour::grey(90), .shades = {}});
  all.add({.name = "Light", .colour = colour::Colour::grey(200), .shades = {}}, steel);
  wire::Writer content;
  // The look goes into the preset in the wire form that read takes apart below.
  styles::write(content, 1, look);
  return {named + toBytes(list), colours + toBytes(all),
          preset + toBytes(PresetFile{"CTextPresetInfo", 13, "picture", content.take()})};
}

// Lists that can be read are also written, without comparing the result. A first byte other than
// 'S' or 'C' goes to the presets.
void fuzz::read(std::string_view input) {
  if (input.empty()) return;
  const std::string_view bytes = input.substr(1);
  if (input.front() == named) {
    if (const auto list = styleListFrom(bytes)) (void)toBytes(*list);
  } else if (input.front() == colours) {
    if (const auto all = styles::colourStylesFrom(bytes)) (void)toBytes(*all);
  } else {
    const auto kept = presetFrom(bytes);
    // The view points into kept, which stays alive to the end of the branch. Without a preset the
    // reader starts on nothing instead of reaching into an empty optional.
    wire::Reader in(kept ? std::string_view(kept->content) : "");
    TXT_Attributes look;
    if (in.next()) styles::read(in, look);
  }
}
