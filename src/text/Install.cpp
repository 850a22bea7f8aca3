// Writing: text in the drawing, its look, and the words in it.

#include "module/app/Moments.h"
#include "module/app/Occasions.h"
#include "module/docview/ViewExtras.h"
#include "module/text/DirectionKeys.h"
#include "module/text/FontChange.h"
#include "module/text/TextCommands.h"
#include "module/text/TextDropTarget.h"
#include "module/text/ZAdadTextCommands.h"
#include "tools/text/TextTool.h"

namespace text {

// Hooks the text module into the program by handing over functions and objects. Commands are added
// separately for the application, the document and the view.
void install() {
  addCommands<WVGApp>(&addTextFrameCommands);
  addCommands<WVGDoc>(&addTextFormatCommands);
  addCommands<WVGDoc>(&addTextObjectCommands);
  addCommands<WVGView>(&addTextEditCommands);
  addCommands<WVGApp>(&addTextOptionsCommand);
  addFields(&registerTextFields);
  registerTextOptionPages();
  registerTextSections();
  // Called without `isSure`, so the fonts are searched only if they are not up to date.
  onMoment(Moment::activated, [] { noticeFontChange(); });
  onOccasion([](const Announcement& announcement) {
    // Other occasions pass without any effect here.
    if (announcement.occasion == Occasion::opened) tellOfMissingFonts(*announcement.document);
    return true;
  });
  // Each call makes a target of its own, bound to the view that asks.
  viewExtras().dropTarget = [](WVGView& view) { return std::make_shared<TextDropTarget>(view); };
  viewExtras().inputWatcher = &watchDirectionKeys;
  InitializeTextTool(ZAdadTextCommands::instance());
}

}  // namespace text
