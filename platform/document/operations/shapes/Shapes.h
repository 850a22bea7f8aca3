// Operations on the outlines of objects, for the table of transactions.
#pragma once

#include "document/TransactionTable.h"
#include "document/operations/shapes/ShapeData.h"

namespace document::operations {

/// Weld, intersect, trim; combine.
Result shape(Work& work, IDrawShapingData& data);
/// An object for each subpath.
Result breakApart(Work& work);
/// Rectangles, ellipses, polygons and texts become plain curves.
Result convertToCurves(Work& work);
Result outlineToObject(Work& work, IDrawOutlineToObjectData& data);

Result cutCorners(Work& work, IDrawFilletScallopChamferData& data);
Result editCurve(Work& work, IDrawCurveEditData& data);
Result closeCurves(Work& work);
Result openCurves(Work& work);

Result alignOrDistribute(Work& work, IDrawAlignDistributeData& data);

}  // namespace document::operations
