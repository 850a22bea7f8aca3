/*
 * Lets components bring drawing tools of their own. Registration ties the state of a tool to a
 * factory and, in a shared map, to the component behind it; choosing the tool then starts that
 * state. A tool is either a box, for which the component gives an outline that becomes a curve, or
 * a free state, which hands clicks, keys and text to an object of the component. Both look up
 * their owner in the map when they need it, so withdrawal also reaches tools that are in use.
 * Questions such as outlines and cursors go through com::callPlugin, work that may change a
 * drawing through letDo or letDraw.
 */
#include "module/components/ComponentTools.h"

#include <map>
#include <set>

#include "application/transient/CTransientObjectMgr.h"
#include "base/Text.h"
#include "com/PluginLibrary.h"
#include "document/OneStep.h"
#include "document/Step.h"
#include "framework/OfferedCommands.h"
#include "module/app/ComponentObjects.h"
#include "module/app/ComponentPaths.h"
#include "module/app/Occasions.h"
#include "module/components/Deeds.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/macros/Automation.h"
#include "tools/base/BoxTool.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace components {

namespace {

using Tool = IComponentTools::Tool;

/// Whose a tool is, as long as the component is there.
struct Owner {
  INubixCmn_Component* component = nullptr;
  // Set and cleared together with component, so a check of this pointer covers that one too.
  IComponentTools* tools = nullptr;
  /// The same component as it offers shapes to macros, where it does.
  IDrawComponentAutomation* maker = nullptr;
};
/// By the state of the tool.
std::map<GUID, Owner>& owners() {
  // Entries are emptied on withdrawal but not erased: a state that has belonged to a component
  // stays open for registration, although its old factory is still there.
  static std::map<GUID, Owner> all;
  return all;
}

// Empty for a component without the interface. The list is asked for anew each time, so nothing
// here depends on an earlier answer.
std::vector<Tool> toolsOf(INubixCmn_Component& component) {
  std::vector<Tool> tools;
  if (const auto* const owner = interfaceOf<IComponentTools>(component))
    com::callPlugin([&] { return tools = owner->GetTools(), S_OK; });
  return tools;
}

std::optional<Tool> toolOf(INubixCmn_Component& component, UINT command) {
  const std::vector<Tool> tools = toolsOf(component);
  const auto found = std::ranges::find(tools, command, &Tool::id);
  return found == tools.end() ? std::nullopt : std::optional(*found);
}

// The command serves as the number too, and goes back to the component through GetCommandID to say
// which of its tools is meant.
tools::ToolId idOf(const Tool& tool) {
  return {.number = int(tool.id), .command = tool.id, .ownState = tool.state};
}

// ---- Boxes

class ComponentBoxTool : public tools::BoxTool {
 public:
  explicit ComponentBoxTool(const Tool& tool) : BoxTool(idOf(tool)) {}

 protected:
  // Without an owner, as after withdrawal, this is the path of a default ComponentPath.
  geometry::Path outline(std::int32_t width, std::int32_t height) const override {
    ComponentPath drawn;
    if (const IComponentTools* const owner = this->owner().tools) {
      com::callPlugin(
          [&] { return drawn = owner->GetOutline(GetCommandID(), width, height), S_OK; });
    }
    return pathOf(drawn);
  }

