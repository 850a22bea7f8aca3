#include "module/automation/ProgramParts.h"

#include "base/Text.h"
#include "fonts/Library.h"
#include "module/app/WVGApp.h"
#include "module/automation/WindowSides.h"
#include "module/automation/coVGPeer.h"
#include "module/docservices/ClipboardCommands.h"
#include "module/docview/files/Opening.h"
#include "module/docview/transfer/ClipboardFormats.h"
#include "names/texts/macros.h"
#include "windows/MDIArrangement.h"
#include "windows/transfer/COleDataObject.h"
#include "windows/transfer/COleDataSource.h"

namespace fs = std::filesystem;

// ---- The main window

namespace {

CWnd& mainWindow() {
  CWnd* const window = AfxGetMainWnd();
  if (!window) throw com::Error(E_FAIL);
  return *window;
}

PixelRect roomOfDrawings() {
  const auto* const frame = dynamic_cast<const CMDIFrameWnd*>(&mainWindow());
  return frame ? GetMDIClientRect(*frame) : mainWindow().GetClientRect();
}

}  // namespace

ComPtr<coVGPeer> coVGAppWindow::application() const {
  return coVGPeer::instance();
}
void coVGAppWindow::activate() {
  // A maximised one stays so.
  if (mainWindow().IsIconic()) mainWindow().ShowWindow(SW_RESTORE);
  mainWindow().SetActiveWindow();
}
bool coVGAppWindow::isActive() const {
  // Whoever has the keyboard stands in it.
  for (const CWnd* window = CWnd::GetFocus(); window; window = window->GetParent()) {
    if (window == &mainWindow()) return true;
  }
  return false;
}
std::string coVGAppWindow::caption() const {
  return mainWindow().GetWindowText();
}
void coVGAppWindow::setCaption(const std::string& caption) {
  mainWindow().SetWindowText(caption);
}
template <auto which>
int coVGAppWindow::side() const {
  return sideOf<which>(mainWindow());
}
template <auto which>
void coVGAppWindow::setSide(int value) {
  setSideOf<which>(mainWindow(), value);
}
kvtWindowState stateOf(const CWnd& window) {
  using enum kvtWindowState;
  return window.IsIconic() ? minimized : window.IsZoomed() ? maximized : normal;
}
void setStateOf(CWnd& window, kvtWindowState state) {
  using enum kvtWindowState;
  constexpr std::pair<kvtWindowState, int> shows[] = {{normal, SW_SHOWNORMAL},
                                                      {minimized, SW_SHOWMINIMIZED},
                                                      {maximized, SW_SHOWMAXIMIZED},
                                                      {restores, SW_RESTORE}};
  for (const auto& [wanted, how] : shows)
    if (wanted == state) window.ShowWindow(how);
}
kvtWindowState coVGAppWindow::state() const {
  return stateOf(mainWindow());
}
void coVGAppWindow::setState(kvtWindowState state) {
  setStateOf(mainWindow(), state);
}
int coVGAppWindow::clientWidth() const {
  return roomOfDrawings().width();
}
int coVGAppWindow::clientHeight() const {
  return roomOfDrawings().height();
}
int coVGAppWindow::handle() const {
  return AfxGetMainWnd() ? int(AfxGetMainWnd()->GetSafeHwnd().number()) : 0;
}

const com::Class& coVGAppWindow::type() {
  using W = coVGAppWindow;
  using com::property;
  static const com::Class type(
      "AppWindow",
      {
          property("Application", &W::application),
          property("Parent", &W::application),
          com::method("Activate", &W::activate),
          property("Active", &W::isActive),
          property("Caption", &W::caption, &W::setCaption, "", com::isDefault | com::lasts),
          property("Height", &W::side<Side::height>, &W::setSide<Side::height>, "", com::lasts),
          property("Width", &W::side<Side::width>, &W::setSide<Side::width>, "", com::lasts),
          property("Left", &W::side<Side::left>, &W::setSide<Side::left>, "", com::lasts),
          property("Top", &W::side<Side::top>, &W::setSide<Side::top>, "", com::lasts),
          property("WindowState", &W::state, &W::setState, "", com::lasts),
          property("ClientWidth", &W::clientWidth),
          property("ClientHeight", &W::clientHeight),
          property("Handle", &W::handle),
      });
  return type;
}

