#include "plugins/FormatRun.h"

#include <cerrno>
#include <cmath>
#include <vector>

#include "base/Strings.h"
#include "names/texts/bitmap-effects.h"
#include "plugins/HostServices.h"
#include "plugins/PixelExchange.h"

namespace plugins {

namespace {

Result nonsense() {
  return Result::failure(loadString(texts::pluginAsksNonsense));
}

Result stopped(const Progress& progress) {
  return progress.isCancelled() ? Result::failure(loadString(texts::pluginStopped), ECANCELED)
                                : Result();
}

Outcome<raster::Builder> roomFor(const PluginPicture& picture) {
  const auto kind = kindOf(PluginMode(picture.mode), picture.bitsPerSample);
  if (!kind) return nonsense();
  auto image = raster::Builder::make(*kind, {picture.width, picture.height});
  if (!image) return image;
  const auto resolution = [](double dots) {
    return Resolution::perInch(std::isfinite(dots) && dots > 0 && dots < 1e6 ? dots : 72);
  };
  image->properties.horizontal = resolution(picture.horizontalResolution);
  image->properties.vertical = resolution(picture.verticalResolution);
  if (*kind == raster::Kind::palette) {
    std::vector<raster::Rgb> colours;
    for (int i = 0; i < std::min(picture.colours, 256); ++i) {
      const std::uint8_t* const rgb = picture.palette[i];
      colours.push_back({rgb[0], rgb[1], rgb[2]});
    }
    image->properties.palette = std::make_shared<const raster::Palette>(std::move(colours));
  }
  return image;
}

}  // namespace

Outcome<raster::ImagePtr> readWith(const Description& plugin, int file, Progress& progress,
                                   const colour::Conversion& colours) {
  auto loaded = Loaded::load(plugin);
  if (!loaded) return loaded.result();
  HostServices services(colours);
  services.progress = &progress;
  PluginFormat block{};
  block.host = services.host();
  block.file = file;
  block.picture.bitsPerSample = 8;
  Result done = loaded->call(formatReadPrepare, &block);
  if (done) done = loaded->call(formatReadStart, &block);
  auto image = done ? roomFor(block.picture) : Outcome<raster::Builder>(done);
  const int height = block.picture.height;
  done = image.result();
  // Each call gives out at least a row, or it would never end.
  for (int calls = 0; done && calls <= height; ++calls) {
    block.pixels = {};
    done = stopped(progress);
    if (done) done = loaded->call(formatReadContinue, &block);
    if (!done || !block.pixels.data) break;
    if (calls == height || !isPossible(block.pixels, image->planes())) {
      done = nonsense();
    } else {
      block.pixels.step = 1;
      copyIn(block.pixels, Rows::of(*image, nullptr));
    }
  }
  const Result finished = loaded->call(formatReadFinish, &block);
  if (!done || !finished) return done ? finished : done;
  return image->finish();
}

Result writeWith(const Description& plugin, const raster::Image& image, int file,
                 Progress& progress, const colour::Conversion& colours) {
  auto loaded = Loaded::load(plugin);
  if (!loaded) return loaded.result();
  HostServices services(colours);
  services.progress = &progress;
  PluginFormat block{};
  block.host = services.host();
  block.file = file;
  block.picture = described(image);
  Result done = loaded->call(formatWritePrepare, &block);
  if (done) done = loaded->call(formatWriteStart, &block);
  const Rows rows = Rows::of(image);
  std::vector<std::uint8_t> buffer;
  for (int calls = 0; done && !isEmpty(block.pixels.area); ++calls) {
    PluginPixels& pixels = block.pixels;
    const auto bytes = isPossible(pixels, image.planes()) && calls <= image.height()
                           ? layOut(pixels, image.bitsPerPlane())
                           : std::nullopt;
    done = bytes ? stopped(progress) : nonsense();
    if (!done) break;
    buffer.resize(*bytes);
    pixels.data = buffer.data();
    copyOut(rows, pixels);
    done = loaded->call(formatWriteContinue, &block);
  }
  const Result finished = loaded->call(formatWriteFinish, &block);
  return done ? finished : done;
}

}  // namespace plugins
