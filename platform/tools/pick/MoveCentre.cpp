/*
 * Drags the centre of the selection and lets the document hold the value meanwhile. A press
 * records the state before, each drag step overwrites the document's centre and the preview, a
 * cancel writes the recorded value back, and a release reads the final place from the document.
 * Only for a single object or a blend can a release report a command; with other selections the
 * centre just stays in the document.
 */
#include "tools/pick/MoveCentre.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/operations/Objects.h"
#include "document/snapping/ObjectPoints.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"
#include "tools/base/StateRegistry.h"

namespace {

using tools::Pointer;
using tools::SelectionBox;

/// The drawing keeps the centre meanwhile, so that all who show it follow.
class MoveCentre : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 24; }
  GUID GetStateID() const override { return moveCentreState; }
  bool showsCrossHair() const override { return true; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::move; }
  const SelectionPreview* GetPreview() const override { return preview_ ? &*preview_ : nullptr; }

 protected:
  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    return isDragging() ? std::optional(CSnappingManager::How{.findsGuides = false}) : std::nullopt;
  }

  void press(CZozivorView& view, const Pointer&) override {
    // Two records are needed: kept_ may be empty and is what a cancel writes back, while before_
    // is a real place by which to hold and with which the release compares.
    kept_ = view.GetDocument()->selectionCentre();
    before_ = SelectionBox(view, SelectionBox::Use::measuring).current().centre();
    holdBy(view, before_);
  }

  void drag(CZozivorView& view, const Pointer&, const Pointer& to) override {
    const RealPoint centre = to.constrains() ? nearestSpecialPlace(view, to.exact) : to.exact;
    view.GetDocument()->setSelectionCentre(centre);
    preview_ = SelectionPreview{{}, centre};
    tell(view, to, tools::placeText(view, centre));
  }

  void cancel(CZozivorView& view) override {
    preview_.reset();
    view.GetDocument()->setSelectionCentre(kept_);
  }

  void release(CZozivorView& view, const Pointer&, const Pointer&) override {
    preview_.reset();
    CZozivorDoc& document = *view.GetDocument();
    // Has to be read before the document's centre is cleared below. If there is none, before_
    // stands in, so the comparison finds no move and nothing is reported.
    const Point centre = rounded(document.selectionCentre().value_or(before_));
    // That of a single object is a part of it, and so is that of a blend with its shapes.
    const document::Node* const blend = document.version().find(effectMeantBy(
        document.version(), document::selectedNow(document), document::PathType::blend));
    const bool isBlend = blend && !isKeyFrameBlend(document.version(), *blend);
    if (!tools::onlySelected(document) && !isBlend) return;
    document.setSelectionCentre({});
    // Both sides are rounded: a drag from 10.2 to 10.4 gives 10 twice and leaves no command.
    if (centre == rounded(before_)) return;
    const document::Subject moved = isBlend ? document::Subject(document, {document.handle(*blend)})
                                            : document::Subject(document);
    tools::report(LogObjectMoveCentre(moved, centre));
  }

 private:
  /// A handle, the middle of the box, or that of the ellipse from which an arc or a pie is cut.
  static RealPoint nearestSpecialPlace(CZozivorView& view, RealPoint to) {
    SelectionBox box(view, SelectionBox::Use::measuring);
    if (box.current().isEmpty()) return to;
    const RealPoint onBox = box.nearestHandle(to);
    const document::Node* only = tools::onlySelected(*view.GetDocument());
    if (!only || only->pathType != document::PathType::ellipse) return onBox;
    const auto middle =
        objectPoint(view.GetDocument()->version(), *only, document::snapIndex::centre);
    // The middle of the ellipse has to be strictly nearer: with a handle 10 units from the pointer
    // and the middle 4 away the middle wins, at 10 and 10 the handle does.
    return middle && length(*middle - to) < length(onBox - to) ? *middle : onBox;
  }

  std::optional<RealPoint> kept_;
  RealPoint before_;
  std::optional<SelectionPreview> preview_;
};

}  // namespace

void InitializeMoveCentre() {
  RegisterStateFactory(moveCentreState, [] { return std::make_unique<MoveCentre>(); });
}
