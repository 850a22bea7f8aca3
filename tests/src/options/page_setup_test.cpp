// Paper, layout and labels as the options set them.

#include "application/RulerFormat.h"
#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/LabelSheet.h"
#include "document/Recipe.h"
#include "document/operations/Pages.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/docview/GuidelineCommands.h"
#include "module/docview/PageSetup.h"
#include "module/docview/files/Opening.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "names/commands.h"
#include "names/dialogs/LabelsPage.h"
#include "names/dialogs/PageBackground.h"
#include "names/dialogs/PageLayoutPage.h"
#include "names/dialogs/PaperPage.h"
#include "print/Faces.h"
#include "raster/Builder.h"
#include "raster/Files.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CTreeCtrl.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/WNubixTreeCtrlSheet.h"

namespace {

// Each test runs its own program and first queues, through User, what is to be done in the next
// dialog; only then does it give the command that opens the sheet. The sheet is modal, so a step
// queued after the command would come too late, and a step that did not end the sheet with IDOK
// would keep the command from returning. The outcome is read afterwards from the latest version of
// the document, its preferences and its undo history, and the fixture's helpers find the pages of
// the open sheet.
class PageSetup : public testing::Test {
 protected:
  // Asks the sheet anew at each call, so after a switch it gives the page now in front. A dialog
  // that is no property sheet makes the cast throw.
  CPropertyPage& pageOf(CDialog& sheet) {
    return *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
  }
  /// As the arrow key in the tree does.
  CPropertyPage& nextPage(CDialog& sheet) {
    // Selecting the next item at the same level is what turns the page. From the paper page, one
    // call gives the layout and a second one the labels.
    CTreeCtrl& tree = *dynamic_cast<WNubixTreeCtrlSheet&>(sheet).GetTreeCtrl();
    tree.SelectItem(tree.GetNextSiblingItem(tree.GetSelectedItem()));
    return pageOf(sheet);
  }
  // Reads the latest version and returns a copy, so a width kept before a command can be compared
  // with the one after it.
  document::PageData paper() { return program.document().latest().data().newPage; }

  RunningProgram program;
};

// Sizes are whole numbers of these units. Letter paper is 215.9 mm wide and is expected below as
// 2'159'000, so a millimetre has 10'000 of them.
constexpr std::int32_t mm = unitsPerMillimetre;

}  // namespace

// Changes on two pages of the sheet are stored by one OK, and one undo must take back both the
// size and the layout.
TEST_F(PageSetup, OfSeveralPagesOfTheOptionsIsOneStep) {
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    CPropertyPage& size = pageOf(sheet);
    // What is typed here is the sheet of paper, 100 by 50 mm, and not yet the page, because the
    // layout chosen next puts two pages on it.
    size.GetDlgItem<WNumbox>(dialogs::PaperPage::width)->SetValue(100 * mm);
    size.GetDlgItem<WNumbox>(dialogs::PaperPage::height)->SetValue(50 * mm);
    CPropertyPage& layout = nextPage(sheet);
    // Entry 2 of this list is the booklet. The page gets no notice of the choice here, so it has
    // to be read from the list when the sheet ends.
    layout.GetDlgItem<CComboBox>(dialogs::PageLayoutPage::layout)->SetCurSel(2);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  const std::int32_t before = paper().width;
  ASSERT_TRUE(program.command(cmd::pageSetup));
  // The 100 mm of the sheet are shared by two pages side by side, which leaves 50 mm for each.
  EXPECT_EQ(paper().width, 50 * mm) << "two of them lie on the paper";
  const document::Version version = program.document().latest();
  EXPECT_EQ(print::arrangementOf(version), print::Arrangement::booklet);
  // A printed face holds both halves again, so it is as wide as the sheet that was typed.
  EXPECT_EQ(print::facesOf(version, {0}, print::Arrangement::booklet).front().width, 100 * mm);
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), 1u);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(paper().width, before);
  EXPECT_EQ(print::arrangementOf(program.document().latest()), print::Arrangement::single);
}

