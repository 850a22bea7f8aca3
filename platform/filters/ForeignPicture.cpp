#include "filters/ForeignPicture.h"

#include <algorithm>

#include "base/Strings.h"
#include "filters/PluginFilter.h"
#include "filters/WFilterManager.h"
#include "filters/foreign/ReadApart.h"
#include "names/texts/drawing.h"
#include "raster/Transform.h"

namespace filters {
namespace {

constexpr std::uint64_t largestFile = std::uint64_t(2) << 30;

/// Keeps what the reader sends.
struct Arrival : foreign::Port {
  void shape(const foreign::Shape&) override {}
  void text(const foreign::Text&) override {}
  void picture(const foreign::Picture& picture) override { image = picture.image; }
  void header(const raster::FileHeader& header) override { told = header; }

  Outcome<raster::ImagePtr> imageAfter(const Result& read) const {
    if (!read) return read;
    return image ? Outcome<raster::ImagePtr>(image)
                 : Outcome<raster::ImagePtr>(Result::failure(texts::importDamaged));
  }

  raster::ImagePtr image;
  raster::FileHeader told;
};

/// Null for formats of the program's own.
const PluginFilter* pluginFor(const InputFile& file) {
  const auto start = file.read(0, std::min<std::uint64_t>(file.size(), 16));
  if (!start || raster::formatOf(*start)) return nullptr;
  for (const auto& each : WFilterManager::instance().filters()) {
    const auto* const plugin = dynamic_cast<const PluginFilter*>(each.get());
    if (plugin && plugin->format().canRead && plugin->recognises(file)) return plugin;
  }
  return nullptr;
}

}  // namespace

Outcome<raster::FileHeader> readPictureHeader(const InputFile& file) {
  if (file.size() > largestFile) return Result::failure(texts::formatTooLarge);
  Arrival arrival;
  Progress progress;
  const Result read =
      foreign::readApart(foreign::Format::picture, file, arrival, progress, {foreign::noImage});
  return read ? Outcome<raster::FileHeader>(arrival.told) : Outcome<raster::FileHeader>(read);
}

Outcome<raster::ImagePtr> readPicture(const InputFile& file, Progress& progress, int image,
                                      int longestSide) {
  if (file.size() > largestFile) return Result::failure(texts::formatTooLarge);
  if (const PluginFilter* const plugin = pluginFor(file)) {
    const auto read = plugin->read(file, {.image = image}, progress);
    if (!read) return read.result();
    const auto& whole = std::get<raster::ImagePtr>(*read);
    return longestSide > 0 ? raster::reducedTo(whole, longestSide) : whole;
  }
  Arrival arrival;
  const Result read =
      foreign::readApart(foreign::Format::picture, file, arrival, progress, {image, longestSide});
  return arrival.imageAfter(read);
}

Outcome<raster::ImagePtr> readSmallPicture(std::string_view bytes, int longestSide) {
  Arrival arrival;
  Progress progress;
  // A small file may claim a picture that fills the memory.
  if (const Result read = foreign::readPictureApart(bytes, arrival, progress, {foreign::noImage});
      !read) {
    return read;
  }
  const PixelSize size = arrival.told.size;
  if (std::max(size.width, size.height) > longestSide) {
    return Result::failure(texts::formatTooLarge);
  }
  return arrival.imageAfter(foreign::readPictureApart(bytes, arrival, progress));
}

}  // namespace filters
