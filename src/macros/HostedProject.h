// A project of macros in the program: its text, whether it may run, and what was compiled from it.
#pragma once

#include <memory>

#include "macros/MacroList.h"
#include "macros/Project.h"
#include "macros/StoredProject.h"

class WVBAApp;

namespace macros {

class HostedProject {
 public:
  HostedProject(WVBAApp& host, StoredProject content);
  virtual ~HostedProject();
  HostedProject(const HostedProject&) = delete;

  /// Never used again for another project.
  std::size_t number() const { return number_; }
  /// Tells where the macros are kept, for lists.
  virtual std::string title() const = 0;
  /// It can be read, but not changed.
  virtual bool isLocked() const { return false; }

  const StoredProject& content() const { return content_; }
  void change(std::vector<StoredModule> modules);
  void rename(std::string name);
  /// Writes the file that the macros stand in; the user is told of a failure.
  virtual bool save() = 0;

  /// Without a question: whether the macros may run as things are.
  bool isOn();
  /// Asks the user where the settings say so. Without his consent he has been told why they stay
  /// off.
  bool needPermission();
  /// After the settings have changed.
  void decideAnew();

  /// The first fault, if there is any; what has none runs all the same. One that is off is not
  /// looked at.
  std::optional<Fault> compile();
  /// None while the project is off.
  std::vector<Macro> macros();
  Project::Outcome run(const std::string& module, const std::string& procedure,
                       std::vector<VARIANT> arguments = {});
  /// Compiles what waits for events, so that it hears them.
  void listen();

 protected:
  /// The text is another one. False while the old one still stands in the project's file.
  virtual bool keep() = 0;
  /// Of a module, told with a full stop behind it, or of a macro only the name is another one.
  virtual void renamed(const std::string& /*before*/, const std::string& /*now*/) {}
  /// Another run of the program has written macros into the same file. Strange ones wait for the
  /// user's consent.
  void join(std::vector<StoredModule> modules, bool areKnown);
  /// What the code of the document's module stands for, and how its handlers begin.
  virtual ComPtr<IDispatch> self() = 0;
  virtual const char* handlers() const = 0;
  /// Came with the program.
  virtual bool isInstalled() const { return false; }
  /// A macro opens the drawing right now: it runs only what is known, and nobody is asked.
  virtual bool isOpenedByMacro() const { return false; }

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
  std::optional<Fault> fault_;
  const std::size_t number_;
};

/// Whether its document's module has any code.
bool hearsEvents(const StoredProject& project);

/// With a module of the given name for the document itself, also where nothing stands in it yet.
StoredProject withDocumentModule(StoredProject project, const char* name);

}  // namespace macros
