// Files of other programs in the drawing, as users work with them.
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "base/LittleEndian.h"
#include "base/Text.h"
#include "document/EmbeddedFiles.h"
#include "document/PageData.h"
#include "document/TextFrames.h"
#include "document/operations/BitmapPixels.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/docview/files/Opening.h"
#include "module/filters/Importing.h"
#include "module/links/ChartPicture.h"
#include "module/links/EmbeddedObjects.h"
#include "module/links/FilePicture.h"
#include "module/links/FileThumbnail.h"
#include "module/links/HeldFiles.h"
#include "module/links/LinkCheck.h"
#include "module/links/LinkedObjects.h"
#include "module/links/OutsideEditing.h"
#include "module/links/TablePicture.h"
#include "module/links/WExternalLinkMgr.h"
#include "module/selection/text/EditedText.h"
#include "names/dialogs/ExternalLinks.h"
#include "src/links/FilesOutside.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/transfer/COleDataSource.h"

namespace {

namespace fs = std::filesystem;

/// In place of the desktop's opener one that only says that it was asked.
class Opener {
 public:
  // The script writes its first argument to the file "opened", replacing what stood there. Its
  // folder goes to the front of PATH, so that it is found before the real opener. The stream is a
  // temporary that closes at the end of its statement, so the script is complete before it is made
  // executable.
  explicit Opener(const fs::path& folder) : folder_(folder) {
    fs::create_directories(folder);
    std::ofstream(folder / "xdg-open")
        << "#!/bin/sh\necho \"$1\" > '" << (folder / "opened").string() << "'\n";
    fs::permissions(folder / "xdg-open", fs::perms::owner_all);
    ::setenv("PATH", (folder.string() + ":" + before_).c_str(), 1);
  }
  ~Opener() { ::setenv("PATH", before_.c_str(), 1); }
  /// The file that it was asked for last.
  std::string opened() const {
    // Stays empty when the script has not been run, since nothing can be read from a missing file.
    std::string file;
    std::getline(std::ifstream(folder_ / "opened"), file);
    return file;
  }

 private:
  fs::path folder_;
  // Initialized before the body of the constructor changes PATH, so it holds the value that the
  // destructor puts back.
  std::string before_ = std::getenv("PATH");
};

class FilesInDrawings : public FilesOutside {
 protected:
  /// What was saved outside comes in when it is at rest.
  void takeWhatWasSaved() {
    // A single look can't tell whether a file has stopped changing; that takes a second one to
    // compare with.
    for (int i = 0; i < 2; ++i) links::OutsideEditing::instance().look();
    settle();
  }
  // What was embedded is selected afterwards. The tests rely on that to get hold of the new
  // object.
  void embed(std::vector<fs::path> files, const links::EmbedOptions& options = {}) {
    EXPECT_TRUE(doAndWait(links::embedding(drawing(), std::move(files), options)));
  }
};

}  // namespace

