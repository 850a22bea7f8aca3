// The gradients of PDF files.
#pragma once

#include <qpdf/QPDFObjectHandle.hh>

#include "filters/foreign/Composer.h"

namespace foreign::pdf {

/// Null for kinds that are no gradients, and for damaged ones.
std::shared_ptr<const Gradient> readShading(QPDFObjectHandle shading, QPDFObjectHandle resources,
                                            const Matrix& toPage);
/// Some gradients end where their last colours stand: cuts off what a shape has beyond.
void cutAtEnds(Clip& clip, QPDFObjectHandle shading, const Gradient& gradient, const Rect& shape);

}  // namespace foreign::pdf
