// Colours that flow in several directions: between the corners of triangles and of curved patches,
// or as a function of the place says. No fill can hold them, so that they become pictures.
#pragma once

#include <qpdf/QPDFObjectHandle.hh>

#include "filters/foreign/Port.h"
#include "geometry/Segment.h"

namespace foreign::pdf {

/// Of the part that lies in the box on the page; without an image for damaged ones.
Picture pictureOfMesh(QPDFObjectHandle shading, QPDFObjectHandle resources, const Matrix& toPage,
                      const geometry::Box& seen);

}  // namespace foreign::pdf
