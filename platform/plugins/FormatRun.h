// Reads and writes image files with a format plug-in.
#pragma once

#include "base/Threads.h"
#include "plugins/ImagePlugins.h"

namespace plugins {

/// Whether the plug-in takes the file, which is open, at its beginning, for one of its format.
bool recognises(Loaded& plugin, int file);

/// The file is open, at its beginning.
Outcome<raster::ImagePtr> readWith(Loaded& plugin, int file, Progress& progress,
                                   const colour::Conversion& colours);
/// Lets the plug-in ask the user before he writes a file, in the thread of the windows.
/// `parameters` are those from the last time, and then the new ones.
Result askOptions(const Description& plugin, std::string& parameters,
                  const colour::Conversion& colours);
/// Success means that the plug-in has written all of the picture.
Result writeWith(const Description& plugin, const raster::Image& image, int file,
                 Progress& progress, const colour::Conversion& colours,
                 const std::string& parameters = {});

}  // namespace plugins
