/*
 * Converts file times, and keeps streams as lists of pieces that each point into a shared source,
 * either a string in memory or an open file. Adding a piece copies no bytes; reading and writing
 * walk the pieces in order and fetch from a file only then. Lookups by path go down the maps of
 * nested storages and answer pointers into the tree.
 */
#include "com/Storage.h"

#include <algorithm>
#include <limits>

#include "base/Strings.h"
#include "names/texts/files.h"

namespace com {

namespace {

constexpr std::int64_t from1601To1970 = 116'444'736'000'000'000;

}  // namespace

// Times before 1601 have no number and become 0 too. One second after 1970 is 10'000'000 steps and
// gives 116'444'736'010'000'000.
std::uint64_t toNumber(FileTime time) {
  const std::int64_t steps = time.time_since_epoch().count();
  return steps == 0 || steps < -from1601To1970 ? 0 : std::uint64_t(steps) + from1601To1970;
}

FileTime fileTimeFrom(std::uint64_t number) {
  // Larger numbers do not fit the signed type, so they count as no time.
  if (number == 0 || number > std::uint64_t(std::numeric_limits<std::int64_t>::max())) return {};
  return FileTime(FileTime::duration(std::int64_t(number) - from1601To1970));
}

Stream::Stream(std::string bytes) {
  // Taken first, because the move below empties the string.
  const std::uint64_t size = bytes.size();
  add({std::make_shared<const Source>(std::move(bytes)), 0, size});
}

Stream::Stream(std::vector<std::string> pieces) {
  for (std::string& piece : pieces) {
    const std::uint64_t size = piece.size();
    add({std::make_shared<const Source>(std::move(piece)), 0, size});
  }
}

void Stream::add(const Piece& piece) {
  if (piece.size == 0) return;
  size_ += piece.size;
  if (!pieces_.empty()) {
    Piece& last = pieces_.back();
    // Neighbours in one source grow together: 512 bytes at 3072 and 512 at 3584 become one piece,
    // read in one go.
    if (last.source == piece.source && last.offset + last.size == piece.offset) {
      last.size += piece.size;
      return;
    }
  }
  pieces_.push_back(piece);
}

Outcome<std::string> Stream::read(std::uint64_t offset, std::size_t size) const {
  // Compared without adding offset and size, whose sum could overflow.
  if (offset > size_ || size > size_ - offset) {
    return Result::failure(texts::storageDamaged);
  }
  std::string bytes;
  for (const Piece& piece : pieces_) {
    if (bytes.size() == size) break;
    // From here the offset counts within the piece. With pieces of 100 and 50 bytes, read(90, 20)
    // takes 10 bytes from each.
    if (offset >= piece.size) {
      offset -= piece.size;
      continue;
    }
    const auto part = std::min<std::uint64_t>(piece.size - offset, size - bytes.size());
    if (const auto* memory = std::get_if<std::string>(piece.source.get())) {
      bytes.append(*memory, piece.offset + offset, part);
    } else {
      auto read = std::get<InputFile>(*piece.source).read(piece.offset + offset, part);
      if (!read) return read;
      // One piece held everything, so its bytes are passed on without a copy.
      if (part == size) return read;
      bytes += *read;
    }
    offset = 0;
  }
  return bytes;
}

Outcome<std::string> Stream::readAll(std::uint64_t limit) const {
  if (size_ > limit) return Result::failure(texts::storageTooLarge);
  return read(0, size_);
}

Result Stream::write(const Sink& sink) const {
  constexpr std::uint64_t atOnce = 1 << 20;
  for (const Piece& piece : pieces_) {
    if (const auto* memory = std::get_if<std::string>(piece.source.get())) {
      const auto part = std::string_view(*memory).substr(piece.offset, piece.size);
      if (const Result written = sink(part); !written) return written;
      continue;
    }
    const InputFile& file = std::get<InputFile>(*piece.source);
    for (std::uint64_t done = 0; done < piece.size; done += atOnce) {
      const auto part = file.read(piece.offset + done, std::min(atOnce, piece.size - done));
      if (!part) return part.result();
      if (const Result written = sink(*part); !written) return written;
    }
  }
  return {};
}

const Storage* Storage::storage(std::string_view path) const {
  const Storage* in = this;
  while (!path.empty()) {
    const auto found = in->storages.find(path.substr(0, path.find('/')));
    if (found == in->storages.end()) return nullptr;
    in = &found->second;
    // The last name has no slash behind it, hence the minimum.
    path.remove_prefix(std::min(path.size(), found->first.size() + 1));
  }
  return in;
}

const Stream* Storage::stream(std::string_view path) const {
  const std::size_t slash = path.rfind('/');
  const bool isDeep = slash != std::string_view::npos;
  const Storage* in = isDeep ? storage(path.substr(0, slash)) : this;
  if (!in) return nullptr;
  const auto found = in->streams.find(isDeep ? path.substr(slash + 1) : path);
  return found == in->streams.end() ? nullptr : &found->second;
}

}  // namespace com
