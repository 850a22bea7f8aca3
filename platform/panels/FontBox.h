// The list of fonts, for bars and dialogs: those of the drawing first, then all that are installed,
// each with a sample. A name can be typed, and its beginning is enough.
#pragma once

#include <set>

#include "framework/Fields.h"

namespace document {
class Version;
}

namespace panels {

/// What a font box asks, and whom it tells.
struct FontBoxOwner {
  /// Empty where the letters differ.
  std::function<std::string()> family;
  std::function<void(const std::string& family)> setFamily;
  std::function<std::set<std::string>()> documentFonts;
  /// What the samples say; they have words of their own where this is empty.
  std::function<std::string()> words;
  /// Opens the options of the list, which its last line offers.
  std::function<void()> showOptions = {};
};

framework::ChoiceField fontBox(FontBoxOwner owner);

/// Also those that are not installed.
std::set<std::string> CollectDocumentFonts(const document::Version& version);

}  // namespace panels
