// A tool that numbers the parts of a drawing: each click puts a balloon there with the next number.
// Type another number to go on from that. How large balloons are, and of which shape, stands in the
// options. How a component is installed is told in INubixCmn_Component.h.
#include <com/Automation.h>
#include <com/plugins/IDcaAppServices.h>
#include <com/plugins/INubixCmn_Component.h>

#include <cctype>
#include <cmath>

namespace {

// How many of the drawing's internal units make a millimetre.
constexpr double millimetre = 10'000;
constexpr int backspace = 8;

struct Look {
  double diameter = 8;
  bool isRound = true;
};

/// The circle, or the square, around a place.
ComponentPath balloon(const ComponentPointer& at, const Look& look) {
  // A diameter of 8 gives a radius of 40,000 units and, for a circle, controls 22,092 units along.
  const double radius = look.diameter / 2 * millimetre;
  // How far the controls of a curve lie from its nodes to make a quarter of a circle.
  const double reach = look.isRound ? 0.5523 * radius : 0;
  // Only the starting point carries the mark that the path is closed.
  const auto place = [&](double x, double y, ComponentPoint::Kind kind) {
    return ComponentPoint{.x = at.x + std::int32_t(std::lround(x)),
                          .y = at.y + std::int32_t(std::lround(y)),
                          .kind = kind,
                          .isClosed = kind == ComponentPoint::start};
  };
  using enum ComponentPoint::Kind;
  // The sides of the square are as long as the circle's diameter. Its last side comes from the
  // closing, so four points are enough.
  if (!look.isRound)
    return {place(-radius, -radius, start), place(radius, -radius, line),
            place(radius, radius, line), place(-radius, radius, line)};
  // Four quarters, each made of two controls and the node where it ends; the last node falls on
  // the start again.
  return {
      place(radius, 0, start),  place(radius, reach, control),   place(reach, radius, control),
      place(0, radius, curve),  place(-reach, radius, control),  place(-radius, reach, control),
      place(-radius, 0, curve), place(-radius, -reach, control), place(-reach, -radius, control),
      place(0, -radius, curve), place(reach, -radius, control),  place(radius, -reach, control),
      place(radius, 0, curve)};
}

/// The tool in one window.
class Numbering : public IComponentState {
 public:
  Numbering(ComPtr<IDispatch> application, IDispatch& window, const Look& look)
      : application_(std::move(application)), window_(&window), look_(look) {}

  void OnClick(const ComponentPointer& at, bool) override {
    const auto services = application_.as<IDcaAppServices>();
    const VARIANT drawing = com::get(*window_, "Document");
    const VARIANT layer = com::get(*drawing.object(), "ActiveLayer");
    ComPtr<IDispatch> curve;
    double x = 0, y = 0;
    // Both conversions come before the layer is asked to create anything, so a failure here adds
    // no balloon and uses up no number.
    if (FAILED(services->CreateCurve(drawing.object(), balloon(at, look_), &curve)) ||
        FAILED(services->PointFromInternal(drawing.object(), at.x, at.y, &x, &y)))
      throw com::Error(E_FAIL, "There is no drawing.");
    const VARIANT frame = com::call(*layer.object(), "CreateCurve", {curve});
    const VARIANT number =
        com::call(*layer.object(), "CreateArtisticText", {x, y, std::to_string(next_)});
    constexpr int middle = 15;
    // The text was only begun at the click; this centres it in the frame, however many digits it
    // has.
    com::call(*number.object(), "AlignToShape", {middle, frame});
    const VARIANT both = com::call(*application_, "CreateShapeRange");
    for (const VARIANT& each : {frame, number}) com::call(*both.object(), "Add", {each});
    const VARIANT group = com::call(*both.object(), "Group");
    com::call(*group.object(), "CreateSelection");
    // Reached only if all calls above went through. The next digit typed then begins a new number
    // instead of extending this one.
    ++next_;
    isTyping_ = false;
  }

