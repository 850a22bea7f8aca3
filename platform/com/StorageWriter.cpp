/*
 * Writes a tree of storages as a compound file in a single forward pass. The constructor of Layout
 * flattens the tree into a row of entries, numbers the small sectors and then gives every part its
 * sectors, so that header and tables can be written before the data they point to. Writing builds
 * the header, tables, directory and short streams in one string and then passes the long streams
 * on one by one. Numbering and writing both go through the entries in the same order, and this
 * must stay so, or the tables would point to the wrong data.
 */
#include <algorithm>
#include <bit>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/CompoundFile.h"
#include "com/Storage.h"
#include "names/texts/files.h"

namespace com {

using namespace compound;

namespace {

// One directory entry. The links are indexes into the row of entries; storage and stream point
// into the caller's tree, which must stay unchanged while the layout is in use. A stream entry has
// only stream set, the root and the storages only storage.
struct Entry {
  std::u16string name;
  std::u16string sortedName{};
  Kind kind = Kind::stream;
  const Storage* storage = nullptr;
  const Stream* stream = nullptr;
  std::uint32_t left = none;
  std::uint32_t right = none;
  std::uint32_t child = none;
  bool isRed = false;
  std::uint32_t start = 0;
  std::uint64_t size = 0;
};

/// Names are ordered by length first, and letters without regard to case.
std::u16string sorted(const std::u16string& name) {
  std::u16string upper = name;
  for (char16_t& unit : upper) {
    const std::u16string changed = toUtf16(toUpper(toUtf8({&unit, 1})));
    // A unit changes only if its capital is a single unit too, so the length stays the same.
    // Halves of surrogate pairs are left alone.
    if (changed.size() == 1 && (unit < 0xD800 || unit > 0xDFFF)) unit = changed[0];
  }
  return upper;
}

// Answers the number of units, not of bytes: 1000 bytes in units of 512 give 2, and 0 bytes give
// 0.
std::uint64_t roundedUp(std::uint64_t size, std::uint64_t unit) {
  return (size + unit - 1) / unit;
}

/// Knows the place of everything before the first byte is written.
class Layout {
 public:
  explicit Layout(const Storage& root) {
    entries_.push_back({.name = u"Root Entry", .kind = Kind::root, .storage = &root});
    addChildren(0);
    // Small sectors are numbered on their own, independent of the sector size, so this is done
    // once and before place(), which needs their count. Streams of 100, 0 and 64 bytes start at 0,
    // at the end mark and at 2.
    for (Entry& entry : entries_) {
      if (!entry.stream || entry.size >= smallLimit) continue;
      entry.start = entry.size == 0 ? end : smallCount_;
      smallCount_ += static_cast<std::uint32_t>(roundedUp(entry.size, 1 << smallShift));
    }

    // Small sectors are for files that every reader of such files knows; they end at 2 GB.
    shift_ = 9;
    place();
    // Larger sectors change every count and start, so everything is placed anew.
    if (size() >= std::uint64_t(1) << 31) {
      shift_ = 12;
      place();
    }
  }

  const Result& result() const { return result_; }
  // The one added is the header, which is padded to a whole sector.
  std::uint64_t size() const { return (std::uint64_t(sectorCount_) + 1) << shift_; }

  Result write(const Sink& sink) const {
    std::string front = header();
    // Exactly the sectors before the first long stream, and the header.
    front.reserve((std::size_t(firstStream_) + 1) << shift_);
    appendTables(front);
    appendEntries(front);
    // Short streams are read before the sink gets its first byte, so a failure here leaves nothing
    // half written.
    if (const Result read = appendSmall(front); !read) return read;
    if (const Result written = sink(front); !written) return written;
    for (const Entry& entry : entries_) {
      if (!entry.stream || entry.size < smallLimit) continue;
      if (const Result written = entry.stream->write(sink); !written) return written;
      // Fills the last sector: after 5000 bytes in sectors of 512 come 120 zeros, after 5120 none.
      // The size is at least smallLimit here, so subtracting one cannot wrap.
      const std::string rest(sectorSize() - 1 - (entry.size - 1) % sectorSize(), '\0');
      if (rest.empty()) continue;
      if (const Result written = sink(rest); !written) return written;
    }
    return {};
  }

