// Named styles for objects, texts and colours, and presets.

#include "module/frame/PropertyFields.h"
#include "module/frame/PropertyPages.h"
#include "module/selection/WSelectionInfo.h"
#include "module/styles/Styles.h"
#include "names/commands.h"
#include "names/texts/styles.h"

namespace styles {

void install();

void install() {
  installStylePicking();
  addCommands<WVGDoc>(&addStyleCommands);
  registerStylesPage();
  // These need the frame, so they are handed over as a function that receives it.
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    offerStyleKeys();
    registerStyleField(frame);
  });
  // The page suits whatever is selected, with or without a named style.
  registerPropertyPage({.number = propertiesOf::style,
                        .caption = texts::styleTitle,
                        .suits = [](const WSelectionInfo& info) { return info.HasSelection(); },
                        .rows = {{cmd::styleOfSelection}}});
  addFields(&registerObjectStylesPanel);
  addFields(&registerColourStylesPanel);

  // Gives the manager its two kinds of look; the commands and fields below ask it for them by type
  // number.
  installLookPresets();
  addCommands<WVGDoc>(&addPresetCommands);
  addFields(&registerPresetFields);
  addFields(&registerPresetsPanel);
}

}  // namespace styles
