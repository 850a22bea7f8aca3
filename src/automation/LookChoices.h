// Numbers that have names in macros, for fills and outlines.
#pragma once

#include "com/Dispatch.h"

// Couples numbers with the names that macros use for them. Each enumeration here has three
// companions: a table of names and numbers, a com::Enumeration that joins the table to the name of
// the type, and an overload of enumerationOf that leads from the C++ type to that object. Where
// enumerators exist, their numbers stand in the table as well, so a change to one needs the same
// change in the other. In this one postScript is 3, texture jumps to 8, and pattern and hatch
// count on to 9 and 10; 4 to 7 have no name.
enum class kvtFillType : std::int32_t {
  none,
  uniform,
  fountain,
  postScript,
  texture = 8,
  pattern,
  hatch,
};
constexpr com::Enumeration::Constant fillTypeNames[] = {
    {"kvtNoFill", 0},      {"kvtUniformFill", 1}, {"kvtFountainFill", 2}, {"kvtPostscriptFill", 3},
    {"kvtTextureFill", 8}, {"kvtPatternFill", 9}, {"kvtHatchFill", 10}};
constexpr com::Enumeration fillTypeEnumeration{"kvtFillType", fillTypeNames};
// The parameter has no name because only its type matters: it selects the overload, and the value
// passed is not read. The pointer leads to an object of static lifetime, so nobody has to free it.
constexpr const com::Enumeration* enumerationOf(kvtFillType) {
  return &fillTypeEnumeration;
}

// Counts from 1, unlike the other enumerators in these lists. A value-initialised one is therefore
// 0, which has no name in the table.
enum class kvtFountainFillType : std::int32_t { linear = 1, radial, conical, square };
constexpr com::Enumeration::Constant fountainTypeNames[] = {{"kvtLinearFountainFill", 1},
                                                            {"kvtRadialFountainFill", 2},
                                                            {"kvtConicalFountainFill", 3},
                                                            {"kvtSquareFountainFill", 4}};
constexpr com::Enumeration fountainTypeEnumeration{"kvtFountainFillType", fountainTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtFountainFillType) {
  return &fountainTypeEnumeration;
}

enum class kvtPatternFillType : std::int32_t { twoColours, drawing, bitmap };
// The names differ from the enumerators, so they have to be matched by number: drawing is 1 and
// thus kvtFullColorPattern.
constexpr com::Enumeration::Constant patternTypeNames[] = {
    {"kvtTwoColorPattern", 0}, {"kvtFullColorPattern", 1}, {"kvtBitmapPattern", 2}};
constexpr com::Enumeration patternTypeEnumeration{"kvtPatternFillType", patternTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtPatternFillType) {
  return &patternTypeEnumeration;
}

enum class kvtTileOffsetType : std::int32_t { rows, columns };
constexpr com::Enumeration::Constant tileOffsetNames[] = {{"kvtTileOffsetRow", 0},
                                                          {"kvtTileOffsetColumn", 1}};
constexpr com::Enumeration tileOffsetEnumeration{"kvtTileOffsetType", tileOffsetNames};
constexpr const com::Enumeration* enumerationOf(kvtTileOffsetType) {
  return &tileOffsetEnumeration;
}

enum class kvtOutlineType : std::int32_t { none, outline, enhanced };
constexpr com::Enumeration::Constant outlineTypeNames[] = {
    {"kvtNoOutline", 0}, {"kvtOutline", 1}, {"kvtEnhancedOutline", 2}};
constexpr com::Enumeration outlineTypeEnumeration{"kvtOutlineType", outlineTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtOutlineType) {
  return &outlineTypeEnumeration;
}

// Has no enumerators: values come about by a cast, and the names exist only in the table below. A
// cast also accepts numbers without a name, such as 3, so code that relies on 0 to 2 has to check
// the range itself.
enum class kvtOutlineLineCaps : std::int32_t {};
constexpr com::Enumeration::Constant lineCapsNames[] = {
    {"kvtOutlineButtLineCaps", 0}, {"kvtOutlineRoundLineCaps", 1}, {"kvtOutlineSquareLineCaps", 2}};
constexpr com::Enumeration lineCapsEnumeration{"kvtOutlineLineCaps", lineCapsNames};
constexpr const com::Enumeration* enumerationOf(kvtOutlineLineCaps) {
  return &lineCapsEnumeration;
}

enum class kvtOutlineLineJoin : std::int32_t {};
constexpr com::Enumeration::Constant lineJoinNames[] = {
    {"kvtOutlineMiterLineJoin", 0}, {"kvtOutlineRoundLineJoin", 1}, {"kvtOutlineBevelLineJoin", 2}};
constexpr com::Enumeration lineJoinEnumeration{"kvtOutlineLineJoin", lineJoinNames};
constexpr const com::Enumeration* enumerationOf(kvtOutlineLineJoin) {
  return &lineJoinEnumeration;
}

/// Of a colour. Those of a palette have numbers of their own.
enum class kvtColorModel : std::int32_t {};
// The numbers have gaps (3, 10, 13, 15 to 19 and 21 to 24 have no name), so they cannot be used as
// places in this table, nor can its size serve as an upper bound.
constexpr com::Enumeration::Constant colourModelNames[] = {{"kvtNoColor", 0},
                                                           {"kvtSpotColor", 1},
                                                           {"kvtCMYKColor", 2},
                                                           {"kvtCMYColor", 4},
                                                           {"kvtRGBColor", 5},
                                                           {"kvtHSBColor", 6},
                                                           {"kvtHLSColor", 7},
                                                           {"kvtBlackWhiteColor", 8},
                                                           {"kvtGrayColor", 9},
                                                           {"kvtYIQColor", 11},
                                                           {"kvtLabColor", 12},
                                                           {"kvtTintedSpotColor", 14},
                                                           {"kvtRegistrationColor", 20},
                                                           {"kvtPaletteColor", 25}};
constexpr com::Enumeration colourModelEnumeration{"kvtColorModel", colourModelNames};
constexpr const com::Enumeration* enumerationOf(kvtColorModel) {
  return &colourModelEnumeration;
}

/// The palettes that come with the program, and the user's own colours.
enum class kvtPaletteID : std::int32_t {};
// These numbers are a series apart from the colour models: 25 is kvtWebPalette here but
// kvtPaletteColor there. Keep the two types distinct when passing them on.
constexpr com::Enumeration::Constant paletteNames[] = {
    {"kvtNoPalette", 0},    {"kvtProcessPalette", 7}, {"kvtGrayPalette", 13},
    {"kvtUserPalette", 16}, {"kvtWebPalette", 25},    {"kvtInkPalette", 36}};
constexpr com::Enumeration paletteEnumeration{"kvtPaletteID", paletteNames};
constexpr const com::Enumeration* enumerationOf(kvtPaletteID) {
  return &paletteEnumeration;
}

enum class kvtTexturePropertyType : std::int32_t {};
constexpr com::Enumeration::Constant texturePropertyNames[] = {{"kvtTextureNumber", 0},
                                                               {"kvtTextureRGBColor", 1},
                                                               {"kvtTextureHSBColor", 2},
                                                               {"kvtTextureCMYKColor", 3}};
constexpr com::Enumeration texturePropertyEnumeration{"kvtTexturePropertyType",
                                                      texturePropertyNames};
constexpr const com::Enumeration* enumerationOf(kvtTexturePropertyType) {
  return &texturePropertyEnumeration;
}
