// Sheets for a press: one for each ink.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <qpdf/QPDF.hh>

#include "base/Files.h"
#include "document/Draft.h"
#include "document/Reach.h"
#include "filters/exchange/DrawingBuilder.h"
#include "filters/foreign/EpsWriter.h"
#include "geometry/Shapes.h"
#include "platform/colour/InkProfile.h"
#include "print/PrintJob.h"
#include "print/SheetPicture.h"
#include "raster/Builder.h"
#include "raster/Files.h"

namespace {

using colour::Colour;
using testing::ElementsAre;

constexpr std::int32_t mm = unitsPerMillimetre;
const Colour orange = Colour::ofInk("Signal Orange", Colour::cmyk(0, 60, 100, 0));

// Measures are whole millimetres from the zero point, with y growing upwards. The rectangle wants
// left, top, right, bottom: square(-28, -18, 20) runs from -28 to -8 across and from 2 down to
// -18.
foreign::Shape square(int left, int bottom, int side, foreign::Paint fill) {
  foreign::Shape shape;
  shape.path = std::make_shared<geometry::Path>(
      geometry::rectangle({left * mm, (bottom + side) * mm, (left + side) * mm, bottom * mm}));
  shape.fill = std::move(fill);
  return shape;
}

/// On a page of 60 × 40 mm, the middle of which is the zero point.
print::Job jobOf(const std::function<void(foreign::Port&)>& draw) {
  // Shown in 60 × 40 pixels, this page has one pixel to the millimetre, and row 20, column 30 is
  // the zero point; in 600 × 400 it has ten. The tests below find their places by this, as x = 10,
  // y = 10 at row 10, column 40.
  filters::DrawingBuilder builder;
  builder.beginPage({{-30 * mm, 20 * mm, 30 * mm, -20 * mm}});
  draw(builder);
  builder.endPage();
  print::Job job;
  job.drawing = filters::Outgoing::made(builder.finish()->version);
  job.pages = {0};
  return job;
}

/// All its dots are black, and shown in this colour.
print::Job jobOfScan(const Colour& colour) {
  // The matrix puts the 8 × 8 dots on the square from 0 to 20 mm both ways, so its middle is at
  // 10, 10.
  print::Job job = jobOf([](foreign::Port& port) {
    port.picture({raster::Builder::make(raster::Kind::blackWhite, {8, 8})->finish(),
                  {20.0 * mm, 0, 0, 0, 20.0 * mm, 0}});
  });
  // The picture is handed over without a colour for its dots, so the finished drawing is changed
  // afterwards through a draft, and the job gets a new drawing made from that.
  document::Version drawing = job.drawing.seenInSmall().version();
  document::NodeId last = document::noNode;
  document::Draft draft(drawing, last);
  for (const document::Node* const node : everything(drawing)) {
    if (node->pathType != document::PathType::bitmap) continue;
    draft.change(node->id, [&colour](document::Node& scan) {
      // Dots of a bitmap take the colour of its outline, not of its fill.
      scan.outline = std::make_shared<const fills::Outline>(1, colour);
    });
  }
  job.drawing = filters::Outgoing::made(draft.version());
  return job;
}

/// In a square of 10 mm, upon one of this colour.
print::Job jobOfFill(const fills::Fill& fill, const Colour& below = {}) {
  // Without a colour below, the default is none and the lower square is left out. The black square
  // merely holds the place for the fill that is put in further down.
  print::Job job = jobOf([&below](foreign::Port& port) {
    if (!below.isNone()) port.shape(square(0, 0, 10, {.colour = below}));
    port.shape(square(0, 0, 10, {.colour = Colour::black()}));
  });
  document::Version drawing = job.drawing.seenInSmall().version();
  document::NodeId last = document::noNode;
  document::Draft draft(drawing, last);
  // The place holder is known by its black fill alone, so a black square below would be given the
  // new fill as well: callers must pass another colour.
  for (const document::Node* const node : everything(drawing))
    if (node->fill && *node->fill == fills::Fill(Colour::black())) {
      draft.change(node->id, [&fill](document::Node& shape) {
        shape.fill = std::make_shared<const fills::Fill>(fill);
      });
    }
  job.drawing = filters::Outgoing::made(draft.version());
  return job;
}

/// All that differs between inks: overprint, tints, gradients, pictures, things that shine through.
void drawMixed(foreign::Port& port) {
  port.shape(square(-28, -18, 20, {.colour = Colour::cmyk(100, 0, 30, 0)}));
  port.shape(square(-20, -10, 20, {.colour = Colour::cmyk(0, 80, 0, 0)}));
  // Lies across both squares before it and overprints, so cyan and magenta must stay below it,
  // while the magenta square has cut its shape out of the cyan one.
  port.shape(square(-12, -16, 12, {.colour = Colour::cmyk(0, 0, 90, 20), .overprints = true}));
  port.shape(square(-24, 2, 10, {.colour = orange.withTint(60)}));
  // Covers part of the tint just drawn, so that full ink meets 60 % of the same ink, and part of
  // the magenta square, which must stay.
  port.shape(square(-18, -4, 10, {.colour = orange, .overprints = true}));
  auto gradient = std::make_shared<foreign::Gradient>();
  // The gradient runs from 0 to 1 along x; the matrix stretches that to 20 mm and moves it to x =
  // 5, the left side of its square.
  gradient->toPage = {20.0 * mm, 0, 5.0 * mm, 0, 20.0 * mm, 0};
  gradient->stops = {{0, Colour::cmyk(0, 100, 0, 0)}, {1, Colour::cmyk(100, 0, 0, 50)}};
  port.shape(square(5, -18, 20, {.gradient = gradient}));
  // Inks that run out, into each other, and into a colour of the process.
  const Colour blue = Colour::ofInk("Deep Blue", Colour::cmyk(100, 70, 0, 10));
  port.shape(square(-29, 13, 6, {.colour = Colour::cmyk(50, 0, 0, 0)}));
  int left = -29;
  // The first entry is spelt out as a pair to give the list its type; the other two follow it.
  // They stand at -29, -22 and -15, each 6 mm wide with a gap of 1 mm.
  for (const auto& [from, to] : {std::pair(orange, Colour::white()),
                                 {orange, blue.withTint(50)},
                                 {Colour::cmyk(0, 0, 0, 80), blue}}) {
    auto run = std::make_shared<foreign::Gradient>();
    run->toPage = {6.0 * mm, 0, double(left) * mm, 0, 6.0 * mm, 0};
    run->stops = {{0, from}, {1, to}};
    // Just the first run overprints, for it alone has something below: the cyan square at -29.
    // Where the orange runs out to white, that cyan must still be there.
    port.shape(square(left, 13, 6, {.gradient = run, .overprints = left == -29}));
    left += 7;
  }
  // Half lets the gradient shine through where the two overlap, from x = 5 to 14 and y = -8 to 2.
  port.shape(square(2, -8, 12, {.colour = Colour::cmyk(0, 0, 100, 0), .opacity = 0.5}));
  auto picture = *raster::Builder::make(raster::Kind::rgb, {2, 2});
  const auto& plain = *colour::Conversion::plain();
  // The left column gets one colour and the right column the other. Both are RGB, so they must be
  // turned into process inks on the way to the plates.
  picture.fill({0, 0, 1, 2}, Colour::rgb(200, 40, 0), plain);
  picture.fill({1, 0, 2, 2}, Colour::rgb(0, 120, 200), plain);
  port.picture({picture.finish(), {16.0 * mm, 0, 8.0 * mm, 0, 12.0 * mm, 5.0 * mm}});
  // One channel, and one ink named for it: its values are amounts of orange, not a colour to be
  // mixed. Two pixels on the diagonal have ink, the others none.
  auto shadow = *raster::Builder::make(raster::Kind::deviceN, {2, 2}, 1);
  shadow.row(0)[0] = shadow.row(1)[1] = 200;
  shadow.properties.inks = {orange};
  port.picture({shadow.finish(), {4.0 * mm, 0, 0, 4.0 * mm, 25.5 * mm, -15.0 * mm}});
  port.shape(square(-8, 4, 12, {.colour = Colour::black()}));
  // A named ink that bears the name of a process ink. The test expects Black once among six
  // plates, so this must land on the black one.
  port.shape(square(22, 13, 6, {.colour = Colour::ofInk("Black", Colour::black(), 70)}));
}

// A failure is reported here with its reason and comes back as nullptr, so a caller that wants to
// go on must check before it looks at pixels.
raster::ImagePtr greyIn(const std::filesystem::path& file) {
  const auto bytes = readFile(file, 1 << 24);
  const auto image = bytes ? raster::read(*bytes) : bytes.result();
  EXPECT_TRUE(image) << file << ' ' << image.reason();
  return image ? *image : nullptr;
}

/// Pixels that differ, but for those at an edge in either picture.
int differencesOf(const raster::Image& a, const raster::Image& b, int tolerance) {
  // Flat means that no neighbour, slanting ones included, is more than 8 levels away. It reads one
  // pixel beyond x and y on each side, so it must not be asked about the border.
  const auto isFlat = [](const raster::Image& image, int x, int y) {
    for (const int dy : {-1, 0, 1}) {
      for (const int dx : {-1, 0, 1})
        if (std::abs(image.row(y + dy)[x + dx] - image.row(y)[x]) > 8) return false;
    }
    return true;
  };
  int count = 0;
  // The border is left out for isFlat's sake. Both pictures must have the same size, as the bounds
  // come from the first. A pixel counts only if it is flat in both, so an edge that falls one
  // pixel further in one of them is no difference.
  for (int y = 1; y + 1 < a.height(); ++y) {
    for (int x = 1; x + 1 < a.width(); ++x) {
      if (isFlat(a, x, y) && isFlat(b, x, y) && std::abs(a.row(y)[x] - b.row(y)[x]) > tolerance)
        ++count;
    }
  }
  return count;
}

std::vector<std::string> namesOf(const std::vector<print::PlatePicture>& plates) {
  std::vector<std::string> names;
  for (const print::PlatePicture& each : plates) names.push_back(each.plate.name);
  return names;
}

}  // namespace

