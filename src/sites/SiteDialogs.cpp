/*
 * Shows two modal dialogs, one for the address of a site and one for a login, and returns what was
 * entered, or nothing unless the dialog ended with OK. Each dialog class sets up its controls on
 * opening and copies them into a public member on OK; input that fails the check brings a warning
 * and leaves the dialog open. Accepted hosts go into the ring of CBookMrkFile.
 */
#include "module/sites/SiteDialogs.h"

#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/sites/CBookMrkFile.h"
#include "names/dialogs/SiteAddress.h"
#include "names/dialogs/SiteLogin.h"
#include "names/texts/sites.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CDialog.h"

namespace sites {

namespace {

class WUrlDlg : public CDialog {
 public:
  WUrlDlg() : CDialog(dialogs::siteAddress) {}

  SiteLink link;

 protected:
  using enum dialogs::SiteAddress::Control;

  bool OnInitDialog() override {
    auto& list = *GetDlgItem<CComboBox>(address);
    const std::vector<std::string> entries = bookmarks_.entries();
    list.SetStrings(entries);
    // The stored place can lie beyond the list, because entries() stops at the first gap.
    if (bookmarks_.last() >= 0 && bookmarks_.last() < int(entries.size()))
      list.SetCurSel(bookmarks_.last());
    CheckDlgButton(anonymous, link.isAnonymous);
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    link.host = hostOf(GetDlgItem<CComboBox>(address)->GetWindowText());
    link.isAnonymous = IsDlgButtonChecked(anonymous);
    if (link.host.empty()) return ShowWarningById(texts::siteNoAddress);
    // A host that is already there is not added again, so it pushes out no older one.
    if (!bookmarks_.Contains(link.host)) {
      // A list that can't be saved is no reason to refuse the visit, so this is just logged.
      if (const Result added = bookmarks_.Add(link.host); !added) logWarning(added.reason());
    }
    CDialog::OnOK();
  }

 private:
  CBookMrkFile bookmarks_;
};

class WUsernameDlg : public CDialog {
 public:
  explicit WUsernameDlg(std::string host) : CDialog(dialogs::siteLogin), host_(std::move(host)) {}

  Login login;

 protected:
  using enum dialogs::SiteLogin::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WUsernameDlg>(CDialog::GetMessageMap())
                                .command(anonymous, &WUsernameDlg::enableControls);
    return map;
  }

  bool OnInitDialog() override {
    SetDlgItemText(about, filled(loadString(texts::siteLoginTo), {host_}));
    // The command handler runs when the box is clicked, so the first state has to be set here.
    enableControls();
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    const bool isAnonymous = IsDlgButtonChecked(anonymous);
    // The user name is trimmed, but the password is taken as typed, since spaces may belong to it.
    login.user = isAnonymous ? "" : trimmed(GetDlgItemText(user));
    login.password = isAnonymous ? "" : GetDlgItemText(password);
    // An empty name stands for an anonymous login elsewhere, so it can't pass here while the box
    // is unchecked.
    if (!isAnonymous && login.user.empty()) return ShowWarningById(texts::siteNoUser);
    CDialog::OnOK();
  }

 private:
  void enableControls() {
    for (const int control : {int(user), int(password)})
      enableItem(control, !IsDlgButtonChecked(anonymous));
  }

  std::string host_;
};

}  // namespace

std::optional<SiteLink> AskSiteAddress() {
  WUrlDlg dialog;
  return dialog.DoModal() == IDOK ? std::optional(dialog.link) : std::nullopt;
}

std::optional<Login> AskUserName(const std::string& host) {
  WUsernameDlg dialog(host);
  return dialog.DoModal() == IDOK ? std::optional(dialog.login) : std::nullopt;
}

}  // namespace sites
