// Named styles as the user makes, gives and changes them.
#include <gmock/gmock.h>

#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/TEXT.h"
#include "document/operations/Properties.h"
#include "harness/User.h"
#include "module/docview/files/Opening.h"
#include "module/docview/files/StyleSheets.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/selection/StyleUse.h"
#include "module/styles/ColourStyleMaking.h"
#include "module/styles/FindStyle.h"
#include "names/commands.h"
#include "names/dialogs/ObjectStyles.h"
#include "names/dialogs/SaveStyle.h"
#include "names/dialogs/StylesPage.h"
#include "names/texts/styles.h"
#include "src/states/Hand.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListCtrl.h"
#include "windows/dialogs/CPropertySheet.h"
#include "windows/native/TestDialogs.h"

using document::Node;

namespace {

// Checks named object styles: saving one from an object, giving it to others, changing and
// deleting it, and carrying it to another drawing. saveStyle() makes a style through the dialog
// from what is selected, ApplyStyleToSelection() gives it, and GetStyleSourceObject() tells which
// style the selection wears and whether it has looks of its own beside it. A style is changed with
// TXT_Attributes, whose field set names what counts in them. Outlines in one red and of different
// widths show whether a change came through. The later tests do the same with paragraphs of edited
// text.
fills::Outline outlineOfWidth(std::int32_t width) {
  return fills::Outline(width, colour::Colour::rgb(200, 0, 0));
}

class ObjectStyles : public testing::Test {
 protected:
  // The second square, 30 to 50, stays selected. Neither has a fill, so the tests pick them by an
  // edge: (0, 10) for the first and (30, 10) for the second.
  ObjectStyles() {
    program.command(cmd::rectangleTool);
    hand.drag(at(0, 0), at(20, 20));
    hand.drag(at(30, 0), at(50, 20));
    program.command(cmd::pickTool);
    program.settle();
  }
  WVGDoc& drawing() { return program.document(); }
  const WStyleList& styles() { return *drawing().version().data().styles; }
  void select(document::NodeId id) {
    drawing().TreeMgr()->ClearSel();
    drawing().TreeMgr()->SelectNode(drawing().handle(id));
  }
  // Needs a selection, since the node that is found is dereferenced as it is.
  const Node& selected() { return *drawing().version().find(drawing().selection().first()); }
  /// As the selected object.
  void saveStyle(const std::string& name) {
    User user(program.frame());
    // The dialog runs inside the command, so its answer has to be ready beforehand.
    user.inDialog([&](CDialog& dialog) {
      dialog.SetDlgItemText(dialogs::SaveStyle::name, name);
      dialog.SendMessage(WM_COMMAND, IDOK);
    });
    EXPECT_TRUE(program.command(cmd::saveStyle));
    program.settle();
  }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(ObjectStyles, AChangedStyleReachesWhatHasItAndLeavesWhatIsAnObjectsOwn) {
  ASSERT_TRUE(LogLook(drawing(), fills::alike(outlineOfWidth(5000))));
  saveStyle("Part");
  EXPECT_EQ(GetStyleSourceObject(drawing()).style->GetName(), "Part");
  const document::NodeId first = selected().id;
  // This picks the left square; first is the right one, which the style was made from.
  hand.click(at(0, 10));
  ASSERT_NE(selected().id, first);
  ASSERT_TRUE(ApplyStyleToSelection(drawing(), "Part"));
  EXPECT_EQ(selected().outline->width, 5000);
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::rgb(0, 0, 200)))));
  EXPECT_TRUE(GetStyleSourceObject(drawing()).isOverridden);
  const document::NodeId second = selected().id;
  ASSERT_TRUE(program.command(cmd::duplicate));
  const document::NodeId black = selected().id;
  // A duplicate keeps the style. This outline has its width, 5000, but a colour of its own.
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Outline(5000))));
  select(second);

  TXT_Attributes wide = styles().GetStyle("Part")->GetProperties();
  wide.character.outline = std::make_shared<fills::Outline>(outlineOfWidth(9000));
  ASSERT_TRUE(UpdateStyleFromAttributes(drawing(), *styles().GetStyle("Part"),
                                        STYLEFLAGS::of(wide.set), wide));
  EXPECT_EQ(selected().outline->width, 9000);
  EXPECT_FALSE(selected().fill->isNone());
  EXPECT_EQ(drawing().version().find(first)->outline->width, 9000);
  // The outline is merged part by part: the width came from the style, so it goes from 5000 to
  // 9000, while the square's own colour stays.
  EXPECT_EQ(*drawing().version().find(black)->outline, fills::Outline(9000));

  ASSERT_TRUE(program.command(cmd::revertToStyle));
  EXPECT_TRUE(selected().fill->isNone());
  // Reverting and updating are one step each, so the second undo gives the style its width of 5000
  // again.
  ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(drawing().version().find(first)->outline->width, 5000);
}

