// What helps to draw in the right place: rulers, grid and guides.

#include "application/snapping/SnapKeys.h"
#include "module/app/Moments.h"
#include "module/guides/GuideCommands.h"
#include "module/guides/WNewUnitDialog.h"

namespace guides {

void install() {
  addCommands<WVGView>(&addCurveGuideCommands);
  addCommands<WVGView>(&addRulerCommands);
  addCommands<WVGView>(&addSnapKeyCommands);
  registerGuidePages();
  onMoment(Moment::started, &readCustomUnits);
  onMoment(Moment::started, &switchSnapKeysOff);
}

}  // namespace guides
