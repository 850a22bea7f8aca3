// Where the parts of a search stand in its file.
#pragma once

#include "module/finding/CFindInfo.h"
#include "module/finding/CriteriaBlock.h"

namespace finding {

/// Writes all blocks, or reads them into a fresh search.
void storeCriteria(CriteriaBlock& block, CFindInfo& info);

// The contents of single blocks.

constexpr double farthestLength = 1e10;
constexpr std::int64_t fullTurn = 360'000'000;

/// One that is unknown here is passed over.
void storeUnit(CriteriaBlock& block, Unit& unit);
void store(CriteriaBlock& block, CurveTest& test);
void store(CriteriaBlock& block, RectangleTest& test);
void store(CriteriaBlock& block, EllipseTest& test);
void store(CriteriaBlock& block, PolygonTest& test);
void store(CriteriaBlock& block, LinearDimensionTest& test);
void store(CriteriaBlock& block, AngularDimensionTest& test);
void store(CriteriaBlock& block, ContourTest& test);
void store(CriteriaBlock& block, BlendTest& test);
void store(CriteriaBlock& block, ExtrusionTest& test);
void store(CriteriaBlock& block, LensTest& test);
void store(CriteriaBlock& block, DistortionTest& test);
/// With the words before it: its size differs from version to version.
void storeLetters(CriteriaBlock& block, LetterTest& test);

}  // namespace finding