TEST_F(ObjectStyles, AChangedOneReachesAllLinesOfADimension) {
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(0, 0), at(20, 0), at(10, -10)}) hand.click(place);
  const document::NodeId dimension = drawing().selection().first();
  const std::string name = loadString(texts::styleDimensionLine);
  ASSERT_TRUE(ApplyStyleToSelection(drawing(), name));
  TXT_Attributes wide = styles().GetStyle(name)->GetProperties();
  wide.character.outline = std::make_shared<fills::Outline>(outlineOfWidth(9000));
  ASSERT_TRUE(UpdateStyleFromAttributes(drawing(), *styles().GetStyle(name),
                                        STYLEFLAGS::of(wide.set), wide));
  const document::Version& version = drawing().version();
  version.forEachChild(*version.find(dimension), [](const Node& line) {
    // A dimension is several objects in one; children without a path are passed over, and the
    // others must have the new width.
    if (line.path) EXPECT_EQ(line.outline->width, 9000);
  });
}

TEST_F(ObjectStyles, AreWornByTheObjectThatTheyWereMadeFromAlone) {
  const document::NodeId first = selected().id;
  ASSERT_TRUE(LogLook(drawing(), fills::alike(outlineOfWidth(5000))));
  hand.click(at(0, 10));
  const document::NodeId second = selected().id;
  ASSERT_TRUE(LogLook(drawing(), fills::alike(outlineOfWidth(9000))));
  // Two outlines that differ, 5000 and 9000: the style can take after one square only, and the
  // other must not be changed to match.
  ASSERT_TRUE(program.command(cmd::selectAll));
  saveStyle("Part");
  const auto widthOf = [&](document::NodeId id) {
    return drawing().version().find(id)->outline->width;
  };
  EXPECT_EQ(widthOf(first), 5000);
  EXPECT_EQ(widthOf(second), 9000);
}

TEST_F(ObjectStyles, OfALineLeaveTheFillAlone) {
  const fills::Fill blue(colour::Colour::rgb(0, 0, 200));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(blue)));
  // This style says nothing about the fill, so the blue stays and does not count as a look of the
  // object's own.
  ASSERT_TRUE(ApplyStyleToSelection(drawing(), loadString(texts::styleHiddenEdge)));
  EXPECT_EQ(*selected().fill, blue);
  EXPECT_EQ(selected().outline->width, 3500);
  EXPECT_FALSE(GetStyleSourceObject(drawing()).isOverridden);
}

TEST_F(ObjectStyles, TakeColourStylesOverFromTheirObjects) {
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::rgb(0, 0, 200)))));
  saveStyle("Part");
  hand.click(at(0, 10));
  ASSERT_TRUE(ApplyStyleToSelection(drawing(), "Part"));
  const auto made = makeColourStyles(drawing(), coloursOfSelection(drawing(), {}), {});
  // The colour style goes into Part itself. The fill of the wearer then still agrees with its
  // style, so nothing is overridden, and the square that Part was made from follows too.
  ASSERT_TRUE(LogColorStylesAutoCreate(drawing(), made.data));
  EXPECT_NE(selected().fill->styleOf(0), 0u);
  EXPECT_FALSE(GetStyleSourceObject(drawing()).isOverridden);
  // What has the same style goes along.
  hand.click(at(30, 10));
  EXPECT_NE(selected().fill->styleOf(0), 0u);
  EXPECT_FALSE(GetStyleSourceObject(drawing()).isOverridden);
}

