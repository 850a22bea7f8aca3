/*
 * Takes a format plug-in through its calls for reading or writing a file: prepare, start, continue
 * as long as there are pieces, and finish. In reading, the plug-in offers pieces in its own
 * memory, which are copied into a new picture; in writing, it names areas, and a buffer is filled
 * for it. Passed counts the pieces in both directions, to end a plug-in that doesn't stop and to
 * refuse half a picture. Recognising a file and asking for options take a single call each.
 */
#include "plugins/FormatRun.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <vector>

#include "base/Strings.h"
#include "names/texts/bitmap-effects.h"
#include "plugins/HostServices.h"
#include "plugins/Parameters.h"
#include "plugins/PixelExchange.h"

namespace plugins {

namespace {

Result nonsense() {
  return Result::failure(texts::pluginAsksNonsense);
}

Result stopped(const Progress& progress) {
  return progress.isCancelled() ? Result::cancelled() : Result();
}

/// What of a picture has passed. It may come in any order, and plane by plane.
class Passed {
 public:
  Passed(PixelSize size, int planes) : size_(size), samples_(std::size_t(planes)) {}

  /// False when so much has come that there seems to be no end to it.
  bool add(const PluginPixels& part) {
    // Cut to the picture, so that what lies outside doesn't count towards a whole one.
    const PixelRect area =
        PixelRect{part.area.left, part.area.top, part.area.right, part.area.bottom}.intersected(
            {0, 0, size_.width, size_.height});
    const std::size_t pixels = std::size_t(area.width()) * std::size_t(area.height());
    // The planes are used as indexes unchecked; both callers test the part with isPossible()
    // first.
    for (int plane = part.firstPlane; plane <= part.lastPlane; ++plane) {
      samples_[std::size_t(plane)] += pixels;
    }
    // Some go over a picture several times, each time with more of it.
    constexpr std::size_t mostPasses = 16;
    // A part without pixels counts as one, or a plug-in could send empty parts for ever without
    // reaching the limit.
    sum_ += std::max<std::size_t>(pixels, 1);
    // For 100 x 50 pixels in 3 planes the limit is 16 * 3 * 5000 = 240000. A pass with all planes
    // together adds 5000, one plane by plane 15000, so even then 16 passes fit.
    return sum_ <= mostPasses * samples_.size() * all();
  }

  Result isAll() const {
    // Goes by the number of pixels in each plane, not by their places, as parts may come in any
    // order.
    const bool isWhole = std::ranges::all_of(samples_, [&](std::size_t n) { return n >= all(); });
    return isWhole ? Result() : Result::failure(texts::pluginHalfPicture);
  }

 private:
  std::size_t all() const { return std::size_t(size_.width) * std::size_t(size_.height); }

  PixelSize size_;
  std::vector<std::size_t> samples_;
  std::size_t sum_ = 0;
};

/// What a plug-in is told with each call.
struct Conversation {
  // The services keep a pointer to themselves for the plug-in's calls back, so a Conversation
  // stays where it was made. They are declared before the block, which gets their host.
  Conversation(int file, const colour::Conversion& colours, Progress* progress)
      : services(colours) {
    services.progress = progress;
    if (progress) progress->setTotal(HostServices::steps);
    block.host = services.host();
    block.file = file;
  }

