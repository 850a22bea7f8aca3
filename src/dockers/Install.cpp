// The panels beside the drawing that say and change what is selected.

#include "module/dockers/PropertySections.h"
#include "module/dockers/WDetailsPropPage.h"
#include "module/dockers/WPropDocker.h"
#include "module/dockers/WViewMgrDockWnd.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/PropertyPages.h"
#include "module/selection/WSelectionInfo.h"
#include "names/commands.h"
#include "names/texts/dockers.h"

namespace {

void registerPanels(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = dockerIds::properties,
                        .make = framework::panel<WPropDocker>(),
                        .isOpenAtFirst = true,
                        .command = cmd::objectProperties});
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
      frame.PostMessageToDocker(dockerIds::properties, WM_SHOWPROPERTIES,
                                int(PropertiesCode::shape));
    });
  });
  addFields(&registerPanels);
  registerPropertySections();
  registerPropertyPage({.number = propertiesOf::measures,
                        .caption = texts::selectionDetails,
                        .suits = [](const WSelectionInfo& info) { return info.HasSelection(); },
                        .make = [] { return std::make_unique<WDetailsPropPage>(); }});
}

}  // namespace dockers
