#include "module/characters/SymbolTiling.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Log.h"
#include "document/TransactionRow.h"
#include "document/preferences/WPrefsApp.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/SymbolTiles.h"
#include "names/texts/characters.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CDialog.h"

namespace {

using document::NodeId;

constexpr int number = 246;
constexpr std::int64_t mostCopies = 20'000;
constexpr units::Range spacings{0.1 * unitsPerInch, 100 * unitsPerInch};

bool& usesBricks() {
  static bool is = false;
  return is;
}

Result fillArea(document::Work& work, IDrawSymbolCloneData& data) {
  const SymbolTileOptions& tiles = data.tiles;
  if (tiles.across <= 0 || tiles.up <= 0) return {};
  const std::int64_t columns = std::max<std::int64_t>(1, data.area.width() / tiles.across);
  const std::int64_t rows = std::max<std::int64_t>(1, data.area.height() / tiles.up);
  if (columns * rows > mostCopies) {
    return Result::failure(
        filled(loadString(texts::symbolTilesTooMany), {std::to_string(mostCopies)}));
  }
  std::vector<NodeId> all = work.nodes;
  const std::vector<NodeId> originals = work.stacked();
  for (std::int64_t row = 0; row < rows; ++row) {
    const bool isMoved = tiles.isBrick && row % 2 == 1;
    for (std::int64_t column = 0; column < columns - isMoved; ++column) {
      if (row == 0 && column == 0) continue;
      const auto copies = work.draft.copy(originals, [](const document::Node& original) {
        return document::Spot::frontOf(original.parent);
      });
      for (const NodeId copy : copies) {
        work.draft.shift(copy, column * tiles.across + (isMoved ? tiles.across / 2 : 0),
                         -row * tiles.up);
      }
      all.insert(all.end(), copies.begin(), copies.end());
    }
  }
  work.result = std::move(all);
  return {};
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
    NumberFormat format{.range = spacings, .unit = preferences.GetXRulerUnits()};
    box(width).Initialize(format, now.across);
    format.unit = preferences.GetYRulerUnits();
    box(height).Initialize(format, now.up);
    CComboBox& list = *GetDlgItem<CComboBox>(placement);
    list.SetStrings({loadString(texts::symbolTilesGrid), loadString(texts::symbolTilesBrick)});
    list.SetCurSel(now.isBrick);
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

Result LogSymbolClone(const document::Subject& object, const IDrawSymbolCloneData& data) {
  IDrawSymbolCloneData own = data;
  return document::log(object, number, own);
}

void registerSymbolTiling() {
  document::provide<&fillArea>(number, document::onNodes, document::once);
}

bool runSymbolTileDialog() {
  return TileDialog().DoModal() == IDOK;
}
