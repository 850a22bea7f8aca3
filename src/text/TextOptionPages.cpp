// How text is edited and shown.

#include <cmath>

#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "module/frame/PreferencePage.h"
#include "module/frame/SwitchRows.h"
#include "module/text/TextCommands.h"
#include "names/commands.h"
#include "names/dialogs/FontsPage.h"
#include "names/dialogs/ParagraphPage.h"
#include "names/dialogs/TextPage.h"
#include "names/texts/options.h"
#include "windows/controls/CComboBox.h"

namespace {

// Builds three pages of the options: one for text in general, one for paragraphs and one for
// fonts. Plain switches and numbers are handed to PreferencePage as a control with the getter and
// setter of its preference. What does not fit that scheme, such as lists and the table of marks,
// is filled in OnInitDialog and stored in OnOK, before the base class gets its turn. The pages are
// registered under numbers, and the command at the end opens the options at the text page.
constexpr SwitchRows::Switch allMarks[] = {
    {texts::markParagraphEnds, &WPrefsApp::GetDisplayHardReturns,
     &WPrefsApp::SetDisplayHardReturns},
    {texts::markLineBreaks, &WPrefsApp::GetDisplaySoftReturns, &WPrefsApp::SetDisplaySoftReturns},
    {texts::markTabs, &WPrefsApp::GetDisplayTabs, &WPrefsApp::SetDisplayTabs},
    {texts::markSpaces, &WPrefsApp::GetDisplaySpaces, &WPrefsApp::SetDisplaySpaces},
    {texts::markHyphens, &WPrefsApp::GetDisplayOptionalHyphen,
     &WPrefsApp::SetDisplayOptionalHyphen},
    {texts::markHardSpaces, &WPrefsApp::GetDisplayNonBreakingSpace,
     &WPrefsApp::SetDisplayNonBreakingSpace},
    {texts::markThinSpaces, &WPrefsApp::GetDisplayQuarterSpace, &WPrefsApp::SetDisplayQuarterSpace},
    {texts::markEnSpaces, &WPrefsApp::GetDisplayEnSpace, &WPrefsApp::SetDisplayEnSpace},
    {texts::markEmSpaces, &WPrefsApp::GetDisplayEmSpace, &WPrefsApp::SetDisplayEmSpace},
    {texts::markColumnBreaks, &WPrefsApp::GetDisplayColumnBreak, &WPrefsApp::SetDisplayColumnBreak},
};

// The place in this array is also the place in the list of units, and OnOK turns the chosen place
// back into a unit through it: place 3 is Unit::cicero. The list must therefore keep this order.
constexpr Unit textUnits[] = {Unit::point,  Unit::pica,       Unit::didot,
                              Unit::cicero, Unit::millimetre, Unit::inch};

class WPageTextOptions : public PreferencePage {
  using enum dialogs::TextPage::Control;

 public:
  WPageTextOptions()
      : PreferencePage(
            dialogs::textPage,
            {{onScreen, &WPrefsApp::GetEditTextOnScreen, &WPrefsApp::SetEditTextOnScreen},
             {dragAndDrop, &WPrefsApp::GetAllowDragAndDropText,
              &WPrefsApp::SetAllowDragAndDropText},
             {handles, &WPrefsApp::GetShowSelHandlesWhileEditing,
              &WPrefsApp::SetShowSelHandlesWhileEditing},
             {keyboard, &WPrefsApp::GetAutoKeyboardSwitching,
              &WPrefsApp::SetAutoKeyboardSwitching}},
            {{increment,
              &WPrefsApp::GetFontSizeIncrement,
              &WPrefsApp::SetFontSizeIncrement,
              {1, 100}},
             {lettersShown,
              &WPrefsApp::GetMaxCharsToShowForKern,
              &WPrefsApp::SetMaxCharsToShowForKern,
              {1, 1000}}}) {}

 protected:
  bool OnInitDialog() override {
    CComboBox& choice = *GetDlgItem<CComboBox>(unit);
    for (const Unit each : textUnits) {
      const int place = choice.AddString(units::name(each, units::Form::full));
      // If the preference holds a unit that is not in the array, nothing is chosen here; OnOK then
      // gets a negative place and leaves the preference alone.
      if (each == g_pVGApp->GetAppPrefs().GetDefaultTextUnit()) choice.SetCurSel(place);
    }
    // This number belongs to the drawing and not to the application, so it cannot go through the
    // table in the constructor.
    GetDlgItem<WNumbox>(fewestLetters)
        ->Initialize({.range = {0, 1000}, .unit = Unit::integer}, ofDrawing().GetMinCharsToBreak());
    marks_ = SwitchRows::show(*GetDlgItem<CRowsCtrl>(marks), texts::marksShown, allMarks);
    return PreferencePage::OnInitDialog();
  }

