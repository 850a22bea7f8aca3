// Places as fields of the bars show them, for components that bring fields of their own.
#pragma once

#include "document/WNodeHandle.h"

class CZozivorDoc;

class IVGToolbarCommands {
 public:
  enum class Reference {
    /// Of the object; without one, of the selection.
    centre = 0,
    /// The zero point of the rulers.
    origin = 1,
  };

  virtual Point ToReferencePosition(const CZozivorDoc& document, WNodeHandle object,
                                    Reference reference, Point onPage) const = 0;
  virtual Point FromReferencePosition(const CZozivorDoc& document, WNodeHandle object,
                                      Reference reference, Point shown) const = 0;

 protected:
  ~IVGToolbarCommands() = default;
};
