/*
 * A frame that passes its requests on to the EditorWindow inside it. That window comes into being
 * in makeNative, and the other methods use it without asking whether it is there, so open has to
 * succeed before they are called.
 */
#include "macros/editor/MacroEditor.h"

#include "base/Strings.h"
#include "macros/editor/native/EditorWindow.h"
#include "names/texts/macros.h"

namespace macros::editor {

MacroEditor::MacroEditor(Workbench& workbench) : workbench_(workbench) {
  title_ = loadString(texts::macrosEditor);
}

std::unique_ptr<native::Window> MacroEditor::makeNative(const CREATESTRUCT& create) {
  auto window = std::make_unique<EditorWindow>(this, native::widgetOf(create.parent), workbench_);
  // The caller gets the ownership, and `window_` only looks on.
  window_ = window.get();
  return window;
}

bool MacroEditor::open(CWnd* owner) {
  if (!LoadFrame(0, WS_OVERLAPPEDWINDOW | WS_VISIBLE, owner)) return false;
  refresh();
  return true;
}

void MacroEditor::refresh() {
  window_->refresh();
}
void MacroEditor::keepTyped() {
  window_->keepText();
}
void MacroEditor::print(const std::string& text) {
  window_->print(text);
}
void MacroEditor::showPlace(std::size_t project, const std::string& module, int line) {
  window_->showPlace(project, module, line);
}
void MacroEditor::showFault(std::size_t project, const Fault& fault) {
  window_->showFault(project, fault);
}

}  // namespace macros::editor