// The booklet is chosen first and the envelope afterwards, so the later choice of paper has to
// overrule a layout that was already set on another page of the sheet.
TEST_F(PageSetup, LeavesEnvelopesWhole) {
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    // This reference is used again after two changes of page, so it relies on the layout page
    // keeping its controls while the sheet is open.
    auto& layout = *nextPage(sheet).GetDlgItem<CComboBox>(dialogs::PageLayoutPage::layout);
    layout.SetCurSel(2);
    CTreeCtrl& tree = *dynamic_cast<WNubixTreeCtrlSheet&>(sheet).GetTreeCtrl();
    tree.SelectItem(tree.GetPrevSiblingItem(tree.GetSelectedItem()));
    CPropertyPage& size = pageOf(sheet);
    size.GetDlgItem<CComboBox>(dialogs::PaperPage::papers)->SelectString("Envelope C5");
    // Selecting from code does not tell the page, so the test sends the notice that a choice by
    // hand would cause. Without it the page would not learn of the envelope.
    size.SendMessage(WM_COMMAND, {dialogs::PaperPage::papers, CBN_SELENDOK});
    nextPage(sheet);
    // The layout falls back to its first entry, one page to a sheet, and is locked as long as an
    // envelope is chosen.
    EXPECT_EQ(layout.GetCurSel(), 0);
    EXPECT_FALSE(layout.IsWindowEnabled());
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  // Both pairs are put in order by size, so the envelope passes whether it lies or stands.
  EXPECT_EQ(std::minmax({paper().width, paper().height}), std::minmax({162 * mm, 229 * mm}));
  EXPECT_EQ(print::arrangementOf(program.document().latest()), print::Arrangement::single);
}

TEST_F(PageSetup, ShowsThosePagesTogetherThatABookletHas) {
  program.document().GetDocPrefs()->SetFacingPages(true);
  // This setting does not go with a booklet. It is switched on beforehand so that the test can see
  // the sheet switch it off while facing pages stay on.
  program.document().GetDocPrefs()->SetLeftPageFirst(true);
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    CPropertyPage& layout = nextPage(sheet);
    layout.GetDlgItem<CComboBox>(dialogs::PageLayoutPage::layout)->SetCurSel(2);
    layout.SendMessage(WM_COMMAND, {dialogs::PageLayoutPage::layout, CBN_SELENDOK});
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_TRUE(program.document().version().preferences().GetFacingPages());
  EXPECT_FALSE(program.document().version().preferences().GetLeftPageFirst());
}

// OK on untouched pages has to succeed and still log nothing, or each look at the options would
// leave an empty step in the history.
TEST_F(PageSetup, StaysWhenThePagesWereOnlyLookedAt) {
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    // Three moves show further pages as well, since a page may fill its controls, and so seem
    // changed, only once it is shown.
    for (int i = 0; i < 3; ++i) nextPage(sheet);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), 0u);
}

TEST_F(PageSetup, LeavesSizesAloneThatWereNotChanged) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  // Gives the second page, active since it was inserted, a size unlike that of the first. The
  // sheet could wrongly spread one size over both.
  ASSERT_TRUE(LogPageSize(document, 420 * mm, 297 * mm, 0));
  const std::int32_t before = paper().width;
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    CPropertyPage& size = pageOf(sheet);
    // Only the bleed is changed. The sizes shown beside it must not be written back, although they
    // are stored by the same OK.
    size.GetDlgItem<WNumbox>(dialogs::PaperPage::bleed)->SetValue(3 * mm);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_EQ(document.version().preferences().GetBleed(), 3 * mm);
  EXPECT_EQ(paper().width, before);
  std::vector<std::int32_t> widths;
  for (const document::Node* page : document.latest().pages())
    widths.push_back(page->details->page->width);
  // Pages in their order: the first as before, the second still 420 mm wide.
  EXPECT_EQ(widths, std::vector({before, 420 * mm}));
}

