// The user's workspaces: what menus and bars hold, and where panels stand.
#pragma once

#include "com/Automation.h"

class coVGPeer;
class coVGWorkspaces;

class coVGWorkspace : public com::Object {
 public:
  explicit coVGWorkspace(std::string name) : Object(type()), name_(std::move(name)) {}
  static const com::Class& type();
  /// Gone when its folder is.
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGWorkspaces> parent() const;
  std::string name() const { return name_; }
  /// Workspaces have none but their names.
  std::string description() const { return {}; }
  bool isDefault() const;
  bool isActive() const;
  void activate();

 private:
  std::string name_;
};

class coVGWorkspaces : public com::Object {
 public:
  coVGWorkspaces() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  /// By name, or by place from 1 on.
  ComPtr<coVGWorkspace> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
};
