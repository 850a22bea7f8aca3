// Pictures made of pixels.

#include "module/bitmaps/BitmapCommands.h"

namespace bitmaps {

void install() {
  addCommands<WVGView>(&addBitmapCommands);
}

}  // namespace bitmaps
