#include "display/Play.h"

#include <gtest/gtest.h>

#include "display/DisplayList.h"
#include "display/Painting.h"
#include "document/DocumentData.h"
#include "platform/display/Samples.h"

TEST(Play, ARecordedDrawingLooksLikeTheDrawing) {
  constexpr PixelSize size{320, 200};
  constexpr double scale = 2.0 / unitsPerMillimetre;
  constexpr Matrix toPixels{scale, 0, size.width / 2.0, 0, -scale, size.height / 2.0};
  const auto document = samples::looks();
  const document::Version version = document->latest();
  const document::NodeId page = version.data().activePage;

  display::DisplayList list;
  ASSERT_TRUE(display::play(version, {.pages = {page}}, list));
  display::Painting painting(size, toPixels);
  list.play(painting.port());
  EXPECT_EQ(painting.finish(display::white).pixels,
            display::pictureOf({.version = version, .pages = {{page, {}}}}, toPixels, size).pixels);
}

TEST(Play, StopsWhenItIsCancelled) {
  const auto document = samples::looks();
  display::DisplayList list;
  Progress progress;
  progress.cancel();
  EXPECT_FALSE(display::play(document->latest(), {}, list, &progress));
}
