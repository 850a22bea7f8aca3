/*
 * Reads a compound file into a tree of storages whose streams are only lists of places in the
 * source. The header leads to the sector table, the table to the directory and to the small
 * sectors, and the directory entries to the storages and streams; each step needs the ones before
 * it. Flags for used sectors and seen entries are shared by the whole reading, so nothing can
 * belong to two owners and no chain can run in a circle. Whatever does not fit throws Damage,
 * which open() turns into a failed outcome.
 */
#include <algorithm>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/CompoundFile.h"
#include "com/Storage.h"
#include "names/texts/files.h"

namespace com {

using namespace compound;

namespace {

// Limits the recursion of storage(), so that deeply nested storages cannot use up the call stack.
constexpr int deepest = 64;

/// Thrown inside of this file when something does not fit.
struct Damage {
  // Most checks throw this default; a foreign file or a failed read brings its own reason.
  Result reason = Result::failure(texts::storageDamaged);
};

}  // namespace

class StorageReader {
 public:
  static Outcome<Storage> open(Stream::Source source, std::uint64_t size) {
    try {
      return StorageReader(std::move(source), size).read();
    } catch (const Damage& damage) {
      return damage.reason;
    }
  }

 private:
  StorageReader(Stream::Source source, std::uint64_t size)
      : source_(std::make_shared<const Stream::Source>(std::move(source))) {
    // The whole file is one piece. Streams in the finished tree hold source_ as well, so it
    // outlives the reader.
    file_.add({source_, 0, size});
  }

  Storage read() {
    if (file_.size() < headerSize) throw Damage{Result::failure(texts::storageForeign)};
    const std::string header = bytesOf(file_, 0, headerSize);
    if (!header.starts_with(signature)) {
      throw Damage{Result::failure(texts::storageForeign)};
    }
    shift_ = numberAt<std::uint16_t>(header, 30);
    // Sectors have 512 or 4096 bytes. Later arithmetic relies on the small sizes being the
    // constants, so other values are refused here.
    if ((shift_ != 9 && shift_ != 12) || numberAt<std::uint16_t>(header, 32) != smallShift ||
        numberAt<std::uint32_t>(header, 56) != smallLimit) {
      throw Damage{};
    }
    // As many as the tables speak of, so that a huge empty file costs nothing. A cut last one
    // counts: its rest is unused.
    const std::uint64_t tables = numberAt<std::uint32_t>(header, 44);
    // One table sector of 512 bytes describes 128 sectors. In a file of 10'000 bytes the shift
    // gives 19, which admits sectors 0 to 18; the last begins at 9728 and has only 272 bytes.
    used_.resize(std::min(file_.size() >> shift_, tables << (shift_ - 2)));

    // Comes before the first chain(), which follows next_.
    readTable(header);
    const Stream directory = chain(numberAt<std::uint32_t>(header, 48), unknownSize);
    entries_ = bytesOf(directory, 0, directory.size());
    seen_.resize(entries_.size() / entrySize);
    const std::uint32_t smallTableStart = numberAt<std::uint32_t>(header, 60);
    const std::uint32_t smallTableSectors = numberAt<std::uint32_t>(header, 64);
    if (smallTableSectors > 0) {
      const Stream small = chain(smallTableStart, unknownSize);
      smallNext_ = numbersOf(bytesOf(small, 0, small.size()));
    }
    // The emptiness test comes first, since kindOf(0) reads the first entry.
    if (seen_.empty() || kindOf(0) != Kind::root) throw Damage{};
    // The root's own start and size describe the stream in which all small sectors lie.
    smallSectors_ = chain(startOf(0), sizeOf(0));
    smallUsed_.resize(smallNext_.size());
    // No storage may name the root as its child.
    seen_[0] = true;
    return storage(0, 0);
  }

  static constexpr std::uint64_t unknownSize = ~std::uint64_t(0);

  // Turns a failed read into Damage, so that the callers need not check outcomes.
  static std::string bytesOf(const Stream& stream, std::uint64_t offset, std::size_t size) {
    auto bytes = stream.read(offset, size);
    if (!bytes) throw Damage{bytes.result()};
    return *std::move(bytes);
  }

  static std::vector<std::uint32_t> numbersOf(std::string_view bytes) {
    std::vector<std::uint32_t> numbers(bytes.size() / 4);
    for (std::size_t i = 0; i < numbers.size(); ++i) {
      numbers[i] = numberAt<std::uint32_t>(bytes, 4 * i);
    }
    return numbers;
  }

