// The drawing as a tree of pages, layers and objects, and what its objects say of themselves.

#include "document/operations/ObjectData.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyFields.h"
#include "module/objectmanager/DataCommands.h"
#include "module/objectmanager/TreeCommands.h"
#include "module/objectmanager/TreeDrop.h"
#include "module/objectmanager/WObjDataDockWnd.h"
#include "module/objectmanager/WObjMgrDockWnd.h"
#include "module/states/TargetPicking.h"
#include "names/commands.h"

namespace objectmanager {

void install() {
  addCommands<CMainFrame>(&addTreeCommands);
  addCommands<WVGDoc>(&addDropCommands);
  addCommands<WVGDoc>(&addDataCommands);
  addCommands<CMainFrame>(&addDataPanelCommands);
  addTargetCommand(cmd::copyObjectData, [](WVGDoc& document, const WNodeHandle& target) {
    return LogObjectDataFieldCopy(document, target);
  });
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = dockerIds::objectManager,
                          .make = framework::panel<WObjMgrDockWnd>(),
                          .stack = framework::Docker::Stack::structure,
                          .isOpenAtFirst = true,
                          .command = cmd::objectsAndLayers});
    frame.registerDocker({.id = dockerIds::objectData,
                          .make = framework::panel<WObjDataDockWnd>(),
                          .stack = framework::Docker::Stack::structure,
                          .isOpenAtFirst = true,
                          .command = cmd::objectData});
  });
}

}  // namespace objectmanager