// ---- The clipboard

ComPtr<coVGPeer> coVGClipboard::application() const {
  return coVGPeer::instance();
}
bool coVGClipboard::isValid() const {
  return CanPasteFromClipboard();
}
bool coVGClipboard::isEmpty() const {
  return COleDataObject::clipboard().formats().empty();
}
void coVGClipboard::clear() {
  COleDataSource().SetClipboard();
}
std::string clipboardFormat(const COleDataObject& offered, std::string_view wanted) {
  constexpr std::string_view pictures[] = {formats::png, formats::bmp, "image/tiff", "image/jpeg",
                                           "image/gif"};
  constexpr std::string_view metafiles[] = {formats::metafile, "image/emf", "image/x-wmf",
                                            "image/wmf", formats::officeMetafile};
  constexpr std::string_view texts[] = {formats::text}, objects[] = {formats::embedSource},
                             tiff[] = {"image/tiff"};
  const std::pair<std::string_view, std::span<const std::string_view>> known[] = {
      {"Text", texts},
      {"OEM Text", texts},
      {"Unicode Text", texts},
      {"Bitmap", pictures},
      {"Device Independent Bitmap", pictures},
      {"Tagged Image File", tiff},
      {"Metafile", metafiles},
      {"Enhanced Metafile", metafiles},
      {"Embed Source", objects},
      {"Embedded Object", objects},
      {"Link Source", objects},
  };
  for (const auto& [name, types] : known) {
    if (!equalsIgnoringCase(name, wanted)) continue;
    for (const std::string_view type : types)
      if (offered.IsDataAvailable(type)) return std::string(type);
    return {};
  }
  for (const std::string& each : offered.formats())
    if (equalsIgnoringCase(each, wanted)) return each;
  return {};
}
bool coVGClipboard::holds(const std::string& format) const {
  const COleDataObject offered = COleDataObject::clipboard();
  if (equalsIgnoringCase(format, "Bitmap") && offered.IsDataAvailable(formats::bitmap)) return true;
  return !clipboardFormat(offered, format).empty();
}

const com::Class& coVGClipboard::type() {
  using C = coVGClipboard;
  using com::property;
  static const com::Class type("Clipboard", {
                                                property("Application", &C::application),
                                                property("Parent", &C::application),
                                                property("Valid", &C::isValid),
                                                property("Empty", &C::isEmpty),
                                                com::method("Clear", &C::clear),
                                                com::method("DataPresent", &C::holds, "FormatName"),
                                            });
  return type;
}

// ---- Fonts

ComPtr<coVGPeer> coVGFontList::application() const {
  return coVGPeer::instance();
}
std::string coVGFontList::item(int index) const {
  const auto families = fonts::Library::installed().families();
  needWithin("Index", index, 1, int(families.size()));
  return families[std::size_t(index) - 1].name;
}
ComPtr<com::Items> coVGFontList::each() const {
  return com::itemsOf(fonts::Library::installed().families(),
                      [&](const fonts::Family& family) { return family.name; });
}
int coVGFontList::count() const {
  return int(fonts::Library::installed().families().size());
}

const com::Class& coVGFontList::type() {
  using L = coVGFontList;
  using com::property;
  static const com::Class type("FontList", {
                                               property("Application", &L::application),
                                               property("Parent", &L::application),
                                               property("Item", &L::item, "Index", com::isDefault),
                                               property("_NewEnum", &L::each),
                                               property("Count", &L::count),
                                           });
  return type;
}

