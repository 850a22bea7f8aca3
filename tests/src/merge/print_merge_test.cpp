// A print merge as the user makes one: through the wizard, with fields that he places, on labels.
#include <gmock/gmock.h>

#include "document/EffectGroups.h"
#include "document/HelpLayers.h"
#include "document/PageData.h"
#include "document/PageTree.h"
#include "document/TUSR.h"
#include "document/TextFields.h"
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "effects/envelope/Envelope.h"
#include "effects/shadow/Shadow.h"
#include "filters/exchange/PictureDrawing.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/frame/CMainFrame.h"
#include "module/merge/MergedDrawing.h"
#include "module/merge/PrintMerge.h"
#include "module/printing/Printing.h"
#include "names/commands.h"
#include "names/dialogs/MergeFields.h"
#include "names/dialogs/MergeRecords.h"
#include "names/dialogs/MergeSave.h"
#include "names/dialogs/MergeSource.h"
#include "names/dialogs/MergeStart.h"
#include "names/dialogs/PaperName.h"
#include "names/dialogs/Print.h"
#include "src/states/Hand.h"
#include "text/Layout.h"
#include "text/Sizes.h"
#include "text/Story.h"
#include "tools/dimension/Dimension.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CSheetCtrl.h"
#include "windows/dialogs/CPropertySheet.h"
#include "windows/transfer/COleDataSource.h"

namespace {

using testing::ElementsAre;

// The tests work the program as a user would: mouse and keys go through hand, while dialogs and
// questions are answered by user. An answer has to be registered before the command that opens its
// dialog, because the results are checked as soon as the command returns.
class PrintMerge : public testing::Test {
 protected:
  WVGDoc& drawing() { return program.document(); }

  // The active page changes with each step of the wizard, so a page that was fetched before next()
  // is no longer the one that is shown; ask again after each step. The cast throws std::bad_cast
  // if the dialog isn't a property sheet.
  static CPropertyPage& pageOf(CDialog& wizard) {
    return *dynamic_cast<CPropertySheet&>(wizard).GetActivePage();
  }
  static void next(CDialog& wizard) { wizard.SendMessage(WM_COMMAND, ID_WIZNEXT); }

  /// The texts of a file, in the order in which they are read on its pages.
  static std::vector<std::string> textsIn(const std::filesystem::path& file) {
    // A file that can't be read fails the test with the filter's reason and gives an empty list,
    // so the caller's comparison fails too instead of reaching into a missing result.
    Progress progress;
    const auto read = filters::readDrawing(file, progress);
    EXPECT_TRUE(read) << read.reason();
    std::vector<std::string> words;
    if (!read) return words;
    const document::Version& version = read->content.version;
    // A lambda has no name for itself, so it is handed in as self to go down the tree. The text of
    // a node is noted before those of its children, and pages are taken in their order; the
    // expected lists rely on that.
    const auto look = [&](const auto& self, const document::Node& node) -> void {
      if (node.details && node.details->story) words.push_back(node.details->story->text());
      version.forEachChild(node, [&](const document::Node& child) { self(self, child); });
    };
    for (const document::Node* page : version.pages()) look(look, *page);
    return words;
  }

  // Members are built in the order of their declaration. The program has to stay ahead of hand,
  // user and file, which are all made from it.
  RunningProgram program;
  Hand hand{program};
  User user{program.frame()};
  std::filesystem::path file = program.home() / "labels.pdf";
};

}  // namespace

