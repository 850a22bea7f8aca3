// The panel in which the user hides colours of a bitmap.

#include "base/Files.h"
#include "base/Folders.h"
#include "base/IniFile.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/ColourMasks.h"
#include "document/PictureLinks.h"
#include "document/operations/BitmapMask.h"
#include "framework/Commands.h"
#include "framework/WDrawDockPPage.h"
#include "module/app/WVGApp.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/ColourPicking.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "names/dialogs/ColourMask.h"
#include "names/texts/bitmap-pixels.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/CSliderCtrl.h"
#include "windows/dialogs/CFileDialog.h"
#include "windows/menus/CMenu.h"

namespace {

using raster::ColourMask;

constexpr const char* maskFiles = "*.ini";
constexpr std::uint64_t largestMaskFile = 1 << 20;

/// What the user has set stays when he closes the panel.
struct Chosen {
  ColourMask mask;
  // The bitmap that the panel last followed. Refresh compares it with the selection to notice
  // another one.
  WNodeHandle bitmap;
};
Chosen& chosen() {
  static Chosen state;
  return state;
}

// The controls show what chosen() holds, and the handlers write straight into it. The drawing
// itself changes only through log, when the mask is applied or removed.
class WBitmapEffDockWnd : public WDrawDockPPage {
 public:
  WBitmapEffDockWnd() : WDrawDockPPage(dialogs::colourMask) {}
  // The functions given to StartColourPicking hold this panel, so picking must not outlast it.
  ~WBitmapEffDockWnd() override { StopColourPicking(); }

 protected:
  using enum dialogs::ColourMask::Control;

  const MessageMap& GetMessageMap() const override {
    using Panel = WBitmapEffDockWnd;
    static const auto map = MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
                                .control(LBN_SELCHANGE, colours, &Panel::showTolerance)
                                .control(LBN_CHECKCHANGE, colours, &Panel::readTicks)
                                .control(LBN_DBLCLK, colours, &Panel::editColour)
                                .message(WM_HSCROLL, &Panel::readTolerance)
                                .message(WM_CONTEXTMENU, &Panel::OnContextMenu)
                                .commands(hides, shows, &Panel::OnMode)
                                .command(pick, &Panel::pickColour)
                                .command(edit, &Panel::editColour)
                                .command(load, &Panel::loadMask)
                                .command(save, &Panel::saveMask)
                                .command(apply, &Panel::applyMask)
                                .command(remove, &Panel::removeMask);
    return map;
  }

  bool OnInitDialog() override {
    list_ = GetDlgItem<CListBox>(colours);
    // The rows have to exist first, because showRow only changes those that are there.
    for (std::size_t i = 0; i < mask().rows.size(); ++i) list_->AddString("");
    list_->SetCurSel(0);
    GetDlgItem<CSliderCtrl>(tolerance)->SetRange(0, 100);
    const auto decorate = [this](int button, UINT command) {
      const auto* const look = framework::Commands::all().find(command);
      GetDlgItem<CButton>(button)->SetIcon(look->icon);
      GetDlgItem<CButton>(button)->SetToolTip(look->tip);
    };
    decorate(edit, cmd::editMaskColour);
    decorate(load, cmd::loadColourMask);
    decorate(save, cmd::saveColourMask);
    // Replaces the icon that decorate has just set from the command, so it has to come after it.
    // The tip stays.
    GetDlgItem<CButton>(edit)->SetIcon("colours");
    GetDlgItem<CButton>(pick)->SetIcon("color-picker");
    GetDlgItem<CButton>(pick)->SetToolTip(loadString(texts::colourMaskPick));
    show();
    return WDrawDockPPage::OnInitDialog();
  }

  // The Enter key arrives here. It does what the button does, and only while the button can be
  // used.
  void OnOK() override {
    if (GetDlgItem(apply)->IsWindowEnabled()) applyMask();
  }

  void Refresh() override {
    const document::Node* const bitmap = selected();
    const auto own = bitmap ? document::colourMaskOf(*bitmap) : std::nullopt;
    const WNodeHandle handle = bitmap ? GetActiveVGDoc()->handle(*bitmap) : WNodeHandle();
    // Only another bitmap brings new settings. Otherwise a refresh would throw away what the user
    // has set but not yet applied.
    if (!(handle == chosen().bitmap)) {
      // Picking was started for the bitmap before, so it ends before handle and mask are replaced.
      StopColourPicking();
      chosen().bitmap = handle;
      // A bitmap without a mask leaves the settings as they are, so the same ones can be applied
      // to several bitmaps in turn.
      if (own) mask() = *own;
      show();
    }
    // Duotones and deviceN images can't be given a mask here. Removing depends only on whether
    // there is one.
    const bool canHide = bitmap && !bitmap->details->image->isDuotone() &&
                         bitmap->details->image->kind() != raster::Kind::deviceN;
    enableItem(apply, canHide);
    enableItem(pick, canHide);
    enableItem(remove, own.has_value());
  }

 private:
  static ColourMask& mask() { return chosen().mask; }
  static ColourMask::Row& row(int i) { return mask().rows[std::size_t(i)]; }
  ColourMask::Row& row() { return row(chosenRow()); }

  /// Null unless a single bitmap is selected that the drawing holds itself.
  static const document::Node* selected() {
    const WVGDoc* const drawing = GetActiveVGDoc();
    return drawing ? selectedBitmap(*drawing) : nullptr;
  }

  void show() {
    // Setting a tick calls readTicks, which reads the whole list. Without the flag, showing the
    // first row would copy the old ticks of the rows below into the new mask before they are
    // shown.
    isShowing_ = true;
    for (std::size_t i = 0; i < mask().rows.size(); ++i) showRow(int(i));
    CheckRadioButton(hides, shows, mask().shows ? shows : hides);
    showTolerance();
    isShowing_ = false;
  }

