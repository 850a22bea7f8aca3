/*
 * Takes printing apart below the dialog: settings and a drawing give a job, the job gives sheets,
 * and sheets become pictures or a PDF file. Tests either store settings in the drawing through
 * GetPrnDocument and take the job from there, or pass them to jobFor on a prepared description,
 * which leaves the drawing's settings alone. A job that cannot be made comes back as a failure, so
 * results are tested before use. Page texts such as "2,4-5" count from 1, while the page lists of
 * jobs and sheets count from 0. Work started beside the user's has to be ended with
 * FinishLastingTasks before its file is read.
 */
#include <gtest/gtest.h>

#include "application/PrinterReach.h"
#include "base/Files.h"
#include "document/TUSR.h"
#include "document/operations/Pages.h"
#include "document/operations/TimeLines.h"
#include "document/preferences/WPrefsDoc.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/lens/Lens.h"
#include "effects/shadow/Shadow.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/app/Occasions.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/Opening.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/printing/Printing.h"
#include "print/PrintedPages.h"
#include "print/SheetPicture.h"
#include "src/docview/Editing.h"

using Printing = Editing;

TEST_F(Printing, GoesOnWhileTheUserDrawsAndAfterTheDrawingIsClosed) {
  draw(square(0, 0));
  GetPrnDocument(drawing()).SetSettings({.printer = ""});
  auto job = GetPrnDocument(drawing()).GetJob();
  ASSERT_TRUE(job) << job.reason();
  job->file = program.home() / "plate.pdf";
  // From here the job has to live on its own: the square is deleted and the drawing closed before
  // the task is waited for, and the file must come out regardless.
  StartPrintJob(*job);
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  drawing().SetModifiedFlag(false);
  drawing().OnCloseDocument();
  FinishLastingTasks();
  const auto printed = readFile(program.home() / "plate.pdf", 1 << 20);
  ASSERT_TRUE(printed) << printed.reason();
  EXPECT_TRUE(printed->starts_with("%PDF"));
}

TEST_F(Printing, TheDrawingKnowsWhichPrinterItsMarginsAreOf) {
  for (const char* printer : {"Office", "Plotter", ""}) {
    GetPrnDocument(drawing()).SetSettings({.printer = printer});
    EXPECT_EQ(printerOf(drawing()), printer);
  }
}

TEST_F(Printing, MarksAroundTheSelectionKeepToItsBody) {
  using effects::Extrusion;
  const WNodeHandle foot = draw(square(0, 0));
  // The extrusion moves the front by 30 mm along y, so the body reaches that much further than the
  // square it is made from.
  const Extrusion body{.type = Extrusion::Type::parallelFront, .point = {0, 30 * mm}};
  ASSERT_TRUE(LogExtrude({drawing(), {foot}}, Each<Extrusion>::alike(body)));
  select({foot});
  PrintSettings settings{.range = PrintSettings::Range::selection};
  settings.layout.marks = {.hasCropMarks = true, .areAroundObjects = true};
  const auto job = PreparePrnDocument(drawing()).jobFor(settings);
  ASSERT_TRUE(job) << job.reason();
  const Rect marked = print::sheetsOf(*job)->front().margins.front().cut;
  // The marks have to enclose the body: the square's height plus 30 mm, give or take one
  // millimetre. Marks around the bare square would be 30 mm short.
  EXPECT_NEAR(double(marked.height()), double(square(0, 0).height() + 30 * mm), mm);
}

TEST_F(Printing, HowSheetsLookIsSavedWithTheDrawing) {
  draw(square(0, 0));
  PrintSettings settings = GetPrnDocument(drawing()).GetSettings();
  settings.layout.labels = {.columns = 3, .rows = 8, .gapAcross = 2 * mm, .gapDown = mm};
  settings.layout.arrangement = print::Arrangement::two;
  // The job name holds spaces and an equals sign, so it also checks that such characters survive
  // being saved.
  settings.layout.marks = {.hasRegistration = true,
                           .registration = print::Marks::Registration::halved,
                           .tints = {5, 50, 95},
                           .hasFileInfo = true,
                           .jobName = "Plate = 7"};
  settings.content.pictures.colour = {.isOn = true, .perInch = 150};
  settings.separation = {.isOn = true, .rules = {.overprintsBlack = true}, .dotShape = 3};
  GetPrnDocument(drawing()).SetSettings(settings);
  const std::string path = program.home() / "sheets.plx";
  ASSERT_TRUE(drawing().DoSave(path));
  // Closed before the file is opened again, so that the settings compared below come from the file
  // and not from the open drawing.
  drawing().OnCloseDocument();
  WVGDoc* const again = OpenFileByType(path);
  ASSERT_TRUE(again);
  EXPECT_EQ(GetPrnDocument(*again).GetSettings(), settings);

  // Who sets the pages up anew means their sheets, too.
  again->GetDocPrefs()->SetPageLayout(int(print::Arrangement::booklet) + 1);
  EXPECT_EQ(GetPrnDocument(*again).GetSettings().layout.arrangement, print::Arrangement::booklet);
  EXPECT_EQ(GetPrnDocument(*again).GetSettings().layout.marks, settings.layout.marks);
}