/// The steps of gradients, or 0.
class MixedPlates : public testing::TestWithParam<int> {};

INSTANTIATE_TEST_SUITE_P(Plates, MixedPlates, testing::Values(0, 7));

TEST_P(MixedPlates, AreThoseThatAnotherProgramMakesOfAllInksTogether) {
  // The same drawing goes two ways: as one page in CMYK that Ghostscript parts into inks, and as
  // one page for each ink made here. Each plate is then compared with its counterpart, and the
  // preview with the plate.
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const std::string at = folder.path().string() + '/';
  print::Job job = jobOf(&drawMixed);
  job.content.fountainSteps = GetParam();
  Progress progress;
  job.file = at + "all.pdf";
  job.pdf.model = colour::Model::cmyk;
  ASSERT_TRUE(print::run(job, progress));
  job.file = at + "plates.pdf";
  // Set after the first run, for that file must still have all inks on one page.
  job.separation.isOn = true;
  ASSERT_TRUE(print::run(job, progress));

  const std::string gs = "gs -q -dBATCH -dNOPAUSE -r100 -sDEVICE=";
  // This device writes a grey file for each ink, with the name of the ink in brackets:
  // all(Cyan).tif.
  ASSERT_EQ(std::system((gs + "tiffsep -o " + at + "all.tif " + at + "all.pdf").c_str()), 0);
  // Here %d becomes the number of the page, so the first plate is in 1.tif. The order of the pages
  // must therefore be that of the previews, which are counted from 0.
  ASSERT_EQ(std::system((gs + "tiffgray -o " + at + "%d.tif " + at + "plates.pdf").c_str()), 0);
  const auto sheets = print::sheetsOf(job);
  // At 100 dots to the inch, 60 × 40 mm are 236.2 × 157.5 pixels. The preview is made in the same
  // size, so that pixels can be compared one by one.
  const auto pictures = print::platePicturesOf(job, sheets->front(), {236, 157}, progress);
  ASSERT_THAT(namesOf(pictures),
              ElementsAre("Cyan", "Magenta", "Yellow", "Black", "Signal Orange", "Deep Blue"));
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    const std::string& name = pictures[i].plate.name;
    const auto theirs = greyIn(at + "all(" + name + ").tif");
    const auto ours = greyIn(at + std::to_string(i + 1) + ".tif");
    ASSERT_TRUE(theirs && ours && theirs->size() == ours->size());
    EXPECT_EQ(differencesOf(*theirs, *ours, 2), 0) << name;
    // The preview shows the same.
    const raster::Picture& seen = pictures[i].picture;
    ASSERT_EQ(PixelSize(seen.width, seen.height), ours->size());
    // The low byte of a preview pixel is its grey, 255 for bare paper and 0 for full ink, as in
    // the files. The other bytes are not looked at.
    auto shown = *raster::Builder::make(raster::Kind::grey, ours->size());
    for (int y = 0; y < seen.height; ++y)
      for (int x = 0; x < seen.width; ++x) shown.row(y)[x] = std::uint8_t(seen.row(y)[x]);
    EXPECT_EQ(differencesOf(*shown.finish(), *ours, 6), 0) << name;
  }
}

