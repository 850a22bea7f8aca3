// Properties of the selection, as bars and tools read them. To change some, copy the record, set
// them together with their bits in `changed`, and apply it (src/selection/SelectionRecords.h).
// Those without bits are changed as a whole, by the operation for it.
#pragma once

#include <array>
#include <memory>
#include <optional>

#include "document/Recipe.h"
#include "document/WNodeHandle.h"
#include "document/operations/Rollovers.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "text/Frame.h"

namespace fills {
class Outline;
struct Transparency;
}  // namespace fills

struct WPropCommon {
  enum Change : unsigned {
    bounds = 1 << 0,
    centreOfRotation = 1 << 1,
    turn = 1 << 2,
    reference = 1 << 3,
    skewAcross = 1 << 4,
    skewUp = 1 << 5,
  };
  unsigned changed = 0;
  /// Of the shapes alone, without their outlines. Another one moves and stretches them; one with
  /// its sides exchanged mirrors them.
  Rect box;
  /// About which the objects turn.
  Point centre;
  /// In degrees; nothing where they differ.
  std::optional<double> angle;
  // What is to be done to them, beside what they have already.
  Angle rotation = 0;
  /// Skews keep it where it is: see document/operations/Transforms.h.
  int referencePoint = 9;
  Angle horizontalSkew = 0;
  Angle verticalSkew = 0;
};

struct WPropRectangle {
  /// A bit for each corner.
  unsigned changed = 0;
  /// Of each corner, in per cent: 100 takes half of the shorter side.
  std::array<double, 4> roundness{};
};

struct WPropDimension {
  enum Change : unsigned {
    style = 1 << 1,
    precision = 1 << 2,
    prefix = 1 << 6,
    suffix = 1 << 7,
    textPlace = 1 << 8,
    textCentred = 1 << 9,
    textHorizontal = 1 << 10,
    showsUnits = 1 << 13,
    showsLeadingZero = 1 << 14,
  };
  unsigned changed = 0;
  document::DimensionRecipe recipe;
};

struct WPropConnector {
  /// What its ends are tied to; none for a loose one.
  WNodeHandle start;
  WNodeHandle end;
};

/// Of the lines that the tools for connectors draw.
struct WPropConnectorLines {
  enum Change : unsigned { form = 1 << 0 };
  unsigned changed = 0;
  /// It bends twice and so keeps to the axes.
  bool isAngled = false;
};

struct WPropLiveShape {
  enum Change : unsigned { kind = 1 << 0, controls = 1 << 1 };
  unsigned changed = 0;
  document::LiveShapeRecipe recipe;
};

struct WPropMeshFill {
  enum Change : unsigned { size = 1 << 0 };
  unsigned changed = 0;
  int columns = 1;
  int rows = 1;
};

struct WPropTransparency {
  /// Null for an object that covers.
  std::shared_ptr<const fills::Transparency> transparency;
};

struct WPropOutline {
  /// Of the first object.
  std::shared_ptr<const fills::Outline> outline;
  bool differs = false;
};

struct WPropFittedText {
  enum Change : unsigned {
    orientation = 1 << 0,
    vertical = 1 << 1,
    placement = 1 << 2,
    offset = 1 << 4,
    distance = 1 << 5,
    side = 1 << 6,
  };
  unsigned changed = 0;
  FITTEXTDATA fit;
  bool isPathClosed = false;
};

// What the first object is on web pages.

struct WPropURLAltName {
  std::string text;
};

struct WPropAnchorName {
  std::string name;
};

/// Of a rollover: what it shows, and the sound of that state.
struct WPropROInfo {
  document::MouseState state = document::MouseState::none;
  std::string sound;
};

struct WPropPageSize {
  enum Change : unsigned { type = 1 << 0, size = 1 << 1, orientation = 1 << 2 };
  unsigned changed = 0;
  /// See document::PaperType.
  int paperType = 0;
  bool isLandscape = false;
  std::int32_t width = 0;
  std::int32_t height = 0;
};
