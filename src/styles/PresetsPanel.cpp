// The panel with all presets, a kind at a time, as pictures of what they give.

#include "application/Mail.h"
#include "base/Strings.h"
#include "framework/WDrawDockPPage.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CPresetManager.h"
#include "module/frame/PropertyFields.h"
#include "module/styles/DragOntoObject.h"
#include "module/styles/Presets.h"
#include "module/styles/Styles.h"
#include "names/commands.h"
#include "names/dialogs/Presets.h"
#include "names/texts/operations.h"
#include "names/texts/styles.h"
#include "surface/Icons.h"
#include "tools/base/Creation.h"
#include "windows/HeldButtons.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListCtrl.h"
#include "windows/menus/CMenu.h"

namespace {

constexpr GUID presetsPanel = "a109b616-b15d-42d4-ad39-382ecc776d95"_guid;
constexpr PixelSize largePicture{64, 36};
constexpr PixelSize smallPicture{32, 20};

// The combo box gives the kind, the manager gives its presets, and the data of each list item
// holds the place of its preset among them. Refresh fills the list anew when kind or files differ
// from type_ and files_, and then sets the buttons. A preset reaches the drawing through
// ApplySelectedPreset, or through drag_ when it is let go on an object.
class WDrawPresetMgrDocker : public WDrawDockPPage {
 public:
  WDrawPresetMgrDocker() : WDrawDockPPage(dialogs::presets) {}

 protected:
  using enum dialogs::Presets::Control;

  const MessageMap& GetMessageMap() const override {
    using Panel = WDrawPresetMgrDocker;
    // Built once and shared by all panels of this class. The mouse messages go to drag_, and a
    // lost capture ends the drag, since the release of the button may then never arrive here.
    static const auto map = MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
                                .control(CBN_SELCHANGE, kind, &Panel::OnKind)
                                .notify(LVN_ITEMCHANGED, list, &Panel::OnChoice)
                                .notify(LVN_CLICK, list, &Panel::OnClick)
                                .notify(LVN_DBLCLK, list, &Panel::OnDoubleClick)
                                .notify(LVN_BEGINDRAG, list, &Panel::OnDrag)
                                .message(WM_MOUSEMOVE, &Panel::OnMouseMove)
                                .message(WM_LBUTTONUP, &Panel::OnLetGo)
                                .message(WM_CAPTURECHANGED, [](Panel& panel) { panel.drag_.end(); })
                                .command(apply, &Panel::ApplySelectedPreset)
                                .command(atOnce, &Panel::UpdateButtons)
                                .command(save, &Panel::OnSave)
                                .command(remove, &Panel::OnDelete)
                                .command(dialogs::Presets::options, &Panel::OnOptions);
    return map;
  }

  bool OnInitDialog() override {
    std::vector<std::string> names;
    // The names keep the order of kinds(), because shown() takes the row of the combo box as an
    // index into it.
    for (const PresetKind& each : manager().kinds()) names.push_back(loadString(each.caption));
    GetDlgItem<CComboBox>(kind)->SetStrings(names);
    GetDlgItem<CComboBox>(kind)->SetCurSel(0);
    for (const auto& [button, icon, tip] : {std::tuple(int(save), "list-add", texts::presetSaveTip),
                                            {int(remove), "edit-delete", texts::presetDeleteTip}}) {
      GetDlgItem<CButton>(button)->SetIcon(icon);
      GetDlgItem(button)->SetToolTip(loadString(tip));
    }
    GetDlgItem<CButton>(dialogs::Presets::options)->SetIcon("overflow-menu");
    return WDrawDockPPage::OnInitDialog();
  }

  void Refresh() override {
    const std::vector<Preset>& presets = manager().presets(shown().type);
    // Compares paths in their order, so an added, removed or moved preset fills the list anew. An
    // unchanged list is left alone and keeps what is selected in it. New content in an old file
    // goes unnoticed here.
    const bool isSame =
        type_ == shown().type && std::ranges::equal(presets, files_, {}, &Preset::file);
    if (!isSame) FillList(presets);
    UpdateButtons();
  }

 private:
  static CPresetManager& manager() { return CPresetManager::ofProgram(); }
  const PresetKind& shown() const {
    // Without a selected row GetCurSel gives -1, which becomes 0, the first kind. There must be at
    // least one kind.
    return manager().kinds()[std::size_t(std::max(0, GetDlgItem<CComboBox>(kind)->GetCurSel()))];
  }
  CListCtrl& icons() const { return *GetDlgItem<CListCtrl>(list); }

  /// Damaged ones are left out.
  void FillList(const std::vector<Preset>& presets) {
    type_ = shown().type;
    files_.clear();
    icons().DeleteAllItems();
    for (const Preset& preset : presets) {
      // Comes before the test of the picture, so that files_ has the same places as the manager's
      // list even when a preset gets no item.
      files_.push_back(preset.file);
      // A kind without a picture function shows one common icon for all its presets.
      const CBitmap picture = shown().picture ? shown().picture(preset.file, size_)
                                              : surface::icon("favorites", size_.height);
      if (!picture) continue;
      const int item = icons().InsertItem(-1, preset.name);
      icons().SetItemBitmap(item, picture);
      // With three presets of which the second is damaged, items 0 and 1 carry the places 0 and 2.
      icons().SetItemData(item, files_.size() - 1);
    }
  }

