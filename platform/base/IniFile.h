// An ini file on the disk that several running programs share.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/IniText.h"
#include "base/Result.h"

/// Holds a copy of the file in memory. Changes go to the file with save(), which keeps what others
/// have written meanwhile. For one thread.
class IniFile {
 public:
  /// Reads the file. A missing one is empty; a damaged one is set aside as "NAME.damaged" and taken
  /// as empty.
  explicit IniFile(std::filesystem::path path);

  const std::filesystem::path& path() const { return path_; }
  /// Whether the file stood there, sound, when it was read last.
  bool wasThere() const { return wasThere_; }
  /// Where it was put because it was damaged; empty for a sound one.
  const std::filesystem::path& setAsideAs() const { return setAsideAs_; }

  std::optional<std::string> value(std::string_view section, std::string_view key) const;
  std::string value(std::string_view section, std::string_view key,
                    std::string_view fallback) const;
  int number(std::string_view section, std::string_view key, int fallback) const;

  void set(std::string_view section, std::string_view key, std::string_view value);
  void setNumber(std::string_view section, std::string_view key, int value);
  void remove(std::string_view section, std::string_view key);
  void removeSection(std::string_view section);

  std::vector<std::string> sections() const;
  std::vector<std::string> keys(std::string_view section) const;

  /// Reads what others have written; own changes that are not saved yet stay.
  void reload();
  /// Writes the changes, if there are any. On failure they are kept for the next time.
  Result save();

 private:
  struct Change {
    std::string section;
    std::optional<std::string> key;    // none: the whole section
    std::optional<std::string> value;  // none: removed
  };

  static void apply(const Change& change, IniText& text);
  void change(Change change);
  IniText read();
  IniText readLocked();

  std::filesystem::path path_;
  std::filesystem::path setAsideAs_;
  IniText text_;
  std::vector<Change> changes_;
  bool wasThere_ = false;
};
