// How a drawing is printed, as lines of a macro: what differs from what the macro has told already.
#pragma once

#include <map>
#include <string>

#include "com/Dispatch.h"
#include "module/printing/Printing.h"

class VBARecord;
using WriteLines = std::function<void(VBARecord&)>;

/// What macros know of the settings of a drawing.
struct PrintChoice {
  /// "Prepress"; empty for those of the drawing's PrintSettings itself.
  std::string group;
  std::string name;
  VARIANT value;
  const com::Enumeration* names = nullptr;
};
using ToldPrintChoices = std::map<std::string, std::string>;

/// Of the last settings that the macro has told, or found when the recording began.
struct KnownPrinting {
  /// "Prepress.Mirror" and "True".
  ToldPrintChoices choices;
  /// How the pages lie on their sheets, which macros can't say.
  PrintSettings layout;
  std::optional<std::string> printer = {};
};

/// Before the user changes them: what is changed from here on is told.
WriteLines printSettingsNoticed(WVGDoc& document);
/// He has changed them, and printed nothing.
WriteLines printSettingLines(WVGDoc& document);
/// Into a file, unless that is empty.
WriteLines printLines(WVGDoc& document, const std::string& file);
