// What pictures and drawings of other programs tell about themselves: a title, and keywords.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace medialibrary {

struct FileWords {
  std::string title;
  std::vector<std::string> keywords;
};

/// From the start of a file: the title of an SVG drawing, and descriptions in RDF, which many
/// formats may have inside. Empty for files that tell nothing.
FileWords wordsIn(std::string_view start);

}  // namespace medialibrary
