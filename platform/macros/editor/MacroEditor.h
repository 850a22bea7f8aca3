// The window in which macros are written and tried out.
#pragma once

#include "macros/editor/Workbench.h"
#include "windows/CFrameWnd.h"

namespace macros::editor {

class EditorWindow;

/// Ends itself when the user closes it.
class MacroEditor : public CFrameWnd {
 public:
  /// The workbench outlives the window.
  explicit MacroEditor(Workbench& workbench);

  bool open(CWnd* owner);
  /// Projects were opened, closed or changed by others.
  void refresh();
  /// Hands the last words to the workbench, without waiting for a pause.
  void keepTyped();
  /// What macros print with Debug.Print.
  void print(const std::string& text);
  // Projects are told by their id.
  void showFault(std::size_t project, const Fault& fault);
  /// A line of a module; 0 for wherever the caret is.
  void showPlace(std::size_t project, const std::string& module, int line);

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;

 private:
  Workbench& workbench_;
  EditorWindow* window_ = nullptr;
};

}  // namespace macros::editor