  bool TakesKey(int key) const override { return key == backspace; }
  void OnKey(int key) override {
    // Whole division drops the last digit: 12 becomes 1, and 7 becomes 0.
    if (key == backspace) next_ /= 10;
  }
  bool TakesText() const override { return true; }
  void OnText(const std::string& letters) override {
    constexpr int most = 99'999;
    // Looks at the first character only; an empty string yields a null character there and is
    // ignored. The cast is needed because isdigit is undefined for negative values.
    if (!std::isdigit(static_cast<unsigned char>(letters[0]))) return;
    // Typing 1 and then 2 gives 1 and then 1 * 10 + 2 = 12. A digit that would lead beyond the
    // limit is dropped and the number stays.
    const int number = (isTyping_ ? next_ * 10 : 0) + letters[0] - '0';
    if (number <= most) next_ = number;
    isTyping_ = true;
  }

  ComponentPath GetOutline(const ComponentPointer& at, const ComponentPointer*) const override {
    // The same path as a click draws, so the preview matches the balloon.
    return balloon(at, look_);
  }
  std::string GetReadout(const ComponentPointer&, const ComponentPointer*) const override {
    return "Part " + std::to_string(next_);
  }

 private:
  const ComPtr<IDispatch> application_, window_;
  // Refers to the component's own look, so a change in the options also reaches tools already in
  // use. The component must outlive its states.
  const Look& look_;
  int next_ = 1;
  bool isTyping_ = false;
};

class Balloons : public INubixCmn_Component,
                 public IComponentNumbers,
                 public IComponentTools,
                 public IToolOptionPages {
 public:
  const char* GetComponentName() const override { return "Balloons"; }
  // The casts matter: each base lies at its own place in the object, and a void pointer can't be
  // adjusted later.
  void* GenericQuery(const GUID& id) override {
    if (id == IComponentNumbers::iid) return static_cast<IComponentNumbers*>(this);
    if (id == IComponentTools::iid) return static_cast<IComponentTools*>(this);
    if (id == IToolOptionPages::iid) return static_cast<IToolOptionPages*>(this);
    return nullptr;
  }
  // Takes the first number offered and reports that one is used. Until then the tool's id is 0, so
  // this has to precede the calls that pass the id on.
  Numbers AssignIdentifierRanges(const Numbers& first) override {
    tool_.id = first[0];
    return {1};
  }
  HRESULT Initialize(IDispatch& application) override {
    application_ = ComPtr<IDispatch>(&application);
    return S_OK;
  }
  // The component is static and lives on, so the application must be let go here.
  void Terminate() override { application_.reset(); }

  // Points into the component itself, so nothing is copied and tool_ must stay where it is.
  std::span<const ComponentCommand> GetRegistrationInfo() const override { return {&tool_, 1}; }
  std::vector<Tool> GetTools() const override {
    return {{.id = tool_.id,
             .state = "{8d0c4a51-2b7e-4f0a-9c66-5e1f3a7d2b90}"_guid,
             .kind = Tool::Kind::state}};
  }
  std::unique_ptr<IComponentState> CreateState(unsigned, IDispatch& window) override {
    // Each state counts from 1 on its own; only the look is shared.
    return std::make_unique<Numbering>(application_, window, look_);
  }

  std::vector<Page> GetPages() const override {
    return {{.title = "Balloons",
             .numbers = {{"Diameter in millimetres:", 3, 50, look_.diameter},
                         {"Shape:", 0, 1, look_.isRound ? 0. : 1., {"Circle", "Square"}}}}};
  }
  void Apply(std::size_t, std::span<const double> values) override {
    // The values come in the order of the fields in GetPages(): the diameter, then the shape,
    // where 0 is the circle.
    look_ = {values[0], values[1] == 0};
  }

 private:
  ComPtr<IDispatch> application_;
  ComponentCommand tool_{0, "Balloons", "Click a part to number it; type another number"};
  Look look_;
};

}  // namespace

extern "C" [[gnu::visibility("default")]] INubixCmn_Component* CreateNubixComponent() {
  // Made at the first call, and the same object is returned each time. The caller must not delete
  // it.
  static Balloons component;
  return &component;
}
