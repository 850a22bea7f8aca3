/*
 * Gets the bytes of a PDF stream, with qpdf to find, decipher and decode them and unpacked() as a
 * quicker way for plain zlib. One entry gives the whole content; the other leaves large zlib
 * streams packed, so that the caller can unpack them while reading. Both look at /Filter to choose
 * a way, and both turn an exception of the library into an empty result, so callers need no try of
 * their own.
 */
#include "filters/foreign/pdf/Inflate.h"

#include <algorithm>
#include <qpdf/Buffer.hh>
#include <qpdf/Pl_String.hh>
#include <qpdf/QPDF.hh>

#include "filters/foreign/Unpack.h"

namespace foreign::pdf {

namespace {

using Object = QPDFObjectHandle;

bool isOfPictures(Object filter) {
  if (!filter.isName()) return false;
  const std::string name = filter.getName();
  return name == "/DCTDecode" || name == "/CCITTFaxDecode";
}

/// The library decodes all filters of a stream or none, so that it must not see a picture's.
Object withoutLastFilter(Object stream) {
  Object copy = stream.copyStream();
  for (const char* key : {"/Filter", "/DecodeParms"}) {
    Object list = stream.getDict().getKey(key);
    std::vector<Object> items = list.isArray() ? list.getArrayAsVector() : std::vector<Object>();
    // A lone name, a missing key or a list of one leaves nothing, so the key goes. [/FlateDecode
    // /DCTDecode] becomes [/FlateDecode], and a list of two parameters loses its last one too,
    // which keeps both lists in step.
    if (items.size() < 2) {
      copy.getDict().removeKey(key);
    } else {
      items.pop_back();
      copy.getDict().replaceKey(key, Object::newArray(items));
    }
  }
  return copy;
}

/// Whether zlib alone has packed it.
bool isPlain(Object stream) {
  Object filter = stream.getDict().getKey("/Filter");
  if (filter.isArray() && filter.getArrayNItems() == 1) filter = filter.getArrayItem(0);
  // Parameters, such as a predictor's, ask for more work after unpacking, so these streams stay
  // with the library.
  return filter.isNameAndEquals("/FlateDecode") && stream.getDict().getKey("/DecodeParms").isNull();
}

std::string piped(Object stream, qpdf_stream_decode_level_e decoded) {
  std::string content;
  // What the stream says of itself is believed as far as it does no harm.
  constexpr long long mostToReserve = 1 << 26;
  if (Object length = stream.getDict().getKey("/Length"); length.isInteger())
    content.reserve(std::size_t(std::clamp(length.getIntValue(), 0LL, mostToReserve)));
  Pl_String end("content", nullptr, content);
  stream.pipeStreamData(&end, nullptr, 0, decoded, true);
  return content;
}

/// Empty where the library has to look for it, or to decipher it.
std::string_view standingIn(std::string_view file, Object stream, std::size_t length) {
  const QPDF* const owner = stream.getOwningQPDF();
  // An unknown offset is negative and becomes 0. Nothing stands before it then, so the test for
  // the word below fails.
  const auto offset = static_cast<std::size_t>(std::max(0LL, stream.getParsedOffset()));
  // The offset is compared first, as the subtraction would otherwise wrap around.
  if (!owner || owner->isEncrypted() || offset > file.size() || length > file.size() - offset)
    return {};
  const std::string_view before = file.substr(0, offset);
  std::string_view after = file.substr(offset + length);
  after.remove_prefix(std::min(after.find_first_not_of("\r\n"), after.size()));
  const bool isWhole = (before.ends_with("stream\n") || before.ends_with("stream\r\n")) &&
                       after.starts_with("endstream");
  return isWhole ? file.substr(offset, length) : std::string_view();
}

}  // namespace

std::optional<std::string_view> largePackedContentOf(Object stream, std::string_view file,
                                                     std::string& room) try {
  constexpr long long large = 1 << 18;
  if (!stream.isStream() || !isPlain(stream)) return std::nullopt;
  Object length = stream.getDict().getKey("/Length");
  if (!length.isInteger() || length.getIntValue() < large) return std::nullopt;
  const std::string_view inPlace =
      standingIn(file, stream, static_cast<std::size_t>(length.getIntValue()));
  if (!inPlace.empty()) return inPlace;
  // The result looks into `room`, so the caller has to keep that as long as the result.
  return room = piped(stream, qpdf_dl_none);
} catch (const std::exception&) {
  return std::nullopt;
}

std::string contentOf(Object stream) try {
  if (!stream.isStream()) return {};
  Object filter = stream.getDict().getKey("/Filter");
  const int count = filter.isArray() ? filter.getArrayNItems() : 1;
  if (filter.isArray() && count > 0) filter = filter.getArrayItem(count - 1);
  // The copy has one filter fewer, so this ends: [/FlateDecode /DCTDecode] is unpacked once and
  // comes back as JPEG bytes.
  if (count > 1 && isOfPictures(filter)) return contentOf(withoutLastFilter(stream));

  // Several times quicker than the library.
  if (isPlain(stream)) return unpacked(piped(stream, qpdf_dl_none));
  return piped(stream, isOfPictures(filter) ? qpdf_dl_none : qpdf_dl_specialized);
} catch (const std::exception&) {
  return {};
}

}  // namespace foreign::pdf
