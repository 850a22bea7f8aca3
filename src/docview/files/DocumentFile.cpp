#include "module/docview/files/DocumentFile.h"

#include <unistd.h>

#include <filesystem>

#include "application/Status.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/DocumentData.h"
#include "filters/LinkedPictures.h"
#include "filters/WFilterManager.h"
#include "module/app/Messages.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/Losses.h"
#include "module/docview/files/Opening.h"
#include "module/docview/files/Templates.h"
#include "module/docview/files/WFltSaveDlg.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/texts/saving.h"

namespace fs = std::filesystem;

namespace {

void tell(const std::string& text) {
  ShowWarningText(text);
}

std::string nameOf(const fs::path& path) {
  return path.filename().string();
}

bool isThere(const fs::path& path) {
  std::error_code none;
  return fs::exists(path, none);
}

bool isEmpty(const document::Version& version) {
  return std::ranges::all_of(version.pages(), [&version](const document::Node* page) {
    return version.paintedBox(*page).isEmpty();
  });
}

/// False when the user thinks better of it.
bool acceptOnePage() {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  if (!preferences.GetWarnUserForSaveAsMultiPage()) return true;
  bool notAgain = false;
  if (!RunWarningDialog({}, loadString(texts::onlyThisPageIsSaved), notAgain, true)) return false;
  preferences.SetWarnUserForSaveAsMultiPage(!notAgain);
  return true;
}

/// What the numbers of colours mean to the user now.
colour::ProfilePtr currentProfile() {
  const colour::ProfilePtr& own = g_pVGApp->GetAppColorInfo().conversion()->space().rgb;
  return own ? own : colour::Profile::sRgb();
}

/// The file as it was before stays beside the new one.
Result writeKeepingFormer(const fs::path& path, const std::function<Result()>& write) {
  std::error_code error;
  const fs::path file = fs::canonical(path, error);
  if (error) return write();
  const fs::path former = file.string() + ".bak", fresh = former.string() + '~';
  fs::remove(fresh, error);
  // Saving makes a new file, so that the old one only needs another name.
  fs::create_hard_link(file, fresh, error);
  if (error) fs::copy_file(file, fresh, error);
  const Result written = write();
  if (written && !error) fs::rename(fresh, former, error);
  if (error) logWarning(former.string() + ": " + error.message());
  fs::remove(fresh, error);
  return written;
}

}  // namespace

struct DocumentFile::Running {
  std::string path;
  int filter;
  document::Version version;
  bool isWhole;
  std::shared_ptr<WDocThreadInfo> task = {};
};

DocumentFile::DocumentFile(WVGDoc& document)
    : document_(document), filter_(WFilterManager::nativeId) {}

DocumentFile::~DocumentFile() {
  if (!running_) return;
  if (const Result written = running_->task->take(); !written) logError(written.reason());
}

// ---- Reading

bool DocumentFile::open(const std::string& path, int codePage, int format) {
  // An empty file is one that somebody has made to draw in.
  std::optional<filters::Drawing> drawing;
  std::error_code unknown;
  if (fs::file_size(path, unknown) != 0) {
    drawing = readOrTell(path, codePage, format);
    if (!drawing) return false;
  }
  begin(path, std::move(drawing));
  return true;
}

void DocumentFile::begin(const std::string& path, std::optional<filters::Drawing> drawing) {
  const bool isBlank = !drawing;
  bool isOwn = endsWithIgnoringCase(path, drawingEnding);
  if (!isBlank) {
    document_.take(*std::move(drawing));
    const filters::Filter* filter = WFilterManager::instance().AutosenseFile(path);
    isOwn = filter && filter->format().nature == filters::Format::Nature::native;
  }
  revertFile_ = path;
  isPathProposed_ = !isOwn;
  document_.SetPathName(isPathProposed_ ? MakeUniqueDocumentPath(path) : path, isOwn && !isBlank);
}

DocumentFile::Reverted DocumentFile::Revert(bool silent) {
  finishSaving();
  if (!isThere(revertFile_)) {
    if (!silent) tell(filled(loadString(texts::savedDrawingIsGone), {revertFile_}));
    return Reverted::noFile;
  }
  if (!silent) {
    const std::string question =
        filled(loadString(texts::discardChangesSinceSaved), {document_.GetTitle()});
    if (AfxMessageBox(question, MB_OKCANCEL | MB_ICONEXCLAMATION) != IDOK) {
      return Reverted::yesOrDeclined;
    }
    return reload() ? Reverted::yesOrDeclined : Reverted::failed;
  }
  Outcome<filters::Drawing> drawing = LoadDocumentFile(revertFile_);
  if (!drawing) return Reverted::failed;
  replaceBy(*std::move(drawing));
  return Reverted::yesOrDeclined;
}

