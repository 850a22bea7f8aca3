/*
 * Checks the actions, sounds and previews of animated drawings, from the edit to what is played or
 * written. Actions are set for an owner, which is an object, a state of a rollover or a frame, and
 * are read back through the same owner. Sounds are generated as small wave files in a temporary
 * folder, imported at the active frame and then followed through the timeline, the player and the
 * exported page. Because a sound has a length in time, its frames follow from the frame rate: at
 * the initial 12 frames per second, 2500 ms span 30 frames. Objects need a timeline before a sound
 * can be imported.
 */
#include "module/movies/Movies.h"

#include <thread>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "document/DocumentData.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Sounds.h"
#include "document/operations/TimeLines.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "effects/blend/KeyFrames.h"
#include "filters/WFilterManager.h"
#include "module/animation/Player.h"
#include "module/docview/files/Exporting.h"
#include "module/filters/Importing.h"
#include "module/movies/ActionLists.h"
#include "names/dialogs/Actions.h"
#include "src/docview/Editing.h"
#include "src/frame/Shapes.h"
#include "windows/controls/CComboBox.h"

using movies::Owner;
using testing::HasSubstr;
using testing::Not;
using Item = BEHAVIORITEM;

namespace {

/// Of 8 bits.
std::string waveFile(int milliseconds) {
  // The file is plain PCM with one channel and one byte per sample, so the sample rate and the
  // byte rate are the same number, written twice. The header takes 44 bytes; 2500 ms add 20000
  // samples.
  constexpr std::uint32_t rate = 8000;
  std::string file = "RIFF____WAVEfmt ";
  // The type of the number decides how many bytes are written, so the casts are part of the
  // format.
  appendNumber(file, std::uint32_t(16));
  for (const int number : {1, 1}) appendNumber(file, std::uint16_t(number));
  for (int i = 0; i < 2; ++i) appendNumber(file, rate);
  for (const int number : {1, 8}) appendNumber(file, std::uint16_t(number));
  file += "data";
  // Samples of 8 bits are unsigned, which makes 128 the middle and therefore silence.
  const std::string samples(rate * std::uint32_t(milliseconds) / 1000, char(128));
  appendNumber(file, std::uint32_t(samples.size()));
  return file + samples;
}

class Movies : public Editing {
 protected:
  Movies() : folder_(*TemporaryFile::createFolder()) {}

  std::string write(const std::string& name, const std::string& content) {
    const auto path = folder_.path() / name;
    EXPECT_TRUE(replaceFile(path, content));
    return path;
  }
  // A file that is missing or can't be read counts as empty, so a test can keep asking for one
  // that another process has yet to write.
  std::string content(const std::string& name) {
    const auto bytes = readFile(folder_.path() / name, 1 << 24);
    return bytes ? *bytes : std::string();
  }

  const TemporaryFile folder_;
};

}  // namespace

TEST_F(Movies, ActionsAreOneStepWithTheLinkThatTheyHave) {
  const WNodeHandle part = draw(square(0, 0));
  const movies::ActionOwner owner = movies::ownerAtHand(drawing());
  ASSERT_EQ(owner.owner, Owner::object);
  const BEHAVIOR_LIST_PROP link{
      .records = {{.kind = Item::link, .text = "mailto:a@example.org", .text2 = "_blank"}}};
  // The steps are counted just before the change: setting the link adds one, and setting the same
  // link again adds none.
  const std::size_t steps = history().GetNumUndos();
  ASSERT_TRUE(movies::setActions(drawing(), owner, link));
  EXPECT_EQ(document::webAddressOf(node(part)).address, "mailto:a@example.org") << "as typed";
  EXPECT_EQ(movies::actionsOf(drawing(), owner).records, link.records);
  EXPECT_EQ(history().GetNumUndos(), steps + 1);
  ASSERT_TRUE(movies::setActions(drawing(), owner, link));
  EXPECT_EQ(history().GetNumUndos(), steps + 1) << "nothing was changed";
  ASSERT_TRUE(program.command(undo));
  EXPECT_TRUE(document::webAddressOf(node(part)).address.empty());
  // A timeline offers them of objects that its frame doesn't show.
  ASSERT_TRUE(LogObjectTimeLine(part, {.start = 5, .end = 9}));
  drawing().SetActiveFrame(2);
  EXPECT_EQ(movies::ownerAtHand(drawing()).object, owner.object);
}