// Six records are typed, the sixth is removed and the second is marked as not printed. That leaves
// No1, No3, No4 and No5, and with two fields on the drawing each of them is read twice.
TEST_F(PrintMerge, LabelsThatAreTypedComeOutOnceEachAndInOrder) {
  user.inDialog([this](CDialog& wizard) {
    next(wizard);
    CPropertyPage& fields = pageOf(wizard);
    // The name only stands in the edit box when the wizard goes on; no button adds it to a list.
    // Going on has to be enough to make it a field.
    fields.SetDlgItemText(dialogs::MergeFields::fieldName, "Part");
    next(wizard);
    CPropertyPage& records = pageOf(wizard);
    ASSERT_EQ(records.templateId(), dialogs::mergeRecords);
    auto& sheet = *records.GetDlgItem<CSheetCtrl>(dialogs::MergeRecords::sheet);
    // Rows count from 0 and column 0 holds the tick, so row 0, column 1 gets No1 and row 5 gets
    // No6. Return ends the editing of a cell, and settling lets the sheet finish before the next
    // cell is opened.
    for (int i = 0; i < 6; ++i) {
      sheet.EditCell({RowId(i), 1});
      test_input::type(sheet, "No" + std::to_string(i + 1));
      test_input::key(sheet, VK_RETURN);
      program.settle();
    }
    // The record that was typed last.
    records.SendMessage(WM_COMMAND, dialogs::MergeRecords::remove);
    next(wizard);
    wizard.SendMessage(WM_COMMAND, ID_WIZFINISH);
  });
  ASSERT_TRUE(program.command(cmd::setUpPrintMerge));
  ASSERT_TRUE(merge::contextOf(drawing()).data);
  ASSERT_EQ(merge::contextOf(drawing()).data->records().size(), 5u);
  // Index 1 is the second record, No2. It stays in the data but must be missing from the printed
  // file.
  merge::contextOf(drawing()).data->setPrinted(1, false);

  // The codes of the function keys follow each other, so F1 + 5 is F6. The key takes the focus out
  // of the view, and placing a field has to bring it back.
  constexpr int f6 = VK_F1 + 5;
  hand.key(f6);
  ASSERT_FALSE(program.view().HasFocus());
  ASSERT_TRUE(program.command(cmd::placeMergeField));
  EXPECT_TRUE(program.view().HasFocus()) << "the first click would only end the typing in the bar";
  // Each click places one field and makes one undo step. Escape then ends the placing without a
  // third step, and the field placed last remains selected.
  hand.click(at(-20, 10));
  hand.click(at(-20, -10));
  hand.key(VK_ESCAPE);
  EXPECT_EQ(hand.steps(), 2u);
  EXPECT_EQ(wordsIn(drawing().TreeMgr()->FirstSelected()), "<Part>");

  const PrintSettings labels{.printer = "",
                             .layout = {.arrangement = print::Arrangement::labels,
                                        .paperWidth = 420 * unitsPerMillimetre,
                                        .paperHeight = 594 * unitsPerMillimetre}};
  GetPrnDocument(drawing()).SetSettings(labels);
  // A copy of the version is kept for comparison: filling the fields for printing must neither
  // change the drawing nor add to the two undo steps.
  const document::Version before = drawing().latest();
  user.inDialog([](CDialog& dialog) { dialog.SendMessage(WM_COMMAND, IDOK); }).choosesFile(file);
  ASSERT_TRUE(program.command(cmd::printMergedCopies));
  // Copies are printed by a task that can outlast the command. The file may be read only after
  // that task has finished.
  FinishLastingTasks();
  EXPECT_THAT(textsIn(file), ElementsAre("No1", "No1", "No3", "No3", "No4", "No4", "No5", "No5"));
  EXPECT_TRUE(drawing().latest().isSameAs(before));
  EXPECT_EQ(hand.steps(), 2u);

  // Closing would throw away records that were typed and not saved, so the program asks first.
  // After Cancel the data must still be there.
  user.answers("will be lost", IDCANCEL);
  program.command(cmd::closeDrawing);
  EXPECT_TRUE(merge::contextOf(drawing()).data);
}

