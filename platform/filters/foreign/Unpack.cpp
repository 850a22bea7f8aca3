#include "filters/foreign/Unpack.h"

#define ZLIB_CONST
#include <zlib.h>

#include <algorithm>
#include <cstdint>

namespace foreign {

std::string unpacked(std::string_view bytes, std::size_t longest) {
  constexpr int eitherHead = 32;
  z_stream stream{};
  std::string content;
  if (inflateInit2(&stream, MAX_WBITS + eitherHead) != Z_OK) return content;
  stream.next_in = reinterpret_cast<const Bytef*>(bytes.data());
  stream.avail_in = static_cast<uInt>(std::min<std::size_t>(bytes.size(), UINT32_MAX));
  std::size_t done = 0;
  for (int state = Z_OK; state == Z_OK && done < longest;) {
    content.resize(std::min(longest, std::max(2 * done, done + 3 * bytes.size() + 256)));
    stream.next_out = reinterpret_cast<Bytef*>(content.data() + done);
    stream.avail_out = static_cast<uInt>(content.size() - done);
    state = inflate(&stream, Z_NO_FLUSH);
    done = content.size() - stream.avail_out;
  }
  content.resize(done);
  inflateEnd(&stream);
  return content;
}

}  // namespace foreign