TEST_F(Movies, LinksOfFramesReadAsTheyWereTyped) {
  // The text is no web address and contains a space; it must come back without being completed or
  // escaped.
  const BEHAVIOR_LIST_PROP link{.records = {{.kind = Item::link, .text = "Page 2"}}};
  ASSERT_TRUE(movies::setActions(drawing(), {.frame = 1}, link));
  EXPECT_EQ(movies::actionsOf(drawing(), {.frame = 1}).records, link.records);
}

using ActionsDialog = WithShapes;

TEST_F(ActionsDialog, SaysHowALinkLooksToo) {
  const document::NodeId part = draw();
  ASSERT_TRUE(LogUrlUpdate(drawing(), Each<URLINFO>::alike({.address = "https://example.org"})));
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  // The first round changes the area and the tip together in one undo step. The second finds the
  // same choices already made, so the count must still be one more than at the start.
  for (int i = 0; i < 2; ++i) {
    inDialog(cmd::webBehaviours, [](CDialog& dialog) {
      using enum dialogs::Actions::Control;
      EXPECT_TRUE(dialog.GetDlgItem(area)->IsWindowVisible());
      dialog.GetDlgItem<CComboBox>(area)->SetCurSel(1);
      dialog.SetDlgItemText(tip, "Spare parts");
    });
    EXPECT_EQ(document::webAddressOf(node(part)).region, URLINFO::Region::shape);
    EXPECT_EQ(document::targetFrameOf(node(part)).comment, "Spare parts");
    EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps + 1);
  }
}

TEST_F(ActionsDialog, LeavesAJumpWhereOtherFramesHavePushedIt) {
  const BEHAVIOR_LIST_PROP jump{
      .records = {{.kind = Item::goTo, .mode = goingTo::frame, .number = 1200}}};
  ASSERT_TRUE(movies::setActions(drawing(), {.frame = 1}, jump));
  inDialog(cmd::webBehaviours, [](CDialog& dialog) {
    CWnd& entries = *dialog.GetDlgItem(dialogs::Actions::list);
    // Moving down selects the entry and so loads it into the controls, as the enabled button for
    // removing proves. Closing the dialog must then not cut 1200 to a smaller frame number.
    entries.SetFocus();
    test_input::key(entries, VK_DOWN);
    EXPECT_TRUE(dialog.GetDlgItem(dialogs::Actions::removeAction)->IsWindowEnabled());
  });
  EXPECT_EQ(behavioursOfFrame(drawing().version(), 1), jump);
}

TEST_F(Movies, EachStateOfARolloverHasItsOwnActions) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  const WNodeHandle rollover = drawing().TreeMgr()->FirstSelected();
  const BEHAVIOR_LIST_PROP stops{.records = {{.kind = Item::stop}}};
  // The actions go to the state that is shown at this moment. After the switch to the state under
  // the mouse, the owner at hand is a different one and its list is empty.
  ASSERT_TRUE(movies::setActions(drawing(), movies::ownerAtHand(drawing()), stops));
  ASSERT_TRUE(LogROState({drawing(), {rollover}}, document::MouseState::over));
  const movies::ActionOwner over = movies::ownerAtHand(drawing());
  EXPECT_TRUE(over.hasSound());
  EXPECT_TRUE(movies::actionsOf(drawing(), over).records.empty());
  const BEHAVIOR_LIST_PROP sound{.records = {{.kind = Item::sound, .text = "/nowhere.wav"}}};
  // The sound file doesn't exist, so the whole change is refused and the state is left without a
  // sound.
  EXPECT_FALSE(movies::setActions(drawing(), over, sound));
  EXPECT_TRUE(document::soundOf(version(), node(rollover), over.state).empty());
}