bool DocumentFile::reload() {
  std::optional<filters::Drawing> drawing;
  {
    const WVGDoc::ExclusiveOperation reading(document_);
    drawing = readOrTell(revertFile_);
  }
  if (drawing) replaceBy(*std::move(drawing));
  return drawing.has_value();
}

void DocumentFile::replaceBy(filters::Drawing drawing) {
  restartTools(document_);
  document_.take(std::move(drawing));
  announce({Occasion::reverted, &document_, revertFile_});
}

// ---- Saving

SaveChoice DocumentFile::usualChoice() const {
  const filters::Summary& summary = document_.summary();
  return {.path = document_.GetPathName(),
          .filter = filter_,
          .keywords = summary.keywords,
          .notes = summary.notes,
          .thumbnailSize =
              thumbnailSize_.value_or(g_pVGApp->GetAppPrefs().GetLastSavedKVTImageHeaderSize()),
          .keepsMacros = keepsMacros_,
          .keepsProfile = keepsProfile_.value_or(document_.version().data().profile != nullptr)};
}

DocumentFile::Saved DocumentFile::DoSaveDocument(bool saveAs) {
  finishSaving();
  if (!announce({Occasion::maySave, &document_})) return Saved::no;
  std::optional<SaveChoice> choice = usualChoice();
  // Another file has got the name meanwhile.
  const bool isTaken = isPathProposed_ && isThere(choice->path);
  bool asks = saveAs || isTaken || choice->path.empty();
  while (asks || !ValidateSaveTarget(choice->path)) {
    choice = AskSaveAsName(*std::move(choice));
    if (!choice) return Saved::no;
    asks = false;
  }
  return choice->filter == WFilterManager::nativeId ? save(*choice) : ExportDocumentAs(*choice);
}

DocumentFile::Saved DocumentFile::saveTo(const std::string& path) {
  SaveChoice choice = usualChoice();
  choice.path = path;
  choice.filter = WFilterManager::nativeId;
  finishSaving();
  if (!announce({Occasion::maySave, &document_})) return Saved::no;
  return ValidateSaveTarget(choice.path) ? save(choice) : Saved::no;
}

Result DocumentFile::saveQuietly(const SaveChoice& choice) {
  finishSaving();
  if (!announce({Occasion::maySave, &document_})) return Result::failure({}, ECANCELED);
  Result done = checkSaveTarget(choice.path);
  if (!done) return done;
  quietFailure_ = &done;
  save(choice);
  finishSaving();
  quietFailure_ = nullptr;
  return done;
}

std::optional<SaveChoice> DocumentFile::AskSaveAsName(SaveChoice choice) {
  if (choice.path.empty() || !isThere(fs::path(choice.path).parent_path())) {
    choice.path =
        (isThere(suggestedFolder_) ? suggestedFolder_ : documentsFolder()) / document_.GetTitle();
  }
  WFltSaveDlg dialog(std::move(choice), {.selection = !document_.selection().ids().empty(),
                                         .macros = filters::hasMacros(document_.drawing())});
  if (dialog.DoModal() != IDOK) return std::nullopt;
  return dialog.choice();
}

Result DocumentFile::checkSaveTarget(const std::string& path) const {
  const auto refused = [&path](TextId text) {
    return Result::failure(filled(loadString(text), {nameOf(path)}));
  };
  const WVGDoc* other = FindDocumentByPathName(path);
  if (other && other != &document_) return refused(texts::saveIsOpen);
  if (!isThere(path) || ::access(path.c_str(), W_OK) == 0) return {};
  return refused(::access(path.c_str(), R_OK) == 0 ? texts::writeProtected
                                                   : texts::neitherReadableNorWritable);
}

bool DocumentFile::ValidateSaveTarget(const std::string& path) const {
  const Result allowed = checkSaveTarget(path);
  if (!allowed) tell(allowed.reason());
  return allowed.ok();
}

void DocumentFile::announceSaving(const SaveChoice& choice) const {
  announce({.occasion = Occasion::saving,
            .document = &document_,
            .file = choice.path,
            .flag = choice.onlySelection,
            .choice = &choice});
}

DocumentFile::Saved DocumentFile::save(const SaveChoice& choice) {
  announceSaving(choice);
  thumbnailSize_ = choice.thumbnailSize;
  keepsMacros_ = choice.keepsMacros;
  keepsProfile_ = choice.keepsProfile;
  filters::Summary& summary = document_.summary();
  summary.keywords = choice.keywords;
  summary.notes = choice.notes;
  filters::sign(summary);

  filters::SaveOptions options{.thumbnailPixels = thumbnailPixels(choice.thumbnailSize),
                               .keepsMacros = choice.keepsMacros,
                               .keepsProfile = choice.keepsProfile,
                               .profile = currentProfile()};
  if (choice.onlySelection) options.objects = document_.selection().ids();
  const filters::Drawing drawing = document_.drawing();
  const bool keepsFormer = g_pVGApp->GetAppPrefs().GetMakeBackupOnSave();
  return start({choice.path, choice.filter, drawing.content.version, options.objects.empty()},
               [drawing, options, path = choice.path, keepsFormer](Progress& progress) {
                 const auto write = [&] { return filters::save(drawing, options, path, progress); };
                 return keepsFormer ? writeKeepingFormer(path, write) : write();
               });
}

