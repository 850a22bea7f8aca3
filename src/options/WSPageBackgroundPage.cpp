// What lies behind everything on the pages.

#include "base/Answering.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "filters/ForeignPicture.h"
#include "module/app/Messages.h"
#include "module/options/Pages.h"
#include "module/options/WPageInfo.h"
#include "names/dialogs/PageBackground.h"
#include "names/texts/pages.h"
#include "panels/ColourComboBox.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CFileDialog.h"

namespace fs = std::filesystem;

namespace {

using document::PageBackground;
using Kind = PageBackground::Kind;
using enum dialogs::PageBackground::Control;

// The kinds stand in their order.
constexpr int firstKind = none;
// The buttons from firstKind to here must have consecutive numbers in the order of Kind, since
// show adds the kind to firstKind and OnKind subtracts it again.
constexpr int lastKind = image;
// The upper limit of both size boxes, in the units of the document.
constexpr double largestImage = 457'200'000;

std::int32_t lengthOf(int pixels, Resolution resolution) {
  // Pixels divided by pixels per inch are inches: 600 pixels at 300 per inch give 2, so the length
  // is twice unitsPerInch. The product is formed in double and cannot overflow an int.
  return toUnit(pixels * double(unitsPerInch) / resolution.perInch());
}

// Edits a copy of the page's background and hands it to the shared page info only when the page is
// left. The handlers change the copy and call show, which sets and enables the controls from it.
// The path of the picture is kept apart in file_, because whether the background refers to that
// file or holds the picture itself is decided by the radio buttons at the end.
class WSPageBackgroundPage : public WSPageInfoPageBase {
 public:
  WSPageBackgroundPage() : WSPageInfoPageBase(dialogs::pageBackground) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSPageBackgroundPage>(WSPageInfoPageBase::GetMessageMap())
                                .commands(firstKind, lastKind, &WSPageBackgroundPage::OnKind)
                                .control(CBN_DROPDOWN, colours, &WSPageBackgroundPage::OnColour)
                                .command(chooseImage, &WSPageBackgroundPage::OnChooseImage)
                                .command(ownSize, &WSPageBackgroundPage::OnOwnSize)
                                .command(customSize, &WSPageBackgroundPage::show)
                                .control(NBN_CHANGE, boxWidth, &WSPageBackgroundPage::OnWidth)
                                .control(NBN_CHANGE, boxHeight, &WSPageBackgroundPage::OnHeight);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    background_ = GetPageInfo().setup.background;
    // Gives the colour box something to show if the user turns to a plain colour. OnKillActive
    // sees to it that this white alone changes nothing.
    if (background_.colour.isNone()) background_.colour = colour::Colour::rgb(255, 255, 255);
    file_ = background_.file;
    colour_.emplace(*GetDlgItem<CComboBox>(colours), false);
    // A picture without a path can only be embedded. In the other cases linking is preselected,
    // also for a picture that is yet to be chosen.
    CheckRadioButton(linked, embedded, background_.image && file_.empty() ? embedded : linked);
    // The natural size can be asked only if there is a picture, so the test for one must stand
    // first.
    const bool isOwnSize = !background_.image || (background_.width == naturalWidth() &&
                                                  background_.height == naturalHeight());
    CheckRadioButton(ownSize, customSize, isOwnSize ? ownSize : customSize);
    CheckDlgButton(keepsAspect, true);
    CheckDlgButton(boxPrinted, GetPageInfo().setup.printsBackground);
    show();
    return focusToFirst;
  }

  /// The page of the size may have got another unit.
  bool OnSetActive() override {
    followRulers();
    // Formats the lengths anew after the unit may have changed. The values themselves stay the
    // same.
    showImageSize();
    return WSPageInfoPageBase::OnSetActive();
  }

  bool OnKillActive() override {
    if (!WSPageInfoPageBase::OnKillActive()) return false;
    IDrawPageSetupData& setup = GetPageInfo().setup;
    // Starts empty and is filled only for a linked picture, so an embedded one or another kind of
    // background leaves no path behind.
    background_.file = "";
    if (background_.kind == Kind::image) {
      const bool isLinked = !file_.empty() && IsDlgButtonChecked(linked);
      std::error_code none;
      // A place that does not answer is not asked whether the file exists, as the second test is
      // then skipped. The error code keeps exists from throwing.
      if (isLinked && !(isAnswering(file_) && fs::exists(file_, none))) {
        ShowWarningText(filled(loadString(texts::backgroundFileIsMissing), {file_}));
        // The page stays open, and the page info has not been touched yet.
        return false;
      }
      if (isLinked) background_.file = file_;
    }
    // The colour of a background that there is not tells nothing.
    if (background_.kind != Kind::none || setup.background.kind != Kind::none) {
      setup.background = background_;
    }
    setup.printsBackground = IsDlgButtonChecked(boxPrinted);
    return true;
  }

 private:
  std::int32_t naturalWidth() const {
    // Must not be called without a picture. The same holds for the height.
    return lengthOf(background_.image->width(), background_.image->properties().horizontal);
  }
  std::int32_t naturalHeight() const {
    return lengthOf(background_.image->height(), background_.image->properties().vertical);
  }