  void showRow(int i) {
    const ColourMask::Row& shown = mask().rows[std::size_t(i)];
    list_->SetItemBitmap(i, swatches::ofColour(shown.colour, {25, 16}));
    list_->SetText(i, std::to_string(raster::percentOfTolerance(shown.tolerance)) + " %");
    list_->SetCheck(i, shown.isOn);
  }
  // The list gives -1 when no row is chosen; the first one counts then.
  int chosenRow() const { return std::max(list_->GetCurSel(), 0); }
  void showAgain(int i) {
    isShowing_ = true;
    showRow(i);
    isShowing_ = false;
  }

  void showTolerance() {
    GetDlgItem<CSliderCtrl>(tolerance)->SetPos(raster::percentOfTolerance(row().tolerance));
  }

  void readTicks() {
    if (isShowing_) return;
    for (std::size_t i = 0; i < mask().rows.size(); ++i) {
      mask().rows[i].isOn = list_->GetCheck(int(i));
    }
  }

  void OnContextMenu(WPARAM, LPARAM place) {
    // The numbers start at 1 because 0 means that nothing was chosen from the menu.
    enum : UINT { all = 1, none };
    CMenu menu;
    menu.AppendMenu(all, loadString(texts::colourMaskTickAll));
    menu.AppendMenu(none, loadString(texts::colourMaskTickNone));
    const UINT chosen = menu.choose(*this, place.point());
    if (chosen == 0) return;
    for (ColourMask::Row& each : mask().rows) each.isOn = chosen == all;
    show();
  }

  void readTolerance() {
    row().tolerance = raster::toleranceOfPercent(GetDlgItem<CSliderCtrl>(tolerance)->GetPos());
    // Only this row's percentage has changed, so the rest of the list is left alone.
    showAgain(chosenRow());
  }

  void OnMode(UINT mode) { mask().shows = mode == shows; }

  /// No photograph has two pixels of quite the same colour.
  void hide(int i) {
    constexpr int usualPercent = 10;
    row(i).isOn = true;
    // A tolerance of 0 becomes 10 percent; one that the user has set already stays.
    if (row(i).tolerance == 0) row(i).tolerance = raster::toleranceOfPercent(usualPercent);
    showTolerance();
  }

  void pickColour() {
    // Pressing the button a second time ends the picking.
    if (IsPickingColour()) return StopColourPicking();
    // The user may look at another row meanwhile.
    const int picked = chosenRow();
    const colour::Colour before = row().colour;
    // While the pointer moves, follow writes each colour into the row, so that the list shows it
    // at once. That is why the colour before is kept: it comes back when the user gives up.
    StartColourPicking({.bitmap = chosen().bitmap,
                        .follow =
                            [this, picked](const colour::Colour& colour) {
                              row(picked).colour = colour;
                              showAgain(picked);
                            },
                        .ended =
                            [this, picked, before](bool isTaken) {
                              if (!isTaken) row(picked).colour = before;
                              // Has to precede showAgain, which draws the tick and the tolerance
                              // set here.
                              if (isTaken) hide(picked);
                              showAgain(picked);
                            }});
  }

  void editColour() {
    // Otherwise the picking could go on writing colours into its row while the dialog is open.
    StopColourPicking();
    ColourDialog dialog(row().colour);
    if (dialog.DoModal() != IDOK) return;
    row().colour = dialog.colour;
    showAgain(chosenRow());
  }

  // Shared by loading and saving, so both start in the settings folder and offer the same type of
  // file.
  int askForFile(CFileDialog& dialog) {
    StopColourPicking();
    dialog.folder = folders::settings().string();
    dialog.types = {{loadString(texts::colourMaskFiles), maskFiles}};
    return dialog.DoModal();
  }

  void loadMask() {
    CFileDialog dialog(CFileDialog::For::opening, this);
    if (askForFile(dialog) != IDOK) return;
    const auto bytes = readFile(dialog.GetPathName(), largestMaskFile);
    if (!bytes) return tools::report(bytes.result());
    const auto file = IniText::parse(*bytes);
    if (!file || !raster::hasColourMask(*file)) {
      return tools::report(Result::failure(texts::colourMaskNone));
    }
    // Reached only when the file could be read and holds a mask, so a failed attempt leaves the
    // settings alone. The drawing doesn't change before the mask is applied.
    mask() = raster::readColourMask(*file);
    show();
  }

  void saveMask() {
    CFileDialog dialog(CFileDialog::For::saving, this);
    if (askForFile(dialog) != IDOK) return;
    tools::report(
        replaceFile(dialog.GetPathName(), toIni(mask(), swatches::conversion()).toText()));
  }

  // Without a value the mask is removed. The selection is looked up anew, and when no suitable
  // bitmap is selected nothing happens beyond the end of the picking.
  void log(const std::optional<ColourMask>& wanted) {
    StopColourPicking();
    if (selected()) {
      tools::report(LogBitmapColorMask(*GetActiveVGDoc(),
                                       {wanted, g_pVGApp->GetAppColorInfo().conversion()}));
    }
  }
  void applyMask() { log(mask()); }
  void removeMask() { log({}); }

  // Set in OnInitDialog; whatever shows or reads rows must not run earlier.
  CListBox* list_ = nullptr;
  /// The list tells of ticks that the program has set too.
  bool isShowing_ = false;
};

}  // namespace

// Each panel made here starts from chosen(), so one that is opened again shows the earlier
// settings.
void registerColourMaskPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = colourMaskPanel,
                        .make = framework::panel<WBitmapEffDockWnd>(),
                        .command = cmd::colourMask});
}