TEST(Plates, MarksHaveAllInksAndNegativesNoMoreThanPaperTakes) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const std::string at = folder.path().string() + '/';
  print::Job job = jobOf(
      [](foreign::Port& port) { port.shape(square(-5, -5, 10, {.colour = orange.withTint(40)})); });
  // The drawing has no more than 40 % of the orange, which leaves about 153 on its plate. A value
  // of 0 can thus come from the colour bar alone.
  job.layout.marks.hasColourBar = true;
  job.file = at + "all.pdf";
  Progress progress;
  // Prints the job as it stands at the moment of the call, so changes to layout or model take
  // effect with the next one. Each call writes over the files of the last.
  const auto plateOf = [&](const std::string& name) {
    EXPECT_TRUE(print::run(job, progress));
    EXPECT_EQ(std::system(("gs -q -dBATCH -dNOPAUSE -r100 -sDEVICE=tiffsep -o " + at + "all.tif " +
                           at + "all.pdf")
                              .c_str()),
              0);
    return greyIn(at + "all(" + name + ").tif");
  };
  // Reads the picture as one run of width × height bytes, which needs rows that follow each other
  // without a gap.
  const auto darkest = [](const raster::Image& image) {
    const std::uint8_t* const row = image.row(0);
    return int(*std::min_element(row, row + std::ptrdiff_t(image.width()) * image.height()));
  };
  EXPECT_EQ(darkest(*plateOf("Signal Orange")), 0);
  // The preview has the same patch on its plate, and in all inks together.
  const auto sheet = print::sheetsOf(job)->front();
  // By plain reckoning the full orange is 255, 102, 0 and its 40 % tint 255, 194, 153. The limits
  // let the first pass and not the second, so the square in the middle cannot stand in for the
  // patch.
  const auto hasOrange = [](const raster::Picture& picture) {
    return std::ranges::any_of(picture.pixels, [](auto pixel) {
      return (pixel >> 16 & 0xFF) > 240 && (pixel >> 8 & 0xFF) < 160 && (pixel & 0xFF) < 40;
    });
  };
  EXPECT_TRUE(hasOrange(print::pictureOf(job, sheet, {400, 400}, progress)));

  // Replaces the whole layout, so the colour bar is gone as well. In a negative the empty paper
  // becomes the darkest part, and its ink is what is measured.
  job.layout = {.isNegative = true};
  for (const colour::Model model : {colour::Model::none, colour::Model::cmyk}) {
    job.pdf.model = model;
    // Sums the ink of four plates at a pixel near the corner, where nothing is drawn. Four full
    // inks would give 1020; the sum must stay below 841, which is 330 %, yet above 229, or 90 %,
    // so that the ground is truly dark.
    int sum = 0;
    for (const char* const name : {"Cyan", "Magenta", "Yellow", "Black"})
      sum += 255 - plateOf(name)->row(5)[5];
    EXPECT_LT(sum, 330 * 255 / 100);
    EXPECT_GT(sum, 90 * 255 / 100);
  }
}

