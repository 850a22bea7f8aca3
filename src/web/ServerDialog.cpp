/*
 * Lets the user edit a copy of the server in a modal dialog and gives it back to the caller after
 * OK. An anonymous login has no flag of its own: it is a server with an empty user, which ticks
 * the box on opening and is written again on OK.
 */
#include "module/web/ServerDialog.h"

#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/web/LinkProperties.h"
#include "names/dialogs/WebServer.h"
#include "names/texts/web.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CDialog.h"

namespace web {

namespace {

class ServerDialog : public CDialog {
 public:
  explicit ServerDialog(transfer::FtpServer server)
      : CDialog(dialogs::webServer), server(std::move(server)) {}

  transfer::FtpServer server;

 protected:
  using enum dialogs::WebServer::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<ServerDialog>(CDialog::GetMessageMap())
                                .command(anonymous, &ServerDialog::enableControls);
    return map;
  }

  bool OnInitDialog() override {
    GetDlgItem<CComboBox>(name)->SetStrings(recentTexts(Recent::servers));
    SetDlgItemText(name, server.name);
    SetDlgItemText(dialogs::WebServer::folder, server.folder);
    SetDlgItemText(user, server.user);
    SetDlgItemText(password, server.password);
    CheckDlgButton(anonymous, server.user.empty());
    // Called by hand once, so that user and password match the box from the start and not just
    // after a click.
    enableControls();
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    server.name = trimmed(GetDlgItemText(name));
    server.folder = trimmed(GetDlgItemText(dialogs::WebServer::folder));
    const bool isAnonymous = IsDlgButtonChecked(anonymous);
    server.user = isAnonymous ? "" : trimmed(GetDlgItemText(user));
    // Not trimmed like the others, since blanks may belong to a password.
    server.password = isAnonymous ? "" : GetDlgItemText(password);
    // Returning before CDialog::OnOK() keeps the dialog open with what was typed. The copy has
    // changed by then, but the caller's server hasn't.
    if (server.name.empty()) return ShowWarningById(texts::htmlNoServer);
    if (!isAnonymous && server.user.empty()) return ShowWarningById(texts::htmlNoUser);
    addRecentText(Recent::servers, server.name);
    CDialog::OnOK();
  }

 private:
  void enableControls() {
    for (const int control : {int(user), int(password)})
      enableItem(control, !IsDlgButtonChecked(anonymous));
  }
};

}  // namespace

bool askForServer(transfer::FtpServer& server) {
  ServerDialog dialog(server);
  if (dialog.DoModal() != IDOK) return false;
  server = std::move(dialog.server);
  return true;
}

}  // namespace web
