// How macros and plug-ins add commands of their own, and hear when the user chooses them.
#pragma once

#include "com/Automation.h"
#include "com/Events.h"

class coVGPeer;

class coVGAddinHook;
/// They belong to those who asked for them.
using AddinHooks = std::vector<coVGAddinHook*>;

/// Takes its command along when nobody holds it any more.
class coVGAddinHook : public com::Object {
 public:
  explicit coVGAddinHook(const std::shared_ptr<AddinHooks>& all) : Object(type()), all_(all) {}
  ~coVGAddinHook() override;
  static const com::Class& type();
  com::WEventSinkList* events() override { return &events_; }

  ComPtr<coVGPeer> application() const;
  /// What it does not hear: 1 of drawings that close, 2 of those that open, 4 its command.
  int flags() const { return flags_; }
  void setFlags(int flags) { flags_ = flags; }
  int command() const { return command_; }
  void setCommand(int command) { command_ = command; }

 private:
  /// Gone before it when the program ends.
  const std::weak_ptr<AddinHooks> all_;
  com::WEventSinkList events_;
  int flags_ = 0;
  int command_ = 0;
};

class coVGAddins : public com::Object {
 public:
  /// Hears the events of the program.
  explicit coVGAddins(com::WEventSinkList& program);
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGAddinHook> add(int flags, const std::string& name);
  void remove(ComPtr<coVGAddinHook> hook) { std::erase(*hooks_, hook.get()); }
  void removeAll() { hooks_->clear(); }

 private:
  class Ear;
  const std::shared_ptr<AddinHooks> hooks_ = std::make_shared<AddinHooks>();
};
