// Effects, as a user finds them in the menu.
#include <gtest/gtest.h>

#include <ranges>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/operations/BitmapEffects.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "filters/PluginFilter.h"
#include "filters/Thumbnail.h"
#include "geometry/Shapes.h"
#include "harness/Answering.h"
#include "harness/RunningProgram.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/EffectTargets.h"
#include "module/bitmaps/WBitmapFXServices.h"
#include "module/filters/Importing.h"
#include "module/filters/Placing.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/dialogs/ColourMask.h"
#include "platform/document/Drawing.h"
#include "platform/raster/Samples.h"
#include "raster/Builder.h"
#include "raster/effects/Catalogue.h"
#include "windows/controls/CButton.h"

namespace {

/// It is selected.
document::NodeId addBitmap(WVGDoc& drawing, const raster::ImagePtr& image) {
  auto details = std::make_shared<document::Details>();
  details->image = image;
  details->imageBox = {0, 2 * unitsPerInch, 3 * unitsPerInch, 0};
  document::Node node;
  node.pathType = document::PathType::bitmap;
  node.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
  node.details = details;
  const document::NodeId id = drawing::add(drawing, {node}).front();
  drawing.TreeMgr()->SelectNode(drawing.handle(id));
  EXPECT_TRUE(LogObjectCreate(drawing));
  return id;
}

class Effects : public testing::Test {
 protected:
  void SetUp() override { show(raster::test::grainy(120, 80)); }

  void show(const raster::ImagePtr& image) { id_ = addBitmap(program_.document(), image); }

  const document::Node& node() { return *program_.document().version().find(id_); }
  raster::ImagePtr image() { return node().details->image; }

  RunningProgram program_;
  document::NodeId id_ = document::noNode;
};

}  // namespace

TEST_F(Effects, EveryCommandWorksAndCanBeUndone) {
  EXPECT_EQ(raster::effects::catalogue().size(),
            cmd::blackAndWhiteScan - cmd::brightnessAndContrast + 1);
  const raster::ImagePtr before = image();
  for (UINT command = cmd::brightnessAndContrast; command <= cmd::blackAndWhiteScan; ++command) {
    std::optional<Answering> answering(program_.frame());
    ASSERT_TRUE(program_.command(command)) << command;
    program_.settle();
    answering.reset();
    EXPECT_NE(image(), before) << command;
    EXPECT_GE(image()->width(), before->width()) << command;
    ASSERT_TRUE(program_.command(cmd::undo));
    EXPECT_EQ(image(), before) << command;
  }
}

TEST_F(Effects, WhatIsOnlyTriedLeavesNothing) {
  const raster::ImagePtr before = image();
  Answering escape(program_.frame(), VK_ESCAPE);
  ASSERT_TRUE(program_.command(cmd::blur));
  EXPECT_TRUE(escape.hasAnswered());
  EXPECT_EQ(image(), before);
}

/// They are paler in a copy that is as fine as the screen.
TEST_F(Effects, ThinLinesOfScansAreSeenWhileTheyBecomeBlackAndWhite) {
  program_.document().TreeMgr()->ClearSel();
  auto page = raster::Builder::make(raster::Kind::grey, {2400, 3600});
  page->fill({0, 0, 2400, 3600}, colour::Colour::rgb(236, 236, 236), raster::test::plain());
  page->fill({0, 1800, 2400, 1803}, colour::Colour::rgb(60, 60, 60), raster::test::plain());
  show(page->finish());
  const auto& effect = *raster::effects::findEffect("TwoLevelsEffect");
  const EffectPreview preview(program_.view(), effect,
                              EffectTargets::of(program_.document(), effect));
  const auto shown =
      preview.with([&](document::NodeId) { return raster::effects::Settings(effect); });
  const raster::Image& seen = *shown.at(id_).image;
  const auto isBlack = [&](int y) { return seen.row(y)[seen.width() / 2] == 0; };
  EXPECT_TRUE(std::ranges::any_of(std::views::iota(0, seen.height()), isBlack));
}