TEST_F(FilesInDrawings, AreEditedOutsideAndSavedWithTheDrawing) {
  const Opener opener(program.home() / "tools");
  const fs::path notes = program.home() / "notes.txt";
  ASSERT_TRUE(replaceFile(notes, "Check the seal"));
  embed({notes});
  const WNodeHandle object = drawing().TreeMgr()->FirstSelected();
  ASSERT_TRUE(object && document::isEmbeddedFile(node(object)));
  User user(program.frame());
  // The answer is laid down before the command, because the question comes up while the command
  // runs.
  user.answers("notes.txt", IDOK);
  ASSERT_TRUE(program.command(cmd::editEmbeddedFile));
  // Kept now, since the next object that is opened outside overwrites what the opener has noted.
  const std::string copy = opener.opened();

  // A photograph that was cut to half its width is half as wide on the page.
  const auto imported = ImportFileIntoDocument(&drawing(), photo, {.asksForPages = false});
  ASSERT_TRUE(imported);
  const WNodeHandle bitmap = imported->objects.front();
  const double width = double(version().box(node(bitmap)).width());
  select({bitmap});
  ASSERT_TRUE(program.command(cmd::editBitmap));
  // 1500 by 1500 in place of 3000 by 1500: the same height and half the width, so the box on the
  // page has to shrink to width / 2 and not stretch the picture.
  writePicture(opener.opened(), {1500, 1500}, 200);
  takeWhatWasSaved();
  EXPECT_NEAR(double(version().box(node(bitmap)).width()), width / 2, 2);
  // The first undo takes back the narrower picture and the second the import, so that the notes
  // are alone in the drawing again.
  ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(program.command(cmd::undo));
  // A file held by the drawing goes out as a copy. The user's own notes.txt is not what the other
  // program writes to.
  ASSERT_NE(copy, notes.string());
  const Rect before = version().box(node(object));
  ASSERT_TRUE(replaceFile(copy, "Check the seal twice"));
  // Not into the step of words that the user may still cancel in their window.
  textInDialog() = object;
  takeWhatWasSaved();
  EXPECT_EQ(document::embeddedFileOf(node(object)).bytes, "Check the seal");
  textInDialog() = {};
  takeWhatWasSaved();
  EXPECT_EQ(document::embeddedFileOf(node(object)).bytes, "Check the seal twice");
  // The longer text needs a wider picture. It grows to the right, with the left edge where it was.
  const Rect now = version().box(node(object));
  EXPECT_GT(now.width(), before.width());
  EXPECT_EQ(now.left, before.left) << "and grows over nothing that stands there";

  // Closing takes what was saved last, and tells that more will not come.
  ASSERT_TRUE(replaceFile(copy, "Check the seal often"));
  // IDCANCEL keeps the drawing open, which is why its objects can still be looked at after the
  // command. The text saved last has come in all the same.
  user.answers("another program", IDCANCEL);
  program.command(cmd::closeDrawing);
  settle();
  EXPECT_EQ(document::embeddedFileOf(node(object)).bytes, "Check the seal often");
  // Takes back "often" alone, so the drawing is saved with "twice", and that is what the reopened
  // one must hold.
  ASSERT_TRUE(program.command(cmd::undo));

  const fs::path saved = program.home() / "plate.plx";
  ASSERT_TRUE(drawing().DoSave(saved));
  drawing().OnCloseDocument();
  WVGDoc* const again = OpenFileByType(saved.string());
  ASSERT_TRUE(again);
  // The object is looked up by its static ID, because the handle belongs to the drawing that was
  // closed.
  EXPECT_EQ(document::embeddedFileOf(*again->version().find(object.GetStaticID())).bytes,
            "Check the seal twice");
}

TEST_F(FilesInDrawings, ThatAreDrawingsAreOpenedHereAndFollowedToo) {
  const fs::path plate = program.home() / "plate.plx";
  draw(square(0, 0, 20));
  ASSERT_TRUE(drawing().DoSave(plate));
  drawing().OnCloseDocument();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  // Kept as a reference because drawing() means the active one, which changes as soon as the plate
  // is opened for editing.
  WVGDoc& sheet = drawing();
  embed({plate}, {.isLinked = true});
  const WNodeHandle object = sheet.TreeMgr()->FirstSelected();
  const std::int64_t before = sheet.version().box(node(object)).width();
  ASSERT_TRUE(program.command(cmd::editEmbeddedFile));
  program.settle();
  ASSERT_EQ(drawing().GetPathName(), plate);
  draw(square(40, 0, 20));
  ASSERT_TRUE(drawing().DoSave(plate));
  takeWhatWasSaved();
  drawing().OnCloseDocument();
  // The plate was one square from 0 to 20. With the second one from 40 to 60 it spans 60, three
  // times as much, and the linked picture has to follow.
  EXPECT_NEAR(double(sheet.version().box(node(object)).width()), double(before) * 3, mm);
  EXPECT_TRUE(links::OutsideEditing::instance().mayEnd(sheet)) << "nothing is open any more";

  // What the drawing holds itself can't be opened once that is closed.
  embed({plate});
  // A held drawing is opened from a file that is made for the purpose. The list of recent files
  // must be the same afterwards, as the user never chose that file.
  const std::vector<std::string> recent = program.app().recentFiles().paths();
  ASSERT_TRUE(program.command(cmd::editEmbeddedFile));
  program.settle();
  // The opened drawing is active now, under a path other than that of the sheet which holds it.
  EXPECT_NE(drawing().GetPathName(), sheet.GetPathName());
  takeWhatWasSaved();
  EXPECT_EQ(program.app().recentFiles().paths(), recent);
}

