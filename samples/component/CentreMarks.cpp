// Adds the command "Centre marks", which draws a cross at the centre of each selected object. How a
// component is installed is told in the header.
#include "com/Automation.h"
#include "module/app/INubixCmn_Component.h"

namespace {

class CentreMarks : public INubixCmn_Component, public IComponentNumbers {
 public:
  const char* GetComponentName() const override { return "Centre marks"; }

  void* GenericQuery(const GUID& id) override {
    return id == IComponentNumbers::iid ? static_cast<IComponentNumbers*>(this) : nullptr;
  }
  Numbers AssignIdentifierRanges(const Numbers& first) override {
    command_.id = first[0];
    return {1};
  }

  HRESULT Initialize(IDispatch& application) override {
    application_ = ComPtr<IDispatch>(&application);
    return S_OK;
  }
  void Terminate() override { application_.reset(); }

  std::span<const ComponentCommand> GetRegistrationInfo() const override { return {&command_, 1}; }

  bool UpdateCommandUI(UINT command, CCmdUI& state) override {
    if (command != command_.id) return false;
    const VARIANT selected = com::get(*application_, "ActiveSelectionRange");
    state.Enable(com::get(*selected.object(), "Count").toInteger() > 0);
    return true;
  }

  HRESULT ExecuteCommand(UINT command) override {
    if (command != command_.id) return S_FALSE;
    const VARIANT drawing = com::get(*application_, "ActiveDocument");
    const VARIANT layer = com::get(*application_, "ActiveLayer");
    const VARIANT selected = com::get(*application_, "ActiveSelectionRange");
    const VARIANT unit = com::get(*drawing.object(), "Unit");
    com::put(*drawing.object(), "Unit", millimetre);
    com::call(*drawing.object(), "StartTransactionGroup", {"Centre marks"});
    const std::int32_t count = com::get(*selected.object(), "Count").toInteger();
    for (std::int32_t i = 1; i <= count; ++i) {
      const VARIANT object = com::get(*selected.object(), "Item", {i});
      drawCross(*layer.object(), com::get(*object.object(), "RotationCenterX").toDouble(),
                com::get(*object.object(), "RotationCenterY").toDouble());
    }
    com::call(*drawing.object(), "EndTransactionGroup");
    com::put(*drawing.object(), "Unit", unit);
    return S_OK;
  }

 private:
  static constexpr std::int32_t millimetre = 3;
  static constexpr double arm = 1.5;

  static void drawCross(IDispatch& layer, double x, double y) {
    com::call(layer, "CreateLineSegment", {x - arm, y, x + arm, y});
    com::call(layer, "CreateLineSegment", {x, y - arm, x, y + arm});
  }

  ComPtr<IDispatch> application_;
  ComponentCommand command_{0, "Centre marks",
                            "Draw a cross at the centre of each selected object"};
};

}  // namespace

extern "C" [[gnu::visibility("default")]] INubixCmn_Component* CreateNubixComponent() {
  static CentreMarks component;
  return &component;
}