  // The outline is made at the size of the frame and only then moved to its place. An empty one
  // draws nothing and is no failure.
  Result draw(CZozivorView& view, const tools::Frame& frame) override {
    geometry::Path path = outline(frame.width, frame.height);
    if (path.isEmpty()) return {};
    path.transform(frame.placement);
    auto& drawing = static_cast<WVGDoc&>(*view.GetDocument());
    // OnDrawn runs code of the component in the middle of this function, and the drawing must
    // outlast it.
    const KeepsOpen keepsOpen(&drawing);
    return document::allOrNothing(drawing, [&] {
      const Result drawn = tools::createCurve(view, std::move(path));
      const document::Nodes made = drawing.TreeMgr()->selectedNodes();
      const Owner& owner = this->owner();
      // The new shape is found through the selection. Unless exactly one node is selected, it is
      // unclear which one is meant, and the component is not told.
      if (!drawn || made.size() != 1 || !owner.tools) return drawn;
      const Result kept = keepMaker(made.front());
      const ComPtr<IDispatch> shape = macros::automation().nodeOf(drawing, made.front());
      // A failure in OnDrawn does not enter the result, as letDo tells the user of it.
      letDo(*owner.component, [&] { return owner.tools->OnDrawn(GetCommandID(), *shape), S_OK; });
      return kept;
    });
  }

 private:
  /// Where the component has shapes of its own, this is one.
  Result keepMaker(WNodeHandle shape) const {
    const IDrawComponentAutomation* const maker = owner().maker;
    if (!maker || !(maker->GetFlags() & IDrawComponentAutomation::customShapes)) return {};
    return ofComponents::keepMaker(shape, ofComponents::Kind::shape, maker->GetName());
  }

  // The reference holds while other states are added, because std::map does not move its entries.
  const Owner& owner() const { return owners()[GetStateID()]; }
};

// ---- Tools that do as they like

Cursor cursorOf(ComponentCursor cursor) {
  // The order must match the numbers of ComponentCursor, which serve as the index. There are nine
  // entries, so 9 and above fall back to the cross.
  constexpr Cursor all[] = {Cursor::arrow,  Cursor::cross, Cursor::text,
                            Cursor::hand,   Cursor::move,  Cursor::forbidden,
                            Cursor::pencil, Cursor::knife, Cursor::eyedropper};
  const auto place = std::size_t(cursor);
  return place < std::size(all) ? all[place] : Cursor::cross;
}

ComponentPointer pointerOf(const tools::Pointer& at) {
  return {at.place.x, at.place.y, at.shift, at.control, at.alt};
}

// Its IComponentState is made at the first start and kept when the tool ends, so choosing the tool
// again goes on with the same object until forget drops it.
class ComponentStateTool : public tools::ToolboxTool {
 public:
  explicit ComponentStateTool(const Tool& tool) : ToolboxTool(idOf(tool)) { all().insert(this); }
  ~ComponentStateTool() override {
    forget();
    all().erase(this);
  }

  /// The component goes, and the view stays.
  static void forget(const IComponentTools* owner) {
    // The tools themselves stay with their views. Without state_ they take no keys, show nothing
    // and draw nothing.
    for (ComponentStateTool* const each : all()) {
      if (owners()[each->GetStateID()].tools == owner) each->forget();
    }
  }

  bool TakesKey(CZozivorView& view, int key) override {
    return ToolboxTool::TakesKey(view, key) || takesKey(key);
  }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    const Owner& owner = owners()[GetStateID()];
    // After withdrawal there is no owner, so state_ stays null; the methods below check for that
    // before they use it.
    if (!state_ && owner.tools) {
      const ComPtr<IDispatch> window = macros::automation().windowOf(static_cast<WVGView&>(view));
      letDo(*owner.component, [&] {
        state_ = owner.tools->CreateState(GetCommandID(), *window);
        return S_OK;
      });
    }
    bool takesText = false;
    if (state_) com::callPlugin([&] { return takesText = state_->TakesText(), S_OK; });
    view.TakeText(takesText);
  }
  void end(CZozivorView& view) override {
    // A line still under way is ended through OnLeave; both branches remove the preview. Text
    // input is switched off last, because finish may call start, which can switch it on again.
    isGoingOn() ? leaveLine(view) : hide(view);
    view.TakeText(false);
  }

  void hover(CZozivorView& view, const tools::Pointer& at) override { show(view, nullptr, at); }
  void hideHover(CZozivorView& view) override { hide(view); }
  void drag(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    show(view, &from, to);
  }
  void cancel(CZozivorView& view) override { hide(view); }

