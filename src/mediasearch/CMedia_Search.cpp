#include "module/mediasearch/CMedia_Search.h"

#include <mutex>

#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/mediasearch/FoundFiles.h"
#include "module/mediasearch/LibraryTicks.h"
#include "module/mediasearch/MediaLibraries.h"
#include "module/mediasearch/SearchOptions.h"
#include "module/scrapbook/ScrapbookPages.h"
#include "names/dialogs/FolderView.h"
#include "names/dialogs/MediaSearch.h"
#include "names/dialogs/MediaSearchDetails.h"
#include "names/texts/media-search.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/menus/CMenu.h"

using medialibrary::MediaGroup;
namespace ui = dialogs::MediaSearch;

namespace {

constexpr UINT librariesRead = WM_USER + 0x20;

/// Those that can be left out, in their order. What else a library has is always looked for.
constexpr MediaGroup choices[] = {MediaGroup::samples, MediaGroup::backdrops, MediaGroup::borders,
                                  MediaGroup::clipArt, MediaGroup::photos,    MediaGroup::objects};

std::string nameOf(MediaGroup group) {
  return loadString("media.kind-" + std::to_string(int(group)));
}

/// A folder that is not there yet comes into one that is.
std::filesystem::path nearestFolder(std::filesystem::path path) {
  std::error_code none;
  while (path.has_relative_path() && !std::filesystem::is_directory(path, none))
    path = path.parent_path();
  return path;
}

/// Whether a search would find the same files at the same places.
bool areAlike(const medialibrary::Libraries& a, const medialibrary::Libraries& b) {
  return std::ranges::equal(a, b, [](const auto& one, const auto& other) {
    return one.content == other.content && one.volumes == other.volumes;
  });
}

void addTo(std::string& list, const std::string& name) {
  list.append(list.empty() ? "" : ", ").append(name);
}

}  // namespace

struct CMedia_Search::Inbox {
  std::mutex mutex;
  std::optional<medialibrary::Libraries> libraries;
  /// Where discs may come and go. Only these can be watched without waiting for a dead one.
  std::vector<std::filesystem::path> answering;
};

CMedia_Search::CMedia_Search()
    : CDialog(dialogs::mediaSearch),
      profile_(mediasearch::SearchProfile::read()),
      inbox_(std::make_shared<Inbox>()) {}

CMedia_Search::~CMedia_Search() = default;

const MessageMap& CMedia_Search::GetMessageMap() const {
  using Page = CMedia_Search;
  static const auto map =
      MessageMapOf<Page>(CDialog::GetMessageMap())
          .message(librariesRead, &Page::OnLibraries)
          .message(scrapbook::takeFocus,
                   [](Page& page) { page.GetDlgItem(ui::keywords)->SetFocus(); })
          .command(ui::search, &Page::OnSearch)
          .command(ui::newSearch,
                   [](Page& page) {
                     page.ShowCriteria(true);
                     page.GetDlgItem(ui::keywords)->SetFocus();
                   })
          .command(ui::more, &Page::OnMore)
          .command(ui::previous, [](Page& page) { page.showPage(page.page_ - 1); })
          .command(ui::next, [](Page& page) { page.showPage(page.page_ + 1); })
          .control(CBN_EDITCHANGE, ui::keywords, &Page::showState)
          .control(CBN_SELENDOK, ui::keywords, &Page::showState)
          .notify(TVN_CHECKED, ui::libraries, &Page::OnLibraryTicked)
          .notify(TVN_CHECKED, ui::kinds, &Page::OnKindTicked);
  return map;
}

bool CMedia_Search::OnInitDialog() {
  GetDlgItem<CButton>(ui::more)->SetIcon("overflow-menu");
  GetDlgItem<CButton>(ui::previous)->SetIcon("go-previous");
  GetDlgItem<CButton>(ui::next)->SetIcon("go-next");
  GetDlgItem<CComboBox>(ui::keywords)->SetStrings(profile_.keywords);
  files_ = std::make_unique<scrapbook::FolderView>(scrapbook::FolderViewParts{
      .hasWay = false, .canShowTree = false, .hasPlaces = false, .settings = "Search"});
  // The library's own drawings are not to be changed.
  files_->openFiles = [this](const scrapbook::FolderChoice& found) {
    GetActiveVGDoc() ? scrapbook::insertFiles(found) : scrapbook::openFiles(*files_, found);
  };
  files_->Create(dialogs::folderView, GetDlgItem(ui::files));
  ShowCriteria(true);
  readLibraries();
  made_ = mediasearch::librariesChanged().listen([this] { readLibraries(); });
  discs_ = folders::places()->watch([this] { readLibraries(); });
  return CDialog::OnInitDialog();
}

