/*
 * Translates between the picture settings in a document's preferences and a format with its
 * quality and interlacing. The presets are read once from an ini file and filled up so that PNG,
 * JPEG and GIF have at least one each; reading and storing the settings both search this list.
 * Preferences hold just a format number and a preset name for each format, so a choice without an
 * exact preset is stored as the nearest one. Two helpers make a small bitmap of an image and put
 * its size into words.
 */
#include "module/web/Pictures.h"

#include <algorithm>
#include <charconv>

#include "base/Folders.h"
#include "base/IniFile.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "document/preferences/WPrefsDoc.h"
#include "names/texts/web.h"
#include "raster/Transform.h"

namespace web {

namespace {

// The usual number stays when the place is past the end or the part does not start with a number,
// because from_chars then leaves its target alone. What follows the digits is ignored: "12x" gives
// 12.
int numberIn(const std::vector<std::string>& parts, std::size_t place, int usual) {
  int number = usual;
  if (place < parts.size()) {
    const std::string_view part = trimmed(parts[place]);
    std::from_chars(part.data(), part.data() + part.size(), number);
  }
  return number;
}

/// Numbers between commas. Of JPEG: progressive, compression from 0 to 100. Of the others:
/// interlaced.
PictureChoice choiceOf(PictureFormat format, const std::string& line) {
  const std::vector<std::string> parts = split(line, ',');
  PictureChoice choice{.format = format, .quality = 90, .isInterlaced = numberIn(parts, 0, 0) != 0};
  constexpr int usualCompression = 10;
  // Compression is turned round into quality: 25 gives 75, a missing number gives 90, and 100
  // gives 1, since 0 is kept out.
  if (format == PictureFormat::jpeg)
    choice.quality = std::clamp(100 - numberIn(parts, 1, usualCompression), 1, 100);
  return choice;
}

std::vector<NamedChoice> readChoices() {
  constexpr std::pair<const char*, PictureFormat> sections[] = {{"JPEG", PictureFormat::jpeg},
                                                                {"GIF", PictureFormat::gif},
                                                                {"PNG8", PictureFormat::png},
                                                                {"PNG24", PictureFormat::png}};
  std::vector<NamedChoice> all;
  const IniFile presets(folders::find("FUIPRESETS.INI"));
  for (const auto& [section, format] : sections) {
    for (const std::string& key : presets.keys(section)) {
      if (key == "NumPresets" || key == "NubixDefaultID_10900") continue;
      all.push_back({key, choiceOf(format, presets.value(section, key, ""))});
    }
  }
  // Adds a preset with the usual values for a format that has none, also when the ini file yields
  // nothing. The searches below use their result without a check and depend on this.
  const auto complete = [&all](const char* name, PictureFormat format) {
    const auto isOfIt = [format](const NamedChoice& each) { return each.choice.format == format; };
    if (std::ranges::none_of(all, isOfIt)) all.push_back({name, choiceOf(format, "")});
  };
  complete("PNG", PictureFormat::png);
  complete("JPEG", PictureFormat::jpeg);
  complete("GIF", PictureFormat::gif);
  return all;
}

}  // namespace

const std::vector<NamedChoice>& pictureChoices() {
  // Read at the first call and kept until the program ends, so later changes to the ini file have
  // no effect and references to the presets stay valid.
  static const std::vector<NamedChoice> all = readChoices();
  return all;
}

bool hasChosenPictures(const WPrefsDoc& preferences) {
  return !preferences.GetJPEGDlgData().empty() || !preferences.GetGIFDlgData().empty() ||
         !preferences.GetPNGDlgData().empty();
}

PictureChoice usualPictures(const WPrefsDoc& preferences) {
  // The stored format counts only if some preset name is stored with it.
  const auto format = hasChosenPictures(preferences) ? PictureFormat(preferences.GetImageType())
                                                     : PictureFormat::png;
  const std::string& name = format == PictureFormat::jpeg  ? preferences.GetJPEGDlgData()
                            : format == PictureFormat::gif ? preferences.GetGIFDlgData()
                                                           : preferences.GetPNGDlgData();
  const NamedChoice* first = nullptr;
  for (const NamedChoice& each : pictureChoices()) {
    if (each.choice.format != format) continue;
    if (each.name == name) return each.choice;
    // Stands in when the stored name is empty or no longer among the presets of this format.
    if (!first) first = &each;
  }
  return first->choice;
}

void setUsualPictures(WPrefsDoc& preferences, const PictureChoice& choice) {
  // Presets may share the same values; leaving early keeps the stored name. It also keeps
  // preferences without a choice as they are.
  if (usualPictures(preferences) == choice) return;
  const NamedChoice* nearest = nullptr;
  const auto distanceOf = [&choice](const NamedChoice& each) {
    // Quality counts double, so interlacing decides only between equal qualities. If 80 with
    // interlacing is wanted, 80 without it is at distance 1 and 81 with it at 2.
    return 2 * std::abs(each.choice.quality - choice.quality) +
           (each.choice.isInterlaced == choice.isInterlaced ? 0 : 1);
  };
  for (const NamedChoice& each : pictureChoices()) {
    if (each.choice.format == choice.format &&
        (!nearest || distanceOf(each) < distanceOf(*nearest)))
      nearest = &each;
  }
  preferences.SetImageType(int(choice.format));
  choice.format == PictureFormat::jpeg  ? preferences.SetJPEGDlgData(nearest->name)
  : choice.format == PictureFormat::gif ? preferences.SetGIFDlgData(nearest->name)
                                        : preferences.SetPNGDlgData(nearest->name);
}

CBitmap shrunk(const raster::Image& image, PixelSize room) {
  // The limit of 1.0 keeps small images from being enlarged. An image of 400 by 100 in a room of
  // 100 by 100 gets the factor 0.25 and becomes 100 by 25.
  const double factor =
      std::min({1.0, double(room.width) / image.width(), double(room.height) / image.height()});
  // A very flat image would otherwise lose a side: 1000 by 2 at a factor of 0.1 becomes 100 by 1,
  // not 100 by 0.
  const PixelSize size{std::max(1, int(image.width() * factor)),
                       std::max(1, int(image.height() * factor))};
  const auto small = raster::resized(image, size);
  if (!small) return {};
  const auto picture = (*small)->picture(0, *colour::Conversion::plain());
  return {{picture->width, picture->height}, picture->pixels};
}

std::string sizeWords(const raster::Image& image, std::uint64_t bytes) {
  return filled(
      loadString(texts::htmlFileSize),
      {std::to_string(image.width()), std::to_string(image.height()), fileSizeText(bytes)});
}

}  // namespace web
