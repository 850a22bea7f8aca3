// The parts of the macro editor: projects and modules, the text of one, and what macros print.
#pragma once

#include <QMainWindow>
#include <QTimer>

#include "macros/editor/Workbench.h"
#include "windows/native/Window.h"

class QAction;
class QLabel;
class QLineEdit;
class QPlainTextEdit;
class QTreeWidget;
class QTreeWidgetItem;

namespace macros::editor {

class CodeEdit;

class EditorWindow : public native::Native<QMainWindow> {
 public:
  EditorWindow(CWnd* object, QWidget* parent, Workbench& workbench);
  ~EditorWindow() override;

  void refresh();
  /// Takes the text into its module and tells the workbench.
  void keepText();
  void print(const std::string& text);
  void showFault(std::size_t project, const Fault& fault);
  /// False when there is no such module. Line 0 leaves the caret where it is.
  bool showPlace(std::size_t project, const std::string& module, int line);

 protected:
  void hideEvent(QHideEvent* event) override;

 private:
  struct Place {
    std::size_t project = 0;
    std::size_t module = 0;
    friend bool operator==(const Place&, const Place&) = default;
  };

  std::size_t placeOf(std::size_t id) const;
  /// That of the row which is selected in the tree: new modules go there.
  std::size_t chosenProject() const;
  /// Others may have written into the project's file meanwhile: then all projects are read anew.
  void tellOfChange(std::size_t project);
  void tellLocked(std::size_t project);
  void tell(const std::string& text);
  /// What was told of the last run, and its line.
  void forgetFault();
  void makeBar();
  QAction* addAction(const char* icon, const char* text, const QKeySequence& key,
                     void (EditorWindow::*work)());
  void fillTree();
  void open(Place place);
  StoredModule* module();
  void run();
  void stop();
  void save();
  void addModule();
  void addClass();
  void add(StoredModule::Kind kind, const char* name);
  /// What the user made of the name in the tree. One that can't be a name changes back.
  void rename(QTreeWidgetItem& item);
  void removeModule();
  void findNext();

  Workbench& workbench_;
  std::vector<Workbench::Project> projects_;
  std::optional<Place> place_;
  /// Whose text stands in the field: the id of its project and its name.
  std::pair<std::size_t, std::string> shown_;
  QTreeWidget* tree_;
  CodeEdit* code_;
  QPlainTextEdit* printed_;
  QLabel* message_;
  QLineEdit* wanted_ = nullptr;
  QAction* runs_ = nullptr;
  QAction* stops_ = nullptr;
  QTimer pause_;
  bool isFilling_ = false;
};

}  // namespace macros::editor
