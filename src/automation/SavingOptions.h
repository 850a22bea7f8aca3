// How macros save drawings, and the formats by their names.
#pragma once

#include "module/automation/DrawingChoices.h"
#include "module/automation/Records.h"

class WVGDoc;
struct SaveChoice;

/// 0 stands for the format that the name of a file tells.
enum class kvtFilter : std::int32_t {};
constexpr com::Enumeration::Constant filterNames[] = {
    {"kvtPLX", 1805}, {"kvtPNG", 802},  {"kvtJPEG", 774}, {"kvtTIFF", 772}, {"kvtGIF", 773},
    {"kvtBMP", 769},  {"kvtEPS", 1289}, {"kvtDXF", 1296}, {"kvtEMF", 1300}, {"kvtSVG", 1345},
    {"kvtPDF", 1346}, {"kvtTXT", 1347}, {"kvtRTF", 1348}};
constexpr com::Enumeration filterEnumeration{"kvtFilter", filterNames};
constexpr const com::Enumeration* enumerationOf(kvtFilter) {
  return &filterEnumeration;
}

enum class kvtExportRange : std::int32_t { allPages, currentPage, selection };
constexpr com::Enumeration::Constant rangeNames[] = {
    {"kvtAllPages", 0}, {"kvtCurrentPage", 1}, {"kvtSelection", 2}};
constexpr com::Enumeration rangeEnumeration{"kvtExportRange", rangeNames};
constexpr const com::Enumeration* enumerationOf(kvtExportRange) {
  return &rangeEnumeration;
}

struct StructSaveAsOptions : Record<StructSaveAsOptions> {
  static const com::Class& type();

  kvtFilter filter{};
  kvtFileVersion version = kvtFileVersion::current;
  kvtThumbnailSize thumbnailSize = kvtThumbnailSize::large;
  kvtExportRange range = kvtExportRange::allPages;
  bool overwrites = true;
  bool keepsProfile = false;
  bool keepsMacros = true;
  /// Nothing is stored for presentations.
  bool forPresentations = false;
};

/// In the program's own format. Throws what a macro can catch; the user is not asked.
void saveHere(WVGDoc& document, const SaveChoice& choice);
/// In the program's own format the drawing is that file from now on. Throws what a macro can catch.
void saveDrawingAs(WVGDoc& document, const std::string& file, const StructSaveAsOptions& options);
