// What a text is made of: counts for the user, and the fonts that it needs.
#pragma once

#include <map>
#include <string>
#include <utility>

#include "text/Layout.h"

/// Counts of one text; those of several are added up.
struct TXT_Statistics {
  int artisticTexts = 0;
  int paragraphTexts = 0;
  int frames = 0;
  int lines = 0;
  int paragraphs = 0;
  int sentences = 0;
  int words = 0;
  int characters = 0;  ///< without the ends of paragraphs
  /// Some of the text has no room in its frames.
  bool overflows = false;
  /// How many paragraphs follow each style, by its name.
  std::map<std::string, int> styles;

  void add(const TXT_Statistics& other);
};

namespace text {

/// All but what kind of object the text is.
TXT_Statistics statisticsOf(const Layout& layout);

/// The families that characters of the story use, each with the styles that they need of it.
std::map<std::string, fonts::StyleSet> fontsOf(const Story& story);

}  // namespace text
