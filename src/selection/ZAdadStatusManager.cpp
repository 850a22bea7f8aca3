/*
 * Turns the figures of tools, the pointer and the selection into texts for the status display.
 * Most Show methods build a text with a function of tools or status and pass it to tell, which
 * either fills the caller's string or sends the text to a pane. Their result says whether there
 * was anything to show, which for most means that a view was given. The anchor, the cursor point
 * and the handle are stored by their setters beforehand and read by later Show calls.
 * statusManager() hands out one shared object, so these three values are common to all views and
 * documents.
 */
#include "module/selection/ZAdadStatusManager.h"

#include <algorithm>

#include "application/StatusTexts.h"
#include "application/snapping/CSnappingManager.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/selection/ObjectDescription.h"
#include "names/texts/status.h"
#include "names/texts/tools.h"
#include "tools/base/Readouts.h"

namespace {

using Drawn = IVGStatusManager::Drawn;

// A kind that has no row here gets an empty subject in ShowLayerHintByKindItf, which then leads to
// the layer warning instead of a hint.
constexpr std::pair<Drawn, TextId> namesOfKinds[] = {
    {Drawn::framedText, texts::framedText}, {Drawn::cells, texts::gridOfCells},
    {Drawn::dimension, texts::dimension},   {Drawn::callout, texts::callout},
    {Drawn::connector, texts::connector},
};

using Offset = IVGStatusManager::Offset;

// Only the spacings have a row. ShowToolOffsetTextItf deals with compact before it searches here,
// and treats whatever is not found as a move.
constexpr std::pair<Offset, TextId> namesOfOffsets[] = {
    {Offset::lineSpacing, texts::readoutLineSpacing},
    {Offset::paragraphSpacing, texts::readoutParagraphSpacing},
    {Offset::characterSpacing, texts::readoutCharacterSpacing},
    {Offset::wordSpacing, texts::readoutWordSpacing},
};

constexpr int handles = 8;

// Handles 1, 3, 5 and 7 are corners and the even ones are sides. The number 9, which
// ShowScaleInfoItf also accepts, counts as a corner too, while 0 does not and needs its own test
// where it is allowed.
bool isCorner(int handle) {
  return handle % 2 == 1;
}

// The result is true in both cases, so that callers can write `view && tell(...)` and return false
// for a missing view alone. The pane has no effect when the text goes to the caller's string.
bool tell(std::string text, std::string* out, StatusPane pane = StatusPane::information) {
  if (out) {
    *out = std::move(text);
  } else {
    StatusSetCategoryText(std::move(text), pane);
  }
  return true;
}

// The flag chooses the half of the readout and the pane together, so that the longer text does not
// land in the information pane.
bool tell(tools::Readout readout, bool asDetails, std::string* out) {
  return asDetails ? tell(std::move(readout.details), out, StatusPane::details)
                   : tell(std::move(readout.status), out);
}

Measures measuresOf(const CZozivorView* view) {
  return Measures(view->GetDocument()->version());
}

const WVGDoc& documentOf(const CZozivorView* view) {
  return static_cast<const WVGDoc&>(*view->GetDocument());
}

class ZAdadStatusManager final : public IVGStatusManager {
 public:
  bool ShowLayerHint28907Itf(Out out) override { return showHint(texts::rectangle, out); }
  bool ShowLayerHint28908Itf(Out out) override { return showHint(texts::ellipse, out); }
  bool ShowLayerHint28909Itf(Out out) override { return showHint(texts::curve, out); }
  bool ShowLayerHint28955Itf(Out out) override { return showHint(texts::freeText, out); }
  bool ShowLayerHint29000Itf(Out out) override { return showHint(texts::polygon, out); }
  bool ShowLayerHint29004Itf(Out out) override { return showHint(texts::spiral, out); }
  // Works on the active document and not on a view, so it fails when no document is active. An
  // empty subject selects the warning.
  bool ShowLayerHintTextItf(const std::string& subject, Out out) override {
    const WVGDoc* document = GetActiveVGDoc();
    if (!document) return false;
    return tell(subject.empty() ? status::layerWarning(document->version())
                                : status::layerHint(document->version(), subject),
                out);
  }
  bool ShowLayerHintByKindItf(Drawn kind, Out out) override {
    const auto row = std::ranges::find(namesOfKinds, kind, &std::pair<Drawn, TextId>::first);
    return ShowLayerHintTextItf(row == std::end(namesOfKinds) ? "" : loadString(row->second), out);
  }

