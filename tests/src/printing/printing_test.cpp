#include <gtest/gtest.h>

#include "base/Files.h"
#include "document/operations/TimeLines.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/app/Occasions.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/Opening.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/printing/Printing.h"
#include "src/docview/Editing.h"

using Printing = Editing;

TEST_F(Printing, GoesOnWhileTheUserDrawsAndAfterTheDrawingIsClosed) {
  draw(square(0, 0));
  GetPrnDocument(drawing()).SetSettings({.printer = ""});
  auto job = GetPrnDocument(drawing()).GetJob();
  ASSERT_TRUE(job) << job.reason();
  job->file = program.home() / "plate.pdf";
  StartPrintJob(*job);
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  drawing().SetModifiedFlag(false);
  drawing().OnCloseDocument();
  FinishLastingTasks();
  const auto printed = readFile(program.home() / "plate.pdf", 1 << 20);
  ASSERT_TRUE(printed) << printed.reason();
  EXPECT_TRUE(printed->starts_with("%PDF"));
}

TEST_F(Printing, HowLabelsLieIsSavedWithTheDrawing) {
  draw(square(0, 0));
  PrintSettings settings = GetPrnDocument(drawing()).GetSettings();
  settings.layout.labels = {.columns = 3, .rows = 8, .gapAcross = 2 * mm, .gapDown = mm};
  GetPrnDocument(drawing()).SetSettings(settings);
  const std::string path = program.home() / "labels.plx";
  ASSERT_TRUE(drawing().DoSave(path));
  drawing().OnCloseDocument();
  WVGDoc* const again = OpenFileByType(path);
  ASSERT_TRUE(again);
  EXPECT_EQ(GetPrnDocument(*again).GetSettings().layout.labels, settings.layout.labels);
}

TEST_F(Printing, FramesOfAnAnimationCountAsPages) {
  const WNodeHandle part = draw(square(0, 0));
  ASSERT_TRUE(LogObjectTimeLine({drawing(), {part}}, {1, 5}));
  const PrintDescription description = PreparePrnDocument(drawing());
  const auto job = description.jobFor({.range = PrintSettings::Range::pages, .pages = "2,4-5"});
  ASSERT_TRUE(job) << job.reason();
  EXPECT_EQ(job->records.count, 3u);
  EXPECT_EQ(description.nameOf(*job, 1), "Frame 4");
  EXPECT_FALSE(description.jobFor({.range = PrintSettings::Range::pages, .pages = "6"}));
}

TEST_F(Printing, WhoHearsOfItCanStillChangeTheDrawing) {
  // Listeners stay as long as the tests run.
  static std::function<void()> stamp;
  onOccasion([](const Announcement& announcement) {
    if (announcement.occasion == Occasion::printing && stamp) std::exchange(stamp, {})();
    return true;
  });
  draw(square(0, 0));
  stamp = [this] { draw(square(50, 0)); };
  const std::filesystem::path file = program.home() / "plate.pdf";
  GetPrnDocument(drawing()).SetSettings({.printer = "", .file = file});
  ASSERT_TRUE(PrintDocumentQuietly(drawing()));
  Progress progress;
  const auto printed = filters::readDrawing(file, progress);
  ASSERT_TRUE(printed) << printed.reason();
  const document::Version& version = printed->content.version;
  const document::Node& page = *version.pages().front();
  EXPECT_EQ(version.drawn(page, version.paintedBox(page)).size(), 2u);
}
