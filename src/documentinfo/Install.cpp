// Tells what a drawing holds.

#include "module/documentinfo/CDocInfoDialog.h"
#include "module/documentinfo/TextStatistics.h"
#include "module/docview/DocumentCommands.h"
#include "names/commands.h"

namespace documentinfo {

void install() {
  addCommands<WVGDoc>([](DocumentCommands& map) {
    // The dialog keeps a reference to the document. It is modal and gone when the command returns,
    // so the document has to last only that long.
    map.command(cmd::drawingInformation,
                [](WVGDoc& document) { CDocInfoDialog(document).DoModal(); })
        .command(cmd::textStatistics, &showTextStatistics);
  });
}

}  // namespace documentinfo
