/*
 * Tests form fields, embedded files and applets in a drawing, from their stored attribute bytes to
 * the markup they publish. Many tests place a field through placed(), which leaves the new object
 * selected, and then change it by call, command or simulated input. The outcome is mostly read
 * back from the drawing with formFieldOf() or activeObjectOf(), so that storing and reading are
 * tested along with the change. Tests of the property page reach its controls through fieldPage(),
 * which first brings up the docker by way of panel().
 */
#include "base/Files.h"
#include "document/PageTree.h"
#include "document/WHTMLAttrList.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "framework/WSectionPanel.h"
#include "harness/Unlogged.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyPages.h"
#include "module/selection/Hints.h"
#include "module/web/ActiveObject.h"
#include "module/web/FormField.h"
#include "module/web/Preflight.h"
#include "names/dialogs/FormField.h"
#include "names/texts/web.h"
#include "platform/document/Drawing.h"
#include "src/docview/Editing.h"
#include "windows/controls/WCtrlContainerList.h"

using document::WHTMLAttrList;
using testing::HasSubstr;
using testing::Not;
using web::FormField;
using web::FormKind;

class Forms : public Editing {
 protected:
  // Reads the field back from the first selected object, so it relies on placeFormField()
  // selecting what it has placed. Later steps of the tests count on that selection too. The empty
  // box leaves the size to the code under test.
  FormField placed(const FormField& field) {
    EXPECT_TRUE(web::placeFormField(drawing(), field, {}));
    return *web::formFieldOf(node(drawing().TreeMgr()->FirstSelected()));
  }

  // The docker is shown and the program settled before the window is fetched, since it has to
  // exist by then. The cast to a reference throws if the window is of another type, where a cast
  // to a pointer would give null.
  WSectionPanel& panel() {
    EXPECT_TRUE(program.frame().showDocker(dockerIds::properties, true));
    program.settle();
    return dynamic_cast<WSectionPanel&>(*program.frame().dockerWindow(dockerIds::properties));
  }
  // Finds the page by the id of its caption, so its position among the property pages does not
  // matter. It has to be in the list, as the search result is used directly.
  CWnd& fieldPage() {
    const auto pages = GetPropertyPages();
    const auto own = std::ranges::find(pages, std::string(texts::htmlFieldSection.id),
                                       [](const PropertyPage* page) { return page->caption.id; });
    return *panel().page((*own)->number);
  }
};

TEST(AttributeLists, KeepWhatIsWholeOfDamagedBytes) {
  WHTMLAttrList list;
  list.Add("TYPE", "text");
  // A name without a value is kept apart from one with an empty value, and the round trip has to
  // preserve that.
  list.pairs.push_back({"NAME", std::nullopt});
  const auto blob = list.ToBlob();
  EXPECT_EQ(blob.size(), 50u);
  EXPECT_EQ(WHTMLAttrList::FromBlob(blob), list);
  // Cuts the blob to 0 up to 49 of its 50 bytes. The second pair is then never whole, so at most
  // the first may come back.
  for (std::size_t size = 0; size < blob.size(); ++size) {
    const auto read = WHTMLAttrList::FromBlob({blob.begin(), blob.begin() + std::ptrdiff_t(size)});
    EXPECT_LE(read.pairs.size(), 1u);
  }
  // Bytes that make no sense as a list give an empty one, not a failure.
  EXPECT_EQ(WHTMLAttrList::FromBlob(std::vector(4, std::byte(0xFF))), WHTMLAttrList());
}

TEST_F(Forms, KeepTheirFieldsAndPublishThemEscaped) {
  for (const auto kind :
       {FormKind::checkBox, FormKind::radioButton, FormKind::textField, FormKind::password,
        FormKind::button, FormKind::submitButton, FormKind::resetButton, FormKind::textArea,
        FormKind::optionList, FormKind::optionMenu}) {
    FormField field = web::newFormField(kind);
    field.name = "a\"b";
    // Choices carry their texts in options, the other kinds in value. Both get a character that
    // markup has to escape.
    if (field.isChoice()) {
      field.options = {{"<First>", "1", false}, {"Second", "", true}};
    } else {
      field.value = "> Next";
    }
    // The second name contains a quote and would break out of its attribute. The drawing keeps it,
    // as the comparison with placed() shows, but the markup must leave it out.
    field.others = {{"ID", "x"}, {"onclick=\"evil", "y"}};
    EXPECT_EQ(placed(field), field) << int(kind);
    const std::string markup = web::markupOf(field, {100, 20});
    EXPECT_THAT(markup, HasSubstr("NAME=\"a&quot;b\""));
    EXPECT_THAT(markup, HasSubstr("ID=\"x\""));
    EXPECT_THAT(markup, Not(HasSubstr("evil")));
    // For choices this also checks that the option marked as selected, the second one, is the one
    // published so.
    EXPECT_THAT(markup, HasSubstr(field.isChoice() ? "SELECTED>Second" : "&gt; Next"));
  }
}

