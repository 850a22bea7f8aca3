// Asks for a file to open or save, or for a folder. It is the desktop's own dialog; with options of
// ours beside the files it is drawn by Qt.
#pragma once

#include <string>
#include <vector>

#include "windows/dialogs/CDialog.h"

class CFileDialog : public CWnd {
 public:
  enum class For { opening, openingSeveral, saving, choosingFolder };

  struct Type {
    std::string name;
    /// As in "*.svg;*.svgz". The first one's ending completes the names of saved files.
    std::string patterns;
  };

  explicit CFileDialog(For purpose, CWnd* parent = nullptr) : purpose_(purpose), parent_(parent) {}

  std::string title;
  /// What stands on the button that accepts; empty for the usual word.
  std::string button;
  /// Where it starts; empty for where a file was chosen last, or where the active document lies.
  std::string folder;
  /// Without the folder.
  std::string fileName;
  std::vector<Type> types;
  /// "csv" completes the names of saved files that have no ending, where the type has none either.
  std::string ending;
  /// The chosen one of the types.
  int type = 0;
  /// A page for options and preview: its file has a QWidget outside. It is made and ended here, and
  /// help on it is help on the dialog.
  CDialog* options = nullptr;
  int optionsTemplate = 0;

  /// IDOK or IDCANCEL. Whether an existing file may be replaced has been asked then.
  int DoModal();
  std::string GetPathName() const { return paths_.empty() ? std::string() : paths_.front(); }
  const std::vector<std::string>& GetPathNames() const { return paths_; }

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;

  /// While the dialog is open. The name that was typed stays.
  void goToFolder(const std::string& path);
  std::string currentFolder() const;
  /// As if the user had chosen these, wherever they lie.
  void choose(std::vector<std::string> paths);

  // Hooks, for the options.
  virtual void OnInitDone() {}
  /// Another file stands in the field; empty for none.
  virtual void OnFileNameChange(const std::string&) {}
  virtual void OnTypeChange() {}
  /// Likewise by the ending of the name that was typed, which the user doesn't see any more.
  virtual void OnTypeNamed() { OnTypeChange(); }
  /// False keeps the dialog open.
  virtual bool OnFileNameOK(const std::vector<std::string>&) { return true; }
  /// The user wants no file.
  virtual void OnCancelled() {}

 private:
  std::string completed(const std::string& path) const;
  bool mayBeReplaced(const std::string& path) const;

  For purpose_;
  CWnd* parent_;
  std::vector<std::string> paths_;
  std::vector<std::string> chosen_;
};