TEST_F(Movies, FramesDoWhatTheyAreTold) {
  // With nothing selected the actions belong to the active frame instead of an object.
  select({});
  const movies::ActionOwner owner = movies::ownerAtHand(drawing());
  ASSERT_EQ(owner.owner, Owner::frame);
  ASSERT_TRUE(confirm(cmd::webBehaviours)) << "OK without a change";
  // Confirming the dialog untouched must not create notes for the frame.
  EXPECT_EQ(version().data().frameNotes, nullptr);
  const BEHAVIOR_LIST_PROP list{
      .label = "intro",
      .records = {{.kind = Item::goTo, .mode = goingTo::step, .number = -3},
                  {.kind = Item::goTo, .target = "Wheel", .text = "turn"}}};
  ASSERT_TRUE(movies::setActions(drawing(), owner, list));
  EXPECT_EQ(behavioursOfFrame(version(), 1), list);
  EXPECT_EQ(movies::summaryOf(list.records[0]), "Go to; Frame -3");
  EXPECT_EQ(movies::summaryOf(list.records[1]), "Go to 'Wheel'; Label 'turn'");
  // A step counts from the frame in which the action stands: 5 - 3 = 2. A label is looked up among
  // the frames, and intro was given to frame 1.
  EXPECT_EQ(frameLedTo(version(), 5, list.records[0]), 2);
  EXPECT_EQ(frameLedTo(version(), 5, {.kind = Item::goTo, .text = "intro"}), 1);
  // A step without a number leads nowhere and is incomplete, while waiting for a frame needs no
  // number to be accepted.
  EXPECT_FALSE(movies::isComplete({.kind = Item::goTo, .mode = goingTo::step}));
  EXPECT_TRUE(movies::isComplete({.kind = Item::waitForLoad, .mode = waitingFor::frame}));
}

TEST_F(Movies, SoundsBeginAtTheFrameThatIsSeen) {
  const std::string file = write("Bell.wav", waveFile(2500));
  EXPECT_FALSE(canBeImported(file)) << "without frames nobody hears it";
  ASSERT_TRUE(LogObjectTimeLine(draw(square(0, 0)), {.start = 1, .end = 50}));
  drawing().SetActiveFrame(10);
  const auto imported = ImportFileIntoDocument(&drawing(), file);
  ASSERT_TRUE(imported) << imported.reason();
  const document::Node& sound = node(imported->objects.front());
  EXPECT_EQ(sound.name(), "Bell.wav");
  // At 12 frames per second 2.5 s are 30 frames, so a sound from frame 10 ends at 40. The end
  // belongs to the span: when the sound is repeated, it begins again at 41.
  EXPECT_EQ(document::spanOf(version(), sound), (document::FrameSpan{10, 40}));
  EXPECT_EQ(document::soundsStartingAt(version(), 10).size(), 1u);
  EXPECT_TRUE(document::soundsStartingAt(version(), 11).empty());
  select({imported->objects.front()});
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::paste));
  EXPECT_EQ(document::soundsStartingAt(version(), 10).size(), 2u) << "a copy is heard too";
  ASSERT_TRUE(program.command(undo));
  // Twice the length is 5 s or 60 frames, and the start stays: 10 + 60 = 70.
  ASSERT_TRUE(ChangeSound({drawing(), imported->objects}, {2000}));
  EXPECT_EQ(document::spanOf(version(), node(imported->objects.front())),
            (document::FrameSpan{10, 70}))
      << "played at half the speed";
  ASSERT_TRUE(program.command(undo));

  using Repeat = AUDIOSETTINGS::Repeat;
  ASSERT_TRUE(LogAudioSettings(drawing(), imported->objects.front(), {.repeat = Repeat::again}));
  EXPECT_EQ(document::soundsStartingAt(version(), 41).size(), 1u);
  const WNodeHandle layer = drawing().handle(*version().layerOf(sound));
  // Turning the layer off silences the sounds on it, whatever their own settings say.
  ASSERT_TRUE(LogAudioSettings(drawing(), layer, {.mode = AUDIOSETTINGS::Mode::off}));
  EXPECT_TRUE(document::soundsStartingAt(version(), 10).empty());
  // Three steps are still in the history: the layer's setting, the repetition and the import.
  // Undoing the import also takes away the layer that it had made for the sound.
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(document::audioLayerOf(version(), *version().pages().front()), nullptr);

  // The complete file would have 44 bytes of header and 80 samples. Cut at 60 bytes, it holds only
  // 16 of the samples that its header promises, and the import has to fail.
  const auto damaged =
      ImportFileIntoDocument(&drawing(), write("Cut.wav", waveFile(10).substr(0, 60)));
  EXPECT_FALSE(damaged);
}

