// Where web pages go, which pages of the drawing, and in which layout.

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CPresetManager.h"
#include "module/styles/Presets.h"
#include "module/web/ExportPresets.h"
#include "module/web/LinkProperties.h"
#include "module/web/ServerDialog.h"
#include "module/web/WHTMLExpDlgPropSheet.h"
#include "names/dialogs/WebExport.h"
#include "names/texts/web.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CFileDialog.h"

namespace web {

namespace {

// The rows of the list follow this table, and take() uses the selected row as an index into it.
// The table and the filling in showChoice() must therefore keep one order.
constexpr std::pair<Layout, TextId> layouts[] = {{Layout::table, texts::htmlLayout0},
                                                 {Layout::styles, texts::htmlLayout2},
                                                 {Layout::picture, texts::htmlLayout3}};

// The page keeps no values of its own: showChoice() copies the sheet's choice into the controls
// and take() copies them back. Whatever reads the choice or fills the controls again has to call
// take() first, or what was just entered is lost.
class GeneralPage : public WPropertyPage {
 public:
  explicit GeneralPage(WHTMLExpDlgPropSheet& sheet)
      : WPropertyPage(dialogs::webExport, texts::htmlGeneral), sheet_(sheet) {}

  // Leaving the page takes the entries over, before the base class has its say.
  bool OnKillActive() override {
    take();
    return WPropertyPage::OnKillActive();
  }

 protected:
  using enum dialogs::WebExport::Control;
  using Range = WebExport::Range;

  const MessageMap& GetMessageMap() const override {
    using Page = GeneralPage;
    static const auto map = [this] {
      MessageMapOf<Page> all(WPropertyPage::GetMessageMap());
      all.command(browse, &Page::OnBrowse)
          .command(server, &Page::OnServer)
          .command(savePreset, &Page::OnSavePreset)
          .command(deletePreset, &Page::OnDeletePreset)
          .control(CBN_SELCHANGE, preset, &Page::OnPreset);
      // Here all is the map being built, so the button of that name has to be qualified. These are
      // the buttons on which enableControls() or the range depends.
      for (const int control : {int(ownFolder), int(some), int(dialogs::WebExport::all),
                                int(current), int(selection), int(upload)})
        all.command(UINT(control), &Page::enableControls);
      return all;
    }();
    return map;
  }

  bool OnInitDialog() override {
    // Folders used before come first. The usual ones follow, unless they are already there.
    std::vector<std::string> known = recentTexts(Recent::folders);
    if (const WVGDoc* const document = GetActiveVGDoc()) {
      for (const std::filesystem::path& usual : usualFolders(*document))
        if (std::ranges::count(known, usual.string()) == 0) known.push_back(usual.string());
    }
    GetDlgItem<CComboBox>(folder)->SetStrings(known);
    // Comes before the list is filled, so that the list can contain it.
    addUsualPreset();
    listPresets();
    showChoice();
    return WPropertyPage::OnInitDialog();
  }

 private:
  void showChoice() {
    const WebExport& choice = sheet_.choice();
    const WHTMLExportSettings& settings = choice.all.settings;
    CComboBox& list = *GetDlgItem<CComboBox>(layoutList);
    // This runs again after a preset is applied, so rows from the time before must go.
    list.ResetContent();
    for (const auto& [layout, name] : layouts) {
      const int row = list.AddString(loadString(name));
      if (layout == settings.layout) list.SetCurSel(row);
    }
    SetDlgItemText(folder, choice.folder.string());
    CheckDlgButton(ownFolder, settings.hasFolderForEachPage);
    SetDlgItemText(pictureFolder, settings.pictureFolder);
    // Checks the button of the present range and clears the other three in the same pass.
    for (const Range range : {Range::all, Range::current, Range::selection, Range::some})
      CheckDlgButton(buttonOf(range), range == choice.range);
    SetDlgItemText(numbers, choice.numbers);
    CheckDlgButton(replace, choice.replaces);
    CheckDlgButton(open, choice.opensBrowser);
    CheckDlgButton(upload, choice.uploads);
    enableItem(selection, !choice.selection.empty());
    // With a single page, the current one and a part of the pages would mean the same as all.
    const bool hasPages = choice.all.pages.size() > 1;
    for (const int control : {int(current), int(some)}) enableItem(control, hasPages);
    // Stays last, as it reads the buttons that were set above.
    enableControls();
  }

  // A reference to the manager's own list, not a copy; it can change when presets are saved or
  // deleted.
  static const std::vector<Preset>& presets() {
    return CPresetManager::ofProgram().presets(exportPresetType);
  }

