// The index of a media library: its words, and the files that each of them leads to.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "base/Files.h"
#include "medialibrary/MediaGroup.h"

namespace medialibrary {

/// One file that a word leads to.
struct HIT {
  /// The place of its record in the list.
  std::uint32_t record = 0;
  /// From 0 to 100.
  std::uint16_t relevance = 0;

  friend bool operator==(const HIT&, const HIT&) = default;
};

/// For each group the hits in the order of their records.
using HITLIST = std::array<std::vector<HIT>, groupCount>;

struct DictionaryEntry {
  /// In capitals.
  std::string word;
  /// Where its hits stand in the index.
  std::uint32_t hits = 0;
};

class ImageIndex {
 public:
  static Outcome<ImageIndex> open(const std::filesystem::path& path);
  /// Nothing when the bytes are no index.
  static std::optional<ImageIndex> from(std::string bytes);

  /// 1000 or 2000.
  int version() const { return version_; }
  /// Indexes of the old version have none, and no volumes.
  const std::string& name() const { return name_; }
  /// Of the library's discs, from the first on.
  const std::vector<std::string>& volumeLabels() const { return volumeLabels_; }
  /// Those that occur in the library.
  MediaGroups groups() const { return groups_; }

  /// In the order of the file; nothing when they are damaged.
  std::optional<std::vector<DictionaryEntry>> ReadDictionary() const;
  /// Adds the hits of a word. False, and nothing is added, when they are damaged.
  bool ReadHitLists(const DictionaryEntry& entry, std::uint16_t relevance, HITLIST& hits) const;
  /// No more can there be when each word has its own.
  std::size_t mostHits() const { return bytes_.size() / sizeof(std::uint32_t); }

 private:
  ImageIndex() = default;
  bool ReadIndexHeader();

  std::string bytes_;
  int version_ = 0;
  std::string name_;
  std::vector<std::string> volumeLabels_;
  MediaGroups groups_;
  std::uint32_t words_ = 0;
  std::uint32_t wordCount_ = 0;
};

}  // namespace medialibrary
