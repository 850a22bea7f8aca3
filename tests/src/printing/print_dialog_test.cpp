// Printing as the user does it: through the dialog, into a file.
#include <gmock/gmock.h>

#include "base/Files.h"
#include "filters/WFilterManager.h"
#include "harness/User.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/frame/CMainFrame.h"
#include "module/printing/Printing.h"
#include "names/commands.h"
#include "names/dialogs/Print.h"
#include "names/dialogs/PrintPreview.h"
#include "names/dialogs/Publish.h"
#include "src/states/Hand.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::Print::Control;

/// Three pages with a rectangle each; the last one is looked at.
class PrintDialogs : public testing::Test {
 protected:
  // Runs after the member initialisers, so program and hand are ready. A page is inserted on the
  // second and third pass alone, which makes three pages with the one a drawing starts with. The
  // third rectangle is still selected at the end, and some tests rely on that.
  PrintDialogs() {
    for (int i = 0; i < 3; ++i) {
      if (i > 0) program.command(cmd::insertPageAfter);
      program.command(cmd::rectangleTool);
      hand.drag(at(0, 0), at(10 + i, 10));
    }
    program.settle();
  }
  // Takes the last entry of the printer list, the one that prints into a file. SetCurSel does not
  // notify the parent window, so CBN_SELCHANGE is sent by hand for the dialog to act on the new
  // choice.
  static void toFile(CDialog& dialog) {
    CComboBox& printers = *dialog.GetDlgItem<CComboBox>(printerList);
    printers.SetCurSel(printers.GetCount() - 1);
    dialog.SendMessage(WM_COMMAND, {printerList, CBN_SELCHANGE});
  }
  // No range button is pressed here: the dialog is expected to take typed numbers as the choice of
  // range. With "1,3" the first test gets two pages, not three.
  static void chooseNumbers(CDialog& dialog, const std::string& pages) {
    dialog.SetDlgItemText(numbers, pages);
    dialog.SendMessage(WM_COMMAND, {numbers, EN_CHANGE});
  }
  // Reads the file back through the PDF filter and counts its pages. A file that cannot be opened
  // or read gives 0, so a print that wrote nothing shows up as a wrong count and not as a crash.
  static std::size_t pagesIn(const std::filesystem::path& file) {
    const filters::Filter& pdf = *WFilterManager::instance().find(filters::pdfId);
    Progress progress;
    const auto input = InputFile::open(file);
    const auto content = input ? pdf.read(*input, {}, progress) : input.result();
    return content ? std::get<filters::Drawing>(*content).content.version.pages().size() : 0;
  }

  // Members are built in this order, and hand, user and file are each made from program, so it has
  // to stay first.
  RunningProgram program;
  Hand hand{program};
  User user{program.frame()};
  std::filesystem::path file = program.home() / "sheets.pdf";
};

}  // namespace

