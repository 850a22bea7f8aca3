// How text sits on a path, beside the drawing and in presets.

#include "module/frame/PropertyFields.h"
#include "module/pathtext/PathText.h"

namespace pathtext {

void install() {
  addCommands<WVGDoc>(&addPathPresetCommands);
  addFields(&registerPathPresetField);
  addFields(&registerPathTextPanel);
  installPathPresets();
}

}  // namespace pathtext
