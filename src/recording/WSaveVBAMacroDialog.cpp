/*
 * Lets the user name a macro and pick its project before recording starts. The project list and
 * projects_ are filled side by side, so a row of the one is an index into the other. A change of
 * project may bring a new proposal for the name, and OK closes the dialog only after the target
 * has started the macro.
 */
#include "module/recording/WSaveVBAMacroDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/WVBAApp.h"
#include "names/texts/recording.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"

using enum dialogs::RecordMacro::Control;
using macros::HostedProject;

const MessageMap& WSaveVBAMacroDialog::GetMessageMap() const {
  static const auto map =
      MessageMapOf<WSaveVBAMacroDialog>(WTrackingDlg::GetMessageMap())
          .control(CBN_SELCHANGE, place, &WSaveVBAMacroDialog::OnSelChangeProject);
  return map;
}

bool WSaveVBAMacroDialog::OnInitDialog() {
  auto* const places = GetDlgItem<CComboBox>(place);
  const WVGDoc* const active = GetActiveVGDoc();
  int preset = -1;
  for (HostedProject* const project : WVBAApp::instance().projects()) {
    // Where macros are switched off, the new one could not be run either.
    if (project->isLocked() || !project->isOn()) continue;
    const auto* const ofDrawing = dynamic_cast<macros::DocumentProject*>(project);
    // The first usable project is the preset until that of the active drawing turns up. If that
    // one comes third, preset goes from -1 to 0 and then to 2. It stays -1 when no project is
    // usable.
    if (preset < 0 || (ofDrawing && &ofDrawing->document() == active))
      preset = int(projects_.size());
    projects_.push_back(project);
    places->AddString(project->title());
  }
  places->SetCurSel(preset);
  // Called by hand, so that OK and the first proposal fit the preset.
  OnSelChangeProject();
  return WTrackingDlg::OnInitDialog();
}

HostedProject* WSaveVBAMacroDialog::chosen() const {
  const int place = GetDlgItem<CComboBox>(dialogs::RecordMacro::place)->GetCurSel();
  return place < 0 ? nullptr : projects_[std::size_t(place)];
}

void WSaveVBAMacroDialog::OnSelChangeProject() {
  const HostedProject* const project = chosen();
  enableItem(IDOK, project != nullptr);
  // On the first call an empty field equals the empty proposed_ and is filled. Later a name the
  // user typed differs from it and stays.
  if (!project || GetDlgItemText(name) != proposed_) return;
  proposed_ = RecordingTarget::SuggestMacroName(*project);
  SetDlgItemText(name, proposed_);
}

void WSaveVBAMacroDialog::askAgain(const std::string& why) {
  ShowWarningText(why);
  CEdit& field = *GetDlgItem<CEdit>(name);
  field.SetFocus();
  field.SelectAll();
}

void WSaveVBAMacroDialog::OnOK() {
  HostedProject* const project = chosen();
  if (!project) return;
  const std::string macro = GetDlgItemText(name);
  description_ = GetDlgItemText(dialogs::RecordMacro::description);
  // Each failed check returns before the base class closes the dialog, so another name can be
  // tried.
  if (!RecordingTarget::IsValidMacroName(*project, macro))
    return askAgain(loadString(texts::recordingBadName));
  if (RecordingTarget::MacroExists(*project, macro))
    return askAgain(filled(loadString(texts::recordingNameTaken), {trimmed(macro)}));
  if (!target_.StartMacro(*project, macro, description_))
    return ShowWarningText(loadString(texts::recordingNotStarted));
  WTrackingDlg::OnOK();
}
