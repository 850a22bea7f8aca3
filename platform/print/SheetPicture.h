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
/// Of these plates the one with this number, as it will be printed, or all on one sheet.
raster::Picture pictureOf(const Job& job, const std::vector<PlatePicture>& plates,
                          std::optional<std::size_t> one = {});

}  // namespace print
