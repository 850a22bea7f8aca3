// The contents of pages without their compression.
#pragma once

#include <qpdf/QPDFObjectHandle.hh>
#include <string>

namespace foreign::pdf {

/// Pages of large drawings have one enormous stream, which the library would copy four times.
void appendContent(QPDFObjectHandle stream, std::string& content);

}  // namespace foreign::pdf
