// Builders of undoable operations on the outlines of objects.
#pragma once

#include "document/Log.h"
#include "document/operations/shapes/ShapeData.h"
#include "geometry/Path.h"

/// Shapes the first node by the others. What came of it stands in the data.
Result LogWeld(const document::Subject& subject, IDrawShapingData& data);
Result LogCombine(const document::Subject& subject);
Result LogBreakApart(const document::Subject& subject);
Result LogConvertToCurves(const document::Subject& subject);
Result LogOutlineToObject(const document::Subject& subject);

/// Lengths are those on the page. With `isNodeEdit` only corners that are chosen for node editing
/// are cut.
Result LogFillet(const document::Subject& subject, std::int32_t radius, bool isNodeEdit = false);
Result LogScallop(const document::Subject& subject, std::int32_t radius, bool isNodeEdit = false);
Result LogChamfer(const document::Subject& subject, std::int32_t distance1, std::int32_t distance2,
                  bool isNodeEdit = false);

/// Replaces the path of one object, told in its own coordinates. An empty path deletes it.
Result LogCurveEdit(WNodeHandle object, geometry::Path path);
Result LogCurveClose(const document::Subject& subject);
Result LogCurveOpenClose(const document::Subject& subject);

Result LogAlign(const document::Subject& subject, IDrawAlignDistributeData data);
Result LogDistribute(const document::Subject& subject, IDrawAlignDistributeData data);
