/*
 * Gives plug-ins the functions they may call while they run: progress, cancelling, memory, drawing
 * pixels and colours. The constructor puts them into host_ as plain function pointers, and each
 * that needs the object gets it back from the pointer in host_.inside. What differs between runs
 * is set from outside in progress, advance and mayAsk. The colour dialog is shared by all objects
 * and has to be set once with setColourDialog().
 */
#include "plugins/HostServices.h"

#include <algorithm>
#include <array>

#include "plugins/ImagePlugins.h"
#include "plugins/PixelExchange.h"

namespace plugins {

namespace {

using colour::Colour;
using colour::Model;

bool (*askForColour)(const std::string& title, Colour& colour) = nullptr;

/// By the numbers of PluginColourSpace.
constexpr Model models[] = {Model::rgb,    Model::hsb,  Model::cmyk255,
                            Model::lab255, Model::grey, Model::hls};

// Has to be asked before colourOf() or writeColour(), which use the number as an index without a
// test.
bool isSpace(int space) {
  return space >= 0 && space < int(std::size(models));
}

// Reads four components whatever the space, so the plug-in must give room for four even for grey.
Colour colourOf(int space, const std::uint16_t* components) {
  std::array<std::int32_t, 4> parts{};
  std::copy_n(components, parts.size(), parts.begin());
  if (space == pluginSpaceCmyk) {
    // Plug-ins count ink the other way round, with 0 for full ink: 55 becomes 200. Values above
    // 255 are cut first, so 300 gives 0 and not a negative amount.
    for (std::int32_t& part : parts) part = 255 - std::min(part, 255);
  }
  // Lightness stands before saturation here.
  if (space == pluginSpaceHsl) std::swap(parts[1], parts[2]);
  return {models[space], parts};
}

void writeColour(const Colour& colour, int space, const colour::Conversion& conversion,
                 std::uint16_t* components) {
  const Colour converted = conversion.convert(colour, models[space]);
  std::array<std::int32_t, 4> parts{converted[0], converted[1], converted[2], converted[3]};
  if (space == pluginSpaceCmyk) {
    for (std::int32_t& part : parts) part = 255 - part;
  }
  if (space == pluginSpaceHsl) std::swap(parts[1], parts[2]);
  // Raised to 0 before the cast, as -1 would turn into 65535.
  std::ranges::transform(parts, components,
                         [](std::int32_t part) { return std::uint16_t(std::max(part, 0)); });
}

}  // namespace

void setColourDialog(bool (*ask)(const std::string&, Colour&)) {
  askForColour = ask;
}

HostServices::HostServices(const colour::Conversion& colours) : colours_(colours) {
  host_.version = imagePluginVersion;
  // The way back from a plain function pointer to this object, which therefore must not move while
  // a plug-in holds the host.
  host_.inside = this;
  host_.advance = [](const PluginHost* host) {
    // Only filter runs set this; with a format plug-in it is empty and the call fails.
    const auto& advance = of(host).advance;
    return advance ? advance() : int(pluginFailed);
  };
  host_.setProgress = [](const PluginHost* host, int done, int total) {
    of(host).setProgress(done, total);
  };
  host_.isAborted = [](const PluginHost* host) {
    const Progress* const progress = of(host).progress;
    return int(progress && progress->isCancelled());
  };
  host_.allocate = [](const PluginHost* host, std::uint64_t bytes) {
    return of(host).allocate(bytes);
  };
  host_.release = [](const PluginHost* host, void* memory) { of(host).memory_.erase(memory); };
  host_.showPixels = [](const PluginHost* host, int mode, const PluginPixels* pixels,
                        std::uint32_t* picture) {
    return pixels && picture ? of(host).showPixels(mode, *pixels, picture) : int(pluginFailed);
  };
  host_.convertColour = [](const PluginHost* host, int from, int to, std::uint16_t* components) {
    if (!isSpace(from) || !isSpace(to) || !components) return int(pluginFailed);
    // The components are read into a colour before the result is written over them, so one array
    // serves for both.
    writeColour(colourOf(from, components), to, of(host).colours_, components);
    return int(pluginDone);
  };
  host_.chooseColour = [](const PluginHost* host, const char* title, int space,
                          std::uint16_t* components) {
    return of(host).chooseColour(title, space, components);
  };
}

HostServices& HostServices::of(const PluginHost* host) {
  return *static_cast<HostServices*>(host->inside);
}

void HostServices::setProgress(int done, int total) {
  if (!progress || total <= 0) return;
  // Scaled to the fixed number of steps, so half of any total is half of them. The product is
  // formed in size_t, where a large count doesn't overflow an int.
  const std::size_t now = std::size_t(std::clamp(done, 0, total)) * steps / std::size_t(total);
  // Only growth is passed on. A plug-in that starts counting again for a second pass adds nothing
  // until it gets beyond told_, and the unsigned difference can't wrap.
  if (now > told_) progress->advance(now - told_);
  told_ = std::max(told_, now);
}

void* HostServices::allocate(std::uint64_t bytes) {
  // At least one byte, so a request for none still gets an address of its own and null means only
  // that memory ran out. The brackets at the end fill it with zeros.
  auto* const memory = new (std::nothrow) char[std::max<std::uint64_t>(bytes, 1)]();
  if (memory) memory_.emplace(memory, memory);
  return memory;
}

int HostServices::showPixels(int mode, const PluginPixels& pixels, std::uint32_t* picture) const {
  const auto kind = kindOf(PluginMode(mode), 8);
  const PixelSize size{pixels.area.right - pixels.area.left, pixels.area.bottom - pixels.area.top};
  // Places in a palette can't be shown, since the call brings no colours for them.
  if (!kind || kind == raster::Kind::palette) return pluginWrongMode;
  if (!pixels.data || size.isEmpty()) return size.isEmpty() ? pluginDone : pluginFailed;
  auto image = raster::Builder::make(*kind, size);
  if (!image) return pluginOutOfMemory;
  PluginPixels all = pixels;
  // The picture made here is only as large as the piece, so the area moves to the corner: 40, 30
  // to 60, 50 becomes 0, 0 to 20, 20.
  all.area = {0, 0, size.width, size.height};
  all.firstPlane = 0;
  all.lastPlane = image->planes() - 1;
  all.step = 1;
  copyIn(all, Rows::of(*image, nullptr));
  std::ranges::copy(image->finish()->picture(0, colours_)->pixels, picture);
  return pluginDone;
}

int HostServices::chooseColour(const char* title, int space, std::uint16_t* components) const {
  if (!mayAsk || !askForColour || !isSpace(space) || !components) return pluginFailed;
  Colour colour = colourOf(space, components);
  // A cancelled dialog returns before anything is written, so the plug-in's components stay as
  // they were.
  if (!askForColour(title ? title : "", colour)) return pluginCancelled;
  writeColour(colour, space, colours_, components);
  return pluginDone;
}

}  // namespace plugins
