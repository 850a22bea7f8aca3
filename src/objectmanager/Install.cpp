// The drawing as a tree of pages, layers and objects, and what its objects say of themselves.

#include "application/IVGDockerCommands.h"
#include "document/operations/ObjectData.h"
#include "module/app/WVGApp.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyFields.h"
#include "module/objectmanager/DataCommands.h"
#include "module/objectmanager/TreeCommands.h"
#include "module/objectmanager/TreeDrop.h"
#include "module/objectmanager/WObjDataDockWnd.h"
#include "module/objectmanager/WObjMgrDockWnd.h"
#include "module/states/TargetPicking.h"
#include "names/commands.h"

namespace {

void focusFields() {
  const CMainFrame& frame = *g_pVGApp->mainFrame();
  CWnd* const panel = frame.dockerWindow(dockerIds::objectData);
  if (panel && panel->IsWindowVisible()) panel->GetDlgItem(dialogs::ObjectData::fields)->SetFocus();
}

WNodeHandle controlObject(const CZozivorDoc& document) {
  const document::Node* const object =
      objectmanager::dataTarget(dynamic_cast<const WVGDoc&>(document));
  return object ? document.handle(*object) : WNodeHandle();
}

}  // namespace

namespace objectmanager {

void install() {
  GetDockerCommands().FocusObjectDataField = &focusFields;
  GetDockerCommands().GetEffectControlObject = &controlObject;
  addCommands<CMainFrame>(&addTreeCommands);
  addCommands<WVGDoc>(&addDropCommands);
  addCommands<WVGDoc>(&addDataCommands);
  addCommands<CMainFrame>(&addDataPanelCommands);
  addTargetCommand(cmd::copyObjectData, [](WVGDoc& document, const WNodeHandle& target) {
    return LogObjectDataFieldCopy({document, document.handles(dataTargets(document))}, target);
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