  // Here and in the methods below, `&&` keeps the text from being built without a view; the text
  // functions get `*view`, so the test has to come first.
  bool ShowValuePairItf(View view, RealPoint lengths, Out out) override {
    return view && tell(tools::sizeText(*view, lengths.x, lengths.y), out);
  }
  bool ShowDistanceItf(View view, double distance, Out out) override {
    return view && tell(tools::distanceText(*view, distance), out);
  }
  // Shows the details half of the readout, but in the information pane, because the plain tell is
  // called without a pane.
  bool ShowTwoPointsItf(View view, RealPoint from, RealPoint to, Out out) override {
    return view && tell(tools::moveReadout(*view, from, to, {}).details, out);
  }
  bool ShowCurveSegmentInfoItf(View view, const geometry::Segment& segment,
                               const geometry::Path& before, Out out) override {
    return view && tell(tools::segmentReadout(*view, segment, before).status, out);
  }
  // The box travels as a size and a shift: with left 10, bottom 20, width 30 and height 40, the
  // readout gets 30 by 40 and a translation by (10, 20).
  bool ShowStoredRectInfoItf(View view, const Rect& box, bool asCorners, Out out) override {
    return view && tell(tools::boxReadout(*view, double(box.width()), double(box.height()),
                                          Matrix::translation(box.left, box.bottom)),
                        asCorners, out);
  }
  void SetTransformHandleItf(int handle) override { handle_ = handle; }
  // With asObject the bounds of the box are shown, and the factors and the handle are ignored.
  bool ShowScaleInfoItf(View view, RealPoint factors, int handle, const Rect& box, bool asObject,
                        Out out) override {
    if (!view) return false;
    if (asObject) {
      return tell(status::FormatSelectionBoundsText(measuresOf(view), box), out,
                  StatusPane::details);
    }
    using enum tools::Stretched;
    // A handle outside 1 to 9 means that the caller does not know it, and the one from
    // SetTransformHandleItf is used. With 6 stored, a call with 0 is treated as a pull at handle
    // 6.
    const int pulled = handle >= 1 && handle <= handles + 1 ? handle : handle_;
    // Odd handles stretch both ways, 4 and 8 across, 2 and 6 up. The corner test must come first,
    // since the remainder by 4 only tells the even handles apart.
    const tools::Stretched way = isCorner(pulled) ? both : pulled % 4 == 0 ? across : up;
    return tell(tools::scaleReadout(*view, way, factors, {}).status, out);
  }
  // Corners and handle 0 rotate, while the other even handles skew. Both results go to the details
  // pane, though for a skew it is the status half of the readout.
  bool ShowRotationAngleItf(View view, Angle angle, int handle, Out out) override {
    if (!view) return false;
    if (handle != 0 && !isCorner(handle)) {
      return tell(tools::skewReadout(toDegrees(angle)).status, out, StatusPane::details);
    }
    // The angle that the selection already has, so that the readout can take it into account along
    // with the new one.
    const double before = documentOf(view).GetSelectionInfo().facts().angle.value;
    return tell(tools::rotationReadout(toDegrees(angle), before), true, out);
  }
  // With withoutAngle set, the angle is left out of the text altogether and its value does not
  // matter.
  bool ShowExtrudeInfoItf(View view, Angle angle, bool withoutAngle, double depth,
                          Out out) override {
    return view &&
           tell(tools::extrusionText(*view, depth,
                                     withoutAngle ? std::nullopt : std::optional(toDegrees(angle))),
                out);
  }

  // Read by the methods with an asPoint flag: when that is set, they ignore their other figures
  // and show this point, so it has to be stored before they are called.
  void SetCursorPointItf(Point point) override { cursor_ = RealPoint(point); }
  bool ShowEllipseAnglesItf(View view, Angle start, Angle end, bool asPoint, Out out) override {
    if (asPoint) return showCursorPoint(view, out);
    return view && tell(status::ellipseAngles(measuresOf(view), start, end), out);
  }
  bool ShowRectangleCornersItf(View view, RealPoint size, double radius, bool asPoint,
                               Out out) override {
    if (asPoint) return showCursorPoint(view, out);
    return view && tell(status::rectangleCorner(measuresOf(view), size.x, size.y, radius), out);
  }
  // The hint decides which arguments count: type for NodeHint::kind, both counts for
  // NodeHint::chosen, and for any other hint the counts together with whether the path is a
  // polygon.
  bool ShowNodeHintItf(View view, NodeHint hint, std::size_t nodes, std::size_t parts,
                       geometry::NodeType type, document::PathType kind, bool asPoint,
                       Out out) override {
    if (asPoint) return showCursorPoint(view, out);
    return view && tell(hint == NodeHint::kind ? status::nodeText(type)
                        : hint == NodeHint::chosen
                            ? status::chosenCount(nodes, parts)
                            : status::nodeCount(nodes, parts, kind == document::PathType::polygon),
                        out);
  }
  bool ShowToolCountTextItf(View view, int count, Counted, bool asPoint, Out out) override {
    if (asPoint) return showCursorPoint(view, out);
    return view && tell(filled(loadString(texts::readoutLetters), {std::to_string(count)}), out);
  }
  bool ShowNodeEditInfoItf(View view, const geometry::Path& path, const Matrix& toPage,
                           Out out) override {
    return view &&
           tell(status::chosenNodes(measuresOf(view), path, toPage), out, StatusPane::details);
  }