TEST(Plates, GradientsKeepTheirInksInPostScript) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const std::string at = folder.path().string() + '/';
  const auto writer = foreign::makeEpsWriter({});
  writer->beginPage({{0, 10 * mm, 30 * mm, 0}});
  int left = 0;
  for (const Colour& to : {orange.withTint(50), Colour::white(), Colour::cmyk(0, 0, 0, 100)}) {
    auto run = std::make_shared<foreign::Gradient>();
    run->toPage = {10.0 * mm, 0, double(left) * mm, 0, 10.0 * mm, 0};
    run->stops = {{0, orange}, {1, to}};
    writer->shape(square(left, 0, 10, {.gradient = run}));
    left += 10;
  }
  writer->endPage();
  ASSERT_TRUE(replaceFile(at + "all.eps", 0, [&](const Sink& to) { return writer->finish(to); }));
  // At 254 dots to the inch a millimetre is ten pixels. Each square is thus 100 wide, with its
  // middle at 50, 150 or 250 in row 50.
  ASSERT_EQ(std::system(("gs -q -dBATCH -dNOPAUSE -dEPSCrop -r254 -sDEVICE=tiffsep -o " + at +
                         "all.tif " + at + "all.eps")
                            .c_str()),
            0);
  const auto ink = greyIn(at + "all(Signal Orange).tif");
  const auto black = greyIn(at + "all(Black).tif");
  ASSERT_TRUE(ink && black);
  // Halfway from full ink to 50 % is 75 %, which leaves 64 of 255; halfway to none is 50 %, which
  // leaves 128. The third run also brings in black, which is at half there and absent from the
  // other two.
  const int middles[] = {64, 128, 128};
  for (int i = 0; i < 3; ++i) {
    EXPECT_NEAR(ink->row(50)[100 * i + 50], middles[i], 4) << i;
    EXPECT_NEAR(black->row(50)[100 * i + 50], i == 2 ? 128 : 255, 4) << i;
  }
}

