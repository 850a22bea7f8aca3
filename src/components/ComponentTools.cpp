#include "module/components/ComponentTools.h"

#include <map>

#include "com/PluginLibrary.h"
#include "document/OneStep.h"
#include "document/Step.h"
#include "framework/OfferedCommands.h"
#include "module/app/ComponentObjects.h"
#include "module/app/ComponentPaths.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "module/macros/Automation.h"
#include "names/dialogs/ComponentPage.h"
#include "tools/base/BoxTool.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/controls/WNumbox.h"

namespace components {

namespace {

using Tool = IComponentTools::Tool;
using Page = IToolOptionPages::Page;

/// By the state of the tool, as long as its component is there.
std::map<GUID, IComponentTools*>& owners() {
  static std::map<GUID, IComponentTools*> all;
  return all;
}
/// The same components as they offer shapes to macros, where they do.
std::map<GUID, IDrawComponentAutomation*>& makers() {
  static std::map<GUID, IDrawComponentAutomation*> all;
  return all;
}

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

class ComponentTool : public tools::BoxTool {
 public:
  explicit ComponentTool(const Tool& tool)
      : BoxTool({.number = int(tool.id), .command = tool.id, .ownState = tool.state}) {}

 protected:
  geometry::Path outline(std::int32_t width, std::int32_t height) const override {
    ComponentPath drawn;
    if (const IComponentTools* const owner = this->owner()) {
      com::callPlugin(
          [&] { return drawn = owner->GetOutline(GetCommandID(), width, height), S_OK; });
    }
    return pathOf(drawn);
  }

  Result draw(CZozivorView& view, const tools::Frame& frame) override {
    geometry::Path path = outline(frame.width, frame.height);
    if (path.isEmpty()) return {};
    path.transform(frame.placement);
    auto& drawing = static_cast<WVGDoc&>(*view.GetDocument());
    return document::allOrNothing(drawing, [&] {
      const Result drawn = tools::createCurve(view, std::move(path));
      const document::Nodes made = drawing.TreeMgr()->selectedNodes();
      IComponentTools* const owner = this->owner();
      if (!drawn || made.size() != 1 || !owner) return drawn;
      const Result kept = keepMaker(made.front());
      const ComPtr<IDispatch> shape = macros::automation().nodeOf(drawing, made.front());
      com::callPlugin([&] { return owner->OnDrawn(GetCommandID(), *shape), S_OK; });
      return kept;
    });
  }

 private:
  /// Where the component has shapes of its own, this is one.
  Result keepMaker(WNodeHandle shape) const {
    const IDrawComponentAutomation* const maker = makers()[GetStateID()];
    if (!maker || !(maker->GetFlags() & IDrawComponentAutomation::customShapes)) return {};
    return ofComponents::keepMaker(shape, ofComponents::Kind::shape, maker->GetName());
  }

  IComponentTools* owner() const {
    const auto found = owners().find(GetStateID());
    return found == owners().end() ? nullptr : found->second;
  }
};

// ---- Options

constexpr std::size_t mostNumbers = 6;

class ComponentPage : public CPropertyPage {
 public:
  ComponentPage(IToolOptionPages& owner, std::size_t place)
      : CPropertyPage(dialogs::componentPage), owner_(owner), place_(place) {
    com::callPlugin([&] {
      const std::vector<Page> pages = owner.GetPages();
      if (place < pages.size()) numbers_ = pages[place].numbers;
      return S_OK;
    });
    if (numbers_.size() > mostNumbers) numbers_.resize(mostNumbers);
  }

 protected:
  bool OnInitDialog() override {
    for (std::size_t i = 0; i < mostNumbers; ++i) {
      WNumbox& box = *GetDlgItem<WNumbox>(dialogs::ComponentPage::value1 + int(i));
      if (i < numbers_.size()) {
        const IToolOptionPages::Number& number = numbers_[i];
        SetDlgItemText(dialogs::ComponentPage::label1 + int(i), number.label);
        box.Initialize({.range = {number.least, number.most}}, number.value);
      } else {
        GetDlgItem<CWnd>(dialogs::ComponentPage::label1 + int(i))->ShowWindow(SW_HIDE);
        box.ShowWindow(SW_HIDE);
      }
    }
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    std::vector<double> values;
    for (std::size_t i = 0; i < numbers_.size(); ++i)
      values.push_back(GetDlgItem<WNumbox>(dialogs::ComponentPage::value1 + int(i))->GetValue());
    com::callPlugin([&] { return owner_.Apply(place_, values), S_OK; });
    CPropertyPage::OnOK();
  }

 private:
  IToolOptionPages& owner_;
  std::size_t place_;
  std::vector<IToolOptionPages::Number> numbers_;
};

}  // namespace

void registerTools(INubixCmn_Component& component) {
  auto* const owner = interfaceOf<IComponentTools>(component);
  for (const Tool& tool : toolsOf(component)) {
    const framework::Command* const command = framework::Commands::all().find(tool.id);
    // One of the program's own states is not for others to replace.
    const bool isFree = owners().contains(tool.state) || !LookupStateFactory(tool.state);
    if (!command || !isFree) continue;
    owners()[tool.state] = owner;
    makers()[tool.state] = interfaceOf<IDrawComponentAutomation>(component);
    RegisterStateFactory(tool.state, [tool] { return std::make_unique<ComponentTool>(tool); });
    framework::offerPropertyBar(framework::barNameOf(*command), tool.bar);
  }
}

void withdrawTools(INubixCmn_Component& component) {
  const auto* const owner = interfaceOf<IComponentTools>(component);
  for (auto& [state, each] : owners()) {
    if (each == owner) each = nullptr, makers()[state] = nullptr;
  }
}

bool chooseTool(INubixCmn_Component& component, UINT command) {
  const auto tool = toolOf(component, command);
  if (!tool || !owners().contains(tool->state)) return false;
  tools::report(SMStartAtState(tool->state, SM_START, command));
  return true;
}

bool updateTool(INubixCmn_Component& component, UINT command, CCmdUI& state) {
  const auto tool = toolOf(component, command);
  if (!tool || !owners().contains(tool->state)) return false;
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const IDrawState* const used = machine ? machine->GetBaseState() : nullptr;
  state.Enable(used != nullptr);
  state.SetCheck(used && used->GetStateID() == tool->state);
  return true;
}

void registerPages(const std::vector<INubixCmn_Component*>& components) {
  for (int number = optionsOf::firstOfComponents; number <= optionsOf::lastOfComponents; ++number)
    withdrawOptionPage(number);
  int number = optionsOf::firstOfComponents;
  for (INubixCmn_Component* const component : components) {
    auto* const owner = interfaceOf<IToolOptionPages>(*component);
    std::vector<Page> pages;
    if (owner) com::callPlugin([&] { return pages = owner->GetPages(), S_OK; });
    for (std::size_t i = 0; i < pages.size() && number <= optionsOf::lastOfComponents; ++i) {
      const std::string title = pages[i].title;
      registerOptionPage({.number = number++,
                          .parent = optionsOf::toolbox,
                          .make = [owner, i] { return std::make_unique<ComponentPage>(*owner, i); },
                          .title = title.empty() ? component->GetComponentName() : title});
    }
  }
}

}  // namespace components
