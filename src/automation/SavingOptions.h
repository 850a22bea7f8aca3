// How macros save, export and import drawings, and the numbers that have names there.
#pragma once

#include "module/automation/Records.h"

class WVGDoc;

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
  std::int32_t version = 0;
  std::int32_t thumbnailSize = 3;
  kvtExportRange range = kvtExportRange::allPages;
  bool overwrites = true;
  bool keepsProfile = false;
  bool keepsMacros = true;
  /// Nothing is stored for presentations.
  bool forPresentations = false;
};

struct StructExportOptions : Record<StructExportOptions> {
  static const com::Class& type();

  // In pixels; 0 for what the resolution makes of the exported area.
  std::int32_t width = 0;
  std::int32_t height = 0;
  // Dots per inch; 0 for that of the drawing.
  std::int32_t resolutionX = 0;
  std::int32_t resolutionY = 0;
  std::int32_t antiAliasing = 1;
  bool overwrites = true;
  std::int32_t imageType = 3;
  bool isTransparent = false;
  bool rasterFlag = false;
  bool usesProfile = true;
  std::int32_t compression = 0;
  bool keepsLayers = false;
  bool keepsAspect = false;
};

/// In the program's own format the drawing is that file from now on. Throws what a macro can catch.
void saveDrawingAs(WVGDoc& document, const std::string& file, const StructSaveAsOptions& options);
void exportDrawing(WVGDoc& document, const std::string& file, kvtFilter filter,
                   kvtExportRange range, const StructExportOptions& options);
