// A sheet as it will come out of the printer, for the screen.
#pragma once

#include "print/PrintJob.h"
#include "raster/Image.h"

namespace print {

/// White paper, as large as fits into `room`. What comes of cancelled work is not whole.
raster::Picture pictureOf(const Job& job, const Sheet& sheet, PixelSize room, Progress& progress);

/// What one ink leaves on the sheet, in black on white.
struct PlatePicture {
  foreign::Plate plate;
  raster::Picture picture;
};
std::vector<PlatePicture> platePicturesOf(const Job& job, const Sheet& sheet, PixelSize room,
                                          Progress& progress);
/// All of them on one sheet, or a single one, as they will be printed.
raster::Picture pictureOf(const Job& job, const Sheet& sheet, PixelSize room,
                          const std::vector<PlatePicture>& plates);
raster::Picture pictureOf(const Job& job, const Sheet& sheet, const PlatePicture& plate);

}  // namespace print
