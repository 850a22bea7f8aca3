/*
 * A small web browser in a docked panel, with history, favourites and printing. Navigate() adds an
 * address to visited_ and load() fetches it in the background; a posted message then leads to
 * OnLoaded(), which shows the page and starts a second fetch for its pictures, and OnPictures()
 * puts those in. loading_ and pictures_ hold the work under way, and resetting them drops it.
 * Whatever changes them or the place in visited_ ends in followState(), which brings the buttons
 * up to date.
 */
#include "module/browser/CWebBrowser.h"

#include "base/Folders.h"
#include "base/IniFile.h"
#include "base/Log.h"
#include "base/Markup.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"
#include "module/browser/WebText.h"
#include "module/documentinfo/PrintReport.h"
#include "names/dialogs/WebBrowser.h"
#include "names/texts/browser.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CHypertext.h"
#include "windows/menus/CMenu.h"

namespace fs = std::filesystem;

namespace {

using enum dialogs::WebBrowser::Control;

// The background work posts these when it is done. They need different numbers, as each has its
// own handler in the message map.
constexpr UINT pageLoaded = WM_USER + 0x20, picturesLoaded = WM_USER + 0x21;
// A page, and likewise each picture, may have up to 4 MiB, which is 4194304 bytes.
constexpr std::size_t largestPage = 4 << 20, mostPictures = 40, mostAddresses = 10;
// Leaves room for 512 favourites, counted over all the submenus together.
constexpr UINT firstFavourite = 3584, lastFavourite = 4095;
constexpr auto key = "Web browser";

constexpr std::pair<int, const char*> icons[] = {
    {back, "go-previous"},     {forward, "go-next"},      {stop, "process-stop"},
    {refresh, "view-refresh"}, {favourites, "bookmarks"}, {printPage, "document-print"}};

/// Shortcuts to pages in a folder, those in the folders below in menus of their own before them.
CMenu favouritesIn(const fs::path& folder, std::vector<std::string>& addresses) {
  std::vector<std::pair<std::string, std::string>> files;
  std::vector<fs::path> folders;
  std::error_code none;
  // With the error code a missing folder counts as an empty one instead of throwing.
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    if (entry.path().filename().native().starts_with('.')) continue;
    // Links to folders are not followed, since one that leads back up would make this recursion
    // endless.
    if (entry.is_directory(none) && !entry.is_symlink(none)) folders.push_back(entry.path());
    if (!endsWithIgnoringCase(entry.path().native(), ".url")) continue;
    const std::string address = IniFile(entry.path()).value("InternetShortcut", "URL", "");
    files.emplace_back(entry.path().stem(), address);
  }
  const auto byName = [](const auto& a, const auto& b) { return compareForUser(a, b) < 0; };
  std::ranges::sort(folders, byName, &fs::path::native);
  std::ranges::sort(files, byName, &std::pair<std::string, std::string>::first);
  CMenu menu;
  for (const fs::path& each : folders) {
    // The submenus add to the same list of addresses, so that an entry's number minus
    // firstFavourite is its place there, however deep it lies.
    CMenu inner = favouritesIn(each, addresses);
    if (!inner.items.empty()) menu.AppendPopup(each.filename().string(), std::move(inner));
  }
  for (const auto& [name, address] : files) {
    // Stops before the numbers leave the range: with 512 addresses the next one would be 4096.
    if (firstFavourite + addresses.size() > lastFavourite) break;
    menu.AppendMenu(firstFavourite + UINT(addresses.size()), name);
    addresses.push_back(address);
  }
  return menu;
}

}  // namespace

CWebBrowser::CWebBrowser() : WDrawDockPPage(dialogs::webBrowser) {}

CWebBrowser::~CWebBrowser() {
  Settings settings(g_pVGApp->settingsFile());
  // Removes the old list first; otherwise a shorter one would leave former addresses behind it.
  settings.removeKey(key);
  const auto addresses = GetHistory(mostAddresses);
  for (std::size_t i = 0; i < addresses.size(); ++i)
    settings.set(key, "Address " + std::to_string(i), addresses[i]);
  // The panel is going away, so a failure to save is just logged.
  if (const Result saved = settings.save(); !saved) logWarning(saved.reason());
}

const MessageMap& CWebBrowser::GetMessageMap() const {
  static const auto map = MessageMapOf<CWebBrowser>(WDrawDockPPage::GetMessageMap())
                              .command(back, [](CWebBrowser& browser) { browser.go(-1); })
                              .command(forward, [](CWebBrowser& browser) { browser.go(1); })
                              .command(stop,
                                       [](CWebBrowser& browser) {
                                         // A message that is already on its way finds nothing here
                                         // later and is ignored by its handler.
                                         browser.loading_.reset();
                                         browser.pictures_.reset();
                                         browser.followState();
                                       })
                              .command(refresh, [](CWebBrowser& browser) { browser.go(0); })
                              .command(home, &CWebBrowser::showHome)
                              .command(favourites, &CWebBrowser::OnFavourites)
                              .command(printPage, &CWebBrowser::OnPrint)
                              .control(CBN_SELENDOK, address, &CWebBrowser::OnAddress)
                              .control(HTN_LINK, page, &CWebBrowser::OnLink)
                              .message(pageLoaded, &CWebBrowser::OnLoaded)
                              .message(picturesLoaded, &CWebBrowser::OnPictures);
  return map;
}

