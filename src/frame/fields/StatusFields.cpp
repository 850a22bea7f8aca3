// The displays of the status bar.

#include "application/Status.h"
#include "base/Strings.h"
#include "module/frame/PropertyFields.h"
#include "module/selection/StatusBar.h"
#include "windows/CWinApp.h"

using framework::Display;

namespace {

constexpr UINT snapping = 33340;
constexpr UINT fillDialog = 37100;
constexpr UINT outlineProperties = 32926;
constexpr UINT unknownObject = 35661;

}  // namespace

void registerStatusFields(WCmnUI_FrameWrkMgr& frame) {
  StatusReset();
  frame.registerFields(36259,
                       {Display{.shown = &status::information, .progress = &status::progress}});
  frame.registerFields(36258, {Display{&status::details}});
  frame.registerFields(36261, {Display{.shown = &status::prompt, .isFaint = true}});
  frame.registerFields(36248, {Display{.shown = &status::cursorTarget, .isFaint = true},
                               Display{&status::position}});
  frame.registerFields(36260, {Display{&status::plane}, Display{&status::snapModes, snapping}});
  frame.registerFields(36256, {Display{&status::fill, fillDialog}});
  frame.registerFields(36257, {Display{&status::outline, outlineProperties}});
  frame.registerFields(unknownObject, {Display{[] {
                         return framework::Choice{loadString(unknownObject), ""};
                       }}});

  static const Subscription news = StatusNews().listen([] {
    if (auto* shown = dynamic_cast<WCmnUI_FrameWrkMgr*>(AfxGetMainWnd())) shown->paintStatusBar();
  });
}