TEST_F(FilesInDrawings, NotesThatShowTheirWordsStaySoWhenIconsChange) {
  const fs::path notes = program.home() / "notes.txt";
  ASSERT_TRUE(replaceFile(notes, "Check the seal"));
  embed({notes});
  const WNodeHandle open = drawing().TreeMgr()->FirstSelected();
  // The same file a second time, now as an icon. The first note shows its words, so a new icon
  // must change the second picture and leave the first.
  embed({notes}, {.look = {.isIcon = true}});
  const WNodeHandle icon = drawing().TreeMgr()->FirstSelected();
  const auto pictureOf = [&](WNodeHandle note) { return node(note).details->image; };
  const auto shown = pictureOf(open), before = pictureOf(icon);
  User user(program.frame());
  user.choosesFile(photo.string());
  ASSERT_TRUE(program.command(cmd::changeAllNoteIcons));
  settle();
  EXPECT_NE(pictureOf(icon), before);
  EXPECT_EQ(pictureOf(open), shown);
  EXPECT_FALSE(document::embeddedLookOf(node(open)).isIcon);
}

TEST_F(FilesInDrawings, LockedPicturesStayAsTheyAreWhateverIsSavedOutside) {
  const Opener opener(program.home() / "tools");
  const auto imported = ImportFileIntoDocument(&drawing(), photo, {.asksForPages = false});
  ASSERT_TRUE(imported);
  select({imported->objects.front()});
  ASSERT_TRUE(program.command(cmd::editBitmap));
  // Locked after it was opened outside, so the file is already being followed when the picture may
  // no longer change.
  ASSERT_TRUE(program.command(cmd::lock));
  // Taken after locking, which is itself a change of the drawing. From here on nothing at all may
  // differ, not even by a step that does nothing.
  const document::Version before = version();
  writePicture(opener.opened(), {1500, 1500}, 200);
  User user(program.frame());
  user.answers("no object", IDOK);
  takeWhatWasSaved();
  EXPECT_TRUE(version().isSameAs(before));
}

TEST_F(FilesInDrawings, WhatIsSavedOutsideReachesAPictureThatWasCutAndPastedMeanwhile) {
  const Opener opener(program.home() / "tools");
  const auto imported = ImportFileIntoDocument(&drawing(), photo, {.asksForPages = false});
  ASSERT_TRUE(imported);
  select({imported->objects.front()});
  ASSERT_TRUE(program.command(cmd::editBitmap));
  // Counted up before each use: 1501 pixels in the first round and 1502 in the second. A picture
  // left from the round before, or the one of 3000, would be noticed.
  int width = 1500;
  // The first round pastes on another page, the second in another drawing. The opener is asked
  // just once, before the loop, so the same outside file has to find the picture in both places.
  for (const UINT elsewhere : {cmd::insertPageAfter, cmd::newDrawing}) {
    ASSERT_TRUE(program.command(cmd::cut));
    ASSERT_TRUE(program.command(elsewhere));
    ASSERT_TRUE(program.command(cmd::paste));
    const WNodeHandle pasted = drawing().TreeMgr()->FirstSelected();
    writePicture(opener.opened(), {++width, 1500}, 200);
    takeWhatWasSaved();
    EXPECT_EQ(node(pasted).details->image->width(), width);
  }
}

