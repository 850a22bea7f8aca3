// Panels that put objects in their place and give them exact shapes.

#include "module/arrange/AlignPanel.h"
#include "module/arrange/Panels.h"
#include "module/arrange/PositionAndSize.h"
#include "module/arrange/WFilletScallopChamferDockWnd.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"

namespace arrange {

void install() {
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = alignPanel,
                          .make = framework::panel<AlignPanel>(),
                          .command = cmd::alignAndDistribute});
    frame.registerDocker({.id = cornersPanel,
                          .make = framework::panel<WFilletScallopChamferDockWnd>(),
                          .command = cmd::roundAndBevelCorners});
    frame.registerDocker({.id = positionPanel,
                          .make = framework::panel<WPositionDockWnd>(),
                          .command = cmd::positionPanel});
    frame.registerDocker(
        {.id = sizePanel, .make = framework::panel<WSizeDockWnd>(), .command = cmd::sizePanel});
  });
}

}  // namespace arrange