TEST_F(Printing, OddAndEvenPagesMakeTwoPiles) {
  draw(square(0, 0));
  // Four pages join the first, which makes five. Odd and even go by the number counted from 1, so
  // the odd pages 1, 3 and 5 are the indices 0, 2 and 4.
  ASSERT_TRUE(LogPageCreate(drawing(), {.count = 4, .page = 1}));
  const PrintDescription description = PreparePrnDocument(drawing());
  const auto pages = [&](PrintSettings settings) {
    const auto job = description.jobFor(settings);
    return job ? job->pages : std::vector<std::size_t>{};
  };
  using enum PrintSettings::PageSet;
  using Pages = std::vector<std::size_t>;
  EXPECT_EQ(pages({.pageSet = odd}), (Pages{0, 2, 4}));
  EXPECT_EQ(pages({.pageSet = even}), (Pages{1, 3}));
  // A range may run backwards and keeps its direction: 5-2 is 5, 4, 3, 2, of which the even ones
  // are 4 and 2, at indices 3 and 1.
  EXPECT_EQ(pages({.range = PrintSettings::Range::pages, .pages = "5-2", .pageSet = even}),
            (Pages{3, 1}));
  // Page 2 is not odd, so nothing is left to print, and that gives no job instead of an empty one.
  EXPECT_FALSE(
      description.jobFor({.range = PrintSettings::Range::pages, .pages = "2", .pageSet = odd}));

  // Sheets that hold several have fronts and backs.
  PrintSettings booklet{.range = PrintSettings::Range::pages, .pages = "1-4"};
  booklet.layout.arrangement = print::Arrangement::booklet;
  // In a booklet the page set chooses sides of the leaf, not single pages. Four pages fill one
  // leaf: 1 and 4 on the front, 2 and 3 on the back.
  for (const auto& [side, together] : {std::pair(odd, Pages{0, 3}), {even, Pages{1, 2}}}) {
    booklet.pageSet = side;
    const auto sheets = print::sheetsOf(*description.jobFor(booklet));
    ASSERT_TRUE(sheets) << sheets.reason();
    EXPECT_EQ(print::pagesOn(*sheets), together);
  }
}

TEST_F(Printing, FramesOfAnAnimationCountAsPages) {
  const WNodeHandle part = draw(square(0, 0));
  ASSERT_TRUE(LogObjectTimeLine(part, {1, 5}));
  const PrintDescription description = PreparePrnDocument(drawing());
  // Frames 2, 4 and 5 make three records. Record 1 is the second of them and bears the name of
  // frame 4, so a record's position is not its frame number.
  const auto job = description.jobFor({.range = PrintSettings::Range::pages, .pages = "2,4-5"});
  ASSERT_TRUE(job) << job.reason();
  EXPECT_EQ(job->records.count, 3u);
  EXPECT_EQ(nameOf(*job, 1), "Frame 4");
  EXPECT_EQ(reportOf(*job, 1).at(4), "Pages: 3");
  EXPECT_FALSE(description.jobFor({.range = PrintSettings::Range::pages, .pages = "6"}));

  // Handouts.
  print::Job four = *job;
  four.layout.arrangement = print::Arrangement::two;
  const auto sheets = print::sheetsOf(four);
  ASSERT_TRUE(sheets) << sheets.reason();
  using Pages = std::vector<std::size_t>;
  const auto pagesOn = [&](std::size_t sheet) { return print::pagesOn({&sheets->at(sheet), 1}); };
  // Three records at two to a sheet need two sheets, the second half empty. The pages on them are
  // positions within the job, 0 to 2, not frame numbers.
  ASSERT_EQ(sheets->size(), 2u);
  EXPECT_EQ(pagesOn(0), (Pages{0, 1}));
  EXPECT_EQ(pagesOn(1), (Pages{2}));
}

TEST_F(Printing, ThePreviewShowsWhatLensesMakeOfBarePaper) {
  draw(square(-50, -50, 100));
  ASSERT_TRUE(LogLens(drawing(), Each<fills::Lens>::alike({.kind = fills::LensKind::invert})));
  const auto job = PreparePrnDocument(drawing()).jobFor({});
  ASSERT_TRUE(job) << job.reason();
  Progress progress;
  const raster::Picture sheet =
      print::pictureOf(*job, print::sheetsOf(*job)->front(), {100, 100}, progress);
  // The middle of the sheet lies under the inverting lens with nothing but white paper behind it,
  // so it has to be black. The mask leaves the highest byte out of the comparison.
  EXPECT_EQ(sheet.row(sheet.height / 2)[sheet.width / 2] & 0xFFFFFF, 0u);
}

