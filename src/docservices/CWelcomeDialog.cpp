/*
 * Fills one list with the templates of a category or with the contents of a folder, and begins a
 * drawing from the row that is picked. showTab() gathers the entries, through browse() for the
 * last tab, and list() puts them into the box and into entries_, where row and index are the same
 * number. OnSelection() then updates the preview and the buttons. OnOK() opens a folder, or stores
 * the choice and closes, after which ShowWelcomeDialog() reads it. readState() must run before the
 * first showTab(), which needs the current tab and folder_.
 */
#include "module/docservices/CWelcomeDialog.h"

#include <algorithm>
#include <cmath>

#include "base/Answering.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"
#include "module/docview/RenderResolution.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/FilePreview.h"
#include "module/docview/files/Opening.h"
#include "module/docview/files/Templates.h"
#include "names/dialogs/Welcome.h"
#include "names/texts/docservices.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/CStatic.h"
#include "windows/controls/CTabCtrl.h"

namespace fs = std::filesystem;

namespace {

using enum dialogs::Welcome::Control;
// The radio buttons need consecutive ids in the order of products[], as the id minus firstProduct
// is the index into it.
constexpr int firstProduct = office;

constexpr int browseTab = templates::categories;
constexpr PixelSize pictureSize{256, 256};

constexpr struct {
  int dotsPerInch;
  bool isForWeb;
} products[] = {{150, false}, {96, true}, {300, false}};
constexpr int lastProduct = firstProduct + std::size(products) - 1;

constexpr auto stateKey = "StartupDialog";

}  // namespace

const MessageMap& CWelcomeDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<CWelcomeDialog>(CDialog::GetMessageMap())
                              .notify(TCN_SELCHANGE, tabs, &CWelcomeDialog::showTab)
                              .control(LBN_SELCHANGE, files, &CWelcomeDialog::OnSelection)
                              .control(LBN_DBLCLK, files, &CWelcomeDialog::OnOK)
                              .control(CBN_SELENDOK, folderBox, &CWelcomeDialog::OnFolderChosen)
                              .command(upButton, &CWelcomeDialog::OnUp);
  return map;
}

bool CWelcomeDialog::OnInitDialog() {
  int tab = 0;
  // The order counts: a tab's position is passed on as its category, and the name for browsing has
  // to land on browseTab.
  for (const TextId name : {texts::isoSheets, texts::ansiSheets, texts::illustrations,
                            texts::manuals, texts::myTemplates, texts::browseTemplates}) {
    GetDlgItem<CTabCtrl>(tabs)->InsertItem(tab++, loadString(name));
  }
  GetDlgItem<CButton>(upButton)->SetIcon("go-up");
  CheckDlgButton(contents, BST_CHECKED);
  readState();
  showTab();
  GetDlgItem(files)->SetFocus();
  return false;
}

void CWelcomeDialog::readState() {
  const Settings state(g_pVGApp->settingsFile());
  // A number that is missing, negative or not below end becomes 0: of three products, 2 stays 2
  // and 3 gives 0. The test precedes the cast, so nothing too large for int gets through.
  const auto below = [&state](const char* name, int end) {
    const std::int64_t number = state.number(stateKey, name).value_or(0);
    return number >= 0 && number < end ? int(number) : 0;
  };
  CheckRadioButton(firstProduct, lastProduct,
                   firstProduct + below("LastFinalProduct", std::size(products)));
  GetDlgItem<CTabCtrl>(tabs)->SetCurSel(below("LastActivePage", browseTab + 1));
  folder_ = state.text(stateKey, "LastVisitedBrowseDirectory").value_or("");
  // isAnswering() is asked before the folder itself is looked at. If the stored folder is gone, or
  // none was stored, the documents folder takes its place.
  if (std::error_code none; !isAnswering(folder_) || !fs::is_directory(folder_, none))
    folder_ = documentsFolder();
}

// OnOK() calls this after it has set product_; cancelling leaves the stored state alone. A failure
// to save is logged and doesn't keep the dialog open.
void CWelcomeDialog::writeState() const {
  Settings state(g_pVGApp->settingsFile());
  state.set(stateKey, "LastFinalProduct", product_);
  state.set(stateKey, "LastActivePage", GetDlgItem<CTabCtrl>(tabs)->GetCurSel());
  state.set(stateKey, "LastVisitedBrowseDirectory", folder_.native());
  if (const Result saved = state.save(); !saved) logWarning(saved.reason());
}

bool CWelcomeDialog::isBrowsing() const {
  return GetDlgItem<CTabCtrl>(tabs)->GetCurSel() == browseTab;
}

// Points into entries_, so it is invalid once list() has replaced them. Null when no row is
// selected.
const CWelcomeDialog::Entry* CWelcomeDialog::selected() const {
  const int row = GetDlgItem<CListBox>(files)->GetCurSel();
  return row >= 0 && row < int(entries_.size()) ? &entries_[row] : nullptr;
}

void CWelcomeDialog::showTab() {
  showItem(folderBox, isBrowsing());
  showItem(upButton, isBrowsing());
  if (isBrowsing()) return browse(folder_);
  std::vector<Entry> entries{Entry()};
  for (fs::path& path : templates::ofCategory(GetDlgItem<CTabCtrl>(tabs)->GetCurSel())) {
    entries.push_back({std::move(path)});
  }
  list(std::move(entries));
}

