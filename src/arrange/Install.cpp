// Panels that put objects in their place and give them exact shapes.

#include "base/Strings.h"
#include "module/arrange/AlignPanel.h"
#include "module/arrange/Panels.h"
#include "module/arrange/PositionAndSize.h"
#include "module/arrange/WFilletScallopChamferDockWnd.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"
#include "names/texts/arrange.h"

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
                          .caption = loadString(texts::placePosition),
                          .make = framework::panel<WPositionDockWnd>()});
    frame.registerDocker({.id = sizePanel,
                          .caption = loadString(texts::placeSize),
                          .make = framework::panel<WSizeDockWnd>()});
  });
}

}  // namespace arrange
