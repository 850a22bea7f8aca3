// The status bar for components, which hold nothing of the program but its interfaces. Whoever can
// see Status.h and StatusTexts.h may as well use those.
#pragma once

#include <memory>
#include <string>

#include "application/Status.h"
#include "base/Geometry.h"
#include "document/NodeTypes.h"
#include "geometry/Segment.h"

class CZozivorView;

struct StatusObjectInfo {
  std::string line;
  std::string details;
  std::string fillText;
  std::string outlineText;
};

/// With an `out` a text goes there, and the bar stays as it is. Without a view, or without an
/// active one where none is given, nothing is told and the answer is false.
class IVGStatusManager {
 public:
  using Out = std::string*;
  using View = CZozivorView*;

  // What the tool in use will draw, and on which layer; or why it cannot.

  virtual bool ShowLayerHint28907Itf(Out out) = 0;  ///< A rectangle
  virtual bool ShowLayerHint28908Itf(Out out) = 0;  ///< An ellipse
  virtual bool ShowLayerHint28909Itf(Out out) = 0;  ///< A curve
  virtual bool ShowLayerHint28955Itf(Out out) = 0;  ///< Free text
  virtual bool ShowLayerHint29000Itf(Out out) = 0;  ///< A polygon
  virtual bool ShowLayerHint29004Itf(Out out) = 0;  ///< A spiral
  virtual bool ShowLayerHintTextItf(const std::string& subject, Out out) = 0;
  enum class Drawn { framedText = 30, cells = 31, nothing = 34, dimension, callout, connector };
  virtual bool ShowLayerHintByKindItf(Drawn kind, Out out) = 0;

  // What it measures. Lengths and places are those of the page.

  virtual bool ShowValuePairItf(View view, RealPoint lengths, Out out) = 0;
  virtual bool ShowDistanceItf(View view, double distance, Out out) = 0;
  virtual bool ShowTwoPointsItf(View view, RealPoint from, RealPoint to, Out out) = 0;
  virtual bool ShowCurveSegmentInfoItf(View view, const geometry::Segment& segment,
                                       const geometry::Path& before, Out out) = 0;
  /// Its size; or its corners and centre, as details.
  virtual bool ShowStoredRectInfoItf(View view, const Rect& box, bool asCorners, Out out) = 0;
  /// Handles count around the box from its lower left corner: corners scale both ways and turn, the
  /// others scale one way and skew.
  virtual void SetTransformHandleItf(int handle) = 0;
  /// Without a handle it is the one set before. `asObject` tells as details what `box` the objects
  /// will have.
  virtual bool ShowScaleInfoItf(View view, RealPoint factors, int handle, const Rect& box,
                                bool asObject, Out out) = 0;
  virtual bool ShowRotationAngleItf(View view, Angle angle, int handle, Out out) = 0;
  virtual bool ShowExtrudeInfoItf(View view, Angle angle, bool withoutAngle, double depth,
                                  Out out) = 0;

  /// Of which the following tell the place, as details, with `asPoint`.
  virtual void SetCursorPointItf(Point point) = 0;
  virtual bool ShowEllipseAnglesItf(View view, Angle start, Angle end, bool asPoint, Out out) = 0;
  virtual bool ShowRectangleCornersItf(View view, RealPoint size, double radius, bool asPoint,
                                       Out out) = 0;
  enum class NodeHint { all = 30, kind = 31, chosen = 32 };
  virtual bool ShowNodeHintItf(View view, NodeHint hint, std::size_t nodes, std::size_t parts,
                               geometry::NodeType type, document::PathType kind, bool asPoint,
                               Out out) = 0;
  enum class Counted { letters = 42 };
  virtual bool ShowToolCountTextItf(View view, int count, Counted kind, bool asPoint, Out out) = 0;
  /// Those that are chosen, as details.
  virtual bool ShowNodeEditInfoItf(View view, const geometry::Path& path, const Matrix& toPage,
                                   Out out) = 0;

  /// Where a drag has begun.
  virtual void SetAnchorPointItf(Point anchor) = 0;
  virtual bool ShowStartEndPointsItf(View view, Point end, Out out) = 0;
  enum class Offset {
    plain = 20,
    lineSpacing,
    paragraphSpacing,
    characterSpacing,
    wordSpacing,
    /// Without a name.
    compact,
    move
  };
  /// How far and in which direction it has gone; of a move also the two ends, as details.
  virtual bool ShowToolOffsetTextItf(View view, Offset kind, Point way, bool asPoints, Out out) = 0;

  // The selection. The bar tells it by itself while nothing else is written.

  virtual bool ShowObjectInfoItf(View view, StatusObjectInfo* out) = 0;
  virtual bool ShowActiveViewObjectInfoItf() = 0;
  virtual void ClearSelectionInfoItf() = 0;
  /// In place of those of the selection; null gives a swatch back.
  virtual void ShowFillOutlineInfoItf(std::shared_ptr<const fills::Fill> fill,
                                      std::shared_ptr<const fills::Outline> outline) = 0;

  // The pointer, until it moves again.

  virtual bool ShowWorldPositionItf(View view, RealPoint place) = 0;
  virtual bool ShowDevicePositionItf(View view, PixelPoint pixel) = 0;
  virtual bool ShowSnappedPositionItf(View view, PixelPoint pixel) = 0;
  /// `reference` is where the line begins that is being drawn.
  virtual bool ShowSnappedDevicePositionItf(View view, PixelPoint pixel, Point reference) = 0;
  virtual bool ShowCursorTargetItf(View view) = 0;

  // As in Status.h.

  virtual void SetCategoryTextItf(std::string text, StatusPane pane) = 0;
  virtual void BeginProgressItf(bool isCancellable) = 0;
  virtual void SetProgressItf(int percent, std::string text) = 0;
  virtual void EndProgressItf() = 0;
  /// True when the user wants the work to end.
  virtual bool PumpKeyMessagesItf() = 0;

 protected:
  ~IVGStatusManager() = default;
};