// ---- Files that were open last

namespace {

std::vector<std::string> recentPaths() {
  return g_pVGApp->recentFiles().paths();
}

/// The last one that is added stands first.
void keepRecent(const std::vector<std::string>& paths) {
  RecentFiles list = g_pVGApp->recentFiles();
  for (const std::string& path : list.paths()) list.remove(path);
  for (auto path = paths.rbegin(); path != paths.rend(); ++path) list.add(*path);
}

}  // namespace

void coVGRecentFile::checkAlive() const {
  if (std::ranges::count(recentPaths(), path_) == 0) failAsGone();
}
int coVGRecentFile::index() const {
  const std::vector<std::string> paths = recentPaths();
  return int(std::ranges::find(paths, path_) - paths.begin()) + 1;
}
ComPtr<coVGPeer> coVGRecentFile::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGRecentFiles> coVGRecentFile::parent() const {
  return makeCom<coVGRecentFiles>();
}
void coVGRecentFile::setFullName(const std::string& path) {
  std::vector<std::string> paths = recentPaths();
  std::ranges::replace(paths, path_, path);
  keepRecent(paths);
  path_ = path;
}
std::string coVGRecentFile::name() const {
  return fs::path(fullName()).filename().string();
}
void coVGRecentFile::setName(const std::string& name) {
  setFullName((fs::path(fullName()).parent_path() / name).string());
}
std::string coVGRecentFile::folder() const {
  return (fs::path(fullName()).parent_path() / "").string();
}
void coVGRecentFile::setFolder(const std::string& folder) {
  setFullName((fs::path(folder) / name()).string());
}
void coVGRecentFile::remove() {
  g_pVGApp->recentFiles().remove(fullName());
}
ComPtr<IDispatch> coVGRecentFile::open() {
  const std::string path = fullName();
  WVGDoc* const document = OpenFileByType(path);
  if (!document) com::fail(E_FAIL, texts::automationNotOpened, {path});
  return documentObject(*document);
}

const com::Class& coVGRecentFile::type() {
  using F = coVGRecentFile;
  using com::property;
  static const com::Class type("RecentFile",
                               {
                                   com::method("Remove", &F::remove),
                                   com::method("Open", &F::open, "", com::ungrouped),
                                   property("Application", &F::application),
                                   property("Parent", &F::parent),
                                   property("Index", &F::index),
                                   property("Name", &F::name, &F::setName, "", com::isDefault),
                                   property("Path", &F::folder, &F::setFolder),
                                   property("FullName", &F::fullName, &F::setFullName),
                               });
  return type;
}

ComPtr<coVGPeer> coVGRecentFiles::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGRecentFile> coVGRecentFiles::add(const std::string& name, const std::string& folder) {
  g_pVGApp->recentFiles().add((fs::path(folder) / name).string());
  return item(1);
}
ComPtr<coVGRecentFile> coVGRecentFiles::item(int index) const {
  needWithin("Index", index, 1, count());
  return makeCom<coVGRecentFile>(recentPaths()[std::size_t(index) - 1]);
}
ComPtr<com::Items> coVGRecentFiles::each() const {
  return com::itemsOf(recentPaths(),
                      [](const std::string& path) { return makeCom<coVGRecentFile>(path); });
}
int coVGRecentFiles::count() const {
  return int(recentPaths().size());
}
int coVGRecentFiles::most() const {
  return int(RecentFiles::most);
}

const com::Class& coVGRecentFiles::type() {
  using F = coVGRecentFiles;
  using com::property;
  static const com::Class type("RecentFiles",
                               {
                                   com::method("Add", &F::add, "Name, Path"),
                                   property("Application", &F::application),
                                   property("Parent", &F::application),
                                   property("Item", &F::item, "Index", com::isDefault),
                                   property("_NewEnum", &F::each),
                                   property("Count", &F::count),
                                   property("Maximum", &F::most),
                               });
  return type;
}
