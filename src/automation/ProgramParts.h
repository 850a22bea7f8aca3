// Parts of the program around the drawings: its main window, the clipboard, the fonts and the files
// that were open last.
#pragma once

#include "module/automation/Bound.h"
#include "module/automation/DrawingChoices.h"

class COleDataObject;
class CWnd;
class coVGPeer;

kvtWindowState stateOf(const CWnd& window);
/// Other numbers change nothing.
void setStateOf(CWnd& window, kvtWindowState state);

class coVGAppWindow : public com::Object {
 public:
  coVGAppWindow() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  void activate();
  bool isActive() const;
  std::string caption() const;
  void setCaption(const std::string& caption);
  template <auto which>
  int side() const;
  template <auto which>
  void setSide(int value);
  kvtWindowState state() const;
  void setState(kvtWindowState state);
  int clientWidth() const;
  int clientHeight() const;
  /// 0 when there is none. Numbers of windows mean nothing outside of the program.
  int handle() const;
};

/// What lies on the clipboard under a name that macros have always used, or under its own; empty
/// for nothing.
std::string clipboardFormat(const COleDataObject& offered, std::string_view name);

class coVGClipboard : public com::Object {
 public:
  coVGClipboard() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  bool isValid() const;
  bool isEmpty() const;
  void clear();
  bool holds(const std::string& format) const;
};

class coVGFontList : public com::Object {
 public:
  coVGFontList() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  std::string item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const;
};

class coVGRecentFiles;

/// By its path, whatever its place in the list.
class coVGRecentFile : public com::Object {
 public:
  explicit coVGRecentFile(std::string path) : Object(type()), path_(std::move(path)) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGRecentFiles> parent() const;
  void remove();
  ComPtr<IDispatch> open();
  int index() const;
  std::string name() const;
  void setName(const std::string& name);
  std::string folder() const;
  void setFolder(const std::string& folder);
  std::string fullName() const { return path_; }
  void setFullName(const std::string& path);

 private:
  std::string path_;
};

class coVGRecentFiles : public com::Object {
 public:
  coVGRecentFiles() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGRecentFile> add(const std::string& name, const std::string& folder);
  ComPtr<coVGRecentFile> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  int most() const;
};