bool CWebBrowser::OnInitDialog() {
  for (const auto& [button, icon] : icons) GetDlgItem<CButton>(button)->SetIcon(icon);
  GetDlgItem<CButton>(home)->SetIcon("go-home");
  const Settings settings(g_pVGApp->settingsFile());
  std::vector<std::string> addresses;
  // Missing entries come as empty texts, which SetHistory() takes out.
  for (std::size_t i = 0; i < mostAddresses; ++i)
    addresses.push_back(settings.text(key, "Address " + std::to_string(i)).value_or(""));
  SetHistory(addresses);
  showHome();
  return WDrawDockPPage::OnInitDialog();
}

bool CWebBrowser::PreTranslateMessage(MSG& message) {
  const bool isEnter = message.message == WM_KEYDOWN && message.wParam.number() == VK_RETURN;
  // Enter in the address box opens the address and is used up here, so the usual handling of the
  // key does not see it as well.
  if (!isEnter || !GetDlgItem(address)->HasFocus())
    return WDrawDockPPage::PreTranslateMessage(message);
  OnAddress();
  return true;
}

void CWebBrowser::SetHistory(const std::vector<std::string>& addresses) {
  history_ = addresses;
  std::erase(history_, "");
  GetDlgItem<CComboBox>(address)->SetStrings(history_);
}

std::vector<std::string> CWebBrowser::GetHistory(std::size_t most) const {
  return {history_.begin(), history_.begin() + std::ptrdiff_t(std::min(most, history_.size()))};
}

void CWebBrowser::showHome() {
  loading_.reset();
  // With no location load() can't take the home page for the one on show, and so fetches it even
  // if its address names a place in the page.
  location_.clear();
  // Whoever keeps the program may give it another page to begin with.
  const auto first = Settings(g_pVGApp->settingsFile()).text("Web pages", "Home");
  if (const std::string given = first ? addressOf(*first) : ""; !given.empty())
    return Navigate(given);
  tell(loadString(texts::browserWelcome));
}

void CWebBrowser::tell(const std::string& text) {
  GetDlgItem<CHypertext>(page)->SetForeignHtml("<p>" + escaped(text) + "</p>", "utf-8", "");
  followState();
}

void CWebBrowser::Navigate(const std::string& typed) {
  const std::string whole = addressOf(typed);
  if (whole.empty()) return tell(filled(loadString(texts::browserNoAddress), {typed}));
  // Going somewhere new drops the pages ahead: from A in A, B, C on to D leaves A, D. The
  // condition matters at the very start, when resizing an empty list to 1 would put in an empty
  // address.
  if (place_ < visited_.size()) visited_.resize(place_ + 1);
  visited_.push_back(whole);
  place_ = visited_.size() - 1;
  load(whole);
}

void CWebBrowser::go(int steps) {
  // A step back from place 0 wraps round to the largest number and is turned down by the same
  // comparison as a step past the end. An empty list ends there too.
  const std::size_t wanted = place_ + std::size_t(steps);
  if (wanted >= visited_.size()) return;
  place_ = wanted;
  // Refreshing has to fetch the page again, but an address with a place in it would just scroll if
  // load() still found the same location.
  if (steps == 0) location_.clear();
  load(visited_[place_]);
}

void CWebBrowser::load(const std::string& whole) {
  // Without a '#' this is the length of the address and the place in the page comes out empty.
  // "a#b" gives 1 and the place "b".
  const std::size_t sign = std::min(whole.find('#'), whole.size());
  placeInPage_ = whole.substr(std::min(sign + 1, whole.size()));
  // A place within the page on show needs no fetching, so it is enough to scroll there.
  if (!placeInPage_.empty() && whole.substr(0, sign) == location_) {
    loading_.reset();
    SetDlgItemText(address, whole);
    GetDlgItem<CHypertext>(page)->ScrollToPlace(placeInPage_);
    return followState();
  }
  // Pictures still on their way belong to the former page and must not end up in the new one.
  pictures_.reset();
  // Both functions take copies, the address and the window handle, so they do not depend on the
  // caller's text or on this object. Posting a message leaves the showing to the window's own
  // handler.
  loading_.emplace(
      [whole](Progress& progress) { return transfer::fetch(whole, largestPage, progress); },
      [panel = GetSafeHwnd()] { ::PostMessage(panel, pageLoaded); });
  followState();
}

void CWebBrowser::followState() {
  enableItem(back, place_ > 0);
  enableItem(forward, place_ + 1 < visited_.size());
  // Can stop the page as well as its pictures, whereas the busy sign below stands for the page
  // alone.
  enableItem(stop, loading_ || pictures_);
  enableItem(refresh, !visited_.empty());
  showItem(busy, loading_.has_value());
}