TEST(Plates, BlackPrintsOverOthersFromFilesToo) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const std::string at = folder.path().string() + '/';
  for (const bool isPdf : {true, false}) {
    const auto writer = isPdf ? foreign::makePdfWriter() : foreign::makeEpsWriter();
    writer->beginPage({{0, 10 * mm, 30 * mm, 0}});
    int left = 0;
    // Three ways to say black: as ink, as grey and as RGB. Each must reach the black plate and
    // leave the cyan below it, though grey and RGB name no ink themselves.
    for (const Colour& black : {Colour::black(), Colour::grey(0), Colour::rgb(0, 0, 0)}) {
      writer->shape(square(left, 0, 10, {.colour = Colour::cmyk(100, 0, 0, 0)}));
      writer->shape(square(left, 0, 10, {.colour = black, .overprints = true}));
      left += 10;
    }
    writer->endPage();
    // The name has no ending, for one command serves both kinds: Ghostscript tells PDF from
    // PostScript by the contents.
    ASSERT_TRUE(replaceFile(at + "page", 0, [&](const Sink& to) { return writer->finish(to); }));
    ASSERT_EQ(std::system(("gs -q -dBATCH -dNOPAUSE -dEPSCrop -r254 -sDEVICE=tiffsep -o " + at +
                           "all.tif " + at + "page")
                              .c_str()),
              0);
    for (const char* const ink : {"Cyan", "Black"}) {
      const auto plate = greyIn(at + "all(" + ink + ").tif");
      ASSERT_TRUE(plate);
      for (int i = 0; i < 3; ++i) EXPECT_LT(plate->row(50)[100 * i + 50], 8) << isPdf << ink << i;
    }
  }
}

TEST(Plates, RulesSayWhichInksThereAreAndWhatLiesOnOthers) {
  const auto draw = [](foreign::Port& port) {
    port.shape(square(-10, -10, 20, {.colour = Colour::cmyk(100, 0, 0, 0)}));
    port.shape(square(-5, -5, 10, {.colour = Colour::black()}));
    port.shape(square(10, 0, 10, {.colour = orange, .overprints = true}));
  };
  struct Case {
    const char* what;
    print::Separation separation;
    std::vector<std::string> names;
    /// Of cyan below the black square, from 0 for full ink.
    int belowBlack;
  };
  // Black normally cuts its shape out of the cyan, which leaves 255. Mixed from process inks, the
  // orange needs magenta and yellow, so those plates appear and its own goes. Without
  // hasEmptyPlates, inks that nothing uses have no plate.
  const Case cases[] = {{"as usual", {}, {"Cyan", "Black", "Signal Orange"}, 255},
                        {"spot colours are mixed",
                         {.rules = {.keepsInks = false}},
                         {"Cyan", "Magenta", "Yellow", "Black"},
                         255},
                        {"black lies on others",
                         {.rules = {.overprintsBlack = true}},
                         {"Cyan", "Black", "Signal Orange"},
                         0},
                        {"all process inks",
                         {.hasEmptyPlates = true},
                         {"Cyan", "Magenta", "Yellow", "Black", "Signal Orange"},
                         255}};
  Progress progress;
  for (const auto& [what, separation, names, belowBlack] : cases) {
    print::Job job = jobOf(draw);
    job.separation = separation;
    // The cases give just what differs between them, so separation is switched on here for each.
    job.separation.isOn = true;
    const auto plates =
        print::platePicturesOf(job, print::sheetsOf(job)->front(), {60, 40}, progress);
    EXPECT_EQ(namesOf(plates), names) << what;
    // Cyan comes first in each of the cases, and row 20, column 30 is the middle of the black
    // square.
    EXPECT_EQ(int(plates.front().picture.row(20)[30] & 0xFF), belowBlack) << what;
  }

  // An ink that runs out needs no other, also in steps.
  print::Job job = jobOf([](foreign::Port& port) {
    // White is paper here and not a colour of the process: cut into 8 steps, the run must still be
    // tints of orange, without a process plate for the pale ones.
    auto run = std::make_shared<foreign::Gradient>();
    run->toPage = {20.0 * mm, 0, 0, 0, 20.0 * mm, 0};
    run->stops = {{0, orange}, {1, Colour::white()}};
    port.shape(square(0, 0, 20, {.gradient = run}));
  });
  job.separation.isOn = true;
  job.content.fountainSteps = 8;
  EXPECT_THAT(
      namesOf(print::platePicturesOf(job, print::sheetsOf(job)->front(), {60, 40}, progress)),
      ElementsAre("Signal Orange"));
}

