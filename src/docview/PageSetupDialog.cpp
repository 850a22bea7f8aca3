/*
 * Runs the dialogs for the page set-up and for the page background. The set-up dialog fills its
 * controls from a copy of the set-up and writes them back in OnOK. The background dialog works the
 * other way: its handlers change the background at once and then call show(), which brings the
 * controls into line with it. Just the two image sides and the printing switch wait there until
 * OnOK. Callers therefore have to look at how a dialog was closed before they use its values.
 */
#include "module/docview/PageSetupDialog.h"

#include "base/Files.h"
#include "base/Strings.h"
#include "document/PaperTypes.h"
#include "filters/ForeignPicture.h"
#include "module/app/Messages.h"
#include "names/dialogs/PageBackground.h"
#include "names/dialogs/PageSetup.h"
#include "names/texts/pages.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "windows/controls/CStatic.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CFileDialog.h"

namespace {

using Kind = document::PageBackground::Kind;

// Controls of the setup.
using dialogs::PageSetup::boxBleed;
using dialogs::PageSetup::boxFacing;
using dialogs::PageSetup::boxFrame;
using dialogs::PageSetup::boxLeftFirst;
using dialogs::PageSetup::boxOnlyThis;
constexpr double largestBleed = 1000 * unitsPerMillimetre;

// Controls of the background. The kinds stand in their order.
using enum dialogs::PageBackground::Control;
// OnKind and show() turn a button into a kind and back by subtracting and adding this identifier.
// The buttons from none to image must therefore be consecutive and in the order of Kind.
constexpr int firstKind = none;
constexpr int lastKind = image;

constexpr double largestImage = 457'200'000;

// Pixels divided by pixels per inch are inches: 600 pixels at 300 per inch come to 2 inches, or 2
// * unitsPerInch.
std::int32_t lengthOf(int pixels, Resolution resolution) {
  return toUnit(pixels * double(unitsPerInch) / resolution.perInch());
}

}  // namespace

const MessageMap& WPageSetupDialog::GetMessageMap() const {
  // Built on the map of the base class, so that the handlers for size, paper and turning go on
  // working here.
  static const auto map = MessageMapOf<WPageSetupDialog>(WResizePageDialog::GetMessageMap())
                              .command(boxFacing, &WPageSetupDialog::OnFacing);
  return map;
}

bool WPageSetupDialog::OnInitDialog() {
  // A negative bleed is shown as 0, the lower end of the range.
  GetDlgItem<WNumbox>(boxBleed)->Initialize(
      {.range = {0, largestBleed}, .unit = unit(), .units = units::lengths()},
      std::max(setup.bleed, 0));
  CheckDlgButton(boxFacing, setup.hasFacingPages);
  CheckDlgButton(boxLeftFirst, setup.isLeftPageFirst);
  CheckDlgButton(boxOnlyThis, setup.forCurrentPage);
  // Reads the button for facing pages, so that one must have been checked before.
  OnFacing();
  return WResizePageDialog::OnInitDialog();
}

// Which page is the left one matters with facing pages alone. Disabling the box does not clear its
// check, and OnOK still stores it.
void WPageSetupDialog::OnFacing() {
  enableItem(boxLeftFirst, IsDlgButtonChecked(boxFacing));
}

void WPageSetupDialog::OnOK() {
  setup.bleed = toUnit(GetDlgItem<WNumbox>(boxBleed)->GetValue());
  setup.hasFacingPages = IsDlgButtonChecked(boxFacing);
  setup.isLeftPageFirst = IsDlgButtonChecked(boxLeftFirst);
  setup.forCurrentPage = IsDlgButtonChecked(boxOnlyThis);
  addsFrame = IsDlgButtonChecked(boxFrame);
  // Comes before width and height are read below, so that the set-up gets what the base class
  // leaves in them.
  WResizePageDialog::OnOK();
  const document::PaperType* paper = document::paperOfSize(width, height);
  // The paper follows from the size and not from the entry chosen in the list; 0 stands for a size
  // that no known paper has.
  setup.paperType = paper ? paper->number : 0;
  setup.width = width;
  setup.height = height;
}

const MessageMap& WPageBackgroundDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<WPageBackgroundDialog>(CDialog::GetMessageMap())
                              .commands(firstKind, lastKind, &WPageBackgroundDialog::OnKind)
                              .command(chooseColour, &WPageBackgroundDialog::OnChooseColour)
                              .command(chooseImage, &WPageBackgroundDialog::OnChooseImage);
  return map;
}

