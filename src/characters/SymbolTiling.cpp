/*
 * Lets the user set how far apart the copies of a character stand and whether they form a grid or
 * bricks. The dialog fills its controls from ofUser and writes them back only in OnOK, so
 * cancelling changes nothing. The two spacings go to the application preferences, while the
 * arrangement is a static flag that lasts as long as the program runs. ofUser puts both together
 * again.
 */
#include "module/characters/SymbolTiling.h"

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "document/preferences/WPrefsApp.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/SymbolTiles.h"
#include "names/texts/characters.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CDialog.h"

namespace {

constexpr units::Range spacings{0.1 * unitsPerInch, 100 * unitsPerInch};

bool& usesBricks() {
  static bool is = false;
  return is;
}

class TileDialog : public CDialog {
 public:
  TileDialog() : CDialog(dialogs::symbolTiles) {}

 protected:
  using enum dialogs::SymbolTiles::Control;

  const MessageMap& GetMessageMap() const override {
    using Self = TileDialog;
    static const auto map =
        MessageMapOf<Self>(CDialog::GetMessageMap())
            .control(NBN_CHANGE, width, [](Self& self) { self.keepSame(width, height); })
            .control(NBN_CHANGE, height, [](Self& self) { self.keepSame(height, width); })
            .command(same, [](Self& self) { self.keepSame(width, height); });
    return map;
  }

  bool OnInitDialog() override {
    const SymbolTileOptions now = SymbolTileOptions::ofUser();
    const WVGDoc* const document = GetActiveVGDoc();
    const WPrefsDoc usual;
    const WPrefsDoc& preferences = document ? document->version().preferences() : usual;
    box(width).Initialize(paperLength(preferences, spacings), now.across);
    box(height).Initialize(paperLength(preferences, spacings, true), now.up);
    CComboBox& list = *GetDlgItem<CComboBox>(placement);
    list.SetStrings({loadString(texts::symbolTilesGrid), loadString(texts::symbolTilesBrick)});
    // The flag serves as the index: false is the grid at 0, true the bricks at 1. OnOK compares
    // with the same 1, so the order of the strings matters.
    list.SetCurSel(now.isBrick);
    // The check is not stored anywhere; it comes up set when both spacings are equal.
    CheckDlgButton(same, now.across == now.up);
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    WPrefsApp& preferences = tools::preferences();
    preferences.SetSymbolTileOptionsHor(toUnit(box(width).GetValue()));
    preferences.SetSymbolTileOptionsVer(toUnit(box(height).GetValue()));
    usesBricks() = GetDlgItem<CComboBox>(placement)->GetCurSel() == 1;
    CDialog::OnOK();
  }

 private:
  WNumbox& box(int id) const { return *GetDlgItem<WNumbox>(id); }
  // The box that was changed comes first and leads, so the height can set the width as well as the
  // other way round.
  void keepSame(int from, int to) {
    if (IsDlgButtonChecked(same)) box(to).SetValue(box(from).GetValue());
  }
};

}  // namespace

SymbolTileOptions SymbolTileOptions::ofUser() {
  const WPrefsApp& preferences = tools::preferences();
  return {preferences.GetSymbolTileOptionsHor(), preferences.GetSymbolTileOptionsVer(),
          usesBricks()};
}

bool runSymbolTileDialog() {
  return TileDialog().DoModal() == IDOK;
}