TEST(Plates, PatternsAndMeshesKeepTheirInks) {
  // Equal parts of three inks and no black. On a way through RGB this would be a grey, which could
  // come back as black ink; the plates expected below rule that out.
  const Colour brown = Colour::cmyk(20, 20, 20, 0);
  fills::Fill dots = fills::defaultFill(fills::FillKind::dotPattern), mesh;
  dots.as<fills::DotPattern>()->foreground = brown;
  mesh.content = fills::Mesh(1, 1, brown);
  for (const fills::Fill& fill : {dots, mesh}) {
    print::Job job = jobOfFill(fill);
    job.separation.isOn = true;
    Progress progress;
    EXPECT_THAT(
        namesOf(print::platePicturesOf(job, print::sheetsOf(job)->front(), {60, 40}, progress)),
        ElementsAre("Cyan", "Magenta", "Yellow"));
  }
}

TEST(Plates, HatchesPrintOverWhatLiesBelow) {
  fills::Fill hatch = fills::defaultFill(fills::FillKind::hatch);
  hatch.as<fills::Hatch>()->background = Colour::cmyk(0, 0, 50, 0);
  for (const bool isOver : {true, false}) {
    hatch.overprints = isOver;
    print::Job job = jobOfFill(hatch, Colour::cmyk(100, 0, 0, 0));
    job.separation.isOn = true;
    Progress progress;
    const auto plates =
        print::platePicturesOf(job, print::sheetsOf(job)->front(), {600, 400}, progress);
    const raster::Picture& cyan = plates.front().picture;
    // The square covers columns 300 to 400 and rows 100 to 200. Columns 310 to 389 keep clear of
    // its edges, and one pixel without full cyan is enough for a no.
    const auto hasInk = [&cyan](int y) {
      return std::all_of(cyan.row(y) + 310, cyan.row(y) + 390,
                         [](std::uint32_t pixel) { return (pixel & 0xFF) == 0; });
    };
    EXPECT_EQ(hasInk(150), isOver);
  }
}

TEST(Plates, BlackInAConeIsMixedAsTheGreysBesideIt) {
  fills::Fill cone;
  // The black is given in RGB, so it has to be turned into inks like the greys that follow it,
  // here through a profile.
  cone.content = fills::Fountain{.type = fills::FountainType::conical,
                                 .stops = {{Colour::rgb(0, 0, 0), 0}, {Colour::white(), 100}}};
  print::Job job = jobOfFill(cone);
  job.pdf.colours = *colour::Conversion::make({.cmyk = colour::test::InkProfile::make()});
  job.separation.isOn = true;
  Progress progress;
  const auto plates =
      print::platePicturesOf(job, print::sheetsOf(job)->front(), {600, 400}, progress);
  ASSERT_EQ(plates.front().plate.name, "Cyan");
  // The centre of the cone is at column 350, row 150. Column 305 in rows 150 and 147 gives two
  // directions about 4 degrees apart. Were black put into black ink alone and the greys mixed,
  // cyan would jump between them.
  const auto inkAt = [&](int y) { return int(plates.front().picture.row(y)[305] & 0xFF); };
  EXPECT_NEAR(inkAt(150), inkAt(147), 25);
}

TEST(Plates, ShadowsLeaveTheInksBelowThem) {
  print::Job job = jobOf([](foreign::Port& port) {
    port.shape(square(0, 0, 20, {.colour = Colour::cmyk(0, 0, 100, 0)}));
    auto half = *raster::Builder::make(raster::Kind::mask, {8, 8});
    for (int y = 0; y < 8; ++y) std::fill_n(half.row(y), 8, 128);
    auto shadow = *raster::Builder::make(raster::Kind::cmyk, {8, 8});
    shadow.fill({0, 0, 8, 8}, Colour::black(), *colour::Conversion::plain());
    // Black at 128 of 255 leaves 127 on its plate. The picture has no yellow of its own, so mixing
    // it ink by ink would thin the yellow to half as well; the test wants that ink whole.
    shadow.properties.alpha = half.finish();
    port.picture({shadow.finish(), {20.0 * mm, 0, 0, 0, 20.0 * mm, 0}});
  });
  job.separation.isOn = true;
  Progress progress;
  const auto plates =
      print::platePicturesOf(job, print::sheetsOf(job)->front(), {60, 40}, progress);
  ASSERT_THAT(namesOf(plates), ElementsAre("Yellow", "Black"));
  EXPECT_EQ(int(plates.front().picture.row(10)[40] & 0xFF), 0);
  EXPECT_NEAR(int(plates.back().picture.row(10)[40] & 0xFF), 127, 1);
}

