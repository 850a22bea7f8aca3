/*
 * Stands between the macro editor's window and the projects of the host. The window is looked up
 * from its handle at each use, and most calls do nothing while there is none. Printed text and the
 * next place are kept here, so that they outlast a closed editor. The editor names projects by
 * number, and find() turns that into a project at each call.
 */
#include "module/macros/MacroBench.h"

#include "base/Folders.h"
#include "base/Strings.h"
#include "framework/HelpWindow.h"
#include "macros/editor/MacroEditor.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/WVBAApp.h"

using macros::editor::MacroEditor;

namespace {

// About how many characters of output are dropped at a time; trimming starts at twice as many.
constexpr std::size_t mostPrinted = 1 << 16;

}  // namespace

MacroBench::~MacroBench() {
  close();
}

MacroEditor* MacroBench::window() const {
  return CWnd::FromHandle<MacroEditor>(window_);
}

// An open editor only comes to the front and stays where it is. A new one first gets the output so
// far, then goes to the place in next_.
void MacroBench::show() {
  if (MacroEditor* open = window()) {
    open->ShowWindow(SW_SHOWNORMAL);
    return open->SetActiveWindow();
  }
  auto* const editor = new MacroEditor(*this);
  if (!editor->open(AfxGetMainWnd())) return;
  window_ = editor->GetSafeHwnd();
  editor->print(printed_);
  editor->showPlace(next_.project, next_.module, next_.line);
}

void MacroBench::close() {
  if (MacroEditor* open = window()) open->DestroyWindow();
}

void MacroBench::refresh() {
  if (MacroEditor* open = window()) open->refresh();
}

void MacroBench::keepTyped() {
  if (MacroEditor* open = window()) open->keepTyped();
}

void MacroBench::print(const std::string& text) {
  printed_ += text;
  // Cuts behind a line break, so that the rest begins with a whole line: 131,100 characters with a
  // break at index 65,600 lose 65,601 and keep 65,499. Without such a break, npos + 1 is 0 and
  // nothing is erased.
  if (printed_.size() > 2 * mostPrinted) printed_.erase(0, printed_.find('\n', mostPrinted) + 1);
  if (MacroEditor* open = window()) open->print(text);
}

void MacroBench::showFault(const macros::HostedProject& project, const macros::Fault& fault) {
  show();
  // Asked again, since show() may have failed to open a window.
  if (window()) window()->showFault(project.number(), fault);
}

void MacroBench::showPlace(const macros::HostedProject& project, const std::string& module,
                           int line) {
  show();
  if (window()) window()->showPlace(project.number(), module, line);
}

// Gives nullptr where no project has this number, which each caller must check.
macros::HostedProject* MacroBench::find(std::size_t number) const {
  const auto all = host_.projects();
  const auto found = std::ranges::find(all, number, &macros::HostedProject::number);
  return found == all.end() ? nullptr : *found;
}

std::vector<MacroBench::Project> MacroBench::projects() const {
  std::vector<Project> projects;
  for (const macros::HostedProject* each : host_.projects())
    projects.push_back({each->title(), each->isLocked(), each->content().modules, each->number()});
  return projects;
}

void MacroBench::change(std::size_t project, const std::vector<macros::StoredModule>& modules) {
  macros::HostedProject* const changed = find(project);
  if (!changed || changed->isLocked()) return;
  changed->change(modules);
  // The main window looks whether there is something to save.
  PostMessage({}, WM_USER);
}

MacroBench::Outcome MacroBench::run(std::size_t project, const std::string& module,
                                    const std::string& procedure) {
  macros::HostedProject* const wanted = find(project);
  // hasRun tells the editor that nothing was started, as opposed to a run that ended without a
  // fault.
  if (!wanted || !wanted->needPermission()) return {.hasRun = false};
  auto outcome = host_.run(*wanted, module, procedure);
  return {std::move(outcome.fault), outcome.isStopped};
}

void MacroBench::stop() {
  host_.stop();
}

bool MacroBench::save(std::size_t project) {
  macros::HostedProject* const wanted = find(project);
  return wanted && wanted->save();
}

void MacroBench::help(const std::string& text) {
  const macros::Completions word = complete(text);
  // The dot stands only between two words: owner "Shape" with "Width" gives "Shape.Width", "Width"
  // alone stays as it is.
  const bool isMember = !word.owner.empty() && !word.typed.empty();
  ShowHelpPage(folders::program() / "manual" / objectsPage,
               word.owner + (isMember ? "." : "") + word.typed);
}

macros::Completions MacroBench::complete(const std::string& text) {
  return macros::completionsAt(host_.runtime().surroundings(), text);
}
