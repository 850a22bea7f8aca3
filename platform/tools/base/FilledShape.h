// Where tools take hold of the fill of a shape: a body that was pulled up from it shows that on its
// top.
#pragma once

#include "document/Version.h"

class CZozivorView;

namespace tools {

/// Selects the shape whose fill is seen at a place, or the text if that can be meant. A shape that
/// is not filled yet is also meant by what it surrounds.
void selectFilledAt(CZozivorView& view, Point place, bool takesText = false);
/// From the coordinates of a shape to where its fill is seen.
Matrix fillToPage(const document::Version& version, const document::Node& shape);

}  // namespace tools
