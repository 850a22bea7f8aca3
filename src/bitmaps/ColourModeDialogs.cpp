/*
 * Runs three dialogs through one cycle: a control reports a change, showPreview() calls the
 * virtual read(), and the mode that comes back is kept in mode_ and tried on a reduced copy of the
 * picture. The derived OnInitDialog() methods fill their controls before they call the base one,
 * which reads them at once for the first preview. OnOK() reads once more, so that mode() can still
 * answer when the controls are gone. The duotone dialog also keeps a duotone_ of its own, which
 * read() brings up to date and which the colour buttons, loading and saving work on.
 */
#include "module/bitmaps/ColourModeDialogs.h"

#include "base/Files.h"
#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
#include "module/app/WVGApp.h"
#include "names/dialogs/BlackAndWhite.h"
#include "names/dialogs/Duotone.h"
#include "names/dialogs/LimitedColours.h"
#include "names/texts/bitmap-pixels.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "raster/DuotoneFile.h"
#include "raster/Transform.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CFileDialog.h"

namespace {

using raster::Dither;

// All these dialogs have the preview under one id.
using enum dialogs::BlackAndWhite::Control;
using dialogs::Duotone::inkCount;
using dialogs::LimitedColours::colourCount;
using dialogs::LimitedColours::dithering;
using dialogs::LimitedColours::palette;
// Each of these is the first of a row: ink i has the control firstTone + i, so the ids of a row
// must follow each other.
constexpr int firstTone = dialogs::Duotone::ink0;
constexpr int firstSample = dialogs::Duotone::sample0;
constexpr int firstColour = dialogs::Duotone::colour0;

using dialogs::Duotone::load;
using dialogs::Duotone::overprint;
using dialogs::Duotone::overprintColour;
using dialogs::Duotone::overprintSample;
using dialogs::Duotone::save;
using dialogs::Duotone::usesOverprints;
constexpr const char* inkFiles = "*.duotone";
constexpr std::uint64_t largestInkFile = 1 << 20;

constexpr PixelSize previewSize{360, 280};

/// In the order of the lists.
constexpr Dither dithers[] = {Dither::none, Dither::ordered, Dither::floydSteinberg,
                              Dither::jarvis};
constexpr int mostInks = 4;
constexpr int middleTone = 128;
// Amounts of ink run to 255, the boxes to 100: 102 is shown as 40, and 40 divided by this is 102
// again.
constexpr double percentOfInk = 100.0 / 255;

void showNumber(CDialog& dialog, int control, double value, units::Range range) {
  dialog.GetDlgItem<WNumbox>(control)->Initialize({.range = range, .unit = Unit::integer}, value);
}

int numberIn(const CDialog& dialog, int control) {
  return int(std::lround(dialog.GetDlgItem<WNumbox>(control)->GetValue()));
}

void showList(CDialog& dialog, int control, std::initializer_list<TextId> texts) {
  CComboBox& list = *dialog.GetDlgItem<CComboBox>(control);
  for (const TextId text : texts) list.AddString(loadString(text));
  list.SetCurSel(0);
}

int choiceIn(const CDialog& dialog, int control) {
  // Without a selection GetCurSel() gives -1, which callers could not use as an index; the first
  // entry stands in for it.
  return std::max(dialog.GetDlgItem<CComboBox>(control)->GetCurSel(), 0);
}

/// In per cent, at the handle nearest to the middle; of a straight curve half.
int toneOf(const raster::Duotone::Ink& ink) {
  // Of five points the one at index 2 counts. With two or fewer there is no handle between the
  // ends, so 128 is taken, which is shown as 50.
  const int amount = ink.curve.size() > 2 ? ink.curve[ink.curve.size() / 2].ink : middleTone;
  return int(std::lround(amount * percentOfInk));
}

/// Inks on each other may add up to more than there is.
colour::Colour colourOf(std::array<int, 4> overprint) {
  // Works on a copy: {300, 40, 0, 0} is shown as {255, 40, 0, 0}, while the duotone keeps its 300.
  for (int& ink : overprint) ink = std::min(ink, 255);
  return {colour::Model::cmyk255, overprint};
}

}  // namespace

ColourModeDialog::ColourModeDialog(int templateId, const raster::ImagePtr& image)
    : CDialog(templateId), sample_(image) {
  // The smaller factor makes both sides fit: 720 by 1120 gives 0.5 and 0.25, and so 180 by 280.
  // What fits already is never enlarged.
  const double factor = std::min(double(previewSize.width) / image->width(),
                                 double(previewSize.height) / image->height());
  if (factor >= 1) return;
  // A side must not vanish: at 100000 by 100 the factor is 0.0036, so the height of 0.36 is cut to
  // 0 and raised to 1.
  const auto small = raster::resized(*image, {std::max(int(image->width() * factor), 1),
                                              std::max(int(image->height() * factor), 1)});
  sample_ = small ? *small : nullptr;
}

bool ColourModeDialog::OnInitDialog() {
  showPreview();
  return CDialog::OnInitDialog();
}