  HostServices services;
  PluginFormat block{};
};

Outcome<raster::Builder> roomFor(const PluginPicture& picture) {
  const auto kind = kindOf(PluginMode(picture.mode), picture.bitsPerSample);
  if (!kind) return nonsense();
  auto image = raster::Builder::make(*kind, {picture.width, picture.height});
  if (!image) return image;
  // What isn't a number, isn't above 0 or is 1e6 and more becomes 72: a plug-in that leaves 0 gets
  // 72, and 300 stays 300.
  const auto resolution = [](double dots) {
    return Resolution::perInch(std::isfinite(dots) && dots > 0 && dots < 1e6 ? dots : 72);
  };
  image->properties.horizontal = resolution(picture.horizontalResolution);
  image->properties.vertical = resolution(picture.verticalResolution);
  if (*kind == raster::Kind::palette) {
    std::vector<raster::Rgb> colours;
    // No more than 256 colours are read, whatever number the plug-in gives; a negative one gives
    // an empty palette.
    for (int i = 0; i < std::min(picture.colours, 256); ++i) {
      const std::uint8_t* const rgb = picture.palette[i];
      colours.push_back({rgb[0], rgb[1], rgb[2]});
    }
    image->properties.palette = std::make_shared<const raster::Palette>(std::move(colours));
  }
  return image;
}

}  // namespace

bool recognises(Loaded& plugin, int file) {
  Conversation with(file, *colour::Conversion::plain(), nullptr);
  // Any failure of the call counts as a no.
  return bool(plugin.call(formatRecognise, &with.block));
}

Outcome<raster::ImagePtr> readWith(Loaded& plugin, int file, Progress& progress,
                                   const colour::Conversion& colours) {
  Conversation with(file, colours, &progress);
  PluginFormat& block = with.block;
  // Set before the first call, so it holds for a plug-in that doesn't state a depth.
  block.picture.bitsPerSample = 8;
  Result done = plugin.call(formatReadPrepare, &block);
  if (done) done = plugin.call(formatReadStart, &block);
  // After a failed call the outcome carries that failure, so done below has one reason for all
  // three steps, and the loop isn't entered.
  auto image = done ? roomFor(block.picture) : Outcome<raster::Builder>(done);
  done = image.result();
  Passed passed(image ? image->size() : PixelSize(), image ? image->planes() : 0);
  while (done) {
    // Cleared before each call, so data is set afterwards only if the plug-in has offered a new
    // piece. Null data is the end of the picture.
    block.pixels = {};
    done = stopped(progress);
    if (done) done = plugin.call(formatReadContinue, &block);
    if (!done || !block.pixels.data) break;
    if (!isPossible(block.pixels, image->planes()) || !passed.add(block.pixels)) {
      done = nonsense();
    } else {
      block.pixels.step = 1;
      copyIn(block.pixels, Rows::of(*image, nullptr));
    }
  }
  if (done) done = passed.isAll();
  // Runs after a failure or a cancel too, even where prepare failed; the first failure is the one
  // reported.
  const Result finished = plugin.call(formatReadFinish, &block);
  if (!done || !finished) return done ? finished : done;
  return image->finish();
}

Result askOptions(const Description& plugin, std::string& parameters,
                  const colour::Conversion& colours) {
  auto loaded = Loaded::load(plugin);
  if (!loaded) return loaded.result();
  // No file is open yet while the options are chosen, hence -1.
  Conversation with(-1, colours, nullptr);
  with.services.mayAsk = true;
  putParameters(parameters, with.block);
  const Result asked = loaded->call(formatOptions, &with.block);
  // Only on success, so a cancelled dialog leaves the caller's parameters as they were.
  if (asked) parameters = parametersIn(with.block);
  return asked;
}

Result writeWith(const Description& plugin, const raster::Image& image, int file,
                 Progress& progress, const colour::Conversion& colours,
                 const std::string& parameters) {
  auto loaded = Loaded::load(plugin);
  if (!loaded) return loaded.result();
  Conversation with(file, colours, &progress);
  PluginFormat& block = with.block;
  block.picture = described(image);
  putParameters(parameters, block);
  Result done = loaded->call(formatWritePrepare, &block);
  if (done) done = loaded->call(formatWriteStart, &block);
  const Rows rows = Rows::of(image);
  Passed passed(image.size(), image.planes());
  std::vector<std::uint8_t> buffer;
  // The plug-in sets the next area in each call, beginning with start; an empty one ends the loop.
  while (done && !isEmpty(block.pixels.area)) {
    PluginPixels& pixels = block.pixels;
    // The order matters: add() relies on planes that isPossible() has tested, and the size is
    // worked out only for a part that passed both.
    const auto bytes = isPossible(pixels, image.planes()) && passed.add(pixels)
                           ? layOut(pixels, image.bitsPerPlane())
                           : std::nullopt;
    done = bytes ? stopped(progress) : nonsense();
    if (!done) break;
    buffer.resize(*bytes);
    // Set anew for each piece, because resize() may have moved the buffer.
    pixels.data = buffer.data();
    copyOut(rows, pixels);
    done = loaded->call(formatWriteContinue, &block);
  }
  if (done) done = passed.isAll();
  const Result finished = loaded->call(formatWriteFinish, &block);
  return done ? finished : done;
}

}  // namespace plugins
