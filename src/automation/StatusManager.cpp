#include "module/automation/StatusManager.h"

#include <algorithm>

#include "application/Status.h"
#include "application/StatusTexts.h"
#include "application/snapping/CSnappingManager.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/ComponentPaths.h"
#include "module/automation/coVGFill.h"
#include "module/automation/coVGOutline.h"
#include "module/automation/coVGWindow.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/selection/ObjectDescription.h"
#include "names/texts/status.h"
#include "names/texts/tools.h"
#include "tools/base/Readouts.h"

namespace {

using Drawn = IVGStatusManager::Drawn;

constexpr std::pair<Drawn, TextId> namesOfKinds[] = {
    {Drawn::framedText, texts::framedText}, {Drawn::cells, texts::gridOfCells},
    {Drawn::dimension, texts::dimension},   {Drawn::callout, texts::callout},
    {Drawn::connector, texts::connector},
};

using Offset = IVGStatusManager::Offset;

constexpr std::pair<Offset, TextId> namesOfOffsets[] = {
    {Offset::lineSpacing, texts::readoutLineSpacing},
    {Offset::paragraphSpacing, texts::readoutParagraphSpacing},
    {Offset::characterSpacing, texts::readoutCharacterSpacing},
    {Offset::wordSpacing, texts::readoutWordSpacing},
};

constexpr int handles = 8;

bool isCorner(int handle) {
  return handle % 2 == 1;
}

bool tell(std::string text, std::string* out, StatusPane pane = StatusPane::information) {
  if (out) {
    *out = std::move(text);
  } else {
    StatusSetCategoryText(std::move(text), pane);
  }
  return true;
}

bool tell(tools::Readout readout, bool asDetails, std::string* out) {
  return asDetails ? tell(std::move(readout.details), out, StatusPane::details)
                   : tell(std::move(readout.status), out);
}

/// Null for what is no window, or was closed.
WVGView* viewOf(IDispatch* window) {
  const auto* const known = dynamic_cast<const coVGWindow*>(window);
  return known ? known->find() : nullptr;
}

Measures measuresOf(const WVGView& view) {
  return Measures(view.GetDocument()->version());
}

/// The last part of a line half drawn, and what comes before it.
tools::Readout lastSegment(const WVGView& view, geometry::Path curve) {
  std::optional<geometry::SegmentPlace> last;
  for (const geometry::SegmentPlace each : geometry::segmentsOf(curve)) last = each;
  if (!last) return {};
  const geometry::Segment segment = last->segment();
  curve.points.resize(last->first() + 1);
  curve.types.resize(last->first() + 1);
  return tools::segmentReadout(view, segment, curve);
}

class ZAdadStatusManager final : public Implements<IVGStatusManager> {
 public:
  bool ShowLayerHint28907Itf(Out out) override { return showHint(texts::rectangle, out); }
  bool ShowLayerHint28908Itf(Out out) override { return showHint(texts::ellipse, out); }
  bool ShowLayerHint28909Itf(Out out) override { return showHint(texts::curve, out); }
  bool ShowLayerHint28955Itf(Out out) override { return showHint(texts::freeText, out); }
  bool ShowLayerHint29000Itf(Out out) override { return showHint(texts::polygon, out); }
  bool ShowLayerHint29004Itf(Out out) override { return showHint(texts::spiral, out); }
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