TEST_F(Forms, ClonesOfferWhatTheirOriginalDoes) {
  FormField field = web::newFormField(FormKind::optionList);
  field.options = {{"Valve", "1", false}};
  placed(field);
  const WNodeHandle original = drawing().TreeMgr()->FirstSelected();
  // The clone is made before the original changes, so equality at the end shows that it follows
  // later edits and did not just start out the same.
  const auto clones = LogClone({drawing(), {original}});
  ASSERT_TRUE(clones);
  field.options.push_back({"Pump", "2", true});
  field.others = {{"ID", "parts"}};
  ASSERT_TRUE(changeFormField(drawing(), original, field));
  EXPECT_EQ(web::formFieldOf(node(clones->front())), field);
}

TEST_F(Forms, ShowEachLetterThatTheyHold) {
  // Compares the bytes of the whole picture, so a difference of one pixel is enough.
  const auto pixelsOf = [](const std::string& text) {
    FormField field = web::newFormField(FormKind::textField);
    field.value = text;
    const raster::ImagePtr image = web::pictureOf(field);
    return std::vector(image->row(0), image->row(0) + image->rowBytes() * image->height());
  };
  // Windows draws a doubled ampersand in a caption as a single one and takes a lone one as the
  // mark of a shortcut. Treated that way, the two texts could look alike.
  EXPECT_NE(pixelsOf("Nuts &&"), pixelsOf("Nuts &"));
}

TEST_F(Forms, OnACopiedPageSendTheirAnswersToTheSamePlace) {
  const web::FormTarget target{.action = "cgi-bin/order"};
  // A function and not a stored handle, because the active page has to be looked up again after
  // the page is duplicated.
  const auto active = [this] { return drawing().handle(version().data().activePage); };
  ASSERT_TRUE(web::setFormTarget(drawing(), active(), target));
  ASSERT_TRUE(program.command(cmd::duplicatePage));
  EXPECT_EQ(web::formTargetOf(node(active())), target);
}

// The same drawing is examined under two layouts. Only the local publication is altered, so the
// setting of the document plays no part in the result.
TEST_F(Forms, ProblemsTellWhereTheyAreOnlySeen) {
  placed(web::newFormField(FormKind::textField));
  const auto isTold = [this](web::Layout layout) {
    web::Publication publication = web::publicationOf(drawing());
    publication.settings.layout = layout;
    return std::ranges::count(web::problemsOf(publication), 17, &web::Problem::number) > 0;
  };
  EXPECT_TRUE(isTold(web::Layout::picture));
  EXPECT_FALSE(isTold(web::Layout::table));
}

/// Such as a title block.
TEST_F(Forms, ProblemsOnLayersOfAllPagesAreToldOnce) {
  // With a second page, a layer shown on all pages could report the same object twice.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_TRUE(Unlogged::edit(drawing(), [](document::Draft& draft) {
    const document::NodeId layer =
        document::addLayer(draft, {.name = "Frame", .colour = {}, .flags = {.master = true}});
    // The curve lies half a metre left of the origin, beside the paper. The master flag above puts
    // its layer on both pages, yet the problem may name one place only.
    draft.add(drawing::curve({-500 * mm, 0}), document::Spot::frontOf(layer));
    return Result();
  }));
  const auto problems = web::problemsOf(web::publicationOf(drawing()));
  const auto outside = std::ranges::find(problems, 2, &web::Problem::number);
  ASSERT_NE(outside, problems.end());
  EXPECT_EQ(outside->where.size(), 1u);
}

