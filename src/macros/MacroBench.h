// What the editor of macros works on here: the projects for all drawings and those of open
// drawings.
#pragma once

#include "macros/editor/Workbench.h"
#include "windows/Message.h"

class WVBAApp;
namespace macros {
class HostedProject;
namespace editor {
class MacroEditor;
}
}  // namespace macros

/// The page of the manual that lists all objects.
constexpr auto objectsPage = "macro-objects.md";

class MacroBench final : public macros::editor::Workbench {
 public:
  explicit MacroBench(WVBAApp& host) : host_(host) {}
  ~MacroBench();

  void show();
  bool isOpen() const { return window() != nullptr; }
  void close();
  void refresh();
  void keepTyped();
  /// Shown now, or when the editor opens.
  void print(const std::string& text);
  /// Where the editor opens next.
  void expectAt(std::size_t project, const std::string& module, int line) {
    next_ = {project, module, line};
  }
  void showFault(const macros::HostedProject& project, const macros::Fault& fault);
  void showPlace(const macros::HostedProject& project, const std::string& module, int line);
  macros::editor::MacroEditor* window() const;

  std::vector<Project> projects() const override;
  void change(std::size_t project, const std::vector<macros::StoredModule>& modules) override;
  Outcome run(std::size_t project, const std::string& module,
              const std::string& procedure) override;
  void stop() override;
  bool save(std::size_t project) override;
  void leave(std::size_t project, const std::string& module, int line) override {
    expectAt(project, module, line);
  }
  void help(const std::string& text) override;
  macros::Completions complete(const std::string& text) override;

 private:
  WVBAApp& host_;
  macros::HostedProject* find(std::size_t number) const;
  HWND window_;
  std::string printed_;
  struct Place {
    std::size_t project = 0;
    std::string module;
    int line = 0;
  } next_;
};
