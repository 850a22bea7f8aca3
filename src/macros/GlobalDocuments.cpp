/*
 * Loads, saves and closes the macro files that belong to the user or the program instead of a
 * drawing. At the start the list opens a main file, then the files of two folders. A change handed
 * to keep() is written at once, joined with what others have saved in the file meanwhile, so
 * closing asks the user only when writing fails. The order of the list matters, as it decides by
 * which name macros are called when projects share one.
 */
#include "module/macros/GlobalDocuments.h"

#include <unistd.h>

#include "application/Status.h"
#include "base/FileLock.h"
#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/Automation.h"
#include "com/Events.h"
#include "macros/Merging.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/OpenNewerDialog.h"
#include "module/macros/ProgramEvents.h"
#include "module/macros/WVBAApp.h"
#include "names/texts/files.h"
#include "names/texts/macros.h"
#include "windows/dialogs/CFileDialog.h"

namespace fs = std::filesystem;

namespace {

constexpr auto mainFile = "GlobalMacros.gmp";
constexpr auto mainProject = "GlobalMacros";
constexpr std::uint64_t largest = 256 << 20;

/// The project as its own code sees it: through it come the events of the program.
class GlobalDocumentObject : public com::Object {
 public:
  GlobalDocumentObject() : Object(type()) {}
  static const com::Class& type() {
    static const com::Class type("GlobalDocument", {}, macros::applicationEvents());
    return type;
  }
  com::WEventSinkList* events() override { return &events_; }

 private:
  com::WEventSinkList events_;
};

bool isThere(const fs::path& path) {
  std::error_code none;
  return fs::exists(path, none);
}

// A folder that can't be opened gives an empty list. Sorting matters because a directory yields
// its files in no fixed order, while the first opened of two projects with the same name is the
// one found.
std::vector<fs::path> macroFilesIn(const fs::path& folder) {
  std::vector<fs::path> files;
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    if (equalsIgnoringCase(entry.path().extension().string(), ".gmp"))
      files.push_back(entry.path());
  }
  std::ranges::sort(files);
  return files;
}

Outcome<macros::MacroFile> fileAt(const fs::path& path) {
  auto bytes = readFile(path, largest);
  if (!bytes) return bytes.result();
  return macros::readMacroFile(*std::move(bytes));
}

fs::path numbered(const fs::path& path, int number) {
  return path.parent_path() /
         (path.stem().string() + " " + std::to_string(number) + path.extension().string());
}

}  // namespace

fs::path GetGlobalMacroFolder() {
  return folders::program() / "GMP";
}
fs::path GetUserGlobalMacroFolder() {
  return folders::userData() / "GMP";
}

// ---- One project

coVGGlobalDocument::coVGGlobalDocument(WVBAApp& host, fs::path path, macros::MacroFile file)
    : HostedProject(host, macros::withDocumentModule(std::move(file.project), "ThisMacroProject")),
      path_(std::move(path)),
      openedFrom_(path_),
      file_(std::move(file)),
      there_(content().modules),
      source_(makeCom<GlobalDocumentObject>()) {
  SetFilePath(path_);
}

void coVGGlobalDocument::SetFilePath(fs::path path) {
  path_ = std::move(path);
  // A file that isn't there yet doesn't count as write-protected.
  isWriteProtected_ = isThere(path_) && ::access(path_.c_str(), W_OK) != 0;
}

Outcome<std::unique_ptr<coVGGlobalDocument>> coVGGlobalDocument::Open(WVBAApp& host,
                                                                      const fs::path& path) {
  auto file = fileAt(path);
  if (!file) return file.result();
  if (file->version > macros::MacroFile::newestVersion && !mayOpenNewerMacros(path))
    return Result::failure(filled(loadString(texts::macrosNewer), {path.string()}));
  if (file->project.name.empty()) file->project.name = mainProject;
  return std::unique_ptr<coVGGlobalDocument>(new coVGGlobalDocument(host, path, *std::move(file)));
}

// Writes nothing yet: the file comes into being with the first SaveToFile().
std::unique_ptr<coVGGlobalDocument> coVGGlobalDocument::CreateNew(WVBAApp& host,
                                                                  const fs::path& path) {
  macros::MacroFile file;
  file.project.name = mainProject;
  return std::unique_ptr<coVGGlobalDocument>(new coVGGlobalDocument(host, path, std::move(file)));
}

