// What goes on around drawings: making, opening and saving them, copies against crashes, the
// clipboard.

#include "base/Strings.h"
#include "com/Turn.h"
#include "module/app/Moments.h"
#include "module/app/Occasions.h"
#include "module/app/Requests.h"
#include "module/docservices/AutoBackup.h"
#include "module/docservices/CrashRecovery.h"
#include "module/docservices/Pasting.h"
#include "module/docservices/ServiceCommands.h"
#include "module/docservices/WClipboardManager.h"
#include "names/texts/docservices.h"

namespace {

Result importFile(const std::string& path) {
  WVGDoc* document = GetActiveVGDoc();
  // Without an open drawing there is nowhere to put the file, and the caller gets the reason
  // instead of a new drawing.
  if (!document) return Result::failure(texts::startNoDrawing);
  return PlaceFilesInDocument(*document, {path});
}

}  // namespace

namespace docservices {

void install() {
  addCommands<WVGApp>(&addFileCommands);
  addCommands<WVGApp>(&addSendToCommands);
  // The same name as for the application above: the type of the class picks the overload that fits
  // its map.
  addCommands<WVGDoc>(&addFileCommands);
  addCommands<WVGDoc>(&addClipboardCommands);
  carryOutBy(Request::Kind::import, &importFile);
  setClipboardManager(&WClipboardManager::instance());
  askAtEnd([] { WClipboardManager::instance().ReleaseClipboard(); });

  onMoment(Moment::everyMinute, &AutoBackupTimerProc);
  onMoment(Moment::mustEnd, &SaveAllBackupsNow);
  onMoment(Moment::crashed, &RescueDrawings);
  onMoment(Moment::ended, [] { CleanUpAutoBackups(); });
  offerAtStart(&OfferRescuedDrawings);
  onOccasion([](const Announcement& announcement) {
    // The offer is a question to the user, so it is left out while a macro runs and when the
    // command line asks for printing. The file name is copied into the delayed call, because the
    // announcement may be gone by then. The answer is true whether or not an offer follows.
    if (announcement.occasion == Occasion::opened && !com::MacrosTurn::now() &&
        !g_pVGApp->commandLine().print)
      whenAtRest([file = announcement.file] { OfferNewerCopyOf(file); });
    return true;
  });
  registerBackupPage();
}

}  // namespace docservices
