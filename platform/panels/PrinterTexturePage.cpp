// The page for PostScript textures.

#include <cmath>

#include "fills/PrinterTextures.h"
#include "names/dialogs/PostScriptFill.h"
#include "names/texts/panels.h"
#include "panels/FillPage.h"
#include "panels/Swatch.h"
#include "windows/controls/CListBox.h"

namespace panels {

namespace {

using fills::PrinterTexture;
using fills::PrinterValue;

using enum dialogs::PostScriptFill::Control;
// Control ids are counted on from the size box, so the ids of the value boxes must run in the same
// order as PrinterValue.
constexpr int firstValue = size;

int boxOf(PrinterValue value) {
  return firstValue + int(value);
}

class PrinterTexturePage : public FillPage {
 public:
  PrinterTexturePage(const fills::Fill& before, const FillSubject& subject)
      : FillPage(dialogs::postScriptFill, texts::fillPrinter, fills::FillKind::printerTexture,
                 before, subject) {
    // The base class and texture_ are ready before this body runs, so the assignment writes
    // straight into fill_. A texture that cannot be completed gives way to the first one in the
    // table.
    texture_ = completed(texture_).value_or(fills::printerTextures().front());
  }

 protected:
  void bind() override {
    CListBox& list = *GetDlgItem<CListBox>(textureList);
    for (const PrinterTexture& each : fills::printerTextures()) {
      fills::Fill sample;
      sample.content = each;
      list.SetItemBitmap(list.AddString(nameOf(each)), swatches::ofFill(sample, {32, 20}));
    }
    // Places in the list count from 0 and texture numbers from 1: number 5 is shown at place 4.
    // This holds as long as printerTextures() is sorted by number without gaps.
    bindChoice(
        textureList, [this] { return texture_.number - 1; }, [this](int place) { take(place); });
    bindLength(PrinterValue::size, subject_.unit);
    bindLength(PrinterValue::lineWidth, subject_.penUnit);
    for (const PrinterValue black : {PrinterValue::ink, PrinterValue::ground}) {
      bindPercent(
          boxOf(black), 0, 100, [this, black] { return at(black); },
          [this, black](int percent) { at(black) = std::int16_t(percent); });
    }
    // The ground value holds either a percentage or the mark clearGround, so no separate flag is
    // needed. Ticking the box starts at 0 percent; a percentage that was there before the box was
    // cleared does not come back.
    bindCheck(
        coversCheck, [this] { return covers(); },
        [this](bool on) { at(PrinterValue::ground) = on ? 0 : fills::clearGround; });
    const auto [least, most, unit] = rangeOf(PrinterValue::variation);
    bindNumber(
        boxOf(PrinterValue::variation), wholeNumbers(least, most),
        [this] { return at(PrinterValue::variation); },
        [this](double number) { at(PrinterValue::variation) = std::int16_t(std::lround(number)); });
  }

  void showRest() override {
    FillPage::showRest();
    enableItem(boxOf(PrinterValue::ground), covers());
    // Not every texture uses all its values. The variation box is live only if valueCount reaches
    // past its index.
    enableItem(boxOf(PrinterValue::variation), texture_.valueCount > int(PrinterValue::variation));
  }

 private:
  std::int16_t& at(PrinterValue value) { return texture_.values[std::size_t(value)]; }
  bool covers() { return at(PrinterValue::ground) != fills::clearGround; }

  /// The pen and the ground stay.
  void take(int place) {
    const PrinterTexture before = std::exchange(texture_, fills::printerTextures()[place]);
    for (const auto kept : {PrinterValue::lineWidth, PrinterValue::ink, PrinterValue::ground}) {
      at(kept) = before.values[std::size_t(kept)];
    }
  }

  // Values are stored as whole multiples of range.unit, while the box works with lengths. If
  // range.unit were 10, a length of 126 would be stored as 13 and read back as 130.
  void bindLength(PrinterValue value, Unit unit) {
    const fills::PrinterValueRange range = rangeOf(value);
    bindNumber(
        boxOf(value),
        lengths(unit, range.least * range.unit, range.most * range.unit, subject_.resolution),
        [=, this] { return at(value) * range.unit; },
        [=, this](double length) { at(value) = std::int16_t(std::lround(length / range.unit)); });
  }

  // A reference into fill_, not a copy, so each setter changes the fill of the page at once. fill_
  // must go on holding a PrinterTexture while the page lives.
  PrinterTexture& texture_ = *fill_.as<PrinterTexture>();
};

}  // namespace

std::unique_ptr<FillPage> makePrinterTexturePage(const fills::Fill& before,
                                                 const FillSubject& subject) {
  return std::make_unique<PrinterTexturePage>(before, subject);
}

}  // namespace panels
