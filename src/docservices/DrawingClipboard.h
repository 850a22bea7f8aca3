// The clipboard: drawings for this program, and for others pictures, vectors and texts.
#pragma once

#include <optional>

#include "base/Geometry.h"
#include "base/Result.h"
#include "windows/transfer/COleDataObject.h"
#include "windows/transfer/COleDataSource.h"

class WVGDoc;

/// Offers the selected objects. What other programs want is made when they ask for it.
COleDataSource offerSelection(const WVGDoc& document);

/// Whether the data hold anything that can be put into a drawing.
bool canPaste(const COleDataObject& data);

/// Puts the best of what is offered into the drawing as one step, and selects it. With a place its
/// middle comes to lie there; without one, drawings of this program stay where they were, and all
/// else comes into the middle of the view.
Result pasteData(WVGDoc& document, const COleDataObject& data, std::optional<Point> place = {});
