// Adds the effect "Relief", which lets bitmaps look as if they were pressed into metal. Macros name
// its depth: bitmap.ApplyBitmapEffect "Relief", "Depth=3"
#include <algorithm>
#include <charconv>

#include "com/plugins/IAppServices.h"
#include "com/plugins/INubixCmn_Component.h"

namespace {

// Replaces each colour sample by a middle grey plus the slope of the picture at that place. Two
// ways lead to press: ExecuteCommand fetches the bitmap from services_, presses it with depth 1
// and hands it back, while RunEffect gets the bitmap from its caller, reads the depth from a text
// and changes the bitmap in place. UseServices has to come before the command, which
// UpdateCommandUI keeps disabled until then.
constexpr std::string_view name = "Relief";
constexpr std::string_view depthIs = "Depth=";

/// What rises towards the upper left gets light, the other side shadow.
void press(WBitmapFXObject& bitmap, int depth) {
  // Transparency counts for the step from pixel to pixel, but the loop below runs over the colours
  // only and leaves it as it is.
  const int planes = bitmap.planes + bitmap.hasTransparency;
  // The neighbours are read from a copy, as the upper left one has already been overwritten in
  // bitmap.samples.
  const std::vector<std::uint8_t> old = bitmap.samples;
  const auto at = [&](int x, int y, int plane) {
    // Beyond the edge the nearest pixel of the edge counts.
    x = std::clamp(x, 0, bitmap.width - 1);
    y = std::clamp(y, 0, bitmap.height - 1);
    return (std::size_t(y) * std::size_t(bitmap.width) + std::size_t(x)) * std::size_t(planes) +
           std::size_t(plane);
  };
  for (int y = 0; y < bitmap.height; ++y) {
    for (int x = 0; x < bitmap.width; ++x) {
      for (int plane = 0; plane < bitmap.planes; ++plane) {
        // With 100 at the upper left, 120 at the lower right and depth 3 the sample becomes 128 +
        // 3 * 20 = 188; an even area gives 128.
        const int rise = old[at(x + 1, y + 1, plane)] - old[at(x - 1, y - 1, plane)];
        bitmap.samples[at(x, y, plane)] = std::uint8_t(std::clamp(128 + depth * rise, 0, 255));
      }
    }
  }
}

class Relief : public INubixCmn_Component, public IComponentNumbers, public IBitmapEffects {
 public:
  const char* GetComponentName() const override { return "NubixEffectComponent"; }
  HRESULT Initialize(IDispatch&) override { return S_OK; }

  void* GenericQuery(const GUID& id) override {
    if (id == IComponentNumbers::iid) return static_cast<IComponentNumbers*>(this);
    if (id == IBitmapEffects::iid) return static_cast<IBitmapEffects*>(this);
    return nullptr;
  }
  Numbers AssignIdentifierRanges(const Numbers& first) override {
    command_.id = first[0];
    return {1};
  }

  // ---- For the user, who gets the usual depth

  std::span<const ComponentCommand> GetRegistrationInfo() const override { return {&command_, 1}; }

  bool UpdateCommandUI(unsigned command, ComponentCommandState& state) override {
    if (command != command_.id) return false;
    state.isEnabled = services_ && services_->Initialize() == S_OK;
    return true;
  }

  HRESULT ExecuteCommand(unsigned command) override {
    if (command != command_.id) return S_FALSE;
    WBitmapFXObject bitmap;
    if (services_->Initialize() != S_OK || services_->GetImages(bitmap) != S_OK) return E_FAIL;
    press(bitmap, 1);
    return services_->ApplyEffect(bitmap);
  }

  // ---- For drawings

  void UseServices(IAppServices& services) override { services_ = &services; }
  void GetCurrentEffect(std::string& title, std::string& effect) override { title = effect = name; }
  HRESULT RunEffect(const std::string& effect, WBitmapFXObject& bitmap) override {
    // Without a blank, find gives npos and the whole text is taken as the name.
    if (effect.substr(0, effect.find(' ')) != name) return S_FALSE;
    int depth = 1;
    const std::size_t told = effect.find(depthIs);
    if (told != std::string::npos) {
      const char* const end = effect.data() + effect.size();
      // from_chars leaves depth at 1 if no number follows. The clamp below turns 25 into 10 and 0
      // into 1.
      std::from_chars(effect.data() + told + depthIs.size(), end, depth);
    }
    press(bitmap, std::clamp(depth, 1, 10));
    return S_OK;
  }

 private:
  IAppServices* services_ = nullptr;
  ComponentCommand command_{0, "Relief", "Let the bitmap look as if it were pressed into metal"};
};

}  // namespace

extern "C" [[gnu::visibility("default")]] INubixCmn_Component* CreateNubixComponent() {
  static Relief component;
  return &component;
}
