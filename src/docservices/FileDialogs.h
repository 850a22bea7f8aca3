// Where the user chooses files of the formats that the program knows.
#pragma once

#include <optional>
#include <string>
#include <vector>

class WVGDoc;

namespace file_dialogs {

/// Drawings, and files of other programs that can become drawings.
std::vector<std::string> chooseDrawings();
/// What can be put into a drawing that is open.
std::vector<std::string> chooseImports();

/// For a printed drawing, as PDF.
std::optional<std::string> choosePrintFile(const WVGDoc& document);

struct ExportTarget {
  std::string path;
  /// Number of the filter.
  int format;
};
std::optional<ExportTarget> chooseExport(const WVGDoc& document);

}  // namespace file_dialogs
