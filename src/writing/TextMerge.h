// All texts of a drawing in one file (text/MergeFile.h), for people who work elsewhere, such as
// translators, and back.
#pragma once

#include "module/docview/WVGDoc.h"

/// In the order of the drawing's tree.
std::string textsForEditing(const WVGDoc& document);

struct MergedTexts {
  int changed = 0;
  /// That the drawing no longer has.
  int missing = 0;
};
/// Gives each text the words that the file has for it, as one step; letters that stay keep their
/// look. A file that is damaged, or belongs to another drawing, changes nothing.
Outcome<MergedTexts> readEditedTexts(WVGDoc& document, std::string_view file);
