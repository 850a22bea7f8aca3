// The gradients of PDF files.
#pragma once

#include <qpdf/QPDFObjectHandle.hh>

#include "filters/foreign/Port.h"

namespace foreign::pdf {

/// Null for kinds that are no gradients, and for damaged ones.
std::shared_ptr<const Gradient> readShading(QPDFObjectHandle shading, QPDFObjectHandle resources,
                                            const Matrix& toPage);

}  // namespace foreign::pdf
