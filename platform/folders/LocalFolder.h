// A folder on a disc of this machine, or one that looks like it.
#pragma once

#include "folders/Folder.h"

namespace folders {

class LocalFolder : public Folder {
 public:
  explicit LocalFolder(std::filesystem::path path);

  std::string address() const override { return path_.string(); }
  std::string name() const override;
  std::string icon() const override;
  std::string parent() const override;

  Result list(const Take& take, Progress& progress) const override;
  std::string wayToFill() const override;
  Subscription watch(std::function<void()> changed) const override;
  std::filesystem::path pathOf(const Item& item) const override { return item.address; }

  Outcome<Item> rename(const Item& item, const std::string& name) const override;
  /// That of the desktop.
  bool hasTrash() const override { return true; }
  Result remove(const std::vector<Item>& items, Progress& progress) const override;
  Result removeForGood(const std::vector<Item>& items, Progress& progress) const override;
  bool takesFiles() const override;
  Outcome<Item> makeFolder() const override;
  Result put(const std::vector<std::filesystem::path>& files, bool moves,
             Progress& progress) const override;
  /// The same, and tells of each that has arrived where it is now.
  using Arrived =
      std::function<void(const std::filesystem::path& from, const std::filesystem::path& to)>;
  Result put(const std::vector<std::filesystem::path>& files, bool moves, Progress& progress,
             const Arrived& arrived) const;

 private:
  std::filesystem::path path_;
};

/// None when nothing is there.
std::optional<Item> itemAt(const std::filesystem::path& path);

/// Whether each look at it has to go over a network.
bool isOnOtherMachine(const std::filesystem::path& path);

/// Calls back in this thread when something directly in the folder has come, gone or got another
/// name: once for many at a time. Null when the folder cannot be watched.
Subscription watchFolder(const std::filesystem::path& path, std::function<void()> changed);

}  // namespace folders