TEST_F(FilesInDrawings, GoOutAsTheDrawingHasThemAndKeepWhatTheyHold) {
  const Opener opener(program.home() / "tools");
  const fs::path notes = program.home() / "notes.txt";
  ASSERT_TRUE(replaceFile(notes, "Check the seal"));
  embed({notes}, {.isLinked = true});
  const WNodeHandle object = drawing().TreeMgr()->FirstSelected();
  User user(program.frame());
  user.answers("notes.txt", IDOK);
  ASSERT_TRUE(program.command(cmd::editEmbeddedFile));
  // A linked object is edited in its own file, not in a copy as a held one is.
  EXPECT_EQ(opener.opened(), notes);
  // The file of one that is no longer linked is somebody else's.
  ASSERT_TRUE(doAndWait(links::embedLinked(drawing(), {object})));
  ASSERT_TRUE(replaceFile(notes, "Another text"));
  takeWhatWasSaved();
  EXPECT_EQ(document::embeddedFileOf(node(object)).bytes, "Check the seal");

  // What was done to a picture here is in the file that the other program gets next.
  const auto imported = ImportFileIntoDocument(&drawing(), photo, {.asksForPages = false});
  ASSERT_TRUE(imported);
  select(imported->objects);
  // Both sizes used below, 300 by 150 and 3000 by 1500, are twice as wide as high. So the place on
  // the page has to be the same at the end, whatever the number of pixels.
  const Rect place = imported->objects.front().GetObjectBBox();
  ASSERT_TRUE(program.command(cmd::editBitmap));
  const std::string first = opener.opened();
  ASSERT_TRUE(LogBitmapResample(drawing(), {{300, 150}}));
  ASSERT_TRUE(program.command(cmd::editBitmap));
  // The header is enough to learn the size of the picture in the file that went out second.
  const auto picture = raster::readHeader(*readFile(opener.opened(), 1 << 24));
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->size, (PixelSize{300, 150}));
  // He may go on with the first one all the same.
  writePicture(first, {3000, 1500}, 90);
  takeWhatWasSaved();
  EXPECT_EQ(node(imported->objects.front()).details->image->size(), (PixelSize{3000, 1500}));
  EXPECT_EQ(imported->objects.front().GetObjectBBox(), place);

  // All drawings are closed in one go.
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(ImportFileIntoDocument(&drawing(), photo, {.asksForPages = false}));
  ASSERT_TRUE(program.command(cmd::editBitmap));
  // Without the flag, closing doesn't ask whether to save, and the questions about other programs
  // are the ones that are left.
  for (CDocument* each : program.app().documents()) each->SetModifiedFlag(false);
  // One answer for each of the two drawings that have a picture open outside.
  user.answers("another program", IDOK).answers("another program", IDOK);
  ASSERT_TRUE(program.command(cmd::closeAllDrawings));
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 0);
}