TEST_F(Forms, OptionsAreTypedFromCellToCell) {
  FormField field = web::newFormField(FormKind::optionMenu);
  // Starts without options, so that the list compared below consists of typed rows alone.
  field.options.clear();
  placed(field);
  CWnd& page = fieldPage();
  page.GetDlgItem(dialogs::FormField::name)->SetFocus();
  test_input::type(program.frame(), "colour");
  test_input::key(program.frame(), VK_RETURN);
  EXPECT_THAT(web::formFieldOf(node(drawing().TreeMgr()->FirstSelected()))->name,
              HasSubstr("colour"));
  auto& options = *page.GetDlgItem<WCtrlContainerList>(dialogs::FormField::options);
  options.SetFocus();
  options.SetCurrentSelection(1, 0);
  // Tab takes each text over and moves on: from label to value, then to the label of the next row.
  // Four texts thus fill two options.
  for (const char* const text : {"Red", "r", "Blue", "b"}) {
    test_input::type(program.frame(), text);
    test_input::key(program.frame(), VK_TAB);
    program.settle();
  }
  const auto kept = [this] {
    return web::formFieldOf(node(drawing().TreeMgr()->FirstSelected()))->options;
  };
  std::vector<FormField::Option> wanted{{"Red", "r", false}, {"Blue", "b", false}};
  EXPECT_EQ(kept(), wanted);

  // A row goes as a whole, and in a panel whose changes wait when they are applied.
  panel().waiting().isOn = true;
  // The second number selects the row, counted from 0, so this is the row of "Blue".
  options.SetCurrentSelection(1, 1);
  test_input::key(options, VK_DELETE);
  program.settle();
  // While changes wait, the drawing still holds both options. The deletion arrives with apply().
  EXPECT_EQ(kept(), wanted);
  panel().waiting().apply();
  wanted.pop_back();
  EXPECT_EQ(kept(), wanted);
}

// Return commits the page, and a length of 300 must come through that unchanged although another
// control was edited. A typed size is limited: 51 becomes 50.
TEST_F(Forms, KeepNumbersThatAreLargerThanOneCanType) {
  FormField field = web::newFormField(FormKind::textField);
  field.maxLength = 300;
  placed(field);
  CWnd& page = fieldPage();
  const auto type = [&](dialogs::FormField::Control control, const char* text) {
    page.GetDlgItem(control)->SetFocus();
    // Selects the old digits so that typing replaces them. Otherwise the new ones would be added
    // to them.
    test_input::key(program.frame(), 'A', {.control = true});
    test_input::type(program.frame(), text);
    test_input::key(program.frame(), VK_RETURN);
    program.settle();
    return *web::formFieldOf(node(drawing().TreeMgr()->FirstSelected()));
  };
  EXPECT_EQ(type(dialogs::FormField::size, "20").maxLength, 300);
  EXPECT_EQ(type(dialogs::FormField::size, "51").size, 50);
}

TEST_F(Forms, ComeWithAClickAndGoInOneStep) {
  ASSERT_TRUE(program.command(cmd::insertSubmitButton));
  // The command does not place anything yet. It starts a tool whose prompt asks for the click that
  // does.
  EXPECT_THAT(toolPrompt(program.view()), HasSubstr("Click"));
  test_input::click(program.view(), {300, 200});
  program.settle();
  const auto field = web::formFieldOf(node(drawing().TreeMgr()->FirstSelected()));
  ASSERT_TRUE(field);
  EXPECT_EQ(field->kind, FormKind::submitButton);
  // A click on bare paper drops the selection, so that the next click, just inside the button,
  // proves that it can be hit.
  test_input::click(program.view(), {100, 100});
  ASSERT_FALSE(drawing().GetSelectionInfo().HasSelection());
  test_input::click(program.view(), {310, 208});
  EXPECT_TRUE(drawing().GetSelectionInfo().HasSelection());
  ASSERT_TRUE(program.command(cmd::undo));
  // One undo empties the history, so placing the button was a single step and selecting it added
  // none.
  EXPECT_EQ(history().GetNumUndos(), 0u);
}

