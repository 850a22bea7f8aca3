// The list of what works in the background.

#include "module/frame/FrameCommands.h"
#include "module/tasks/WDlgThreadDlg.h"
#include "names/commands.h"

namespace tasks {

void install() {
  addCommands<CMainFrame>([](FrameCommands& map) {
    map.command(cmd::backgroundTasks, [](CMainFrame& frame) { ShowDocThreadDialog(frame); });
  });
}

}  // namespace tasks