bool ColourModeDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  const int code = wParam.high();
  // A click on a button or check box brings none of these codes, which is why handlers such as
  // OnUse() call showPreview() themselves.
  if (code == NBN_CHANGE || code == NBN_STEP || code == CBN_SELENDOK) showPreview();
  return CDialog::OnCommand(wParam, lParam);
}

void ColourModeDialog::OnOK() {
  mode_ = read();
  CDialog::OnOK();
}

void ColourModeDialog::showPreview() {
  // Comes before the test for a sample, because read() also enables the controls, and that is
  // needed even when there is nothing to draw.
  mode_ = read();
  if (!sample_) return;
  const colour::Conversion& colours = *g_pVGApp->GetAppColorInfo().conversion();
  const auto image = raster::inMode(*sample_, mode_, colours);
  // After a failed conversion the control keeps the bitmap it shows.
  if (!image) return;
  const auto picture = (*image)->picture(0, colours);
  GetDlgItem<CStatic>(preview)->SetBitmap({{picture->width, picture->height}, picture->pixels});
}

bool BlackAndWhiteDialog::OnInitDialog() {
  showList(*this, method,
           {texts::bitmapLineArt, texts::bitmapOrdered, texts::bitmapDiffused,
            texts::bitmapDiffusedWidely, texts::bitmapHalftone});
  showNumber(*this, threshold, raster::Reduction().threshold, {1, 255});
  showNumber(*this, dotAngle, raster::Halftone().angle, {0, 180});
  showNumber(*this, dotDistance, raster::Halftone().distance, {2, 100});
  return ColourModeDialog::OnInitDialog();
}

raster::ColourMode BlackAndWhiteDialog::read() {
  const int choice = choiceIn(*this, method);
  // Choices 0 to 3 are places in dithers. Choice 4 equals its size and means the halftone, so it
  // must never be used as an index.
  const bool isHalftone = choice == std::ssize(dithers);
  enableItem(threshold, choice == 0);
  enableItem(dotAngle, isHalftone);
  enableItem(dotDistance, isHalftone);
  raster::BlackAndWhite how;
  if (isHalftone) {
    how.halftone = {.angle = numberIn(*this, dotAngle), .distance = numberIn(*this, dotDistance)};
  } else {
    how.reduction.dither = dithers[choice];
  }
  // Only line art, the first choice, takes the threshold from its box; with the others it keeps
  // its default.
  if (choice == 0) how.reduction.threshold = numberIn(*this, threshold);
  return how;
}

bool PalettedDialog::OnInitDialog() {
  showList(
      *this, palette,
      {texts::bitmapOptimised, texts::bitmapUniform, texts::bitmapStandard, texts::bitmapGrey});
  showNumber(*this, colourCount, raster::Paletted().count, {2, 256});
  showList(*this, dithering,
           {texts::bitmapNone, texts::bitmapOrdered, texts::bitmapDiffused,
            texts::bitmapDiffusedWidely});
  return ColourModeDialog::OnInitDialog();
}

raster::ColourMode PalettedDialog::read() {
  // The place in the list is cast straight to the enumeration, so the texts in OnInitDialog() must
  // stay in the order of its values.
  const auto colours = raster::Paletted::Colours(choiceIn(*this, palette));
  enableItem(colourCount, colours == raster::Paletted::Colours::optimised);
  return raster::Paletted{colours, numberIn(*this, colourCount),
                          dithers[choiceIn(*this, dithering)]};
}

DuotoneDialog::DuotoneDialog(const raster::ImagePtr& image)
    : ColourModeDialog(dialogs::duotone, image) {
  if (image->isDuotone()) {
    // A copy, so that nothing done here touches the picture itself.
    duotone_ = *image->properties().duotone;
    // Pictures that never used them may come without.
    if (duotone_.overprints == raster::Duotone().overprints) {
      raster::computeOverprints(duotone_, swatches::conversion());
    }
    return;
  }
  using colour::Colour;
  constexpr Colour usual[mostInks] = {Colour::black(), Colour::cmyk(100, 0, 0, 0),
                                      Colour::cmyk(0, 100, 0, 0), Colour::cmyk(0, 0, 100, 0)};
  for (int i = 0; i < mostInks; ++i) duotone_.inks[i].colour = usual[i];
  duotone_.inkCount = 2;
  // The inks have just got their colours, and the overprints have to be worked out from these.
  raster::computeOverprints(duotone_, swatches::conversion());
}

const MessageMap& DuotoneDialog::GetMessageMap() const {
  // Built at the first call and then kept. The map of the base class goes in as well, so its
  // commands still arrive.
  static const auto map =
      MessageMapOf<DuotoneDialog>(ColourModeDialog::GetMessageMap())
          .commands(firstColour, firstColour + mostInks - 1, &DuotoneDialog::OnColour)
          .command(overprintColour, &DuotoneDialog::OnOverprintColour)
          .command(usesOverprints, &DuotoneDialog::OnUse)
          .command(load, &DuotoneDialog::OnLoad)
          .command(save, &DuotoneDialog::OnSave);
  return map;
}