// Columns are 0 for the tick, 1 for Part and 2 for Number. The first paste adds PU-1 and PU-2
// below Bolt and Nut, and its blank middle line makes no record. The second starts at Nut's number
// with two empty lines and 009, so Nut and PU-1 lose their numbers and PU-2 gets 009.
TEST_F(PrintMerge, RecordsComeFromASpreadsheetByTheClipboard) {
  merge::CMergeData data;
  for (const char* const name : {"Part", "Number"}) data.AddField({.name = name});
  data.AddRecord({"Bolt", "1"});
  data.AddRecord({"Nut", "2"});
  merge::contextOf(drawing()).data = data;
  // The selection tells where the table begins, not how large it is: three lines are pasted on a
  // selection of one row. It has to be made before the keys are sent.
  const auto paste = [](CSheetCtrl& sheet, const SheetCell& from, const SheetCell& to,
                        const std::string& table) {
    COleDataSource source;
    source.CacheData(formats::text, table);
    source.SetClipboard();
    sheet.SelectCells(from, to);
    test_input::key(sheet, 'V', {.control = true});
  };
  user.inDialog([&](CDialog& wizard) {
    // With data at hand the wizard opens at its fields, so one step leads to the records. Setting
    // up a new merge takes two.
    next(wizard);
    auto& sheet = *pageOf(wizard).GetDlgItem<CSheetCtrl>(dialogs::MergeRecords::sheet);
    // A whole row begins with its tick.
    paste(sheet, {2, 0}, {2, 2}, "PU-1\t007\r\n\t\r\nPU-2\t008\r\n");
    // Of a column with gaps each value stays beside its record.
    paste(sheet, {1, 2}, {1, 2}, "\r\n\r\n009\r\n");
    // Clearing both values of Bolt leaves a row without content. Such a row is dropped from the
    // result, which is why Nut becomes record 0.
    sheet.SelectCells({0, 1}, {0, 2});
    test_input::key(sheet, VK_DELETE);
    for (int i = 0; i < 2; ++i) next(wizard);
    wizard.SendMessage(WM_COMMAND, ID_WIZFINISH);
  });
  ASSERT_TRUE(program.command(cmd::editPrintMerge));
  const auto& records = merge::contextOf(drawing()).data->records();
  ASSERT_EQ(records.size(), 3u);
  EXPECT_THAT(records[0].values, ElementsAre("Nut", ""));
  EXPECT_THAT(records[1].values, ElementsAre("PU-1", ""));
  EXPECT_THAT(records[2].values, ElementsAre("PU-2", "009"));
}

// The value Bolt from the file is corrected to Nut in the wizard. Passing the page of the file
// again with the same name must not read the file anew, or the correction would be lost.
TEST_F(PrintMerge, CorrectedRecordsStayWhenTheUserGoesBackToTheirFile) {
  const std::filesystem::path source = program.home() / "parts.csv";
  ASSERT_TRUE(replaceFile(source, std::string("Part,Price\nBolt,1\n")));
  user.inDialog([&](CDialog& wizard) {
    namespace start = dialogs::MergeStart;
    pageOf(wizard).CheckRadioButton(start::typed, start::existing, start::existing);
    next(wizard);
    pageOf(wizard).SetDlgItemText(dialogs::MergeSource::file, source.string());
    // One step reads the file and shows its fields, the next one shows the records.
    for (int i = 0; i < 2; ++i) next(wizard);
    auto& sheet = *pageOf(wizard).GetDlgItem<CSheetCtrl>(dialogs::MergeRecords::sheet);
    sheet.EditCell({0, 1});
    test_input::type(sheet, "Nut");
    test_input::key(sheet, VK_RETURN);
    program.settle();
    // Two steps back lead from the records to the page of the file; three forward pass the fields
    // and the records again and end at the page for saving.
    for (int i = 0; i < 2; ++i) wizard.SendMessage(WM_COMMAND, ID_WIZBACK);
    for (int i = 0; i < 3; ++i) next(wizard);
    // A file whose name is typed is not replaced without a question.
    CPropertyPage& save = pageOf(wizard);
    save.CheckDlgButton(dialogs::MergeSave::saves, true);
    save.SetDlgItemText(dialogs::MergeSave::file, source.string());
    // The first round answers No: the file keeps its old content and the wizard stays open, so
    // that Finish can be sent again. The second answers Yes, and only then does the file contain
    // Nut.
    for (const bool isReplaced : {false, true}) {
      UserAbove above(wizard);
      above.answers("exists already", isReplaced ? IDYES : IDNO);
      wizard.SendMessage(WM_COMMAND, ID_WIZFINISH);
      EXPECT_EQ(readFile(source, 1000)->find("Nut") != std::string::npos, isReplaced);
    }
  });
  ASSERT_TRUE(program.command(cmd::setUpPrintMerge));
  ASSERT_TRUE(merge::contextOf(drawing()).data);
  EXPECT_EQ(merge::contextOf(drawing()).data->GetValue(0, 0), "Nut");
}

