// The status bar for components. The object of the program answers for it:
//
//   const auto bar = ComPtr<IDispatch>(&application).as<IVGStatusManager>();
//   bar->ShowDistanceItf(window, 25'000, nullptr);
//
// By itself the bar describes the selection and the tool in use. What is written here takes their
// place until the drawing, the selection or the tool changes. Windows, fills and outlines are the
// objects that macros see. Lengths and places are those of IDcaAppServices, in the units of the
// window's rulers once they are shown. For the thread that the component is called in.
#pragma once

#include <span>
#include <string>

#include "base/Geometry.h"
#include "com/Dispatch.h"
#include "com/plugins/ComponentPath.h"

struct StatusObjectInfo {
  std::string line;
  std::string details;
  std::string fillText;
  std::string outlineText;
};

/// With an `out` a text goes there, and the bar stays as it is. Without a window, or without a
/// drawing where none is given, nothing is told and the answer is false.
class IVGStatusManager : public IUnknown {
 public:
  static constexpr IID iid = "{4b1b6f0e-7b0c-4f0b-8a5e-9d3c2f61a7e8}"_guid;

  using Out = std::string*;
  using Window = IDispatch*;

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

  // What it measures.

  virtual bool ShowValuePairItf(Window window, RealPoint lengths, Out out) = 0;
  virtual bool ShowDistanceItf(Window window, double distance, Out out) = 0;
  virtual bool ShowTwoPointsItf(Window window, RealPoint from, RealPoint to, Out out) = 0;
  /// The last segment of a curve, and how long the whole is.
  virtual bool ShowCurveSegmentInfoItf(Window window, const ComponentPath& curve, Out out) = 0;
  /// Its size; or its corners and centre, as details.
  virtual bool ShowStoredRectInfoItf(Window window, const Rect& box, bool asCorners, Out out) = 0;
  /// Handles count around the box from its lower left corner: corners scale both ways and turn, the
  /// others scale one way and skew.
  virtual void SetTransformHandleItf(int handle) = 0;
  /// Without a handle it is the one set before. `asObject` tells as details what `box` the objects
  /// will have.
  virtual bool ShowScaleInfoItf(Window window, RealPoint factors, int handle, const Rect& box,
                                bool asObject, Out out) = 0;
  // Angles are degrees.
  virtual bool ShowRotationAngleItf(Window window, double angle, int handle, Out out) = 0;
  virtual bool ShowExtrudeInfoItf(Window window, double angle, bool withoutAngle, double depth,
                                  Out out) = 0;

  /// Of which the following tell the place, as details, with `asPoint`.
  virtual void SetCursorPointItf(Point point) = 0;
  virtual bool ShowEllipseAnglesItf(Window window, double start, double end, bool asPoint,
                                    Out out) = 0;
  virtual bool ShowRectangleCornersItf(Window window, RealPoint size, double radius, bool asPoint,
                                       Out out) = 0;
  enum class NodeHint { all = 30, kind = 31, chosen = 32 };
  /// `node` is the one that `kind` tells of.
  virtual bool ShowNodeHintItf(Window window, NodeHint hint, std::size_t nodes, std::size_t parts,
                               const ComponentPoint& node, bool isPolygon, bool asPoint,
                               Out out) = 0;
  enum class Counted { letters = 42 };
  virtual bool ShowToolCountTextItf(Window window, int count, Counted kind, bool asPoint,
                                    Out out) = 0;
  /// Of the curve's points those that are chosen, as details.
  virtual bool ShowNodeEditInfoItf(Window window, const ComponentPath& curve,
                                   std::span<const std::size_t> chosen, Out out) = 0;

  /// Where a drag has begun.
  virtual void SetAnchorPointItf(Point anchor) = 0;
  virtual bool ShowStartEndPointsItf(Window window, Point end, Out out) = 0;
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
  virtual bool ShowToolOffsetTextItf(Window window, Offset kind, Point way, bool asPoints,
                                     Out out) = 0;

  // The selection. The bar tells it by itself while nothing else is written.

  virtual bool ShowObjectInfoItf(Window window, StatusObjectInfo* out) = 0;
  virtual bool ShowActiveViewObjectInfoItf() = 0;
  virtual void ClearSelectionInfoItf() = 0;
  /// In place of those of the selection, until another tool is chosen; null gives a swatch back.
  virtual void ShowFillOutlineInfoItf(IDispatch* fill, IDispatch* outline) = 0;

  // The pointer, until it moves again.

  virtual bool ShowWorldPositionItf(Window window, RealPoint place) = 0;
  virtual bool ShowDevicePositionItf(Window window, PixelPoint pixel) = 0;
  virtual bool ShowSnappedPositionItf(Window window, PixelPoint pixel) = 0;
  /// `reference` is where the line begins that is being drawn.
  virtual bool ShowSnappedDevicePositionItf(Window window, PixelPoint pixel, Point reference) = 0;
  virtual bool ShowCursorTargetItf(Window window) = 0;

  // Anything else.

  enum class Pane {
    position = 29576,
    cursorTarget = 29577,
    /// What is selected, or what a tool measures.
    information = 43143,
    details = 43144,
    /// What the tool does next.
    prompt = 43146
  };
  /// An empty text gives the pane back.
  virtual void SetCategoryTextItf(const std::string& text, Pane pane) = 0;

  /// Nothing happens while a meter is shown.
  virtual void BeginProgressItf(bool isCancellable) = 0;
  /// Begins a meter that can be cancelled when there is none; 100 and -1 end it.
  virtual void SetProgressItf(int percent, const std::string& text) = 0;
  virtual void EndProgressItf() = 0;
  /// Between the steps of long work: true when the user wants it to end.
  virtual bool PumpKeyMessagesItf() = 0;

 protected:
  ~IVGStatusManager() = default;
};
