/*
 * Turns a print job into sheets and shows one of them as a picture with a caption. `showSheets`
 * lays out the sheets, `turn` picks one and starts a short timer, and `paint` makes the picture,
 * either at once or in an errand that posts it back as a message. Both ways end in `show`, which
 * drops pictures that are out of date by comparing their number with `paintings_`. For separated
 * jobs the plates come along with the picture, so that another ink can be shown without painting
 * all of them again.
 */
#include "module/printing/SheetPreviewDialog.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/PaperTypes.h"
#include "names/dialogs/PrintPreview.h"
#include "names/texts/print.h"
#include "surface/Palette.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"

namespace {

using enum dialogs::PrintPreview::Control;

constexpr int paintTimer = 1;
constexpr int paintDelay = 40;
/// Pixels of the desktop that are seen around the paper.
constexpr int border = 12;
constexpr std::size_t mostPagesNamed = 4;

/// The sheet with a fine edge, in the middle of the desktop.
CBitmap onDesktop(const raster::Picture& sheet, PixelSize room, double scale) {
  // A COLORREF has red in its lowest byte, while the picture wants it above green and blue and
  // with full opacity: 0x00112233 becomes 0xFF332211.
  const auto pixelOf = [](COLORREF c) {
    return 0xFF000000 | (c & 0xFF) << 16 | (c & 0xFF00) | (c >> 16 & 0xFF);
  };
  const surface::Palette& palette = surface::Palette::current();
  CBitmap desktop(room, scale);
  const PixelSize size = desktop.picture().size();
  std::vector<std::uint32_t> pixels(std::size_t(size.width) * size.height,
                                    pixelOf(palette.desktop));
  const int left = (size.width - sheet.width) / 2;
  const int top = (size.height - sheet.height) / 2;
  // The edge lies one pixel outside the sheet, so rows and columns run from -1 to the sheet's
  // size. The sheet must therefore leave at least one pixel of desktop on each side: 376 pixels in
  // a room of 400 begin at 12.
  for (int y = -1; y <= sheet.height; ++y) {
    std::uint32_t* row = &pixels[std::size_t(top + y) * size.width + left];
    std::fill(row - 1, row + sheet.width + 1, pixelOf(palette.border));
    if (y >= 0 && y < sheet.height) std::copy_n(sheet.row(y), sheet.width, row);
  }
  desktop.picture().put({0, 0, size.width, size.height}, pixels);
  return desktop;
}

}  // namespace

const MessageMap& SheetPreviewDialog::GetMessageMap() const {
  using Dialog = SheetPreviewDialog;
  static const auto map = MessageMapOf<Dialog>(CDialog::GetMessageMap())
                              .command(previous, [](Dialog& dialog) { dialog.turn(-1); })
                              .command(next, [](Dialog& dialog) { dialog.turn(1); })
                              .control(CBN_SELCHANGE, plateList, &Dialog::showPlate)
                              .message(WM_SIZE, [](Dialog& dialog) { dialog.paintSoon(); })
                              .message(WM_TIMER, [](Dialog& dialog) { dialog.paint(); })
                              .message(painted, &Dialog::show);
  return map;
}

Result SheetPreviewDialog::showSheets(const Outcome<print::Job>& job, const print::Stock& stock) {
  Outcome<std::vector<print::Sheet>> sheets = job ? print::sheetsOf(*job, stock) : job.result();
  sheets_.clear();
  // What is still being painted was one of those before.
  ++paintings_;
  if (sheets) {
    job_ = *job;
    job_.pageNames = description.pageNames;
    sheets_ = std::move(*sheets);
  } else {
    SetDlgItemText(pictureLabel, sheets.reason());
  }
  // It takes room from the picture, which is painted for what is left.
  if (GetDlgItem(plateList)) showItem(plateList, sheets && job_.separation.isOn);
  // Stays on the same sheet where it can: from the fifth sheet, a new job of three leads to the
  // third. It also renews buttons, caption and picture.
  turn(0);
  return sheets.result();
}

std::string SheetPreviewDialog::captionOf(const print::Sheet& sheet) const {
  const document::PaperType* paper = document::paperOfSize(sheet.width, sheet.height);
  const NumberFormat as = description.lengths({});
  const auto written = [&as](std::int32_t side, bool withName) {
    return units::format(side, as.unit, {.decimals = 1, .withName = withName}, as.resolution);
  };
  const std::string size = paper
                               ? std::string(paper->name)
                               : written(sheet.width, false) + " × " + written(sheet.height, true);
  // A page that lies on the sheet several times is named once, in the order of the places.
  std::vector<std::size_t> pages;
  for (const print::Sheet::Place& place : sheet.places) {
    if (std::ranges::count(pages, place.page) == 0) pages.push_back(place.page);
  }
  std::string names;
  for (std::size_t i = 0; i < std::min(pages.size(), mostPagesNamed); ++i) {
    names += (i == 0 ? "" : ", ") + nameOf(job_, pages[i]);
  }
  if (pages.size() > mostPagesNamed) names += "…";
  return filled(loadString(texts::printSheetOf),
                {std::to_string(shown_ + 1), std::to_string(sheets_.size()), size}) +
         '\n' + names;
}