TEST_F(Forms, FilesGoWithThePageUnlessNoBrowserShowsThem) {
  ASSERT_TRUE(program.command(cmd::insertEmbeddedFile));
  test_input::click(program.view(), {300, 200});
  program.settle();
  const WNodeHandle object = drawing().TreeMgr()->FirstSelected();
  ASSERT_TRUE(web::activeObjectOf(node(object)));
  EXPECT_FALSE(web::hasSource(*web::activeObjectOf(node(object))));
  const auto folder = TemporaryFile::createFolder();
  // Both files exist with the same content. They differ in name alone, and the one without an
  // extension does not count as a source.
  for (const char* const name : {"film.mp4", "key"}) {
    const std::string file = (folder->path() / name).string();
    ASSERT_TRUE(replaceFile(file, "x"));
    ASSERT_TRUE(web::changeActiveObject(drawing(), object, {.file = file}));
    EXPECT_EQ(web::hasSource(*web::activeObjectOf(node(object))), std::string(name) != "key");
  }
  EXPECT_THAT(web::markupOf({.kind = web::ActiveKind::applet, .code = "a\"b"}, "", {20, 10}),
              HasSubstr("CODE=\"a&quot;b\""));
}

TEST_F(Forms, WhatIsClickedGrowsWithThePaper) {
  const auto clicked = [this](const Rect& box) {
    EXPECT_TRUE(web::placeActiveObject(drawing(), {}, box));
    return version().box(node(drawing().TreeMgr()->FirstSelected())).width();
  };
  // An empty box stands for a mere click and gets a default width of one inch. On the larger paper
  // below that becomes two, while a box drawn 30 mm wide stays as drawn.
  EXPECT_EQ(clicked({0, 0, 0, 0}), unitsPerInch);
  const FormField button = web::newFormField(FormKind::submitButton);
  const auto sizeOfButton = [this] {
    const Rect box = version().box(node(drawing().TreeMgr()->FirstSelected()));
    return std::pair(box.width(), box.height());
  };
  placed(button);
  const auto small = sizeOfButton();
  ASSERT_TRUE(LogPageSize(drawing(), 594 * mm, 420 * mm));
  EXPECT_EQ(clicked({0, 0, 0, 0}), 2 * unitsPerInch);
  EXPECT_EQ(clicked(square(0, 0, 30)), 30 * mm);
  placed(button);
  const auto large = sizeOfButton();
  // The tolerance of 2 units leaves room for rounding.
  EXPECT_NEAR(double(large.first), 2.0 * double(small.first), 2);
  FormField changed = button;
  changed.name = "order";
  ASSERT_TRUE(web::changeFormField(drawing(), drawing().TreeMgr()->FirstSelected(), changed));
  // Changing a field keeps the size it was given and does not fall back to that of a new one.
  EXPECT_NEAR(double(sizeOfButton().first), double(large.first), 2);
  EXPECT_THAT(web::markupOf(button, web::sizeOf(button)), Not(HasSubstr("font-size")));
  const auto [width, height] = web::sizeOf(button);
  // Letters scale when both sides do. Twice the size gives 26px and half gives 7px, which fits a
  // base of 13 with 6.5 rounded up. Halving the width alone leaves them as they are.
  EXPECT_THAT(web::markupOf(button, {2 * width, 2 * height}), HasSubstr("font-size: 26px"));
  EXPECT_THAT(web::markupOf(button, {width / 2, height / 2}), HasSubstr("font-size: 7px"));
  EXPECT_THAT(web::markupOf(button, {width / 2, height}), Not(HasSubstr("font-size")));
}

TEST_F(Forms, TravelAloneAndArriveOnTheWebLayer) {
  const WNodeHandle plate = draw(square(0, 0));
  placed(web::newFormField(FormKind::textField));
  const WNodeHandle field = drawing().TreeMgr()->FirstSelected();
  select({plate, field});
  {
    // Answers the message that copying a field together with an ordinary object brings up. The
    // block ends its life before the copy that has to succeed without one.
    const Answering answering(program.frame());
    program.command(cmd::copy);
    EXPECT_TRUE(answering.hasAnswered()) << "why they are not copied";
  }
  select({field});
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::paste));
  // Pasting leaves the copy selected, so its layer can be found from the selection.
  const document::Node* const layer = version().layerOf(node(drawing().TreeMgr()->FirstSelected()));
  ASSERT_TRUE(layer);
  EXPECT_EQ(layer->pathType, document::PathType::webLayer);
}
