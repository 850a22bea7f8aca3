// Drawing in projection.

#include "module/technical/PlaneCommands.h"

namespace technical {

void install() {
  addCommands<WVGView>(&addPlaneCommands);
}

}  // namespace technical
