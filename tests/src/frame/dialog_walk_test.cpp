// A restless hand in dialogs and panels: it tries what lies inside, also in all dialogs that open
// from there. Nothing breaks, and what it changed in the drawing can be undone.

#include <fstream>

#include "TestData.h"
#include "base/Strings.h"
#include "framework/Commands.h"
#include "harness/BusyDialog.h"
#include "harness/Seeds.h"
#include "names/commands.h"
#include "names/texts/history.h"
#include "src/selection/Showcase.h"
#include "windows/dialogs/CFileDialog.h"
#include "windows/native/TestDialogs.h"
#include "windows/native/TestMeddler.h"

namespace {

namespace fs = std::filesystem;
using test_input::Meddler;

/// No other program is found, and names without a folder lie in that of the test.
class Enclosure {
 public:
  explicit Enclosure(const fs::path& folder) {
    setenv("PATH", (folder / "no-programs").c_str(), 1);
    fs::current_path(folder);
  }
  ~Enclosure() {
    setenv("PATH", path_.c_str(), 1);
    fs::current_path(folder_);
  }

 private:
  const std::string path_ = std::getenv("PATH");
  const fs::path folder_ = fs::current_path();
};

/// In each dialog that opens it tries some things, and then ends it.
class RestlessHand : public Meddler, public CWnd {
 public:
  RestlessHand(CWnd& parent, unsigned seed, fs::path folder)
      : Meddler(seed), folder_(std::move(folder)) {
    Create(&parent, {0, 0, 1, 1});
    SetTimer(timer_, 1);
  }

  static bool isNeeded() {
    return isListOpen() || test_input::openDialog() || test_input::openMessage();
  }

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message != WM_TIMER) return CWnd::WindowProc(message, wParam, lParam);
    // What it does may open a dialog, and the old timer waits for the end of that.
    KillTimer(timer_);
    SetTimer(++timer_, 1);
    if (!isBusyDialogOpen()) answer();
    return 0;
  }

 private:
  struct Open {
    HWND dialog;
    /// So much is still to be done there; below 0 it is being left.
    int left;
  };

  void answer() {
    if (isListOpen()) return answerList();
    if (test_input::openMessage() == loadString(texts::historyClearQuestion)) {
      return test_input::answerMessage(IDNO);
    }
    if (test_input::openMessage()) return answerMessage();
    CWnd* const dialog = test_input::openDialog();
    if (!dialog) return;
    if (dynamic_cast<CFileDialog*>(dialog)) return chooseFile();

    std::erase_if(open_, [](const Open& each) { return !CWnd::FromHandle(each.dialog); });
    if (open_.empty() || open_.back().dialog != dialog->GetSafeHwnd()) {
      constexpr unsigned deep = 3;
      open_.push_back({dialog->GetSafeHwnd(), int(upTo(open_.size() > deep ? 2 : 25))});
    }
    const int left = --open_.back().left;
    if (left >= 0) return meddle(*dialog);
    // It may refuse what was typed.
    constexpr int patience = 5, limit = 50;
    ASSERT_GT(left, -limit) << dialog->GetWindowText() << " does not end";
    const bool isMeant = upTo(2) != 0 && left > -patience;
    if (!isMeant || !agree(*dialog)) test_input::keyInDialog(VK_ESCAPE);
  }

  void chooseFile() {
    constexpr const char* names[] = {"drawing.plx", "picture.png", "words.txt", "new", "none/new"};
    if (upTo(1) == 0) return void(test_input::keyInDialog(VK_ESCAPE));
    test_input::chooseFile(folder_ / oneOf(names));
  }

  const fs::path folder_;
  int timer_ = 1;
  std::vector<Open> open_;
};

