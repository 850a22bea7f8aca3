// What lies behind everything on the pages.

#include "base/Files.h"
#include "base/Strings.h"
#include "filters/ForeignPicture.h"
#include "module/app/Messages.h"
#include "module/options/Pages.h"
#include "module/options/WPageInfo.h"
#include "names/dialogs/PageBackground.h"
#include "names/texts/pages.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "windows/controls/CStatic.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CFileDialog.h"

namespace {

using document::PageBackground;
using Kind = PageBackground::Kind;
using enum dialogs::PageBackground::Control;

// The kinds stand in their order.
constexpr int firstKind = none;
constexpr int lastKind = image;
constexpr double largestImage = 457'200'000;

std::int32_t lengthOf(int pixels, Resolution resolution) {
  return toUnit(pixels * double(unitsPerInch) / resolution.perInch());
}

class WSPageBackgroundPage : public WSPageInfoPageBase {
 public:
  WSPageBackgroundPage() : WSPageInfoPageBase(dialogs::pageBackground) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSPageBackgroundPage>(WSPageInfoPageBase::GetMessageMap())
                                .commands(firstKind, lastKind, &WSPageBackgroundPage::OnKind)
                                .command(chooseColour, &WSPageBackgroundPage::OnChooseColour)
                                .command(chooseImage, &WSPageBackgroundPage::OnChooseImage);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    background_ = GetPageInfo().setup.background;
    if (background_.colour.isNone()) background_.colour = colour::Colour::rgb(255, 255, 255);
    showImageSize();
    CheckDlgButton(boxPrinted, GetPageInfo().setup.printsBackground);
    show();
    return focusToFirst;
  }

  bool OnKillActive() override {
    if (!WSPageInfoPageBase::OnKillActive()) return false;
    IDrawPageSetupData& setup = GetPageInfo().setup;
    if (background_.kind == Kind::image) {
      background_.width = toUnit(GetDlgItem<WNumbox>(boxWidth)->GetValue());
      background_.height = toUnit(GetDlgItem<WNumbox>(boxHeight)->GetValue());
    }
    // The colour of a background that there is not tells nothing.
    if (background_.kind != Kind::none || setup.background.kind != Kind::none) {
      setup.background = background_;
    }
    setup.printsBackground = IsDlgButtonChecked(boxPrinted);
    return true;
  }

 private:
  void showImageSize() {
    const NumberFormat format{.range = {unitsPerMillimetre, largestImage},
                              .unit = GetPageInfo().setup.horizontalUnits,
                              .units = units::lengths()};
    GetDlgItem<WNumbox>(boxWidth)->Initialize(format, background_.width);
    GetDlgItem<WNumbox>(boxHeight)->Initialize(format, background_.height);
  }

  void show() {
    const Kind kind = background_.kind;
    CheckRadioButton(firstKind, lastKind, firstKind + int(kind));
    GetDlgItem<CStatic>(sample)->SetBitmap(swatches::ofColour(background_.colour, {48, 20}));
    const raster::Image* const shown = background_.image.get();
    SetDlgItemText(
        imageSize,
        shown ? std::to_string(shown->width()) + " × " + std::to_string(shown->height()) : "");
    for (const int control : {boxWidth, boxHeight}) {
      enableItem(control, kind == Kind::image && shown);
    }
    enableItem(boxPrinted, kind != Kind::none);
  }

  void OnKind(UINT button) {
    background_.kind = Kind(button - firstKind);
    background_.kind == Kind::image && !background_.image ? OnChooseImage() : show();
  }

  void OnChooseColour() {
    ColourDialog dialog(background_.colour);
    if (dialog.DoModal() != IDOK) return;
    background_.colour = dialog.colour;
    background_.kind = Kind::colour;
    show();
  }

  void OnChooseImage() {
    CFileDialog dialog(CFileDialog::For::opening, this);
    dialog.types = {
        {loadString(texts::pagesImageFiles), "*.png;*.jpg;*.jpeg;*.tif;*.tiff;*.gif;*.bmp"}};
    if (dialog.DoModal() == IDOK) takeImage(dialog.GetPathName());
    if (!background_.image && background_.kind == Kind::image) background_.kind = Kind::none;
    show();
  }

  void takeImage(const std::string& path) {
    const auto file = InputFile::open(path);
    Progress progress;
    const Outcome<raster::ImagePtr> read =
        file ? filters::readPicture(*file, progress) : Outcome<raster::ImagePtr>(file.result());
    if (!read) return ShowWarningText(read.result().reason());
    const raster::Properties& properties = (*read)->properties();
    background_ = {.kind = Kind::image,
                   .colour = background_.colour,
                   .image = *read,
                   .file = {},
                   .width = lengthOf((*read)->width(), properties.horizontal),
                   .height = lengthOf((*read)->height(), properties.vertical)};
    showImageSize();
  }

  PageBackground background_;
};

}  // namespace

options::Page options::makeBackgroundPage() {
  return std::make_unique<WSPageBackgroundPage>();
}
