// How somebody works in a drawing, also while another one is in front. Whoever is given a drawing
// asks here: the active view may show another one.
#pragma once

#include "document/CDrawingPlane.h"
#include "document/CDrawingProfile.h"
#include "document/MeasuringGround.h"

class WVGDoc;
class WVGView;
class ZAdadTransDoc;

/// The active view where it shows the drawing, else its first one. Null for a drawing without
/// windows.
WVGView* viewInUse(const WVGDoc& document);

/// The plane on which the user draws in it.
EDrawingPlane planeInUse(const ZAdadTransDoc& document);
Matrix matrixOfPlaneInUse(const ZAdadTransDoc& document);
/// On which its selected objects are measured.
document::MeasuringGround groundOfSelection(const ZAdadTransDoc& document);
