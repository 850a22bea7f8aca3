/*
 * Checks that a display::Renderer, which keeps its picture between calls and redraws parts of it,
 * ends with the very pixels that display::pictureOf draws in one go. The tests set the view with
 * move, hand over a scene with show, wait with finish and copy the result out with read. Between
 * these they scroll, zoom, interrupt the drawing and edit the document, so that anything stale in
 * the kept picture shows as a difference. Random edits come from generators with fixed seeds,
 * which makes a failing run repeatable. Two tests go below the renderer, to the scene painter's
 * stopping and to the placing of tiles in a view.
 */
#include "display/Renderer.h"

#include <gtest/gtest.h>

#include <atomic>
#include <mutex>
#include <random>

#include "display/Painting.h"
#include "display/ScenePainter.h"
#include "display/Tiles.h"
#include "display/ViewPicture.h"
#include "display/Zoom.h"
#include "document/DocumentData.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Containers.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Shapes.h"
#include "harness/Unlogged.h"
#include "platform/display/Samples.h"
#include "text/Layout.h"

using display::Pixel;
using display::Renderer;
using display::Scene;

namespace {

constexpr PixelSize size{500, 330};
constexpr double scale = 3.5 / unitsPerMillimetre;

// Zooms about the document's zero point, which lies in the middle of the view, and then moves by
// whole or partial pixels: the offsets are not scaled. With zoomed(1.5, 40) the zero point is at
// pixel (290, 165).
Matrix zoomed(double factor, double dx = 0, double dy = 0) {
  return {scale * factor, 0, size.width / 2.0 + dx, 0, -scale * factor, size.height / 2.0 + dy};
}

// The scene holds the version of this moment. After an edit a new scene has to be made and shown,
// or the renderer goes on with the old state.
Scene sceneOf(const ZAdadTransDoc& document) {
  const document::Version version = document.latest();
  return {.version = version, .pages = {{version.data().activePage, {}}}};
}

std::vector<Pixel> pixelsOf(const Renderer& renderer) {
  std::vector<Pixel> pixels;
  renderer.read([&](const display::Pixels& picture) {
    // Copied inside the call, because the picture is only lent to the callback and the renderer
    // may draw on it afterwards. Its rows follow each other without gaps.
    pixels.assign(picture.first,
                  picture.first + std::size_t(picture.size.width) * picture.size.height);
  });
  return pixels;
}

// The measure for the other tests: it begins from nothing, so it can't hold anything left from an
// earlier view or version.
std::vector<Pixel> drawnAtOnce(const ZAdadTransDoc& document, const Matrix& toPixels) {
  return display::pictureOf(sceneOf(document), toPixels, size).pixels;
}

/// One text in frames beside each other.
std::unique_ptr<ZAdadTransDoc> linkedTexts() {
  auto document = std::make_unique<ZAdadTransDoc>();
  text::CharacterFormat format;
  for (text::Type& type : format.types) type = {"Noto Sans", text::fromPoints(14), {}};
  const Result result = Unlogged::edit(*document, [&](document::Draft& draft) {
    const auto spot = document::Spot::frontOf(draft.version().data().activeLayer);
    text::Frame frame;
    frame.kind = text::Frame::Kind::box;
    frame.width = frame.height = 30 * unitsPerMillimetre;
    document::NodeId first = 0;
    for (int i = 0; i < 3; ++i) {
      // The left edges are 40 millimetres apart, at -60, -20 and 20, which leaves gaps of 10
      // between frames 30 wide.
      const Matrix place = Matrix::translation((i * 40 - 60) * unitsPerMillimetre, 100'000);
      const auto words = i == 0 ? "Lift the cover off.\nThen turn the shaft\nby hand until the "
                                  "mark stands opposite the notch.\nFasten it again."
                                : "";
      const auto id = addText(draft, text::Story::of(words, format), frame, place, spot);
      draft.change(id, [](document::Node& node) {
        node.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(0, 0, 0));
      });
      if (i == 0) first = id;
      // The new frame is linked to the last one of the chain so far, not to the first, so the
      // third follows the second.
      if (i > 0) linkFrames(draft, framesOf(draft.version(), *draft.find(first)).back(), id);
    }
    return Result();
  });
  // An ASSERT can't stand here, since it returns without a value and this function has to return
  // the document.
  EXPECT_TRUE(result);
  return document;
}

/// Changes a random object in one of the ways that users do.
void changeSomething(ZAdadTransDoc& document, std::mt19937& random) {
  // The layer and the details are taken from this version by reference and pointer, so it is held
  // until the edit is over.
  const document::Version version = document.latest();
  const document::Node& layer = *version.find(version.data().activeLayer);
  // The layer must have objects, as a remainder by zero is undefined. The changes below keep it
  // so: they hide, move or copy objects but remove none.
  const document::NodeId id = layer.children.at(random() % layer.children.size());
  const auto byte = [&] { return int(random() % 256); };
  const document::Details* const details = version.find(id)->details.get();
  const Result result = Unlogged::edit(document, [&](document::Draft& draft) {
    if (details && details->layout && random() % 2) {
      const text::Story& story = *details->layout->story();
      const int place = int(random() % (story.length() + 1));
      // An edit may fall on any place, the end included, and the range of up to three characters
      // may reach beyond the end of the story.
      const char* const words = random() % 3 ? "x" : "on and on ";
      setStory(draft, id, story.replace({place, place + byte() % 4}, words).story);
      return Result();
    }
    switch (random() % 6) {
      case 0:
        draft.change(id, [&](document::Node& node) {
          node.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(byte(), byte(), 9));
        });
        break;
      case 1:
        draft.transform(id, Matrix::rotation(byte()));
        break;
      case 2:
        draft.move(id, document::Spot::backOf(layer.id));
        break;
      case 3:
        draft.change(id, [&](document::Node& node) {
          node.flags.isVisibleItself = !node.flags.isVisibleItself;
        });
        break;
      case 4:
        // The copy stays where the object was and the object itself moves on, so the layer grows
        // and later edits have more to choose from.
        draft.copy(id, document::Spot::frontOf(layer.id));
        draft.shift(id, 20000, 10000);
        break;
      case 5:
        draft.changeDetails(id, [](document::Details& look) {
          look.lens = look.lens ? nullptr
                                : std::make_shared<const fills::Lens>(
                                      fills::Lens{.kind = fills::LensKind::invert});
        });
        break;
    }
    return Result();
  });
  ASSERT_TRUE(result);
}