TEST(Plates, PagesThatArePicturesKeepTheirInks) {
  print::Job job = jobOf([](foreign::Port& port) {
    port.shape(square(-10, -10, 20, {.colour = Colour::cmyk(100, 0, 0, 0)}));
    port.shape(square(-5, -5, 10, {.colour = Colour::black()}));
    port.shape(square(12, -5, 10, {.colour = orange}));
  });
  job.separation.isOn = true;
  job.content.isPicture = true;
  Progress progress;
  const auto plates =
      print::platePicturesOf(job, print::sheetsOf(job)->front(), {60, 40}, progress);
  ASSERT_THAT(namesOf(plates), ElementsAre("Cyan", "Black", "Signal Orange"));
  // The black square still cuts out the cyan when the page is turned into a picture: 255 is bare
  // paper.
  EXPECT_EQ(int(plates.front().picture.row(20)[30] & 0xFF), 255);
}

TEST(Plates, WhatIsInAllInksAloneIsPrintedInBlack) {
  print::Job job = jobOf([](foreign::Port& port) {
    port.shape(square(-10, -10, 20, {.colour = Colour::registration()}));
  });
  job.separation.isOn = true;
  Progress progress;
  const auto plates =
      print::platePicturesOf(job, print::sheetsOf(job)->front(), {60, 40}, progress);
  // Registration colour belongs to whatever inks a sheet has and calls for none itself. Here
  // nothing else is drawn, and one plate must still come out.
  ASSERT_THAT(namesOf(plates), ElementsAre("Black"));
  EXPECT_EQ(int(plates.front().picture.row(20)[30] & 0xFF), 0);
}

TEST(Plates, ScansInOneInkAreOnItsPlateAlone) {
  const std::pair<Colour, std::string> cases[] = {{orange, "Signal Orange"},
                                                  {Colour::cmyk(0, 0, 0, 100), "Black"}};
  for (const auto& [ink, name] : cases) {
    print::Job job = jobOfScan(ink);
    job.separation.isOn = true;
    Progress progress;
    const auto plates =
        print::platePicturesOf(job, print::sheetsOf(job)->front(), {60, 40}, progress);
    ASSERT_THAT(namesOf(plates), ElementsAre(name));
    // The middle of the scan, where the dots are full ink and not a tint.
    EXPECT_EQ(int(plates.front().picture.row(10)[40] & 0xFF), 0);
  }
}

TEST(PrintJob, ScansAreInTheColoursOfTheRestAndInGreyWhereThatIsWanted) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  using Colours = foreign::PictureRules::Colours;
  const std::tuple<Colour, Colours, std::string> cases[] = {
      {Colour::rgb(255, 0, 0), Colours::asTheyAre, "/DeviceRGB 8"},
      {orange, Colours::asTheyAre, "/Separation 1"},
      {orange, Colours::grey, "/DeviceGray 8"}};
  for (const auto& [colour, rule, space] : cases) {
    print::Job job = jobOfScan(colour);
    job.content.pictures.colours = rule;
    // Photographs are made coarser, not dots.
    job.content.pictures.colour = {.isOn = true, .perInch = 1};
    job.file = folder.path() / "scan.pdf";
    Progress progress;
    ASSERT_TRUE(print::run(job, progress));
    QPDF file;
    file.processFile(job.file.c_str());
    for (QPDFObjectHandle object : file.getAllObjects()) {
      // Of all the objects in the file, images are those streams that have a width.
      if (!object.isStream() || !object.getDict().hasKey("/Width")) continue;
      QPDFObjectHandle told = object.getDict().getKey("/ColorSpace");
      // An indexed space is an array with its base in second place, and that base is a name or
      // again an array that starts with its kind. [/Indexed [/Separation ...] ...] thus comes down
      // to /Separation.
      if (told.isArray()) told = told.getArrayItem(1);
      if (told.isArray()) told = told.getArrayItem(0);
      const int bits = object.getDict().getKey("/BitsPerComponent").getIntValueAsInt();
      EXPECT_EQ(told.getName() + ' ' + std::to_string(bits), space);
      // At one pixel to the inch, 20 mm or 0.79 inch leave a single pixel. The red scan is made
      // coarser so; the orange one keeps its 8 dots, in grey too.
      EXPECT_EQ(object.getDict().getKey("/Width").getIntValueAsInt(), colour == orange ? 8 : 1);
    }
  }
}

