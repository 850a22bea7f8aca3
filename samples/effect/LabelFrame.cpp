// Gives macros an effect and a distortion for shapes:
//
//   Set frame = shape.CreateCustomEffect("Label frame", 5)    ' a frame, 5 mm around it
//   frame.SetCustomEffectProperties 8
//   frame.Clear
//   shape.CreateCustomDistortion "Half turn"
//
// How a component is installed is told in INubixCmn_Component.h.
#include <com/Automation.h>
#include <com/plugins/IDcaAppServices.h>
#include <com/plugins/INubixCmn_Component.h>

namespace {

// Frames a shape with a rectangle and groups the two, and twists shapes by half a turn. The group
// itself is the only record of the effect: SetEffectProperties, ClearEffect and SeparateEffect
// find its parts again with partsOf, which relies on the frame being the first item and the shape
// the second. New and changed frames alike are measured by place, which needs application_, held
// from Initialize to Terminate.
class LabelFrame : public INubixCmn_Component, public IDrawComponentAutomation {
 public:
  const char* GetComponentName() const override { return "Label frame"; }
  void* GenericQuery(const GUID& id) override {
    return id == IDrawComponentAutomation::iid ? static_cast<IDrawComponentAutomation*>(this)
                                               : nullptr;
  }
  HRESULT Initialize(IDispatch& application) override {
    application_ = ComPtr<IDispatch>(&application);
    return S_OK;
  }
  void Terminate() override { application_.reset(); }

  unsigned GetFlags() const override { return customEffects | customDistortions; }
  std::string_view GetName() const override { return "Label frame"; }

  int FindEffect(std::string_view name) const override {
    // Only one effect is known, so CreateEffect does not look at the index again.
    return name == "Label frame" ? 0 : unknown;
  }

  /// A group of the shape and its frame, which lies in front.
  ComPtr<IDispatch> CreateEffect(int, IDispatch& shape, const VARIANT& distance) override {
    // The frame goes to the layer of the shape, which need not be the active one.
    const VARIANT layer = com::get(shape, "Layer");
    // This size is only a start; place sets the real one.
    const VARIANT frame = com::call(*layer.object(), "CreateRectangle2", {0., 0., 1., 1.});
    place(*frame.object(), shape, distance);
    const VARIANT both = com::call(*application_, "CreateShapeRange");
    com::call(*both.object(), "Add", {ComPtr<IDispatch>(&shape)});
    com::call(*both.object(), "Add", {frame});
    return ComPtr<IDispatch>(com::call(*both.object(), "Group").object());
  }
  void SetEffectProperties(IDispatch& shown, const VARIANT& distance) override {
    const auto [frame, shape] = partsOf(shown);
    place(*frame.object(), *shape.object(), distance);
  }
  void ClearEffect(IDispatch& shown) override {
    // The parts have to be fetched before Ungroup, while the group can still be asked for them.
    const auto [frame, shape] = partsOf(shown);
    com::call(shown, "Ungroup");
    com::call(*frame.object(), "Delete");
  }
  std::vector<ComPtr<IDispatch>> SeparateEffect(IDispatch& shown) override {
    const auto [frame, shape] = partsOf(shown);
    com::call(shown, "Ungroup");
    // The shape comes first here, while partsOf tells the frame first.
    return {ComPtr<IDispatch>(shape.object()), ComPtr<IDispatch>(frame.object())};
  }

  int FindDistortion(std::string_view name) const override {
    return name == "Half turn" ? 0 : unknown;
  }
  void CreateDistortion(int, IDispatch& shape, const VARIANT&) override {
    com::call(shape, "CreateTwisterDistortion",
              {com::get(shape, "RotationCenterX"), com::get(shape, "RotationCenterY"), 180.});
  }

 private:
  /// So many millimetres around a shape; 2 without a number.
  void place(IDispatch& frame, IDispatch& shape, const VARIANT& distance) const {
    const double millimetres = distance.type() == VT_DISPATCH ? 2 : distance.toDouble();
    // Checked before anything in the drawing is changed. The limit also keeps the product below at
    // 10,000,000 or less, well within 32 bits.
    if (millimetres < 0 || millimetres > 1000)
      throw com::Error(E_INVALIDARG, "The frame lies up to 1000 mm away.");
    const VARIANT drawing = com::get(*application_, "ActiveDocument");
    double room = 0;
    application_.as<IDcaAppServices>()->LengthFromInternal(
        drawing.object(), std::int32_t(millimetres * 10'000), &room);
    // Sizes and places are told from the reference point: here from the middle.
    constexpr std::int32_t middle = 9;
    // The reference point is a setting of the whole drawing, so the usual one is kept here and put
    // back at the end.
    const VARIANT usual = com::get(*drawing.object(), "ReferencePoint");
    com::put(*drawing.object(), "ReferencePoint", middle);
    // The distance is needed on both sides: a shape 40 wide with 5 around it gets a frame 50 wide.
    for (const char* const size : {"SizeWidth", "SizeHeight"})
      com::put(frame, size, com::get(shape, size).toDouble() + 2 * room);
    // Equal positions give equal centres only while the reference point is the middle.
    for (const char* const position : {"PositionX", "PositionY"})
      com::put(frame, position, com::get(shape, position));
    com::put(*drawing.object(), "ReferencePoint", usual);
  }

  /// The frame, and what it lies around.
  static std::pair<VARIANT, VARIANT> partsOf(IDispatch& group) {
    const VARIANT shapes = com::get(group, "Shapes");
    return {com::get(*shapes.object(), "Item", {1}), com::get(*shapes.object(), "Item", {2})};
  }

  ComPtr<IDispatch> application_;
};

}  // namespace

extern "C" [[gnu::visibility("default")]] INubixCmn_Component* CreateNubixComponent() {
  static LabelFrame component;
  return &component;
}
