// Numbers that have names in macros, for drawings, windows and files.
#pragma once

#include "com/Dispatch.h"

/// Of the box around objects: where they are held while they are stretched or turned.
enum class kvtReferencePoint : std::int32_t {};
constexpr com::Enumeration::Constant referencePointNames[] = {
    {"kvtTopRight", 1},    {"kvtTopMiddle", 2},   {"kvtTopLeft", 3},
    {"kvtMiddleLeft", 4},  {"kvtBottomLeft", 5},  {"kvtBottomMiddle", 6},
    {"kvtBottomRight", 7}, {"kvtMiddleRight", 8}, {"kvtCenter", 9}};
constexpr com::Enumeration referencePointEnumeration{"kvtReferencePoint", referencePointNames};
constexpr const com::Enumeration* enumerationOf(kvtReferencePoint) {
  return &referencePointEnumeration;
}

enum class kvtWindowState : std::int32_t { normal = 1, minimized = 2, maximized = 3, restores = 9 };
constexpr com::Enumeration::Constant windowStateNames[] = {{"kvtWindowNormal", 1},
                                                           {"kvtWindowMinimized", 2},
                                                           {"kvtWindowMaximized", 3},
                                                           {"kvtWindowRestore", 9}};
constexpr com::Enumeration windowStateEnumeration{"kvtWindowState", windowStateNames};
constexpr const com::Enumeration* enumerationOf(kvtWindowState) {
  return &windowStateEnumeration;
}

enum class kvtGridType : std::int32_t { dots, lines };
constexpr com::Enumeration::Constant gridTypeNames[] = {{"kvtGridDot", 0}, {"kvtGridLine", 1}};
constexpr com::Enumeration gridTypeEnumeration{"kvtGridType", gridTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtGridType) {
  return &gridTypeEnumeration;
}

/// The program's own format is written in one version.
enum class kvtFileVersion : std::int32_t { current };
constexpr com::Enumeration::Constant fileVersionNames[] = {{"kvtCurrentVersion", 0}};
constexpr com::Enumeration fileVersionEnumeration{"kvtFileVersion", fileVersionNames};
constexpr const com::Enumeration* enumerationOf(kvtFileVersion) {
  return &fileVersionEnumeration;
}

enum class kvtThumbnailSize : std::int32_t { none, small, medium, large };
constexpr com::Enumeration::Constant thumbnailSizeNames[] = {{"kvtNoThumbnail", 0},
                                                             {"kvtSmallThumbnail", 1},
                                                             {"kvtMediumThumbnail", 2},
                                                             {"kvtLargeThumbnail", 3}};
constexpr com::Enumeration thumbnailSizeEnumeration{"kvtThumbnailSize", thumbnailSizeNames};
constexpr const com::Enumeration* enumerationOf(kvtThumbnailSize) {
  return &thumbnailSizeEnumeration;
}

/// Of formats that can do without, whichever way they have.
enum class kvtCompressionType : std::int32_t { none, usual };
constexpr com::Enumeration::Constant compressionNames[] = {{"kvtNoCompression", 0},
                                                           {"kvtUsualCompression", 1}};
constexpr com::Enumeration compressionEnumeration{"kvtCompressionType", compressionNames};
constexpr const com::Enumeration* enumerationOf(kvtCompressionType) {
  return &compressionEnumeration;
}

/// How colours are made up that a palette lacks.
enum class kvtDitherType : std::int32_t { none, ordered, jarvis, stucki, floydSteinberg };
constexpr com::Enumeration::Constant ditherNames[] = {{"kvtDitherNone", 0},
                                                      {"kvtDitherOrdered", 1},
                                                      {"kvtDitherJarvis", 2},
                                                      {"kvtDitherStucki", 3},
                                                      {"kvtDitherFloyd", 4}};
constexpr com::Enumeration ditherEnumeration{"kvtDitherType", ditherNames};
constexpr const com::Enumeration* enumerationOf(kvtDitherType) {
  return &ditherEnumeration;
}

enum class kvtImagePaletteType : std::int32_t {
  uniform,
  standard,
  adaptive,
  optimized,
  blackBody,
  greyscale,
  system,
  web,
  webFromWhite,
  custom
};
constexpr com::Enumeration::Constant imagePaletteNames[] = {
    {"kvtPaletteUniform", 0},   {"kvtPaletteStandard", 1},  {"kvtPaletteAdaptive", 2},
    {"kvtPaletteOptimized", 3}, {"kvtPaletteBlackBody", 4}, {"kvtPaletteGrayscale", 5},
    {"kvtPaletteSystem", 6},    {"kvtPaletteWeb", 7},       {"kvtPaletteWebFromWhite", 8},
    {"kvtPaletteCustom", 9}};
constexpr com::Enumeration imagePaletteEnumeration{"kvtImagePaletteType", imagePaletteNames};
constexpr const com::Enumeration* enumerationOf(kvtImagePaletteType) {
  return &imagePaletteEnumeration;
}

/// What is taken of a picture that is imported.
enum class kvtImportMode : std::int32_t { whole, crop, resample };
constexpr com::Enumeration::Constant importModeNames[] = {
    {"kvtImportFull", 0}, {"kvtImportCrop", 1}, {"kvtImportResample", 2}};
constexpr com::Enumeration importModeEnumeration{"kvtImportMode", importModeNames};
constexpr const com::Enumeration* enumerationOf(kvtImportMode) {
  return &importModeEnumeration;
}
