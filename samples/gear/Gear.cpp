// Draws gears: by a tool with a property bar and a page in the options, and for macros by
//
//   Set gear = ActiveLayer.CreateCustomShape("Gear", 24)
//   gear.SetCustomShapeProperties 30
//
// How a component is installed is told in INubixCmn_Component.h.
#include <com/Automation.h>
#include <com/plugins/IDcaAppServices.h>
#include <com/plugins/INubixCmn_Component.h>
#include <com/plugins/IProgramServices.h>

#include <cmath>
#include <numbers>

namespace {

constexpr int fewest = 6, most = 200;
/// Corners of a tooth.
constexpr int corners = 4;

/// In tenths of a micrometre.
struct Vector {
  double x, y;
};
/// Of the circle around it: its centre, and the ways from there to the right and up. Once it was
/// turned, skewed or projected they lead elsewhere.
struct Place {
  Vector centre, right, up;
};

/// In modules.
constexpr double toothHeight = 2.25;
/// How far a corner lies from the middle of its tooth, in teeth.
constexpr double tip = 0.12, foot = 0.28;

double angleOf(double turn, int teeth) {
  return 2 * std::numbers::pi * turn / teeth;
}

ComponentPath gear(int teeth, const Place& place) {
  ComponentPath outline;
  const auto add = [&](double turn, double radius) {
    const double angle = angleOf(turn, teeth);
    const auto& [centre, right, up] = place;
    const double across = radius * std::cos(angle), upwards = radius * std::sin(angle);
    outline.push_back({.x = std::int32_t(std::lround(centre.x + right.x * across + up.x * upwards)),
                       .y = std::int32_t(std::lround(centre.y + right.y * across + up.y * upwards)),
                       .kind = outline.empty() ? ComponentPoint::start : ComponentPoint::line,
                       .isClosed = outline.empty()});
  };
  // The whole is two modules wider than its teeth.
  const double root = 1 - 2 * toothHeight / (teeth + 2);
  for (int tooth = 0; tooth < teeth; ++tooth) {
    add(tooth - foot, root);
    add(tooth - tip, 1);
    add(tooth + tip, 1);
    add(tooth + foot, root);
  }
  return outline;
}

int teethOf(const ComponentPath& outline) {
  return int(outline.size()) / corners;
}

/// Where such a gear lies, told by the tips of two teeth.
Place placeOf(const ComponentPath& gear) {
  const int teeth = teethOf(gear), other = teeth / 4;
  Vector centre{};
  for (int i = 0; i < corners * teeth; ++i) {
    centre.x += double(gear[std::size_t(i)].x) / (corners * teeth);
    centre.y += double(gear[std::size_t(i)].y) / (corners * teeth);
  }
  const auto tipOf = [&](int tooth) {
    const ComponentPoint& point = gear[std::size_t(corners * tooth + 1)];
    return Vector{point.x - centre.x, point.y - centre.y};
  };
  const Vector a = tipOf(0), b = tipOf(other);
  const double angleA = angleOf(-tip, teeth), angleB = angleOf(other - tip, teeth);
  const auto between = [&](double ofA, double ofB) {
    const double whole = std::sin(angleB - angleA);
    return Vector{(a.x * ofA + b.x * ofB) / whole, (a.y * ofA + b.y * ofB) / whole};
  };
  return {centre, between(std::sin(angleB), -std::sin(angleA)),
          between(-std::cos(angleB), std::cos(angleA))};
}

class Gear : public INubixCmn_Component,
             public IComponentNumbers,
             public IComponentTools,
             public IDrawToolbarItemsClient,
             public IToolOptionPages,
             public IDrawComponentAutomation {
 public:
  const char* GetComponentName() const override { return "Gear"; }

  void* GenericQuery(const GUID& id) override {
    if (id == IComponentNumbers::iid) return static_cast<IComponentNumbers*>(this);
    if (id == IComponentTools::iid) return static_cast<IComponentTools*>(this);
    if (id == IDrawToolbarItemsClient::iid) return static_cast<IDrawToolbarItemsClient*>(this);
    if (id == IToolOptionPages::iid) return static_cast<IToolOptionPages*>(this);
    if (id == IDrawComponentAutomation::iid) return static_cast<IDrawComponentAutomation*>(this);
    return nullptr;
  }

  Numbers AssignIdentifierRanges(const Numbers& first) override {
    tool_.id = first[0];
    teeth_.id = first[0] + 1;
    return {2};
  }
  HRESULT Initialize(IDispatch& application) override {
    application_ = ComPtr<IDispatch>(&application);
    services_ = application_.as<IDcaAppServices>();
    program_ = application_.as<IProgramServices>();
    return services_ && program_ ? S_OK : E_FAIL;
  }
  void Terminate() override {
    program_.reset();
    services_.reset();
    application_.reset();
  }

  // ---- The tool

  std::span<const ComponentCommand> GetRegistrationInfo() const override { return {&tool_, 1}; }
  std::vector<Tool> GetTools() const override {
    return {{.id = tool_.id,
             .state = "{5f0a8c1e-70a3-4b1c-9d52-3f7a1be0c9d4}"_guid,
             .bar = {teeth_.id}}};
  }
  ComponentPath GetOutline(unsigned, std::int32_t width, std::int32_t height) const override {
    return gear(count_, {{width / 2., height / 2.}, {width / 2., 0}, {0, height / 2.}});
  }
  void OnDrawn(unsigned, IDispatch&) override {
    program_->SetMessage("A gear with " + std::to_string(count_) + " teeth");
  }

  // ---- Its field, on the property bar and in the properties of gears: the teeth of those that are
  // selected, or of the next one

  std::span<const Item> GetItems() const override { return {&teeth_, 1}; }
  std::optional<double> GetValue(unsigned) const override {
    std::optional<int> all;
    for (const VARIANT& gear : selected()) {
      const int teeth = teethOf(componentPathOf(com::get(*gear.object(), "Curve")));
      if (all.value_or(teeth) != teeth) return {};
      all = teeth;
    }
    return all.value_or(count_);
  }
  void Apply(unsigned, double teeth) override {
    for (const VARIANT& gear : selected()) SetShapeProperties(*gear.object(), std::int32_t(teeth));
    count_ = int(teeth);
  }

  // ---- Its page in the options

  std::vector<Page> GetPages() const override {
    return {{.title = "Gears", .numbers = {{"Teeth of new gears:", fewest, most, double(count_)}}}};
  }
  void Apply(std::size_t, std::span<const double> values) override { count_ = int(values[0]); }

  // ---- For macros

  unsigned GetFlags() const override { return customShapes; }
  std::string_view GetName() const override { return "Gear"; }
  int FindShape(std::string_view name) const override { return name == "Gear" ? 0 : unknown; }

  /// Two centimetres wide, in the middle of the page.
  ComPtr<IDispatch> CreateShape(int, IDispatch& layer, const VARIANT& teeth) override {
    constexpr double radius = 100'000;
    const int count = teeth.type() == VT_DISPATCH ? count_ : numberIn(teeth);
    const VARIANT made =
        com::call(layer, "CreateCurve", {curveOf(gear(count, {{0, 0}, {radius, 0}, {0, radius}}))});
    return ComPtr<IDispatch>(made.object());
  }
  void SetShapeProperties(IDispatch& shape, const VARIANT& teeth) override {
    const VARIANT curve = com::get(shape, "Curve");
    const ComponentPath old = componentPathOf(curve);
    if (teethOf(old) < fewest) throw com::Error(E_FAIL, "This is no gear any more.");
    com::call(*curve.object(), "CopyAssign", {curveOf(gear(numberIn(teeth), placeOf(old)))});
  }

 private:
  static int numberIn(const VARIANT& teeth) {
    const int count = teeth.toInteger();
    if (count < fewest || count > most)
      throw com::Error(E_INVALIDARG, "A gear has from 6 to 200 teeth.");
    return count;
  }

  VARIANT curveOf(const ComponentPath& outline) const {
    ComPtr<IDispatch> curve;
    const VARIANT drawing = com::get(*application_, "ActiveDocument");
    if (FAILED(services_->CreateCurve(drawing.object(), outline, &curve))) throw com::Error(E_FAIL);
    return curve;
  }

  /// None where other objects are selected, too.
  std::vector<VARIANT> selected() const {
    std::vector<VARIANT> gears;
    const VARIANT all = com::get(*application_, "ActiveSelectionRange");
    const std::int32_t count = com::get(*all.object(), "Count").toInteger();
    for (std::int32_t i = 1; i <= count; ++i) {
      gears.push_back(com::get(*all.object(), "Item", {i}));
      std::string maker;
      if (FAILED(services_->GetMaker(gears.back().object(), &maker)) || maker != GetName())
        return {};
    }
    return gears;
  }
  ComponentPath componentPathOf(const VARIANT& curve) const {
    ComponentPath outline;
    services_->GetCurvePoints(curve.object(), &outline);
    return outline;
  }

  ComPtr<IDispatch> application_;
  ComPtr<IDcaAppServices> services_;
  ComPtr<IProgramServices> program_;
  ComponentCommand tool_{0, "Gear", "Draw a gear"};
  Item teeth_{0, "Teeth of gears", "Teeth", fewest, most, true};
  int count_ = 24;
};

}  // namespace

extern "C" [[gnu::visibility("default")]] INubixCmn_Component* CreateNubixComponent() {
  static Gear component;
  return &component;
}
