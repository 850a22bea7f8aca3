// Paper, layout and labels as the options set them.

#include "document/DocumentData.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "names/commands.h"
#include "names/dialogs/LabelsPage.h"
#include "names/dialogs/PageLayoutPage.h"
#include "names/dialogs/PaperPage.h"
#include "print/Faces.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CTreeCtrl.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/WNubixTreeCtrlSheet.h"

namespace {

class PageSetup : public testing::Test {
 protected:
  CPropertyPage& pageOf(CDialog& sheet) {
    return *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
  }
  /// As the arrow key in the tree does.
  CPropertyPage& nextPage(CDialog& sheet) {
    CTreeCtrl& tree = *dynamic_cast<WNubixTreeCtrlSheet&>(sheet).GetTreeCtrl();
    tree.SelectItem(tree.GetNextSiblingItem(tree.GetSelectedItem()));
    return pageOf(sheet);
  }
  document::PageData paper() { return program.document().latest().data().newPage; }

  RunningProgram program;
};

constexpr std::int32_t mm = unitsPerMillimetre;

}  // namespace

TEST_F(PageSetup, OfSeveralPagesOfTheOptionsIsOneStep) {
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    CPropertyPage& size = pageOf(sheet);
    size.GetDlgItem<WNumbox>(dialogs::PaperPage::width)->SetValue(100 * mm);
    size.GetDlgItem<WNumbox>(dialogs::PaperPage::height)->SetValue(50 * mm);
    CPropertyPage& layout = nextPage(sheet);
    layout.GetDlgItem<CComboBox>(dialogs::PageLayoutPage::layout)->SetCurSel(2);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  const std::int32_t before = paper().width;
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_EQ(paper().width, 100 * mm);
  EXPECT_EQ(print::arrangementOf(program.document().latest()), print::Arrangement::booklet);
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), 1u);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(paper().width, before);
  EXPECT_EQ(print::arrangementOf(program.document().latest()), print::Arrangement::single);
}

TEST_F(PageSetup, StaysWhenThePagesWereOnlyLookedAt) {
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    for (int i = 0; i < 3; ++i) nextPage(sheet);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), 0u);
}

TEST_F(PageSetup, TakesLabelsOfAKnownSheet) {
  User user(program.frame());
  user.inDialog([this](CDialog& sheet) {
    nextPage(sheet);
    CPropertyPage& labels = nextPage(sheet);
    labels.CheckDlgButton(dialogs::LabelsPage::on, true);
    auto& sheets = *labels.GetDlgItem<CComboBox>(dialogs::LabelsPage::sheet);
    sheets.SetCurSel(sheets.FindString("A4, 21 "));
    labels.SendMessage(WM_COMMAND, {dialogs::LabelsPage::sheet, CBN_SELENDOK});
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::pageSetup));
  const document::Version version = program.document().latest();
  EXPECT_EQ(print::arrangementOf(version), print::Arrangement::labels);
  EXPECT_EQ(version.preferences().GetLabelInfo(), (LabelInfo{3, 7, 25 * mm / 10, 0}));
  EXPECT_EQ(paper().width, 635 * mm / 10);
}
