// Actions of frames and objects, sounds, and the movie that has them all.

#include "filters/Outgoing.h"
#include "module/animation/Player.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/movies/Movies.h"
#include "module/movies/WBehaviorsDlg.h"
#include "names/commands.h"

namespace movies {

void install() {
  importSounds();
  registerSoundSection();
  followFrames();
  static const Subscription asked = animation::frameActionsWanted().listen(
      [](WVGDoc& document) { EditActions(document, {.frame = document.GetActiveFrame()}); });
  addCommands<WVGDoc>([](DocumentCommands& map) {
    const auto atRest = [](const WVGDoc& document) { return !document.IsAnimationPlaying(); };
    map.command(cmd::webBehaviours,
                [](WVGDoc& document) { EditActions(document, ownerAtHand(document)); })
        .update(cmd::webBehaviours,
                [atRest](WVGDoc& document, CCmdUI& ui) { ui.Enable(atRest(document)); })
        .command(cmd::previewAnimationInBrowser, &previewMovie)
        .update(cmd::previewAnimationInBrowser, [atRest](WVGDoc& document, CCmdUI& ui) {
          ui.Enable(atRest(document) && filters::hasOutgoingContent(document.version()) &&
                    !document.GetSelectionInfo().IsEditingContainerContents());
        });
  });
}

}  // namespace movies
