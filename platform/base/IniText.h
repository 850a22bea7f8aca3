// The text of an ini file: sections of keys with values. Comments, order and lines that are not
// understood stay as they were. Names of sections and keys are the same in upper and lower case.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class IniText {
 public:
  /// `text` is UTF-8, UTF-16 with a mark, or old 8-bit text. Nothing when it is no text at all.
  static std::optional<IniText> parse(std::string_view text);
  /// UTF-8.
  std::string toText() const;

  std::optional<std::string> value(std::string_view section, std::string_view key) const;
  /// A line break becomes a blank, since a value is one line. Keys have no '='.
  void set(std::string_view section, std::string_view key, std::string_view value);
  void remove(std::string_view section, std::string_view key);
  void removeSection(std::string_view section);

  std::vector<std::string> sections() const;
  std::vector<std::string> keys(std::string_view section) const;

 private:
  struct Line {
    std::string text;
    std::string key;        // empty where the line is no key
    std::string sortedKey;  // as it is compared
    std::string value;
  };
  struct Section {
    std::string name;
    std::string sortedName;
    std::vector<Line> lines;  // the first is the heading, but for what stands before all sections
  };

  static Line lineOf(std::string_view key, std::string_view value);
  const Section* find(std::string_view section) const;

  std::vector<Section> sections_ = std::vector<Section>(1);
};
