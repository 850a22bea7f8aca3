#include "module/docservices/AutoBackup.h"

#include <atomic>
#include <chrono>

#include "application/Status.h"
#include "base/Answering.h"
#include "base/CrashHandler.h"
#include "base/FileStamp.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "filters/Outgoing.h"
#include "module/app/Moments.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/Opening.h"
#include "module/frame/CMainFrame.h"
#include "names/texts/docservices.h"
#include "windows/CDocTemplate.h"

using filters::DocumentBackup;

namespace {

/// Well below that of CrashHandler::attempt().
constexpr auto patienceForCopy = std::chrono::seconds(3);

DocumentBackup::Time now() {
  return std::chrono::system_clock::now();
}

bool hasObjects(const document::Version& version) {
  // A library may hold symbols alone.
  if (!version.find(document::symbolRoot)->children.isEmpty()) return true;
  const auto isFilled = [&](const document::Node& page) {
    bool isFilled = false;
    version.forEachChild(
        page, [&](const document::Node& layer) { isFilled |= !layer.children.isEmpty(); });
    return isFilled;
  };
  const auto pages = version.pages();
  return isFilled(version.masterPage()) ||
         std::ranges::any_of(pages, [&](const document::Node* page) { return isFilled(*page); });
}

/// Takes note of copies that were written meanwhile.
void collectFinished() {
  std::string failure;
  for (CDocument* document : g_pVGApp->documents()) {
    DocumentBackup& backup = static_cast<WVGDoc*>(document)->backup();
    if (!backup.isWritten()) continue;
    const Result result = backup.finish(now());
    if (result) continue;
    logWarning(result.reason());
    failure = filled(loadString(texts::backupFailed), {document->GetTitle(), result.reason()});
    StatusSetMessageText(failure);
  }
  // Whoever does not look at the status bar would learn it after a crash. Once is enough.
  static bool isTold = false;
  if (failure.empty() || std::exchange(isTold, true)) return;
  whenAtRest([failure] { AfxMessageBox(failure, MB_ICONEXCLAMATION); });
}

/// Copies what is not saved. Success means that it is on the disk. A copy that is still being
/// written may lack the last changes.
Result saveNow(WVGDoc& document) {
  DocumentBackup& backup = document.backup();
  if (!document.IsModified()) return {};
  SaveAutoBackup(document);
  const Result result = backup.finish(now());
  if (!result) logWarning(result.reason());
  return result;
}

/// The drawing has no file: the user decides whether it takes the place of the old one. What has
/// been opened from there just now gives way, unless it is newer.
bool recover(const filters::BackupCopy& copy, bool isOlder) {
  std::optional<filters::Drawing> drawing = readOrTell(copy.file);
  if (!drawing) return false;
  WVGDoc* const former = isOlder ? nullptr : FindDocumentByPathName(copy.origin);
  CDocument* const opened = g_pVGApp->docTemplates().front()->open([&](CDocument& made) {
    auto& document = static_cast<WVGDoc&>(made);
    document.take(*std::move(drawing));
    document.SetTitle(copy.title);
    document.file().comesFrom(copy.origin);
    document.SetModifiedFlag();
    document.backup().continueWith(copy.file);
    return true;
  });
  if (!opened) return false;
  if (former && !former->IsModified() && former->SaveModified()) former->OnCloseDocument();
  announce({Occasion::opened, static_cast<WVGDoc*>(opened), copy.file.string()});
  return true;
}

}  // namespace

void SetAutoBackupTimer(int minutes, bool enabled) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetAutoBackupMins(minutes);
  preferences.SetAutoBackupOn(enabled);
}

void AutoBackupTimerProc() {
  collectFinished();
  // Who is still there has not ended his session after all.
  for (CDocument* document : g_pVGApp->documents()) static_cast<WVGDoc*>(document)->file().goOn();
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const bool isOn = preferences.GetAutoBackupOn() && preferences.GetAutoBackupMins() > 0;
  if (isOn && CanRunAutoBackup()) RunAutoBackup();
}

bool CanRunAutoBackup() {
  // Nobody is disturbed while he drags.
  const WVGView* view = GetActiveVGView();
  return view && CWnd::GetCapture() != view;
}

