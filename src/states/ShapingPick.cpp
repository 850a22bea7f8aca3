#include "module/states/ShapingPick.h"

#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TextShapes.h"
#include "document/UnderWay.h"
#include "document/operations/shapes/ShapeQueries.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ShapingCommands.h"
#include "module/docview/WVGView.h"
#include "module/frame/CommandGates.h"
#include "names/commands.h"
#include "names/texts/shapes.h"
#include "tools/base/Creation.h"
#include "tools/base/PickingState.h"
#include "tools/base/Pointing.h"
#include "tools/base/RubberBand.h"
#include "tools/base/SelectionBox.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "tools/pick/Picking.h"
#include "windows/CWinApp.h"
#include "windows/Keys.h"

namespace {

using document::Nodes;
using Shaping = IDrawShapingData::Kind;

constexpr GUID state = stateClass(0xF4);
constexpr int stateNumber = 114;

template <Shaping operation>
Result shape(WVGDoc& document, const Nodes& sources, const Nodes& targets, Point) {
  IDrawShapingData data = chosenShaping(operation);
  return RunShapingOnObjects(document, data, sources, targets);
}

std::vector<ShapingPick>& picks() {
  static std::vector<ShapingPick> picks{
      {.command = cmd::weldToClickedObject,
       .prompt = texts::pickToWeld,
       .cursor = Cursor::welding,
       .cursorForSeveral = Cursor::weldingSeveral,
       .run = &shape<Shaping::weld>},
      {.command = cmd::intersectWithClickedObject,
       .prompt = texts::pickToIntersect,
       .cursor = Cursor::intersecting,
       .cursorForSeveral = Cursor::intersectingSeveral,
       .run = &shape<Shaping::intersect>},
      {.command = cmd::trimClickedObject,
       .prompt = texts::pickToTrim,
       .cursor = Cursor::trimming,
       .cursorForSeveral = Cursor::trimmingSeveral,
       .run = &shape<Shaping::trim>},
  };
  return picks;
}

/// What is seen together can be shaped together: not what other frames show.
bool canTakePart(const WVGDoc& document, const document::Node& object) {
  return isFree(document.version(), object, document::toSee | document::toChange);
}

/// Beside a selected part of a group its neighbour is meant, and not the group with both.
const document::Node& meantBeside(const document::Version& version, const Nodes& sources,
                                  const document::Node& hit) {
  const auto holdsSource = [&](const document::Node& group) {
    return std::ranges::any_of(sources, [&](const WNodeHandle& source) {
      const document::Node* const node = version.find(source.GetStaticID());
      return node && node->id != group.id && version.isWithin(*node, group.id);
    });
  };
  const document::Node& outermost = document::outermost(version, hit);
  const document::Node* meant = &hit;
  while (meant != &outermost && !holdsSource(*version.parent(*meant)))
    meant = version.parent(*meant);
  return *meant;
}

Nodes selectedToShape(const WVGDoc& document) {
  Nodes objects = document.handles(document.selection().ids());
  std::erase_if(objects, [&](const WNodeHandle& each) {
    return !canTakePart(document, *document.version().find(each.GetStaticID()));
  });
  return objects;
}

class CStateTrimIntersectWeld : public IDrawState, public IDrawPickingState {
 public:
  int GetStateNumber() const override { return stateNumber; }
  GUID GetStateID() const override { return state; }
  UINT command() const { return pick_ ? pick_->command : 0; }
  Cursor GetCursor(CZozivorView&) override {
    return !pick_ ? Cursor::arrow : isKeyDown(VK_SHIFT) ? pick_->cursorForSeveral : pick_->cursor;
  }

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    WVGDoc& document = *static_cast<WVGView&>(view).GetDocument();
    switch (message) {
      case SM_START:
        start(view, document, UINT(wParam.number()));
        break;
      case SM_END:
        if (pick_) giveBack(document);
        break;
      case WM_LBUTTONDOWN:
      case WM_LBUTTONDBLCLK:
        isPressed_ = true;
        break;
      case WM_LBUTTONUP:
        if (std::exchange(isPressed_, false))
          take(view, document, lParam.point(), (wParam.number() & MK_SHIFT) != 0,
               (wParam.number() & MK_CONTROL) != 0);
        break;
      case WM_RBUTTONDOWN:
        goBack();
        break;
      case WM_KEYDOWN:
        if (wParam.number() == VK_ESCAPE) return goBack();
        if (wParam.number() == VK_SHIFT) view.SetCursor(GetCursor(view));
        break;
      case WM_KEYUP:
        if (wParam.number() != VK_SHIFT) break;
        view.SetCursor(GetCursor(view));
        if (!pick_->wantsPlace && !document.selection().isEmpty()) perform(document, {});
        break;
      case WM_MOUSEMOVE:
        break;
      default:
        SMStandardStateResponse(view, message, wParam, lParam);
    }
  }