  // Must be stored before ShowStartEndPointsItf and before an offset of the move kind; otherwise
  // these measure from the previous anchor.
  void SetAnchorPointItf(Point anchor) override { anchor_ = RealPoint(anchor); }
  bool ShowStartEndPointsItf(View view, Point end, Out out) override {
    return ShowTwoPointsItf(view, anchor_, RealPoint(end), out);
  }
  bool ShowToolOffsetTextItf(View view, Offset kind, Point way, bool asPoints, Out out) override {
    // Only a move has end points to show, so asPoints with another kind is refused rather than
    // answered with an offset.
    if (!view || (asPoints && kind != Offset::move)) return false;
    if (kind == Offset::compact) return tell(tools::offsetText(*view, RealPoint(way)), out);
    const auto row = std::ranges::find(namesOfOffsets, kind, &std::pair<Offset, TextId>::first);
    if (row != std::end(namesOfOffsets)) {
      return tell(tools::spacingText(*view, loadString(row->second), RealPoint(way)), out);
    }
    // The way is relative to the anchor: an anchor of (100, 50) and a way of (20, -10) give a move
    // that ends at (120, 40).
    return tell(tools::moveReadout(*view, anchor_, anchor_ + RealPoint(way), view->drawingPlane()),
                asPoints, out);
  }

  // The selection is described only for a caller that passes out. Without it,
  // StatusClearSelectionInfo is called and no text is built here.
  bool ShowObjectInfoItf(View view, StatusObjectInfo* out) override {
    if (!view) return false;
    if (out) {
      ObjectDescription words = describeSelection(documentOf(view));
      *out = {std::move(words.line), std::move(words.details), std::move(words.fillText),
              std::move(words.outlineText)};
    } else {
      StatusClearSelectionInfo();
    }
    return true;
  }
  bool ShowActiveViewObjectInfoItf() override {
    return ShowObjectInfoItf(GetActiveVGView(), nullptr);
  }
  void ClearSelectionInfoItf() override { StatusClearSelectionInfo(); }
  void ShowFillOutlineInfoItf(std::shared_ptr<const fills::Fill> fill,
                              std::shared_ptr<const fills::Outline> outline) override {
    StatusSetHeldFill(std::move(fill));
    StatusSetHeldOutline(std::move(outline));
  }

  bool ShowWorldPositionItf(View view, RealPoint place) override {
    return view && tell(measuresOf(view).pointer(place), nullptr, StatusPane::position);
  }
  // Converts the pixel to drawing coordinates and shows it without snapping; the two methods below
  // show the snapped place.
  bool ShowDevicePositionItf(View view, PixelPoint pixel) override {
    return view && ShowWorldPositionItf(view, RealPoint(view->zoom().toDrawing(pixel)));
  }
  bool ShowSnappedPositionItf(View view, PixelPoint pixel) override {
    return showSnapped(view, pixel, {});
  }
  // The reference point becomes the anchor for the snapping; ShowSnappedPositionItf snaps without
  // one.
  bool ShowSnappedDevicePositionItf(View view, PixelPoint pixel, Point reference) override {
    return showSnapped(view, pixel, {.anchor = RealPoint(reference)});
  }
  // Reads the present hint of the snapping manager and does not snap by itself.
  bool ShowCursorTargetItf(View view) override {
    return view && tell(view->GetSnappingMgr().GetSnapHint(), nullptr, StatusPane::cursorTarget);
  }

  void SetCategoryTextItf(std::string text, StatusPane pane) override {
    StatusSetCategoryText(std::move(text), pane);
  }
  void BeginProgressItf(bool isCancellable) override { StatusBeginProgress(isCancellable); }
  void SetProgressItf(int percent, std::string text) override {
    StatusSetProgress(percent, std::move(text));
  }
  void EndProgressItf() override { StatusEndProgress(); }
  // The order matters: the reset drops an earlier request, so that the answer covers only what
  // arrives while messages are pumped. A reset after the pumping would lose that request.
  bool PumpKeyMessagesItf() override {
    StatusResetCancelRequest();
    StatusPumpKeyMessages();
    return StatusIsCancelRequested();
  }

 private:
  bool showHint(TextId subject, Out out) { return ShowLayerHintTextItf(loadString(subject), out); }
  bool showCursorPoint(View view, Out out) const {
    return view && tell(tools::placeText(*view, cursor_), out, StatusPane::details);
  }
  // Snapping works in drawing coordinates, hence the conversion before Snap. The result goes
  // through ShowWorldPositionItf and so to the position pane.
  bool showSnapped(View view, PixelPoint pixel, const CSnappingManager::How& how) {
    if (!view) return false;
    const RealPoint pointer(view->zoom().toDrawing(pixel));
    return ShowWorldPositionItf(view, view->GetSnappingMgr().Snap(pointer, how));
  }

  RealPoint anchor_;
  RealPoint cursor_;
  // Starts at a corner, so a scale without a known handle counts as stretched both ways until a
  // handle is stored.
  int handle_ = 1;
};

}  // namespace

// The object is created at the first call and lives until the program ends, so callers may keep
// the reference but must not delete it.
IVGStatusManager& statusManager() {
  static ZAdadStatusManager manager;
  return manager;
}
