// Moves samples between pictures and the memory of plug-ins, in whichever order these want them.
#pragma once

#include <functional>

#include "plugins/ImagePlugin.h"
#include "raster/Builder.h"

namespace plugins {

PluginPicture described(const raster::Image& image);

/// Where a picture's bytes are, so that the same code reads and writes.
struct Rows {
  raster::Kind kind;
  PixelSize size;
  int planes;
  std::function<std::uint8_t*(int y)> row;
  /// The samples of the plane behind the picture's own; null for none.
  std::function<std::uint8_t*(int y)> alpha = {};

  /// Only to be read from.
  static Rows of(const raster::Image& image);
  static Rows of(raster::Builder& image, raster::Builder* alpha);
};

/// Whether it asks for anything, and for what there can be.
bool isEmpty(const PluginArea& area);
bool isPossible(const PluginPixels& pixels, int planes);

/// Says how many bytes the wanted pixels take, and how they lie there. Nothing for too many.
std::optional<std::size_t> layOut(PluginPixels& pixels, int bitsPerSample);

/// Beyond its edges a picture goes on as it ends.
void copyOut(const Rows& from, const PluginPixels& to);
/// What lies beyond the edges is left out.
void copyIn(const PluginPixels& from, const Rows& to);

}  // namespace plugins
