// A sheet as it will come out of the printer, for the screen.
#pragma once

#include "print/PrintJob.h"
#include "raster/Image.h"

namespace print {

/// White paper, as large as fits into `room`. What comes of cancelled work is not whole.
raster::Picture pictureOf(const Job& job, const Sheet& sheet, PixelSize room, Progress& progress);

}  // namespace print
