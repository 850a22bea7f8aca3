// Parts of the program around the drawings: its main window, the clipboard, the fonts and the files
// that were open last.
#pragma once

#include "module/automation/Bound.h"

class coVGPeer;

/// 1 normal, 2 minimised, 3 maximised; 9 restores.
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
  int state() const;
  void setState(int state);
  int clientWidth() const;
  int clientHeight() const;
  /// Numbers of windows mean nothing outside of the program: whether there is one.
  int handle() const;
};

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

/// By its place in the list, from 0 on.
class coVGRecentFile : public com::Object {
 public:
  explicit coVGRecentFile(std::size_t place) : Object(type()), place_(place) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  void remove();
  ComPtr<IDispatch> open();
  int index() const { return int(place_) + 1; }
  std::string name() const;
  void setName(const std::string& name);
  std::string folder() const;
  void setFolder(const std::string& folder);
  std::string fullName() const;
  void setFullName(const std::string& path);

 private:
  std::size_t place_;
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
