// Places files and applets of web pages: the user drags out their room, or clicks for a square.
// With Shift another one can follow.

#include "application/transient/CTransientObjectMgr.h"
#include "geometry/Shapes.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/ViewCommands.h"
#include "module/states/ZAdadStateMachine.h"
#include "module/web/ActiveObject.h"
#include "module/web/Web.h"
#include "module/web/WebLayer.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateMachine.h"
#include "tools/text/DraggedFrame.h"
#include "windows/Keys.h"

namespace web {

namespace {

constexpr GUID state = "5f85ccd1-041c-11d4-b32e-00a0c9e8a837"_guid;

class CStateHtmlObject : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 112; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

 protected:
  void start(CZozivorView&, WPARAM command) override {
    object_.kind = command.number() == cmd::insertApplet ? ActiveKind::applet : ActiveKind::file;
  }
  void click(CZozivorView& view, const tools::Pointer& at) override {
    place(view, {at.place.x, at.place.y, at.place.x, at.place.y}, at.shift);
  }
  void drag(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    band_.show(geometry::rectangle(tools::draggedBox(from, to)));
    view.GetTransientObjectMgr().AddObject(band_);
    view.GetTransientObjectMgr().UpdateObjects();
  }
  void release(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    cancel(view);
    place(view, tools::draggedBox(from, to), to.shift);
  }
  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(band_); }
  bool key(CZozivorView&, int key) override {
    if (key != VK_ESCAPE && key != VK_SPACE) return false;
    goBack();
    return true;
  }

 private:
  void place(CZozivorView& view, const Rect& box, bool isGoingOn) {
    tools::report(placeActiveObject(*static_cast<WVGView&>(view).GetDocument(), object_, box));
    if (!isGoingOn) goBack();
  }

  ActiveObject object_;
  tools::RubberBand band_{{.dotted = true}};
};

}  // namespace

void addActiveTool() {
  RegisterStateFactory(state, [] { return std::make_unique<CStateHtmlObject>(); });
  addCommands<WVGDoc>([](DocumentCommands& map) {
    for (const UINT command : {cmd::insertApplet, cmd::insertEmbeddedFile}) {
      map.command(command,
                  [command](WVGDoc& document) {
                    restartBaseState();
                    if (Result refusal = refusalOfWebLayer(document); !refusal)
                      return tools::report(refusal);
                    tools::report(SMCallState(state, document::Ground::drawing, SM_START, command));
                  })
          .update(command, [](WVGDoc& document, CCmdUI& ui) {
            ui.Enable(!document.GetSelectionInfo().IsEditingContainerContents());
          });
    }
  });
}

}  // namespace web