  void showImageSize() {
    const NumberFormat format = GetPageInfo().lengths(unitsPerMillimetre, largestImage);
    GetDlgItem<WNumbox>(boxWidth)->Initialize(format, background_.width);
    GetDlgItem<WNumbox>(boxHeight)->Initialize(format, background_.height);
  }

  void show() {
    const Kind kind = background_.kind;
    const bool isImage = kind == Kind::image && background_.image;
    CheckRadioButton(firstKind, lastKind, firstKind + int(kind));
    colour_->show(background_.colour);
    const raster::Image* const shown = background_.image.get();
    // The file name is shown if there is one. Otherwise an embedded picture is told by its pixels,
    // such as "800 × 600", and without a picture the text is empty.
    const std::string size =
        shown ? std::to_string(shown->width()) + " × " + std::to_string(shown->height()) : "";
    SetDlgItemText(file, file_.empty() ? size : fs::path(file_).filename().string());
    enableItem(colours, kind == Kind::colour);
    // Linking needs a path, which a picture that came embedded in the drawing does not have.
    enableItem(linked, isImage && !file_.empty());
    enableItem(embedded, isImage);
    for (const int control : {ownSize, customSize}) enableItem(control, isImage);
    for (const int control : {boxWidth, boxHeight, keepsAspect}) {
      // The boxes are open only for a custom size. This reads the radio button, so clicking either
      // size button must lead here.
      enableItem(control, isImage && IsDlgButtonChecked(customSize));
    }
    enableItem(boxPrinted, kind != Kind::none);
  }

  void OnKind(UINT button) {
    background_.kind = Kind(button - firstKind);
    // Turning to a picture when none has been loaded asks for one at once. OnChooseImage calls
    // show itself, whatever comes of it.
    background_.kind == Kind::image && !background_.image ? OnChooseImage() : show();
  }

  void OnColour() {
    // Nothing comes back if the choice is given up, and the colour stays.
    if (const auto chosen = colour_->choose()) background_.colour = *chosen;
    show();
  }

  void OnOwnSize() {
    background_.width = naturalWidth();
    background_.height = naturalHeight();
    // The size boxes are filled here because show only enables them and does not write their
    // values.
    showImageSize();
    show();
  }

  void OnWidth() {
    background_.width = toUnit(GetDlgItem<WNumbox>(boxWidth)->GetValue());
    if (!IsDlgButtonChecked(keepsAspect)) return;
    // The proportion is that of the picture's natural size, not of the last values in the boxes.
    // For a natural 800 by 600, a width of 400 gives a height of 300. An earlier distortion is
    // thus undone by the next edit.
    background_.height = toUnit(double(background_.width) * naturalHeight() / naturalWidth());
    GetDlgItem<WNumbox>(boxHeight)->SetValue(background_.height);
  }
  void OnHeight() {
    background_.height = toUnit(GetDlgItem<WNumbox>(boxHeight)->GetValue());
    if (!IsDlgButtonChecked(keepsAspect)) return;
    // The same proportion the other way: a height of 300 gives a width of 400.
    background_.width = toUnit(double(background_.height) * naturalWidth() / naturalHeight());
    GetDlgItem<WNumbox>(boxWidth)->SetValue(background_.width);
  }

  void OnChooseImage() {
    CFileDialog dialog(CFileDialog::For::opening, this);
    dialog.types = {
        {loadString(texts::pagesImageFiles), "*.png;*.jpg;*.jpeg;*.tif;*.tiff;*.gif;*.bmp"}};
    if (dialog.DoModal() == IDOK) takeImage(dialog.GetPathName());
    // After a cancelled or failed choice without an earlier picture, the kind falls back to none,
    // so that no picture background remains without a picture. An earlier one stays in use.
    if (!background_.image && background_.kind == Kind::image) background_.kind = Kind::none;
    show();
  }

  // Reads and checks the file completely before changing anything, so each early return leaves the
  // former picture, path and size in place.
  void takeImage(const std::string& path) {
    const auto opened = InputFile::open(path);
    Progress progress;
    const Outcome<raster::ImagePtr> read = opened ? filters::readPicture(*opened, progress)
                                                  : Outcome<raster::ImagePtr>(opened.result());
    if (!read) return ShowWarningText(read.result().reason());
    const auto header = filters::readPictureHeader(*opened);
    // A file with several pictures does not say which one is meant and is refused.
    if (header && header->pages > 1)
      return ShowWarningText(loadString(texts::backgroundSeveralImages));
    background_.kind = Kind::image;
    background_.image = *read;
    file_ = path;
    CheckRadioButton(ownSize, customSize, ownSize);
    // The size of the former picture would not suit this one, so it starts at its natural size.
    // This also refreshes the controls.
    OnOwnSize();
    // A picture taken by code is no edit in a control, so the page is marked as changed here.
    SetModified();
  }

  // The working copy. The page info gets it in OnKillActive.
  PageBackground background_;
  /// From which the image came.
  std::string file_;
  // Empty until OnInitDialog, as it wraps a control of the dialog.
  std::optional<panels::ColourComboBox> colour_;
};

}  // namespace

options::Page options::makeBackgroundPage() {
  return std::make_unique<WSPageBackgroundPage>();
}