std::string coVGGlobalDocument::title() const {
  // The file may come from a stranger, and its project may be called like a whole sentence.
  constexpr std::size_t longest = 40;
  const std::string file = path_.stem().string(), &name = content().name;
  // The limit counts bytes, and those from 0x80 on pass so that letters in UTF-8 do. A project
  // GlobalMacros in Tools.gmp shows as GlobalMacros (Tools); with a space in the project's name,
  // only Tools shows.
  const bool isName = name.size() <= longest && std::ranges::all_of(name, [](unsigned char c) {
                        return std::isalnum(c) || c == '_' || c >= 0x80;
                      });
  return file == name || !isName ? file : name + " (" + file + ")";
}

bool coVGGlobalDocument::isInstalled() const {
  // Goes by openedFrom_, since path_ may have moved: the shared main file still counts as
  // installed when its changes go to the user's own file.
  const fs::path folder = openedFrom_.parent_path();
  return folder == GetGlobalMacroFolder() || folder == folders::program();
}

// Merges three ways: there_ is what this project and the file last had in common, against which
// the changes of both sides show. The caller must make sure that there_ is set. A file that can't
// be read, such as one not written yet, leaves the content as it is.
void coVGGlobalDocument::joinOthers() {
  const auto others = fileAt(path_);
  if (!others) return;
  join(macros::merged(*there_, content().modules, others->project.modules),
       host().known().isKnown(others->project));
}

Result coVGGlobalDocument::SaveToFile() {
  std::error_code none;
  fs::create_directories(path_.parent_path(), none);
  // Held until the return, so that no other holder of the lock can write between the joining and
  // the writing.
  const FileLock lock(path_);
  if (lock.isBusy())
    return Result::failure(filled(loadString(texts::fileBusy), {path_.string()}), EWOULDBLOCK);
  if (there_) joinOthers();
  macros::MacroFile file = file_;
  file.project = content();
  const Result written = macros::writeMacroFile(path_, file);
  if (!written) return written;
  isModified_ = false;
  // The base for the next merge moves on only after a successful write; after a failure
  // isModified_ is left alone, and Close() tries again.
  there_ = content().modules;
  return written;
}

bool coVGGlobalDocument::keep() {
  isModified_ = true;
  host().macrosChanged();
  // So that nothing is lost. When it can't be written now, Close() tells.
  const Result written = SaveToFile();
  if (!written) StatusSetMessageText(written.reason());
  return written.ok();
}

/// Keys and bars go on starting its macros.
void coVGGlobalDocument::renamed(const std::string& before, const std::string& now) {
  const std::string owner = host().globals().callNameOf(*this) + ".";
  macroCommands().rename(owner + before, owner + now);
}

// Yes asks for another file and tries again, and a cancelled file dialog leads back to a new
// attempt at the old path. No gives up the changes; Cancel returns false, and the project stays
// open.
bool coVGGlobalDocument::Close() {
  while (isModified_) {
    const Result written = SaveToFile();
    if (written) break;
    const std::string question =
        filled(loadString(texts::macrosNotSaved), {path_.string(), written.reason()});
    const int answer = AfxMessageBox(question, MB_YESNOCANCEL | MB_ICONEXCLAMATION);
    if (answer == IDCANCEL) return false;
    if (answer == IDNO) break;
    CFileDialog dialog(CFileDialog::For::saving);
    dialog.types = {{loadString(texts::macrosFiles), "*.gmp"}};
    dialog.fileName = path_.filename().string();
    if (dialog.DoModal() != IDOK) continue;
    path_ = dialog.GetPathName();
    // The modules last seen belong to the former file, so nothing is joined from the chosen one.
    there_.reset();
  }
  return true;
}

// ---- The list

bool GlobalDocumentList::areNeededAtStart() {
  // The user's files count by being there, those in the program's macro folder only when a project
  // hears events. Installed macros that merely wait to be called are thus no reason to load at the
  // start.
  return isThere(folders::userData() / mainFile) || isThere(folders::program() / mainFile) ||
         !macroFilesIn(GetUserGlobalMacroFolder()).empty() ||
         std::ranges::any_of(macroFilesIn(GetGlobalMacroFolder()), [](const fs::path& path) {
           const auto file = fileAt(path);
           return file && macros::hearsEvents(file->project);
         });
}

coVGGlobalDocument* GlobalDocumentList::add(std::unique_ptr<coVGGlobalDocument> document) {
  documents_.push_back(std::move(document));
  coVGGlobalDocument* const added = documents_.back().get();
  // Those of the start are told of together.
  if (host_.GetVBAState() == WVBAApp::State::running && isLoaded_) {
    host_.globalOpened(*added);
    host_.macrosChanged();
    host_.projectsChanged();
  }
  return added;
}

