// Files and addresses outside the drawing, and how it keeps in touch with them.

#include "module/app/Moments.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/PropertyFields.h"
#include "module/links/LinkCommands.h"
#include "module/links/PictureLinking.h"
#include "module/links/WExternalLinkMgr.h"
#include "names/commands.h"

namespace links {

namespace {

constexpr GUID externalLinksPanel = "687241b9-d7af-425d-ad8e-f93482890e3a"_guid;

}  // namespace

void install() {
  addCommands<WVGView>(&addPictureCommands);
  addCommands<WVGView>(&addEmbeddedCommands);
  takeOtherFiles();
  initializeChartTool();
  addFields(&registerAddressField);
  addAddressState();
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = externalLinksPanel,
                          .make = framework::panel<WExternalLinkMgr>(),
                          .command = cmd::externalLinks});
  });
  addCommands<CMainFrame>([](FrameCommands& map) {
    map.command(cmd::editLinks,
                [](CMainFrame& frame) { frame.showDocker(externalLinksPanel, true); });
  });
  onMoment(Moment::activated, [] {
    CWnd* const panel = g_pVGApp->mainFrame()->dockerWindow(externalLinksPanel);
    if (auto* const links = dynamic_cast<WExternalLinkMgr*>(panel)) links->RefreshLinkedBitmaps();
  });
  onOccasion([](const Announcement& announcement) {
    if (!announcement.document) return true;
    if (announcement.occasion == Occasion::opened) followMovedDrawing(*announcement.document);
    if (announcement.occasion == Occasion::saving && !announcement.flag)
      keepPlace(*announcement.document, announcement.file);
    return true;
  });
}

}  // namespace links
