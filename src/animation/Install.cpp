// A drawing that moves: its frames, the timeline, and playing in the window.

#include "module/animation/AnimationCommands.h"
#include "module/animation/AnimationPage.h"
#include "module/animation/Player.h"
#include "module/animation/WAnimationDockWnd.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"

namespace animation {

void install() {
  addCommands<WVGDoc>(&addAnimationCommands);
  addCommands<WVGDoc>(&addPlayerCommands);
  registerAnimationPage();
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = dockerIds::animation,
                          .make = framework::panel<WAnimationDockWnd>(),
                          .stack = framework::Docker::Stack::underDrawing,
                          .command = cmd::animationTimeline});
  });
}

}  // namespace animation
