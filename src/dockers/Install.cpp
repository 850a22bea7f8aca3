// The panels beside the drawing that say and change what is selected.

#include "module/dockers/PropertySections.h"
#include "module/dockers/WPropDocker.h"
#include "module/dockers/WViewMgrDockWnd.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"

namespace {

void registerPanels(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = dockerIds::properties,
                        .make = framework::panel<WPropDocker>(),
                        .isOpenAtFirst = true,
                        .command = cmd::objectProperties});
  // Leaves isOpenAtFirst out and so takes its default, unlike the properties above.
  frame.registerDocker({.id = dockerIds::savedViews,
                        .make = framework::panel<WViewMgrDockWnd>(),
                        .command = cmd::savedViews});
}

}  // namespace

namespace dockers {

void install() {
  addCommands<CMainFrame>([](FrameCommands& map) {
    map.command(cmd::shapeProperties, [](CMainFrame& frame) {
      frame.showDocker(dockerIds::properties, true);
      // The panel is shown first so that it is there to receive the message. Being posted, the
      // message is handled only after this command has returned.
      frame.PostMessageToDocker(dockerIds::properties, WM_SHOWPROPERTIES,
                                int(PropertiesCode::shape));
    });
    // With nothing selected: those of what is drawn next.
    map.command(cmd::propertiesOfSelection, [](CMainFrame& frame) {
      const WVGDoc* const document = GetActiveVGDoc();
      // No document counts as nothing selected, so the command then leads to the tool options as
      // well.
      const bool hasSelection = document && !document->selection().isEmpty();
      if (!hasSelection) {
        frame.SendMessage(WM_COMMAND, cmd::toolOptions);
        return;
      }
      frame.showDocker(dockerIds::properties, true);
    });
  });
  // Handed over and not called, because registerPanels() needs the manager of the frame, which is
  // not at hand here. The sections below need no such thing and are registered at once.
  addFields(&registerPanels);
  registerPropertySections();
}

}  // namespace dockers
