// The program's IVGToolbarCommands.
#pragma once

#include "application/IVGToolbarCommands.h"

// Keeps no data: each call brings its document, object and reference, and a null object stands for
// the selection of the document.
class ZAdadToolbarCommands final : public IVGToolbarCommands {
 public:
  Point ToReferencePosition(const CZozivorDoc& document, WNodeHandle object, Reference reference,
                            Point onPage) const override;
  Point FromReferencePosition(const CZozivorDoc& document, WNodeHandle object, Reference reference,
                              Point shown) const override;
};
