// How the active drawing becomes a web page.

#include "base/Folders.h"
#include "base/IniFile.h"
#include "module/docview/WVGDoc.h"
#include "module/options/DrawingPreferencePage.h"
#include "module/options/Pages.h"
#include "module/selection/text/LinkColour.h"
#include "names/commands.h"
#include "names/dialogs/WebColoursPage.h"
#include "names/dialogs/WebImagesPage.h"
#include "names/dialogs/WebLayoutPage.h"
#include "names/dialogs/WebTextPage.h"
#include "panels/ColourComboBox.h"
#include "tools/base/Creation.h"
#include "windows/CWinApp.h"
#include "windows/controls/CComboBox.h"

namespace {

// The table of switches goes to the base class. The image format and the three preset lists don't
// fit into it, so OnInitDialog and OnOK carry these between document and controls themselves.
class WSHEXImagePage : public DrawingPreferencePage {
  using enum dialogs::WebImagesPage::Control;

 public:
  WSHEXImagePage()
      : DrawingPreferencePage(
            dialogs::webImagesPage,
            {{distinct, &WPrefsDoc::GetKeepBitmapsDistict, &WPrefsDoc::SetKeepBitmapsDistict},
             {resampled, &WPrefsDoc::GetResampleBitmaps, &WPrefsDoc::SetResampleBitmaps},
             {mapInPage, &WPrefsDoc::GetCSIM, &WPrefsDoc::SetCSIM},
             {mapOnServer, &WPrefsDoc::GetSSIM, &WPrefsDoc::SetSSIM},
             {cern, &WPrefsDoc::GetSSIMIsCERN, &WPrefsDoc::SetSSIMIsCERN, ncsa},
             {smooth, &WPrefsDoc::GetAntiAlias, &WPrefsDoc::SetAntiAlias}}) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    // Built once, at the first call, and shared by all pages of this class. Both buttons lead to
    // the same method because it works out every dependent control afresh.
    static const auto map = MessageMapOf<WSHEXImagePage>(DrawingPreferencePage::GetMessageMap())
                                .command(distinct, &WSHEXImagePage::enableControls)
                                .command(mapOnServer, &WSHEXImagePage::enableControls);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = DrawingPreferencePage::OnInitDialog();
    const WPrefsDoc& preferences = GetActiveVGDoc()->version().preferences();
    // Until the user has chosen here, pages have what suits drawings best.
    const bool hasChosen = !preferences.GetPNGDlgData().empty();
    // In the order of their numbers.
    CheckRadioButton(jpeg, png, hasChosen ? jpeg + preferences.GetImageType() : png);
    // This sets just the button; the document's preference stays as it is until OnOK.
    if (!hasChosen) CheckDlgButton(smooth, true);
    fill(jpegPreset, {"JPEG"}, preferences.GetJPEGDlgData());
    fill(gifPreset, {"GIF"}, preferences.GetGIFDlgData());
    fill(pngPreset, {"PNG8", "PNG24"}, preferences.GetPNGDlgData());
    // Reads the check marks of distinct and mapOnServer, so it has to come after they have been
    // set.
    enableControls();
    return focusToFirst;
  }

  void OnOK() override {
    DrawingPreferencePage::OnOK();
    WPrefsDoc& preferences = *GetActiveVGDoc()->GetDocPrefs();
    // The type is stored as the distance from the first button, the reverse of jpeg +
    // GetImageType() in OnInitDialog. The numbers of the buttons from jpeg to png must therefore
    // stay consecutive and in this order.
    preferences.SetImageType(GetCheckedRadioButton(jpeg, png) - jpeg);
    const auto chosen = [this](int list) { return GetDlgItem<CComboBox>(list)->GetWindowText(); };
    preferences.SetJPEGDlgData(chosen(jpegPreset));
    preferences.SetGIFDlgData(chosen(gifPreset));
    // A stored PNG preset is also what OnInitDialog takes as the sign that the user has chosen
    // here before.
    preferences.SetPNGDlgData(chosen(pngPreset));
  }

 private:
  void fill(int list, std::initializer_list<const char*> sections, const std::string& chosen) {
    const IniFile presets(folders::find("FUIPRESETS.INI"));
    CComboBox& names = *GetDlgItem<CComboBox>(list);
    for (const char* const section : sections) {
      for (const std::string& name : presets.keys(section)) {
        // These two keys stand among the presets but are not offered as names.
        if (name != "NumPresets" && name != "NubixDefaultID_10900") names.AddString(name);
      }
    }
    // FindStringExact gives -1 when the name is not in the list. With 5 names, min(0, 4) is 0, so
    // max(-1, 0) picks the first, while a name found at 3 stays 3. In an empty list min(0, -1) is
    // -1, which selects nothing.
    names.SetCurSel(std::max(names.FindStringExact(chosen), std::min(0, names.GetCount() - 1)));
    enableItem(list, names.GetCount() > 0);
  }

  void enableControls() {
    // Runs at the start and after each click on one of the two buttons, so it must set both
    // states, enabled and disabled.
    enableItem(resampled, IsDlgButtonChecked(distinct));
    for (const int button : {cern, ncsa}) enableItem(button, IsDlgButtonChecked(mapOnServer));
  }
};

// Colours that the user picks are kept in colours_ and reach the document in OnOK. The rows drive
// everything: message map, filling, choosing and storing.
class WSHEXColorPage : public DrawingPreferencePage {
  using enum dialogs::WebColoursPage::Control;

