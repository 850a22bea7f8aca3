#include "filters/foreign/pdf/Inflate.h"

#include <algorithm>
#include <qpdf/Buffer.hh>
#include <qpdf/Pl_String.hh>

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
    if (items.size() < 2) {
      copy.getDict().removeKey(key);
    } else {
      items.pop_back();
      copy.getDict().replaceKey(key, Object::newArray(items));
    }
  }
  return copy;
}

}  // namespace

std::string contentOf(Object stream) try {
  if (!stream.isStream()) return {};
  Object filter = stream.getDict().getKey("/Filter");
  const int count = filter.isArray() ? filter.getArrayNItems() : 1;
  if (filter.isArray() && count > 0) filter = filter.getArrayItem(count - 1);
  if (count > 1 && isOfPictures(filter)) return contentOf(withoutLastFilter(stream));

  // Several times quicker than the library.
  const bool isPlain = count == 1 && filter.isNameAndEquals("/FlateDecode") &&
                       stream.getDict().getKey("/DecodeParms").isNull();
  std::string content;
  // What the stream says of itself is believed as far as it does no harm.
  constexpr long long mostToReserve = 1 << 26;
  if (Object length = stream.getDict().getKey("/Length"); length.isInteger())
    content.reserve(std::size_t(std::clamp(length.getIntValue(), 0LL, mostToReserve)));
  Pl_String end("content", nullptr, content);
  const bool isRaw = isPlain || isOfPictures(filter);
  stream.pipeStreamData(&end, nullptr, 0, isRaw ? qpdf_dl_none : qpdf_dl_specialized, true);
  return isPlain ? unpacked(content) : content;
} catch (const std::exception&) {
  return {};
}

}  // namespace foreign::pdf