struct Sample {
  const char* name;
  std::unique_ptr<ZAdadTransDoc> (*make)();

  // The name serves as the ending of the test's name, so it may have only letters, digits and
  // underscores.
  friend std::ostream& operator<<(std::ostream& out, const Sample& sample) {
    return out << sample.name;
  }
};

}  // namespace

class RendererOf : public testing::TestWithParam<Sample> {
 protected:
  // Made anew for each test, so that the edits of one are not seen by another.
  std::unique_ptr<ZAdadTransDoc> document_ = GetParam().make();
};

INSTANTIATE_TEST_SUITE_P(Samples, RendererOf,
                         testing::Values(Sample{"looks", samples::looks},
                                         Sample{"contents", samples::contents},
                                         Sample{"linkedTexts", linkedTexts}),
                         testing::PrintToStringParamName());

TEST_P(RendererOf, ScrollsToTheSamePixels) {
  Renderer renderer;
  renderer.show(sceneOf(*document_));
  // Each pair is counted from the middle and not from the pair before. From (-31, 17) to (900, 20)
  // is 931 pixels, more than the view's width of 500, so nothing of the last picture can be used
  // again.
  for (const auto& [dx, dy] : {std::pair{0, 0}, {40, 0}, {-31, 17}, {900, 20}, {3, -5}}) {
    renderer.move(zoomed(1.5, dx, dy), size);
    renderer.finish();
    EXPECT_EQ(pixelsOf(renderer), drawnAtOnce(*document_, zoomed(1.5, dx, dy))) << dx << ' ' << dy;
  }
}

