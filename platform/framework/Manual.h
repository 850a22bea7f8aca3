// The manual as data: its pages, heading by heading.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace manual {

struct Section {
  /// "technical.md"
  std::string page;
  std::string heading;
  /// What stands below the heading, up to the next one. In Markdown, as the pages are.
  std::string text;
};

/// All of the program's manual. It is read once.
const std::vector<Section>& sections();
/// Null when no page has such a heading.
const Section* find(std::string_view page, std::string_view heading);

/// The sections in which all these words stand, those that name them in their headings first.
std::vector<const Section*> search(std::string_view words);
/// The same for a page that the program writes: its headings, and as "Layer.Delete" the names that
/// its lists explain.
std::vector<std::string> namesIn(std::string_view page, std::string_view words);

}  // namespace manual