TEST_F(PrintMerge, EachCopyHasWhatMacrosChangeAsThePrintingBegins) {
  merge::CMergeData data;
  data.AddField({.name = "Part"});
  data.AddRecord({"No1"});
  const print::Records records = merge::recordsFor(data);
  // The records are prepared once, but a copy is made from the drawing at each call. A change
  // between two calls therefore shows up in the second count.
  const auto seenOnCopy = [&] {
    const filters::Seen copy = records.drawing(drawing().drawing(), 0).seenInSmall();
    int seen = 0;
    copy.forEachOn(copy.page(), [&](const document::Node&) { ++seen; });
    return seen;
  };
  EXPECT_EQ(seenOnCopy(), 0);
  // The grid becomes one of the things that are printed.
  ASSERT_TRUE(Unlogged::edit(drawing(), [](document::Draft& draft) {
    // The grid's ids are looked up in a version taken before the first change, so the loop doesn't
    // depend on the draft that it is altering.
    const document::Version before = draft.version();
    const auto& grid = *helpLayer(before, before.masterPage(), document::PathType::gridLayer);
    for (const document::NodeId id : nodesOfLayer(before, grid))
      draft.change(id, [](document::Node& layer) { layer.flags.isPrintableItself = true; });
    return Result();
  }));
  EXPECT_EQ(seenOnCopy(), 1);
}

TEST_F(PrintMerge, AFieldGoesIntoTheTextThatIsBeingWritten) {
  merge::CMergeData data;
  data.AddField({.name = "Part"});
  merge::contextOf(drawing()).data = data;
  program.command(cmd::textTool);
  hand.click(at(0, 0));
  test_input::type(program.view(), "No ");
  // While a text is being written the command inserts the field at the caret, without a click to
  // place it. The drawing shows the field's name in angle brackets, whereas fieldsOf gives the
  // bare name.
  ASSERT_TRUE(program.command(cmd::placeMergeField));
  program.settle();
  const WNodeHandle text = drawing().TreeMgr()->FirstSelected();
  EXPECT_EQ(wordsIn(text), "No <Part>");
  EXPECT_THAT(fieldsOf(text), ElementsAre("Part"));
}

TEST_F(PrintMerge, WordsBeforeAFieldStandOnEachCopy) {
  // The text reads <Part>, which has 6 characters, so the carets stand directly before and
  // directly behind the field. What is typed there must not become part of it: the value 7 gives
  // "No 7" and "7No ".
  for (const int place : {0, 6}) {
    const WNodeHandle text = createFieldText(drawing(), at(0, 0), "Part");
    textOf(text)->SetCaret({0, place});
    // Typing in two pieces checks that the caret is still outside the field after the first one.
    for (const char* const each : {"N", "o "}) ASSERT_TRUE(textOf(text)->Type(each));
    const std::string value = "7";
    // The callback returns a pointer, so the value has to live outside it until the fields have
    // been filled.
    const auto copy = withFields(*textOf(text)->story(), [&](std::string_view) { return &value; });
    EXPECT_EQ(copy->text(), place == 0 ? "No 7" : "7No ");
  }
}

// Three texts hold the same field: one inside a symbol, one bent by an envelope and one with a
// drop shadow. Beyond the words, the outlines and the shadow that were derived from the text have
// to be made anew for the value.
TEST_F(PrintMerge, FieldsAreFilledWhereverTheirTextsLie) {
  const WNodeHandle text = createFieldText(drawing(), at(0, 0), "Part");
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  ASSERT_TRUE(LogSymbolCreate({drawing(), {text}}, "Label"));
  const WNodeHandle bent = createFieldText(drawing(), at(0, 40), "Part");
  ASSERT_TRUE(LogObjectCreate({drawing(), {bent}}));
  ASSERT_TRUE(LogEnvelopeAdd({drawing(), {bent}}));
  const WNodeHandle above = createFieldText(drawing(), at(0, -40), "Part");
  ASSERT_TRUE(LogObjectCreate({drawing(), {above}}));
  ASSERT_TRUE(LogDropShadowSet({drawing(), {above}}, Each<effects::Shadow>::alike({})));
  merge::CMergeData data;
  data.AddField({.name = "Part"});
  data.AddRecord({"Bolt"});
  const filters::Outgoing copy = merge::recordsFor(data).drawing(drawing().drawing(), 0);
  std::vector<std::string> words;
  const filters::Seen seen = copy.seenInSmall();
  seen.forEachOn(seen.page(), [&](const document::Node& node) {
    if (document::isText(node)) words.push_back(node.details->layout->story()->text());
  });
  EXPECT_THAT(words, ElementsAre("Bolt", "Bolt", "Bolt"));
  const auto lettersIn = [&](const document::Version& version) {
    return version.find(bent.GetStaticID())->path->points.size();
  };
  // Bolt has four letters and <Part> has six characters, so its bent outline needs fewer points.
  // An equal number would mean that the envelope still showed the field's name.
  EXPECT_LT(lettersIn(seen.version()), lettersIn(drawing().version()));
  const auto shadowIn = [&](const document::Version& version) {
    const auto effects = effectsOn(version, *version.find(above.GetStaticID()));
    return version.paintedBox(*version.find(effects.at(0))).width();
  };
  // The shadow must follow the shorter word as well and be narrower by more than a millimetre.
  EXPECT_LT(shadowIn(seen.version()), shadowIn(drawing().version()) - unitsPerMillimetre);
}