TEST_F(Printing, WithoutTextsNoShadowSaysTheirWords) {
  const WNodeHandle heading = createArtisticText(drawing(), {}, "SUMMER");
  ASSERT_TRUE(LogDropShadowSet({drawing(), {heading}}, Each<effects::Shadow>::alike({})));
  for (const bool hasTexts : {true, false}) {
    const auto job =
        PreparePrnDocument(drawing()).jobFor({.content = {.kinds = {.texts = hasTexts}}});
    ASSERT_TRUE(job) << job.reason();
    Progress progress;
    const raster::Picture sheet =
        print::pictureOf(*job, print::sheetsOf(*job)->front(), {500, 500}, progress);
    // A pixel other than opaque white means something was painted. Without texts the sheet has to
    // stay blank, as a shadow left behind would still be readable.
    EXPECT_EQ(std::ranges::any_of(sheet.pixels, [](auto pixel) { return pixel != 0xFFFFFFFF; }),
              hasTexts);
  }
}

TEST_F(Printing, WhoHearsOfItCanStillChangeTheDrawing) {
  // Listeners stay as long as the tests run.
  static std::function<void()> stamp;
  // The listener outlives this test, so it captures nothing and reaches the static stamp, which is
  // empty except when a test step is waiting.
  onOccasion([](const Announcement& announcement) {
    const bool isLeaving =
        announcement.occasion == Occasion::printing || announcement.occasion == Occasion::exporting;
    // The stamp is emptied before it is called. It thus runs once for each time it is set, even if
    // its own change leads to another announcement.
    if (isLeaving && stamp) std::exchange(stamp, {})();
    return true;
  });
  draw(square(0, 0));
  const std::filesystem::path file = program.home() / "plate.pdf";
  GetPrnDocument(drawing()).SetSettings({.printer = "", .file = file});
  const std::pair<const char*, std::function<void()>> roads[] = {
      {"macro", [this] { ASSERT_TRUE(PrintDocumentQuietly(drawing())); }},
      {"user", [this] { PrintBesideWork(drawing(), *GetPrnDocument(drawing()).GetDirectJob()); }},
      {"publisher",
       [this] { PublishBesideWork(drawing(), *GetPrnDocument(drawing()).GetDirectJob()); }}};
  std::size_t drawn = 1;
  for (const auto& [name, print] : roads) {
    // Each square is drawn further right, at 50, 100 and 150, so that none covers another. The
    // position is worked out here, when the stamp is set, not when it runs.
    stamp = [this, x = 50 * int(drawn)] { draw(square(x, 0)); };
    print();
    FinishLastingTasks();
    Progress progress;
    const auto printed = filters::readDrawing(file, progress);
    ASSERT_TRUE(printed) << printed.reason();
    const document::Version& version = printed->content.version;
    const document::Node& page = *version.pages().front();
    // One square was there at the start and each road adds one, so the files hold 2, 3 and 4.
    EXPECT_EQ(version.drawn(page, version.paintedBox(page)).size(), ++drawn) << name;
  }

  // The page that was meant may stand elsewhere by then.
  GetPrnDocument(drawing()).SetSettings(
      {.printer = "", .range = PrintSettings::Range::current, .file = file});
  // The new page goes in front and pushes the one with the squares from index 0 to 1. A job that
  // held on to the index would print the empty page, which the box below would show.
  stamp = [this] { ASSERT_TRUE(LogPageCreate(drawing(), {.isBefore = true})); };
  ASSERT_TRUE(PrintDocumentQuietly(drawing()));
  Progress progress;
  const auto printed = filters::readDrawing(file, progress);
  ASSERT_TRUE(printed) << printed.reason();
  EXPECT_FALSE(printed->content.version.box(*printed->content.version.pages().front()).isEmpty());
}

TEST_F(Printing, OnlyTheFramesOfASinglePageAreNotPrintedUnasked) {
  using Range = PrintSettings::Range;
  ASSERT_TRUE(LogObjectTimeLine(draw(square(0, 0)), {.start = 1, .end = 50}));
  // No settings have been stored, so the range follows the drawing as it is at each call: one page
  // with 50 frames gives the current page, and a second page turns that into the full range.
  EXPECT_EQ(GetPrnDocument(drawing()).GetSettings().range, Range::current);
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_EQ(GetPrnDocument(drawing()).GetSettings().range, Range::all);
}