/// Of objects that are much larger than the view only a part is made ready.
TEST_P(RendererOf, ScrollsAlongLargeObjectsToTheSamePixels) {
  constexpr double zoom = 400;
  // On the edge of a star.
  const RealPoint first{zoom * 3.5 * 14, zoom * 3.5 * 24};
  Renderer renderer;
  renderer.show(sceneOf(*document_));
  for (int i = 0; i < 40; ++i) {
    // The view starts 14 millimetres left of the zero point and 24 above it. A step of 290 by 130
    // pixels is smaller than the view, so part of each picture can be kept from the one before.
    const Matrix place = zoomed(zoom, first.x - 290 * i, first.y - 130 * i);
    renderer.move(place, size);
    renderer.finish();
    EXPECT_EQ(pixelsOf(renderer), drawnAtOnce(*document_, place)) << i;
  }
}

TEST_P(RendererOf, GoesOnWhereItWasInterrupted) {
  Renderer renderer;
  renderer.move(zoomed(1), size);
  renderer.show(sceneOf(*document_));
  for (int i = 0; i < 100; ++i) {
    renderer.redraw({i, 0, size.width, size.height});
    if (i % 10 == 0) renderer.move(zoomed(1 + i / 50.0), size);
    // The pauses grow from nothing to about two milliseconds, so that the drawing is interrupted
    // at different stages.
    if (i % 3 == 0) std::this_thread::sleep_for(std::chrono::microseconds(i * 20));
  }
  renderer.move(zoomed(1), size);
  renderer.finish();
  EXPECT_EQ(pixelsOf(renderer), drawnAtOnce(*document_, zoomed(1)));
}

/// Wherever it is stopped, also inside a lens that is the last thing on it.
TEST_P(RendererOf, NeverTakesAStoppedTileForDrawn) {
  const display::Zoom zoom(zoomed(1));
  const PixelRect visible = zoom.visible(size);
  display::ScenePainter painter;
  painter.move(zoom.toPixels, display::ScenePainter::windowAround(visible));
  painter.show(sceneOf(*document_));
  const raster::Picture picture =
      display::drawInTiles(visible, [&](display::Canvas& canvas, const PixelRect& tile) {
        for (int patience = 0;; ++patience) {
          // An attempt lets as many questions pass as there were attempts before it. A tile that
          // asks three times is stopped at the first, the second and the third question and is
          // finished by the fourth attempt.
          std::atomic<int> asked = 0;
          if (painter.draw(canvas, tile, [&] { return ++asked > patience; })) break;
        }
      });
  EXPECT_TRUE(picture.pixels == drawnAtOnce(*document_, zoomed(1)));
}

TEST_P(RendererOf, DrawsChangesAndTellsWhere) {
  // A window that looks only where the renderer tells it to.
  std::vector<Pixel> window(std::size_t(size.width) * size.height);
  std::mutex mutex;
  const Renderer* source = nullptr;
  // Declared after the window and the mutex, and so destroyed before them, because the callback
  // uses both.
  Renderer renderer([&](const PixelRect& part) {
    const std::lock_guard lock(mutex);
    source->read([&](const display::Pixels& picture) {
      for (int y = part.top; y < part.bottom; ++y) {
        std::copy(picture.row(y) + part.left, picture.row(y) + part.right,
                  window.begin() + std::ptrdiff_t(y) * size.width + part.left);
      }
    });
  });
  // The callback reaches the renderer through this pointer, so it is set before the first call
  // that can lead to drawing.
  source = &renderer;
  renderer.move(zoomed(1), size);
  std::mt19937 random(5);
  for (int i = 0; i < 60; ++i) {
    renderer.show(sceneOf(*document_));
    // One drawing in four isn't waited for, so the next version arrives while it may still be
    // under way.
    if (i % 4 != 3) renderer.finish();
    // A failed ASSERT leaves only changeSomething, so the loop has to look for it.
    if (HasFatalFailure()) return;
    changeSomething(*document_, random);
  }
  renderer.show(sceneOf(*document_));
  renderer.finish();
  EXPECT_EQ(pixelsOf(renderer), drawnAtOnce(*document_, zoomed(1)));
  // A part that changed without being told would still have its old pixels in the window.
  EXPECT_EQ(window, pixelsOf(renderer));
}

