// Pictures of PDF files as images.
#pragma once

#include <qpdf/QPDFObjectHandle.hh>

#include "base/Result.h"
#include "filters/foreign/pdf/ColourSpace.h"
#include "raster/Image.h"

namespace foreign::pdf {

/// `stencil` is the colour with which pictures are painted that are only a shape.
Outcome<raster::ImagePtr> readPicture(QPDFObjectHandle stream, QPDFObjectHandle resources,
                                      const colour::Colour& stencil, int depth = 0);

}  // namespace foreign::pdf