bool CMedia_Search::PreTranslateMessage(MSG& message) {
  const bool isEnter = message.message == WM_KEYDOWN && message.wParam.number() == VK_RETURN;
  if (!isEnter || !GetDlgItem(ui::keywords)->HasFocus())
    return CDialog::PreTranslateMessage(message);
  OnSearch();
  return true;
}

// The libraries

void CMedia_Search::readLibraries() {
  reading_ = Errand([inbox = inbox_, window = GetSafeHwnd(), settings = g_pVGApp->settingsFile(),
                     before = libraries_, paths = profile_.paths](Progress& progress) {
    auto libraries = mediasearch::loadLibraries(settings, before, paths, progress);
    if (progress.isCancelled()) return;
    std::vector<std::filesystem::path> answering;
    for (const std::filesystem::path& path : paths) answering.push_back(nearestFolder(path));
    const std::lock_guard lock(inbox->mutex);
    inbox->libraries = std::move(libraries);
    inbox->answering = std::move(answering);
    ::PostMessage(window, librariesRead);
  });
  showState();
}

void CMedia_Search::OnLibraries() {
  std::optional<medialibrary::Libraries> read;
  std::vector<std::filesystem::path> answering;
  {
    const std::lock_guard lock(inbox_->mutex);
    read.swap(inbox_->libraries);
    answering.swap(inbox_->answering);
  }
  if (!read) return;
  watched_.clear();
  for (const std::filesystem::path& path : answering)
    watched_.push_back(folders::watchFolder(path, [this] { readLibraries(); }));
  // The user may have ticked others meanwhile.
  for (medialibrary::MediaLibrary& each : *read) {
    const auto known = std::ranges::find(libraries_, each.id, &medialibrary::MediaLibrary::id);
    if (known != libraries_.end()) each.isSelected = known->isSelected;
  }
  const bool isNew = !areAlike(libraries_, *read);
  libraries_ = *std::move(read);
  if (!isReady_) restoreSelection(libraries_, IniFile(g_pVGApp->settingsFile()));
  isReady_ = true;
  showLibraries();
  if (!isNew || !results_) return;
  find();
  showPage(std::min(page_, std::max<std::size_t>(pageCount(), 1) - 1));
}

void CMedia_Search::showLibraries() {
  mediasearch::showTicks(*GetDlgItem<WCheckTree>(ui::libraries), libraries_);
  showKinds();
  showState();
}

void CMedia_Search::OnLibraryTicked() {
  mediasearch::takeTicks(*GetDlgItem<WCheckTree>(ui::libraries), libraries_);
  showKinds();
}

void CMedia_Search::showKinds() {
  WCheckTree& tree = *GetDlgItem<WCheckTree>(ui::kinds);
  tree.DeleteAllItems();
  const HTREEITEM root = tree.InsertItem(loadString(texts::mediaKindAll), WCheckTree::on);
  const medialibrary::MediaGroups available = GetAvailableGroups(libraries_);
  const auto add = [&](MediaGroup group, bool isOn) {
    const HTREEITEM item =
        tree.InsertItem(nameOf(group), isOn ? WCheckTree::on : WCheckTree::off, root);
    tree.SetItemData(item, int(group));
  };
  for (const MediaGroup group : choices) {
    if (available[std::size_t(group)]) add(group, profile_.categories[std::size_t(group)]);
  }
  add(MediaGroup::userFiles, profile_.searchesFileNames);
  tree.Expand(root);
}

void CMedia_Search::OnKindTicked() {
  const WCheckTree& tree = *GetDlgItem<WCheckTree>(ui::kinds);
  for (const HTREEITEM item : tree.children(tree.GetRootItem())) {
    const auto group = std::size_t(tree.GetItemData(item).number());
    const bool isOn = tree.GetCheckState(item) != WCheckTree::off;
    if (MediaGroup(group) == MediaGroup::userFiles) {
      profile_.searchesFileNames = isOn;
    } else {
      profile_.categories[group] = isOn;
    }
  }
}

// Searching