  /// Adds a sector to a stream. That none may be added twice also ends every circle.
  void take(std::uint32_t sector, Stream& to, std::uint64_t size) {
    if (sector >= used_.size() || used_[sector]) throw Damage{};
    used_[sector] = true;
    // The header fills the place of one sector, so sector 0 begins at 512 or 4096.
    const std::uint64_t offset = (std::uint64_t(sector) + 1) << shift_;
    if (offset > file_.size() || size > file_.size() - offset) throw Damage{};
    to.add({source_, offset, size});
  }

  // Collects the sectors of the table, whose numbers stand first in the header from byte 76 on and
  // then in a chain of further sectors. The sectors of both kinds go through take(), so streams
  // cannot claim them later.
  void readTable(const std::string& header) {
    Stream table;
    const std::uint64_t sectorSize = std::uint64_t(1) << shift_;
    std::uint32_t missing = numberAt<std::uint32_t>(header, 44);
    const auto takeAll = [&](std::string_view numbers) {
      for (const std::uint32_t sector : numbersOf(numbers)) {
        if (missing == 0) return;
        take(sector, table, sectorSize);
        --missing;
      }
    };
    takeAll(std::string_view(header).substr(76));
    std::uint32_t next = numberAt<std::uint32_t>(header, 68);
    while (missing > 0) {
      Stream more;
      take(next, more, sectorSize);
      const std::string numbers = bytesOf(more, 0, sectorSize);
      // The last four bytes are no table sector but the link to the next sector of this kind.
      takeAll(std::string_view(numbers).substr(0, sectorSize - 4));
      next = numberAt<std::uint32_t>(numbers, sectorSize - 4);
    }
    next_ = numbersOf(bytesOf(table, 0, table.size()));
  }

  /// The sectors from a first one on, cut to the size of the stream.
  Stream chain(std::uint32_t sector, std::uint64_t size) {
    Stream stream;
    const std::uint64_t sectorSize = std::uint64_t(1) << shift_;
    // With a known size the bytes decide, and the end mark is not awaited: 5000 bytes take ten
    // sectors of 512, the last cut to 392. With unknownSize only the end mark stops the loop.
    while (stream.size() < size && !(size == unknownSize && sector == end)) {
      take(sector, stream, std::min(sectorSize, size - stream.size()));
      if (sector >= next_.size()) throw Damage{};
      sector = next_[sector];
    }
    return stream;
  }

  // Works like chain(), but with its own table and flags, and with offsets that count within
  // smallSectors_. An empty stream never enters the loop, so its start is not looked at.
  Stream smallChain(std::uint32_t sector, std::uint64_t size) {
    Stream stream;
    while (stream.size() < size) {
      if (sector >= smallNext_.size() || smallUsed_[sector]) throw Damage{};
      smallUsed_[sector] = true;
      const std::uint64_t offset = std::uint64_t(sector) << smallShift;
      const auto part = std::min<std::uint64_t>(1 << smallShift, size - stream.size());
      // Also makes sure that pieceAt() finds a piece for the offset.
      if (offset > smallSectors_.size() || part > smallSectors_.size() - offset) throw Damage{};
      stream.add(pieceAt(offset, part));
      sector = smallNext_[sector];
    }
    return stream;
  }

  /// Where a part of the small sectors lies in the file: never in two pieces, since their size
  /// divides that of the large ones.
  Stream::Piece pieceAt(std::uint64_t offset, std::uint64_t size) {
    // Filled at the first call; smallSectors_ does not change after that.
    if (smallEnds_.empty()) {
      std::uint64_t pieceEnd = 0;
      for (const Stream::Piece& piece : smallSectors_.pieces_) {
        smallEnds_.push_back(pieceEnd += piece.size);
      }
    }
    // The first end beyond the offset marks the piece. With pieces of 1024 and 512 bytes the ends
    // are 1024 and 1536; offset 1088 falls in the second, 64 bytes after its start, and offset
    // 1024 is its first byte.
    const auto found = std::ranges::upper_bound(smallEnds_, offset) - smallEnds_.begin();
    const Stream::Piece& piece = smallSectors_.pieces_[static_cast<std::size_t>(found)];
    const std::uint64_t start = smallEnds_[static_cast<std::size_t>(found)] - piece.size;
    return {source_, piece.offset + offset - start, size};
  }

