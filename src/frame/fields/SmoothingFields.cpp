// How smooth new freehand curves are, and smoothing the curve whose nodes are being edited.

#include <memory>

#include "module/app/WVGApp.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"

namespace {

using framework::SliderField;
using Step = SliderField::Step;

// Sets up two sliders with the same label that keep their values differently. The freehand one
// shows a preference and writes it when a drag is released or a number typed, not at the steps
// between. The other always shows 0 and passes each step on as a numbered phase, so what happens
// to the curve is up to the receiver of the message.
void setTightness(Step step, int value) {
  if (step == Step::released || step == Step::typed) {
    g_pVGApp->GetAppPrefs().SetCurveTightness(value);
  }
}

/// Keeps no value: it tells the tool of each drag, which begins at 0.
class WTBICurveLiveSmoothing {
 public:
  void operator()(Step step, int value) {
    switch (step) {
      case Step::slid:
        // Sliding to 3 and then 5 sends (1, 3) and (2, 5); the release clears the flag for the
        // next drag.
        return send(std::exchange(hasBegun_, true) ? change : begin, value);
      case Step::rested:
        return send(settle, value);
      case Step::released:
        hasBegun_ = false;
        return send(end, value);
      case Step::typed:
        // A typed value has no drag, so a whole one is played: 40 sends (1, 0), (2, 40), (4, 40),
        // (3, 40).
        send(begin, 0);
        for (const Phase phase : {change, settle, end}) send(phase, value);
    }
  }

 private:
  enum Phase { begin = 1, change = 2, end = 3, settle = 4 };

  static void send(Phase phase, int value) {
    SMDispatchMessage(cmd::curveSmoothness, int(phase), value);
  }

  bool hasBegun_ = false;
};

}  // namespace

void registerSmoothingFields(WCmnUI_FrameWrkMgr& frame) {
  const framework::Label label{"", "node-type-smooth"};
  frame.registerFields(
      cmd::freehandSmoothing,
      {SliderField{label, [] { return g_pVGApp->GetAppPrefs().GetCurveTightness(); },
                   &setTightness}});
  frame.registerFields(cmd::curveSmoothness,
                       {SliderField{label, [] { return 0; }, WTBICurveLiveSmoothing()}});
}
