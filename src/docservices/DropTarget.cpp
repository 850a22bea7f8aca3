/*
 * Turns a drag over a drawing into a moving frame and, when it ends in a drop, into objects in the
 * document. OnDragEnter() measures once what is dragged and keeps the box in held_ around the
 * point by which it is held; OnDragOver() then only shifts that box to the snapped place and
 * chooses the effect. Both drop handlers work out the place, clear the landing and leave the
 * change itself to put(). The mouse button has to be remembered while dragging, because OnDropEx()
 * is given no key state.
 */
#include "module/docservices/DropTarget.h"

#include <algorithm>

#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/PageTree.h"
#include "filters/ForeignPicture.h"
#include "folders/Errand.h"
#include "geometry/Shapes.h"
#include "module/docservices/DropMenu.h"
#include "module/docservices/Pasting.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/transfer/ZAdadSrvrItem.h"
#include "module/filters/Placing.h"
#include "module/states/SelectionDrag.h"
#include "tools/base/Creation.h"
#include "tools/base/Readouts.h"

namespace {

/// As large as the picture says, unless it would hide the page; nothing for other files.
std::optional<Rect> boxOfPicture(const document::Version& drawing, const std::string& path) {
  const auto file = InputFile::open(path);
  // A file that can't be opened and one without a readable picture header end in the same empty
  // answer.
  const auto header = file ? filters::readPictureHeader(*file) : file.result();
  if (!header) return std::nullopt;
  // Pixels divided by pixels per inch give inches, and these become drawing units: 600 pixels at
  // 300 per inch are 2 inches.
  double width = header->size.width / header->horizontal.perInch() * unitsPerInch;
  double height = header->size.height / header->vertical.perInch() * unitsPerInch;
  const double scale = scaleToPage(drawing, width, height);
  width *= scale;
  height *= scale;
  // The middle lies at the origin, where the pointer holds the picture, and y grows upwards: 400
  // by 200 units give left -200, top 100, right 200 and bottom -100.
  return Rect{toUnit(-width / 2), toUnit(height / 2), toUnit(width / 2), toUnit(-height / 2)};
}

/// The pointer waits for no disc that is dead: then it does without a frame.
std::optional<Rect> boxOfPictureSoon(const document::Version& drawing, const std::string& path) {
  constexpr auto patience = std::chrono::milliseconds(200);
  const auto box = std::make_shared<std::optional<Rect>>();
  // The task holds the shared result and its own copies of the drawing and the path, so nothing it
  // uses belongs to this call, should it outlast the wait.
  const Errand reading([=](Progress&) { *box = boxOfPicture(drawing, path); });
  // When the time has run out the result isn't touched, since the task may still be writing it.
  return reading.waitFor(patience) ? *box : std::nullopt;
}

/// Where things lie around the pointer when they are dropped there (see Pasting.h).
std::optional<Rect> boxAroundPointer(const WVGDoc& document, const COleDataObject& data) {
  // Kept in a variable because any_cast gives a pointer into it.
  const std::any attached = data.attached();
  if (const auto* const item = std::any_cast<std::shared_ptr<const ZAdadSrvrItem>>(&attached)) {
    Rect box;
    for (const document::NodeId id : (*item)->objects())
      box.include((*item)->version().box(*(*item)->version().find(id)));
    // Objects of another drawing hang by their top left corner, the same corner that
    // insertNative() in Pasting.cpp moves to the drop.
    const Point held = isDraggedFrom(document) ? GetDragPoint() : Point{box.left, box.top};
    return box.isEmpty() ? std::nullopt
                         : std::optional(Matrix::translation(-held.x, -held.y).mapBox(box));
  }
  if (!data.filesElsewhere().empty()) return std::nullopt;
  const std::vector<std::string> files = data.files();
  return files.size() == 1 ? boxOfPictureSoon(document.version(), files.front()) : std::nullopt;
}

/// Null for data that are no files.
const PasteFormat* linkFormatOf(const COleDataObject& data) {
  const std::vector<const PasteFormat*> usable = pasteFormatsOf(data);
  const auto found = std::ranges::find(usable, PasteFormat::Kind::linkedFiles, &PasteFormat::kind);
  return found == usable.end() ? nullptr : *found;
}

}  // namespace

DrawingDropTarget::DrawingDropTarget(WVGView& view) : view_(view) {
  Register(view);
}

DrawingDropTarget::~DrawingDropTarget() = default;