void CWelcomeDialog::browse(const fs::path& folder) {
  // Counts as failed until directory_iterator clears it, so a folder that doesn't answer is
  // treated like one that can't be read: a beep, and the old list stays. For folder_ itself the
  // code goes on and shows an empty list.
  std::error_code failed = std::make_error_code(std::errc::timed_out);
  const fs::directory_iterator inside =
      isAnswering(folder) ? fs::directory_iterator(folder, failed) : fs::directory_iterator();
  // The list may still be that of another tab.
  if (failed && folder != folder_) return MessageBeep();
  std::vector<Entry> entries;
  for (const fs::directory_entry& entry : inside) {
    const bool isFolder = entry.is_directory(failed);
    if (entry.path().filename().native().starts_with('.')) continue;
    if (isFolder || templates::canBeginDrawing(entry.path())) {
      entries.push_back({entry.path(), isFolder});
    }
  }
  std::ranges::sort(entries, [](const Entry& a, const Entry& b) {
    if (a.isFolder != b.isFolder) return a.isFolder;
    return compareForUser(a.path.native(), b.path.native()) < 0;
  });

  // A path that ends in a slash has no file name, and its parent is the same folder without the
  // slash. "/home/a/" becomes "/home/a", so that going up leads to "/home".
  folder_ = folder.has_filename() ? folder : folder.parent_path();
  CComboBox& box = *GetDlgItem<CComboBox>(folderBox);
  box.ResetContent();
  // For "/home/a" the box gets "/home/a", "/home" and "/". The root has no relative part and must
  // end the loop, since it is its own parent.
  for (fs::path above = folder_;; above = above.parent_path()) {
    box.AddString(above.string());
    if (!above.has_relative_path()) break;
  }
  box.SetCurSel(0);
  enableItem(upButton, folder_.has_relative_path());
  list(std::move(entries));
}

void CWelcomeDialog::list(std::vector<Entry> entries) {
  CListBox& box = *GetDlgItem<CListBox>(files);
  box.ResetContent();
  entries_ = std::move(entries);
  for (const Entry& entry : entries_) {
    const fs::path name = isBrowsing() ? entry.path.filename() : entry.path.stem();
    const int row = box.AddString(name.empty() ? loadString(texts::emptyDrawing) : name.string());
    box.SetItemIcon(row, entry.isFolder ? "folder"
                         : name.empty() ? "document-new"
                                        : "document-new-from-template");
  }
  // In an empty folder nothing is selected. OnSelection() has to run then too, to clear the
  // preview and disable OK.
  box.SetCurSel(entries_.empty() ? -1 : 0);
  OnSelection();
}

void CWelcomeDialog::OnSelection() {
  const Entry* entry = selected();
  const bool isFile = entry && !entry->isFolder && !entry->path.empty();
  const FilePreview preview = isFile ? FilePreview::of(entry->path) : FilePreview();
  GetDlgItem<CStatic>(picture)->SetBitmap(isFile ? preview.fittedInto(pictureSize, GetScale())
                                                 : CBitmap());
  if (!isFile) SetDlgItemText(picture, loadString(texts::noPreview));
  SetDlgItemText(about, isBrowsing() ? preview.everything() : preview.subject);
  enableItem(contents, isFile);
  // OK is off for a folder, but Enter and a double click in the list call OnOK() directly, and
  // that opens it.
  enableItem(IDOK, entry && !entry->isFolder);
}

void CWelcomeDialog::OnFolderChosen() {
  const CComboBox& box = *GetDlgItem<CComboBox>(folderBox);
  browse(box.GetLBText(box.GetCurSel()));
}

void CWelcomeDialog::OnUp() {
  browse(folder_.parent_path());
}

bool CWelcomeDialog::PreTranslateMessage(MSG& message) {
  if (message.message != WM_KEYDOWN) return CDialog::PreTranslateMessage(message);
  const auto key = message.wParam.number();
  const bool isInList = GetDlgItem(files)->HasFocus();
  if (key == VK_TAB && isKeyDown(VK_CONTROL)) {
    CTabCtrl& row = *GetDlgItem<CTabCtrl>(tabs);
    const int count = row.GetItemCount();
    // Going back adds count - 1 rather than subtracting 1, so the sum can't be negative: of six
    // tabs, 0 leads to (0 + 5) % 6 = 5, and forwards 5 leads to 6 % 6 = 0.
    row.SetCurSel((row.GetCurSel() + (isKeyDown(VK_SHIFT) ? count - 1 : 1)) % count);
    showTab();
  } else if (key == VK_RETURN && isInList) {
    OnOK();
  } else if (key == VK_BACK && isInList && isBrowsing()) {
    OnUp();
  } else {
    return CDialog::PreTranslateMessage(message);
  }
  return true;
}

void CWelcomeDialog::OnOK() {
  const Entry* entry = selected();
  if (!entry) return;
  // Passes a copy, since the entry itself is destroyed when browse() replaces the list.
  if (entry->isFolder) return browse(fs::path(entry->path));
  chosen_ = entry->path;
  isWithContents_ = IsDlgButtonChecked(contents);
  product_ = GetCheckedRadioButton(firstProduct, lastProduct) - firstProduct;
  writeState();
  EndDialog(IDOK);
}

void CWelcomeDialog::ApplyFinalProduct(WVGDoc& document) const {
  const auto& product = products[product_];
  // These are preferences of the program and stay set after this drawing. They come before
  // takeRenderResolution(), which is given nothing but the document.
  g_pVGApp->GetAppPrefs().SetRenderResolution(product.dotsPerInch);
  g_pVGApp->GetAppPrefs().SetAutoHTMLText(product.isForWeb);
  takeRenderResolution(document);
}

void ShowWelcomeDialog() {
  CWelcomeDialog dialog;
  if (dialog.DoModal() != IDOK) return;
  const fs::path& path = dialog.GetWelcomeFilePath();
  WVGDoc* const document =
      path.empty() ? NewDocument() : NewDocumentFromTemplate(path, dialog.isWithContents());
  if (document) dialog.ApplyFinalProduct(*document);
}
