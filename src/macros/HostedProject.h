// A project of macros in the program: its text, whether it may run, and what was compiled from it.
#pragma once

#include <memory>

#include "macros/Project.h"
#include "macros/StoredProject.h"

class WVBAApp;

namespace macros {

class HostedProject {
 public:
  HostedProject(WVBAApp& host, StoredProject content);
  virtual ~HostedProject();
  HostedProject(const HostedProject&) = delete;

  /// Tells where the macros are kept, for lists.
  virtual std::string title() const = 0;
  /// It can be read, but not changed.
  virtual bool isLocked() const { return false; }

  const StoredProject& content() const { return content_; }
  void change(std::vector<StoredModule> modules);
  void rename(std::string name);

  /// Without a question: whether the macros may run as things are.
  bool isOn();
  /// Asks the user where the settings say so. Without his consent he has been told why they stay
  /// off.
  bool needPermission();
  /// After the settings have changed.
  void decideAnew();

  /// What keeps the project from running, if anything does. One that is off is not looked at.
  std::optional<Fault> compile();
  /// None while the project is off or has a fault.
  std::vector<Project::Macro> macros();
  Project::Outcome run(const std::string& module, const std::string& procedure,
                       std::vector<VARIANT> arguments = {});
  /// Compiles what waits for events, so that it hears them.
  void listen();

 protected:
  /// The text is another one.
  virtual void keep() = 0;
  /// What the code of the document's module stands for, and how its handlers begin.
  virtual ComPtr<IDispatch> self() = 0;
  virtual const char* handlers() const = 0;
  /// Came with the program.
  virtual bool isInstalled() const { return false; }

  void replaceContent(StoredProject content);
  /// This state is in a file that may come back.
  void staysKnown() { known_.clear(); }
  WVBAApp& host() const { return host_; }

 private:
  enum class Permission { undecided, on, off };

  WVBAApp& host_;
  StoredProject content_;
  Permission permission_ = Permission::undecided;
  std::string known_;
  std::unique_ptr<Project> compiled_;
  bool isCompiled_ = false;
};

/// With a module of the given name for the document itself, also where nothing stands in it yet.
StoredProject withDocumentModule(StoredProject project, const char* name);

}  // namespace macros
