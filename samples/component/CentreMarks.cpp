// Adds the command "Centre marks", which draws a cross at the centre of each selected object, and a
// field for its size that can stand on any bar. How a component is installed is told in the header.
#include "com/Automation.h"
#include "com/plugins/IDcaAppServices.h"
#include "com/plugins/INubixCmn_Component.h"

namespace {

// Draws a cross through the rotation centre of each selected object and offers the width of that
// cross as a field. Field and command meet in arm_: Apply stores half the width, and
// ExecuteCommand converts it to the drawing's unit and draws two lines per object.
// AssignIdentifierRanges has to come first, as the command is recognised by the number it gives.
// UpdateCommandUI and ExecuteCommand ask application_, so they belong between Initialize and
// Terminate.
class CentreMarks : public INubixCmn_Component,
                    public IComponentNumbers,
                    public IDrawToolbarItemsClient {
 public:
  const char* GetComponentName() const override { return "Centre marks"; }

  // Each base has its own address within the object, so the cast has to come before the pointer
  // turns into void*.
  void* GenericQuery(const GUID& id) override {
    if (id == IComponentNumbers::iid) return static_cast<IComponentNumbers*>(this);
    if (id == IDrawToolbarItemsClient::iid) return static_cast<IDrawToolbarItemsClient*>(this);
    return nullptr;
  }
  // Takes two numbers in a row: from 100 on, the command gets 100 and the field 101.
  Numbers AssignIdentifierRanges(const Numbers& first) override {
    command_.id = first[0];
    size_.id = first[0] + 1;
    return {2};
  }

  HRESULT Initialize(IDispatch& application) override {
    application_ = ComPtr<IDispatch>(&application);
    return S_OK;
  }
  void Terminate() override { application_.reset(); }

  std::span<const ComponentCommand> GetRegistrationInfo() const override { return {&command_, 1}; }

  std::span<const Item> GetItems() const override { return {&size_, 1}; }
  // The field shows the whole width, 3 mm at first, while arm_ holds half of it, 1.5.
  std::optional<double> GetValue(unsigned) const override { return 2 * arm_; }
  void Apply(unsigned, double millimetres) override { arm_ = millimetres / 2; }

  bool UpdateCommandUI(unsigned command, ComponentCommandState& state) override {
    if (command != command_.id) return false;
    const VARIANT selected = com::get(*application_, "ActiveSelectionRange");
    state.isEnabled = com::get(*selected.object(), "Count").toInteger() > 0;
    return true;
  }

  HRESULT ExecuteCommand(unsigned command) override {
    if (command != command_.id) return S_FALSE;
    const VARIANT drawing = com::get(*application_, "ActiveDocument");
    const VARIANT layer = com::get(*application_, "ActiveLayer");
    const VARIANT selected = com::get(*application_, "ActiveSelectionRange");
    // In whatever unit the drawing measures.
    constexpr double inside = 10'000;
    double arm = 0;
    const auto services = application_.as<IDcaAppServices>();
    // An arm of 1.5 mm goes in as 15000. The conversion comes before the transaction group is
    // started, so this return leaves none open.
    if (!services ||
        FAILED(services->LengthFromInternal(drawing.object(), int(arm_ * inside), &arm)))
      return E_FAIL;
    com::call(*drawing.object(), "StartTransactionGroup", {"Centre marks"});
    const std::int32_t count = com::get(*selected.object(), "Count").toInteger();
    // Item counts from 1, so the last object is number count.
    for (std::int32_t i = 1; i <= count; ++i) {
      const VARIANT object = com::get(*selected.object(), "Item", {i});
      drawCross(*layer.object(), com::get(*object.object(), "RotationCenterX").toDouble(),
                com::get(*object.object(), "RotationCenterY").toDouble(), arm);
    }
    com::call(*drawing.object(), "EndTransactionGroup");
    return S_OK;
  }

 private:
  static void drawCross(IDispatch& layer, double x, double y, double arm) {
    // Around (10, 20) an arm of 1.5 gives one line from x = 8.5 to 11.5 and one from y = 18.5 to
    // 21.5.
    com::call(layer, "CreateLineSegment", {x - arm, y, x + arm, y});
    com::call(layer, "CreateLineSegment", {x, y - arm, x, y + arm});
  }

  ComPtr<IDispatch> application_;
  ComponentCommand command_{0, "Centre marks",
                            "Draw a cross at the centre of each selected object"};
  Item size_{0, "Size of centre marks", "Marks", 0.5, 50};
  double arm_ = 1.5;
};

}  // namespace

extern "C" [[gnu::visibility("default")]] INubixCmn_Component* CreateNubixComponent() {
  static CentreMarks component;
  return &component;
}