  bool ShowValuePairItf(Window window, RealPoint lengths, Out out) override {
    const WVGView* const view = viewOf(window);
    return view && tell(tools::sizeText(*view, lengths.x, lengths.y), out);
  }
  bool ShowDistanceItf(Window window, double distance, Out out) override {
    const WVGView* const view = viewOf(window);
    return view && tell(tools::distanceText(*view, distance), out);
  }
  bool ShowTwoPointsItf(Window window, RealPoint from, RealPoint to, Out out) override {
    const WVGView* const view = viewOf(window);
    return view && tell(tools::moveReadout(*view, from, to, {}).details, out);
  }
  bool ShowCurveSegmentInfoItf(Window window, const ComponentPath& curve, Out out) override {
    const WVGView* const view = viewOf(window);
    return view && tell(lastSegment(*view, pathOf(curve)).status, out);
  }
  bool ShowStoredRectInfoItf(Window window, const Rect& box, bool asCorners, Out out) override {
    const WVGView* const view = viewOf(window);
    return view && tell(tools::boxReadout(*view, double(box.width()), double(box.height()),
                                          Matrix::translation(box.left, box.bottom)),
                        asCorners, out);
  }
  void SetTransformHandleItf(int handle) override { handle_ = handle; }
  bool ShowScaleInfoItf(Window window, RealPoint factors, int handle, const Rect& box,
                        bool asObject, Out out) override {
    const WVGView* const view = viewOf(window);
    if (!view) return false;
    if (asObject) {
      return tell(status::FormatSelectionBoundsText(measuresOf(*view), box), out,
                  StatusPane::details);
    }
    using enum tools::Stretched;
    const int pulled = handle >= 1 && handle <= handles + 1 ? handle : handle_;
    const tools::Stretched way = isCorner(pulled) ? both : pulled % 4 == 0 ? across : up;
    return tell(tools::scaleReadout(*view, way, factors, {}).status, out);
  }
  bool ShowRotationAngleItf(Window window, double angle, int handle, Out out) override {
    const WVGView* const view = viewOf(window);
    if (!view) return false;
    if (handle != 0 && !isCorner(handle))
      return tell(tools::skewReadout(angle).status, out, StatusPane::details);
    const double before = view->GetDocument()->GetSelectionInfo().facts().angle.value;
    return tell(tools::rotationReadout(angle, before), true, out);
  }
  bool ShowExtrudeInfoItf(Window window, double angle, bool withoutAngle, double depth,
                          Out out) override {
    const WVGView* const view = viewOf(window);
    return view && tell(tools::extrusionText(
                            *view, depth,
                            withoutAngle ? std::nullopt : std::optional(toDegrees(toAngle(angle)))),
                        out);
  }

  void SetCursorPointItf(Point point) override { cursor_ = RealPoint(point); }
  bool ShowEllipseAnglesItf(Window window, double start, double end, bool asPoint,
                            Out out) override {
    const WVGView* const view = viewOf(window);
    if (asPoint) return showCursorPoint(view, out);
    return view &&
           tell(status::ellipseAngles(measuresOf(*view), toAngle(start), toAngle(end)), out);
  }
  bool ShowRectangleCornersItf(Window window, RealPoint size, double radius, bool asPoint,
                               Out out) override {
    const WVGView* const view = viewOf(window);
    if (asPoint) return showCursorPoint(view, out);
    return view && tell(status::rectangleCorner(measuresOf(*view), size.x, size.y, radius), out);
  }
  bool ShowNodeHintItf(Window window, NodeHint hint, std::size_t nodes, std::size_t parts,
                       const ComponentPoint& node, bool isPolygon, bool asPoint, Out out) override {
    const WVGView* const view = viewOf(window);
    if (asPoint) return showCursorPoint(view, out);
    if (!view) return false;
    if (hint == NodeHint::chosen) return tell(status::chosenCount(nodes, parts), out);
    if (hint == NodeHint::all) return tell(status::nodeCount(nodes, parts, isPolygon), out);
    geometry::NodeType type{geometry::PointKind(node.kind)};
    type.setClosed(node.isClosed);
    return tell(status::nodeText(type), out);
  }
  bool ShowToolCountTextItf(Window window, int count, Counted, bool asPoint, Out out) override {
    const WVGView* const view = viewOf(window);
    if (asPoint) return showCursorPoint(view, out);
    return view && tell(filled(loadString(texts::readoutLetters), {std::to_string(count)}), out);
  }
  bool ShowNodeEditInfoItf(Window window, const ComponentPath& curve,
                           std::span<const std::size_t> chosen, Out out) override {
    const WVGView* const view = viewOf(window);
    if (!view) return false;
    geometry::Path path = pathOf(curve);
    for (const std::size_t each : chosen) {
      if (each < path.types.size()) path.types[each].setEnabled(true);
    }
    return tell(status::chosenNodes(measuresOf(*view), path, {}), out, StatusPane::details);
  }

  void SetAnchorPointItf(Point anchor) override { anchor_ = RealPoint(anchor); }
  bool ShowStartEndPointsItf(Window window, Point end, Out out) override {
    return ShowTwoPointsItf(window, anchor_, RealPoint(end), out);
  }
  bool ShowToolOffsetTextItf(Window window, Offset kind, Point way, bool asPoints,
                             Out out) override {
    const WVGView* const view = viewOf(window);
    if (!view || (asPoints && kind != Offset::move)) return false;
    if (kind == Offset::compact) return tell(tools::offsetText(*view, RealPoint(way)), out);
    const auto row = std::ranges::find(namesOfOffsets, kind, &std::pair<Offset, TextId>::first);
    if (row != std::end(namesOfOffsets))
      return tell(tools::spacingText(*view, loadString(row->second), RealPoint(way)), out);
    return tell(tools::moveReadout(*view, anchor_, anchor_ + RealPoint(way), view->drawingPlane()),
                asPoints, out);
  }

