#include "module/macros/MacrosDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/WVBAApp.h"
#include "names/dialogs/Macros.h"
#include "names/texts/macros.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListCtrl.h"
#include "windows/dialogs/WTrackingDlg.h"

namespace {

using macros::HostedProject;

struct Macro {
  HostedProject* project;
  std::string module;
  std::string name;
  int line;
};

bool isNamed(const Macro& macro) {
  return !macro.name.empty();
}

class MacrosDialog : public WTrackingDlg {
 public:
  enum Answer { runs = IDOK, edits = 100 };

  explicit MacrosDialog(WVBAApp& host)
      : WTrackingDlg(dialogs::macros), host_(host), projects_(host.projects()) {}

  const Macro& chosen() const { return macros_[chosen_]; }

 protected:
  using enum dialogs::Macros::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<MacrosDialog>(WTrackingDlg::GetMessageMap())
            .control(CBN_SELCHANGE, place, &MacrosDialog::showMacros)
            .notify(LVN_ITEMCHANGED, macros, &MacrosDialog::enableButtons)
            .notify(LVN_DBLCLK, macros, [](MacrosDialog& dialog) { dialog.end(runs); })
            .command(edit, [](MacrosDialog& dialog) { dialog.end(edits); });
    return map;
  }

  bool OnInitDialog() override {
    auto* const places = GetDlgItem<CComboBox>(place);
    places->AddString(loadString(texts::macrosEverywhere));
    for (const HostedProject* project : projects_) places->AddString(project->title());
    places->SetCurSel(0);
    auto* const list = GetDlgItem<CListCtrl>(macros);
    list->InsertColumn(0, loadString(texts::macrosName), 200);
    list->InsertColumn(1, loadString(texts::macrosOwner), 120);
    list->InsertColumn(2, loadString(texts::macrosDescription), 240);
    showMacros();
    list->SetFocus();
    WTrackingDlg::OnInitDialog();
    return false;
  }
  void OnOK() override { end(runs); }

 private:
  void showMacros() {
    const int wanted = GetDlgItem<CComboBox>(place)->GetCurSel() - 1;
    auto* const list = GetDlgItem<CListCtrl>(macros);
    list->DeleteAllItems();
    macros_.clear();
    for (std::size_t i = 0; i < projects_.size(); ++i) {
      if (wanted < 0 || std::size_t(wanted) == i) add(*projects_[i], *list);
    }
    // The one that was recorded or run last, or else the first that can be run.
    auto runs = std::ranges::find_if(macros_, [this](const Macro& each) {
      return isNamed(each) && host_.isWorkedOn(*each.project, each.module, each.line);
    });
    if (runs == macros_.end()) runs = std::ranges::find_if(macros_, &isNamed);
    if (!macros_.empty()) list->SelectItem(runs == macros_.end() ? 0 : int(runs - macros_.begin()));
    enableButtons();
  }

  void add(HostedProject& project, CListCtrl& list) {
    // What may not run is not looked at: its modules stand for it.
    if (!project.isOn()) {
      for (const macros::StoredModule& module : project.content().modules) {
        if (module.text.empty()) continue;
        addRow(list, module.name, loadString(texts::macrosOff), {&project, module.name, "", 0});
      }
      return;
    }
    for (const macros::Macro& macro : project.macros()) {
      addRow(list, macro.module + "." + macro.name, macro.description,
             {&project, macro.module, macro.name, macro.line});
    }
    if (const auto fault = project.compile()) {
      addRow(list, fault->module,
             filled(loadString(texts::scriptFault), {std::to_string(fault->at.line), fault->text}),
             {&project, fault->module, "", fault->at.line});
    }
  }

  void addRow(CListCtrl& list, const std::string& name, const std::string& description,
              Macro macro) {
    list.InsertItem(-1, name);
    const int row = list.GetItemCount() - 1;
    list.SetItemText(row, 1, macro.project->title());
    list.SetItemText(row, 2, description);
    macros_.push_back(std::move(macro));
  }

  void enableButtons() {
    const int row = GetDlgItem<CListCtrl>(macros)->GetSelectionMark();
    // One that may not run yet can be allowed; a fault can only be looked at.
    const auto canRun = [](const Macro& macro) {
      return !macro.name.empty() || !macro.project->isOn();
    };
    enableItem(IDOK, row >= 0 && canRun(macros_[std::size_t(row)]));
    enableItem(edit, row >= 0);
  }

  void end(Answer answer) {
    const int row = GetDlgItem<CListCtrl>(macros)->GetSelectionMark();
    if (row < 0) return;
    chosen_ = std::size_t(row);
    // Without a procedure there is only something to read, or to allow.
    EndDialog(answer);
  }

  const WVBAApp& host_;
  std::vector<HostedProject*> projects_;
  std::vector<Macro> macros_;
  std::size_t chosen_ = 0;
};

}  // namespace

void ShowMacrosDialog(WVBAApp& host) {
  if (!host.needVBA()) return;
  host.keepTyped();
  offerMacros(host);
  MacrosDialog dialog(host);
  for (int answer = dialog.DoModal(); answer != IDCANCEL && answer != IDCLOSE;
       answer = dialog.DoModal()) {
    const Macro macro = dialog.chosen();
    if (answer == MacrosDialog::edits || (macro.name.empty() && macro.project->isOn())) {
      host.showInEditor(*macro.project, macro.module, macro.line);
    } else if (!macro.name.empty()) {
      host.worksOn(*macro.project, macro.module, macro.line);
      host.runForUser(*macro.project, macro.module, macro.name);
    } else if (macro.project->needPermission()) {
      // Now there are macros to choose from.
      continue;
    }
    return;
  }
}