  void click(CZozivorView& view, const tools::Pointer& at) override {
    // The work may use state_ unchecked, since letDraw runs it only when there is one. Showing
    // again afterwards lets the preview follow what the click has changed.
    letDraw(view, [&] { state_->OnClick(pointerOf(at), false); });
    show(view, nullptr, at);
  }
  void doubleClick(CZozivorView& view, const tools::Pointer& at) override {
    letDraw(view, [&] { state_->OnClick(pointerOf(at), true); });
    show(view, nullptr, at);
  }
  void release(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    letDraw(view, [&] { state_->OnDrag(pointerOf(from), pointerOf(to)); });
    show(view, nullptr, to);
  }

  bool isGoingOn() const override {
    bool isSo = false;
    if (state_) com::callPlugin([&] { return isSo = state_->IsGoingOn(), S_OK; });
    return isSo;
  }
  void takeBackClick(CZozivorView& view) override {
    finish(view, [&] { state_->OnCancel(); });
  }
  void leaveLine(CZozivorView& view) override {
    finish(view, [&] { state_->OnLeave(); });
  }

  bool key(CZozivorView& view, int key) override {
    // Escape belongs to the tool only while something is going on; otherwise the component may
    // take it like other keys.
    if (key == VK_ESCAPE && isGoingOn()) return takeBackClick(view), true;
    if (!takesKey(key)) return false;
    letDraw(view, [&] { state_->OnKey(key); });
    showAgain(view);
    return true;
  }
  bool handleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    constexpr std::int64_t firstLetter = 0x20, lastKey = 0x7F;
    const std::int64_t letter = wParam.number();
    if (message != WM_CHAR) return ToolboxTool::handleMessage(view, message, wParam, lParam);
    // WM_CHAR also brings control characters, such as 0x08 for Backspace and 0x0D for Enter. They
    // are used up here and not passed on as text; the component gets keys through OnKey.
    if (letter < firstLetter || letter == lastKey) return true;
    letDraw(view, [&] { state_->OnText(toUtf8(std::u32string(1, char32_t(letter)))); });
    showAgain(view);
    return true;
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const tools::Pointer&) override {
    return CSnappingManager::How();
  }

 private:
  static std::set<ComponentStateTool*>& all() {
    static std::set<ComponentStateTool*> tools;
    return tools;
  }

  void forget() {
    // Releasing the object runs its destructor, which is code of the component, hence the detour
    // through callPlugin.
    com::callPlugin([&] { return state_.reset(), S_OK; });
  }

  /// What the component does then is one step.
  void letDraw(CZozivorView& view, const std::function<void()>& work) {
    // A window that closes has no drawing any more.
    if (!state_ || !view.GetDocument()) return;
    // The namespace is needed because this method hides the free function of the same name. A
    // state_ implies an owner: withdrawal drops the states before it clears the map.
    components::letDraw(*owners()[GetStateID()].component,
                        static_cast<WVGDoc&>(*view.GetDocument()), work);
  }
  void finish(CZozivorView& view, const std::function<void()>& work) {
    letDraw(view, work);
    hide(view);
    // Undo would have nothing else to take back, ever.
    if (!isGoingOn()) return;
    // A component that still claims to be going on after OnCancel or OnLeave loses its object, and
    // start asks for a new one.
    forget();
    start(view, {});
  }

  /// With Ctrl or Alt it is always a command.
  bool takesKey(int key) const {
    bool takes = false;
    if (state_ && !isKeyDown(VK_CONTROL) && !isKeyDown(VK_MENU))
      com::callPlugin([&] { return takes = state_->TakesKey(key), S_OK; });
    return takes;
  }

  // `from` is null except during a drag, and the component is told so by a null pointer as well.
  void show(CZozivorView& view, const tools::Pointer* from, const tools::Pointer& at) {
    // The component may have chosen another tool.
    if (!state_ || machine().GetBaseState() != this) return;
    // Keys and text come without a place, so showAgain uses this one.
    last_ = at;
    ComponentPath outline;
    std::string text;
    auto cursor = ComponentCursor::cross;
    // If one question throws, those after it are not asked and their defaults stand: no text, and
    // a cross as cursor.
    com::callPlugin([&] {
      const ComponentPointer to = pointerOf(at);
      const std::optional begun = from ? std::optional(pointerOf(*from)) : std::nullopt;
      // The second pointer leads to a local copy and holds only during the call.
      outline = state_->GetOutline(to, begun ? &*begun : nullptr);
      text = state_->GetReadout(to, begun ? &*begun : nullptr);
      cursor = state_->GetCursor(to);
      return S_OK;
    });
    band_.show(pathOf(outline));
    view.GetTransientObjectMgr().AddObject(band_);
    text.empty() ? tellNothing(view) : tell(view, at, text);
    showCursor(view, cursorOf(cursor));
  }
  void showAgain(CZozivorView& view) {
    // A copy, so that the place stays valid even if last_ is reset while the component is being
    // asked.
    if (last_) show(view, nullptr, tools::Pointer(*last_));
  }
  void hide(CZozivorView& view) {
    // Until the pointer moves again, showAgain then has nothing to show.
    last_.reset();
    view.GetTransientObjectMgr().RemoveObject(band_);
    tellNothing(view);
  }

  std::unique_ptr<IComponentState> state_;
  tools::RubberBand band_;
  std::optional<tools::Pointer> last_;
};

