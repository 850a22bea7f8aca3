// What belongs to pictures and stands in files of its own: inks, masks, settings of effects, and
// what plug-ins say of themselves.
#include <elf.h>

#include <fstream>

#include "base/Files.h"
#include "fuzz/Fuzz.h"
#include "plugins/ImagePlugins.h"
#include "plugins/LibraryText.h"
#include "raster/Builder.h"
#include "raster/ColourMask.h"
#include "raster/DuotoneFile.h"
#include "raster/effects/Catalogue.h"

namespace {

// The first byte tells which of them follows.
constexpr char inks = 'D', curve = 'C', mask = 'M', plugin = 'P', effect = 'E', library = 'L';

// libraryWith gives a section this name and readLibrary asks for it; with two different names the
// example would hold nothing to find.
constexpr std::string_view section = "about";

/// As far as it says something about itself.
std::string libraryWith(std::string_view text) {
  const std::string names = std::string(section) + '\0';
  // e_shstrndx stays 0, so the first section holds the names. The second has sh_name 0 and is
  // thereby called "about".
  Elf64_Ehdr header{
      .e_type = ET_DYN, .e_shoff = sizeof header, .e_shentsize = sizeof(Elf64_Shdr), .e_shnum = 2};
  std::copy_n(ELFMAG, SELFMAG, header.e_ident);
  header.e_ident[EI_CLASS] = ELFCLASS64;
  // Both kinds of header take 64 bytes, so end is 64 + 2 * 64 = 192. The names fill 192 to 197,
  // "about" and its zero, and the text starts at 198.
  const std::size_t end = sizeof header + 2 * sizeof(Elf64_Shdr);
  const Elf64_Shdr sections[] = {
      {.sh_name = std::uint32_t(names.size()), .sh_offset = end, .sh_size = names.size()},
      {.sh_offset = end + names.size(), .sh_size = text.size()}};
  std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
  bytes.append(reinterpret_cast<const char*>(sections), sizeof sections);
  return bytes.append(names).append(text);
}

void readLibrary(std::string_view bytes) {
  static const TemporaryFile file = *TemporaryFile::create();
  // The stream is a temporary and closes at the end of this statement, so the bytes are in the
  // file before textIn gets its path. Each input replaces the one before.
  std::ofstream(file.path(), std::ios::binary) << bytes;
  (void)plugins::textIn(file.path(), section);
}

void applyEffect(std::string_view text) {
  const auto settings = raster::effects::Settings::fromText(text);
  if (!settings) return;
  // Built once, by the first settings that can be read, and shared by later inputs.
  static const raster::ImagePtr picture = [] {
    auto made = raster::Builder::make(raster::Kind::rgb, {9, 7});
    made->fill({2, 1, 6, 5}, colour::Colour::rgb(250, 120, 3), *colour::Conversion::plain());
    return made->finish();
  }();
  (void)settings->reach();
  const auto done = settings->scaled(0.5).apply(*picture, {*colour::Conversion::plain()});
  // Settings that were read must also work on the small picture and survive being written; failure
  // of either stops the run.
  if (!done || !raster::effects::Settings::fromText(settings->text())) __builtin_trap();
}

}  // namespace

std::vector<std::string> fuzz::examples() {
  const raster::Duotone duotone{.inkCount = 3};
  raster::ColourMask colours;
  colours.rows[2] = {colour::Colour::rgb(10, 20, 30), true, 40};
  std::vector<std::string> all{
      inks + toBytes(duotone), curve + toBytes(duotone.inks[0]),
      mask + toIni(colours, *colour::Conversion::plain()).toText(),
      plugin + std::string("Version=1\n[A]\nKind=filter\nModes=rgb grey\nEntry=a\n"
                           "[B]\nKind=format\nModes=rgb\nEntry=b\nRead=.b\nStarts=B1\n"),
      library + libraryWith("Version=1\n")};
  // Every effect of the catalogue brings an example of its own, so a new one is covered without a
  // change here.
  for (const raster::effects::Effect& each : raster::effects::catalogue())
    all.push_back(effect + raster::effects::Settings(each).text());
  return all;
}

// An unknown first byte is taken like plugin, so only an empty input is passed over here.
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
  } else if (input.front() == effect) {
    applyEffect(bytes);
  } else if (input.front() == library) {
    readLibrary(bytes);
  } else {
    (void)plugins::described("x", bytes);
  }
}
