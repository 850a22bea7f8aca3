// Small drawings that show all that objects can look like, for tests.
#pragma once

#include <memory>

#include "document/ZAdadTransDoc.h"

namespace samples {

/// Every kind of fill, and outlines in all their variety.
std::unique_ptr<ZAdadTransDoc> looks();
/// Images, text, groups, contents in shapes, transparencies and lenses.
std::unique_ptr<ZAdadTransDoc> contents();

}  // namespace samples
