// Adds the panel "Selected objects": names and sizes of all that is selected. A double click on one
// selects it alone. How a component is installed is told in INubixCmn_Component.h.
#include <com/Automation.h>
#include <com/plugins/INubixCmn_Component.h>

#include <cmath>

namespace {

std::string shown(double length) {
  std::string text = std::to_string(std::round(length * 100) / 100);
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.') || text.ends_with(',')) text.pop_back();
  return text;
}

class SelectionList : public INubixCmn_Component,
                      public IComponentNumbers,
                      public IComponentPanels {
 public:
  const char* GetComponentName() const override { return "Selected objects"; }
  void* GenericQuery(const GUID& id) override {
    if (id == IComponentNumbers::iid) return static_cast<IComponentNumbers*>(this);
    if (id == IComponentPanels::iid) return static_cast<IComponentPanels*>(this);
    return nullptr;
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

  std::vector<Panel> GetPanels() const override {
    return {{.id = command_.id,
             .panel = "{0b6d7a52-9b1f-4a43-8f6e-64a1f0c5d7e3}"_guid,
             .columns = {"Name", "Width", "Height"}}};
  }
  std::vector<std::vector<std::string>> GetRows(unsigned) const override {
    std::vector<std::vector<std::string>> rows;
    const VARIANT selected = com::get(*application_, "ActiveSelectionRange");
    const std::int32_t count = com::get(*selected.object(), "Count").toInteger();
    for (std::int32_t i = 1; i <= count; ++i) {
      const VARIANT shape = com::get(*selected.object(), "Item", {i});
      rows.push_back({com::get(*shape.object(), "Name").toText(),
                      shown(com::get(*shape.object(), "SizeWidth").toDouble()),
                      shown(com::get(*shape.object(), "SizeHeight").toDouble())});
    }
    return rows;
  }
  void OnRow(unsigned, std::size_t row) override {
    const VARIANT selected = com::get(*application_, "ActiveSelectionRange");
    const VARIANT shape = com::get(*selected.object(), "Item", {std::int32_t(row + 1)});
    com::call(*shape.object(), "CreateSelection");
  }

 private:
  ComPtr<IDispatch> application_;
  ComponentCommand command_{0, "Selected objects", "List all that is selected"};
};

}  // namespace

extern "C" [[gnu::visibility("default")]] INubixCmn_Component* CreateNubixComponent() {
  static SelectionList component;
  return &component;
}