  void OnOK() override {
    const int chosen = GetDlgItem<CComboBox>(unit)->GetCurSel();
    if (chosen >= 0) g_pVGApp->GetAppPrefs().SetDefaultTextUnit(textUnits[chosen]);
    // Rounded, since a plain cast would cut a value such as 4.9999 down to 4.
    ofDrawing().SetMinCharsToBreak(
        int(std::lround(GetDlgItem<WNumbox>(fewestLetters)->GetValue())));
    marks_->store();
    PreferencePage::OnOK();
  }

 private:
  /// Without a drawing those of new ones.
  static WPrefsDoc& ofDrawing() {
    // Looked up on each call and returned by reference, so the setter in OnOK writes to the
    // drawing that is active at that moment.
    WVGDoc* const document = GetActiveVGDoc();
    return document ? *document->GetDocPrefs() : g_pVGApp->GetDefaultDocPrefs();
  }

  // Made in OnInitDialog and null until then; OnOK relies on it.
  std::shared_ptr<SwitchRows> marks_;
};

class WPageParaTextOptions : public PreferencePage {
  using enum dialogs::ParagraphPage::Control;

 public:
  WPageParaTextOptions()
      : PreferencePage(
            dialogs::paragraphPage,
            {{frames, &WPrefsApp::GetShowTextFramesOption, &WPrefsApp::SetShowTextFramesOption},
             {links, &WPrefsApp::GetShowFrameLinking, &WPrefsApp::SetShowFrameLinking},
             {growing, &WPrefsApp::GetExpandShrinkTxtFrame, &WPrefsApp::SetExpandShrinkTxtFrame},
             {forWeb, &WPrefsApp::GetAutoHTMLText, &WPrefsApp::SetAutoHTMLText}}) {}

 protected:
  bool OnInitDialog() override {
    CComboBox& choice = *GetDlgItem<CComboBox>(range);
    // In the order of their numbers.
    for (const TextId each :
         {texts::formatsThisFrame, texts::formatsFollowingFrames, texts::formatsAllFrames}) {
      // The place in the list is the number that is stored: 0 for this frame, 1 for the following
      // ones, 2 for all.
      choice.AddString(loadString(each));
    }
    choice.SetCurSel(g_pVGApp->GetAppPrefs().GetFormattingRange());
    return PreferencePage::OnInitDialog();
  }

  void OnOK() override {
    g_pVGApp->GetAppPrefs().SetFormattingRange(GetDlgItem<CComboBox>(range)->GetCurSel());
    PreferencePage::OnOK();
  }
};

// One switch is all there is, so the base class needs no help from overrides.
class WPageFontOptions : public PreferencePage {
 public:
  WPageFontOptions()
      : PreferencePage(dialogs::fontsPage,
                       {{dialogs::FontsPage::samples, &WPrefsApp::GetShowRollupFontSample,
                         &WPrefsApp::SetShowRollupFontSample}}) {}
};

// Of the options.
constexpr int textPage = 12, paragraphPage = 13;

// The page is made only when `make` is called, not when it is registered, and it needs a
// constructor without arguments.
template <class Page>
void add(int number, int parent, TextId caption) {
  registerOptionPage({.number = number, .parent = parent, .caption = caption, .make = [] {
                        return std::make_unique<Page>();
                      }});
}

}  // namespace

void registerTextOptionPages() {
  // The two other pages name this one as their parent, and its number is the one that the command
  // below opens.
  add<WPageTextOptions>(textPage, optionsOf::workspace, texts::textOptionsPage);
  add<WPageParaTextOptions>(paragraphPage, textPage, texts::paragraphOptionsPage);
  add<WPageFontOptions>(optionsOf::fonts, textPage, texts::fontsOptionsPage);
}

void addTextOptionsCommand(AppCommands& map) {
  map.command(cmd::textOptions, [](WVGApp&) { ShowOptionsSheet(textPage); });
}
