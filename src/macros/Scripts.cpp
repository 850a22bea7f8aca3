#include "module/macros/Scripts.h"

#include "application/Status.h"
#include "base/Files.h"
#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "module/app/Messages.h"
#include "module/app/Unattended.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/Opening.h"
#include "module/macros/Automation.h"
#include "module/macros/ScriptFileDialog.h"
#include "module/macros/ScriptTools.h"
#include "module/macros/WVBAApp.h"
#include "names/texts/macros.h"
#include "tools/base/Pointing.h"
#include "windows/Keys.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view compiledMark("|SCRIPT\0", 8);
constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
constexpr std::uint64_t largest = 16 << 20;

bool hasEnding(const fs::path& file, std::string_view ending) {
  return equalsIgnoringCase(file.extension().string(), ending);
}

/// A script that would work on the contents of an open container finds another drawing than it
/// expects.
bool isInsideContainer() {
  const WVGDoc* document = GetActiveVGDoc();
  return document && document->selection().ids().size() == 1 &&
         !document->version().data().openContainers.empty();
}

void run(const fs::path& file) {
  const auto fail = [&](const std::string& why, TextId what = texts::scriptUnreadable) {
    ShowWarningText(filled(loadString(what), {file.filename().string(), why}));
    endWithoutUser();
  };
  auto text = readFile(file, largest);
  if (!text) return fail(text.reason());
  if (text->starts_with(compiledMark)) text->erase(0, compiledMark.size());
  if (text->starts_with(byteOrderMark)) text->erase(0, byteOrderMark.size());

  WVBAApp& host = WVBAApp::instance();
  // Its own globals, among them the tools that scripts have always had.
  const auto runtime = host.makeRuntime();
  runtime->surroundings().addGlobal(CreateScriptToolsObject());
  macros::Project project(*runtime);
  // No word of the script can mean this, whatever the file is called.
  const std::string name(macros::scriptBody);
  auto fault = project.compile({{.name = name,
                                 .text = macros::library::readableText(*std::move(text)),
                                 .kind = macros::Source::Kind::script}});
  const bool canRun = !fault;
  if (canRun) {
    macros::Project::Outcome outcome;
    {
      WVBAApp::Running running(com::MacrosTurn::Cause::user, com::MacrosTurn::Messages::areErrors);
      host.script = runtime.get();
      outcome = project.run(name, std::string(macros::scriptBody));
      host.script = nullptr;
      if (!outcome.fault && !outcome.isStopped) running.succeed();
    }
    if (outcome.isStopped) StatusSetMessageText(loadString(texts::macrosStopped));
    fault = std::move(outcome.fault);
  }
  if (!fault) return;
  fail(filled(loadString(texts::scriptFault), {std::to_string(fault->at.line), fault->text}),
       canRun ? texts::scriptFailed : texts::scriptUnreadable);
}

}  // namespace

bool IsScriptFile(const fs::path& file) {
  return hasEnding(file, scriptEnding) || hasEnding(file, compiledScriptEnding);
}

bool IsCompiledScript(const fs::path& path) {
  const auto file = InputFile::open(path);
  const auto start = file ? file->read(0, compiledMark.size()) : Outcome<std::string>("");
  return start && *start == compiledMark;
}

std::string ReadScriptDescription(const fs::path& file) {
  constexpr std::size_t mostLines = 10;
  constexpr std::string_view word = "Rem";
  if (IsCompiledScript(file)) return loadString(texts::scriptCompiled);
  const auto text = readFile(file, largest);
  if (!text) return {};
  std::string description;
  std::size_t number = 0;
  for (const std::string& line : split(*text, '\n')) {
    std::string_view words = trimmed(line);
    if (words.starts_with('\'')) {
      words.remove_prefix(1);
    } else if (startsWithIgnoringCase(words, word) &&
               (words.size() == word.size() || words[word.size()] == ' ')) {
      words.remove_prefix(word.size());
    } else {
      break;
    }
    description.append(trimmed(words)) += '\n';
    if (++number == mostLines) break;
  }
  return std::string(trimmed(description));
}

fs::path ResolveScriptPath() {
  std::error_code none;
  const fs::path chosen = g_pVGApp->GetAppPrefs().GetScriptsDir();
  if (fs::is_directory(chosen, none)) return chosen;
  fs::path usual = folders::userData() / "Scripts";
  fs::create_directories(usual, none);
  if (chosen.empty()) g_pVGApp->GetAppPrefs().SetScriptsDir(usual.string());
  return usual;
}

bool IsScriptRunning() {
  return WVBAApp::instance().script;
}

void StartScriptRun(const fs::path& file, bool later) {
  WVBAApp& host = WVBAApp::instance();
  if (isInsideContainer()) return ShowWarningText(loadString(texts::scriptInContainer));
  if (host.script) return ShowWarningText(loadString(texts::scriptIsRunning));
  if (!host.needVBA()) return;
  later ? host.doLater([file] { run(file); }) : run(file);
}

void LaunchScriptCommand() {
  ScriptFileDialog dialog;
  dialog.folder = ResolveScriptPath().string();
  if (dialog.DoModal() == IDOK) StartScriptRun(dialog.GetPathName());
}

void RunScriptDroppedOnObject(WVGDoc& document, const fs::path& file, std::optional<Point> place) {
  std::error_code none;
  if (fs::file_size(file, none) == 0) return;
  const int answer = AppMessageBox(
      {.text = filled(loadString(texts::scriptRunDropped), {file.filename().string()}),
       .type = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2});
  if (answer != IDYES) return;
  const WVGView* const view = GetActiveVGView();
  if (place && view && view->GetDocument() == &document) {
    if (const document::Node* const object = tools::objectAt(*view, *place)) {
      document.TreeMgr()->ClearSel();
      document.TreeMgr()->SelectNode(document.handle(*object));
    }
  }
  StartScriptRun(file);
}

fs::path FindEventScriptFile(ScriptEvent event) {
  constexpr const char* names[] = {"OnStart", "OnExit", "OnOpen", "OnClose", "OnNew", "OnPrint"};
  if (isKeyDown(VK_SHIFT) || IsScriptRunning()) return {};
  for (const std::string_view ending : {compiledScriptEnding, scriptEnding}) {
    fs::path found = folders::find(names[int(event)] + std::string(ending));
    if (!found.empty()) return found;
  }
  return {};
}

bool RunEventScript(ScriptEvent event, WVGDoc* document) {
  const fs::path file = FindEventScriptFile(event);
  if (file.empty() || g_pVGApp->commandLine().noMacros) return false;
  const bool isLater = event == ScriptEvent::OnOpen || event == ScriptEvent::OnNew;
  const auto start = [file, key = document ? &document->key() : nullptr] {
    if (key && !key->document()) return;
    if (key) bringToFront(static_cast<WVGDoc&>(*key->document()));
    StartScriptRun(file);
  };
  if (!isLater)
    start();
  else if (WVBAApp::instance().needVBA())
    WVBAApp::instance().doLater(start);
  return true;
}