TEST_F(FilesInDrawings, ComeInTogetherAndFollowTheirFilesWhenLinked) {
  const fs::path lost = program.home() / "lost.odd", table = program.home() / "table.odd";
  // Two bytes that are no known format, under an unknown ending, so that the files come in as
  // embedded files and not as an import.
  ASSERT_TRUE(replaceFile(lost, "\1\2") && replaceFile(table, "\1\2"));
  COleDataSource dropped;
  dropped.CacheFiles({lost.string(), table.string()});
  // The drop is handed no data of its own, so the files are put on the clipboard first.
  dropped.SetClipboard();
  EXPECT_EQ(test_input::drop(program.view(), {200, 150}), DROPEFFECT_COPY);
  settle();
  EXPECT_EQ(selected().size(), 2u);
  ASSERT_TRUE(program.command(cmd::undo));

  // Control and Shift together ask for a link, where a plain drop copies the files into the
  // drawing.
  EXPECT_EQ(test_input::drop(program.view(), {200, 150}, {.control = true, .shift = true}),
            DROPEFFECT_LINK);
  settle();
  ASSERT_EQ(selected().size(), 2u);
  const auto stateOf = [&](const WNodeHandle& object) {
    return links::stateOfFollower(*document::fileLinkOf(node(object)));
  };
  // The selection has them the other way round than they were dropped: its front follows table.odd
  // and its back lost.odd.
  const WNodeHandle other = selected().front(), object = selected().back();
  // Three bytes in place of two, so the file differs in its size as well.
  ASSERT_TRUE(replaceFile(table, "\1\2\3"));
  EXPECT_EQ(stateOf(other), links::LinkState::changed);
  // What is missing keeps nothing else back, and is told of.
  fs::remove(lost);
  // The missing one comes first in the list, to show that its failure doesn't stop the one after
  // it. The result still names it.
  const Result updated = doAndWait(links::updateLinks(drawing(), {object, other}));
  EXPECT_THAT(updated.reason(), testing::HasSubstr("lost.odd"));
  EXPECT_EQ(stateOf(other), links::LinkState::valid);
  EXPECT_EQ(stateOf(object), links::LinkState::broken);

  // The panel lets the user show where it is, and puts it into the drawing.
  const fs::path found = program.home() / "found.odd";
  ASSERT_TRUE(replaceFile(found, "found"));
  ASSERT_TRUE(program.frame().showDocker(links::WExternalLinkMgr::id, true));
  program.settle();
  auto& panel = *links::WExternalLinkMgr::present();
  while (panel.isChecking()) program.settle();
  program.settle();
  // The first row is the one of lost.odd, whose link is broken. Both commands below work on the
  // selected row.
  panel.GetDlgItem<CRowsCtrl>(dialogs::ExternalLinks::links)->SelectRows({panel.shown().rows()[0]});
  User user(program.frame());
  user.choosesFile(found.string());
  panel.SendMessage(WM_COMMAND, cmd::fixBrokenLink);
  settle();
  EXPECT_EQ(stateOf(object), links::LinkState::valid);
  panel.SendMessage(WM_COMMAND, cmd::embedLinkedFile);
  settle();
  EXPECT_EQ(document::embeddedFileOf(node(object)).bytes, "found");
}

TEST_F(FilesInDrawings, StayAsPicturesOfTheDrawingWhenTheirFileIsGoneForGood) {
  const fs::path notes = program.home() / "notes.txt";
  ASSERT_TRUE(replaceFile(notes, "Check the seal"));
  embed({notes}, {.isLinked = true});
  const WNodeHandle object = drawing().TreeMgr()->FirstSelected();
  fs::remove(notes);
  User user(program.frame());
  user.answers("notes.txt", IDOK);
  // The file can't be read any more, so it can't be put into the drawing. The object keeps the
  // picture it showed, as pixels of its own and without a link.
  links::embedBesideWork(drawing(), {object});
  EXPECT_TRUE(document::hasOwnPixels(node(object)));
  EXPECT_FALSE(document::fileLinkOf(node(object)));
  ASSERT_TRUE(program.command(cmd::undo));
  // Undo brings back the linked object. That counts as an embedded file too, although the drawing
  // does not hold its bytes.
  EXPECT_TRUE(document::isEmbeddedFile(node(object)));
}

