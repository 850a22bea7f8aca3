/*
 * Tests links and bookmarks on objects and on letters: how they are set, followed, listed,
 * exported and undone. An address is kept as text, a page address or "#" and a bookmark's name, so
 * changes to pages and bookmarks have to rewrite the addresses that refer to them. Tests under
 * LinkProperties mostly read the address of an object with webAddressOf(), while those under
 * LinksOfLetters type a text and look at the link in the format of its letters. Undo has to bring
 * back a target and the links to it together.
 */
#include "base/Files.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/TimeLines.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "fills/Fill.h"
#include "filters/WFilterManager.h"
#include "harness/Unlogged.h"
#include "module/docview/files/Exporting.h"
#include "module/links/LinkOpening.h"
#include "module/links/Links.h"
#include "module/selection/text/LinkColour.h"
#include "module/web/LinkProperties.h"
#include "module/web/Preflight.h"
#include "src/docview/Editing.h"
#include "src/text/Writing.h"

using testing::ElementsAre;

using LinkProperties = Editing;
using LinksOfLetters = writing::Writing;

TEST_F(LinkProperties, BelongToTheDrawingAndItsHistory) {
  const WNodeHandle target = draw(square(0, 0));
  const WNodeHandle other = draw(square(20, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {target}}, "cover"));
  // A bookmark's name belongs to one object in the drawing, so giving it to a second is refused.
  EXPECT_FALSE(LogAnchorNameUpdate({drawing(), {other}}, "cover"));
  ASSERT_TRUE(web::applyAddress({drawing(), {other}}, {.address = "#cover"}));
  ASSERT_TRUE(web::applyTargetFrame({drawing(), {other}}, {.frame = "_blank"}));
  // Each call fills in one member and must leave the other as it was, which is why both are found
  // afterwards.
  ASSERT_TRUE(web::applyTargetFrame({drawing(), {other}}, {.comment = "More"}));
  const TARGETFRAMEINFO both{.frame = "_blank", .comment = "More"};
  EXPECT_EQ(document::targetFrameOf(node(other)), both);

  // Removing the bookmark also clears the links to it. That is one step, as a single undo restores
  // the link.
  ASSERT_TRUE(web::removeAnchor(drawing(), target));
  EXPECT_EQ(document::webAddressOf(node(other)).address, "");
  EXPECT_THAT(web::addressesIn(version()), ElementsAre());
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(document::webAddressOf(node(other)).address, "#cover");

  select({other});
  // An empty address removes the link along with its frame and comment, and undo restores these
  // too.
  ASSERT_TRUE(web::linkSelection(drawing(), ""));
  EXPECT_EQ(document::targetFrameOf(node(other)).frame, "") << "for the next link";
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(document::targetFrameOf(node(other)), both);
}

TEST_F(LinkProperties, StayInLockedTextsWhenTheirTargetGoes) {
  const WNodeHandle target = draw(square(0, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {target}}, "cover"));
  const WNodeHandle free = createArtisticText(drawing(), {}, "See there");
  const WNodeHandle locked = createArtisticText(drawing(), {}, "See there");
  for (const WNodeHandle& text : {free, locked}) {
    const auto link = [](text::CharacterFormat& format) { format.link = "#cover"; };
    // Links the first three letters, "See", which become the first run of the paragraph. That is
    // the run linkOf() reads below.
    ASSERT_TRUE(LogTextEdit(text, textOf(text)->story()->reformat({0, 3}, link).story));
  }
  // Locked only now, since the text had to take its link first. Removing the bookmark then clears
  // the link in the free text and leaves the locked one alone.
  ASSERT_TRUE(LogObjectLock({drawing(), {locked}}));
  ASSERT_TRUE(web::removeAnchor(drawing(), target));
  const auto linkOf = [&](const WNodeHandle& text) {
    return node(text).details->story->paragraph(0).runs.front().format->link;
  };
  EXPECT_EQ(linkOf(free), "");
  EXPECT_EQ(linkOf(locked), "#cover");
}

TEST_F(LinkProperties, GoToWhatIsSeenAndFree) {
  const WNodeHandle unseen = draw(square(0, 0)), seen = draw(square(20, 0));
  // The object is shown in frames 1 to 4. In frame 5 it is out of sight, so the link must pass it
  // by although it was selected along with the other.
  ASSERT_TRUE(LogObjectTimeLine(unseen, {1, 4}));
  select({unseen, seen});
  drawing().SetActiveFrame(5);
  ASSERT_TRUE(web::linkSelection(drawing(), "page.html"));
  EXPECT_EQ(document::webAddressOf(node(unseen)).address, "");
  EXPECT_EQ(document::webAddressOf(node(seen)).address, "page.html");
}

