// A web browser in a panel.
#include "module/browser/CWebBrowser.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"

namespace browser {

void install() {
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = webBrowserPanel,
                          .make = framework::panel<CWebBrowser>(),
                          .command = cmd::webBrowser});
  });
}

}  // namespace browser