 public:
  WSHEXColorPage()
      : DrawingPreferencePage(
            dialogs::webColoursPage,
            {{underlined, &WPrefsDoc::GetUnderlineLink, &WPrefsDoc::SetUnderlineLink},
             {hasNormal, &WPrefsDoc::GetSetNormalLinkColor, &WPrefsDoc::SetSetNormalLinkColor},
             {hasActive, &WPrefsDoc::GetSetActiveLinkColor, &WPrefsDoc::SetSetActiveLinkColor},
             {hasVisited, &WPrefsDoc::GetSetVisitedLinkColor,
              &WPrefsDoc::SetSetVisitedLinkColor}}) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    // The map is built once and outlives the page that built it. The handlers therefore get their
    // page as an argument instead of capturing this, and the captured row stays valid because rows
    // is static.
    static const auto map = [this] {
      MessageMapOf<WSHEXColorPage> map(DrawingPreferencePage::GetMessageMap());
      for (const Row& row : rows) {
        map.control(CBN_DROPDOWN, row.control, [&row](WSHEXColorPage& page) { page.choose(row); });
      }
      return map;
    }();
    return map;
  }

  bool OnInitDialog() override {
    const WPrefsDoc& preferences = GetActiveVGDoc()->version().preferences();
    for (const Row& row : rows) {
      colours_[row.control] = (preferences.*row.get)();
      box(row).show(colours_[row.control]);
    }
    return DrawingPreferencePage::OnInitDialog();
  }

  void OnOK() override {
    WPrefsDoc& preferences = *GetActiveVGDoc()->GetDocPrefs();
    // Has to be taken before the setters below run, as followLinkColour needs the colour that
    // links had until now.
    const auto before = linkColourOf(preferences);
    for (const Row& row : rows) (preferences.*row.set)(colours_[row.control]);
    // The base class stores the switches, among them whether links have a colour of their own, so
    // it comes before followLinkColour looks at the document.
    DrawingPreferencePage::OnOK();
    tools::report(followLinkColour(*GetActiveVGDoc(), before));
  }

 private:
  // Pointers to members let one loop read and write all three colours; control is also the key in
  // colours_.
  struct Row {
    int control;
    colour::Colour (WPrefsDoc::*get)() const;
    bool (WPrefsDoc::*set)(const colour::Colour&);
  };
  static constexpr Row rows[] = {
      {normal, &WPrefsDoc::GetNormalLinkColor, &WPrefsDoc::SetNormalLinkColor},
      {active, &WPrefsDoc::GetActiveLinkColor, &WPrefsDoc::SetActiveLinkColor},
      {visited, &WPrefsDoc::GetVisitedLinkColor, &WPrefsDoc::SetVisitedLinkColor}};

  panels::ColourComboBox box(const Row& row) {
    return {*GetDlgItem<CComboBox>(row.control), false};
  }
  // Called when the list drops down. If nothing is chosen, colours_ and the box keep the earlier
  // colour.
  void choose(const Row& row) {
    panels::ColourComboBox shown = box(row);
    shown.show(colours_[row.control]);
    if (const auto chosen = shown.choose()) shown.show(colours_[row.control] = *chosen);
  }

  // By number of the control. OnInitDialog makes an entry for each row, and a page left without
  // OnOK leaves the document's colours alone.
  std::map<int, colour::Colour> colours_;
};

}  // namespace

bool options::canPublish() {
  CommandHandlerInfo handler;
  // Given a CommandHandlerInfo, OnCmdMsg merely looks for a handler and does not run it, so asking
  // publishes nothing. The document is tested first, and without one the main window is not asked.
  return GetActiveVGDoc() &&
         AfxGetMainWnd()->OnCmdMsg(cmd::publishAsWebPage, CN_COMMAND, nullptr, &handler);
}

options::Page options::makeWebLayoutPage() {
  using enum dialogs::WebLayoutPage::Control;
  // All three numbers share these bounds. The page has no switches and no behaviour of its own, so
  // the base class with a table is enough.
  constexpr units::Range range{0, 100};
  return std::make_unique<DrawingPreferencePage>(
      dialogs::webLayoutPage, std::vector<DrawingPreferencePage::Switch>(),
      std::vector<DrawingPreferencePage::Number>{
          {tolerance, &WPrefsDoc::GetPositionTolerence, &WPrefsDoc::SetPositionTolerence, range},
          {imageSpace, &WPrefsDoc::GetImageSplitWhiteSpace, &WPrefsDoc::SetImageSplitWhiteSpace,
           range},
          {space, &WPrefsDoc::GetPositionWhiteSpace, &WPrefsDoc::SetPositionWhiteSpace, range}});
}

options::Page options::makeWebTextPage() {
  using enum dialogs::WebTextPage::Control;
  // A single switch needs no class of its own. Its last entry names a second control, asText, as
  // cern does with ncsa on the images page.
  return std::make_unique<DrawingPreferencePage>(
      dialogs::webTextPage,
      std::vector<DrawingPreferencePage::Switch>{
          {asGraphics, &WPrefsDoc::GetTextAsGraphics, &WPrefsDoc::SetTextAsGraphics, asText}});
}

options::Page options::makeWebImagesPage() {
  return std::make_unique<WSHEXImagePage>();
}

options::Page options::makeWebColoursPage() {
  return std::make_unique<WSHEXColorPage>();
}
