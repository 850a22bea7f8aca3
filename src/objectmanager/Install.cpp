// The drawing as a tree of pages, layers and objects, and what its objects say of themselves.

#include "application/DefaultFields.h"
#include "application/IVGDockerCommands.h"
#include "document/DocumentData.h"
#include "document/operations/ObjectData.h"
#include "module/app/Moments.h"
#include "module/app/News.h"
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
#include "tools/base/Creation.h"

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

/// Whoever changes the fields of a drawing, or takes that back, changes those of new drawings, too.
/// Fields that come along with objects from elsewhere stay out of them.
void keepUsualFields(const document::StepNews& step) {
  using enum document::Operation;
  constexpr document::Operation ofFields[] = {createDataField, deleteDataField, renameDataField,
                                              changeDataField};
  const bool isMeant = std::ranges::any_of(step.transactions, [&](const auto& each) {
    return std::ranges::count(ofFields, each->operation()) > 0;
  });
  if (isMeant)
    tools::report(
        keepDefaultDataFields(*step.before.data().dataFields, *step.after.data().dataFields));
}

}  // namespace

namespace objectmanager {

void install() {
  static Subscription steps;
  onMoment(Moment::started, [] {
    steps = news().stepDone.listen(
        [](WVGDoc&, const document::StepNews& step) { keepUsualFields(step); });
  });
  onMoment(Moment::ended, [] { steps = {}; });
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