TEST_F(Effects, AreOfferedOnlyWhereTheyWork) {
  using raster::Kind;
  const auto shows = [&](Kind kind) {
    program_.document().TreeMgr()->ClearSel();
    show(*raster::converted(*raster::test::grainy(30, 20), kind, raster::test::plain()));
  };
  shows(Kind::blackWhite);
  EXPECT_FALSE(program_.command(cmd::blur));
  EXPECT_TRUE(program_.command(cmd::makeRoomForEffects));
  shows(Kind::grey);
  EXPECT_FALSE(program_.command(cmd::hueAndSaturation));
  EXPECT_TRUE(program_.command(cmd::invertColours));
  shows(Kind::cmyk);
  EXPECT_FALSE(program_.command(cmd::bandPass));
}

/// A crooked scan of a drawing becomes clean curves that lie on it.
TEST_F(Effects, AScanBecomesCurves) {
  Answering convert(program_.frame());
  ASSERT_TRUE(program_.command(cmd::toBlackAndWhite));
  const colour::Colour ink = colour::Colour::cmyk(100, 60, 0, 0);
  ASSERT_TRUE(LogOutline(program_.document(), ink));
  const std::size_t objects = program_.document().selection().size();
  Answering trace(program_.frame());
  ASSERT_TRUE(program_.command(cmd::traceBitmap));
  program_.settle();
  EXPECT_EQ(objects, 1u);
  EXPECT_NE(program_.document().selection().first(), id_);
  const Rect curves = program_.document().version().box(
      *program_.document().version().find(program_.document().selection().first()));
  const Rect picture = program_.document().version().box(node());
  EXPECT_TRUE(picture.grown(unitsPerInch / 40).contains(curves));
  const document::Version traced = program_.document().latest();
  int filled = 0;
  for (const document::Node* const curve : everythingIn(traced, {traced.data().activePage})) {
    if (!curve->fill || curve->fill->isNone()) continue;
    ++filled;
    EXPECT_EQ(curve->fill->as<fills::Uniform>()->colour, ink);
  }
  EXPECT_GT(filled, 0);
}

TEST_F(Effects, WhatIsCutOffAPictureIsNotTraced) {
  auto photo = *raster::Builder::make(raster::Kind::rgb, {60, 40});
  const colour::Conversion& plain = *colour::Conversion::plain();
  photo.fill({0, 0, 60, 40}, colour::Colour::rgb(150, 150, 150), plain);
  photo.fill({10, 5, 50, 15}, colour::Colour::black(), plain);
  program_.document().TreeMgr()->ClearSel();
  show(photo.finish());
  const Rect seen{0, 2 * unitsPerInch, 3 * unitsPerInch, unitsPerInch};
  ASSERT_TRUE(Unlogged::edit(program_.document(), [&](document::Draft& draft) {
    draft.change(id_, [&](document::Node& bitmap) {
      bitmap.path = std::make_shared<const geometry::Path>(geometry::rectangle(seen));
    });
    return Result();
  }));
  Answering trace(program_.frame());
  ASSERT_TRUE(program_.command(cmd::traceBitmap));
  program_.settle();
  ASSERT_NE(program_.document().selection().first(), id_);
  const document::Version& version = program_.document().version();
  const Rect curves = version.box(*version.find(program_.document().selection().first()));
  EXPECT_TRUE(seen.grown(unitsPerInch / 20).contains(curves));
}

TEST_F(Effects, ObjectsBecomeABitmap) {
  Answering answer(program_.frame());
  ASSERT_TRUE(program_.command(cmd::convertToBitmap));
  EXPECT_TRUE(answer.hasAnswered());
  const document::Node& made =
      *program_.document().version().find(program_.document().selection().first());
  EXPECT_NE(made.id, id_);
  EXPECT_EQ(made.details->image->size(), (PixelSize{900, 600}));
}

TEST_F(Effects, ChangeSeveralBitmapsInOneStep) {
  const document::NodeId first = id_;
  show(raster::test::grainy(40, 40));
  program_.document().TreeMgr()->SelectNode(program_.document().handle(first));
  ASSERT_EQ(program_.document().selection().size(), 2u);
  const raster::ImagePtr before = image();
  ASSERT_TRUE(program_.command(cmd::invertColours));
  for (const document::NodeId id : {first, id_}) {
    const auto& image = *program_.document().version().find(id)->details->image;
    EXPECT_GT(image.row(0)[2], 200) << "the corner was without red";
  }
  ASSERT_TRUE(program_.command(cmd::undo));
  EXPECT_EQ(image(), before);
}

