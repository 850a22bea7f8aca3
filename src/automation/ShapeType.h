// What kind of object a shape is, as macros count them.
#pragma once

#include "com/Dispatch.h"
#include "document/Node.h"

enum class kvtShapeType : std::int32_t {
  none,
  rectangle,
  ellipse,
  curve,
  polygon,
  bitmap,
  text,
  group,
  selection,
  guideline,
  blend,
  extrude,
  embedded,
  contour,
  dimension,
  bevel,
  dropShadow,
  object3D,
  artisticMedia,
  connector,
  mesh,
  custom,
  customEffect,
  symbol,
  formObject,
  activeObject,
  liveShape,
};

constexpr com::Enumeration::Constant shapeTypeNames[] = {
    {"kvtNoShape", 0},
    {"kvtRectangleShape", 1},
    {"kvtEllipseShape", 2},
    {"kvtCurveShape", 3},
    {"kvtPolygonShape", 4},
    {"kvtBitmapShape", 5},
    {"kvtTextShape", 6},
    {"kvtGroupShape", 7},
    {"kvtSelectionShape", 8},
    {"kvtGuidelineShape", 9},
    {"kvtBlendGroupShape", 10},
    {"kvtExtrudeGroupShape", 11},
    {"kvtOLEObjectShape", 12},
    {"kvtContourGroupShape", 13},
    {"kvtDimensionShape", 14},
    {"kvtBevelGroupShape", 15},
    {"kvtDropShadowGroupShape", 16},
    {"kvt3DObjectShape", 17},
    {"kvtArtisticMediaGroupShape", 18},
    {"kvtConnectorShape", 19},
    {"kvtMeshFillShape", 20},
    {"kvtCustomShape", 21},
    {"kvtCustomEffectGroupShape", 22},
    {"kvtSymbolShape", 23},
    {"kvtHTMLFormObjectShape", 24},
    {"kvtHTMLActiveObjectShape", 25},
    {"kvtLiveShape", 26},
};
constexpr com::Enumeration shapeTypeEnumeration{"kvtShapeType", shapeTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtShapeType) {
  return &shapeTypeEnumeration;
}

kvtShapeType shapeTypeOf(const document::Node& node);