coVGGlobalDocument* GlobalDocumentList::Open(const fs::path& path, Result& why) {
  // Two of one file would write over each other's macros.
  const auto isSame = [&](const auto& document) {
    // Asks the file system, so that another spelling of the path or a link to an open file is
    // recognised too.
    std::error_code none;
    return fs::equivalent(document->GetFullName(), path, none);
  };
  if (const auto open = std::ranges::find_if(documents_, isSame); open != documents_.end())
    return why = {}, open->get();
  auto document = coVGGlobalDocument::Open(host_, path);
  why = document.result();
  return document ? add(std::move(*document)) : nullptr;
}

void GlobalDocumentList::openMain() {
  const fs::path own = folders::userData() / mainFile, shared = folders::program() / mainFile;
  Result why;
  if (isThere(own)) {
    if (Open(own, why)) return;
    // What does not open is never written over: new macros get another file.
    for (int number = 2;; ++number) {
      // The search goes through GlobalMacros 2.gmp, GlobalMacros 3.gmp and so on to the first that
      // opens or doesn't exist. Its failures go into ignored, so that the warning gives the reason
      // of the main file.
      const fs::path other = numbered(own, number);
      Result ignored;
      if (isThere(other) && !Open(other, ignored)) continue;
      ShowWarningText(filled(loadString(texts::macrosDamaged),
                             {own.string(), why.reason(), other.filename().string()}));
      if (!isThere(other)) add(coVGGlobalDocument::CreateNew(host_, other));
      return;
    }
  }
  if (isThere(shared)) {
    if (auto document = coVGGlobalDocument::Open(host_, shared)) {
      // Each user keeps his own changes.
      if (::access(shared.c_str(), W_OK) != 0) (*document)->SetFilePath(own);
      add(std::move(*document));
      return;
    }
  }
  add(coVGGlobalDocument::CreateNew(host_, own));
}

void GlobalDocumentList::openFolder(const fs::path& folder) {
  for (const fs::path& file : macroFilesIn(folder)) {
    Result why;
    if (!Open(file, why)) logWarning(file.string() + ": " + why.reason());
  }
}

void GlobalDocumentList::LoadGlobalMacroFiles() {
  // The main file comes first and so wins when project names are equal. isLoaded_ is set last,
  // because add() tells the host of single projects only from then on.
  openMain();
  openFolder(GetUserGlobalMacroFolder());
  openFolder(GetGlobalMacroFolder());
  isLoaded_ = true;
}

bool GlobalDocumentList::Close(coVGGlobalDocument& document) {
  // Looked up anew each time, since a handler may have changed the list in between. A project that
  // the handler has closed counts as closed; one that wasn't in the list to begin with gives
  // false.
  const auto place = [&] {
    return std::ranges::find(documents_, &document, &std::unique_ptr<coVGGlobalDocument>::get);
  };
  if (place() == documents_.end()) return false;
  // A handler may close it.
  host_.globalCloses(document);
  if (place() == documents_.end()) return true;
  if (!document.Close()) return false;
  // What runs in it comes to its end first.
  const std::unique_ptr<coVGGlobalDocument> closed = std::move(*place());
  // The move has left a null in the list, which must go before the host is told, as the searches
  // below call through each pointer. The project itself lives until the return.
  std::erase(documents_, nullptr);
  host_.macrosChanged();
  host_.projectsChanged();
  return true;
}

// Stops at the first project whose closing the user cancels. Those before it have been saved or
// given up, yet stay in the list.
bool GlobalDocumentList::CloseAll() {
  return std::ranges::all_of(documents_, [](const auto& document) { return document->Close(); });
}

coVGGlobalDocument* GlobalDocumentList::findProject(std::string_view name) const {
  for (const auto& document : documents_) {
    if (equalsIgnoringCase(document->GetProjectName(), name)) return document.get();
  }
  return nullptr;
}

// With the project name GlobalMacros in GlobalMacros.gmp and then in Tools.gmp, the first is
// called GlobalMacros and the second GlobalMacros (Tools). Closing the first gives the second the
// plain name.
std::string GlobalDocumentList::callNameOf(const coVGGlobalDocument& document) const {
  const std::string& name = document.GetProjectName();
  return findProject(name) == &document
             ? name
             : name + " (" + document.GetFullName().stem().string() + ")";
}

coVGGlobalDocument* GlobalDocumentList::findCalled(std::string_view name) const {
  const auto found = std::ranges::find_if(documents_, [&](const auto& document) {
    return equalsIgnoringCase(callNameOf(*document), name);
  });
  return found == documents_.end() ? nullptr : found->get();
}
