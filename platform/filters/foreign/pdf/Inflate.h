// What the streams of PDF files hold.
#pragma once

#include <qpdf/QPDFObjectHandle.hh>
#include <string>

namespace foreign::pdf {

/// Whatever can be read of it: one damaged stream does not spoil the file. Pictures stay in their
/// own formats.
std::string contentOf(QPDFObjectHandle stream);

}  // namespace foreign::pdf
