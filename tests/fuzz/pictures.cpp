// What belongs to pictures and stands in files of its own: inks, masks, and what plug-ins say of
// themselves.
#include "fuzz/Fuzz.h"
#include "plugins/ImagePlugins.h"
#include "raster/ColourMask.h"
#include "raster/DuotoneFile.h"

namespace {

// The first byte tells which of them follows.
constexpr char inks = 'D', curve = 'C', mask = 'M', plugin = 'P';

}  // namespace

std::vector<std::string> fuzz::examples() {
  const raster::Duotone duotone{.inkCount = 3};
  raster::ColourMask colours;
  colours.rows[2] = {colour::Colour::rgb(10, 20, 30), true, 40};
  return {inks + toBytes(duotone), curve + toBytes(duotone.inks[0]),
          mask + toIni(colours, *colour::Conversion::plain()).toText(),
          plugin + std::string("Version=1\n[A]\nKind=filter\nModes=rgb grey\nEntry=a\n"
                               "[B]\nKind=format\nModes=rgb\nEntry=b\nRead=.b\nStarts=B1\n")};
}

void fuzz::read(std::string_view input) {
  if (input.empty()) return;
  const std::string_view bytes = input.substr(1);
  if (input.front() == inks) {
    const auto duotone = raster::readDuotone(bytes);
    if (duotone) (void)raster::paletteOf(*duotone, *colour::Conversion::plain());
  } else if (input.front() == curve) {
    const auto ink = raster::readInk(bytes);
    if (ink) (void)raster::toneTable(ink->curve);
  } else if (input.front() == mask) {
    if (const auto file = IniText::parse(bytes)) (void)raster::readColourMask(*file);
  } else {
    (void)plugins::described("x", bytes);
  }
}
