// Help beside the work: hints that follow it, a first drawing, what is new, whom to ask.
#include "module/app/HelpTopics.h"
#include "module/app/Moments.h"
#include "module/docview/ViewCommands.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/PropertyFields.h"
#include "module/help/CObjectHelpDlg.h"
#include "module/help/HintsPanel.h"
#include "module/help/WebPages.h"
#include "names/commands.h"

namespace help {

// Registers the commands, the panel and the callbacks of the help; each lambda holds what is to
// happen later.
void install() {
  addCommands<WVGApp>([](AppCommands& map) {
    map.command(cmd::tutorial, [](WVGApp& app) { app.HtmlHelp(cmd::tutorial); })
        .command(cmd::whatsNew, [](WVGApp& app) { app.HtmlHelp(helpTopics::whatsNew); })
        .command(cmd::technicalSupport, [](WVGApp& app) { app.HtmlHelp(helpTopics::support); })
        .command(cmd::programHelpTopic, [](WVGApp& app) { app.HtmlHelp(helpTopics::support); })
        .command(cmd::programHelpFile, [](WVGApp& app) { app.HtmlHelp(0); });
    // Adds only the handlers. The captions and addresses come from offerWebPages() below, and a
    // command without an address stays disabled.
    addWebCommands(map);
  });
  addCommands<WVGView>([](ViewCommands& map) { map.command(cmd::helpOnObject, &ShowObjectHelp); });
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    offerWebPages();
    frame.registerDocker(
        {.id = hintsPanel, .make = framework::panel<HintsPanel>(), .command = cmd::hints});
  });
  // The docker is shown from the ready callback, through the main frame, and only when the
  // preference asks for it.
  onMoment(Moment::ready, [] {
    if (g_pVGApp->GetAppPrefs().GetShowHintsOnStartup())
      g_pVGApp->mainFrame()->showDocker(hintsPanel, true);
  });
  // Asking at idle time catches changes of tool and selection without a notice from them. A hidden
  // panel or an unchanged place leaves the text alone.
  onIdle([] {
    HintsPanel::followWork();
    return false;
  });
}

}  // namespace help