TEST_F(LinkProperties, LeadToPagesByTheirNumbers) {
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  draw(square(0, 0));
  // A page is recognised when the whole text names it. An address that merely begins with "page2"
  // stays as typed.
  EXPECT_EQ(web::addressFrom("page 2"), document::pageAddress(2));
  EXPECT_EQ(web::addressFrom("page2.example.org"), "page2.example.org");
  EXPECT_EQ(web::captionOf(document::pageAddress(2)), "Page 2");
  // The index counts from 0, so this renames page 2. Its caption then changes from "Page 2" to "2:
  // Order".
  ASSERT_TRUE(LogLayerRename(drawing(), drawing().handle(*version().pages()[1]), "Order"));
  EXPECT_EQ(web::captionOf(document::pageAddress(2)), "2: Order");
  // The name in other letter case, the full caption and the plain number all lead to the same
  // page.
  for (const char* const typed : {"order", "2: Order", "Page 2"})
    EXPECT_EQ(web::addressFrom(typed), document::pageAddress(2));
  links::openLink(drawing(), links::ClassifyAddress(document::pageAddress(1)));
  EXPECT_EQ(version().data().activePage, version().pages().front()->id);
}

TEST_F(LinkProperties, FollowPagesAndBookmarks) {
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::insertPageAfter));
  const WNodeHandle target = draw(square(0, 0)), toPage = draw(square(20, 0)),
                    toName = draw(square(40, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {target}}, "cover"));
  ASSERT_TRUE(web::applyAddress({drawing(), {toPage}}, {.address = document::pageAddress(2)}));
  ASSERT_TRUE(web::applyAddress({drawing(), {toName}}, {.address = "#cover"}));
  // Renaming the bookmark takes the links along: "#cover" becomes "#title".
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {target}}, "title"));
  EXPECT_EQ(document::webAddressOf(node(toName)).address, "#title");

  // The id stays with the page while its number changes, so the expected number can be worked out
  // anew after each step.
  const document::NodeId second = version().pages()[1]->id;
  const auto ledTo = [&] { return document::webAddressOf(node(toPage)).address; };
  const auto numberOfSecond = [&] {
    const auto pages = version().pages();
    return int(std::ranges::find(pages, second, &document::Node::id) - pages.begin()) + 1;
  };
  const auto page = [&](int number) { return drawing().handle(*version().pages()[number - 1]); };
  // Three pages go in before the first, so page 2 becomes page 5 and the link has to follow.
  ASSERT_TRUE(LogPageCreate(drawing(), {.count = 3, .isBefore = true, .page = 1}));
  EXPECT_EQ(ledTo(), document::pageAddress(5));
  // Moves the linked page in front of the first one, which makes it page 1.
  ASSERT_TRUE(LogPageMove(drawing(), page(5), page(1), true));
  EXPECT_EQ(ledTo(), document::pageAddress(1));
  ASSERT_TRUE(LogPageDelete(drawing(), 2, 2, false));
  EXPECT_EQ(ledTo(), document::pageAddress(numberOfSecond()));
  // Counts the places named by problem number 1. It looks at the first problem alone, so it relies
  // on that number being listed before others.
  const auto deadLinks = [&] {
    const auto problems = web::problemsOf(web::publicationOf(drawing()));
    return !problems.empty() && problems.front().number == 1 ? problems.front().where.size() : 0;
  };
  EXPECT_EQ(deadLinks(), 0u);
  // The target still exists but lies 900 mm further right, off the paper, and a link to it counts
  // as dead. The undo below restores it, so that the next count concerns the deleted page alone.
  ASSERT_TRUE(LogDistortMove({drawing(), {target}}, {900 * mm, 0}));
  EXPECT_EQ(deadLinks(), 1u) << "to what lies beside the paper";
  ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(LogPageDelete(drawing(), numberOfSecond(), 1, false));
  // A link whose page is deleted is not cleared but marked as lost. Its caption has to translate
  // back into the same address, so that showing and retyping it changes nothing.
  EXPECT_EQ(ledTo(), document::lostPage);
  EXPECT_EQ(web::addressFrom(web::captionOf(ledTo())), ledTo());
  EXPECT_EQ(links::ClassifyAddress(ledTo()).name, web::captionOf(ledTo()));
  EXPECT_EQ(deadLinks(), 1u);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(ledTo(), document::pageAddress(numberOfSecond()));
}

