#include "filters/foreign/Unpack.h"

#define ZLIB_CONST
#include <libdeflate.h>
#include <zlib.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>

namespace foreign {

namespace {

/// Takes a third of the time, but only sound contents, and only whole ones.
std::optional<std::string> wholeUnpacked(std::string_view bytes, std::size_t longest) {
  const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> unpacker(
      libdeflate_alloc_decompressor(), &libdeflate_free_decompressor);
  if (!unpacker) return std::nullopt;
  const auto unpack =
      isGzip(bytes) ? &libdeflate_gzip_decompress_ex : &libdeflate_zlib_decompress_ex;
  std::string content;
  // Nothing tells how long it is. Pages of drawings seldom shrink to less than a quarter.
  for (std::size_t room = 4 * bytes.size() + 256;; room *= 4) {
    content.resize(std::min(room, longest));
    std::size_t taken = 0, done = 0;
    const libdeflate_result result = unpack(unpacker.get(), bytes.data(), bytes.size(),
                                            content.data(), content.size(), &taken, &done);
    if (result == LIBDEFLATE_SUCCESS) {
      content.resize(done);
      return content;
    }
    if (result != LIBDEFLATE_INSUFFICIENT_SPACE || room >= longest) return std::nullopt;
  }
}

}  // namespace

std::string unpacked(std::string_view bytes, std::size_t longest) {
  if (longest == longestUnpacked) {
    if (auto whole = wholeUnpacked(bytes, longest)) return *std::move(whole);
  }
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

namespace {

/// The first one is there soon; with the later ones nobody has to wait for a thread to begin.
constexpr std::size_t firstPiece = 1 << 18;
/// For the rest of the piece before.
constexpr std::size_t roomBefore = 1 << 12;
constexpr std::size_t largestPiece = largePage - roomBefore;

}  // namespace

struct Unpacking::State {
  z_stream stream{};
  std::size_t done = 0;
  bool isOver = false;
  std::size_t size = firstPiece;

  std::size_t fill(char* to) {
    stream.next_out = reinterpret_cast<Bytef*>(to);
    stream.avail_out = static_cast<uInt>(size);
    int state = Z_OK;
    while (state == Z_OK && stream.avail_out > 0) state = inflate(&stream, Z_NO_FLUSH);
    const std::size_t count = size - stream.avail_out;
    size = std::min(2 * size, largestPiece);
    done += count;
    isOver = state != Z_OK || done >= longestUnpacked;
    return count;
  }
};

Unpacking::Unpacking(std::string_view bytes) : bytes_(bytes), state_(std::make_unique<State>()) {
  constexpr int eitherHead = 32;
  state_->isOver = inflateInit2(&state_->stream, MAX_WBITS + eitherHead) != Z_OK;
  state_->stream.next_in = reinterpret_cast<const Bytef*>(bytes_.data());
  state_->stream.avail_in = static_cast<uInt>(std::min<std::size_t>(bytes_.size(), UINT32_MAX));
  // The pieces are as good as their sum.
  inflateValidate(&state_->stream, 0);
  for (auto& piece : pieces_) piece.reset(static_cast<char*>(takeLargePage()));
  start();
}

Unpacking::~Unpacking() {
  if (next_.valid()) next_.wait();
  inflateEnd(&state_->stream);
}

void Unpacking::start() {
  if (state_->isOver) return;
  char* const to = pieces_[filled_].get() + roomBefore;
  next_ = std::async(std::launch::async, [this, to] { return state_->fill(to); });
}

std::string_view Unpacking::more(std::string_view rest) {
  if (!next_.valid()) return rest;
  const std::size_t count = next_.get();
  char* const piece = pieces_[filled_].get() + roomBefore;
  std::string_view longer;
  if (rest.size() <= roomBefore) {
    std::ranges::copy(rest, piece - rest.size());
    longer = {piece - rest.size(), rest.size() + count};
  } else {
    std::string joined;
    joined.reserve(rest.size() + count);
    joined.append(rest).append(piece, count);
    joined_ = std::move(joined);
    longer = joined_;
  }
  filled_ = 1 - filled_;
  start();
  return longer;
}

}  // namespace foreign