void CWebBrowser::OnLoaded() {
  if (!loading_ || !loading_->isDone()) return;  // it was stopped, or another one has begun
  const Outcome<transfer::WebPage> loaded = loading_->take();
  // Reset before the outcome is looked at, because tell() calls followState(), which would
  // otherwise still show the panel as busy.
  loading_.reset();
  if (!loaded) return tell(loaded.reason());
  const auto text = shownText(*loaded);
  if (!text) return tell(text.reason());
  // The address that came with the page is used from here on, not the one asked for.
  location_ = loaded->address;
  CHypertext& shown = *GetDlgItem<CHypertext>(page);
  shown.SetForeignHtml(*text, charsetOf(loaded->type), location_);
  // The page got the whole address above. From here on it is kept without the place, which is the
  // form load() compares with.
  location_ = location_.substr(0, location_.find('#'));
  SetDlgItemText(address, placeInPage_.empty() ? location_ : location_ + '#' + placeInPage_);
  if (!placeInPage_.empty()) shown.ScrollToPlace(placeInPage_);
  // Whoever has typed the address reads on by the keys.
  if (GetDlgItem(address)->HasFocus()) shown.SetFocus();
  // When the address is itself a picture, its content is here already. Adding it before the
  // missing ones are listed saves a second fetch.
  if (loaded->type.starts_with("image/")) shown.AddPicture(location_, loaded->content);

  std::vector<std::string> wanted = shown.GetMissingPictures();
  // Drops what addressOf() would reject or alter, so that just complete addresses are fetched, in
  // exactly the form in which the page asks for them.
  std::erase_if(wanted, [](const std::string& each) { return addressOf(each) != each; });
  if (wanted.size() > mostPictures) wanted.resize(mostPictures);
  if (!wanted.empty()) {
    pictures_.emplace(
        [wanted](Progress& progress) {
          std::vector<Picture> all;
          for (const std::string& each : wanted) {
            auto picture = transfer::fetch(each, largestPage, progress);
            // After cancelling, the rest is not fetched. A picture that merely failed is left out
            // and the others go on.
            if (progress.isCancelled()) break;
            if (picture) all.push_back({each, std::move(picture->content)});
          }
          return all;
        },
        [panel = GetSafeHwnd()] { ::PostMessage(panel, picturesLoaded); });
  }
  followState();
}

void CWebBrowser::OnPictures() {
  if (!pictures_ || !pictures_->isDone()) return;
  for (const Picture& each : pictures_->take())
    GetDlgItem<CHypertext>(page)->AddPicture(each.address, each.content);
  // Comes after all pictures are in and before followState(), which then disables the stop button.
  pictures_.reset();
  // They have moved what stands below them.
  if (!placeInPage_.empty()) GetDlgItem<CHypertext>(page)->ScrollToPlace(placeInPage_);
  followState();
}

void CWebBrowser::OnLink() {
  Navigate(GetDlgItem<CHypertext>(page)->GetClickedLink());
}

void CWebBrowser::OnAddress() {
  const std::string typed(trimmed(GetDlgItemText(address)));
  if (typed.empty()) return;
  // The largest possible number asks for the whole list, as GetHistory() limits it to what there
  // is.
  std::vector<std::string> addresses = GetHistory(std::size_t(-1));
  std::erase(addresses, typed);
  // The newest comes first and stands once in the list: typing c with a, b, c gives c, a, b. The
  // destructor saves the first ten.
  addresses.insert(addresses.begin(), typed);
  SetHistory(addresses);
  // The box has just got a new list, so the typed text is set again.
  SetDlgItemText(address, typed);
  Navigate(typed);
}

void CWebBrowser::OnFavourites() {
  std::vector<std::string> addresses;
  CMenu menu = favouritesIn(folders::userData() / "Favourites", addresses);
  if (menu.items.empty()) {
    // This entry has the number of a first favourite but no address behind it, so it must stay
    // disabled.
    menu.AppendMenu(firstFavourite, loadString(texts::browserNoFavourites)).enabled = false;
  }
  const PixelRect button = GetDlgItem(favourites)->GetWindowRect();
  const UINT chosen = menu.choose(*this, {button.left, button.bottom + 1});
  // The list was built together with this menu, so 3586 leads to addresses[2]. Lower numbers mean
  // that nothing was chosen.
  if (chosen >= firstFavourite) Navigate(addresses.at(chosen - firstFavourite));
}

void CWebBrowser::OnPrint() {
  const CHypertext::Writer write = GetDlgItem<CHypertext>(page)->GetWriter();
  documentinfo::printSheets(
      [&](const std::filesystem::path& file, const print::Paper& paper) {
        // Without a writer this answers false. The paper's size is converted from drawing units to
        // millimetres for it.
        return write && write(file, paper.width / double(unitsPerMillimetre),
                              paper.height / double(unitsPerMillimetre));
      },
      location_);
}