DocumentFile::Saved DocumentFile::start(Running save, std::function<Result(Progress&)> write) {
  save.task = document_.operations().StartDocOperation(
      {.name = filled(loadString(texts::savingDrawing), {nameOf(save.path)}),
       .work = std::move(write),
       .ended = [this] { finishSaving(); }});
  running_ = std::make_unique<Running>(std::move(save));
  if (g_pVGApp->GetAppPrefs().GetMultiThreading()) return Saved::running;
  return finishSaving() ? Saved::yes : Saved::no;
}

bool DocumentFile::finishSaving() {
  while (running_) {
    const std::unique_ptr<Running> save = std::move(running_);
    {
      const WVGDoc::ExclusiveOperation waiting(document_);
      save->task->wait();
      const Result written = save->task->take();
      if (written) {
        OnSaveCompleted(*save);
        return true;
      }
      if (quietFailure_) *quietFailure_ = written;
      if (quietFailure_ || written.systemError() == ECANCELED) return false;
      const std::string question =
          filled(loadString(texts::saveFailed), {document_.GetTitle(), written.reason()});
      if (AfxMessageBox(question, MB_YESNO | MB_ICONHAND) != IDYES) return false;
    }
    if (DoSaveDocument(true) == Saved::no) return false;
  }
  return true;
}

void DocumentFile::OnSaveCompleted(const Running& save) {
  StatusSetMessageText(filled(loadString(texts::saveDone), {nameOf(save.path)}));
  if (save.isWhole) {
    becomeFile(save.path, save.filter, save.version);
  } else if (FindDocumentByPathName(save.path) == &document_) {
    // Its own file no longer holds all of the drawing.
    document_.SetModifiedFlag();
  }
  announce({Occasion::saved, &document_, save.path, 0, !save.isWhole});
}

void DocumentFile::becomeFile(const std::string& path, int filter, const document::Version& saved) {
  if (isPathProposed_ || path != document_.GetPathName()) document_.SetPathName(path);
  isPathProposed_ = false;
  revertFile_ = path;
  filter_ = filter;
  document_.savedAs(saved);
  if (filter != WFilterManager::nativeId) return;
  if (document_.IsModified()) return document_.backup().savedWithoutLastChanges();
  document_.backup().saved(std::chrono::system_clock::now());
}

DocumentFile::Saved DocumentFile::ExportDocumentAs(const SaveChoice& choice) {
  const filters::Filter& filter = *WFilterManager::instance().find(choice.filter);
  const document::Version version = document_.latest();
  if (isEmpty(version)) {
    tell(loadString(texts::saveNothing));
    return Saved::no;
  }
  // It is the drawing's own file: layers that are not printed stay in it.
  filters::WriteRequest request = exportRequestOf(document_, ExportRange::allPages);
  request.content = document_.drawing();
  request.onlyPrintable = false;
  if (choice.onlySelection) request.objects = document_.selection().ids();
  if (version.pages().size() > 1 && !filter.format().holdsPages) {
    if (!acceptOnePage()) return Saved::no;
    request.pages = {version.data().activePage};
  }
  if (!acceptLosses(filter, request)) return Saved::no;
  announceSaving(choice);
  // Pages that are in no file are not saved.
  const bool isWhole = request.objects.empty() && request.pages.empty();
  return start({choice.path, choice.filter, version, isWhole},
               [&filter, path = choice.path, request](Progress& progress) {
                 return filters::writeWhole(filter, path, request, progress);
               });
}

namespace {

void forEachMachine(const WVGDoc& document, const std::function<void(ZAdadStateMachine&)>& use) {
  for (CView* view : document.views()) {
    const auto* drawing = dynamic_cast<WVGView*>(view);
    if (ZAdadStateMachine* machine = drawing ? drawing->GetStateMachine() : nullptr) use(*machine);
  }
}

void endDrag(ZAdadStateMachine& machine) {
  machine.DispatchMessage(WM_CANCELMODE, {}, {});
}

}  // namespace

void pauseTools(WVGDoc& document) {
  forEachMachine(document, &endDrag);
}

void restartTools(WVGDoc& document) {
  forEachMachine(document, [](ZAdadStateMachine& machine) {
    // The page sorter stays open, and keeps what is being typed there.
    if (SMGetCurrentStateID(&machine) == pageSorterNumber) return endDrag(machine);
    (void)machine.GotoState(pickState, SM_START, 0, {});
  });
}
