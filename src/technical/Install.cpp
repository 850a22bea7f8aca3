// Drawing in projection: planes and their axes, exact transformations, regions, 3D models.

#include "module/frame/PropertyFields.h"
#include "module/technical/BoundaryPicking.h"
#include "module/technical/PagePick.h"
#include "module/technical/PlaneCommands.h"
#include "module/technical/Profiles.h"
#include "module/technical/TechnicalPanels.h"
#include "module/technical/W3DImport.h"
#include "module/technical/WPelitrexTrimIntersectWeldDockWnd.h"

namespace technical {

// Registers commands with the class that carries them out, be it the view, the document or the
// main frame, and then the fields, panels and picks.
void install() {
  addCommands<WVGView>(&addPlaneCommands);
  addCommands<WVGDoc>(&addModelImport);
  addCommands<CMainFrame>(&addPanelCommands);
  addCommands<CMainFrame>(&followTurnedModels);
  addFields(&registerProfileField);
  addFields(&registerPanels);
  addCommands<WVGDoc>(&addShapingCommands);
  addCommands<WVGDoc>(&addShapingPanelCommands);
  addBoundaryPick();
  // Has to come before a panel starts a pick: it registers the factory of the state that
  // startPagePick() calls.
  initializePagePick();
  takeModelFiles();
  offerProfiles();
}

}  // namespace technical