 private:
  void start(CZozivorView& view, WVGDoc& document, UINT command) {
    const auto found = std::ranges::find(picks(), command, &ShapingPick::command);
    pick_ = found == picks().end() ? nullptr : &*found;
    if (!pick_ || !CmdUIEnabled(document, command)) {
      pick_ = nullptr;
      goBack();
      return tools::report(document::refused(texts::operationNothingToShape));
    }
    isPressed_ = false;
    // While others are chosen these stay marked.
    marks_.show(tools::SelectionBox(view, tools::SelectionBox::Use::measuring).outlines());
    marked_ = &view;
    view.GetTransientObjectMgr().AddObject(marks_);
    view.GetTransientObjectMgr().UpdateObjects();
    sources_ = document.TreeMgr()->selectedNodes();
    document.TreeMgr()->ClearSel();
    StatusSetCategoryText(loadString(pick_->prompt), StatusPane::prompt);
    view.SetCursor(GetCursor(view));
    view.SetFocus();
  }

  /// What was selected before, as if nothing had happened.
  void giveBack(WVGDoc& document) {
    StatusSetCategoryText({}, StatusPane::prompt);
    pick_ = nullptr;
    marked_->GetTransientObjectMgr().RemoveObject(marks_);
    // Undo may have taken some away meanwhile.
    std::erase_if(sources_, [](const WNodeHandle& node) { return !node; });
    selection::choose(document, std::exchange(sources_, {}));
  }

  void take(CZozivorView& view, WVGDoc& document, PixelPoint at, bool isOneOfSeveral,
            bool isInGroup) {
    const Point place = view.zoom().toDrawing(at);
    if (pick_->wantsPlace) return perform(document, place);
    const document::Node* hit = tools::objectAt(view, place);
    // A shape without a fill is meant by what it surrounds.
    if (!hit) hit = tools::outlineAround(view, place);
    // Words stand for the shape that they fill: shaped themselves, they would be no words any more.
    const document::Node* const filled =
        hit ? document.version().find(document::shapeFilledBy(*hit)) : nullptr;
    if (filled) hit = filled;
    const document::Node* whole =
        hit && isInGroup ? tools::pickedAt(view, {.pixel = at, .control = true}) : nullptr;
    if (hit && !whole) whole = &meantBeside(document.version(), sources_, *hit);
    const WNodeHandle target = whole ? document.handle(*whole) : WNodeHandle();
    // Of shaping something with itself only welding has a sense.
    const bool isSuitable =
        target && isFree(document.version(), *hit, document::toSee) &&
        canTakePart(document, *whole) && IsNodeValidForWeld(target) &&
        (sources_ != Nodes{target} || pick_->command == cmd::weldToClickedObject);
    Nodes targets = selectedToShape(document);
    if (isOneOfSeveral) {
      if (std::erase(targets, target) == 0) {
        if (!isSuitable) return MessageBeep();
        targets.push_back(target);
      }
      return selection::choose(document, targets);
    }
    if (isSuitable) {
      if (std::ranges::count(targets, target) == 0) targets.push_back(target);
      selection::choose(document, targets);
      return perform(document, place);
    }
    const TextId question = target ? texts::pickUnsuitable : texts::pickNothing;
    if (AfxMessageBox(loadString(question), MB_YESNOCANCEL | MB_ICONQUESTION) != IDYES) goBack();
  }

  /// The tool below is back before anything changes.
  void perform(WVGDoc& document, Point place) {
    const ShapingPick pick = *pick_;
    const Nodes targets = selectedToShape(document);
    goBack();
    const Nodes sources = selectedToShape(document);
    tools::report(pick.run(document, sources, targets, place));
  }

  const ShapingPick* pick_ = nullptr;
  Nodes sources_;
  tools::RubberBand marks_{{.width = 2}};
  CZozivorView* marked_ = nullptr;
  bool isPressed_ = false;
};

void begin(WVGDoc& document, UINT command) {
  if (SMGetCurrentStateID(SMGetActiveStateMachine()) == stateNumber) {
    // What has been selected since is meant, and not what that one gives back.
    const Nodes chosen = document.TreeMgr()->selectedNodes();
    SMDispatchMessage(SM_END);
    if (!chosen.empty()) selection::choose(document, chosen);
  }
  // The letters of a text that are being moved stand on what is put aside now: they would end this
  // one, too.
  document::leave(document, document::Ground::selection);
  tools::report(SMCallState(state, document::Ground::selection, SM_START, command));
}

}  // namespace

void addShapingPick(const ShapingPick& pick) {
  picks().push_back(pick);
}

void addShapingPicks(DocumentCommands& map) {
  for (const ShapingPick& pick : picks()) map.command(pick.command, &begin);
}

void endShapingPickBut(UINT command) {
  const IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const auto* const waiting =
      machine ? dynamic_cast<const CStateTrimIntersectWeld*>(machine->GetStateAt(0)) : nullptr;
  if (waiting && waiting->command() != command) SMDispatchMessage(SM_END);
}

void initializeShapingPick() {
  RegisterStateFactory(state, [] { return std::make_unique<CStateTrimIntersectWeld>(); });
}
