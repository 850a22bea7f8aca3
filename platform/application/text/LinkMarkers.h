// The arrows that show how a text flows from frame to frame.
#pragma once

#include <vector>

#include "application/transient/DrawingSurface.h"
#include "document/WNodeHandle.h"

class WZoomManager;

struct LinkMarker {
  Point out;  ///< where it leaves a frame
  Point in;   ///< where it enters the next
  /// The number of the page on which one of the two lies instead of this; 0 when both are shown.
  int fromPage = 0;
  int toPage = 0;

  friend bool operator==(const LinkMarker&, const LinkMarker&) = default;
};

/// One for each two frames that follow each other and of which one at least is shown.
std::vector<LinkMarker> BuildFrameLinkMarkers(WNodeHandle text);
/// From the side of a frame that faces a place to that place.
LinkMarker linkMarkerTo(WNodeHandle frame, Point place);

void DrawFrameLinkMarker(Tarmis::IDrawingSurface& surface, const WZoomManager& zoom,
                         const LinkMarker& marker);