TEST_F(Movies, RepeatedSoundsBeginAgainWhenTheyHaveEnded) {
  ASSERT_TRUE(LogObjectTimeLine(draw(square(0, 0)), {.start = 1, .end = 200}));
  const auto sound = ImportFileIntoDocument(&drawing(), write("Hum.wav", waveFile(2000)));
  ASSERT_TRUE(sound);
  ASSERT_TRUE(LogAudioSettings(drawing(), sound->objects.front(),
                               {.repeat = AUDIOSETTINGS::Repeat::again}));
  const auto beginsAgain = [this] {
    // The search starts behind frame 1, where the sound begins for the first time. It has no upper
    // limit, so it ends only if the sound really is repeated.
    int frame = 2;
    while (document::soundsStartingAt(version(), frame).empty()) ++frame;
    return frame;
  };
  // Two seconds at 12 frames per second are 24 frames: the sound fills frames 1 to 25 and begins
  // again at 26. At 24 per second it is 48 frames, hence 50.
  EXPECT_EQ(beginsAgain(), 26);
  drawing().SetFrameRate(24);
  EXPECT_EQ(beginsAgain(), 50);
  // Inserting or deleting frames changes the timeline but not how long the sound lasts, so the
  // repetition stays at frame 50.
  ASSERT_TRUE(LogFramesInsert(drawing(), {.frame = 10, .count = 10}));
  EXPECT_EQ(beginsAgain(), 50);
  ASSERT_TRUE(LogFramesDelete(drawing(), {.frame = 10, .count = 20}));
  EXPECT_EQ(beginsAgain(), 50);
}

TEST_F(Movies, PlayingFollowsTheFramesAndIsHeard) {
  ASSERT_TRUE(LogObjectTimeLine(draw(square(0, 0)), {.start = 1, .end = 9}));
  drawing().SetActiveFrame(2);
  ASSERT_TRUE(ImportFileIntoDocument(&drawing(), write("Bell.wav", waveFile(100))));
  const auto setFrame = [this](int frame, BEHAVIOR_LIST_PROP list) {
    ASSERT_TRUE(movies::setActions(drawing(), {.frame = frame}, list));
  };
  // Frame 5 jumps back to the label in frame 2, and frame 7 stops. The first stop there names a
  // target; the second has none and ends the playing of the drawing itself.
  setFrame(2, {.label = "again"});
  setFrame(5, {.records = {{.kind = Item::goTo, .text = "again"}}});
  setFrame(7, {.records = {{.kind = Item::stop, .target = "Wheel"}, {.kind = Item::stop}}});

  // A player that keeps what it is told to play.
  const std::filesystem::path heard = folder_.path() / "heard";
  // A script with the name of a player is found first, because its folder is put at the front of
  // PATH. It copies the file that it is given, so the test can compare what would have been heard.
  const std::string player = write("pw-play", "#!/bin/sh\ncp \"$1\" " + heard.string() + "\n");
  std::filesystem::permissions(player, std::filesystem::perms::owner_all);
  // The value is copied into a string, since the pointer from getenv may no longer hold after
  // setenv.
  const std::string before = std::getenv("PATH");
  ::setenv("PATH", (folder_.path().string() + ':' + before).c_str(), 1);
  animation::play(drawing());
  ASSERT_TRUE(drawing().IsAnimationPlaying());
  ::setenv("PATH", before.c_str(), 1);
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
  // The player runs as a process of its own. The loop waits for the full size, as a copy may be
  // half written, and gives up after 10 seconds.
  while (content("heard").size() < waveFile(100).size() && std::chrono::steady_clock::now() < end)
    std::this_thread::yield();
  EXPECT_EQ(content("heard"), waveFile(100)) << "of the frame in which it begins";
  // Progress is reported by hand here, from frame 4 to 5, so the test doesn't depend on a timer.
  animation::framePlayed().tell({drawing(), 4, 5});
  EXPECT_EQ(drawing().GetActiveFrame(), 2);
  EXPECT_TRUE(drawing().IsAnimationPlaying());
  animation::framePlayed().tell({drawing(), 6, 7});
  EXPECT_FALSE(drawing().IsAnimationPlaying());
}

