// Gives macros the measures of metric threads:
//
//   Dim table As Threads
//   Set table = Components("Threads")
//   table.Pitch("M8")        ' 1.25 mm
//   table.DrillSize("M8")    ' 6.8 mm
#include "com/Automation.h"
#include "com/plugins/INubixCmn_Component.h"

namespace {

// Looks up the pitch and the drill of a coarse thread by its name, for macros. Threads hands out a
// ThreadTable, whose type() ties the macro names Pitch and DrillSize to its two methods, and both
// go through find to the constant table. ThreadTable adds no fields of its own, so all the tables
// that GetApplicationObject makes answer alike.
struct Thread {
  std::string_view name;
  double pitch;
  // About the nominal diameter less the pitch: 10 - 1.5 = 8.5 for M10, and 10.25 told as 10.2 for
  // M12.
  double drill;
};

// Coarse threads of ISO 261, in millimetres.
constexpr Thread threads[] = {{"M2", 0.4, 1.6},   {"M2.5", 0.45, 2.05}, {"M3", 0.5, 2.5},
                              {"M4", 0.7, 3.3},   {"M5", 0.8, 4.2},     {"M6", 1, 5},
                              {"M8", 1.25, 6.8},  {"M10", 1.5, 8.5},    {"M12", 1.75, 10.2},
                              {"M16", 2, 14},     {"M20", 2.5, 17.5},   {"M24", 3, 21},
                              {"M30", 3.5, 26.5}, {"M36", 4, 32}};

class ThreadTable : public com::Object {
 public:
  ThreadTable() : Object(type()) {}

  double pitch(const std::string& name) const { return find(name).pitch; }
  double drillSize(const std::string& name) const { return find(name).drill; }

  static const com::Class& type() {
    using com::method;
    // Made at the first call and shared from then on, so that the constructor and GetTypes speak
    // of the same class object.
    static const com::Class type("Threads", {method("Pitch", &ThreadTable::pitch, "Name"),
                                             method("DrillSize", &ThreadTable::drillSize, "Name")});
    return type;
  }

 private:
  static const Thread& find(const std::string& name) {
    for (const Thread& each : threads) {
      // The name has to match exactly: M8 is found, while m8 or M8x1 ends in the error below.
      if (each.name == name) return each;
    }
    throw com::Error(E_INVALIDARG, "There is no coarse thread " + name + ".");
  }
};

class Threads : public IDrawCoreComponent, public IDrawComponentAutomation {
 public:
  HRESULT Initialize() override { return S_OK; }
  const char* GetComponentName() const override { return "Threads"; }
  void* GenericQuery(const GUID& id) override {
    return id == IDrawComponentAutomation::iid ? static_cast<IDrawComponentAutomation*>(this)
                                               : nullptr;
  }

  unsigned GetFlags() const override { return types | forProgram; }
  std::string_view GetName() const override { return "Threads"; }
  std::vector<const com::Class*> GetTypes() const override { return {&ThreadTable::type()}; }
  ComPtr<IDispatch> GetApplicationObject() override { return makeCom<ThreadTable>(); }
};

}  // namespace

extern "C" [[gnu::visibility("default")]] IDrawCoreComponent* CreateDrawCoreComponent() {
  static Threads component;
  return &component;
}