TEST_F(FilesInDrawings, HideNeitherThePageNorEachOther) {
  // Replaces the photo of the fixture by a larger one, which has to be fitted to the page when it
  // comes in.
  writePicture(photo, {4000, 3000}, 40);
  const fs::path notes = program.home() / "notes.txt";
  ASSERT_TRUE(replaceFile(notes, "Check the seal"));
  const Rect page = version().pages().front()->details->page->area();
  embed({photo}, {.isLinked = true});
  EXPECT_TRUE(page.contains(version().box(node(selected().front()))));
  std::vector<Rect> boxes;
  for (int i = 0; i < 3; ++i) {
    embed({notes});
    const Rect box = version().box(node(selected().front()));
    EXPECT_TRUE(page.contains(box));
    // Compared with the notes placed before; for the first one the list is empty and the check
    // holds by itself. The photo isn't in the list, so notes may lie on it.
    EXPECT_TRUE(std::ranges::none_of(boxes, [&](const Rect& each) { return each.touches(box); }));
    boxes.push_back(box);
  }
  COleDataSource copied;
  copied.CacheFiles({photo.string()});
  copied.SetClipboard();
  ASSERT_TRUE(program.command(cmd::paste));
  settle();
  EXPECT_TRUE(page.contains(version().box(node(selected().front()))));
}

TEST_F(FilesInDrawings, NoProgramIsStartedBehindAHarmlessName) {
  const fs::path notes = program.home() / "notes.txt", starter = program.home() / "run.desktop";
  ASSERT_TRUE(replaceFile(notes, "Check the seal") && replaceFile(starter, "[Desktop Entry]"));
  embed({notes}, {.isLinked = true});
  const WNodeHandle object = drawing().TreeMgr()->FirstSelected();
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    document::EmbeddedFile file = document::embeddedFileOf(node(object));
    // Just the link is changed. The object still goes by the name notes.txt, while opening it
    // would lead to a starter that can run a program.
    file.link->file = starter.string();
    draft.changeDetails(object.GetStaticID(),
                        [&](document::Details& details) { setEmbeddedFile(details, file); });
    return Result();
  }));
  User user(program.frame());
  // The question has to name the file that the link leads to, not the name that the object shows.
  user.answers("run.desktop", IDOK);
  program.command(cmd::editEmbeddedFile);
  fs::remove(starter);
  user.answers("missing", IDOK);
  program.command(cmd::editEmbeddedFile);
  // Neither attempt may leave the object marked as being edited: not the one with the starter
  // there, nor the one with it missing.
  EXPECT_FALSE(links::OutsideEditing::instance().isOpen(object));
}

TEST(Charts, ShowTheNumbersOfTablesWhateverStandsInThem) {
  // Bars and the boxes of the legend are paths with more than two points. Plain lines have two and
  // are left out, as are texts, which have no such path. No chart counts as 0.
  const auto boxesIn = [](const char* table) {
    const auto chart = links::chartOf(table);
    if (!chart) return 0;
    const document::Version& drawing = chart->version;
    int boxes = 0;
    for (const document::Node* each :
         drawing.drawn(*drawing.pages().front(), drawing.paintedBox(*drawing.pages().front())))
      boxes += each->path && each->path->points.size() > 2;
    return boxes;
  };
  // The comma parts it into cells, but there is no number to draw.
  EXPECT_EQ(boxesIn("Check the seal, twice"), 0);
  // The semicolon separates here, so 2,5 is a decimal number, and the one inside the quotes
  // belongs to the name. Mixed line ends and a negative value still give one bar for each of the
  // two rows.
  EXPECT_EQ(boxesIn("Part;Pieces\n\"Bolt; long\";2,5\r\nNut;-1\n"), 2);
  // Two bars for each name, and two boxes that tell which is which.
  EXPECT_EQ(boxesIn("Part,Old,New\nBolt,1,2\nNut,3,4"), 6);
  // The span from -1e308 to 1e308 is 2e308, more than a double can hold, so no scale can be worked
  // out.
  EXPECT_EQ(boxesIn("A,1e308\nB,-1e308"), 0);
  // A value next to zero and one that is no number keep their places: three rows, three boxes.
  EXPECT_EQ(boxesIn("A,1e-320\nB,nan\nC,1"), 3);
}