TEST(Plates, AreasGrowBelowTheirNeighbours) {
  print::Job job = jobOf([](foreign::Port& port) {
    port.shape(square(-20, -10, 20, {.colour = Colour::cmyk(100, 0, 0, 0)}));
    port.shape(square(0, -10, 20, {.colour = Colour::cmyk(20, 0, 100, 0)}));
  });
  job.separation.isOn = true;
  Progress progress;
  // Gives the ink of a plate beside the seam, 0 to 255, from a job drawn anew at each call, so
  // changed rules count at once. The inner function keeps its own copy of the picture, since the
  // plates are gone when it is used.
  const auto plate = [&](std::size_t i) {
    const auto plates =
        print::platePicturesOf(job, print::sheetsOf(job)->front(), {600, 400}, progress);
    return [picture = plates.at(i).picture](int tenthsBesideTheSeam) {
      return 255 - int(picture.row(200)[300 + tenthsBesideTheSeam] & 0xFF);
    };
  };
  EXPECT_EQ(plate(1)(-3), 0);
  // Half a millimetre is five pixels: 3 to the left of the seam the yellow must have come in below
  // the cyan, and 7 to the left it must not.
  job.separation.rules.spreading = {.isOn = true, .distance = mm / 2, .isFixed = true};
  EXPECT_EQ(plate(1)(-3), 255);
  EXPECT_EQ(plate(1)(-7), 0);
  // The ink that both have is not thinned where they meet.
  EXPECT_EQ(plate(0)(-3), 255);
  // Dark ones keep their edges.
  job.separation.rules.spreading.isFixed = false;
  EXPECT_EQ(plate(1)(-3), 255);
  job = jobOf(
      [](foreign::Port& port) { port.shape(square(0, -10, 20, {.colour = Colour::black()})); });
  // There is no neighbour now, just paper, and black is the first and single plate. It must not
  // grow by the three pixels asked about.
  job.separation = {.isOn = true, .rules = {.spreading = {.isOn = true, .distance = mm / 2}}};
  EXPECT_EQ(plate(0)(-3), 0);
}

TEST(Plates, TheFileNamesTheirInksAndScreens) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  print::Job job = jobOf(&drawMixed);
  job.separation = {.isOn = true, .frequency = 150};
  job.file = folder.path() / "plates.pdf";
  Progress progress;
  ASSERT_TRUE(print::run(job, progress));
  QPDF file;
  file.processFile(job.file.c_str());
  std::vector<std::string> told;
  for (QPDFObjectHandle page : file.getAllPages()) {
    QPDFObjectHandle about = page.getKey("/SeparationInfo");
    // Each page lists all pages that belong to the same sheet, itself included, so the number is 6
    // on every one.
    EXPECT_EQ(about.getKey("/Pages").getArrayNItems(), 6);
    told.push_back(about.getKey("/DeviceColorant").getName());
  }
  EXPECT_THAT(
      told, ElementsAre("/Cyan", "/Magenta", "/Yellow", "/Black", "/Signal Orange", "/Deep Blue"));
  // A set, so inks that share an angle count once: six plates come down to four screens, in the
  // order of their angles.
  std::set<std::pair<int, int>> screens;
  for (QPDFObjectHandle object : file.getAllObjects()) {
    if (!object.isDictionary() || !object.hasKey("/ExtGState")) continue;
    for (const auto& [name, state] : object.getKey("/ExtGState").getDictAsMap()) {
      // A state without a screen gives null here, which is no dictionary and is passed over.
      QPDFObjectHandle screen = QPDFObjectHandle(state).getKey("/HT");
      if (screen.isDictionary())
        screens.emplace(int(screen.getKey("/Frequency").getNumericValue()),
                        int(screen.getKey("/Angle").getNumericValue()));
    }
  }
  EXPECT_THAT(screens, ElementsAre(std::pair(150, 0), std::pair(150, 15), std::pair(150, 45),
                                   std::pair(150, 75)));
}