std::unique_ptr<IDrawState> makeTool(const Tool& tool) {
  if (tool.kind == Tool::Kind::state) return std::make_unique<ComponentStateTool>(tool);
  return std::make_unique<ComponentBoxTool>(tool);
}

}  // namespace

void registerTools(INubixCmn_Component& component) {
  auto* const owner = interfaceOf<IComponentTools>(component);
  for (const Tool& tool : toolsOf(component)) {
    const framework::Command* const command = framework::Commands::all().find(tool.id);
    // One of the program's own states is not for others to replace.
    const bool isFree = owners().contains(tool.state) || !LookupStateFactory(tool.state);
    // A tool that is turned down does not keep the others of the component from being registered.
    if (!command || !isFree) continue;
    owners()[tool.state] = {&component, owner, interfaceOf<IDrawComponentAutomation>(component)};
    // The factory needs its own copy of the tool, since the list ends with this loop.
    RegisterStateFactory(tool.state, [tool] { return makeTool(tool); });
    framework::offerPropertyBar(framework::barNameOf(*command), tool.bar);
  }
}

void withdrawTools(INubixCmn_Component& component) {
  // This must come before the loop: forget recognises its tools by the pointer that the loop
  // clears.
  if (const auto* const tools = interfaceOf<IComponentTools>(component))
    ComponentStateTool::forget(tools);
  for (auto& [state, owner] : owners()) {
    if (owner.component == &component) owner = {};
  }
}

bool chooseTool(INubixCmn_Component& component, UINT command) {
  const auto tool = toolOf(component, command);
  // The second check turns away tools whose state registerTools did not accept.
  if (!tool || !owners().contains(tool->state)) return false;
  tools::report(SMStartAtState(tool->state, SM_START, command));
  // Also true when the start has failed: the command was the component's, and the failure has been
  // passed to report.
  return true;
}

bool updateTool(INubixCmn_Component& component, UINT command, CCmdUI& state) {
  const auto tool = toolOf(component, command);
  if (!tool || !owners().contains(tool->state)) return false;
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const IDrawState* const used = machine ? machine->GetBaseState() : nullptr;
  state.Enable(used != nullptr);
  // Compared by state, so the check mark follows the tool in use however it was started.
  state.SetCheck(used && used->GetStateID() == tool->state);
  return true;
}

}  // namespace components
