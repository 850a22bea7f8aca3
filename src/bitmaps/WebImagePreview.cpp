// Shows the page, or the selected objects, as a compressed picture for the web.

#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "colour/WAppColorInfo.h"
#include "document/DocumentData.h"
#include "filters/PagePicture.h"
#include "module/app/WVGApp.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/KeptSettings.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "names/dialogs/WebImage.h"
#include "names/texts/bitmap-effects.h"
#include "panels/BoundPage.h"
#include "panels/PictureView.h"
#include "raster/Files.h"
#include "tools/base/Creation.h"
#include "windows/CWaitCursor.h"

namespace {

// Shows what a picture looks like as a JPEG of the chosen quality and how many bytes it takes.
// image_ stays untouched; showRest() encodes it anew for the present quality, so losses do not add
// up from one try to the next.
class WebImageDialog : public panels::BoundPage {
 public:
  WebImageDialog(raster::ImagePtr image, std::shared_ptr<const colour::Conversion> colours)
      : BoundPage(dialogs::webImage), image_(std::move(image)), colours_(std::move(colours)) {
    // Read before bind() connects the box with quality_, so that the box can begin with the kept
    // value.
    KeptSettings(kept).read({&quality_});
  }

 protected:
  using enum dialogs::WebImage::Control;

  void bind() override {
    view_.SubclassDlgItem(picture, *this);
    bindNumber(
        quality, panels::wholeNumbers(1, 100), [this] { return quality_; },
        [this](double chosen) { quality_ = int(std::lround(chosen)); });
  }

  void showRest() override {
    const auto file =
        raster::toBytes(*image_, raster::FileFormat::jpeg, *colours_, {.quality = quality_});
    // The encoded bytes are decoded again, so the user sees the real losses, and the size told
    // below belongs to the very same bytes.
    const auto seen = file ? raster::read(*file) : Outcome<raster::ImagePtr>(file.result());
    // If encoding or decoding fails, the former picture and its size stay on show together.
    if (!seen) return;
    view_.changeImage(*seen);
    SetDlgItemText(bytes, filled(loadString(texts::bitmapWebBytes),
                                 {std::to_string(image_->width()), std::to_string(image_->height()),
                                  fileSizeText(file->size())}));
  }

  void OnCancel() override {
    // The quality is kept on cancelling too, as the dialog is for looking and has no change to the
    // drawing that could be given up.
    KeptSettings(kept).write({quality_});
    BoundPage::OnCancel();
  }

 private:
  static constexpr const char* kept = "WebImage";

  raster::ImagePtr image_;
  std::shared_ptr<const colour::Conversion> colours_;
  panels::PictureView view_;
  int quality_ = 80;
};

/// As large as it is in the view.
void preview(WVGView& view) {
  const WVGDoc& drawing = *view.GetDocument();
  filters::PagePicture wanted{.page = drawing.version().data().activePage,
                              .objects = drawing.selection().ids(),
                              .onlyPrintable = false,
                              .colours = g_pVGApp->GetAppColorInfo().conversion()};
  const Rect area = areaOf(drawing.version(), wanted);
  constexpr double mostPixels = 4000;
  // Divides the width by the drawing units that one pixel of the view covers: 5000 units at 10 per
  // pixel make 500 pixels.
  const double pixels = area.width() / view.zoom().pixelsInDrawing(1);
  // Zooming in far would ask for a huge picture, so 10000 pixels become 4000. An area without
  // width still gets 1.
  wanted.size.width = int(std::clamp(std::round(pixels), 1.0, mostPixels));
  // The function around the painting ends the wait cursor before a message or the dialog opens.
  const auto image = [&] {
    const CWaitCursor waiting;
    return paint(drawing.version(), wanted);
  }();
  if (!image) return tools::report(image.result());
  WebImageDialog(*image, wanted.colours).DoModal();
}

}  // namespace

void addWebImagePreview(ViewCommands& map) {
  map.command(cmd::previewAsWebImage, &preview);
}