void CMedia_Search::OnSearch() {
  const std::string text(trimmed(GetDlgItemText(ui::keywords)));
  if (!text.empty() && isReady_) RunSearch(text);
}

void CMedia_Search::RunSearch(const std::string& text) {
  query_ = {text, profile_.categories, profile_.searchesFileNames};
  find();
  if (results_->GetResultCount() > 0) {
    profile_.remember(text);
    GetDlgItem<CComboBox>(ui::keywords)->SetStrings(profile_.keywords);
    SetDlgItemText(ui::keywords, text);
  }
  profile_.keep();
  ShowCriteria(false);
  showPage(0);
}

void CMedia_Search::find() {
  results_ =
      std::make_shared<const medialibrary::ResultList>(medialibrary::RunSearch(libraries_, query_));
}

void CMedia_Search::ShowCriteria(bool show) {
  showItem(ui::criteria, show);
  showItem(ui::search, show);
  showItem(ui::results, !show);
  showItem(ui::newSearch, !show);
  showState();
}

std::size_t CMedia_Search::pageCount() const {
  const auto size = std::size_t(profile_.itemsPerPage);
  return results_ ? (results_->GetResultCount() + size - 1) / size : 0;
}

void CMedia_Search::showPage(std::size_t page) {
  page_ = page;
  const auto size = std::size_t(profile_.itemsPerPage);
  files_->Navigate(
      std::make_shared<mediasearch::FoundFiles>(results_, query_.keywords, page * size, size));
  showState();
}

void CMedia_Search::showState() {
  enableItem(ui::search, isReady_ && !trimmed(GetDlgItemText(ui::keywords)).empty());
  const std::size_t pages = pageCount();
  enableItem(ui::previous, page_ > 0);
  enableItem(ui::next, page_ + 1 < pages);
  SetDlgItemText(ui::place, pages == 0 ? loadString(texts::mediaNothing)
                                       : filled(loadString(texts::mediaPage),
                                                {std::to_string(page_ + 1), std::to_string(pages),
                                                 std::to_string(results_->GetResultCount())}));
  SetDlgItemText(ui::librariesLabel,
                 loadString(isReady_ ? texts::mediaLibraries : texts::mediaReading));
}

// Details and options

void CMedia_Search::OnMore() {
  constexpr UINT details = 35617, options = 35619;
  CMenu menu;
  menu.AppendMenu(details, loadString(texts::mediaDetails)).enabled = results_ != nullptr;
  menu.AppendMenu(options, loadString(texts::mediaOptions));
  const PixelRect button = GetDlgItem(ui::more)->GetWindowRect();
  switch (menu.choose(*this, {button.left, button.bottom + 1})) {
    case details:
      return OnDetails();
    case options:
      return OnOptions();
    default:
      break;
  }
}

void CMedia_Search::OnDetails() {
  using Details = dialogs::MediaSearchDetails::Control;
  std::string searched, kindsText;
  for (const medialibrary::MediaLibrary& each : libraries_) {
    if (each.isSelected) addTo(searched, each.shownTitle());
  }
  for (const MediaGroup group : choices) {
    if (query_.groups[std::size_t(group)]) addTo(kindsText, nameOf(group));
  }
  if (query_.withFileNames) addTo(kindsText, nameOf(MediaGroup::userFiles));
  struct WSearchStatus : CDialog {
    WSearchStatus() : CDialog(dialogs::mediaSearchDetails) {}
    void DoDataExchange(CDataExchange& dx) override {
      for (auto& [control, text] : texts) DDX_Text(dx, control, text);
    }
    std::vector<std::pair<int, std::string>> texts;
  } dialog;
  dialog.texts = {{int(Details::keywords), toUpper(query_.keywords)},
                  {int(Details::libraries), searched},
                  {int(Details::kinds), kindsText},
                  {int(Details::count), std::to_string(results_->GetResultCount())}};
  dialog.DoModal();
}

void CMedia_Search::OnOptions() {
  const auto before = std::pair(profile_.itemsPerPage, profile_.paths);
  const std::size_t libraries = libraries_.size();
  mediasearch::askForOptions(profile_, libraries_);
  profile_.keep();
  mediasearch::keepSelection(libraries_);
  showLibraries();
  if (before.second != profile_.paths) readLibraries();
  const bool isLibraryGone = libraries_.size() != libraries;
  if (isLibraryGone && results_) find();
  if ((isLibraryGone || before.first != profile_.itemsPerPage) && results_) showPage(0);
}