TEST_F(PrintDialogs, TheChosenPagesGoIntoAFileAndTheChoiceStaysWithTheDrawing) {
  user.inDialog([](CDialog& dialog) {
        toFile(dialog);
        chooseNumbers(dialog, "1,3");
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .choosesFile(file);
  ASSERT_TRUE(program.command(cmd::print));
  // The command returns while the file may still be being written by a lasting task. Reading it
  // before this call could find it missing or half done.
  FinishLastingTasks();
  EXPECT_EQ(pagesIn(file), 2u);

  // The pages are kept as they were typed, with the drawing they were typed for. A new drawing
  // starts from the full range again.
  EXPECT_EQ(GetPrnDocument(program.document()).GetSettings().pages, "1,3");
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  EXPECT_EQ(GetPrnDocument(program.document()).GetSettings().range, PrintSettings::Range::all);
}

TEST_F(PrintDialogs, InThePageSorterThePagesChosenThereAreTheCurrentOnes) {
  // The rectangle on the third page, still selected from the constructor. It is fetched before the
  // sorter opens and the selection moves on.
  const WNodeHandle drawn = program.document().TreeMgr()->FirstSelected();
  ASSERT_TRUE(program.command(cmd::pageSorter));
  program.settle();
  // The sorter is found as the window lying under a point just inside the page view, so that the
  // Home key can go straight to it and choose the first page.
  CWnd* const sorter = CWnd::WindowFromPoint(program.view().pageView()->ClientToScreen({5, 5}));
  test_input::key(*sorter, VK_HOME);
  using Range = PrintSettings::Range;
  // The description is prepared anew on each call and so reflects the sorter and the selection of
  // that moment. The job is dereferenced unchecked, so ask just for ranges that yield one.
  const auto pages = [&](Range range = Range::current) {
    return PreparePrnDocument(program.document()).jobFor({.range = range})->pages;
  };
  EXPECT_THAT(pages(), testing::ElementsAre(0));
  // A panel selects what lies on another page.
  ASSERT_TRUE(program.document().TreeMgr()->SelectNode(drawn));
  // The selected rectangle decides the page here: index 2 is the third page, although the first
  // was chosen in the sorter.
  EXPECT_THAT(pages(Range::selection), testing::ElementsAre(2));
  // The same command leaves the sorter again, and the current page is then the one with the
  // selected rectangle.
  ASSERT_TRUE(program.command(cmd::pageSorter));
  EXPECT_THAT(pages(), testing::ElementsAre(2));
}

TEST_F(PrintDialogs, AllOpenDrawingsGoOutAtOnce) {
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 0), at(10, 10));
  program.settle();
  const std::filesystem::path other = program.home() / "other.pdf";
  user.inDialog([](CDialog& dialog) {
        toFile(dialog);
        // CheckRadioButton changes the marks without sending a click, so BN_CLICKED follows by
        // hand to tell the dialog about it.
        dialog.CheckRadioButton(all, some, drawings);
        dialog.SendMessage(WM_COMMAND, {drawings, BN_CLICKED});
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .choosesFile(file)
      .choosesFile(other);
  ASSERT_TRUE(program.command(cmd::print));
  FinishLastingTasks();
  // The files are asked for one after the other, beginning with the new drawing of one page; the
  // fixture's drawing of three pages gets the second name.
  EXPECT_EQ(pagesIn(file), 1u);
  EXPECT_EQ(pagesIn(other), 3u);
}

TEST_F(PrintDialogs, SheetsOfAPlanInMetresAreMeasuredInMillimetres) {
  program.document().GetDocPrefs()->SetXRulerUnits(Unit::metre);
  user.inDialog([](CDialog& dialog) {
    EXPECT_EQ(dialog.GetDlgItemText(bleedBox), "3 mm");
    EXPECT_EQ(dialog.GetDlgItemText(overlapBox), "10 mm");
    dialog.SendMessage(WM_COMMAND, IDCANCEL);
  });
  program.command(cmd::print);
}

TEST_F(PrintDialogs, FewerLabelsStayInTheirPlacesOnTheSheet) {
  constexpr std::int32_t mm = unitsPerMillimetre;
  const LabelSheet sheet{.columns = 2,
                         .rows = 7,
                         .gapAcross = 2 * mm,
                         .width = 210 * mm,
                         .height = 297 * mm,
                         .left = 5 * mm,
                         .top = 15 * mm};
  setLabelSheet(*program.document().GetDocPrefs(), sheet);
  // Changes a single box of the print setup, confirms, and returns the labels as the drawing now
  // keeps them. The change stays, so a second call starts from the result of the first.
  const auto print = [&](int box, double value) {
    user.inDialog([&](CDialog& dialog) {
      dialog.GetDlgItem<WNumbox>(box)->SetValue(value);
      dialog.SendMessage(WM_COMMAND, IDOK);
    });
    program.command(cmd::printSetup);
    return GetPrnDocument(program.document()).GetSettings().layout.labels;
  };
  LabelSheet fewer = sheet;
  fewer.rows = 3;
  // Three rows instead of seven, but width, height, left and top are still those of the sheet, so
  // the remaining labels do not move.
  EXPECT_EQ(print(rowsBox, 3), fewer);
  // Another gap no longer fits the ready-made sheet. Its size and edges fall back to their
  // defaults, while the 2 columns, the 3 rows and the gap across remain.
  EXPECT_EQ(print(gapDownBox, mm), (LabelSheet{2, 3, 2 * mm, mm}));
}

TEST_F(PrintDialogs, AFileIsTitledLikeItsDrawingWithoutTheEnding) {
  // The name has a dot of its own, so cutting at the first dot would leave "Plan 1". Just the last
  // ending may go.
  program.document().SetPathName((program.home() / "Plan 1.5.plx").string(), false);
  EXPECT_EQ(PreparePrnDocument(program.document()).whole.pdf.title, "Plan 1.5");
}

TEST_F(PrintDialogs, PagesThatAreNotThereAreToldAndTheDialogStays) {
  user.inDialog([](CDialog& dialog) {
        toFile(dialog);
        chooseNumbers(dialog, "4");
        // Posted, not sent: SendMessage would return only after OK was dealt with, message box
        // included, and this step has to end before the next one can answer that box.
        dialog.PostMessage(WM_COMMAND, IDOK);
      })
      .answers("", IDOK)
      .inDialog([](CDialog& dialog) {
        EXPECT_EQ(dialog.GetDlgItemText(numbers), "4");
        dialog.SendMessage(WM_COMMAND, IDCANCEL);
      });
  ASSERT_TRUE(program.command(cmd::print));
  EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(PrintDialogs, ASelectionThatIsGoneIsNotTheWholePage) {
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const PrintSettings selected{.range = PrintSettings::Range::selection};
  const auto job = PreparePrnDocument(program.document()).jobFor(selected);
  ASSERT_TRUE(job);
  // The job names the selected objects as well as their page, index 2 being the third page where
  // the selection was made.
  EXPECT_EQ(job->objects, program.document().selection().ids());
  EXPECT_EQ(job->pages, std::vector<std::size_t>{2});

  ASSERT_TRUE(program.command(cmd::pickTool));
  // Escape with the pick tool clears the selection. The same settings then have to give no job at
  // all, where falling back to the page would print things nobody chose.
  hand.key(VK_ESCAPE);
  EXPECT_FALSE(PreparePrnDocument(program.document()).jobFor(selected));
}

TEST_F(PrintDialogs, PublishingKeepsWhatWasChosenWhenNoFileIsChosenYet) {
  namespace ui = dialogs::Publish;
  user.inDialog([](CDialog& dialog) {
        EXPECT_TRUE(dialog.GetDlgItem(ui::all)->IsWindowVisible());
        EXPECT_TRUE(dialog.IsDlgButtonChecked(ui::all));
        // An open end runs to the last page: "2-" of three pages means 2 and 3, hence the two
        // pages counted below. The file dialog is cancelled first, which has to bring this dialog
        // back with its entries.
        dialog.SetDlgItemText(ui::numbers, "2-");
        dialog.SendMessage(WM_COMMAND, {ui::numbers, EN_CHANGE});
        dialog.CheckDlgButton(ui::marks, false);
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .cancels()
      .inDialog([](CDialog& dialog) {
        EXPECT_EQ(dialog.GetDlgItemText(ui::numbers), "2-");
        EXPECT_FALSE(dialog.IsDlgButtonChecked(ui::marks));
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .choosesFile(file.string());
  ASSERT_TRUE(program.command(cmd::exportForPublishing));
  FinishLastingTasks();
  EXPECT_EQ(pagesIn(file), 2u);

  const std::filesystem::path one = file.parent_path() / "one.pdf";
  user.inDialog([](CDialog& dialog) {
        EXPECT_FALSE(dialog.IsDlgButtonChecked(ui::marks));
        // No click is sent this time. The single page in the file shows that the dialog goes by
        // the button as it stands at OK.
        dialog.CheckRadioButton(ui::all, ui::some, ui::current);
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .choosesFile(one.string());
  ASSERT_TRUE(program.command(cmd::exportForPublishing));
  FinishLastingTasks();
  EXPECT_EQ(pagesIn(one), 1u);
}

TEST_F(PrintDialogs, WhatTheDrawingNoLongerHasIsNotChosenAgain) {
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  // The stored range is the selection, and Escape then empties that selection, so the preview
  // opens with a stored choice that can no longer be met.
  GetPrnDocument(program.document())
      .SetSettings({.printer = "", .range = PrintSettings::Range::selection});
  ASSERT_TRUE(program.command(cmd::pickTool));
  hand.key(VK_ESCAPE);
  user.inDialog([](CDialog& dialog) {
    EXPECT_NE(dialog.GetDlgItemText(dialogs::PrintPreview::captionLabel), "\n");
    dialog.SendMessage(WM_COMMAND, IDCANCEL);
  });
  ASSERT_TRUE(program.command(cmd::printPreview));

  // The order matters: spreads are chosen while the drawing has facing pages, and the second pass
  // checks that this choice is not offered again once it has none.
  for (const bool hasFacingPages : {true, false}) {
    program.document().GetDocPrefs()->SetFacingPages(hasFacingPages);
    file = program.home() / (hasFacingPages ? "facing.pdf" : "single.pdf");
    user.inDialog([&](CDialog& dialog) {
          using enum dialogs::Publish::Control;
          if (hasFacingPages) dialog.GetDlgItem<CButton>(spreads)->Click();
          EXPECT_EQ(bool(dialog.IsDlgButtonChecked(spreads)), hasFacingPages);
          dialog.SendMessage(WM_COMMAND, IDOK);
        })
        .choosesFile(file);
    ASSERT_TRUE(program.command(cmd::exportForPublishing));
    FinishLastingTasks();
    // As spreads the first page stands alone and pages 2 and 3 share a sheet, which makes two; as
    // single pages there are three.
    EXPECT_EQ(pagesIn(file), hasFacingPages ? 2u : 3u);
  }
}

TEST_F(PrintDialogs, PublishingWarnsOfInksForAnUnknownPress) {
  namespace ui = dialogs::Publish;
  user.inDialog([](CDialog& dialog) {
    const CWnd& warning = *dialog.GetDlgItem(ui::noPress);
    EXPECT_FALSE(dialog.IsDlgButtonChecked(ui::cmyk));
    EXPECT_FALSE(warning.IsWindowVisible());
    // Click acts on the dialog at once, so the warning has to appear while the dialog is still
    // open, not at OK.
    dialog.GetDlgItem<CButton>(ui::cmyk)->Click();
    EXPECT_TRUE(warning.IsWindowVisible());
    dialog.SendMessage(WM_COMMAND, IDCANCEL);
  });
  ASSERT_TRUE(program.command(cmd::exportForPublishing));
}
