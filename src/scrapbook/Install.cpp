// Pictures and drawings of the user, to be looked through and brought into the drawing.
#include "base/Strings.h"
#include "folders/Errand.h"
#include "module/app/Moments.h"
#include "module/frame/PropertyFields.h"
#include "module/scrapbook/CMediaDockWnd.h"
#include "module/scrapbook/CMedia_Browse.h"
#include "names/texts/scrapbook.h"

namespace scrapbook {

void install() {
  addCommands<WVGApp>(&addPageCommands);
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    frame.registerDocker({.id = panel,
                          .caption = loadString(texts::scrapbookTitle),
                          .make = framework::panel<CMediaDockWnd>()});
  });
  registerPage(Page::browse, [] { return std::make_unique<CMedia_Browse>(); });
  onMoment(Moment::ended, [] { Errand::endAll(std::chrono::seconds(5)); });
}

}  // namespace scrapbook
