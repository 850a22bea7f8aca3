// The pages for tiles: of dots in two colours, and of a picture from a file.

#include <algorithm>

#include "base/Files.h"
#include "base/Strings.h"
#include "fills/Library.h"
#include "panels/FillPage.h"
#include "panels/Swatch.h"
#include "raster/Files.h"
#include "raster/Image.h"
#include "windows/controls/CListBox.h"
#include "windows/dialogs/CFileDialog.h"

namespace panels {

namespace {

using fills::DotPattern;
using fills::FillKind;
using fills::ImagePattern;

// Edits a pattern of dots through bindings: each control gets one function that reads its value
// out of the fill and one that writes it back.
class DotsPage : public FillPage {
 public:
  DotsPage(const fills::Fill& before, const FillSubject& subject)
      : FillPage(9303, "fill.dots", FillKind::dotPattern, before, subject) {}

 protected:
  void bind() override {
    CListBox& list = *GetDlgItem<CListBox>(patternList);
    for (const DotPattern::Dots& dots : patterns_) {
      // The samples keep the default fill's colours, so the list shows the shapes of the dots and
      // need not be drawn again when a colour changes.
      fills::Fill sample = fills::defaultFill(FillKind::dotPattern);
      sample.as<DotPattern>()->dots = dots;
      // The bitmap goes to the place that AddString returns. These places must match those in
      // patterns_, because the choice below uses them as indices.
      list.SetItemBitmap(list.AddString(""), swatches::inTrueSize(sample, {32, 32}));
    }
    // Dots that the library lacks give -1, so nothing is chosen, and they stay in the fill until
    // the user picks others.
    bindChoice(
        patternList,
        [this] {
          const auto found = std::ranges::find(patterns_, pattern_.dots);
          return found == patterns_.end() ? -1 : int(found - patterns_.begin());
        },
        [this](int place) { pattern_.dots = patterns_[place]; });
    // Each function takes its own copy of the member pointer, as the loop's variables are gone by
    // the time it is called.
    for (const auto& [id, part] : {std::pair(foreground, &DotPattern::foreground),
                                   std::pair(background, &DotPattern::background)}) {
      bindColour(
          id, false, [this, part = part] { return pattern_.*part; },
          [this, part = part](const colour::Colour& colour) { pattern_.*part = colour; });
    }
    bindTiles();
  }

 private:
  enum Control { patternList = 100, foreground, background };

  // Refers into fill_, so the fill's content must not be replaced while this page lives; change
  // its members instead.
  DotPattern& pattern_ = *fill_.as<DotPattern>();
  const std::vector<DotPattern::Dots>& patterns_ = fills::Library::ofProgram().dotPatterns();
};

/// It also places the tiles of a small drawing that came with a file.
class PicturePage : public FillPage {
 public:
  // A drawing keeps its kind; any other fill begins here as an image pattern.
  PicturePage(const fills::Fill& before, const FillSubject& subject)
      : FillPage(9304, "fill.picture",
                 before.as<fills::DrawingPattern>() ? before.kind() : FillKind::imagePattern,
                 before, subject) {}

  bool isFor(FillKind kind) const override {
    return kind == FillKind::imagePattern || kind == FillKind::drawingPattern;
  }

  // Gives false even if the user has just chosen a file, so the caller must ask again before it
  // goes on.
  bool complete() override {
    if (!lacksPicture()) return true;
    choosePicture();
    show();
    return false;
  }

 protected:
  void bind() override {
    bindButton(chooseButton, [this] { choosePicture(); });
    bindTiles();
  }

  void showRest() override {
    FillPage::showRest();
    const auto* image = fill_.as<ImagePattern>();
    // The test for a missing picture comes first, since an image pattern without a picture still
    // gives a pointer here.
    SetDlgItemText(nameLabel, lacksPicture() ? loadString("picture.none")
                              : image        ? image->name
                                             : fill_.as<fills::DrawingPattern>()->name);
  }

 private:
  enum Control { chooseButton = 100, nameLabel };
  // 256 MiB, as a shift by 20 multiplies by 1,048,576.
  static constexpr std::uint64_t largestFile = 256 << 20;

  bool lacksPicture() const { return fill_.as<ImagePattern>() && !fill_.as<ImagePattern>()->image; }

  void choosePicture() {
    CFileDialog dialog(CFileDialog::For::opening);
    dialog.title = loadString("picture.title");
    dialog.types = {{loadString("picture.files"), "*.png;*.jpg;*.jpeg;*.tif;*.tiff;*.gif;*.bmp"}};
    if (dialog.DoModal() != IDOK) return;
    const std::filesystem::path file = dialog.GetPathName();
    const Outcome<std::string> bytes = readFile(file, largestFile);
    // A failed read is passed on as a failed image, so the one check below reports both kinds of
    // error.
    const auto image = bytes ? raster::read(*bytes) : Outcome<raster::ImagePtr>(bytes.result());
    if (!image) {
      AfxMessageBox(image.reason(), MB_OK | MB_ICONEXCLAMATION);
      return;
    }
    // The new content is built, with a copy of the old tiling, before the old content is replaced.
    // The tiles therefore keep their arrangement.
    fill_.content = ImagePattern{file.filename().string(), *image, *fill_.tiling()};
    // The tile takes the picture's proportions.
    auto place = tilePlace(fill_, subject_.frame).value_or(fills::TilePlace());
    const PixelSize size = (*image)->size();
    // The width stays and the height follows: a tile 100 wide with a picture of 400 by 300 becomes
    // 75 high. The limits keep very long or flat pictures within what a tiling allows, at the cost
    // of their proportions.
    place.height = toUnit(std::clamp<double>(double(place.width) * size.height / size.width,
                                             fills::Tiling::smallest, fills::Tiling::greatest));
    setTilePlace(fill_, place, subject_.frame);
  }
};

}  // namespace

std::unique_ptr<FillPage> makeDotsPage(const fills::Fill& before, const FillSubject& subject) {
  return std::make_unique<DotsPage>(before, subject);
}

std::unique_ptr<FillPage> makePicturePage(const fills::Fill& before, const FillSubject& subject) {
  return std::make_unique<PicturePage>(before, subject);
}

}  // namespace panels
