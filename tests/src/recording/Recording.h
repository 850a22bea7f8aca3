// Records what a test does, and runs the macro on the drawing as it was.
#pragma once

#include "base/Text.h"
#include "module/macros/WVBAApp.h"
#include "module/recording/MacroRecorder.h"
#include "src/docview/Editing.h"

class Recording : public Editing {
 protected:
  /// What still listens would write into the next program.
  ~Recording() override { recorder().end(); }

  void record(const std::string& description = {}) {
    WVBAApp& host = WVBAApp::instance();
    ASSERT_TRUE(host.InitVBA(true));
    macros::HostedProject& project = *host.globals().all().front();
    RecordingTarget target;
    name_ = RecordingTarget::SuggestMacroName(project);
    ASSERT_TRUE(target.StartMacro(project, name_, description));
    start_ = history().GetNumUndos();
    selection_ = drawing().selection();
    recorder().begin(target, description, &drawing());
  }

  /// Ends the recording and answers its lines without indentation, after those that begin each
  /// macro.
  std::vector<std::string> recorded() {
    std::vector<std::string> lines = recorder().linesSoFar();
    recorder().end();
    for (std::string& line : lines) line.erase(0, line.find_first_not_of('\t'));
    const auto unit = std::ranges::find_if(
        lines, [](const std::string& line) { return line.starts_with("ActiveDocument.Unit"); });
    if (unit != lines.end()) lines.erase(lines.begin(), unit + 1);
    return lines;
  }

  /// Takes back what was recorded, and lets the macro do it. Answers the line that went wrong, and
  /// why. `meanwhile` changes the drawing before it runs.
  std::string replay(const std::function<void()>& meanwhile = {}) {
    while (history().GetNumUndos() > start_) EXPECT_TRUE(history().Undo());
    if (meanwhile) meanwhile();
    drawing().TreeMgr()->restore(selection_);
    WVBAApp& host = WVBAApp::instance();
    macros::HostedProject& project = *host.globals().all().front();
    const auto outcome = host.run(project, RecordingTarget::usualModule, name_);
    if (!outcome.fault) return {};
    const auto& modules = project.content().modules;
    const auto module = std::ranges::find(modules, std::string(RecordingTarget::usualModule),
                                          &macros::StoredModule::name);
    const auto lines = split(module->text, '\n');
    const std::size_t line = std::size_t(outcome.fault->at.line);
    return (line > 0 && line <= lines.size() ? lines[line - 1] : "") + ": " + outcome.fault->text;
  }

  /// Of the last macro.
  const std::string& name() const { return name_; }
  static MacroRecorder& recorder() { return MacroRecorder::instance(); }

 private:
  std::string name_;
  std::size_t start_ = 0;
  document::Selection selection_;
};
