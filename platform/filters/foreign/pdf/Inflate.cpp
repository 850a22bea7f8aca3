#include "filters/foreign/pdf/Inflate.h"

#include <zlib.h>

#include <qpdf/Buffer.hh>

namespace foreign::pdf {

namespace {

/// Larger contents are damage, or were made to fill the memory.
constexpr std::size_t longest = std::size_t(2) << 30;

/// Whatever can be read of it, as everybody does with damaged files.
void inflateInto(std::string& content, unsigned char* bytes, std::size_t size) {
  z_stream stream{};
  if (inflateInit(&stream) != Z_OK) return;
  stream.next_in = bytes;
  stream.avail_in = static_cast<uInt>(std::min<std::size_t>(size, UINT32_MAX));
  std::size_t done = content.size();
  int state = Z_OK;
  while (state == Z_OK && done < longest) {
    if (content.size() == done) content.resize(done + std::max<std::size_t>(size * 3, 1 << 16));
    const std::size_t room = std::min<std::size_t>(content.size() - done, UINT32_MAX);
    stream.next_out = reinterpret_cast<Bytef*>(content.data() + done);
    stream.avail_out = static_cast<uInt>(room);
    state = inflate(&stream, Z_NO_FLUSH);
    done += room - stream.avail_out;
  }
  content.resize(done);
  inflateEnd(&stream);
}

}  // namespace

void appendContent(QPDFObjectHandle stream, std::string& content) {
  if (!stream.isStream()) return;
  QPDFObjectHandle dictionary = stream.getDict();
  QPDFObjectHandle filter = dictionary.getKey("/Filter");
  const bool isPlain = filter.isName() && filter.getName() == "/FlateDecode" &&
                       dictionary.getKey("/DecodeParms").isNull();
  const auto bytes = isPlain ? stream.getRawStreamData() : stream.getStreamData(qpdf_dl_all);
  if (isPlain) {
    inflateInto(content, bytes->getBuffer(), bytes->getSize());
  } else {
    content.append(reinterpret_cast<const char*>(bytes->getBuffer()), bytes->getSize());
  }
}

}  // namespace foreign::pdf