TEST_F(PageSetup, GivesOneSizeToPagesThatShareASheet) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_TRUE(LogPageOrientation(document, true));
  // Goes back to the upright or lying first page, so the sheet opens on a page whose direction may
  // differ from that of the second.
  ASSERT_TRUE(program.command(cmd::previousPage));
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    CPropertyPage& layout = nextPage(sheet);
    layout.GetDlgItem<CComboBox>(dialogs::PageLayoutPage::layout)->SetCurSel(2);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  const auto pages = document.latest().pages();
  // Two pages of a booklet lie on one sheet of paper, so the layout alone has to make them alike,
  // though no size was typed.
  EXPECT_EQ(pages[0]->details->page->area(), pages[1]->details->page->area());
}

TEST_F(PageSetup, GivesOneSizeToPagesThatFaceEachOther) {
  WVGDoc& document = program.document();
  // Sizes are now meant for the current page only. Pages that face each other have to be an
  // exception, which is what this test shows.
  program.app().GetAppPrefs().SetApplyToCurrentPage(true);
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::insertPageAfter));
  const bool isWide = paper().width > paper().height;
  // Turns only the last of the three pages. Facing pages are switched on afterwards, so that the
  // drawing starts with unlike pages, as the check below demands.
  ASSERT_TRUE(LogPageOrientation(document, !isWide));
  document.GetDocPrefs()->SetFacingPages(true);
  ASSERT_TRUE(program.command(cmd::previousPage));
  const auto areAlike = [&] {
    const auto pages = document.latest().pages();
    return std::ranges::all_of(pages, [&](const document::Node* page) {
      return page->details->page->area() == pages[0]->details->page->area();
    });
  };
  ASSERT_FALSE(areAlike());
  // The second page is active and still has the first direction, so the command asks for the
  // opposite one. If the pages were wide, all three must now be upright.
  ASSERT_TRUE(program.command(isWide ? cmd::portrait : cmd::landscape));
  EXPECT_TRUE(areAlike());
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    pageOf(sheet).GetDlgItem<WNumbox>(dialogs::PaperPage::width)->SetValue(100 * mm);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_EQ(paper().width, 100 * mm);
  EXPECT_TRUE(areAlike());
}

TEST_F(PageSetup, GivesAllPagesTheBackgroundThoughTheSizeIsForOne) {
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.app().GetAppPrefs().SetApplyToCurrentPage(true);
  // Opens the background dialog, presses the button of the given kind and confirms. The result
  // tells whether the command was carried out.
  const auto choose = [this](int kind) {
    User user(program.frame());
    user.inDialog([=, this](CDialog& sheet) {
      pageOf(sheet).SendMessage(WM_COMMAND, UINT(kind));
      sheet.SendMessage(WM_COMMAND, IDOK);
    });
    return program.command(cmd::pageBackground);
  };
  // Tells a page without a background of its own, which gives nullopt, from one that has an entry
  // of kind none.
  const auto backgroundOf = [](const document::Node& page) {
    const auto& background = page.details->page->background;
    return background ? std::optional(background->kind) : std::nullopt;
  };
  using enum document::PageBackground::Kind;
  ASSERT_TRUE(choose(dialogs::PageBackground::colour));
  const document::Version coloured = program.document().latest();
  // The colour is stored once, on the master page. The pages keep no entry of their own, and
  // choosing it must not mark them as having their own size either.
  EXPECT_EQ(backgroundOf(coloured.masterPage()), colour);
  for (const document::Node* page : coloured.pages()) {
    EXPECT_EQ(backgroundOf(*page), std::nullopt);
    EXPECT_FALSE(page->details->page->hasOwnSize);
  }

  // Macros may have given the page one of its own.
  IDrawPageSetupData own = pageSetupOf(program.document());
  // Logs the rest of the setup for the page without its size, which gives it a background entry of
  // its own that could hide the one of the master page.
  own.changesSize = false;
  ASSERT_TRUE(LogPageSetup(program.document(), own));
  ASSERT_TRUE(choose(dialogs::PageBackground::none));
  const document::Version plain = program.document().latest();
  EXPECT_EQ(backgroundOf(plain.masterPage()), none);
  // The page's own entry is set to none too. Had it been left as it was, the old colour would
  // still show on this page.
  EXPECT_EQ(backgroundOf(*plain.find(plain.data().activePage)), none);
}

