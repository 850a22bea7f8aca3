/*
 * Edits the inks, curves and overprints of a duotone, which all live in duotone_, while the base
 * class shows the picture. The constructor hands the base a grey version of the image and fills
 * duotone_ from the image or with usual inks. bind() ties the controls to duotone_ and to the
 * places shownInk_ and shownOverprint_, which say what part of it is on show. After a change,
 * showRest() gives the curve control the right curve and has the preview drawn again.
 */
#include "module/bitmaps/DuotoneDialog.h"

#include "base/Files.h"
#include "base/Strings.h"
#include "names/dialogs/Duotone.h"
#include "names/texts/bitmap-pixels.h"
#include "panels/Swatch.h"
#include "raster/Builder.h"
#include "raster/DuotoneFile.h"
#include "raster/effects/Catalogue.h"
#include "windows/Report.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CFileDialog.h"

using enum dialogs::Duotone::Control;

namespace {

constexpr const char* duotoneFiles = "*.duotone";
constexpr const char* curveFiles = "*.inkcurve";
constexpr std::uint64_t largestFile = 1 << 20;

/// Inks on each other may add up to more than there is.
colour::Colour colourOf(std::array<int, 4> overprint) {
  // Only what is shown is cut: 280 counts as 255 here, and the stored overprint stays as it was.
  for (int& ink : overprint) ink = std::min(ink, 255);
  return {colour::Model::cmyk255, overprint};
}

/// What a duotone is made from. Those of one that is a duotone already are its pixels.
raster::ImagePtr greysOf(const raster::ImagePtr& image) {
  if (!image->isDuotone()) {
    const auto grey = raster::converted(*image, raster::Kind::grey, swatches::conversion());
    // If the conversion fails, the picture itself is used, so the base class gets an image in any
    // case.
    return grey ? *grey : image;
  }
  auto grey = raster::Builder::make(raster::Kind::grey, image->size());
  if (!grey) return image;
  // The rows are copied as they are, because converting would give the greys of the printed
  // colours instead of the values that the curves start from.
  for (int y = 0; y < image->height(); ++y)
    std::copy_n(image->row(y), image->width(), grey->row(y));
  grey->properties.alpha = image->properties().alpha;
  return grey->finish();
}

/// Nothing when the user thinks better of it, or the file can't be read: then he has been told.
std::optional<std::string> loaded(CWnd& dialog, TextId name, const char* patterns) {
  CFileDialog files(CFileDialog::For::opening, &dialog);
  files.types = {{loadString(name), patterns}};
  if (files.DoModal() != IDOK) return {};
  const auto bytes = readFile(files.GetPathName(), largestFile);
  return succeeds(bytes.result()) ? std::optional(*bytes) : std::nullopt;
}

void save(CWnd& dialog, TextId name, const char* patterns, const std::string& bytes) {
  CFileDialog files(CFileDialog::For::saving, &dialog);
  files.types = {{loadString(name), patterns}};
  if (files.DoModal() == IDOK) succeeds(replaceFile(files.GetPathName(), bytes));
}

}  // namespace

DuotoneDialog::DuotoneDialog(const raster::ImagePtr& image)
    : ColourModeDialog(dialogs::duotone, greysOf(image)) {
  if (image->isDuotone()) {
    duotone_ = *image->properties().duotone;
    // Pictures that never used them may come without.
    if (duotone_.overprints != raster::Duotone().overprints) return;
  } else {
    using colour::Colour;
    const Colour usual[] = {Colour::black(), Colour::cmyk(100, 0, 0, 0), Colour::cmyk(0, 100, 0, 0),
                            Colour::cmyk(0, 0, 100, 0)};
    // `usual` is indexed by the place of the ink, so it needs at least as many colours as there
    // are inks.
    for (std::size_t i = 0; i < duotone_.inks.size(); ++i) duotone_.inks[i].colour = usual[i];
  }
  raster::computeOverprints(duotone_, swatches::conversion());
}

