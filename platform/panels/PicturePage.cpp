// The page for tiles in any colours: of a picture, or of a small drawing.

#include <algorithm>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/dialogs/PictureFill.h"
#include "names/texts/panels.h"
#include "panels/TilePage.h"
#include "raster/Image.h"

namespace panels {

namespace {

using fills::DrawingPattern;
using fills::FillKind;
using fills::ImagePattern;

using enum dialogs::PictureFill::Control;

// Takes its tiles from the bound sources: take() turns a source into a fill, moves its content
// into the page's own and sets a size for the tile. The fill holds either an image or a drawing,
// and the methods below tell them apart by whether as<ImagePattern>() gives null.
class PicturePage : public TilePage {
 public:
  PicturePage(const fills::Fill& before, const FillSubject& subject)
      : TilePage(dialogs::pictureFill, texts::fillPicture,
                 before.as<DrawingPattern>() ? before.kind() : FillKind::imagePattern, before,
                 subject) {}

  bool isFor(FillKind kind) const override {
    return kind == FillKind::imagePattern || kind == FillKind::drawingPattern;
  }
  bool isComplete() const override {
    const auto* picture = fill_.as<ImagePattern>();
    return picture ? bool(picture->image) : bool(fill_.as<DrawingPattern>()->drawing);
  }
  // Acts as if the user had pressed the fromFile control, so both ways share one handler.
  // SendMessage returns only after that has run.
  void complete() override { SendMessage(WM_COMMAND, fromFile); }

 protected:
  void bind() override {
    bindSources([this](const TileSource& source) { return take(source); });
    bindTiles();
  }

  // Without a picture or drawing the sample is an empty fill, so there is no attempt to draw a
  // missing one.
  fills::Fill sample() const override { return isComplete() ? TilePage::sample() : fills::Fill(); }

  void showRest() override {
    TilePage::showRest();
    if (!isComplete()) return SetDlgItemText(natureLabel, loadString(texts::pictureNone));
    const auto* picture = fill_.as<ImagePattern>();
    // The name may hold a whole path; only its last part is shown, such as "sky.png" for
    // "photos/sky.png".
    const std::filesystem::path name = picture ? picture->name : fill_.as<DrawingPattern>()->name;
    SetDlgItemText(nameLabel, name.filename().string());
    SetDlgItemText(natureLabel, !picture ? loadString(texts::pictureLines)
                                         : filled(loadString(texts::picturePixels),
                                                  {std::to_string(picture->image->width()),
                                                   std::to_string(picture->image->height())}));
  }

 private:
  /// What the tiles may be made of.
  TileKind wanted() const {
    // Without a test of what is offered, the source decides. If neither kind is offered, the first
    // check wins and asks for a picture.
    if (!subject_.offers) return TileKind::asNeeded;
    return !subject_.offers(FillKind::drawingPattern) ? TileKind::picture
           : !subject_.offers(FillKind::imagePattern) ? TileKind::drawing
                                                      : TileKind::asNeeded;
  }

  /// How the tiles lie beside each other stays.
  Result take(const TileSource& source) {
    const Outcome<fills::Fill> made = patternOf(source, subject_.look, wanted());
    // A failure returns before fill_ is touched, so the former tiles stay.
    if (!made) return made.result();
    // Copied first, because the next assignment replaces the content and its tiling with it.
    const fills::Tiling before = *fill_.tiling();
    fill_.content = made->content;
    *fill_.tiling() = before;
    // Of a photograph in its own size the object would show a corner.
    const Rect object = subject_.frame.toPage.mapBox(subject_.frame.box);
    // The size comes from the made fill, as fill_ has its old tiling back by now.
    const double width = made->tiling()->width, height = made->tiling()->height;
    const double fitting =
        double(std::max(object.width(), object.height())) / std::max(width, height);
    // Pictures are only ever made smaller: for an object of 200 by 100, one of 800 by 400 gets the
    // scale 0.25, and one of 50 by 50 keeps its size. Drawings always keep theirs.
    const double scale = made->as<ImagePattern>() ? std::min(fitting, 1.0) : 1;
    setTileSize(width * scale, height * scale);
    return {};
  }
};

}  // namespace

std::unique_ptr<FillPage> makePicturePage(const fills::Fill& before, const FillSubject& subject) {
  return std::make_unique<PicturePage>(before, subject);
}

}  // namespace panels