  void listPresets() {
    std::vector<std::string> names;
    for (const Preset& each : presets()) names.push_back(each.name);
    CComboBox& list = *GetDlgItem<CComboBox>(preset);
    list.SetStrings(names);
    // Without a match the row is -1. Then nothing is selected and the button for deleting is off.
    list.SetCurSel(
        list.FindStringExact(CPresetManager::ofProgram().GetCurrentPreset(exportPresetType)));
    enableItem(deletePreset, list.GetCurSel() >= 0);
  }

  void OnPreset() {
    const int row = GetDlgItem<CComboBox>(preset)->GetCurSel();
    WVGDoc* const document = GetActiveVGDoc();
    // The rows stand in the order of presets(), so the row is the index. A text that matches no
    // row gives -1 and is ignored.
    if (row < 0 || row >= int(presets().size()) || !document) return;
    // showChoice() below fills every control again, so entries not yet taken over would vanish.
    take();
    // Copied, so that applying it does not depend on the list staying as it is.
    const Preset chosen = presets()[std::size_t(row)];
    tools::report(CPresetManager::ofProgram().ApplyPreset(*document, exportPresetType, chosen));
    showChoice();
    listPresets();
    // take() has already dropped the preview for the old entries, but the choice may have changed
    // since through the preset.
    sheet_.forgetPreview();
  }

  void OnSavePreset() {
    WVGDoc* const document = GetActiveVGDoc();
    if (!document) return;
    // The entries have to be in the choice before it is saved.
    take();
    if (savePresentPreset(*document, exportPresetType)) listPresets();
  }

  void OnDeletePreset() {
    const std::string name = GetDlgItem<CComboBox>(preset)->GetWindowText();
    if (askAndDeletePreset(exportPresetType, name)) listPresets();
  }

  static int buttonOf(Range range) {
    // Indexed by the number of the range, so the buttons must stand in the order in which Range
    // names its values.
    constexpr int buttons[] = {dialogs::WebExport::all, current, selection, some};
    return buttons[int(range)];
  }

  void enableControls() {
    // With a folder for each page the common picture folder has no use, and take() stores it as
    // empty.
    enableItem(pictureFolder, !IsDlgButtonChecked(ownFolder));
    enableItem(numbers, IsDlgButtonChecked(some));
    enableItem(server, IsDlgButtonChecked(upload));
  }

  void take() {
    WebExport& choice = sheet_.choice();
    WHTMLExportSettings& settings = choice.all.settings;
    // Needs a selected row, which showChoice() provides when the layout is in the table.
    settings.layout = layouts[std::size_t(GetDlgItem<CComboBox>(layoutList)->GetCurSel())].first;
    settings.hasFolderForEachPage = IsDlgButtonChecked(ownFolder);
    // Blanks around the name and slashes at its end are removed: " img// " becomes "img", and "/"
    // becomes empty.
    std::string pictures(trimmed(GetDlgItemText(pictureFolder)));
    while (pictures.ends_with('/')) pictures.pop_back();
    settings.pictureFolder = settings.hasFolderForEachPage ? "" : pictures;
    choice.folder = std::string(trimmed(GetDlgItemText(folder)));
    for (const Range range : {Range::all, Range::current, Range::selection, Range::some}) {
      // If no button is checked the range stays as it was.
      if (IsDlgButtonChecked(buttonOf(range))) choice.range = range;
    }
    choice.numbers = GetDlgItemText(numbers);
    choice.replaces = IsDlgButtonChecked(replace);
    choice.opensBrowser = IsDlgButtonChecked(open);
    choice.uploads = IsDlgButtonChecked(upload);
    // A preview made from the earlier entries no longer fits.
    sheet_.forgetPreview();
  }

  void OnBrowse() {
    CFileDialog dialog(CFileDialog::For::choosingFolder, this);
    dialog.title = loadString(texts::htmlChooseFolder);
    dialog.folder = GetDlgItemText(folder);
    // Just the control is changed; the folder reaches the choice with the next take(). Cancelling
    // leaves the text alone.
    if (dialog.DoModal() == IDOK) SetDlgItemText(folder, dialog.GetPathName());
  }

  // Works directly on the choice, as the page has no controls for the server's data.
  void OnServer() { askForServer(sheet_.choice().server); }

  WHTMLExpDlgPropSheet& sheet_;
};

}  // namespace

// The page keeps a reference to the sheet, so the sheet must outlive it. The caller owns the page.
std::unique_ptr<CPropertyPage> makeGeneralPage(WHTMLExpDlgPropSheet& sheet) {
  return std::make_unique<GeneralPage>(sheet);
}

}  // namespace web
