// Pictures made of pixels.

#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/ColourPicking.h"
#include "module/bitmaps/WBitmapFXServices.h"
#include "module/frame/PropertyFields.h"

namespace bitmaps {

void install() {
  addCommands<WVGView>(&addBitmapCommands);
  addCommands<WVGView>(&addEffectCommands);
  addCommands<WVGView>(&addMakingCommands);
  installImageFilters();
  WBitmapFXServices::install();
  registerBitmapSection();
  InitializeColourPicking();
  addFields(&registerColourMaskPanel);
}

}  // namespace bitmaps