 private:
  std::uint64_t sectorSize() const { return std::uint64_t(1) << shift_; }
  std::uint32_t sectorsFor(std::uint64_t size) const {
    return static_cast<std::uint32_t>(roundedUp(size, sectorSize()));
  }

  // Appends the children of one storage as a sorted block, links them as a tree and then does the
  // same for each inner storage. The first bad name ends the work and is kept in result_.
  void addChildren(std::size_t parent) {
    // Refers to the caller's storage and not to the entry, because entries_ moves its elements
    // when it grows.
    const Storage& storage = *entries_[parent].storage;
    std::vector<Entry> children;
    for (const auto& [name, stream] : storage.streams) {
      children.push_back({.name = toUtf16(name), .stream = &stream, .size = stream.size()});
    }
    for (const auto& [name, inner] : storage.storages) {
      children.push_back({.name = toUtf16(name), .kind = Kind::storage, .storage = &inner});
    }
    for (Entry& child : children) child.sortedName = sorted(child.name);
    std::ranges::sort(children, [](const Entry& a, const Entry& b) {
      return std::pair(a.name.size(), std::ref(a.sortedName).get()) <
             std::pair(b.name.size(), std::ref(b.sortedName).get());
    });
    for (std::size_t i = 0; i < children.size(); ++i) {
      // Equal names are neighbours after sorting. "Data" and "DATA" are two keys in the map but
      // one name in the file, so they are refused.
      const bool isTaken = i > 0 && children[i].sortedName == children[i - 1].sortedName;
      if (isName(children[i].name) && !isTaken) continue;
      const std::string pattern = loadString(texts::storageBadName);
      result_ = Result::failure(filled(pattern, {toUtf8(children[i].name)}));
      return;
    }

    const auto first = static_cast<std::uint32_t>(entries_.size());
    const auto count = static_cast<std::uint32_t>(children.size());
    std::ranges::move(children, std::back_inserter(entries_));
    // The levels that are full are black, and what is left below them red.
    const int fullLevels = std::bit_width(count + 1) - 1;
    // Five children have two full levels: the third is the root, the second and fifth stand below
    // it, all black, and the first and fourth are red.
    entries_[parent].child = arrange(first, first + count, fullLevels);
    // Runs only when the block is complete, since the entries of inner storages go behind it and a
    // block must have no gaps.
    for (std::uint32_t i = first; i < first + count; ++i) {
      if (entries_[i].storage && result_) addChildren(i);
    }
  }

  /// Makes a balanced tree of a sorted row and answers its root.
  std::uint32_t arrange(std::uint32_t begin, std::uint32_t finish, int blackLevels) {
    if (begin == finish) return none;
    const std::uint32_t middle = begin + (finish - begin) / 2;
    // The halves differ by at most one entry, so red ones occur only on the lowest level and never
    // below each other.
    entries_[middle].isRed = blackLevels == 0;
    entries_[middle].left = arrange(begin, middle, blackLevels - 1);
    entries_[middle].right = arrange(middle + 1, finish, blackLevels - 1);
    return middle;
  }

  /// The order in the file: tables, directory, short streams, long streams. So the first few
  /// kilobytes tell of everything that is short.
  void place() {
    const std::uint32_t directory = sectorsFor(entries_.size() * entrySize);
    const std::uint32_t smallTable = sectorsFor(std::uint64_t(smallCount_) * 4);
    const std::uint32_t small = sectorsFor(std::uint64_t(smallCount_) << smallShift);
    std::uint64_t others = std::uint64_t(directory) + smallTable + small;
    for (const Entry& entry : entries_) {
      if (entry.stream && entry.size >= smallLimit) others += roundedUp(entry.size, sectorSize());
    }

    const std::uint64_t perTable = sectorSize() / 4;
    std::uint64_t tables = 0, tablesOfTables = 0;
    // The table also describes its own sectors, so its size is sought until it no longer changes.
    // With 128 numbers per sector, 127 other sectors need one table sector; 128 others make 129
    // with it and need two, which then suffice for 130.
    for (std::uint64_t needed = 1; needed != tables;) {
      tables = needed;
      tablesOfTables =
          tables > tablesInHeader ? roundedUp(tables - tablesInHeader, perTable - 1) : 0;
      needed = roundedUp(others + tables + tablesOfTables, perTable);
    }
    const std::uint64_t count = others + tables + tablesOfTables;
    // Checked while the counts still have 64 bits, before they are cut to 32.
    if (count >= lastSector) {
      // An earlier failure, such as a bad name, is kept.
      if (result_) result_ = Result::failure(texts::storageTooLarge);
      return;
    }
    sectorCount_ = static_cast<std::uint32_t>(count);
    tableCount_ = static_cast<std::uint32_t>(tables);
    tablesOfTablesCount_ = static_cast<std::uint32_t>(tablesOfTables);
    // The table sectors come first, from sector 0 on, and the tables of tables right behind them.
    directoryStart_ = tableCount_ + tablesOfTablesCount_;
    smallTableStart_ = directoryStart_ + directory;
    smallStart_ = smallTableStart_ + smallTable;
    firstStream_ = smallStart_ + small;
    std::uint32_t next = firstStream_;
    for (Entry& entry : entries_) {
      if (!entry.stream || entry.size < smallLimit) continue;
      entry.start = next;
      next += sectorsFor(entry.size);
    }
  }

