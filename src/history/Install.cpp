// The steps of a drawing, to go back and forth among them.

#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyFields.h"
#include "module/history/WUndoRedoDlg.h"
#include "module/history/WUndoRedoDocker.h"
#include "names/commands.h"

namespace history {

void install() {
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerFields(cmd::undoSteps, {framework::DropDown{&showUndoSteps}});
    frame.registerFields(cmd::redoSteps, {framework::DropDown{&showRedoSteps}});
    frame.registerDocker({.id = dockerIds::undoHistory,
                          .make = framework::panel<WUndoRedoDocker>(),
                          .command = cmd::undoHistory});
  });
}

}  // namespace history