TEST_F(LinkProperties, GiveLettersTheColourThatThePagesHave) {
  const WNodeHandle text = createFramedText(drawing(), square(0, 0, 60));
  ASSERT_TRUE(setWords(text, "See part 7"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  // Links the letters from place 4 up to 10, "part 7", and sets nothing but the link. Any change
  // of colour then comes from followLinkColour().
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    const auto change = [](text::CharacterFormat& letters) { letters.link = "part7.htm"; };
    setStory(draft, text.GetStaticID(),
             draft.find(text.GetStaticID())->details->story->reformat({4, 10}, change).story);
    return Result();
  }));
  // Gives a default colour where a letter has no fill or one that is not uniform, so letters
  // without a colour of their own can be compared too.
  const auto colourAt = [&](int place) {
    const auto& fill = node(text).details->story->paragraph(0).formatAt(place)->fill;
    const auto* const own = fill ? fill->as<fills::Uniform>() : nullptr;
    return own ? own->colour : colour::Colour();
  };
  const colour::Colour before = colourAt(0), green = colour::Colour::rgb(0, 128, 0);
  WPrefsDoc& preferences = *drawing().GetDocPrefs();
  preferences.SetSetNormalLinkColor(true);
  preferences.SetNormalLinkColor(green);
  // The preferences are set first because the call finds the new colour there. Place 5 lies in the
  // link and turns green, place 0 lies before it and keeps its colour.
  ASSERT_TRUE(followLinkColour(drawing(), {}));
  EXPECT_EQ(colourAt(5), green);
  EXPECT_EQ(colourAt(0), before);
  preferences.SetSetNormalLinkColor(false);
  // With the preference off, green is passed in as the colour to be given up, and the linked
  // letters must lose it.
  ASSERT_TRUE(followLinkColour(drawing(), green));
  EXPECT_NE(colourAt(5), green);
}

TEST_F(LinkProperties, ComeFromMenusToo) {
  const WNodeHandle first = draw(square(0, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {first}}, "cover"));
  const WNodeHandle second = draw(square(20, 0));
  const auto address = [&](const WNodeHandle& object) {
    return document::webAddressOf(node(object)).address;
  };
  // The commands are numbered through one list in which bookmarks come before pages. Here that is
  // "cover", then page 1, so the third number has nothing behind it and is refused.
  ASSERT_TRUE(program.command(cmd::linkToFirstPage));
  EXPECT_EQ(address(second), "#cover");
  ASSERT_TRUE(program.command(cmd::linkToFirstPage + 1));
  EXPECT_EQ(address(second), document::pageAddress(1));
  EXPECT_FALSE(program.command(cmd::linkToFirstPage + 2));
  // Replaces the page link of the second object, which leaves this as the one address in use. The
  // command below then offers it to the first object.
  ASSERT_TRUE(web::linkSelection(drawing(), "example.org"));
  select({first});
  ASSERT_TRUE(program.command(cmd::linkToFirstBookmark));
  EXPECT_EQ(address(first), "example.org");
}

TEST_F(LinksOfLetters, ComeFromMenusWithoutTouchingTheRestOfTheText) {
  const WNodeHandle text = writeAt(middle, "see here");
  // The caret stands at the end after typing, so four steps to the left select "here", places 4 to
  // 7.
  for (int i = 0; i < 4; ++i) hand.key(VK_LEFT, {.shift = true});
  ASSERT_TRUE(program.command(cmd::linkToFirstPage));
  EXPECT_EQ(lookAt(text, 4).link, document::pageAddress(1));
  EXPECT_EQ(lookAt(text, 2).link, "");
  // The link belongs to the letters. The text object itself must not get an address.
  EXPECT_EQ(document::webAddressOf(*document().version().find(text.GetStaticID())).address, "");
}

TEST_F(LinksOfLetters, LeadThereFromDrawingsAndMoviesInBrowsers) {
  writeAt(middle, "see here");
  for (int i = 0; i < 4; ++i) hand.key(VK_LEFT, {.shift = true});
  ASSERT_TRUE(web::linkSelection(document(), "https://example.org"));
  Progress progress;
  for (const auto& [format, file] :
       {std::pair(filters::svgId, "a.svg"), {filters::movieId, "b.swf"}})
    ASSERT_TRUE(WFilterManager::instance().find(format)->write(
        program.home() / file, exportRequestOf(document(), {}), progress));
  // The page b.html is written along with the movie b.swf, and it has to carry the link as well.
  for (const char* const file : {"a.svg", "b.html"})
    EXPECT_THAT(*readFile(program.home() / file, 1 << 20),
                testing::HasSubstr("<a xlink:href=\"https://example.org\">"))
        << file;
}

