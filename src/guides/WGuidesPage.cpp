/*
 * Lets the user set whether guidelines show and snap, and the colours of own and preset ones. The
 * ticks stay in their controls and the colours in own_ and preset_, until write() takes both to
 * the drawing. A change sets isChanged_ and runs write() as a trial; leaving the page ends that
 * trial, and coming back starts it anew. OnOK() ends it and writes for good.
 */
#include "module/guides/WGuidesPage.h"

#include "module/docview/GuidelineCommands.h"
#include "module/docview/WVGDoc.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"

using enum dialogs::GuidesPage::Control;

WGuidesPage::WGuidesPage(WVGDoc& document)
    : CPropertyPage(dialogs::guidesPage),
      document_(document),
      own_(document.GetDocPrefs()->GetDefaultGuidelineColor()),
      preset_(document.GetDocPrefs()->GetDefaultPresetGuidelineColor()),
      shown_(document) {}

const MessageMap& WGuidesPage::GetMessageMap() const {
  static const auto map = MessageMapOf<WGuidesPage>(CPropertyPage::GetMessageMap())
                              .command(showGuides, &WGuidesPage::OnChange)
                              .command(snapToGuides, &WGuidesPage::OnChange)
                              .command(guideColour, &WGuidesPage::OnColour)
                              .command(presetColour, &WGuidesPage::OnColour);
  return map;
}

// Gives a reference, so that OnColour() can store the chosen colour through it. A button other
// than guideColour counts as presetColour.
colour::Colour& WGuidesPage::colourOf(UINT button) {
  return button == guideColour ? own_ : preset_;
}

bool WGuidesPage::OnInitDialog() {
  CheckDlgButton(showGuides, document_.GetDocPrefs()->GetGuideVisible());
  CheckDlgButton(snapToGuides, document_.GetDocPrefs()->GetSnapToGuide());
  for (const int button : {int(guideColour), int(presetColour)}) {
    GetDlgItem<CButton>(button)->SetBitmap(swatches::ofColour(colourOf(UINT(button))));
  }
  return CPropertyPage::OnInitDialog();
}

bool WGuidesPage::OnSetActive() {
  if (isChanged_) OnChange();
  return CPropertyPage::OnSetActive();
}

bool WGuidesPage::OnKillActive() {
  // Other pages write into the drawing as it is.
  shown_.end();
  return CPropertyPage::OnKillActive();
}

void WGuidesPage::OnChange() {
  isChanged_ = true;
  SetModified();
  shown_.show([this](WVGDoc&) { write(); });
}

void WGuidesPage::OnColour(UINT button) {
  ColourDialog dialog(colourOf(button));
  // Cancel leaves the colour, the button and isChanged_ as they were.
  if (dialog.DoModal() != IDOK) return;
  colourOf(button) = dialog.colour;
  GetDlgItem<CButton>(int(button))->SetBitmap(swatches::ofColour(dialog.colour));
  OnChange();
}

void WGuidesPage::write() {
  // Reads the tick at the moment of the call, so the controls must exist.
  const auto set = [this](GuidelineCommand on, GuidelineCommand off, int tick) {
    tools::report(ExecuteGuidelineCommand(document_, IsDlgButtonChecked(tick) ? on : off));
  };
  set(GuidelineCommand::show, GuidelineCommand::hide, showGuides);
  set(GuidelineCommand::snapOn, GuidelineCommand::snapOff, snapToGuides);
  tools::report(SetGuidelineColours(document_, own_, preset_));
}

void WGuidesPage::OnOK() {
  shown_.end();
  // The exchange clears the flag, so another OK without a change in between writes nothing.
  if (std::exchange(isChanged_, false)) write();
  CPropertyPage::OnOK();
}