TEST_F(FilesInDrawings, ShowTheSmallPictureThatOfficeProgramsPutIntoTheirFiles) {
  const fs::path picture = program.home() / "thumbnail.png", table = program.home() / "parts.ods";
  writePicture(picture, {160, 200}, 90);
  const std::string content = *readFile(picture, 1 << 20), name = "Thumbnails/thumbnail.png";
  // An archive with one file that is not packed.
  std::string sizes, archive = "PK\3\4" + std::string(14, '\0');
  // The packed and the unpacked size are the same, as the file is stored as it is. The length of
  // the name comes after them, in this order in both headers.
  for (int i = 0; i < 2; ++i) appendNumber(sizes, std::uint32_t(content.size()));
  appendNumber(sizes, std::uint16_t(name.size()));
  // The two zero bytes are the length of the extra field, which is empty. The name and the content
  // follow directly.
  archive += sizes + std::string(2, '\0') + name + content;
  const std::size_t list = archive.size();
  // The entry in the list at the end of the archive. Its last four zero bytes are the offset of
  // the file, which stands at the very beginning.
  archive += "PK\1\2" + std::string(16, '\0') + sizes + std::string(16, '\0') + name;
  const std::size_t end = archive.size();
  // The closing record: after its signature and the zeros come the size of the list and where it
  // begins.
  archive += "PK\5\6" + std::string(8, '\0');
  appendNumber(archive, std::uint32_t(end - list));
  appendNumber(archive, std::uint32_t(list));
  archive += std::string(2, '\0');
  ASSERT_TRUE(replaceFile(table, archive));
  const raster::ImagePtr shown = links::thumbnailIn(table);
  ASSERT_TRUE(shown);
  EXPECT_EQ(shown->size(), (PixelSize{160, 200}));
  // Cut off within the closing record, within the list, within the first signature, and down to
  // nothing. Each of them must give no picture instead of reading past the end.
  for (const std::size_t length : {end + 4, list + 10, std::size_t(3), std::size_t(0)}) {
    ASSERT_TRUE(replaceFile(table, archive.substr(0, length)));
    EXPECT_FALSE(links::thumbnailIn(table)) << length;
  }
}

TEST(Tables, ShowTheirCells) {
  const auto textsIn = [](const char* table) {
    const auto drawing = links::tableOf(table);
    int texts = 0;
    if (!drawing) return texts;
    const document::Version& version = drawing->version;
    for (const document::Node* each :
         version.drawn(*version.pages().front(), version.paintedBox(*version.pages().front())))
      texts += document::isText(*each);
    return texts;
  };
  // Part, Qty, Bolt M8, 4 and Nut M8 make five. The empty line and the empty cell add no text.
  EXPECT_EQ(textsIn("Part,Qty\nBolt M8,4\n\nNut M8,\n"), 5);
  // The quoted cell holds a line break and doubled quotes and is still one text, so there are
  // four.
  EXPECT_EQ(textsIn("Part,Qty\n\"Bolt\nM8 \"\"long\"\"\",4"), 4);
  // A single row is enough for a table: the word and twelve numbers, 13 cells.
  EXPECT_EQ(textsIn("Year;1;2;3;4;5;6;7;8;9;10;11;12"), 13);
  EXPECT_EQ(textsIn("Check the seal twice"), 0);
  EXPECT_EQ(textsIn(""), 0);
}

TEST(Tables, AreReadAsProgramsForTablesWriteThem) {
  // Gives the finished PNG as bytes, so two tables are equal when their pictures are. The name
  // parts.csv is passed beside the path of the temporary file, which has a name of its own.
  const auto pictureOf = [](const std::string& table) {
    const auto file = TemporaryFile::create();
    EXPECT_TRUE(replaceFile(file->path(), table));
    Progress progress;
    return *raster::toBytes(*links::pictureOf(file->path(), "parts.csv", {}, progress),
                            raster::FileFormat::png, *colour::Conversion::plain());
  };
  const std::string usual = pictureOf("Teil;Preis\r\n\u00D6se;2 \u20AC\r\n");
  // The byte order mark before the first cell must not appear in it as a letter.
  EXPECT_EQ(pictureOf("\uFEFFTeil;Preis\r\n\u00D6se;2 \u20AC\r\n"), usual);
  // The same words in Windows-1252, where D6 is the Ö and 80 the euro sign. These bytes are not
  // valid UTF-8, which is how the two can be told apart.
  EXPECT_EQ(pictureOf("Teil;Preis\r\n\xD6se;2 \x80\r\n"), usual);
}