/// The user picks a colour in the drawing and hides it.
TEST_F(Effects, AColourIsPickedAndHidden) {
  using enum dialogs::ColourMask::Control;
  auto half = *raster::Builder::make(raster::Kind::rgb, {60, 40});
  half.fill({0, 0, 30, 40}, colour::Colour::rgb(250, 240, 10), *colour::Conversion::plain());
  program_.document().TreeMgr()->ClearSel();
  show(half.finish());
  ASSERT_TRUE(program_.command(cmd::colourMask));
  program_.settle();
  auto& panel = dynamic_cast<CDialog&>(*program_.frame().dockerWindow(colourMaskPanel));
  EXPECT_FALSE(panel.GetDlgItem(dialogs::ColourMask::remove)->IsWindowEnabled());
  panel.GetDlgItem<CButton>(pick)->Click();
  const Rect box = program_.document().version().box(node());
  const Point place{int(box.left + box.width() / 4), int(box.bottom + box.height() / 2)};
  test_input::click(program_.view(), program_.view().zoom().toPixels(place));
  panel.GetDlgItem<CButton>(apply)->Click();
  program_.settle();
  ASSERT_TRUE(image()->alpha());
  EXPECT_EQ(image()->alpha()->row(20)[10], 0);
  EXPECT_EQ(image()->alpha()->row(20)[50], 255);
  panel.GetDlgItem<CButton>(dialogs::ColourMask::remove)->Click();
  EXPECT_FALSE(image()->alpha());
}

/// A bitmap can be changed by what a component brings: by its command, and by name.
TEST(ComponentEffects, WorkLikeTheProgramsOwn) {
  namespace fs = std::filesystem;
  const auto home = TemporaryFile::createFolder();
  {
    RunningProgram first({}, home->path());
    const fs::path folder = folders::userData() / "Plugins";
    fs::create_directories(folder);
    fs::copy(fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "plugins/relief.so",
             folder);
    Settings settings(first.app().settingsFile());
    settings.set("MasterComponentList/Relief", "HostID", "2");
    settings.set("MasterComponentList/Relief", "InprocServer32", (folder / "relief.so").string());
    ASSERT_TRUE(settings.save());
  }
  RunningProgram program({}, home->path());
  WVGDoc& drawing = program.document();
  const document::NodeId id = addBitmap(drawing, raster::test::grainy(40, 30));
  const auto image = [&] { return drawing.version().find(id)->details->image; };
  const raster::ImagePtr before = image();
  ASSERT_TRUE(program.command(cmd::firstComponentCommand));
  const raster::ImagePtr pressed = image();
  EXPECT_NE(pressed->colourAt({5, 5}), before->colourAt({5, 5}));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(image(), before);
  ASSERT_TRUE(LogBmpFx(drawing, {.effect = "Relief"}));
  EXPECT_EQ(image()->colourAt({5, 5}), pressed->colourAt({5, 5}));
  EXPECT_FALSE(LogBmpFx(drawing, {.effect = "Engraving Depth=2"}));

  // What a component may ask of the program while it has a dialog of its own.
  WBitmapFXServices services;
  WBitmapFXObject bitmap;
  ASSERT_EQ(services.Initialize(), S_OK);
  ASSERT_EQ(services.GetImages(bitmap), S_OK);
  std::ranges::fill(bitmap.samples, 0);
  bitmap.origin = {-10, 0};
  const Rect box = drawing.version().box(*drawing.version().find(id));
  ASSERT_EQ(services.PreviewEffect(bitmap), S_OK);
  EXPECT_LT(drawing.version().box(*drawing.version().find(id)).left, box.left);
  PixelPoint place{20, 15};
  ASSERT_EQ(services.ImageToDevice(place), S_OK);
  std::array<std::uint8_t, 3> colour{1, 1, 1};
  ASSERT_EQ(services.GetColorAtPoint(place, colour), S_OK);
  EXPECT_EQ(colour, (std::array<std::uint8_t, 3>{}));
  ASSERT_EQ(services.DeviceToImage(place), S_OK);
  EXPECT_NEAR(place.x, 20, 1);
  EXPECT_NEAR(place.y, 15, 1);
  services.EndPreview();
  EXPECT_EQ(drawing.version().box(*drawing.version().find(id)), box);
  bitmap.samples.pop_back();
  User user(program.frame());
  user.answers("did not work", IDOK);
  EXPECT_EQ(services.ApplyEffect(bitmap), E_FAIL);
}

