#include "module/states/TargetPicking.h"

#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Properties.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/ShapingCommands.h"
#include "module/docview/WVGView.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace {

using Operation = IDrawShapingData::Operation;

constexpr GUID state = stateClass(0xF4);
constexpr int stateNumber = 114;
constexpr double nearness = 4;

/// The clicked object takes the shape, the selected ones give it.
template <Operation operation>
Result shape(WVGDoc& document, const WNodeHandle& target) {
  IDrawShapingData data = usualShaping(operation);
  return RunShapingOnObjects(document, data, document.TreeMgr()->selectedNodes(ELocking::ordinary),
                             {target});
}

Result placeInside(WVGDoc& document, const WNodeHandle& container) {
  return LogInsetraPlaceInside(document, container, g_pVGApp->GetAppPrefs().GetAutoCenterInsetra());
}

Result copyProperties(WVGDoc& document, const WNodeHandle& from) {
  return LogCopyStyle(
      document, from,
      IDrawCopyStyleData::pen | IDrawCopyStyleData::outlineColour | IDrawCopyStyleData::fill);
}

struct TargetCommand {
  UINT command;
  Result (*run)(WVGDoc& document, const WNodeHandle& target);
};

std::vector<TargetCommand>& commands() {
  static std::vector<TargetCommand> commands = {
      {cmd::copyProperties, &copyProperties},
      {cmd::inFrontOfObject,
       [](WVGDoc& document, const WNodeHandle& target) {
         return LogArrangeBeforeObject(document, target);
       }},
      {cmd::behindObject,
       [](WVGDoc& document, const WNodeHandle& target) {
         return LogArrangeAfterObject(document, target);
       }},
      {cmd::placeInContainer, &placeInside},
      {cmd::weldToClickedObject, &shape<Operation::weld>},
      {cmd::intersectWithClickedObject, &shape<Operation::intersect>},
      {cmd::trimClickedObject, &shape<Operation::trim>},
  };
  return commands;
}

/// Lies above the tool in use until the user has clicked an object, or anything else.
class TargetPicking : public IDrawState {
 public:
  int GetStateNumber() const override { return stateNumber; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::hand; }

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case SM_START:
        command_ = UINT(wParam.number());
        view.SetCursor(Cursor::hand);
        break;
      case WM_LBUTTONDOWN:
        return take(static_cast<WVGView&>(view), lParam.point());
      case WM_RBUTTONDOWN:
        return leave();
      case WM_KEYDOWN:
        if (wParam.number() == VK_ESCAPE) leave();
        break;
      default:
        break;
    }
  }

 private:
  static void leave() { SMGetActiveStateMachine()->GotoPreviousState(SM_RESUME, {}, {}); }

  void take(WVGView& view, PixelPoint at) {
    WVGDoc& document = *view.GetDocument();
    const document::Version& version = document.version();
    const document::Node& page = *version.find(version.data().activePage);
    const document::Node* hit = document::objectAt(version, page, view.ZoomMgr()->ZMCgiDPtoLP(at),
                                                   view.zoom().pixelsInDrawing(nearness));
    const WNodeHandle target =
        hit ? document.handle(document::outermost(version, *hit)) : WNodeHandle();
    leave();
    if (!target || document.selection().contains(target.GetStaticID())) return;
    const auto row = std::ranges::find(commands(), command_, &TargetCommand::command);
    tools::report(row->run(document, target));
  }

  UINT command_ = 0;
};

void start(WVGDoc& document, UINT command) {
  if (command == cmd::inFrontOfObject || command == cmd::behindObject) {
    const Result allowed = CheckSelectedConnectorEnds(document);
    if (!allowed) return tools::report(allowed);
  }
  if (command == cmd::placeInContainer) restartBaseState();
  tools::report(SMCallState(state, SM_START, command));
}

}  // namespace

void initializeTargetPicking() {
  RegisterStateFactory(state, [] { return std::make_unique<TargetPicking>(); });
}

void addTargetCommand(UINT command, Result (*run)(WVGDoc& document, const WNodeHandle& target)) {
  commands().push_back({command, run});
}

void addTargetCommands(DocumentCommands& map) {
  for (const TargetCommand& each : commands()) map.command(each.command, &start);
}