bool DuotoneDialog::OnInitDialog() {
  showNumber(*this, inkCount, duotone_.inkCount, {1, mostInks});
  for (int i = 0; i < mostInks; ++i) {
    showNumber(*this, firstTone + i, toneOf(duotone_.inks[i]), {0, 100});
  }
  // The place in this list is the index into duotone_.overprints: "1 + 2" is 0, all four inks
  // together are 10. Another order would show and change the wrong entry.
  for (const char* inks : {"1 + 2", "1 + 3", "1 + 4", "2 + 3", "2 + 4", "3 + 4", "1 + 2 + 3",
                           "1 + 2 + 4", "1 + 3 + 4", "2 + 3 + 4", "1 + 2 + 3 + 4"}) {
    GetDlgItem<CComboBox>(overprint)->AddString(inks);
  }
  GetDlgItem<CComboBox>(overprint)->SetCurSel(0);
  CheckDlgButton(usesOverprints, duotone_.usesOverprints);
  return ColourModeDialog::OnInitDialog();
}

// Writes into duotone_ on the way and returns a copy of it. Inks beyond inkCount are brought up to
// date too, though their controls are off, so they are ready when the count rises.
raster::ColourMode DuotoneDialog::read() {
  duotone_.inkCount = numberIn(*this, inkCount);
  for (int i = 0; i < mostInks; ++i) {
    raster::Duotone::Ink& ink = duotone_.inks[i];
    for (const int row : {firstTone, firstSample, firstColour}) {
      enableItem(row + i, i < duotone_.inkCount);
    }
    GetDlgItem<CStatic>(firstSample + i)->SetBitmap(swatches::ofColour(ink.colour));
    // A curve that came with the picture stays until its tone is changed.
    const int tone = numberIn(*this, firstTone + i);
    if (tone == toneOf(ink)) continue;
    // With 102 in the middle of a curve the box says 40, and as long as it does, the curve is left
    // alone. At 60 the whole curve is replaced by three points, the middle one at 128 with 153.
    ink.curve = {{0, 0}, {middleTone, int(std::lround(tone / percentOfInk))}, {255, 255}};
  }
  duotone_.usesOverprints = IsDlgButtonChecked(usesOverprints) != 0;
  GetDlgItem<CStatic>(overprintSample)->SetBitmap(swatches::ofColour(colourOf(shownOverprint())));
  return duotone_;
}

std::array<int, 4>& DuotoneDialog::shownOverprint() {
  // A reference into duotone_, so that OnOverprintColour() can assign through it.
  return duotone_.overprints[std::size_t(choiceIn(*this, overprint))];
}

void DuotoneDialog::OnOverprintColour() {
  ColourDialog dialog(colourOf(shownOverprint()));
  if (dialog.DoModal() != IDOK) return;
  shownOverprint() = raster::inksOf(dialog.colour, swatches::conversion());
  // read() takes the flag from the box, so it is the box that must be ticked for the new colour to
  // count.
  CheckDlgButton(usesOverprints, true);
  showPreview();
}

void DuotoneDialog::OnUse() {
  showPreview();
}

void DuotoneDialog::OnLoad() {
  CFileDialog dialog(CFileDialog::For::opening, this);
  dialog.types = {{loadString(texts::bitmapInkFiles), inkFiles}};
  if (dialog.DoModal() != IDOK) return;
  const auto bytes = readFile(dialog.GetPathName(), largestInkFile);
  if (!bytes) return tools::report(bytes.result());
  const auto loaded = raster::readDuotone(*bytes, duotone_);
  if (!loaded) return tools::report(loaded.result());
  // The boxes first: what they tell on the way must not bend the new curves.
  GetDlgItem<WNumbox>(inkCount)->SetValue(loaded->inkCount);
  for (int i = 0; i < mostInks; ++i) {
    GetDlgItem<WNumbox>(firstTone + i)->SetValue(toneOf(loaded->inks[i]));
  }
  // Each box now says what toneOf() gives for its new ink, so the read() inside showPreview()
  // leaves the loaded curves as they are.
  duotone_ = *loaded;
  showPreview();
}

void DuotoneDialog::OnSave() {
  CFileDialog dialog(CFileDialog::For::saving, this);
  dialog.types = {{loadString(texts::bitmapInkFiles), inkFiles}};
  if (dialog.DoModal() != IDOK) return;
  (void)read();
  // The read() before this brings duotone_ in line with the boxes; here only that effect is
  // wanted, not the mode it returns.
  tools::report(replaceFile(dialog.GetPathName(), raster::toBytes(duotone_)));
}

void DuotoneDialog::OnColour(UINT button) {
  // A reference into the ink, written only after OK. The place in the row gives the ink:
  // firstColour + 2 is the third.
  colour::Colour& colour = duotone_.inks[button - firstColour].colour;
  ColourDialog dialog(colour);
  if (dialog.DoModal() != IDOK) return;
  colour = dialog.colour;
  raster::computeOverprints(duotone_, swatches::conversion(), int(button) - firstColour);
  showPreview();
}
