// The sizes of paper by name: those that everybody has, then the user's own. Each of these is a
// file of its own, called like the size.
#pragma once

#include <filesystem>
#include <vector>

#include "base/Folders.h"
#include "base/Result.h"
#include "document/PaperTypes.h"

class WPaperTypeMgr {
 public:
  using PaperType = document::PaperType;

  explicit WPaperTypeMgr(std::filesystem::path folder = folders::userData() / "PaperTypes");
  /// The program's own.
  static WPaperTypeMgr& instance();

  const std::vector<PaperType>& types() const { return types_; }
  /// Files that cannot be read.
  const std::vector<std::string>& damaged() const { return damaged_; }
  bool isOwn(const PaperType& type) const { return type.number == 0; }
  /// The place of a name among all; none for one that is free.
  std::optional<std::size_t> find(const std::string& name) const;

  /// In place of one of the user's own that has the name.
  Result AddUserType(const PaperType& type);
  Result RemoveUserType(const std::string& name);
  /// Nothing is lost when that fails.
  Result RenameUserType(const std::string& name, const std::string& to);

  /// A name must do for a file.
  static Result checkName(const std::string& name);

 private:
  void Load();
  std::filesystem::path fileOf(const std::string& name) const;

  std::filesystem::path folder_;
  std::vector<PaperType> types_;
  std::vector<std::string> damaged_;
};