TEST_F(Movies, AreHeardAsThePageThatTheyShow) {
  // The page with the sound is remembered before another one is inserted and becomes active. The
  // export asks for the first page, and its sound must be found although that page is no longer
  // active.
  const document::NodeId shown = version().data().activePage;
  ASSERT_TRUE(LogObjectTimeLine(draw(square(0, 0)), {.start = 1, .end = 3}));
  ASSERT_TRUE(ImportFileIntoDocument(&drawing(), write("Bell.wav", waveFile(10))));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_NE(version().data().activePage, shown);
  Progress progress;
  ASSERT_TRUE(WFilterManager::instance()
                  .find(filters::movieId)
                  ->write(folder_.path() / "Pump.swf",
                          exportRequestOf(drawing(), {.pages = {shown}}), progress));
  EXPECT_THAT(content("Pump.html"), HasSubstr("data:audio/wav"));
}

TEST_F(Movies, BrowsersShowTheFramesAndTheMovie) {
  const WNodeHandle part = draw(square(0, 0));
  draw(square(30, 0));
  ASSERT_TRUE(LogObjectTimeLine(part, {.start = 2, .end = 3}));
  drawing().SetActiveFrame(2);
  ASSERT_TRUE(ImportFileIntoDocument(&drawing(), write("Bell.wav", waveFile(10))));
  // A page of this name that the program didn't write must be left alone, so the preview moves to
  // a name with -2. In the second round it replaces its own page instead of going on to -3.
  ASSERT_TRUE(replaceFile(folder_.path() / "FlashPreview.html", "somebody else's"));
  for (int i = 0; i < 2; ++i) {
    const auto page = movies::writeMoviePreview(drawing(), folder_.path());
    ASSERT_TRUE(page) << page.reason();
    EXPECT_EQ(page->filename(), "FlashPreview-2.html");
  }
  EXPECT_EQ(content("FlashPreview.html"), "somebody else's");
  const std::string text = content("FlashPreview-2.html");
  EXPECT_THAT(text, HasSubstr("VALUE=\"FlashPreview.SWF\""));
  EXPECT_THAT(text, HasSubstr("src=\"data:audio/wav;base64,UklGR"));
  // The sound begins in frame 2, one frame after the start: 1 / 12 s = 0.08333.
  EXPECT_THAT(text, HasSubstr("[0.08333"));
  // The movie has three frames and the part appears in the second, after a third of the running
  // time.
  EXPECT_THAT(text, HasSubstr("values=\"none;inline\" keyTimes=\"0;0.3333"));
  EXPECT_THAT(text, Not(HasSubstr("$")));
  // CWS is the signature of a compressed SWF file.
  EXPECT_TRUE(content("FlashPreview.SWF").starts_with("CWS"));

  const auto nowhere = movies::writeMoviePreview(drawing(), folder_.path() / "none");
  EXPECT_FALSE(nowhere) << "no page without its movie";
}