  bool ShowObjectInfoItf(Window window, StatusObjectInfo* out) override {
    return showObjects(viewOf(window), out);
  }
  bool ShowActiveViewObjectInfoItf() override { return showObjects(GetActiveVGView(), nullptr); }
  void ClearSelectionInfoItf() override { StatusClearSelectionInfo(); }
  void ShowFillOutlineInfoItf(IDispatch* fill, IDispatch* outline) override {
    const auto* const knownFill = dynamic_cast<const coVGFill*>(fill);
    const auto* const knownOutline = dynamic_cast<const coVGOutline*>(outline);
    StatusSetHeldFill(knownFill ? std::make_shared<fills::Fill>(knownFill->fill()) : nullptr);
    StatusSetHeldOutline(knownOutline ? std::make_shared<fills::Outline>(knownOutline->outline())
                                      : nullptr);
  }

  bool ShowWorldPositionItf(Window window, RealPoint place) override {
    return showPosition(viewOf(window), place);
  }
  bool ShowDevicePositionItf(Window window, PixelPoint pixel) override {
    const WVGView* const view = viewOf(window);
    return view && showPosition(view, RealPoint(view->zoom().toDrawing(pixel)));
  }
  bool ShowSnappedPositionItf(Window window, PixelPoint pixel) override {
    return showSnapped(viewOf(window), pixel, {});
  }
  bool ShowSnappedDevicePositionItf(Window window, PixelPoint pixel, Point reference) override {
    return showSnapped(viewOf(window), pixel, {.anchor = RealPoint(reference)});
  }
  bool ShowCursorTargetItf(Window window) override {
    WVGView* const view = viewOf(window);
    return view && tell(view->GetSnappingMgr().GetSnapHint(), nullptr, StatusPane::cursorTarget);
  }

  void SetCategoryTextItf(const std::string& text, Pane pane) override {
    StatusSetCategoryText(text, StatusPane(pane));
  }
  void BeginProgressItf(bool isCancellable) override {
    // Who has stopped other work has not stopped this.
    if (!StatusIsProgressShown()) StatusResetCancelRequest();
    StatusBeginProgress(isCancellable);
  }
  void SetProgressItf(int percent, const std::string& text) override {
    if (!StatusIsProgressShown()) StatusResetCancelRequest();
    StatusSetProgress(percent, text);
  }
  void EndProgressItf() override { StatusEndProgress(); }
  bool PumpKeyMessagesItf() override {
    StatusPumpKeyMessages();
    return StatusIsCancelRequested();
  }

 private:
  bool showHint(TextId subject, Out out) { return ShowLayerHintTextItf(loadString(subject), out); }
  bool showCursorPoint(const WVGView* view, Out out) const {
    return view && tell(tools::placeText(*view, cursor_), out, StatusPane::details);
  }
  static bool showObjects(const WVGView* view, StatusObjectInfo* out) {
    if (!view) return false;
    if (out) {
      ObjectDescription words = describeSelection(*view->GetDocument());
      *out = {std::move(words.line), std::move(words.details), std::move(words.fillText),
              std::move(words.outlineText)};
    } else {
      StatusClearSelectionInfo();
    }
    return true;
  }
  static bool showPosition(const WVGView* view, RealPoint place) {
    return view && tell(measuresOf(*view).pointer(place), nullptr, StatusPane::position);
  }
  static bool showSnapped(WVGView* view, PixelPoint pixel, const CSnappingManager::How& how) {
    if (!view) return false;
    const RealPoint pointer(view->zoom().toDrawing(pixel));
    return showPosition(view, view->GetSnappingMgr().Snap(pointer, how));
  }

  RealPoint anchor_;
  RealPoint cursor_;
  int handle_ = 1;
};

}  // namespace

const ComPtr<IVGStatusManager>& statusManager() {
  static const ComPtr<IVGStatusManager> manager = makeCom<ZAdadStatusManager>();
  return manager;
}