TEST_F(LinksOfLetters, AreMarkedWhereThePageShowsThem) {
  const WNodeHandle text = writeAt(middle, "see here");
  for (int i = 0; i < 4; ++i) hand.key(VK_LEFT, {.shift = true});
  ASSERT_TRUE(program.command(cmd::linkToFirstPage));
  // Clears the selection so that its highlight cannot colour the pixel that is compared.
  select({});
  // Above a low letter, where there is only paper.
  const auto line = textOf(text)->layout()->caretLine({5});
  // Nine tenths of the way from the foot of the caret line to its head, and a little to the right,
  // which is over the "e" after place 5.
  const Point place =
      rounded(matrixOfText(text).map(line->foot * 0.1 + line->head * 0.9 + RealPoint{2'000, 0}));
  // The picture has to be finished before the pixel is read, or it could still show the state
  // before the last change.
  const auto colour = [&] {
    program.settle();
    program.view().finishPicture();
    return test_input::colourAt(program.view(), hand.pixelOf(place));
  };
  const std::uint32_t paper = colour();
  ASSERT_TRUE(program.command(cmd::showLinkAreas));
  EXPECT_NE(colour(), paper);
  // The mark has to stay when the layer appears on all pages, and to go once the layer is hidden.
  ASSERT_TRUE(LogLayerOnAllPages(document(), text.GetAbove(), true));
  EXPECT_NE(colour(), paper);
  const auto here = document().handle(document().version().data().activeLayer);
  ASSERT_TRUE(LogLayerVisible(document(), here, false));
  EXPECT_EQ(colour(), paper);
}

TEST_F(LinksOfLetters, LeadNowhereWhenTheirBookmarkHasJustLostItsLetters) {
  const WNodeHandle text = writeAt(middle, "x");
  ASSERT_TRUE(LogAnchorNameUpdate({document(), {text}}, "cover"));
  // Deletes the only letter while the text is still being edited. Opening the link has to cope
  // with a bookmark whose text is about to vanish, and afterwards the handle no longer leads to an
  // object.
  hand.key(VK_BACK);
  links::openLink(document(), links::ClassifyAddress("#cover"));
  EXPECT_FALSE(text);
}

TEST_F(LinkProperties, PastedCopiesLeaveTheNameToTheFirstObject) {
  const WNodeHandle object = draw(square(0, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {object}}, "cover"));
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::paste));
  // A pasted copy gets no second "cover", since a link to that name could then mean either object.
  EXPECT_EQ(document::anchorsOf(version()).size(), 1u);
  EXPECT_EQ(document::bookmarkOf(node(object)), "cover");
}

TEST_F(LinkProperties, CopiesThatCameTogetherLeadToEachOther) {
  const WNodeHandle title = draw(square(0, 0)), button = draw(square(20, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {title}}, "title"));
  ASSERT_TRUE(web::applyAddress({drawing(), {button}}, {.address = "#title"}));
  const auto leading = [this] {
    std::vector<std::string> addresses;
    for (const document::Node* const each : document::everything(version()))
      if (const std::string to = document::webAddressOf(*each).address; !to.empty())
        addresses.push_back(to);
    return addresses;
  };
  select({title, button});
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::paste));
  // The copied title is renamed "title-2", and the button copied with it leads there, while the
  // original pair stays as it was. Duplicating the page has to give the same result.
  EXPECT_THAT(leading(), testing::UnorderedElementsAre("#title", "#title-2"));
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(program.command(cmd::duplicatePage));
  EXPECT_THAT(leading(), testing::UnorderedElementsAre("#title", "#title-2"));
  EXPECT_EQ(document::anchorsOf(version()).size(), 2u);
}

TEST_F(LinkProperties, PastedCopiesLeadWhereTheirOriginalsDo) {
  // Adds two pages after page 1 and stays there, so the page inserted further down comes before
  // page 3 and shifts it to 4.
  ASSERT_TRUE(LogPageCreate(drawing(), {.count = 2, .page = 1, .goesThere = false}));
  const WNodeHandle target = draw(square(0, 0)), toPage = draw(square(20, 0)),
                    toName = draw(square(40, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {target}}, "cover"));
  ASSERT_TRUE(web::applyAddress({drawing(), {toPage}}, {.address = document::pageAddress(3)}));
  ASSERT_TRUE(web::applyAddress({drawing(), {toName}}, {.address = "#cover"}));
  // A menu that is to stand on a new page, too.
  select({toPage, toName});
  ASSERT_TRUE(program.command(cmd::copy));
  // Renamed between copying and pasting. The clipboard was filled when the addresses were still
  // page 3 and "#cover", so pasting has to bring them up to date.
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {target}}, "title"));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_TRUE(program.command(cmd::paste));
  std::vector<std::string> addresses;
  // The pasted copies are the selection now, so the addresses read here are theirs and not those
  // of the originals.
  for (const WNodeHandle& copy : selected())
    addresses.push_back(document::webAddressOf(node(copy)).address);
  EXPECT_THAT(addresses, testing::UnorderedElementsAre(document::pageAddress(4), "#title"));
}