  // The order and width of the fields fix their offsets, which StorageReader reads by number: the
  // shift at 30, the table count at 44, the directory's start at 48.
  std::string header() const {
    std::string bytes(signature);
    bytes.append(16, '\0');
    appendNumber<std::uint16_t>(bytes, 0x3E);
    appendNumber<std::uint16_t>(bytes, shift_ == 9 ? 3 : 4);
    appendNumber<std::uint16_t>(bytes, 0xFFFE);
    appendNumber<std::uint16_t>(bytes, static_cast<std::uint16_t>(shift_));
    appendNumber<std::uint16_t>(bytes, smallShift);
    bytes.append(6, '\0');
    // The count of directory sectors is given only with sectors of 4096 bytes; otherwise the field
    // is 0.
    appendNumber<std::uint32_t>(bytes, shift_ == 9 ? 0 : smallTableStart_ - directoryStart_);
    appendNumber(bytes, tableCount_);
    appendNumber(bytes, directoryStart_);
    appendNumber<std::uint32_t>(bytes, 0);
    appendNumber<std::uint32_t>(bytes, smallLimit);
    appendNumber(bytes, smallCount_ > 0 ? smallTableStart_ : end);
    appendNumber(bytes, smallStart_ - smallTableStart_);
    appendNumber(bytes, tablesOfTablesCount_ > 0 ? tableCount_ : end);
    appendNumber(bytes, tablesOfTablesCount_);
    for (std::uint32_t i = 0; i < tablesInHeader; ++i)
      appendNumber(bytes, i < tableCount_ ? i : none);
    // With large sectors the header is padded too, since sector 0 begins one whole sector into the
    // file.
    bytes.resize(sectorSize(), '\0');
    return bytes;
  }

  void appendTables(std::string& bytes) const {
    const std::size_t start = bytes.size();
    // Writes for each sector the number of the next: from 3 to 6 gives 4, 5 and the end mark. A
    // number's position says which sector it is for, so the calls must follow the order of the
    // sectors; an empty range writes nothing.
    const auto chain = [&](std::uint32_t from, std::uint32_t to) {
      for (std::uint32_t sector = from; sector < to; ++sector) {
        appendNumber(bytes, sector + 1 < to ? sector + 1 : end);
      }
    };
    for (std::uint32_t i = 0; i < tableCount_; ++i) appendNumber(bytes, table);
    for (std::uint32_t i = 0; i < tablesOfTablesCount_; ++i) appendNumber(bytes, tableOfTables);
    chain(directoryStart_, smallTableStart_);
    chain(smallTableStart_, smallStart_);
    chain(smallStart_, firstStream_);
    for (const Entry& entry : entries_) {
      if (!entry.stream || entry.size < smallLimit) continue;
      chain(entry.start, entry.start + sectorsFor(entry.size));
    }
    bytes.resize(start + tableCount_ * sectorSize(), '\xFF');

    const std::uint32_t perTable = static_cast<std::uint32_t>(sectorSize() / 4) - 1;
    // The header already lists the table sectors below this one.
    std::uint32_t next = tablesInHeader;
    for (std::uint32_t i = 1; i <= tablesOfTablesCount_; ++i) {
      for (std::uint32_t k = 0; k < perTable; ++k, ++next) {
        appendNumber(bytes, next < tableCount_ ? next : none);
      }
      // The link to the next sector of this kind, which has the number tableCount_ + i because i
      // counts from 1.
      appendNumber(bytes, i < tablesOfTablesCount_ ? tableCount_ + i : end);
    }
  }

