#include "tools/text/LinkFrames.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/text/LinkMarkers.h"
#include "application/text/ShownFrames.h"
#include "application/text/TextDrop.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/NewTexts.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "geometry/Shapes.h"
#include "names/texts/operations.h"
#include "names/texts/text.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateMachine.h"
#include "tools/base/TextOutlet.h"
#include "tools/text/DraggedFrame.h"
#include "tools/text/TextTargets.h"
#include "windows/Keys.h"

namespace tools {

namespace {

constexpr int linkNumber = 37;
constexpr GUID linkState = linkFramesState;

/// Between the frame and the pointer, the way in which the text will flow.
class Arrow : public Tarmis::CBaseTransientObject {
 public:
  void show(CZozivorView& view, const TextOutlet& source, Point to) {
    if (!isOnShownPage(source.frame) || !textOf(source.frame)) return hide(view);
    marker_ = linkMarkerTo(source.frame, to);
    if (!source.onwards) std::swap(marker_.out, marker_.in);
    zoom_ = &view.zoom();
    changed();
    view.GetTransientObjectMgr().AddObject(*this);
  }
  void hide(CZozivorView& view) { view.GetTransientObjectMgr().RemoveObject(*this); }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    DrawFrameLinkMarker(surface, *zoom_, marker_);
  }

 private:
  LinkMarker marker_;
  const WZoomManager* zoom_ = nullptr;
};

/// The page at a place, or else the active one, within its margins.
Rect roomOnPage(const CZozivorView& view, Point place) {
  const std::vector<Desktop::Paper>& papers = view.desktop().papers;
  const auto under = std::ranges::find_if(
      papers, [place](const Desktop::Paper& paper) { return paper.area.contains(place); });
  return document::roomForText((under == papers.end() ? papers.front() : *under).area,
                               view.GetDocument()->version().preferences());
}

class LinkFrames : public DragTool {
 public:
  int GetStateNumber() const override { return linkNumber; }
  GUID GetStateID() const override { return linkState; }
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

 protected:
  void start(CZozivorView& view, WPARAM source) override {
    const TextOutlet* from = source.record<TextOutlet>();
    from_ = from ? *from : TextOutlet();
    view.SetCursor(cursor_ = Cursor::writingInFrame);
    StatusSetCategoryText(loadString(texts::textHintLink), StatusPane::prompt);
  }
  void end(CZozivorView& view) override {
    arrow_.hide(view);
    StatusSetCategoryText({}, StatusPane::prompt);
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    Point place = at.place;
    const WNodeHandle to = textOnPapersAt(view, place);
    cursor_ = canFollow(to) || (!to && shapeAt(view, at.place)) ? Cursor::linking
                                                                : Cursor::writingInFrame;
    view.SetCursor(cursor_);
    arrow_.show(view, from_, at.place);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    const WNodeHandle to = textAt(view, at.place);
    if (to) {
      if (canFollow(to)) report(link(to));
    } else if (const WNodeHandle shape = shapeAt(view, at.place)) {
      goOnIn(*view.GetDocument(), shape.GetObjectBBox(), shape);
    } else if (!objectAt(view, at.place)) {
      goOnIn(*view.GetDocument(), roomOnPage(view, at.place), {});
    }
    leave();
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    band_.show(geometry::rectangle(draggedBox(from, to)));
    view.GetTransientObjectMgr().AddObject(band_);
  }
  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(band_); }
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    cancel(view);
    const auto box = textFrameOf(from, to);
    // The hand was only unsteady.
    if (!box) return click(view, from);
    goOnIn(*view.GetDocument(), *box, {});
    leave();
  }

  bool key(CZozivorView&, int key) override {
    if (key == VK_ESCAPE) leave();
    return true;
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    return CSnappingManager::How();
  }

 private:
  void leave() { goBack(SM_RETURN, linkNumber); }

  bool isForWeb() const { return isWebText(from_.frame); }

  /// One that text can go on in or along. Shapes hold none for the web.
  WNodeHandle shapeAt(const CZozivorView& view, Point place) const {
    if (isForWeb()) return {};
    const WNodeHandle around = textTargetAt(view, place, true).shape;
    return around ? around : textTargetAt(view, place, false).shape;
  }

  /// A frame of another text, with nothing linked to the side that is needed.
  bool canFollow(WNodeHandle to) const {
    return to && to.GetPathType() == document::PathType::paragraphText &&
           isWebText(to) == isForWeb() &&
           !(from_.onwards ? previousFrameOf(to) : nextFrameOf(to)) &&
           textOf(to) != textOf(from_.frame);
  }

  Result link(WNodeHandle to, WNodeHandle created = {}) const {
    const WNodeHandle before = from_.onwards ? from_.frame : previousFrameOf(from_.frame);
    return before ? LogTextLinkFrames(before, to, created)
                  : LogTextLinkFrames(to, from_.frame, created);
  }

  void goOnIn(CZozivorDoc& document, const Rect& box, WNodeHandle shape) {
    // The user may have undone it, or deleted it, since.
    if (!textOf(from_.frame)) return report(Result::failure(texts::operationNoText));
    const document::Version& version = document.version();
    // Text for the web stays on its layer.
    const document::Node* const layer =
        isForWeb() ? version.layerOf(*version.find(from_.frame.GetStaticID())) : nullptr;
    if (layer && !isFree(version, *layer, document::toChoose))
      return report(Result::failure(texts::operationLayerLocked));
    const Outcome<document::NodeId> below =
        layer ? Outcome<document::NodeId>(layer->id) : placeOfNewObjects(version);
    if (!below) return report(below.result());
    const auto add = [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
      const auto made = addFramedText(draft, box, *below);
      if (!made) return Result::failure(texts::operationNoText);
      if (!shape) {
        text::Frame next = frameOf(*draft.find(*made));
        next.columns = frameOf(*draft.find(from_.frame.GetStaticID())).columns;
        setFrame(draft, *made, std::move(next));
      } else if (canHoldText(shape)) {
        writeInShape(draft, *made, shape.GetStaticID());
      } else {
        runAlong(draft, *made, shape.GetStaticID(), {});
      }
      return std::vector{*made};
    };
    report(document::allOrNothing(document, [&] {
      document.GetTransactionMgr()->NameStep(document::Operation::linkFrames);
      const auto made = document::addObjects(document, document::Operation::createObject,
                                             document::Selects::nothing, add);
      return made ? link(made->front(), made->front()) : made.result();
    }));
  }

  TextOutlet from_;
  Arrow arrow_;
  RubberBand band_;
  Cursor cursor_ = Cursor::cross;
};

}  // namespace

void linkFrame(WNodeHandle from, bool onwards) {
  TextOutlet source{from, onwards};
  report(SMCallState(linkState, document::Ground::drawing, SM_START, Parameter::lent(source)));
}

void registerLinkFrames() {
  RegisterStateFactory(linkState, [] { return std::make_unique<LinkFrames>(); });
}

}  // namespace tools