TEST_F(PrintMerge, AFieldBesideAMeasureIsFilledAndTheMeasureStays) {
  // Snapping puts the clicks on whole millimetres. The first two lie 50 mm apart, so the measure
  // reads exactly 50; the third only sets where the dimension stands.
  hand.snapToMillimetres();
  program.command(cmd::horizontalDimensionTool);
  for (const Point place : {at(0, 0), at(50, 0), at(25, -10)}) hand.click(place);
  const document::NodeId dimension = drawing().selection().first();
  const WNodeHandle text = drawing().handle(tools::textObjectOf(drawing().version(), dimension));
  merge::CMergeData data;
  data.AddField({.name = "Part"});
  data.AddRecord({"H7"});
  merge::contextOf(drawing()).data = data;
  program.command(cmd::textTool);
  // Clicking into the measure's own text continues that text instead of starting a new one, and
  // End puts the caret behind the 50.
  hand.click(rounded(text.GetObjectBBox().centre()));
  hand.key(VK_END);
  test_input::type(program.view(), " ");
  ASSERT_TRUE(program.command(cmd::placeMergeField));
  hand.key(VK_ESCAPE);
  ASSERT_EQ(wordsIn(text), "50 <Part>");
  const document::Version copy =
      merge::recordsFor(data).drawing(drawing().drawing(), 0).seenInSmall().version();
  EXPECT_EQ(tools::wordsOf(copy, *copy.find(dimension)), "50 H7");
}

// Digits have no direction of their own, so the first real letter decides: the Hebrew word makes
// record 0 run from right to left, while Hill leaves record 1 running from left to right. In both
// copies the text has to begin at the same left edge.
TEST_F(PrintMerge, ValuesRunTheWayOfTheirLettersInTheSamePlace) {
  const WNodeHandle text = createFieldText(drawing(), at(0, 0), "Street");
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  merge::CMergeData data;
  data.AddField({.name = "Street"});
  data.AddRecord({"12 \u05d4\u05e8\u05e6\u05dc"});
  data.AddRecord({"12 Hill Road"});
  const print::Records records = merge::recordsFor(data);
  for (const std::size_t record : {0, 1}) {
    const filters::Seen copy = records.drawing(drawing().drawing(), record).seenInSmall();
    const document::Node& merged = *copy.version().find(text.GetStaticID());
    EXPECT_EQ(merged.details->story->paragraph(0).format->isRightToLeft, record == 0);
    EXPECT_NEAR(copy.version().box(merged).left, 0, unitsPerMillimetre);
  }
}