TEST_F(ObjectStyles, AreNotSavedUnderTheNameOfAUsualOneOfAnotherKind) {
  const std::size_t before = styles().GetArrayOfNamedStyles().size();
  const std::string name = nameForUser(*styles().defaultOf(styles::Kind::artisticText));
  User user(program.frame());
  user.inDialog([&](CDialog& dialog) {
    dialog.SetDlgItemText(dialogs::SaveStyle::name, name);
    // Posted and not sent, so that this function returns before the question about the name comes
    // up; user then says OK to it and cancels the dialog.
    dialog.PostMessage(WM_COMMAND, IDOK);
  });
  user.answers(name, IDOK).cancels();
  program.command(cmd::saveStyle);
  EXPECT_EQ(styles().GetArrayOfNamedStyles().size(), before);
}

TEST_F(ObjectStyles, APanelListsRenamesAndDeletesThem) {
  program.frame().showDocker(dockerIds::objectStyles, true);
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(dockerIds::objectStyles));
  auto& icons = *panel.GetDlgItem<CListCtrl>(dialogs::ObjectStyles::icons);
  const int before = icons.GetItemCount();
  ASSERT_EQ(std::size_t(before), styles().GetArrayOfNamedStyles().size());
  saveStyle("Part");
  ASSERT_EQ(icons.GetItemCount(), before + 1);
  // The style of the selected object is chosen.
  EXPECT_EQ(icons.GetItemText(icons.GetSelectionMark()), "Part");
  icons.SetFocus();
  test_input::key(icons, VK_DELETE);
  program.settle();
  EXPECT_FALSE(styles().GetStyle("Part"));
  EXPECT_EQ(icons.GetItemCount(), before);
  // A deleted style leaves its wearer with the default one.
  EXPECT_TRUE(GetStyleSourceObject(drawing()).style->IsDefault());

  // Also while only its kind is listed and nothing is selected.
  saveStyle("Part");
  panel.SendMessage(WM_COMMAND, cmd::listSelectedStyleKindOnly);
  drawing().TreeMgr()->ClearSel();
  program.settle();
  const int ofKind = icons.GetItemCount();
  // Deleted from outside the panel, which has to follow even with no selection to tell it the
  // kind.
  ASSERT_TRUE(LogStyleDelete(drawing(), "Part"));
  program.settle();
  EXPECT_EQ(icons.GetItemCount(), ofKind - 1);
  panel.SendMessage(WM_COMMAND, cmd::listSelectedStyleKindOnly);
}

TEST_F(ObjectStyles, TravelInAStyleSheetAndWithCopiedObjects) {
  ASSERT_TRUE(LogLook(drawing(), fills::alike(outlineOfWidth(5000))));
  saveStyle("Part");
  // How the next object is to look is no matter of those in another drawing.
  auto next = std::make_shared<WStyleList>(styles());
  next->changeDefaults(
      changesGraphic,
      WFillHandle(std::make_shared<const fills::Fill>(colour::Colour::rgb(200, 0, 0))));
  ASSERT_TRUE(LogStyleKeepList(drawing(), next));
  const std::string sheet = (program.home() / "house.kvd").string();
  ASSERT_TRUE(SaveStyleSheet(drawing(), sheet));
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  EXPECT_FALSE(styles().GetStyle("Part"));
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 0), at(20, 20));
  program.command(cmd::pickTool);
  const fills::FillPtr before = selected().fill;
  ASSERT_TRUE(LoadStyleSheet(drawing(), sheet));
  EXPECT_EQ(selected().fill, before);
  ASSERT_TRUE(styles().GetStyle("Part"));
  // With the loading undone, Part is missing here again, so after the paste it can have come with
  // the copied square alone.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_FALSE(styles().GetStyle("Part"));

  ASSERT_TRUE(program.command(cmd::paste));
  EXPECT_EQ(GetStyleSourceObject(drawing()).style->GetName(), "Part");
}

