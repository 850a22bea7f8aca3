// Numbers that have names in macros, for live effects.
#pragma once

#include "com/Dispatch.h"

enum class kvtEffectType : std::int32_t {
  blend,
  extrude,
  envelope,
  textOnPath,
  controlPath,
  dropShadow,
  contour,
  distortion,
  perspective,
  lens,
  custom,
};
constexpr com::Enumeration::Constant effectTypeNames[] = {
    {"kvtBlend", 0},       {"kvtExtrude", 1},    {"kvtEnvelope", 2},     {"kvtTextOnPath", 3},
    {"kvtControlPath", 4}, {"kvtDropShadow", 5}, {"kvtContour", 6},      {"kvtDistortion", 7},
    {"kvtPerspective", 8}, {"kvtLens", 9},       {"kvtCustomEffect", 10}};
constexpr com::Enumeration effectTypeEnumeration{"kvtEffectType", effectTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtEffectType) {
  return &effectTypeEnumeration;
}

enum class kvtFountainFillBlendType : std::int32_t {};
constexpr com::Enumeration::Constant colourWayNames[] = {{"kvtDirectFountainFillBlend", 0},
                                                         {"kvtRainbowCWFountainFillBlend", 1},
                                                         {"kvtRainbowCCWFountainFillBlend", 2},
                                                         {"kvtCustomFountainFillBlend", 3}};
constexpr com::Enumeration colourWayEnumeration{"kvtFountainFillBlendType", colourWayNames};
constexpr const com::Enumeration* enumerationOf(kvtFountainFillBlendType) {
  return &colourWayEnumeration;
}

enum class kvtBlendMode : std::int32_t { steps, spacing };
constexpr com::Enumeration::Constant blendModeNames[] = {{"kvtBlendSteps", 0},
                                                         {"kvtBlendSpacing", 1}};
constexpr com::Enumeration blendModeEnumeration{"kvtBlendMode", blendModeNames};
constexpr const com::Enumeration* enumerationOf(kvtBlendMode) {
  return &blendModeEnumeration;
}

enum class kvtExtrudeType : std::int32_t {};
constexpr com::Enumeration::Constant extrudeTypeNames[] = {
    {"kvtExtrudeSmallBack", 0}, {"kvtExtrudeSmallFront", 1},   {"kvtExtrudeBigBack", 2},
    {"kvtExtrudeBigFront", 3},  {"kvtExtrudeBackParallel", 4}, {"kvtExtrudeFrontParallel", 5}};
constexpr com::Enumeration extrudeTypeEnumeration{"kvtExtrudeType", extrudeTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtExtrudeType) {
  return &extrudeTypeEnumeration;
}

enum class kvtExtrudeVPType : std::int32_t { onObject, onPage, shared };
constexpr com::Enumeration::Constant vanishingPointNames[] = {
    {"kvtVPLockedToShape", 0}, {"kvtVPLockedToPage", 1}, {"kvtSharedVP", 2}};
constexpr com::Enumeration vanishingPointEnumeration{"kvtExtrudeVPType", vanishingPointNames};
constexpr const com::Enumeration* enumerationOf(kvtExtrudeVPType) {
  return &vanishingPointEnumeration;
}

enum class kvtExtrudeShading : std::int32_t { asObject, solid, shaded };
constexpr com::Enumeration::Constant shadingNames[] = {
    {"kvtExtrudeObjectFill", 0}, {"kvtExtrudeSolidFill", 1}, {"kvtExtrudeColorShading", 2}};
constexpr com::Enumeration shadingEnumeration{"kvtExtrudeShading", shadingNames};
constexpr const com::Enumeration* enumerationOf(kvtExtrudeShading) {
  return &shadingEnumeration;
}

enum class kvtContourDirection : std::int32_t {};
constexpr com::Enumeration::Constant contourNames[] = {
    {"kvtContourInside", 0}, {"kvtContourOutside", 1}, {"kvtContourToCenter", 2}};
constexpr com::Enumeration contourEnumeration{"kvtContourDirection", contourNames};
constexpr const com::Enumeration* enumerationOf(kvtContourDirection) {
  return &contourEnumeration;
}

