// Colours and pens for what is selected, in panels beside the drawing.

#include "module/colours/WColorDockWnd.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"

namespace colours {

void install() {
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = dockerIds::colour,
                          .make = framework::panel<WColorDockWnd>(),
                          .command = cmd::colourPanel});
  });
}

}  // namespace colours
