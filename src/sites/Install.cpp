// FTP sites as folders, beside those of this machine.

#include "folders/Places.h"
#include "module/app/Moments.h"
#include "module/sites/LinkFiles.h"
#include "module/sites/SiteCommands.h"
#include "module/sites/SiteFolder.h"
#include "module/sites/SitesFolder.h"
#include "module/sites/UserQuestion.h"

namespace sites {

// Hooks the module into the program: its addresses, its place, its menu commands and what it does
// at the start and the end.
void install() {
  folders::addKind("ftp", &SiteFolder::open);
  folders::addKind("sites",
                   [](const std::string&) { return std::make_shared<const SitesFolder>(); });
  folders::addPlaces([] { return std::vector{SitesFolder::asPlace()}; });
  addSiteCommands();
  onMoment(Moment::started, &listenToQuestions);
  // This purge waits for the end, so that temporary links can be found again while the program
  // runs.
  onMoment(Moment::ended, &PurgeTemporaryLinks);
}

}  // namespace sites