bool WPageBackgroundDialog::OnInitDialog() {
  // Gives the sample and the colour dialog a real colour to start from. The kind stays as it was,
  // so a page without background does not turn white by this.
  if (background.colour.isNone()) background.colour = colour::Colour::rgb(255, 255, 255);
  showImageSize();
  CheckDlgButton(boxPrinted, isPrinted);
  show();
  return CDialog::OnInitDialog();
}

// Initializes both boxes anew, so it runs at the start and after a new image, but not from show(),
// where it would throw away sides the user has typed.
void WPageBackgroundDialog::showImageSize() {
  const NumberFormat format{
      .range = {unitsPerMillimetre, largestImage}, .unit = unit_, .units = units::lengths()};
  GetDlgItem<WNumbox>(boxWidth)->Initialize(format, background.width);
  GetDlgItem<WNumbox>(boxHeight)->Initialize(format, background.height);
}

// Changes controls only, never the background, so it can be called after any change.
void WPageBackgroundDialog::show() {
  const Kind kind = background.kind;
  CheckRadioButton(firstKind, lastKind, firstKind + int(kind));
  GetDlgItem<CStatic>(sample)->SetBitmap(swatches::ofColour(background.colour, {48, 20}));
  const raster::Image* const image = background.image.get();
  // The size in pixels, such as "640 × 480", or empty while there is no image.
  SetDlgItemText(
      imageSize,
      image ? std::to_string(image->width()) + " × " + std::to_string(image->height()) : "");
  for (const int control : {boxWidth, boxHeight}) {
    // The sides can be edited only while the image is the chosen kind and has been loaded.
    enableItem(control, kind == Kind::image && background.image);
  }
  enableItem(boxPrinted, kind != Kind::none);
}

void WPageBackgroundDialog::OnKind(UINT button) {
  background.kind = Kind(button - firstKind);
  // Choosing the image kind without an image asks for a file at once; if none comes of it,
  // OnChooseImage puts the kind back to none. An image loaded earlier is used again without
  // asking.
  if (background.kind == Kind::image && !background.image) OnChooseImage();
  show();
}

void WPageBackgroundDialog::OnChooseColour() {
  ColourDialog dialog(background.colour);
  if (dialog.DoModal() != IDOK) return;
  background.colour = dialog.colour;
  // Picking a colour also selects the colour kind, whichever kind was chosen before.
  background.kind = Kind::colour;
  show();
}

void WPageBackgroundDialog::OnChooseImage() {
  CFileDialog dialog(CFileDialog::For::opening, this);
  dialog.types = {
      {loadString(texts::pagesImageFiles), "*.png;*.jpg;*.jpeg;*.tif;*.tiff;*.gif;*.bmp"}};
  if (dialog.DoModal() == IDOK) {
    const auto file = InputFile::open(dialog.GetPathName());
    Progress progress;
    // A file that cannot be opened is turned into the same kind of outcome as one that cannot be
    // read, so one warning below serves both.
    const Outcome<raster::ImagePtr> image =
        file ? filters::readPicture(*file, progress) : Outcome<raster::ImagePtr>(file.result());
    if (!image) {
      ShowWarningText(image.result().reason());
    } else {
      const raster::Properties& properties = (*image)->properties();
      // The whole record is replaced: the colour is carried over for a later return to that kind,
      // and the sides come from the pixels and the resolution of the new image.
      background = {.kind = Kind::image,
                    .colour = background.colour,
                    .image = *image,
                    .file = {},
                    .width = lengthOf((*image)->width(), properties.horizontal),
                    .height = lengthOf((*image)->height(), properties.vertical)};
      showImageSize();
    }
  }
  // Reached after a cancelled or failed choice as well. Without an image the kind may not stay
  // image; an image from before is kept along with its kind.
  if (!background.image && background.kind == Kind::image) background.kind = Kind::none;
  show();
}

void WPageBackgroundDialog::OnOK() {
  // For the other kinds the boxes are disabled and the stored sides stay as they were.
  if (background.kind == Kind::image) {
    background.width = toUnit(GetDlgItem<WNumbox>(boxWidth)->GetValue());
    background.height = toUnit(GetDlgItem<WNumbox>(boxHeight)->GetValue());
  }
  isPrinted = IsDlgButtonChecked(boxPrinted);
  CDialog::OnOK();
}
