// The text of an ini file: sections of keys with values. Comments, order and lines that are not
// understood stay as they were. Names of sections and keys are the same in upper and lower case.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class IniText {
 public:
  IniText() = default;
  /// `text` is UTF-8, UTF-16 with a mark, or old 8-bit text. Nothing when it is no text at all.
  static std::optional<IniText> parse(std::string_view text);
  /// UTF-8.
  std::string toText() const;

  std::optional<std::string> value(std::string_view section, std::string_view key) const;
  /// Line breaks and blanks at the ends of a value do not survive: encode them (see Settings.h).
  void set(std::string_view section, std::string_view key, std::string_view value);
  void remove(std::string_view section, std::string_view key);
  void removeSection(std::string_view section);

  std::vector<std::string> sections() const;
  std::vector<std::string> keys(std::string_view section) const;

 private:
  struct Line {
    std::string text;
    // Where the line holds a key; otherwise both are empty.
    std::string key;
    std::string value;
  };
  struct Section {
    std::string name;
    std::vector<Line> lines;  // the first is the heading, but for what stands before all sections
  };

  const Section* find(std::string_view section) const;
  Section* find(std::string_view section);

  std::vector<Section> sections_{1};
};
