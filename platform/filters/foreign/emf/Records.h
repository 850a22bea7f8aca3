// The kinds of records in enhanced metafiles.
#pragma once

#include <cstdint>

namespace foreign::emf {

// The values are the numbers that begin the records in a file, so they must not change. Since the
// underlying type is fixed, a number that has no name here may still be cast to Kind and compared.
enum class Kind : std::uint32_t {
  header = 1,
  polyBezier = 2,
  polygon = 3,
  polyline = 4,
  polyBezierTo = 5,
  polylineTo = 6,
  polyPolyline = 7,
  polyPolygon = 8,
  setWindowExtent = 9,
  setWindowOrigin = 10,
  setViewportExtent = 11,
  setViewportOrigin = 12,
  end = 14,
  setMapMode = 17,
  setBackgroundMode = 18,
  setFillMode = 19,
  setTextAlign = 22,
  setTextColour = 24,
  moveTo = 27,
  intersectClipRect = 30,
  saveContext = 33,
  restoreContext = 34,
  setWorldTransform = 35,
  modifyWorldTransform = 36,
  selectObject = 37,
  createPen = 38,
  createBrush = 39,
  deleteObject = 40,
  ellipse = 42,
  rectangle = 43,
  roundRectangle = 44,
  arc = 45,
  chord = 46,
  pie = 47,
  lineTo = 54,
  arcTo = 55,
  setMitreLimit = 58,
  beginPath = 59,
  endPath = 60,
  closeFigure = 61,
  fillPath = 62,
  strokeAndFillPath = 63,
  strokePath = 64,
  selectClipPath = 67,
  abortPath = 68,
  comment = 70,
  extendedSelectClipRegion = 75,
  bitBlt = 76,
  stretchBlt = 77,
  stretchDIBits = 81,
  createFont = 82,
  textAnsi = 83,
  text = 84,
  // From here to polyPolygon16 the points have coordinates of 16 bits, like those of Windows
  // metafiles, whose points can therefore be copied as they are.
  polyBezier16 = 85,
  polygon16 = 86,
  polyline16 = 87,
  polyBezierTo16 = 88,
  polylineTo16 = 89,
  polyPolyline16 = 90,
  polyPolygon16 = 91,
  createExtendedPen = 95,
};

/// Objects that are always there, in place of a number of one that was made.
constexpr std::uint32_t stockObject = 0x80000000;
// These count without the bit of stockObject, which is how stockTool takes them: 0x80000005 in a
// file is number 5 here.
constexpr std::uint32_t stockNullBrush = 5;
constexpr std::uint32_t stockBlackPen = 7;
constexpr std::uint32_t stockNullPen = 8;

}  // namespace foreign::emf
