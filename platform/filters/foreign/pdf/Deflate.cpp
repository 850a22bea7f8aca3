#include <zlib.h>

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "base/Threads.h"
#include "filters/foreign/pdf/File.h"

namespace foreign::pdf {

namespace {

constexpr std::size_t pieceSize = 1 << 19;
// Better ones take thrice as long for a tenth less.
constexpr int level = 2;

/// Raw blocks that can follow each other; only the last piece ends the stream.
std::string deflatedPiece(std::string_view bytes, bool isLast) {
  z_stream stream{};
  if (deflateInit2(&stream, level, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw std::bad_alloc();
  }
  std::string result(deflateBound(&stream, static_cast<uLong>(bytes.size())) + 16, '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = static_cast<uInt>(bytes.size());
  stream.next_out = reinterpret_cast<Bytef*>(result.data());
  stream.avail_out = static_cast<uInt>(result.size());
  deflate(&stream, isLast ? Z_FINISH : Z_FULL_FLUSH);
  result.resize(stream.total_out);
  deflateEnd(&stream);
  return result;
}

}  // namespace

std::string deflated(std::string_view bytes) {
  const std::size_t count = std::max<std::size_t>(1, (bytes.size() + pieceSize - 1) / pieceSize);
  std::vector<std::string> pieces(count);
  std::vector<uLong> sums(count);
  parallelFor(count, [&](std::size_t i) {
    const std::string_view piece = bytes.substr(i * pieceSize, pieceSize);
    pieces[i] = deflatedPiece(piece, i + 1 == count);
    sums[i] =
        adler32(1, reinterpret_cast<const Bytef*>(piece.data()), static_cast<uInt>(piece.size()));
  });
  std::string result = "\x78\x01";
  uLong sum = 1;
  for (std::size_t i = 0; i < count; ++i) {
    result += pieces[i];
    const std::size_t size = std::min(pieceSize, bytes.size() - i * pieceSize);
    sum = adler32_combine(sum, sums[i], static_cast<z_off_t>(size));
  }
  for (int shift = 24; shift >= 0; shift -= 8) result += static_cast<char>(sum >> shift);
  return result;
}

}  // namespace foreign::pdf
