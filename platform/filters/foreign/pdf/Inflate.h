// What the streams of PDF files hold.
#pragma once

#include <optional>
#include <qpdf/QPDFObjectHandle.hh>
#include <string>

namespace foreign::pdf {

/// Whatever can be read of it: one damaged stream does not spoil the file. Pictures stay in their
/// own formats.
std::string contentOf(QPDFObjectHandle stream);

/// The packed bytes of a stream that is so large that it should be read while it is unpacked.
std::optional<std::string> largePackedContentOf(QPDFObjectHandle stream);

}  // namespace foreign::pdf
