// While letters are dragged, the fields for their shifts say what would become of them.
#pragma once

#include "base/Geometry.h"
#include "framework/Fields.h"

/// `field` shows the shift along `axis`.
framework::NumberField followingDraggedLetters(framework::NumberField field,
                                               double RealPoint::*axis);
