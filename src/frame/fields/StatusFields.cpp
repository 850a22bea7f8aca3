// The displays of the status bar.

#include "application/Status.h"
#include "base/Strings.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/fields/MachineFields.h"
#include "module/selection/StatusBar.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "windows/CWinApp.h"

using framework::Display;

// Ties the commands of the status bar to functions that supply their texts, some with a second
// command attached to the display. The status is reset before the displays are registered.
// Afterwards a listener has the main frame repaint its status bar whenever there is news, so the
// displays themselves hold no text.
void registerStatusFields(WCmnUI_FrameWrkMgr& frame) {
  StatusReset();
  frame.registerFields(cmd::objectInformation,
                       {Display{.shown = &status::information, .progress = &status::progress}});
  frame.registerFields(cmd::objectDetails, {Display{&status::details}});
  frame.registerFields(cmd::toolHint, {Display{&status::goingOn, cmd::stopRecording},
                                       Display{.shown = &status::prompt, .isFaint = true}});
  frame.registerFields(
      cmd::pointerPosition,
      {Display{.shown = &status::cursorTarget, .isFaint = true}, Display{&status::position}});
  frame.registerFields(cmd::snapModes,
                       {Display{&status::plane}, Display{&status::snapModes, cmd::snapping}});
  frame.registerFields(cmd::fillOfSelection, {Display{&status::fill, cmd::fillDialog}});
  frame.registerFields(cmd::outlineOfSelection, {Display{&status::outline, cmd::outlineDialog}});
  frame.registerFields(cmd::unknownObject, {Display{[] {
                         return framework::Choice{loadString(texts::unknownObjectIsKept), ""};
                       }}});
  registerMachineFields(frame);

  // Static, so that the subscription outlives this call and is made once even if the function runs
  // again.
  static const Subscription news = StatusNews().listen([] {
    // The main window is looked up at each piece of news; if it is missing or of another type, the
    // news is passed over.
    if (auto* shown = dynamic_cast<WCmnUI_FrameWrkMgr*>(AfxGetMainWnd())) shown->paintStatusBar();
  });
}
