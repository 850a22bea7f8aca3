// Adds the command "Frame in the corner": a rectangle as large as a drawing's title block. It shows
// all that a plug-in needs: it hears the events of the program and works with its objects.
#include "com/Automation.h"
#include "com/Events.h"
#include "com/plugins/IVGAppPlugin.h"

namespace {

constexpr auto command = "FrameInCorner";
// Their places among the events of the program.
constexpr int pluginCommand = 20, updatePluginCommand = 21;

class FramePlugin : public Implements<IVGAppPlugin> {
 public:
  HRESULT AttachApplication(IDispatch& application) override {
    application_ = ComPtr<IDispatch>(&application);
    return S_OK;
  }
  HRESULT Activate() override {
    com::call(*application_, "AddPluginCommand",
              {command, "Frame in the corner", "Draw a frame of 180 by 60 mm in the corner"});
    ear_ = std::make_shared<Ear>(*this);
    application_->events()->advise(ear_);
    return S_OK;
  }
  HRESULT Deactivate() override {
    application_->events()->unadvise(*ear_);
    com::call(*application_, "RemovePluginCommand", {command});
    return S_OK;
  }
  HRESULT Detach() override {
    application_.reset();
    return S_OK;
  }

 private:
  struct Ear : com::Sink {
    explicit Ear(FramePlugin& plugin) : plugin(plugin) {}
    bool handles(int event) const override {
      return event == pluginCommand || event == updatePluginCommand;
    }
    void hear(int event, std::span<VARIANT> arguments) override {
      if (arguments[0].toText() != command) return;
      event == pluginCommand ? plugin.drawFrame() : void(arguments[1] = plugin.hasDrawing());
    }
    FramePlugin& plugin;
  };

  VARIANT hasDrawing() { return com::get(*application_, "ActiveDocument").object() != nullptr; }

  void drawFrame() {
    constexpr std::int32_t millimetre = 3;
    const VARIANT document = com::get(*application_, "ActiveDocument");
    const VARIANT unit = com::get(*document.object(), "Unit");
    com::put(*document.object(), "Unit", millimetre);
    const VARIANT layer = com::get(*document.object(), "ActiveLayer");
    com::call(*layer.object(), "CreateRectangle2", {10.0, 10.0, 180.0, 60.0});
    com::put(*document.object(), "Unit", unit);
  }

  ComPtr<IDispatch> application_;
  std::shared_ptr<Ear> ear_;
};

}  // namespace

extern "C" [[gnu::visibility("default")]] std::uint32_t AttachPlugin(IVGAppPlugin** plugin) {
  *plugin = makeCom<FramePlugin>().release();
  return pluginVersion;
}
