#include "tools/eyedropper/EyedropperTool.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/operations/Properties.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/Pointing.h"
#include "tools/base/StateRegistry.h"

namespace {

using tools::Pointer;

constexpr UINT eyedropper = 40201;
constexpr UINT paintBucket = 40202;
constexpr GUID state = stateClass(0xC8);

/// One click takes the look of an object; from then on clicks give it to others. Shift does the
/// other of the two.
class EyedropperTool : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 119; }
  GUID GetStateID() const override { return state; }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return gives_ ? paintBucket : eyedropper; }
  Cursor GetCursor(CZozivorView&) override { return gives_ ? Cursor::hand : Cursor::cross; }

 protected:
  void start(CZozivorView&, WPARAM command) override { gives_ = command.number() == paintBucket; }

  void click(CZozivorView& view, const Pointer& at) override {
    CZozivorDoc& document = *view.GetDocument();
    const document::Node* object = tools::objectAt(view, at.place);
    if (!object) return;
    if (gives_ == at.shift || !source_.GetDocument()) {
      source_ = document.handle(*object);
      gives_ = true;
      view.SetCursor(GetCursor(view));
    } else {
      tools::report(LogCopyStyle({document, {document.handle(*object)}}, source_,
                                 IDrawCopyStyleData().parts));
    }
  }

  void drag(CZozivorView&, const Pointer&, const Pointer&) override {}
  void release(CZozivorView& view, const Pointer&, const Pointer& to) override { click(view, to); }
  void cancel(CZozivorView&) override {}

 private:
  bool gives_ = false;
  WNodeHandle source_;
};

}  // namespace

void InitializeEyedropperTool() {
  for (const UINT command : {eyedropper, paintBucket}) {
    registerTool(command, state, [] { return std::make_unique<EyedropperTool>(); });
  }
}