  void appendEntries(std::string& bytes) const {
    for (const Entry& entry : entries_) {
      const std::size_t start = bytes.size();
      for (const char16_t unit : entry.name) appendNumber<std::uint16_t>(bytes, unit);
      // Names have passed isName(), except the fixed one of the root, so they fit in these 64
      // bytes with a closing zero.
      bytes.resize(start + 64, '\0');
      // In bytes and with the closing zero: "Root Entry" gives 22.
      appendNumber(bytes, static_cast<std::uint16_t>(2 * (entry.name.size() + 1)));
      bytes += static_cast<char>(entry.kind);
      bytes += static_cast<char>(entry.isRed ? 0 : 1);
      appendNumber(bytes, entry.left);
      appendNumber(bytes, entry.right);
      appendNumber(bytes, entry.child);
      // Stands in for streams, which have no class or times of their own. From here on it hides
      // the constant of the same name, so the links are written above.
      const Storage none;
      const Storage& storage = entry.storage ? *entry.storage : none;
      appendNumber(bytes, storage.classId.data1);
      appendNumber(bytes, storage.classId.data2);
      appendNumber(bytes, storage.classId.data3);
      for (const std::uint8_t byte : storage.classId.data4) bytes += static_cast<char>(byte);
      appendNumber<std::uint32_t>(bytes, 0);
      appendNumber(bytes, toNumber(storage.created));
      appendNumber(bytes, toNumber(storage.modified));
      const bool isRoot = entry.kind == Kind::root;
      // The root's start and size describe the sectors that hold all short streams; inner storages
      // keep 0 for both.
      appendNumber(bytes, !isRoot ? entry.start : smallCount_ > 0 ? smallStart_ : end);
      appendNumber(bytes, isRoot ? std::uint64_t(smallCount_) << smallShift : entry.size);
    }
    // What is left of the last sector are entries that lead nowhere.
    while (bytes.size() % sectorSize() != 0) {
      // One entry of 128 bytes, with its three links at 68, 72 and 76 set to 0xFF bytes.
      bytes.append(68, '\0').append(12, '\xFF').append(48, '\0');
    }
  }

  // Appends first the table of the small sectors and then their contents, both in the order in
  // which the starts were given. Empty streams add to neither.
  Result appendSmall(std::string& bytes) const {
    for (const Entry& entry : entries_) {
      if (!entry.stream || entry.size >= smallLimit) continue;
      const auto count = static_cast<std::uint32_t>(roundedUp(entry.size, 1 << smallShift));
      for (std::uint32_t i = 1; i <= count; ++i)
        appendNumber(bytes, i < count ? entry.start + i : end);
    }
    while (bytes.size() % sectorSize() != 0) appendNumber(bytes, none);
    for (const Entry& entry : entries_) {
      if (!entry.stream || entry.size >= smallLimit) continue;
      const auto content = entry.stream->readAll();
      if (!content) return content.result();
      bytes += *content;
      // The string was at a sector boundary before the first stream, so rounding its whole length
      // also rounds each stream to small sectors.
      bytes.resize(roundedUp(bytes.size(), 1 << smallShift) << smallShift, '\0');
    }
    bytes.resize(roundedUp(bytes.size(), sectorSize()) << shift_, '\0');
    return {};
  }

  std::vector<Entry> entries_;
  // The first failure met while laying out; write() of the storage asks for it before anything
  // goes to the sink.
  Result result_;
  std::uint32_t smallCount_ = 0;
  unsigned shift_ = 9;
  // Without the header. The starts below are sector numbers, which do not count it either.
  std::uint32_t sectorCount_ = 0;
  std::uint32_t tableCount_ = 0;
  std::uint32_t tablesOfTablesCount_ = 0;
  std::uint32_t directoryStart_ = 0;
  std::uint32_t smallTableStart_ = 0;
  std::uint32_t smallStart_ = 0;
  std::uint32_t firstStream_ = 0;
};

}  // namespace

// Lays out the whole tree but reads no stream, as the sizes are known already.
std::uint64_t Storage::writtenSize() const {
  return Layout(*this).size();
}

Result Storage::write(const Sink& sink) const {
  const Layout layout(*this);
  return layout.result() ? layout.write(sink) : layout.result();
}

}  // namespace com