TEST_F(ObjectStyles, SavedInATemplateReachWhatLiesOnItsPages) {
  ASSERT_TRUE(LogLook(drawing(), fills::alike(outlineOfWidth(5000))));
  saveStyle("Part");
  const std::string path = program.home() / "house.kvd";
  ASSERT_TRUE(drawing().DoSave(path));
  program.settle();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  ASSERT_TRUE(LoadStyleSheet(drawing(), path));
  TXT_Attributes wide = styles().GetStyle("Part")->GetProperties();
  wide.character.outline = std::make_shared<fills::Outline>(outlineOfWidth(9000));
  ASSERT_TRUE(LogStyleUpdate(drawing(), "Part", wide));
  // Written over the saved drawing, whose pages have to survive: the file keeps its two squares
  // and gets the style in 9000. The back one, drawn last, wears Part.
  ASSERT_TRUE(SaveStyleSheet(drawing(), path));
  ASSERT_TRUE(NewDocumentFromTemplate(path, true));
  program.settle();
  ASSERT_EQ(hand.objects().size(), 2u);
  EXPECT_EQ(hand.objects().back()->outline->width, 9000);
}

TEST_F(ObjectStyles, ShapeWholeParagraphsOfTheEditedText) {
  program.command(cmd::textTool);
  hand.click(at(10, 40));
  program.settle();
  test_input::type(program.view(), "Nut");
  program.settle();
  TXT_Attributes large;
  large.character.types[0].size = 30'0000;
  // Just the size is named, so the style leaves the rest of the text's look alone.
  large.set = {text::Field::size};
  ASSERT_TRUE(LogStyleNew(drawing(), styles::Kind::artisticText, "Title", large));
  ASSERT_TRUE(ApplyStyleToSelection(drawing(), "Title"));
  const StyledObject text = GetStyleSourceObject(drawing());
  EXPECT_EQ(text.style->GetName(), "Title");
  EXPECT_FALSE(text.isOverridden);
  EXPECT_EQ(text.look.character.types[0].size, 30'0000);
  large.character.types[0].size = 20'0000;
  ASSERT_TRUE(LogStyleUpdate(drawing(), "Title", large));
  EXPECT_EQ(GetStyleSourceObject(drawing()).look.character.types[0].size, 20'0000);

  program.command(cmd::pickTool);
  program.settle();
  // The text now wears Title in its paragraph; a style that is saved from the text object takes
  // its place.
  saveStyle("Caption");
  EXPECT_EQ(GetStyleSourceObject(drawing()).style->GetName(), "Caption") << "it was made from it";
}

TEST_F(ObjectStyles, TakeTheSizeThatIsTypedBeforeEnter) {
  program.command(cmd::textTool);
  hand.click(at(10, 40));
  program.settle();
  test_input::type(program.view(), "Nut");
  User user(program.frame());
  user.does([] {
    auto& sheet = dynamic_cast<CPropertySheet&>(*test_input::openDialog());
    CWnd& size = *sheet.GetActivePage()->GetDlgItem(dialogs::StylesPage::size);
    // The sheet sets its own focus when it opens; waiting for that keeps it from taking the focus
    // away from the size field.
    test_input::awaitFocus();
    size.SetFocus();
    size.SetWindowText("");
    test_input::type(size, "15");
    // Enter comes while the field still has the focus, so its 15 must be taken without the field
    // being left first.
    test_input::keyInDialog(VK_RETURN);
  });
  ASSERT_TRUE(program.command(cmd::editStyle));
  EXPECT_NEAR(GetStyleSourceObject(drawing()).look.character.types[0].size, text::fromPoints(15),
              1);
}

TEST_F(ObjectStyles, TakeTheFontThatIsTypedAfterAWrongOne) {
  program.command(cmd::textTool);
  hand.click(at(10, 40));
  program.settle();
  test_input::type(program.view(), "Nut");
  User user(program.frame());
  user.inDialog([](CDialog& dialog) {
    CWnd& page = *dynamic_cast<CPropertySheet&>(dialog).GetActivePage();
    CWnd& family = *page.GetDlgItem(dialogs::StylesPage::family);
    const std::string before = family.GetWindowText();
    {
      // Answers the message that comes up over the dialog. It lives for this block alone, so the
      // second font has to pass without a question.
      UserAbove above(dialog);
      above.answers("not installed", IDOK);
      family.SetWindowText("Foo Font");
      // Stands in for leaving the field, which setting the text by program does not do. The
      // unknown name must give way to the one before.
      page.SendMessage(WM_COMMAND, {dialogs::StylesPage::family, CBN_KILLFOCUS});
    }
    EXPECT_EQ(family.GetWindowText(), before);
    family.SetWindowText("Noto Serif");
    page.SendMessage(WM_COMMAND, {dialogs::StylesPage::family, CBN_KILLFOCUS});
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::editStyle));
  EXPECT_EQ(GetStyleSourceObject(drawing()).look.character.types[0].family, "Noto Serif");
}

TEST_F(ObjectStyles, AreFoundInTheEditedTextBeforeOtherObjectsAreSearched) {
  program.command(cmd::textTool);
  hand.drag(at(0, 40), at(60, 80));
  program.settle();
  TXT_Attributes centred;
  centred.paragraph.alignment = text::Alignment::centre;
  centred.set = {text::Field::alignment};
  ASSERT_TRUE(LogStyleNew(drawing(), styles::Kind::paragraphText, "Item", centred));
  OnscreenText& edited = *OnscreenText::of(drawing());
  TEXT& text = edited.stream();
  edited.change([](TEXT& each) { return each.ReplaceSelection("Parts\nNut\nWasher"); });
  const auto selected = [&text] {
    const text::Range range = text.GetSelection();
    return text.story()->text().substr(std::size_t(range.begin),
                                       std::size_t(range.end - range.begin));
  };
  // Positions count the line breaks: Parts is 0 to 5, Nut 6 to 9, Washer 10 to 16. The range
  // covers the last two paragraphs, and the caret then goes to the start so that the search meets
  // both.
  text.Select({6, 16});
  ASSERT_TRUE(ApplyStyleToSelection(drawing(), "Item"));
  text.Select({0, 0});
  const WStylePtr style = styles().GetStyle("Item");
  for (const char* const line : {"Nut", "Washer"}) {
    // Each search goes on from what the last one selected, which gives Nut and then Washer.
    ASSERT_TRUE(selectNextWithStyle(drawing(), *style));
    EXPECT_EQ(selected(), line);
  }
}

TEST_F(ObjectStyles, AreWornByTheParagraphThatTheyWereMadeFrom) {
  program.command(cmd::textTool);
  hand.drag(at(10, 40), at(90, 80));
  program.settle();
  const auto type = [&](std::string_view words) {
    test_input::type(program.view(), words);
    program.settle();
  };
  const auto styleAtCaret = [&] { return GetStyleSourceObject(drawing()).style->GetName(); };
  type("Heading");
  program.command(cmd::bold);
  // A return begins the second paragraph, in which the caret stays while the style is saved.
  type("\r");
  program.command(cmd::bold);
  type("Body");
  saveStyle("Body");
  EXPECT_EQ(styleAtCaret(), "Body");
  TXT_Attributes larger;
  larger.character.types[0].size = 30'0000;
  larger.set = {text::Field::size};
  ASSERT_TRUE(LogStyleUpdate(drawing(), "Body", larger));
  EXPECT_EQ(GetStyleSourceObject(drawing()).look.character.types[0].size, 30'0000);
  // At the start the caret is in the heading, which must not have got the style of the paragraph
  // below it.
  OnscreenText::current()->stream().Select({0, 0});
  EXPECT_NE(styleAtCaret(), "Body");
}
