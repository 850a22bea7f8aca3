/*
 * Packs named pieces of a drawing into one stream and takes them out again. A chunk is finished
 * once constructed: header and body stand in one string, just as the file holds them. joined()
 * puts a start before the chunks, and a table chunk and an end behind them. open() goes the other
 * way: it checks the start, finds the table through the end and turns it into entries. keep()
 * checks a chunk against its entry, and read() builds on that to unpack the content.
 */
#include "filters/Chunks.h"

#include <zlib.h>
#include <zstd.h>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Wire.h"
#include "names/texts/drawing.h"

namespace filters {
namespace {

// A mark that no text file has, and that breaks when line ends are changed on the way.
constexpr std::string_view mark = "\x89PLX\r\n\x1A\n";
/// Files of a greater one can't be read at all. What only adds to a drawing does not need one.
constexpr std::uint32_t formatVersion = 1;

constexpr std::size_t startSize = 16;
// Name at 0, codec at 4, stored size at 8, unpacked size at 16, four zero bytes at 24, checksum at
// 28. The reading functions use these offsets as plain numbers, so both sides have to change
// together.
constexpr std::size_t headerSize = 32;
constexpr std::size_t endSize = 16;
constexpr std::string_view tableName = "TABL";
constexpr std::string_view endMark = "PLXE";

enum Codec : std::uint32_t { plain = 0, zstd = 1 };
constexpr int quickLevel = 1;
constexpr int tightLevel = 12;

std::uint32_t checksum(std::string_view bytes, std::uint32_t before = 0) {
  return static_cast<std::uint32_t>(
      ::crc32_z(before, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

/// Of a whole chunk without the place of the checksum itself.
std::uint32_t checksumOf(std::string_view chunk) {
  // The checksum of the first 28 bytes is carried on over the body. The chunk has to be at least
  // as long as its header, or substr throws.
  return checksum(chunk.substr(headerSize), checksum(chunk.substr(0, headerSize - 4)));
}

Result damaged() {
  return Result::failure(texts::drawingDamaged);
}

}  // namespace

Chunk::Chunk(std::string_view name, std::string_view content, std::uint64_t page,
             std::uint32_t count, Packing packing)
    : page_(page), count_(count) {
  bytes_.resize(headerSize + ::ZSTD_compressBound(content.size()));
  std::size_t size =
      packing == Packing::none
          ? content.size()
          : ::ZSTD_compress(bytes_.data() + headerSize, bytes_.size() - headerSize, content.data(),
                            content.size(), packing == Packing::tight ? tightLevel : quickLevel);
  // False without packing, where both sizes are equal, for empty content, and when zstd fails. The
  // content is then stored plain.
  const bool isSmaller = !::ZSTD_isError(size) && size < content.size();
  if (!isSmaller) {
    content.copy(bytes_.data() + headerSize, content.size());
    size = content.size();
  }
  bytes_.resize(headerSize + size);
  bytes_.shrink_to_fit();

  std::string header(name);
  appendNumber<std::uint32_t>(header, isSmaller ? zstd : plain);
  appendNumber<std::uint64_t>(header, size);
  appendNumber<std::uint64_t>(header, content.size());
  appendNumber<std::uint32_t>(header, 0);
  const std::string_view body = std::string_view(bytes_).substr(headerSize);
  appendNumber(header, checksum(body, checksum(header)));
  header.copy(bytes_.data(), headerSize);
}

com::Stream joined(std::vector<Chunk> chunks) {
  std::vector<std::string> pieces;
  std::string start(mark);
  appendNumber(start, formatVersion);
  appendNumber(start, checksum(start));
  pieces.push_back(std::move(start));

  wire::Writer table;
  for (Chunk& chunk : chunks) {
    table.message(1, [&] {
      table.text(1, chunk.name());
      // Taken before the bytes are moved away below. No offset is written, since open() adds up
      // these sizes.
      table.integer(2, static_cast<std::int64_t>(chunk.bytes_.size()));
      if (chunk.page_ != 0) table.integer(3, static_cast<std::int64_t>(chunk.page_));
      if (chunk.count_ != 0) table.integer(4, chunk.count_);
    });
    pieces.push_back(std::move(chunk.bytes_));
  }
  const Chunk last(tableName, table.bytes());
  std::string end(endMark);
  appendNumber<std::uint64_t>(end, last.bytes_.size());
  appendNumber(end, checksum(end));
  pieces.push_back(last.bytes_ + end);
  return com::Stream(std::move(pieces));
}

bool isRowOfChunks(const com::Stream& stream) {
  const auto start = stream.size() < mark.size() ? std::string() : stream.read(0, mark.size());
  return start && *start == mark;
}

Outcome<ChunkReader> ChunkReader::open(com::Stream stream) {
  // The smallest row has 16 + 32 + 16 = 64 bytes: the start, the header of a table and the end.
  if (stream.size() < startSize + headerSize + endSize) return damaged();
  const auto start = stream.read(0, startSize);
  if (!start) return start.result();
  if (!start->starts_with(mark) ||
      numberAt<std::uint32_t>(*start, 12) != checksum(std::string_view(*start).substr(0, 12))) {
    return damaged();
  }
  // Compared after the checksum, so that a damaged version number is reported as damage and not as
  // a newer file.
  if (numberAt<std::uint32_t>(*start, 8) > formatVersion) {
    return Result::failure(texts::drawingNewer);
  }

  const std::uint64_t endOffset = stream.size() - endSize;
  const auto end = stream.read(endOffset, endSize);
  if (!end) return end.result();
  const auto tableSize = numberAt<std::uint64_t>(*end, 4);
  if (!end->starts_with(endMark) ||
      numberAt<std::uint32_t>(*end, 12) != checksum(std::string_view(*end).substr(0, 12)) ||
      tableSize < headerSize || tableSize > endOffset - startSize) {
    return damaged();
  }

  ChunkReader reader;
  reader.stream_ = std::move(stream);
  // The table is not listed in itself, so an entry is made up for it, with which read() checks and
  // unpacks it like other chunks.
  const Entry table{std::string(tableName), 0, 0, endOffset - tableSize, tableSize};
  // An entry takes 8 bytes at least and a chunk 32, so the table can't be longer than the stream.
  Allowance memory(reader.stream_.size());
  const auto content = reader.read(table, memory);
  if (!content) return content.result();

  std::uint64_t offset = startSize;
  wire::Reader in(*content);
  while (in.next()) {
    if (in.field() != 1) continue;
    Entry entry;
    entry.offset = offset;
    wire::Reader fields(in.bytes());
    while (fields.next()) {
      switch (fields.field()) {
        case 1:
          entry.name = fields.bytes();
          break;
        case 2:
          entry.size = fields.integer<std::uint64_t>();
          break;
        case 3:
          entry.page = fields.integer<std::uint64_t>();
          break;
        case 4:
          entry.count = fields.integer<std::uint32_t>();
          break;
      }
    }
    // The offset never passes the table's, so neither the subtraction nor the sum below can wrap
    // around. With the table at 100 and the offset at 56, a size of 44 is accepted and 45 is
    // damage.
    if (!fields.ok() || entry.name.size() != 4 || entry.size < headerSize ||
        entry.size > table.offset - offset) {
      return damaged();
    }
    offset += entry.size;
    reader.entries_.push_back(std::move(entry));
  }
  // The chunks have to fill the space between start and table without a gap.
  if (!in.ok() || offset != table.offset) return damaged();
  return reader;
}

std::uint64_t ChunkReader::unpackedSize() const {
  std::uint64_t size = 0;
  for (const Entry& entry : entries_) {
    const auto header = stream_.read(entry.offset, headerSize);
    // A header that can't be read adds nothing, so the sum is no more than an estimate.
    if (header) size += headerSize + numberAt<std::uint64_t>(*header, 16);
  }
  return size;
}

Outcome<Chunk> ChunkReader::keep(const Entry& entry) const {
  auto bytes = stream_.read(entry.offset, entry.size);
  if (!bytes) return bytes.result();
  if (!bytes->starts_with(entry.name) ||
      numberAt<std::uint64_t>(*bytes, 8) != entry.size - headerSize ||
      numberAt<std::uint32_t>(*bytes, 28) != checksumOf(*bytes)) {
    return damaged();
  }
  Chunk chunk;
  chunk.bytes_ = *std::move(bytes);
  // Page and count stand in the table alone, not in the chunk's bytes.
  chunk.page_ = entry.page;
  chunk.count_ = entry.count;
  return chunk;
}

Outcome<std::string> ChunkReader::read(const Entry& entry, Allowance& memory) const {
  const auto chunk = keep(entry);
  if (!chunk) return chunk.result();
  const std::string_view stored = std::string_view(chunk->bytes_).substr(headerSize);
  const auto size = numberAt<std::uint64_t>(chunk->bytes_, 16);
  // Taken before the content is allocated, and not given back when unpacking fails.
  if (!memory.take(size)) return Result::failure(texts::drawingTooLarge);
  const auto codec = numberAt<std::uint32_t>(chunk->bytes_, 4);
  if (codec == plain && size == stored.size()) return std::string(stored);
  // The zstd frame has to name the same size as the header, by which the buffer is made. A plain
  // chunk whose two sizes differ ends here too.
  if (codec != zstd || ::ZSTD_getFrameContentSize(stored.data(), stored.size()) != size) {
    return damaged();
  }
  std::string content(size, '\0');
  const std::size_t read =
      ::ZSTD_decompress(content.data(), content.size(), stored.data(), stored.size());
  if (::ZSTD_isError(read) || read != size) return damaged();
  return content;
}

}  // namespace filters