  template <class Number>
  Number field(std::uint32_t entry, std::size_t at) const {
    return numberAt<Number>(entries_, std::size_t(entry) * entrySize + at);
  }
  // The byte may be no known kind; storage() refuses such entries.
  Kind kindOf(std::uint32_t entry) const { return Kind(field<std::uint8_t>(entry, 66)); }
  std::uint32_t startOf(std::uint32_t entry) const { return field<std::uint32_t>(entry, 116); }
  std::uint64_t sizeOf(std::uint32_t entry) const {
    // Old files have anything in the upper half.
    return shift_ == 9 ? field<std::uint32_t>(entry, 120) : field<std::uint64_t>(entry, 120);
  }

  std::string nameOf(std::uint32_t entry) const {
    const std::size_t length = field<std::uint16_t>(entry, 64);
    // The length counts bytes and includes the closing zero: "AB" has 6. Below 4 the name would be
    // empty.
    if (length < 4 || length > 2 * (longestName + 1) || length % 2 != 0) throw Damage{};
    std::u16string name;
    for (std::size_t i = 0; i < length - 2; i += 2) {
      name += static_cast<char16_t>(field<std::uint16_t>(entry, i));
    }
    if (!isName(name)) throw Damage{};
    return toUtf8(name);
  }

  // Reads one storage with all below it. Siblings wait in a list and only inner storages recurse,
  // so a long row of siblings needs no deep stack. The order and colours of the sibling tree are
  // not checked.
  Storage storage(std::uint32_t entry, int depth) {
    if (depth > deepest) throw Damage{};
    Storage storage;
    storage.classId.data1 = field<std::uint32_t>(entry, 80);
    storage.classId.data2 = field<std::uint16_t>(entry, 84);
    storage.classId.data3 = field<std::uint16_t>(entry, 86);
    for (std::size_t i = 0; i < 8; ++i) {
      storage.classId.data4[i] = field<std::uint8_t>(entry, 88 + i);
    }
    storage.created = fileTimeFrom(field<std::uint64_t>(entry, 100));
    storage.modified = fileTimeFrom(field<std::uint64_t>(entry, 108));

    // The entries of a storage are a tree of their own: each names two others beside it.
    std::vector<std::uint32_t> waiting{field<std::uint32_t>(entry, 76)};
    while (!waiting.empty()) {
      const std::uint32_t child = waiting.back();
      waiting.pop_back();
      if (child == none) continue;
      // An entry reached twice would mean a circle or two parents.
      if (child >= seen_.size() || seen_[child]) throw Damage{};
      seen_[child] = true;
      waiting.push_back(field<std::uint32_t>(child, 68));
      waiting.push_back(field<std::uint32_t>(child, 72));

      std::string name = nameOf(child);
      // The maps would silently drop a second entry of the same name.
      if (storage.streams.contains(name) || storage.storages.contains(name)) throw Damage{};
      if (kindOf(child) == Kind::storage) {
        storage.storages.emplace(std::move(name), this->storage(child, depth + 1));
      } else if (kindOf(child) == Kind::stream) {
        const std::uint64_t size = sizeOf(child);
        // A stream of exactly smallLimit bytes already lies in the large sectors.
        storage.streams.emplace(std::move(name), size < smallLimit
                                                     ? smallChain(startOf(child), size)
                                                     : chain(startOf(child), size));
      } else {
        throw Damage{};
      }
    }
    return storage;
  }

  std::shared_ptr<const Stream::Source> source_;
  Stream file_;
  unsigned shift_ = 0;
  // For each sector the number of the one that follows it in its chain.
  std::vector<std::uint32_t> next_;
  std::vector<bool> used_;
  std::vector<std::uint32_t> smallNext_;
  std::vector<bool> smallUsed_;
  Stream smallSectors_;
  std::vector<std::uint64_t> smallEnds_;  // of its pieces
  // The whole directory in memory; field() picks numbers from it by entry and offset.
  std::string entries_;
  std::vector<bool> seen_;
};

Outcome<Storage> Storage::open(InputFile file) {
  // Asked before the move, which hands the file over.
  const std::uint64_t size = file.size();
  return StorageReader::open(std::move(file), size);
}

Outcome<Storage> Storage::open(std::string bytes) {
  const std::uint64_t size = bytes.size();
  return StorageReader::open(std::move(bytes), size);
}

}  // namespace com
