// Pictures made of pixels.

#include "module/bitmaps/BitmapCommands.h"

namespace bitmaps {

void install() {
  addCommands<WVGView>(&addBitmapCommands);
  addCommands<WVGView>(&addEffectCommands);
  addCommands<WVGView>(&addMakingCommands);
  registerBitmapSection();
}

}  // namespace bitmaps
