// The names that printers know fonts by, which some programs write in the place of the family.
#pragma once

#include <string>
#include <string_view>

#include "fonts/Style.h"

namespace foreign {

struct NamedFont {
  std::string family;
  fonts::Style style;
};

/// "ABCDEF+TimesNewRomanPS-BoldItalicMT" is Times New Roman, bold and italic.
NamedFont fontNamed(std::string name);

/// "monospace", "serif" or "sans-serif".
std::string kindOfFont(const std::string& family);

/// "ArialMT" and "MyriadPro-Bold", but not "Arial" or "sans-serif".
bool isPrinterName(std::string_view name);

}  // namespace foreign
