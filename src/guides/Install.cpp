// What helps to draw in the right place: rulers, grid and guides.

#include "module/guides/GuideCommands.h"

namespace guides {

void install() {
  addCommands<WVGView>(&addCurveGuideCommands);
  addCommands<WVGView>(&addRulerCommands);
  addCommands<WVGView>(&addSnapKeyCommands);
  registerGuidePages();
}

}  // namespace guides
