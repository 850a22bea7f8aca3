// Numbers that have names in macros, for what can be chosen for shapes.
#pragma once

#include "com/Dispatch.h"

enum class kvtImageType : std::int32_t {
  blackAndWhite,
  sixteenColours,
  grey,
  palette,
  rgb,
  cmyk,
  duotone,
  lab
};
constexpr com::Enumeration::Constant imageTypeNames[] = {
    {"kvtBlackAndWhiteImage", 0}, {"kvt16ColorsImage", 1}, {"kvtGrayscaleImage", 2},
    {"kvtPalettedImage", 3},      {"kvtRGBColorImage", 4}, {"kvtCMYKColorImage", 5},
    {"kvtDuotoneImage", 6},       {"kvtLabImage", 7}};
constexpr com::Enumeration imageTypeEnumeration{"kvtImageType", imageTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtImageType) {
  return &imageTypeEnumeration;
}

enum class kvtAntiAliasingType : std::int32_t { none, normal, supersampling };
constexpr com::Enumeration::Constant antiAliasingNames[] = {
    {"kvtNoAntiAliasing", 0}, {"kvtNormalAntiAliasing", 1}, {"kvtSupersampling", 2}};
constexpr com::Enumeration antiAliasingEnumeration{"kvtAntiAliasingType", antiAliasingNames};
constexpr const com::Enumeration* enumerationOf(kvtAntiAliasingType) {
  return &antiAliasingEnumeration;
}

/// Any of them together.
enum class kvtFlipAxes : std::int32_t { none, across, upAndDown, both };
constexpr com::Enumeration::Constant flipNames[] = {
    {"kvtFlipHorizontal", 1}, {"kvtFlipVertical", 2}, {"kvtFlipBoth", 3}};
constexpr com::Enumeration flipEnumeration{"kvtFlipAxes", flipNames};
constexpr const com::Enumeration* enumerationOf(kvtFlipAxes) {
  return &flipEnumeration;
}

/// A side across and one up and down, added.
enum class kvtAlignType : std::int32_t {};
constexpr com::Enumeration::Constant alignNames[] = {
    {"kvtAlignNone", 0}, {"kvtAlignLeft", 1},   {"kvtAlignRight", 2},   {"kvtAlignHCenter", 3},
    {"kvtAlignTop", 4},  {"kvtAlignBottom", 8}, {"kvtAlignVCenter", 12}};
constexpr com::Enumeration alignEnumeration{"kvtAlignType", alignNames};
constexpr const com::Enumeration* enumerationOf(kvtAlignType) {
  return &alignEnumeration;
}

enum class kvtDistributeType : std::int32_t {};
constexpr com::Enumeration::Constant distributeNames[] = {
    {"kvtDistributeNone", 0},    {"kvtDistributeLeft", 1},     {"kvtDistributeRight", 2},
    {"kvtDistributeHCenter", 3}, {"kvtDistributeHSpacing", 4}, {"kvtDistributeTop", 8},
    {"kvtDistributeBottom", 16}, {"kvtDistributeVCenter", 24}, {"kvtDistributeVSpacing", 32}};
constexpr com::Enumeration distributeEnumeration{"kvtDistributeType", distributeNames};
constexpr const com::Enumeration* enumerationOf(kvtDistributeType) {
  return &distributeEnumeration;
}

/// What of a text is brought into line.
enum class kvtTextAlignOrigin : std::int32_t { firstLine, lastLine, box };
constexpr com::Enumeration::Constant textOriginNames[] = {
    {"kvtTextAlignFirstLine", 0}, {"kvtTextAlignLastLine", 1}, {"kvtTextAlignBoundingBox", 2}};
constexpr com::Enumeration textOriginEnumeration{"kvtTextAlignOrigin", textOriginNames};
constexpr const com::Enumeration* enumerationOf(kvtTextAlignOrigin) {
  return &textOriginEnumeration;
}