enum class kvtEnvelopeMode : std::int32_t {};
constexpr com::Enumeration::Constant envelopeNames[] = {
    {"kvtEnvelopeHorizontal", 0}, {"kvtEnvelopeVertical", 1}, {"kvtEnvelopePutty", 2}};
constexpr com::Enumeration envelopeEnumeration{"kvtEnvelopeMode", envelopeNames};
constexpr const com::Enumeration* enumerationOf(kvtEnvelopeMode) {
  return &envelopeEnumeration;
}

enum class kvtLensType : std::int32_t {};
constexpr com::Enumeration::Constant lensNames[] = {
    {"kvtLensMagnify", 0},      {"kvtLensFishEye", 1},         {"kvtLensWireframe", 2},
    {"kvtLensColorLimit", 3},   {"kvtLensColorAdd", 4},        {"kvtLensInvert", 5},
    {"kvtLensBrighten", 6},     {"kvtLensTintedGrayscale", 7}, {"kvtLensHeatMap", 8},
    {"kvtLensTransparency", 9}, {"kvtLensCustomColorMap", 10}};
constexpr com::Enumeration lensEnumeration{"kvtLensType", lensNames};
constexpr const com::Enumeration* enumerationOf(kvtLensType) {
  return &lensEnumeration;
}

enum class kvtDropShadowType : std::int32_t {};
constexpr com::Enumeration::Constant shadowNames[] = {{"kvtDropShadowFlat", 0},
                                                      {"kvtDropShadowBottom", 1},
                                                      {"kvtDropShadowTop", 2},
                                                      {"kvtDropShadowLeft", 3},
                                                      {"kvtDropShadowRight", 4}};
constexpr com::Enumeration shadowEnumeration{"kvtDropShadowType", shadowNames};
constexpr const com::Enumeration* enumerationOf(kvtDropShadowType) {
  return &shadowEnumeration;
}

enum class kvtFeatherType : std::int32_t {};
constexpr com::Enumeration::Constant featherNames[] = {{"kvtFeatherInside", 0},
                                                       {"kvtFeatherMiddle", 1},
                                                       {"kvtFeatherOutside", 2},
                                                       {"kvtFeatherAverage", 3}};
constexpr com::Enumeration featherEnumeration{"kvtFeatherType", featherNames};
constexpr const com::Enumeration* enumerationOf(kvtFeatherType) {
  return &featherEnumeration;
}

enum class kvtEdgeType : std::int32_t {};
constexpr com::Enumeration::Constant edgeNames[] = {
    {"kvtEdgeLinear", 0},         {"kvtEdgeSquared", 1}, {"kvtEdgeFlat", 2},
    {"kvtEdgeInverseSquared", 3}, {"kvtEdgeMesa", 4},    {"kvtEdgeGaussian", 5}};
constexpr com::Enumeration edgeEnumeration{"kvtEdgeType", edgeNames};
constexpr const com::Enumeration* enumerationOf(kvtEdgeType) {
  return &edgeEnumeration;
}

enum class kvtMergeMode : std::int32_t {};
constexpr com::Enumeration::Constant mergeNames[] = {
    {"kvtMergeNormal", 0},     {"kvtMergeMultiply", 1},    {"kvtMergeScreen", 2},
    {"kvtMergeOverlay", 3},    {"kvtMergeDarken", 4},      {"kvtMergeLighten", 5},
    {"kvtMergeDodge", 6},      {"kvtMergeBurn", 7},        {"kvtMergeHardLight", 8},
    {"kvtMergeSoftLight", 9},  {"kvtMergeDifference", 10}, {"kvtMergeExclusion", 11},
    {"kvtMergeHue", 12},       {"kvtMergeSaturation", 13}, {"kvtMergeColor", 14},
    {"kvtMergeLuminosity", 15}};
constexpr com::Enumeration mergeEnumeration{"kvtMergeMode", mergeNames};
constexpr const com::Enumeration* enumerationOf(kvtMergeMode) {
  return &mergeEnumeration;
}