  std::size_t placeOf(int item) const { return std::size_t(icons().GetItemData(item).number()); }
  // The test against the size covers a list that has become shorter since it was last filled. The
  // pointer leads into the manager's list, so callers copy what they need before that list can
  // change.
  const Preset* chosen() const {
    const int item = icons().GetSelectionMark();
    const std::vector<Preset>& presets = manager().presets(shown().type);
    return item >= 0 && placeOf(item) < presets.size() ? &presets[placeOf(item)] : nullptr;
  }

  void UpdateButtons() {
    const Preset* const preset = chosen();
    const bool isPossible = GetActiveVGDocIfIdle() && shown().canApply();
    // Also "at once", for the same preset on the next object.
    enableItem(apply, preset && isPossible);
    // OnSave and OnDelete take a document and a chosen preset for granted, so the conditions for
    // these two buttons must not become looser.
    enableItem(save, GetActiveVGDocIfIdle() && shown().present);
    enableItem(remove, preset && preset->isOwn);
  }

  void OnKind() { Refresh(); }

  void OnChoice() {
    UpdateButtons();
    // What is pressed may be meant for another object than the selected one.
    if (!isButtonHeld() && IsDlgButtonChecked(atOnce)) ApplySelectedPreset();
  }
  // Comes after the button is let go, so a press that turns into a drag does not change the
  // selected object first. It also applies a preset that was already chosen, for which OnChoice
  // gets no change.
  void OnClick() {
    if (IsDlgButtonChecked(atOnce)) ApplySelectedPreset();
  }
  void OnDoubleClick() {
    // With "at once" the clicks have already applied the preset.
    if (!IsDlgButtonChecked(atOnce)) ApplySelectedPreset();
  }

  void ApplySelectedPreset() {
    WVGDoc* const document = GetActiveVGDocIfIdle();
    const Preset* const preset = chosen();
    // Tested again, because clicks and double clicks come here whatever the state of the button
    // is.
    if (!document || !preset || !shown().canApply()) return;
    tools::report(manager().ApplyPreset(*document, shown().type, Preset(*preset)));
  }

  void OnDrag() {
    if (!chosen()) return;
    // Kind and preset are copied, since the panel may show another kind or a new list by the time
    // the object is hit.
    const auto give = [type = shown().type, preset = *chosen()](WVGDoc& document,
                                                                WNodeHandle object) {
      // The object is selected first, so that canApply and ApplyPreset meet it as the selection.
      // The kind is found by its type and not by shown(), which follows the combo box.
      selection::choose(document, {object});
      tools::report(manager().find(type)->canApply() ? manager().ApplyPreset(document, type, preset)
                                                     : document::refused(texts::operationNoObject));
    };
    drag_.begin(give, shown().isForShapes);
  }
  void OnMouseMove(WPARAM, LPARAM at) { drag_.move(at.point()); }
  void OnLetGo(WPARAM, LPARAM at) { drag_.letGo(at.point()); }

  void OnSave() {
    savePresentPreset(*GetActiveVGDoc(), shown().type);
    // One in the place of another has the same name, but looks different.
    files_.clear();
    Refresh();
  }

  void OnDelete() {
    // The list to which the name belongs goes first.
    const std::string name = chosen()->name;
    // The answer is not needed: Refresh sees from the files whether the preset is gone.
    askAndDeletePreset(shown().type, name);
    Refresh();
  }

  void OnOptions() {
    // Starts at 1, as 0 stands for a menu that is closed without a choice; the switch then does
    // nothing.
    enum : UINT { large = 1, small, send };
    CMenu menu;
    menu.AppendMenu(large, loadString(texts::presetLarge)).checked = size_ == largePicture;
    menu.AppendMenu(small, loadString(texts::presetSmall)).checked = size_ == smallPicture;
    menu.AppendSeparator();
    menu.AppendMenu(send, loadString(texts::presetSend), "mail-send").enabled =
        chosen() && isMailAvailable();
    const PixelRect button = GetDlgItem(dialogs::Presets::options)->GetWindowRect();
    const UINT chosenEntry = menu.choose(*this, {button.left, button.bottom});
    switch (chosenEntry) {
      case large:
      case small:
        size_ = chosenEntry == large ? largePicture : smallPicture;
        // Refresh would find the same files and keep the pictures in their old size.
        FillList(manager().presets(shown().type));
        break;
      case send: {
        std::vector<std::filesystem::path> files;
        // Sends all selected items, while chosen() gives a single one.
        for (const int item : icons().selectedItems()) files.push_back(files_[placeOf(item)]);
        tools::report(SendMailWithAttachments(loadString(texts::presetList), files));
        break;
      }
    }
  }

  int type_ = 0;
  // The files of the last filling, damaged ones included, in the order of the manager's list.
  // Clearing it forces a new filling if there are presets.
  std::vector<std::filesystem::path> files_;
  PixelSize size_ = largePicture;
  DragOntoObject drag_{*this};
};

}  // namespace

void registerPresetsPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = presetsPanel,
                        .make = framework::panel<WDrawPresetMgrDocker>(),
                        .command = cmd::presets});
}
