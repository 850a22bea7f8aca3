/*
 * Runs the program inside the test's own process and drives it through commands, posted messages
 * and turns of its message loop. The environment is redirected before the program is built, so
 * that it starts with the folders of the test. Construction ends with a settled program;
 * destruction takes the program down before the folder it worked in.
 */
#include "harness/RunningProgram.h"

#include <cstdlib>
#include <stdexcept>

#include "folders/Errand.h"
#include "harness/Answering.h"
#include "module/app/IAppHost.h"
#include "module/app/StartupAction.h"
#include "module/docview/files/DocumentFile.h"
#include "module/frame/CMainFrame.h"
#include "module/start/StartApp.h"
#include "windows/OpenDocuments.h"

namespace {

std::string newFolder() {
  // Other programs that start meanwhile tidy up what is called "pelitrex-...".
  std::string pattern =
      (std::filesystem::temp_directory_path() / "test-of-pelitrex-XXXXXX").string();
  // mkdtemp writes the name it has chosen over the X's, so the pattern is now the path of an
  // existing folder.
  if (!mkdtemp(pattern.data())) throw std::runtime_error("no folder for the test");
  return pattern;
}

/// Drawings that were rescued from a full disk lie among the temporary files, and are offered to
/// whoever starts next. No test may take those of the user, or wait for an answer to that.
class TemporaryFiles {
 public:
  // The member is made before this body runs, so its folder still lies in the usual temporary
  // place. Later calls of newFolder() land inside it.
  TemporaryFiles() { setenv("TMPDIR", path_.c_str(), 1); }
  ~TemporaryFiles() {
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
  }

 private:
  std::string path_ = newFolder();
};

}  // namespace

// Answers what the application asks of its surroundings, and is its own startup status, which
// ignores texts and closing. The program holds on to it by reference, so it is declared before the
// program and outlives it.
class RunningProgram::Host : public IAppHost, private IStartupStatus {
 public:
  explicit Host(std::vector<std::string> arguments) : arguments_(std::move(arguments)) {}
  int GetStartFlag() override { return 0; }
  void OnApplicationInitialised() override {}
  void SetApplication(CWinApp*) override {}
  IStartupStatus& GetStartupStatus() override { return *this; }
  int GetShowCommand() override { return SW_SHOWNORMAL; }
  const std::vector<std::string>& GetCommandLine() override { return arguments_; }
  /// A test may send him away.
  bool hasUser() const override { return !std::getenv("NO_USER"); }

 private:
  void SetText(const std::string&) override {}
  void Close() override {}
  std::vector<std::string> arguments_;
};

RunningProgram::RunningProgram(std::vector<std::string> arguments, std::filesystem::path home,
                               std::optional<int> answer)
    : home_(std::move(home)), host_(std::make_unique<Host>(std::move(arguments))) {
  // Made by the first program of the process and kept until the process exits. It stands before
  // newFolder() below, so that homes made here lie in it too.
  static const TemporaryFiles ofAllTests;
  // Only a home made here is removed at the end. One that the test brings stays, so a second
  // program can start with the settings of the first.
  if (home_.empty()) {
    home_ = newFolder();
    ownsHome_ = true;
  }
  for (const auto& [name, folder] : {std::pair{"HOME", ""},
                                     {"XDG_CONFIG_HOME", "config"},
                                     {"XDG_DATA_HOME", "data"},
                                     {"XDG_STATE_HOME", "state"},
                                     {"XDG_CACHE_HOME", "cache"},
                                     {"XDG_RUNTIME_DIR", "run"},
                                     // No test reaches a real printer.
                                     {"CUPS_SERVER", "no-printers"}}) {
    // These stay set after the program has ended; the next one overwrites them.
    setenv(name, (home_ / folder).c_str(), 1);
  }
  program_ = std::make_unique<Program>(*host_);
  if (!program_->start()) throw std::runtime_error("the program did not start");
  // Nobody is there to answer the dialog of a first start.
  app().GetAppPrefs().SetStartUpAppDisplay(int(StartupAction::newDrawing));
  std::optional<Answering> answering;
  // Has to be in place before settling, as the message is answered during those turns. If none
  // came, the constructor throws, so a test can't pass without its question.
  if (answer) answering.emplace(frame(), *answer);
  settle();
  if (answering && !answering->hasAnswered()) throw std::runtime_error("nothing was asked");
}

RunningProgram::~RunningProgram() {
  program_.reset();
  // The test may end the process now.
  Errand::endAll(std::chrono::seconds(10));
  std::error_code ignored;
  if (ownsHome_) std::filesystem::remove_all(home_, ignored);
}

WPelitrexApp& RunningProgram::app() {
  return program_->app();
}
CMainFrame& RunningProgram::frame() {
  return *app().mainFrame();
}

WVGView& RunningProgram::view() {
  if (WVGView* view = GetActiveVGView()) return *view;
  throw std::runtime_error("no drawing is open");
}

WVGDoc& RunningProgram::document() {
  return *view().GetDocument();
}

// Sending returns only when the handler is through, so whoever answers a dialog of the command
// must be set up beforehand. The result is the state from before the command, even if the command
// disables itself.
bool RunningProgram::command(UINT id) {
  CCmdUI state(id);
  state.DoUpdate(frame());
  if (state.isEnabled()) frame().SendMessage(WM_COMMAND, id);
  return state.isEnabled();
}

const framework::NumberField& RunningProgram::numberField(UINT command, std::size_t place) {
  return std::get<framework::NumberField>(frame().fieldsOf(command)[place]);
}

void RunningProgram::settle() {
  forEachDocument(app(), [](CDocument& document) {
    static_cast<WVGDoc&>(document).file().finishSaving();
    return true;
  });
  // A message to no window, so that the queue isn't empty when the first turn is taken. It follows
  // the saving, so that what this has posted is handled in the same turns.
  PostMessage({}, WM_USER);
  while (app().TakeTurn() == CWinApp::Turn::busy) {
  }
}

int RunningProgram::runUntilClosed() {
  return program_->run();
}

int RunningProgram::quit() {
  // Posted, not sent, so that the window closes within the loop that run() starts and not before
  // it.
  frame().PostMessage(WM_CLOSE);
  return runUntilClosed();
}

bool RunningProgram::savePicture(const std::string& path) {
  return test_input::savePicture(frame(), path);
}