TEST_F(PageSetup, TakesLabelsOfAKnownSheetAndGoesBackToPaper) {
  const std::int32_t before = paper().width;
  // Labels are all of one size, whatever the user wants of other papers.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.app().GetAppPrefs().SetApplyToCurrentPage(true);
  User user(program.frame());
  const auto switchLabels = [](CPropertyPage& page, bool on) {
    // Setting the mark does not tell the page, so the message that a click would send follows it.
    page.CheckDlgButton(dialogs::LabelsPage::on, on);
    page.SendMessage(WM_COMMAND, dialogs::LabelsPage::on);
  };
  user.inDialog([&](CDialog& sheet) {
    nextPage(sheet);
    CPropertyPage& labels = nextPage(sheet);
    switchLabels(labels, true);
    auto& sheets = *labels.GetDlgItem<CTreeCtrl>(dialogs::LabelsPage::sheets);
    // Looks for the label by its text, as its place in the list may change. If none matches,
    // nothing is selected and the checks of the sheet below fail.
    for (const HTREEITEM label : sheets.children(sheets.GetRootItem())) {
      if (sheets.GetItemText(label) == "63.5 × 38.1 mm") sheets.SelectItem(label);
    }
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  const document::Version version = program.document().latest();
  EXPECT_EQ(print::arrangementOf(version), print::Arrangement::labels);
  const LabelSheet sheet = labelSheetOf(version.preferences());
  // Three columns and seven rows make 21 labels on a sheet 210 mm wide.
  EXPECT_EQ(std::tuple(sheet.columns, sheet.rows, sheet.width), std::tuple(3, 7, 210 * mm));
  // The page is one label and not the sheet. 63.5 mm is written as 635 tenths to stay in whole
  // numbers, which gives 635'000 units.
  EXPECT_EQ(paper().width, 635 * mm / 10);
  for (const document::Node* page : version.pages())
    EXPECT_EQ(page->details->page->width, 635 * mm / 10);

  // Sets the layout beneath the labels, which takes effect once they are off. This 2 ends as
  // facing pages, while entry 2 of the list on the layout page is the booklet.
  ASSERT_TRUE(program.document().GetDocPrefs()->SetPageLayout(2));
  user.inDialog([&](CDialog& sheet) {
    // It turns to the sizes by itself.
    switchLabels(pageOf(sheet), false);
    // The active page has to be asked for again, because switching the labels off has just
    // replaced it.
    EXPECT_EQ(pageOf(sheet).templateId(), dialogs::paperPage);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(ShowOptionsSheet(27));
  EXPECT_EQ(print::arrangementOf(program.document().latest()), print::Arrangement::facing);
  EXPECT_EQ(paper().width, before / 2) << "two of them lie on the paper";
}

TEST_F(PageSetup, FitsThePageToWhatIsDrawn) {
  // The box is 70 mm wide and 25 mm high but lies off centre. The page is centred on the origin,
  // so it has to reach 60 mm to both sides and 20 mm up and down, which makes 120 by 40 mm.
  const Rect box{-60 * mm, 20 * mm, 10 * mm, -5 * mm};
  ASSERT_TRUE(addFrameAround(program.document(), box));
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    pageOf(sheet).SendMessage(WM_COMMAND, dialogs::PaperPage::fit);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_NEAR(paper().width, 120 * mm, mm);
  EXPECT_NEAR(paper().height, 40 * mm, mm);
}

TEST_F(PageSetup, OfPaperInInchesMeasuresTheDrawingSo) {
  program.document().GetDocPrefs()->SetUseNubixPresets(true);
  program.document().GetDocPrefs()->SetOneInchMargin(true);
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    CPropertyPage& size = pageOf(sheet);
    size.GetDlgItem<CComboBox>(dialogs::PaperPage::papers)->SelectString("Letter");
    size.SendMessage(WM_COMMAND, {dialogs::PaperPage::papers, CBN_SELENDOK});
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_EQ(program.document().version().preferences().GetXRulerUnits(), Unit::inch);
  // The shorter side is compared, so the direction does not matter: 8.5 inches of 254'000 units
  // each.
  EXPECT_EQ(std::min(paper().width, paper().height), 2'159'000);
  const auto isAnInchFromTheEdge = [this](const WNodeHandle& guide) {
    const document::Version& version = program.document().version();
    const auto& line = *version.find(guide.GetStaticID())->details->recipe;
    // The middle of the page is at 0, so its left edge is at minus half the width. On upright
    // Letter paper the guide stands at 254'000 - 1'079'500 = -825'500.
    return line.as<document::GuidelineRecipe>()->through.x == unitsPerInch - paper().width / 2;
  };
  EXPECT_TRUE(std::ranges::any_of(guidelinesOnPage(program.document()), isAnInchFromTheEdge));
  ASSERT_TRUE(program.command(cmd::undo));
  // The units changed in the same step as the paper, so one undo brings the millimetres back as
  // well.
  EXPECT_EQ(program.document().version().preferences().GetXRulerUnits(), Unit::millimetre);
}

TEST_F(PageSetup, TakesPixelsThatAreNotSquare) {
  program.document().GetDocPrefs()->SetXRulerUnits(Unit::pixel);
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    // One field takes both resolutions, the horizontal one first.
    pageOf(sheet).SetDlgItemText(dialogs::PaperPage::resolution, "300 x 150");
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_NEAR(rulerResolution(program.document().version().preferences()).perInch(), 300, 0.1);
  EXPECT_NEAR(rulerResolution(program.document().version().preferences(), true).perInch(), 150,
              0.1);
}

TEST_F(PageSetup, BackgroundFollowsTheFileThatItIsLinkedTo) {
  const std::string image = program.home() / "back.png", drawing = program.home() / "linked.plx";
  // Writes a picture 20 pixels high. Its width is the mark by which the test later tells which
  // state of the file the drawing shows.
  const auto draw = [&image](int width) {
    auto builder = *raster::Builder::make(raster::Kind::rgb, {width, 20});
    return replaceFile(image, *raster::toBytes(*builder.finish(), raster::FileFormat::png,
                                               *colour::Conversion::plain()));
  };
  ASSERT_TRUE(draw(30));
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
        // Posted and not sent: the button opens a file dialog, and sending would hold this step
        // until that dialog had closed. The choice of the file and the final OK are queued behind
        // it.
        pageOf(sheet).PostMessage(WM_COMMAND, dialogs::PageBackground::image);
      })
      .choosesFile(image)
      .inDialog([](CDialog& sheet) { sheet.SendMessage(WM_COMMAND, IDOK); });
  ASSERT_TRUE(program.command(cmd::pageBackground));
  ASSERT_TRUE(program.document().DoSave(drawing));
  program.document().OnCloseDocument();

  // Opens the drawing afresh, lets the lasting tasks finish before it looks, and closes it again,
  // so each call starts from what is on the disk. It gives 0 if there is no picture.
  const auto widthOfBackground = [this, &drawing] {
    const WVGDoc* const document = OpenFileByType(drawing);
    FinishLastingTasks();
    const auto& background = document->version().masterPage().details->page->background;
    const int width = background && background->image ? background->image->width() : 0;
    program.document().OnCloseDocument();
    return width;
  };
  EXPECT_EQ(widthOfBackground(), 30);
  // The drawing may come from a stranger who wants to see the file.
  ASSERT_TRUE(draw(40));
  // The answers serve the next two openings in turn. After No the drawing keeps its stored picture
  // of 30 pixels, after Yes it takes the new one of 40.
  user.answers("back.png\" has changed", IDNO).answers("back.png\" has changed", IDYES);
  EXPECT_EQ(widthOfBackground(), 30);
  EXPECT_EQ(widthOfBackground(), 40);
  std::filesystem::remove(image);
  // The picture of 40 pixels was never saved with the drawing, so without the file the stored one
  // of 30 shows again.
  EXPECT_EQ(widthOfBackground(), 30);
}
