// What lies under the pointer.
#pragma once

#include "document/Version.h"

class CZozivorView;

namespace tools {

/// The frontmost object at a place of the view's page, or no farther from it than some pixels. Null
/// when there is none.
const document::Node* objectAt(const CZozivorView& view, Point place, double pixels = 4);

}  // namespace tools