bool DrawingDropTarget::mayLand(const COleDataObject& data) const {
  const WVGDoc& document = *view_.GetDocument();
  const bool isPartOfWindow =
      data.IsDataAvailable("Nubix DockObject") || data.IsDataAvailable("Nubix Menu");
  return !isPartOfWindow && !document.IsExclusiveOperationRunning() &&
         document::placeOfNewObjects(document.version()) && !pasteFormatsOf(data).empty();
}

Point DrawingDropTarget::placeOf(PixelPoint at) const {
  // Hovering and dropping both come through here, so things land where the frame was shown.
  return rounded(view_.GetSnappingMgr().Snap(view_.ZoomMgr()->toDrawing(at)));
}

void DrawingDropTarget::showLanding(Point place) {
  StatusSetCategoryText(tools::placeText(view_, place), StatusPane::details);
  Tarmis::CTransientObjectMgr& feedback = view_.GetTransientObjectMgr();
  if (held_) {
    // held_ surrounds the origin, so shifting it by the place is enough: -200 to 200 becomes 800
    // to 1200 with the pointer at 1000.
    frame_.show(geometry::rectangle(Matrix::translation(place.x, place.y).mapBox(*held_)));
    feedback.AddObject(frame_);
  }
  // The program comes to no rest before the drop.
  feedback.UpdateObjects();
}

// Callers that still need a place call placeOf() before this, so that a mark left by snapping is
// cleared too. held_ is empty afterwards.
void DrawingDropTarget::hideLanding() {
  view_.GetTransientObjectMgr().RemoveObject(frame_);
  view_.GetSnappingMgr().hideMark();
  StatusSetCategoryText({}, StatusPane::details);
  held_.reset();
}

unsigned DrawingDropTarget::OnDragEnter(CWnd& window, const COleDataObject& data, UINT keys,
                                        PixelPoint at) {
  // Measuring may have to read a file, so it is done on entry and not again for each movement.
  held_ = boxAroundPointer(*view_.GetDocument(), data);
  return OnDragOver(window, data, keys, at);
}

unsigned DrawingDropTarget::OnDragOver(CWnd&, const COleDataObject& data, UINT keys,
                                       PixelPoint at) {
  const bool isOwn = isDraggedFrom(*view_.GetDocument());
  if (!isOwn && !mayLand(data)) return DROPEFFECT_NONE;
  isByRightButton_ = keys & MK_RBUTTON;
  showLanding(placeOf(at));
  constexpr UINT linking = MK_CONTROL | MK_SHIFT;
  // Both keys together link only files that come from elsewhere. Foreign data without files are
  // copied instead, and own objects move unless Ctrl is held.
  if (!isOwn && (keys & linking) == linking && linkFormatOf(data)) return DROPEFFECT_LINK;
  return isOwn && !(keys & MK_CONTROL) ? DROPEFFECT_MOVE : DROPEFFECT_COPY;
}

void DrawingDropTarget::OnDragLeave(CWnd&) {
  hideLanding();
}

bool DrawingDropTarget::put(const COleDataObject& data, unsigned effect, const PasteFormat* format,
                            Point place) {
  WVGDoc& document = *view_.GetDocument();
  // Objects dragged within the same drawing aren't read from the data again; the effect only tells
  // whether the originals stay.
  if (isDraggedFrom(document)) return dropDragged(document, place, effect == DROPEFFECT_COPY);
  const Result dropped = format ? PasteDataObjectFormat(document, *format, data, place)
                                : pasteData(document, data, place);
  tools::report(dropped);
  // The user goes on here, and no longer where he has dragged them from.
  if (dropped) view_.SetFocus();
  return dropped.ok();
}

bool DrawingDropTarget::OnDrop(CWnd&, const COleDataObject& data, unsigned effect, PixelPoint at) {
  const Point place = placeOf(at);
  hideLanding();
  // Without a format put() would take the best one, which need not be the link that the pointer
  // promised.
  return put(data, effect, effect == DROPEFFECT_LINK ? linkFormatOf(data) : nullptr, place);
}

unsigned DrawingDropTarget::OnDropEx(CWnd& window, const COleDataObject& data, unsigned effect,
                                     unsigned allowed, PixelPoint at) {
  if (!isByRightButton_) return COleDropTarget::OnDropEx(window, data, effect, allowed, at);
  const Point place = placeOf(at);
  hideLanding();
  const DropChoice choice = askAboutDrop(window, data, allowed, at);
  const bool isWanted = choice.effect != DROPEFFECT_NONE;
  // The source learns what really happened. After a move it may remove its originals, so a drop
  // that failed or was declined must answer DROPEFFECT_NONE.
  return isWanted && put(data, choice.effect, choice.format, place) ? choice.effect
                                                                    : DROPEFFECT_NONE;
}