TEST(RendererOfText, IsRightAfterEveryKeyAndChangeOfLook) {
  const auto document = linkedTexts();
  const document::Version& first = document->version();
  const document::NodeId id = first.find(first.data().activeLayer)->children.front();
  Renderer renderer;
  renderer.move(zoomed(1), size);
  std::mt19937 random(3);
  for (int i = 0; i < 80; ++i) {
    renderer.show(sceneOf(*document));
    renderer.finish();
    ASSERT_TRUE(pixelsOf(renderer) == drawnAtOnce(*document, zoomed(1))) << i;
    const auto story = document->version().find(id)->details->story;
    const int place = int(random() % (story->length() + 1));
    const text::Range range{place, place + int(random() % 4)};
    // An f and an i may join into one ligature, a space or a new line moves the words after it,
    // and the last entry has a mark above and a tail below.
    constexpr const char* keys[] = {"", "f", "i", " ", "\n", "Åj"};
    TXT_SetAttributes look;
    look.paragraph.alignment = text::Alignment(random() % 6);
    look.character.types[0].underline = text::LineKind(random() % 3);
    look.character.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(i * 3, 0, 99));
    constexpr text::Field fields[] = {text::Field::alignment, text::Field::underline,
                                      text::Field::fill};
    // All three values above are filled in, but the set names the one field that is to be applied.
    look.set = {fields[random() % 3]};
    const text::Edit edit =
        i % 4 == 3 ? story->apply(range, look) : story->replace(range, keys[random() % 6]);
    ASSERT_TRUE(Unlogged::edit(*document, [&](document::Draft& draft) {
      setStory(draft, id, edit.story);
      return Result();
    }));
  }
}

TEST(RendererOfText, FollowsWhatLettersHoldAndNoLongerHold) {
  ZAdadTransDoc document;
  const WNodeHandle text = createArtisticText(document, {-400'000, 0}, "HEADING");
  document::NodeId photo = document::noNode;
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    const Rect box = draft.version().box(*draft.find(text.GetStaticID()));
    const auto outline = std::make_shared<const geometry::Path>(geometry::rectangle(box));
    // As in an envelope.
    draft.change(text.GetStaticID(), [&](document::Node& bent) { bent.path = outline; });
    document::Node node;
    node.pathType = document::PathType::curve;
    // Larger than the text by 90'000 units on each side, so that putting it inside also changes
    // what lies around the text.
    node.path = std::make_shared<const geometry::Path>(geometry::rectangle(box.grown(90'000)));
    node.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(200, 0, 0));
    photo = draft.add(node, document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  }));
  Renderer renderer;
  renderer.move(zoomed(1), size);
  // The same renderer is used throughout, so it has to find out by itself what changed from one
  // version to the next.
  const auto isRight = [&] {
    renderer.show(sceneOf(document));
    renderer.finish();
    return pixelsOf(renderer) == drawnAtOnce(document, zoomed(1));
  };
  EXPECT_TRUE(isRight());
  ASSERT_TRUE(LogInsetraPlaceInside({document, {document.handle(photo)}}, text, false));
  EXPECT_TRUE(isRight());
  ASSERT_TRUE(LogInsetraExtract(document, text));
  EXPECT_TRUE(isRight());
}

TEST(ViewPicture, TakesNothingOfATileThatHasBeenScrolledOutOfSight) {
  display::ViewPicture picture;
  picture.stretch({}, {40, 30}, display::white);
  display::Canvas tile;
  tile.begin({0, 0, 16, 16}, display::pixel(0, 0, 0));
  for (const PixelPoint shift : {PixelPoint{-50, 0}, {90, 0}, {0, -50}, {0, 90}}) {
    picture.put(tile, shift);
  }
  // The tile of 16 pixels falls wholly beside the view of 40 by 30, for instance at columns -50 to
  // -35 or 90 to 105, so all 1200 pixels stay white.
  EXPECT_EQ(std::count(picture.pixels(), picture.pixels() + 40 * 30, display::white), 40 * 30);
}