int RunAutoBackup() {
  const std::chrono::minutes interval(g_pVGApp->GetAppPrefs().GetAutoBackupMins());
  const auto isDue = [&](CDocument* document) {
    auto& drawing = static_cast<WVGDoc&>(*document);
    return drawing.IsModified() && !drawing.IsExclusiveOperationRunning() &&
           drawing.backup().isDue(now(), interval);
  };
  if (std::ranges::none_of(g_pVGApp->documents(), isDue)) return 0;
  tellMoment(Moment::copying);
  int begun = 0;
  for (CDocument* document : g_pVGApp->documents()) {
    auto& drawing = static_cast<WVGDoc&>(*document);
    if (!isDue(document)) continue;
    const filters::Drawing content = drawing.drawing();
    if (hasObjects(content.content.version) || filters::Outgoing(content).hasMacros())
      begun += SaveAutoBackup(drawing);
  }
  return begun;
}

bool SaveAutoBackup(WVGDoc& document) {
  DocumentBackup& backup = document.backup();
  if (backup.isRunning()) return false;
  backup.start(document.drawing(), document.GetTitle(), g_pVGApp->GetAppPrefs().GetAutoBackup(),
               document.file().original());
  return true;
}

void SaveAllBackupsNow() {
  std::vector<CDocument*> givenUp = g_pVGApp->documents();
  std::erase_if(givenUp,
                [](CDocument* each) { return !static_cast<WVGDoc*>(each)->file().isGivenUp(); });
  tellMoment(Moment::copying);
  for (CDocument* document : g_pVGApp->documents()) {
    auto& drawing = static_cast<WVGDoc&>(*document);
    (void)drawing.backup().finish(now());
    if (std::ranges::find(givenUp, document) != givenUp.end()) {
      drawing.backup().saved(now());
    } else {
      (void)saveNow(drawing);
    }
  }
}

std::vector<std::string> SaveModifiedDocumentsForRecovery() {
  std::vector<CDocument*> documents;
  CrashHandler::attempt([&] { documents = g_pVGApp->documents(); });
  std::vector<std::string> lost;
  for (CDocument* document : documents) {
    auto& drawing = static_cast<WVGDoc&>(*document);
    // An attempt that hangs may still write into these when the next one has begun.
    struct State {
      std::string title = "?";
      Result result;
    };
    const auto state = std::make_shared<State>();
    const bool isOver = CrashHandler::attempt([&drawing, state] {
      state->title = drawing.GetTitle();
      drawing.backup().finishOrAbandon(patienceForCopy);
      state->result = saveNow(drawing);
    });
    if (isOver && state->result) continue;
    lost.push_back(isOver ? state->title + ": " + state->result.reason() : state->title);
  }
  return lost;
}

int OfferCrashRecovery(const std::vector<filters::BackupCopy>& copies) {
  int opened = 0;
  for (const filters::BackupCopy& copy : copies) {
    std::error_code none;
    const auto written = last_write_time(copy.file, none);
    const auto textOf = [](auto time) { return timeText(std::chrono::file_clock::to_sys(time)); };
    // Several may have one name.
    const std::string name = copy.origin.empty() ? copy.title : copy.origin.string();
    std::string question = filled(loadString(texts::endedUnexpectedly),
                                  {g_pVGApp->m_pszAppName, name, textOf(written)});
    const auto saved = isAnswering(copy.origin) ? FileStamp::of(copy.origin) : std::nullopt;
    const bool isOlder = saved && written < saved->written;
    if (isOlder)
      question += "\n\n" + filled(loadString(texts::crashSavedLater), {textOf(saved->written)});
    const int answer = AfxMessageBox(question, MB_YESNOCANCEL | MB_ICONQUESTION);
    if (answer == IDNO) {
      g_pVGApp->backups().remove(copy.file);
    } else if (answer == IDYES && recover(copy, isOlder)) {
      ++opened;
    } else {
      g_pVGApp->backups().leaveForLater(copy.file);
    }
  }
  return opened;
}

int CleanUpAutoBackups() {
  return g_pVGApp->backups().removeAll();
}
