// Files and addresses outside the drawing, and how it keeps in touch with them.

#include "module/app/Moments.h"
#include "module/app/Occasions.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/WFltSaveDlg.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/PropertyFields.h"
#include "module/links/ChangedFiles.h"
#include "module/links/LinkCommands.h"
#include "module/links/LinkedBackgrounds.h"
#include "module/links/LinkedObjects.h"
#include "module/links/OutsideEditing.h"
#include "module/links/WExternalLinkMgr.h"
#include "names/commands.h"

namespace links {

// Has to run once and before any view is made, as initializeChartTool asks for that. It only
// registers things: commands, a docker, a properties page and section, and callbacks that later
// pass events on to the link panel, ChangedFiles and OutsideEditing.
void install() {
  addCommands<WVGView>(&addPictureCommands);
  addCommands<WVGView>(&addEmbeddedCommands);
  takeOtherFiles();
  initializeChartTool();
  registerLinksPage();
  registerFileSection();
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = WExternalLinkMgr::id,
                          .make = framework::panel<WExternalLinkMgr>(),
                          .command = cmd::externalLinks});
  });
  addCommands<CMainFrame>([](FrameCommands& map) {
    map.command(cmd::editLinks,
                [](CMainFrame& frame) { frame.showDocker(WExternalLinkMgr::id, true); })
        .update(cmd::editLinks, [](CMainFrame&, CCmdUI& ui) { ui.Enable(GetActiveVGDoc()); });
  });
  // The panel need not exist, and there may be no active document, so both are tested each time.
  onMoment(Moment::activated, [] {
    if (WExternalLinkMgr* const panel = WExternalLinkMgr::present()) panel->RefreshLinkedBitmaps();
    if (const WVGDoc* const document = GetActiveVGDoc()) ChangedFiles::instance().look(*document);
  });
  // The drawing gets the key too.
  onEscape([] {
    if (WExternalLinkMgr* const panel = WExternalLinkMgr::present()) panel->StopChecking();
    return false;
  });
  // The answer tells whether the occasion may go on. Only mayClose can get false here, from
  // OutsideEditing; the other branches act and fall through to true.
  onOccasion([](const Announcement& announcement) {
    if (!announcement.document) return true;
    if (announcement.occasion == Occasion::windowActivated)
      ChangedFiles::instance().look(*announcement.document);
    if (announcement.occasion == Occasion::mayClose)
      return OutsideEditing::instance().mayEnd(*announcement.document);
    if (announcement.occasion == Occasion::opened || announcement.occasion == Occasion::reverted) {
      // An opened or reverted drawing is followed by its own path, a created one below by the file
      // named in the announcement.
      followMovedDrawing(*announcement.document, announcement.document->GetPathName());
      offerChangedBackgrounds(*announcement.document);
    }
    if (announcement.occasion == Occasion::created)
      followMovedDrawing(*announcement.document, announcement.file);
    // Saving only the selection leaves the drawing's own record of its place and backgrounds
    // alone. The choice is read without a test, so a saving announcement must carry one.
    if (announcement.occasion == Occasion::saving && !announcement.choice->onlySelection) {
      keepPlace(*announcement.document, announcement.file);
      keepBackgroundFiles(*announcement.document);
    }
    return true;
  });
}

}  // namespace links
