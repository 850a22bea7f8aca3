// The drawing as a tree of pages, layers and objects.

#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyFields.h"
#include "module/objectmanager/WObjMgrDockWnd.h"
#include "names/commands.h"

namespace objectmanager {

void install() {
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = dockerIds::objectManager,
                          .make = framework::panel<WObjMgrDockWnd>(),
                          .stack = framework::Docker::Stack::structure,
                          .isOpenAtFirst = true,
                          .command = cmd::objectsAndLayers});
  });
}

}  // namespace objectmanager
