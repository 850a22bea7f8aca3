// The workspaces of the user, and which of them is in use.

#include "names/dialogs/WorkspacePage.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/WorkspaceFolders.h"
#include "module/app/Moments.h"
#include "module/controls/NameDialog.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/OptionPages.h"
#include "names/texts/options.h"
#include "tools/base/Creation.h"
#include "windows/controls/CListBox.h"

namespace {

using enum dialogs::WorkspacePage::Control;

class WorkspacePage : public CPropertyPage {
 public:
  explicit WorkspacePage(CMainFrame& frame)
      : CPropertyPage(dialogs::workspacePage), frame_(frame), all_(frame.GetWorkspaceManager()) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WorkspacePage>(CPropertyPage::GetMessageMap())
                                .control(LBN_SELCHANGE, workspaces, &WorkspacePage::OnChoice)
                                .command(add, &WorkspacePage::OnAdd)
                                .command(removeChosen, &WorkspacePage::OnRemove);
    return map;
  }

  bool OnInitDialog() override {
    show(all_._GetCurrentWorkspaceName());
    return CPropertyPage::OnInitDialog();
  }

  /// Other pages may have changes for the workspace in use: it stays until all are kept.
  void OnOK() override {
    whenAtRest([&all = all_, name = chosen()] { tools::report(all._SetCurrentWorkspace(name)); });
    CPropertyPage::OnOK();
  }

 private:
  void show(const std::string& selected) {
    CListBox& list = *GetDlgItem<CListBox>(workspaces);
    list.ResetContent();
    for (const std::string& name : all_.names()) list.AddString(name);
    list.SetCurSel(list.FindStringExact(selected));
    enableItem(removeChosen, framework::mayRemoveWorkspace(all_, selected));
  }

  std::string chosen() const {
    const CListBox& list = *GetDlgItem<CListBox>(workspaces);
    return list.GetCurSel() < 0 ? all_._GetCurrentWorkspaceName() : list.GetText(list.GetCurSel());
  }

  void OnChoice() {
    enableItem(removeChosen, framework::mayRemoveWorkspace(all_, chosen()));
    SetModified();
  }

  /// The new one is like what the user sees, and in use at once: what other pages change is meant
  /// for it.
  void OnAdd() {
    const std::string name = askForName(texts::newWorkspace, "", [this](const std::string& name) {
      Result kept = frame_.Save();
      if (kept) kept = framework::addWorkspace(all_, name);
      return kept ? all_._SetCurrentWorkspace(name) : kept;
    });
    if (!name.empty()) show(name);
  }

  void OnRemove() {
    const std::string name = chosen();
    if (AfxMessageBox(filled(loadString(texts::deleteWorkspace), {name}),
                      MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != IDYES) {
      return;
    }
    tools::report(framework::removeWorkspace(all_, name));
    show(all_._GetCurrentWorkspaceName());
  }

  CMainFrame& frame_;
  WWorkspaceManager& all_;
};

}  // namespace

void registerWorkspacePage(CMainFrame& frame) {
  giveGroupPage(optionsOf::workspace, [&frame] { return std::make_unique<WorkspacePage>(frame); });
}