TEST(EmbeddedFiles, AreSeenInThePrograms) {
  const auto file = TemporaryFile::create();
  const std::string path = file->path().string();
  EXPECT_FALSE(links::isHeldByProgram(path));
  // The child becomes a tail that follows the file and so keeps it open until it is killed.
  const pid_t reader = ::fork();
  if (reader == 0) ::execlp("tail", "tail", "-f", path.c_str(), nullptr);
  // The child needs a moment before it has the file open. The loop also ends when the child does,
  // so that a tail that fails can't keep the test waiting.
  while (!links::isHeldByProgram(path) && ::waitpid(reader, nullptr, WNOHANG) == 0) {
  }
  EXPECT_TRUE(links::isHeldByProgram(path));
  ::kill(reader, SIGKILL);
  ::waitpid(reader, nullptr, 0);
  EXPECT_FALSE(links::isHeldByProgram(path));
  // Office programs keep such a file as long as they work on it.
  const fs::path lock =
      file->path().parent_path() / (".~lock." + file->path().filename().string() + '#');
  // No process has the file open now, so the lock beside it is the one sign that it is in use.
  ASSERT_TRUE(replaceFile(lock, "me"));
  EXPECT_TRUE(links::isHeldByProgram(path));
  fs::remove(lock);
}

TEST(EmbeddedFiles, BeginADrawingWhenTheyAreOpened) {
  RunningProgram program;
  const fs::path table = program.home() / "parts.ods", unknown = program.home() / "parts.frob";
  // The length is given because the bytes contain zeros; a string made from the literal alone
  // would end after the fourth byte.
  for (const fs::path& file : {table, unknown})
    ASSERT_TRUE(replaceFile(file, std::string("PK\3\4\0\0\0\0", 8)));
  User user(program.frame());
  // Both files hold the same bytes, so the ending decides: .ods begins a drawing with the file
  // embedded, .frob is refused with a message.
  WVGDoc* const opened = OpenFileByType(table.string());
  ASSERT_TRUE(opened);
  EXPECT_FALSE(opened->IsModified());
  const document::Node* const object = opened->GetSelectionInfo().single();
  ASSERT_TRUE(object);
  EXPECT_TRUE(document::isEmbeddedFile(*object));

  user.answers("cannot read files", IDOK);
  EXPECT_FALSE(OpenFileByType(unknown.string()));
}

TEST(EmbeddedFiles, NamesFromElsewhereLeadNowhere) {
  // Folders go, with either kind of slash, then the dots and dashes in front: "../../.bashrc" ends
  // in ".bashrc" and becomes "bashrc". Where nothing is left, as with "..", the name is "file".
  // Letters such as ü stay.
  const std::pair<const char*, const char*> cases[] = {{"../../.bashrc", "bashrc"},
                                                       {"C:\\x\\a.txt", "a.txt"},
                                                       {"-rf", "rf"},
                                                       {"..", "file"},
                                                       {"", "file"},
                                                       {"a\nb/ü.txt", "ü.txt"}};
  for (const auto& [name, safe] : cases) EXPECT_EQ(document::safeFileName(name), safe);
  std::string tooLong = "a";
  // A hundred letters of two bytes each and the "a" at the end make 201 bytes. Shortening by bytes
  // could split a letter, and what is left would not be UTF-8.
  for (int i = 0; i < 100; ++i) tooLong.insert(0, "ü");
  EXPECT_TRUE(isUtf8(document::safeFileName(tooLong)));
}