static void usePluginsOfTheUser() {
  namespace fs = std::filesystem;
  const auto home = TemporaryFile::createFolder();
  {
    const RunningProgram first({}, home->path());
    fs::create_directories(folders::userData() / "Plugins");
    fs::copy(fs::read_symlink("/proc/self/exe").parent_path().parent_path() /
                 "plugins/sample.imageplugin",
             folders::userData() / "Plugins");
    fs::create_directories(folders::userData() / "Plugins" / "more");
    fs::copy(folders::userData() / "Plugins" / "sample.imageplugin",
             folders::userData() / "Plugins" / "more" / "other.imageplugin");
  }
  const fs::path picture = home->path() / "yellow.ppm";
  // It begins so light that it passes for a text.
  constexpr std::size_t width = 2000;
  ASSERT_TRUE(replaceFile(
      picture, "P6\n2000 1\n255\n" + std::string(width * 3 - 3, '\xff') + std::string(3, '\0')));
  RunningProgram program({}, home->path());
  const auto file = readForImport(picture, {});
  ASSERT_TRUE(file) << file.reason();
  ASSERT_TRUE(placeImport(program.document(), file->content, Matrix()));
  const auto pixel = [&] {
    const document::Version& version = program.document().version();
    return version.find(program.document().selection().first())
        ->details->image->colourAt({width - 1, 0});
  };
  EXPECT_EQ(pixel(), colour::Colour::rgb(0, 0, 0));
  ASSERT_TRUE(program.command(cmd::firstImageFilter));
  EXPECT_EQ(pixel(), colour::Colour::rgb(255, 255, 255)) << "lines of a blueprint are white";
  // Two of one name, and a third that is not there.
  std::set<std::string> names;
  for (const UINT command : {cmd::firstImageFilter, cmd::firstImageFilter + 1}) {
    CCmdUI shown(command);
    shown.DoUpdate(program.frame());
    names.insert(shown.text());
  }
  EXPECT_THAT(names,
              testing::ElementsAre("Line art: Blueprint (other)", "Line art: Blueprint (sample)"));
  EXPECT_FALSE(program.command(cmd::firstImageFilter + 2));

  Progress progress;
  EXPECT_TRUE(filters::thumbnailOfFile(picture, 64, progress));

  // Formats whose files begin in any way are asked themselves.
  plugins::Description format =
      *std::ranges::find(plugins::installed(), "Portable pixmap", &plugins::Description::name);
  format.starts.clear();
  EXPECT_TRUE(filters::PluginFilter(1, format).recognises(*InputFile::open(picture)));
  // What can't be seen is white in a format that knows no transparency.
  auto clear = *raster::Builder::make(raster::Kind::rgb, {1, 1});
  auto nothing = *raster::Builder::make(raster::Kind::mask, {1, 1});
  *nothing.row(0) = 0;
  clear.properties.alpha = nothing.finish();
  const filters::WriteRequest request{.content = clear.finish()};
  const filters::PluginFilter writer(1, format);
  EXPECT_EQ(writer.losses(request, progress).size(), 1u);
  ASSERT_TRUE(writer.write(home->path() / "clear.ppm", request, progress));
  EXPECT_THAT(*readFile(home->path() / "clear.ppm", 100), testing::EndsWith("\xff\xff\xff"));

  fs::rename(picture, home->path() / "yellow.txt");
  EXPECT_FALSE(
      filters::PluginFilter(1, format).recognises(*InputFile::open(home->path() / "yellow.txt")));
}

TEST(ImageFilters, PluginsBringFiltersAndFormats) {
  // They are looked for once in a process: this one gets its own.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(
      {
        usePluginsOfTheUser();
        std::_Exit(HasFailure() ? 1 : 0);
      },
      testing::ExitedWithCode(0), "");
}
