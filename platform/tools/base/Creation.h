// What drawing tools do with what they have drawn.
#pragma once

#include <functional>

#include "base/Result.h"
#include "document/Draft.h"
#include "document/Operation.h"
#include "document/Recipe.h"
#include "geometry/Path.h"
#include "tools/base/DragTool.h"
#include "windows/Report.h"

class CZozivorDoc;
class WPrefsApp;

namespace tools {

/// Among them what each tool draws.
WPrefsApp& preferences();

/// The steps that angles keep to while they are constrained.
double constrainDegrees();
/// Where the pointer means to go from a place: constrained, in such steps on the drawing plane, or
/// along an axis (see Constraints.h).
Point atSteps(Point from, const Pointer& to);

/// Adds an object to the active layer as one undoable step, and selects it. It gets the fill and
/// the outline that new objects have unless it brings its own.
Result create(CZozivorView& view, document::Node node);

Result createCurve(CZozivorView& view, geometry::Path path);

/// Tells the user why something has not happened, where nothing else depends on that.
inline void report(const Result& result) {
  (void)succeeds(result);
}

/// Like create(), for what is more than one object: `add` puts it there and answers its number.
Result createAll(
    CZozivorView& view,
    const std::function<Outcome<document::NodeId>(document::Draft&, const document::Spot&)>& add,
    document::Operation operation = document::Operation::createObject);

/// An object becomes the first of some outlines on the page, and copies in front of it the others.
/// They are selected; the last one leads. One undoable step.
Result part(CZozivorDoc& document, document::NodeId object,
            const std::vector<geometry::Path>& parts);

/// An object that can be edited by the measures that it was made from.
document::Node shapeOf(document::PathType type, const document::Recipe& recipe,
                       const Matrix& placement);

}  // namespace tools
