#include "tools/text/LinkFrames.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "geometry/Shapes.h"
#include "tools/base/Creation.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateMachine.h"
#include "tools/base/TextOutlet.h"
#include "tools/text/DraggedFrame.h"
#include "tools/text/TextTargets.h"
#include "windows/Keys.h"

namespace tools {

namespace {

constexpr int number = 37;
constexpr GUID state = linkFramesState;

class LinkFrames : public DragTool {
 public:
  int GetStateNumber() const override { return number; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

 protected:
  void start(CZozivorView& view, WPARAM source) override {
    const TextOutlet* from = source.record<TextOutlet>();
    from_ = from ? from->frame : WNodeHandle();
    view.SetCursor(cursor_ = Cursor::cross);
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    const WNodeHandle to = textAt(view, at.place);
    cursor_ = canFollow(to) || (!to && textTargetAt(view, at.place, true).shape) ? Cursor::hand
                                                                                 : Cursor::cross;
    view.SetCursor(cursor_);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    const WNodeHandle to = textAt(view, at.place);
    if (to) {
      if (canFollow(to)) report(LogTextLinkFrames(from_, to));
    } else if (const TextTarget target = textTargetAt(view, at.place, true); target.shape) {
      goOnIn(*view.GetDocument(), target.shape.GetObjectBBox(), target.shape);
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
    if (const auto box = textFrameOf(from, to)) goOnIn(*view.GetDocument(), *box, {});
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
  static void leave() {
    if (IDrawStateMachine* machine = SMGetActiveStateMachine()) {
      machine->GotoPreviousState(SM_RETURN, number, {});
    }
  }

  /// A frame that follows no other, of another text.
  bool canFollow(WNodeHandle to) const {
    return to && to.GetPathType() == document::PathType::paragraphText &&
           !TUSRGetPrevTextFrame(to) && TUSRGetTextStreamPtr(to) != TUSRGetTextStreamPtr(from_);
  }

  void goOnIn(CZozivorDoc& document, const Rect& box, WNodeHandle shape) {
    const WNodeHandle made = TUSRCreateBulkTextObject(document, box);
    if (!made) return report(Result::failure(loadString("operation.layer-locked")));
    if (shape) {
      (void)document.edit([&](document::Draft& draft) {
        document::fillShape(draft, made.GetStaticID(), shape.GetStaticID());
        return Result();
      });
    }
    const Result linked = LogTextLinkFrames(from_, made, made);
    if (!linked) document.GetTransactionMgr()->TakeBackUnlogged();
    report(linked);
  }

  WNodeHandle from_;
  RubberBand band_;
  Cursor cursor_ = Cursor::cross;
};

}  // namespace

void linkFrame(WNodeHandle from) {
  TextOutlet source{from};
  report(SMCallState(state, SM_START, Parameter::lent(source)));
}

void registerLinkFrames() {
  RegisterStateFactory(state, [] { return std::make_unique<LinkFrames>(); });
}

}  // namespace tools