class DialogWalk : public Showcase, public testing::WithParamInterface<int> {
 protected:
  void SetUp() override {
    program.frame().MoveWindow({0, 0, 1280, 800});
    const fs::path tests = fs::path(testData).parent_path();
    fs::copy(tests / "../samples/bearing.plx", program.home() / "drawing.plx");
    fs::copy(tests / "platform/display/pictures/looks-0.png", program.home() / "picture.png");
    std::ofstream(program.home() / "words.txt") << "shaft\tbearing\n1\t2\n";

    const WNodeHandle plate = rectangle();
    objects = {plate, ellipse(), curve(), freeText(), framedText(), bitmap(), dimensionOf(plate)};
    // The first step tells whether older ones were dropped, or undone.
    doc().GetTransactionMgr()->Init();
    objects.push_back(group({curve(), ellipse()}));
    for (const framework::Command& each : framework::Commands::all().list()) {
      // They reach what lies outside.
      const bool isLeft = each.id == cmd::sendByMail || each.id == cmd::selectScanner ||
                          each.id == cmd::scanPicture;
      if (program.frame().dockerOfCommand(each.id)) {
        panels.push_back(each.id);
      } else if (each.caption.ends_with("…") && !isLeft) {
        asking.push_back(each.id);
      }
    }
    program.settle();
  }

  void rest() {
    do {
      program.settle();
    } while (RestlessHand::isNeeded() && !HasFailure());
  }

  void tryOut(const std::function<CWnd*()>& find) {
    for (int i = int(hand.upTo(15)); i >= 0 && !HasFailure(); --i) {
      CWnd* const window = find();
      if (!window || !window->IsWindowVisible()) return;
      hand.meddle(*window);
      rest();
    }
  }

  void act() {
    Nodes chosen;
    for (int i = int(hand.upTo(2)); i > 0; --i) {
      const WNodeHandle object = hand.oneOf(objects);
      if (doc().version().find(object.GetStaticID())) chosen.push_back(object);
    }
    select(chosen);
    if (Meddler::otherWindow() && hand.upTo(1) == 0) return tryOut(&Meddler::otherWindow);
    program.frame().SetActiveWindow();
    if (hand.upTo(3) == 0) {
      const GUID& panel = *program.frame().dockerOfCommand(hand.oneOf(panels));
      program.frame().showDocker(panel, true);
      rest();
      return tryOut([&] { return program.frame().dockerWindow(panel); });
    }
    std::vector<UINT> offered;
    std::ranges::copy_if(asking, std::back_inserter(offered),
                         [this](UINT command) { return isEnabled(command); });
    program.command(hand.oneOf(offered));
  }

  /// Where the user looks may differ, and the grid and the guides, which are shown by a switch.
  void expectSameDrawing(const document::Version& before) {
    for (const document::Change& change : document::diff(before, doc().version())) {
      EXPECT_TRUE(change.before && change.after && isStructural(change.after->treeNodeType));
    }
    const document::DocumentData &then = before.data(), &now = doc().version().data();
    EXPECT_TRUE(now.styles == then.styles);
    EXPECT_TRUE(now.colourStyles == then.colourStyles);
    EXPECT_TRUE(now.dataFields == then.dataFields);
    EXPECT_TRUE(now.drawingProfile == then.drawingProfile);
    EXPECT_TRUE(now.frameNotes == then.frameNotes);
    EXPECT_EQ(now.frames, then.frames);
  }

  Nodes objects;
  /// Commands that open a dialog, or a panel.
  std::vector<UINT> asking, panels;
  const Enclosure enclosure{program.home()};
  RestlessHand hand{program.frame(), unsigned(GetParam()), program.home()};
};

}  // namespace

TEST_P(DialogWalk, LeavesProgramAndDrawingWhole) {
  WVGDoc& drawing = doc();
  const document::Version before = drawing.version();
  CTransactionMgr& history = *drawing.GetTransactionMgr();
  const auto stepsBefore = history.GetUndoableSteps();
  history.SetNumUndosAllowed(10'000);
  for (int i = 0; i < 60 && !HasFailure(); ++i) {
    act();
    rest();
    while (&program.document() != &drawing && !HasFailure()) {
      program.document().OnCloseDocument();
      rest();
    }
    program.command(cmd::pickTool);
  }
  // A recording goes on into the next program otherwise.
  program.command(cmd::stopRecording);
  rest();
  ASSERT_FALSE(HasFailure());
  // In the options the hand may have had older steps dropped.
  const auto steps = history.GetUndoableSteps();
  if (steps.empty() || steps.front() != stepsBefore.front()) return;
  while (history.GetNumUndos() > stepsBefore.size()) ASSERT_TRUE(history.Undo());
  expectSameDrawing(before);
}

INSTANTIATE_TEST_SUITE_P(Seeds, DialogWalk, seeds(1));
