/*
 * Runs the dialog with the ways to begin. OnInitDialog fills the buttons from the table of ways
 * and from those recent files that still exist. Each way out, by a button, a recent drawing,
 * cancelling or dismiss, ends in choose, which notes the action and whether to ask again before it
 * closes the dialog. The caller reads both afterwards.
 */
#include "module/app/COpenOptionsDlg.h"

#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "framework/Commands.h"
#include "module/docview/files/FilePreview.h"
#include "names/commands.h"
#include "names/dialogs/Start.h"
#include "names/texts/saving.h"
#include "names/texts/start.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"

namespace {

using enum dialogs::Start::Control;

// The first entry is also what Enter means when no button has the focus.
constexpr struct {
  UINT button;
  const char* icon;
  StartupAction action;
} ways[] = {
    {newDrawing, "document-new", StartupAction::newDrawing},
    {open, "document-open", StartupAction::open},
    {fromTemplate, "document-new-from-template", StartupAction::fromTemplate},
    {tutorial, "help-contents", StartupAction::tutorial},
    {news, "news", StartupAction::news},
    {webPage, "web", StartupAction::webPage},
};
constexpr int firstRecent = recent1;
// Included in the range, so the ids from recent1 on must follow each other without a gap, one for
// each recent file.
constexpr UINT lastRecent = firstRecent + RecentFiles::most - 1;
constexpr PixelSize recentPicture{128, 96};

// Counts whole code points, so a cut never splits a letter of several bytes. A name of 25 becomes
// 19 and the ellipsis, 20 in all. Doubling '&' comes after the cut and does not count.
std::string shortNameOf(const std::string& path) {
  constexpr std::size_t longest = 20;
  const std::u32string name = toUtf32(std::filesystem::path(path).stem().native());
  std::string shown;
  for (const char byte :
       toUtf8(name.size() > longest ? name.substr(0, longest - 1) + U'…' : name)) {
    // A single one would underline the next letter.
    shown.append(byte == '&' ? 2 : 1, byte);
  }
  return shown;
}

// Lets the static dismiss reach the open dialog. Null while there is none.
COpenOptionsDlg* shown = nullptr;

}  // namespace

COpenOptionsDlg::COpenOptionsDlg(RecentFiles recent)
    : CDialog(dialogs::start), recent_(std::move(recent)) {
  shown = this;
}

COpenOptionsDlg::~COpenOptionsDlg() {
  shown = nullptr;
}

void COpenOptionsDlg::dismiss() {
  if (shown) shown->OnCancel();
}

const MessageMap& COpenOptionsDlg::GetMessageMap() const {
  // `this` serves only to reach the map of the base class. The handlers are member pointers, so
  // the one map fits every later dialog.
  static const auto map = [this] {
    MessageMapOf<COpenOptionsDlg> map(CDialog::GetMessageMap());
    for (const auto& way : ways) map.command(way.button, &COpenOptionsDlg::OnWay);
    return map.commands(firstRecent, lastRecent, &COpenOptionsDlg::OnRecent);
  }();
  return map;
}

bool COpenOptionsDlg::OnInitDialog() {
  SetWindowText(filled(loadString(texts::welcomeTo), {loadString(texts::productName)}));
  for (const auto& way : ways) GetDlgItem<CButton>(way.button)->SetIcon(way.icon);
  // Only some know its address.
  showItem(webPage, framework::Commands::all().find(cmd::productWebsite));
  CheckDlgButton(showAtStart, BST_CHECKED);

  shown_ = recent_.paths();
  std::erase_if(shown_, [](const std::string& path) {
    // With an error code, a path that cannot be examined counts as missing instead of throwing.
    std::error_code none;
    return !std::filesystem::is_regular_file(path, none);
  });
  showItem(noRecent, shown_.empty());
  // Goes through all buttons, not just the filled ones, so that the rest are hidden.
  for (std::size_t i = 0; i < RecentFiles::most; ++i) {
    CButton& button = *GetDlgItem<CButton>(int(firstRecent + i));
    button.ShowWindow(i < shown_.size() ? SW_SHOW : SW_HIDE);
    if (i >= shown_.size()) continue;
    button.SetBitmap(FilePreview::of(shown_[i]).fittedInto(recentPicture, GetScale()));
    button.SetWindowText(shortNameOf(shown_[i]));
    button.SetToolTip(filled(loadString(texts::openNamedDrawing), {shown_[i]}));
  }
  return CDialog::OnInitDialog();
}

// Buttons with pictures know only the space bar.
bool COpenOptionsDlg::PreTranslateMessage(MSG& message) {
  if (message.message != WM_KEYDOWN || message.wParam.number() != VK_RETURN) {
    return CDialog::PreTranslateMessage(message);
  }
  const CWnd* focus = GetFocus();
  const int button = focus ? focus->GetDlgCtrlID() : 0;
  // Enter on the check box does not toggle it but begins in the first way.
  SendMessage(WM_COMMAND, button == 0 || button == showAtStart ? ways[0].button : UINT(button));
  return true;
}

void COpenOptionsDlg::OnWay(UINT button) {
  for (const auto& way : ways) {
    if (way.button == button) choose(way.action);
  }
}

void COpenOptionsDlg::OnRecent(UINT button) {
  // The places in shown_ are those of the buttons, as OnInitDialog filled them.
  recent_.add(shown_.at(button - firstRecent));
  choose(StartupAction::lastDrawing);
}

void COpenOptionsDlg::choose(StartupAction action) {
  action_ = action;
  // The tick means to ask again, so its absence makes the choice last. This holds for cancelling
  // too.
  isRemembered_ = !IsDlgButtonChecked(showAtStart);
  EndDialog(IDOK);
}
