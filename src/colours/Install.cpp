// Colours and pens for what is selected, in panels beside the drawing.

#include "application/IVGDockerCommands.h"
#include "module/colours/WColorDockWnd.h"
#include "module/colours/WPenDockWnd.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyFields.h"
#include "module/states/TargetPicking.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace colours {

// An outline reaches the pen panel in two ways that are set up here: by a command for which the
// user picks the object, and by a function that is called with the object at hand.
void install() {
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = dockerIds::colour,
                          .make = framework::panel<WColorDockWnd>(),
                          .command = cmd::colourPanel});
    frame.registerDocker({.id = dockerIds::pen,
                          .make = framework::panel<WPenDockWnd>(),
                          .command = cmd::outlinePanel});
  });
  addTargetCommandOfPanel(cmd::takeOutlineIntoPanel, &SendOutlineToPenDocker);
  GetDockerCommands().ShowOutlineInPenDocker = [](const WNodeHandle& object) {
    // The object must belong to the active document, since SendOutlineToPenDocker looks up its ID
    // in the document it is given. Without an idle document nothing happens.
    WVGDoc* const document = GetActiveVGDocIfIdle();
    if (!document || object.GetDocument() != document) return;
    tools::report(SendOutlineToPenDocker(*document, object));
  };
}

}  // namespace colours
