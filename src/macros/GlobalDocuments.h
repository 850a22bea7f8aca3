// Macros for all drawings: the files that hold them, and the list of those that are open.
#pragma once

#include <filesystem>

#include "macros/MacroFile.h"
#include "module/macros/HostedProject.h"

/// That of the program, which may be shared by many users, and that of the user.
std::filesystem::path GetGlobalMacroFolder();
std::filesystem::path GetUserGlobalMacroFolder();

class coVGGlobalDocument : public macros::HostedProject {
 public:
  /// Whatever does not open stays as it is on the disk.
  static Outcome<std::unique_ptr<coVGGlobalDocument>> Open(WVBAApp& host,
                                                           const std::filesystem::path& path);
  /// An empty one. Its file is written with the first change.
  static std::unique_ptr<coVGGlobalDocument> CreateNew(WVBAApp& host,
                                                       const std::filesystem::path& path);

  /// Where the file that was opened can't be written, changes go elsewhere.
  void SetFilePath(std::filesystem::path path);
  const std::filesystem::path& GetFullName() const { return path_; }
  const std::string& GetProjectName() const { return content().name; }

  Result SaveToFile();
  /// Tells the user when changes can't be written, and offers another place. False when he wants to
  /// stay.
  bool Close();

  std::string title() const override;
  /// What was changed is in the file already, or the user knows that it can't be written.
  bool save() override { return !isModified_; }
  bool isLocked() const override { return file_.isReadOnly || isWriteProtected_; }
  /// Who hears the events of the program through this project.
  IDispatch& source() const { return *source_; }

 protected:
  bool keep() override;
  void renamed(const std::string& before, const std::string& now) override;
  ComPtr<IDispatch> self() override { return source_; }
  const char* handlers() const override { return "Application"; }
  bool isInstalled() const override;

 private:
  coVGGlobalDocument(WVBAApp& host, std::filesystem::path path, macros::MacroFile file);

  /// What other runs of the program have written into the file meanwhile is not lost.
  void joinOthers();

  std::filesystem::path path_;
  std::filesystem::path openedFrom_;
  macros::MacroFile file_;  // without its project
  /// As this run of the program has last read or written its file. Nothing for one that the user
  /// has it replace.
  std::optional<std::vector<macros::StoredModule>> there_;
  bool isWriteProtected_ = false;
  bool isModified_ = false;
  ComPtr<IDispatch> source_;
};

class GlobalDocumentList {
 public:
  explicit GlobalDocumentList(WVBAApp& host) : host_(host) {}

  /// Whether the user has files of his own, or one that came with the program hears its events.
  static bool areNeededAtStart();
  /// The user's main file, or the one that all share, then those of the folders.
  void LoadGlobalMacroFiles();

  /// Null when it can't be opened; the reason is left in `why`.
  coVGGlobalDocument* Open(const std::filesystem::path& path, Result& why);
  coVGGlobalDocument* add(std::unique_ptr<coVGGlobalDocument> document);
  /// False when its changes can't be written and the user wants it to stay.
  bool Close(coVGGlobalDocument& document);
  bool CloseAll();

  /// By that of the project; the first one that has it.
  coVGGlobalDocument* findProject(std::string_view name) const;
  /// By what commands call it: others of the same name are told by their files.
  coVGGlobalDocument* findCalled(std::string_view name) const;
  std::string callNameOf(const coVGGlobalDocument& document) const;
  const std::vector<std::unique_ptr<coVGGlobalDocument>>& all() const { return documents_; }

 private:
  void openMain();
  void openFolder(const std::filesystem::path& folder);

  WVBAApp& host_;
  std::vector<std::unique_ptr<coVGGlobalDocument>> documents_;
  bool isLoaded_ = false;
};