void DuotoneDialog::bind() {
  curve_.SubclassDlgItem(inkCurve, *this);
  // Calls the base by name, so that a change in the curve renews the picture without handing the
  // control its own curve again.
  curve_.onChange = [this] { ColourModeDialog::showRest(); };
  // A histogram of the smaller version is enough here; if none can be made, the curve goes
  // without.
  if (const auto small = raster::effects::onScreen(image(), {swatches::conversion()})) {
    raster::Counts greys = raster::histogram(**small, (*small)->area(), swatches::conversion()).all;
    // The curve runs from light to dark.
    std::ranges::reverse(greys);
    curve_.setHistogram(greys);
  }
  bindChoice(
      inkCount,
      {texts::bitmapMonotone, texts::bitmapTwoInks, texts::bitmapTritone, texts::bitmapQuadtone},
      [this] { return duotone_.inkCount - 1; },
      [this](int place) {
        duotone_.inkCount = place + 1;
        // The shown ink must be one that is used: with the fourth on show (3), a change to three
        // inks (place 2) moves it to 2.
        shownInk_ = std::min(shownInk_, place);
      });
  bindChoice(
      shownInk, [this] { return shownInk_; },
      [this](int place) { shownInk_ = std::min(place, duotone_.inkCount - 1); });
  for (int i = 1; i <= int(duotone_.inks.size()); ++i) {
    GetDlgItem<CComboBox>(shownInk)->AddString(std::to_string(i));
  }
  bindColour(
      inkColour, false, [this] { return ink().colour; },
      [this](const colour::Colour& chosen) {
        ink().colour = chosen;
        // The overprints depend on the colours of the inks, so a new colour means working them out
        // again.
        raster::computeOverprints(duotone_, swatches::conversion(), shownInk_);
      });
  bindOverprints();
  bindFiles();
}

void DuotoneDialog::bindOverprints() {
  // The place in this list becomes shownOverprint_, so the order has to match that of the
  // overprints in the duotone.
  for (const char* inks : {"1 + 2", "1 + 3", "1 + 4", "2 + 3", "2 + 4", "3 + 4", "1 + 2 + 3",
                           "1 + 2 + 4", "1 + 3 + 4", "2 + 3 + 4", "1 + 2 + 3 + 4"}) {
    GetDlgItem<CComboBox>(overprint)->AddString(inks);
  }
  bindChoice(
      overprint, [this] { return shownOverprint_; },
      [this](int place) { shownOverprint_ = place; });
  bindColour(
      overprintColour, false, [this] { return colourOf(overprintInks()); },
      [this](const colour::Colour& chosen) {
        overprintInks() = raster::inksOf(chosen, swatches::conversion());
        // A colour chosen by hand would have no effect with the overprints off, so choosing one
        // turns them on.
        duotone_.usesOverprints = true;
      });
  bindCheck(
      usesOverprints, [this] { return duotone_.usesOverprints; },
      [this](bool on) { duotone_.usesOverprints = on; });
}

void DuotoneDialog::bindFiles() {
  bindButton(loadCurve, [this] {
    const auto bytes = loaded(*this, texts::bitmapCurveFiles, curveFiles);
    const auto read = bytes ? raster::readInk(*bytes) : Outcome<raster::Duotone::Ink>(ink());
    if (!succeeds(read.result())) return;
    ink() = *read;
    raster::computeOverprints(duotone_, swatches::conversion(), shownInk_);
  });
  bindButton(saveCurve,
             [this] { save(*this, texts::bitmapCurveFiles, curveFiles, raster::toBytes(ink())); });
  bindButton(loadDuotone, [this] {
    const auto bytes = loaded(*this, texts::bitmapInkFiles, duotoneFiles);
    const auto read =
        bytes ? raster::readDuotone(*bytes, duotone_) : Outcome<raster::Duotone>(duotone_);
    if (!succeeds(read.result())) return;
    duotone_ = *read;
    // The duotone that was read may have fewer inks than the one before, and a shownInk_ of 3
    // would then point past those in use. The first ink is always there.
    shownInk_ = 0;
  });
  bindButton(saveDuotone, [this] {
    save(*this, texts::bitmapInkFiles, duotoneFiles, raster::toBytes(duotone_));
  });
}

void DuotoneDialog::showRest() {
  // The control gets the address of the curve inside duotone_, not a copy. It has to be told again
  // whenever another ink is shown, or it would go on changing the former one.
  curve_.setCurve(&ink().curve, &raster::toneTable);
  // A single ink has nothing to print over.
  const bool hasOverprints = duotone_.inkCount > 1;
  for (const int id : {overprint, overprintColour, usesOverprints}) enableItem(id, hasOverprints);
  ColourModeDialog::showRest();
}