void SheetPreviewDialog::turn(int by) {
  const int last = int(sheets_.size()) - 1;
  // Without sheets `last` is -1, and the outer `max` brings that back to 0, so the lower bound has
  // to be applied last. Both buttons are then disabled, as 0 is neither above 0 nor below -1.
  shown_ = std::max(0, std::min(shown_ + by, last));
  enableItem(previous, shown_ > 0);
  enableItem(next, shown_ < last);
  SetDlgItemText(captionLabel, sheets_.empty() ? "\n" : captionOf(sheets_[std::size_t(shown_)]));
  paintSoon();
}

void SheetPreviewDialog::paintSoon() {
  // Setting a timer of the same number replaces it, so each call begins the delay anew, and a
  // series of WM_SIZE ends in one painting.
  SetTimer(paintTimer, paintDelay);
}

void SheetPreviewDialog::paint() {
  // A timer goes on firing until it is killed, and the sheet would be painted again and again.
  KillTimer(paintTimer);
  const PixelRect room = GetDlgItem(pictureLabel)->GetClientRect();
  if (sheets_.empty() || room.grown(-border).isEmpty()) return;
  const PixelSize paper = room.grown(-border).size();
  const double scale = GetScale();
  const auto inPixels = [scale](int length) { return int(length * scale); };
  const PixelSize pixels{inPixels(paper.width), inPixels(paper.height)};
  // Job and sheet are copied, as the dialog may get others while an errand still paints these.
  // Raising the number here makes each earlier picture out of date.
  const auto picture = [job = job_, sheet = sheets_[std::size_t(shown_)], room, scale, pixels,
                        number = ++paintings_](Progress& progress) {
    Painted painted{number, room.size(), scale};
    if (job.separation.isOn) {
      painted.plates = std::make_shared<const std::vector<print::PlatePicture>>(
          print::platePicturesOf(job, sheet, pixels, progress));
      painted.sheet = std::make_shared<const raster::Picture>(
          print::pictureOf(job, sheet, pixels, *painted.plates));
    } else {
      painted.sheet =
          std::make_shared<const raster::Picture>(print::pictureOf(job, sheet, pixels, progress));
    }
    return painted;
  };
  // Each ink takes as long as all together do.
  if (!job_.madePage && !job_.separation.isOn) {
    Progress atOnce;
    return show(picture(atOnce));
  }
  // The errand holds the window's handle and not the dialog, and touches no member. Its result
  // reaches `show` through the message queue, unless it was cancelled.
  painting_ = Errand([picture, window = GetSafeHwnd()](Progress& progress) {
    const Painted done = picture(progress);
    if (!progress.isCancelled()) ::PostMessage(window, painted, done);
  });
}

void SheetPreviewDialog::show(const Painted& picture) {
  // The user may have turned to another sheet.
  if (picture.number != paintings_) return;
  painted_ = picture;
  if (GetDlgItem(plateList)) listPlates();
  showPlate();
}

void SheetPreviewDialog::listPlates() {
  auto& list = *GetDlgItem<CComboBox>(plateList);
  // Emptying the list loses the selection, so the ink is remembered by its name and chosen again
  // if the new sheet has it; otherwise the first line, for all inks, stays chosen. The lines must
  // keep the order of the plates, because `showPlate` finds a plate by its line.
  const std::string chosen = list.GetCurSel() > 0 ? list.GetLBText(list.GetCurSel()) : "";
  list.ResetContent();
  if (!painted_.plates) return;
  list.AddString(loadString(texts::printAllInks));
  list.SetCurSel(0);
  for (const print::PlatePicture& each : *painted_.plates) {
    const int line = list.AddString(each.plate.name);
    if (each.plate.name == chosen) list.SetCurSel(line);
  }
}

void SheetPreviewDialog::showPlate() {
  if (!painted_.sheet || painted_.sheet->pixels.empty()) return;
  const int chosen = painted_.plates ? GetDlgItem<CComboBox>(plateList)->GetCurSel() : 0;
  const raster::Picture single = chosen > 0
                                     ? print::pictureOf(job_, sheets_[std::size_t(shown_)],
                                                        (*painted_.plates)[std::size_t(chosen) - 1])
                                     : raster::Picture();
  // Room and scale are those for which the picture was painted, not those the label may have by
  // now.
  GetDlgItem<CStatic>(pictureLabel)
      ->SetBitmap(onDesktop(chosen > 0 ? single : *painted_.sheet, painted_.room, painted_.scale));
}