TEST_F(PrintMerge, WhatHasNoRoomIsToldBeforeCopiesArePrinted) {
  const auto mm = [](int length) { return length * unitsPerMillimetre; };
  // The frame is 60 mm wide and 15 mm high. Its two paragraphs fit with short values, but the long
  // name of the second record wraps and pushes Place out.
  const WNodeHandle label = createFramedText(drawing(), {0, mm(15), mm(60), 0});
  ASSERT_TRUE(LogTextEdit(label, [](TEXT& text, document::Draft&) {
    TXT_SetAttributes small;
    for (text::Type& type : small.character.types) type.size = text::fromPoints(12);
    // Only the attributes named in this set are applied; without it the sizes filled in above
    // would have no effect.
    small.set = text::Fields::ofAllScripts(text::Field::size);
    return text.ApplyAttributes(small) && insertField(text, "Name") &&
           text.InsertParagraphBreak() && insertField(text, "Place");
  }));
  merge::CMergeData data;
  // The drawing asks for Place but the data has City, so the first attempt to print is met by a
  // question about the missing field.
  for (const char* const name : {"Name", "City"}) data.AddField({.name = name});
  data.AddRecord({"Bolt", "Ulm"});
  data.AddRecord({"Schmidt Maschinenbau und Getriebetechnik Gesellschaft", "Bonn"});
  // Only the second record is printed, so Ulm must not turn up and the warnings concern record 2
  // alone.
  data.setPrinted(0, false);
  merge::contextOf(drawing()).data = data;
  user.answers("no data: Place", IDCANCEL);
  program.command(cmd::printMergedCopies);
  program.settle();

  // The name that the field has got stands in the drawing, too.
  merge::contextOf(drawing()).data->RenameField(1, "Place");
  const auto print = [](CDialog& dialog) { dialog.SendMessage(WM_COMMAND, IDOK); };
  // Records are counted from 1 in the message, and those that aren't printed count too: index 1 is
  // Record 2. After Cancel no file may have been written.
  user.inDialog(print).answers("Record 2: Place", IDCANCEL);
  program.command(cmd::printMergedCopies);
  FinishLastingTasks();
  EXPECT_FALSE(std::filesystem::exists(file));

  // Now the frame may grow with its text, so nothing is cut off and Bonn is printed once. The
  // setting stays on for the rest of the test, which needs it.
  program.app().GetAppPrefs().SetExpandShrinkTxtFrame(true);
  user.inDialog(print).choosesFile(file);
  program.command(cmd::printMergedCopies);
  FinishLastingTasks();
  const std::vector<std::string> printed = textsIn(file);
  EXPECT_EQ(std::ranges::count(printed, "Bonn"), 1);

  // A frame that grows, and a text without one, can leave the paper.
  const document::Version& version = drawing().version();
  const Rect paper = version.pages().front()->details->page->area();
  const Rect box = version.box(*version.find(label.GetStaticID()));
  // The frame's lower edge is moved onto that of the paper, so any growth downwards leaves the
  // page. The second text begins 50 mm before the right edge, too little for the long name. Both
  // fields have to be named in a single question.
  ASSERT_TRUE(LogDistortMove({drawing(), {label}}, {0, paper.bottom - box.bottom}));
  const WNodeHandle name = createFieldText(drawing(), {paper.right - mm(50), 0}, "Name");
  ASSERT_TRUE(LogObjectCreate({drawing(), {name}}));
  user.inDialog(print).answers("Record 2: Place, Name", IDCANCEL);
  program.command(cmd::printMergedCopies);
  FinishLastingTasks();
}

TEST_F(PrintMerge, AFieldIsRenamedInTheDrawingAndTypedRecordsAreAskedFor) {
  merge::CMergeData data;
  data.AddField({.name = "Part"});
  data.AddRecord({"Bolt"});
  // Marked as saved, the records alone would give no reason for a question. The one about losing
  // them at the end must come from the renaming.
  data.markSaved();
  merge::contextOf(drawing()).data = data;
  const WNodeHandle text = createFieldText(drawing(), at(0, 0), "Part");
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  user.inDialog([](CDialog& wizard) {
    // The dialog for the new name opens while the rename message is still being handled, so its
    // answers have to be ready before the message is sent.
    UserAbove above(wizard);
    above.inDialog([](CDialog& dialog) {
      dialog.SetDlgItemText(dialogs::PaperName::name, "Piece");
      dialog.SendMessage(WM_COMMAND, IDOK);
    });
    pageOf(wizard).SendMessage(WM_COMMAND, dialogs::MergeFields::rename);
    for (int i = 0; i < 2; ++i) next(wizard);
    wizard.SendMessage(WM_COMMAND, ID_WIZFINISH);
  });
  ASSERT_TRUE(program.command(cmd::editPrintMerge));
  EXPECT_THAT(fieldsOf(text), ElementsAre("Piece"));
  EXPECT_EQ(wordsIn(text), "<Piece>");
  user.answers("will be lost", IDCANCEL);
  program.command(cmd::setUpPrintMerge);
  EXPECT_EQ(merge::contextOf(drawing()).data->records().size(), 1u);
}
