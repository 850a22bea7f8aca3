// What the streams of PDF files hold.
#pragma once

#include <optional>
#include <qpdf/QPDFObjectHandle.hh>
#include <string>
#include <string_view>

namespace foreign::pdf {

/// Whatever can be read of it: one damaged stream does not spoil the file. Pictures stay in their
/// own formats.
std::string contentOf(QPDFObjectHandle stream);

/// The packed bytes of a stream that is so large that it should be read while it is unpacked: those
/// in the file, where they stand there as they are, or else a copy in `room`.
std::optional<std::string_view> largePackedContentOf(QPDFObjectHandle stream, std::string_view file,
                                                     std::string& room);

}  // namespace foreign::pdf
