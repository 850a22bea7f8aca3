// A folder on an FTP server, as in "ftp://ftp.example.org/parts".
#pragma once

#include "folders/Folder.h"
#include "transfer/FtpServer.h"

namespace sites {

class SiteFolder : public folders::Folder {
 public:
  /// Null for an address that names no server.
  static folders::FolderPtr open(const std::string& address);
  SiteFolder(std::string host, std::string path) : host_(std::move(host)), path_(std::move(path)) {}

  const std::string& host() const { return host_; }

  std::string address() const override;
  std::string name() const override;
  std::string icon() const override;
  std::string parent() const override;
  Result list(const Take& take, Progress& progress) const override;
  bool beginsWithNewest() const override { return true; }
  /// Tells only of what this program changes there.
  Subscription watch(std::function<void()> changed) const override;

  Outcome<folders::LocalFile> fetch(const folders::Item& item, Progress& progress) const override;
  /// Nobody fetches whole folders only to look at them.
  Outcome<folders::LocalFile> fetchPreview(const folders::Item& item,
                                           Progress& progress) const override;
  /// To a place that the user has chosen. An old file stays until the new one is there whole.
  Result fetchTo(const folders::Item& item, const std::filesystem::path& target,
                 Progress& progress) const;

  /// What lies there keeps its name and stays.
  bool takesFiles() const override { return true; }
  bool makesFolders() const override { return false; }
  Result put(const std::vector<std::filesystem::path>& files, bool moves,
             Progress& progress) const override;

  /// Those of `names` that are taken.
  Outcome<std::vector<std::string>> taken(const std::vector<std::string>& names,
                                          Progress& progress) const;
  /// Of files: under the names that they have here. What has them there already is replaced.
  Result replace(const std::vector<std::filesystem::path>& files, Progress& progress) const;

 private:
  Result speak(Progress& progress,
               const std::function<Result(const transfer::FtpServer&)>& work) const;
  std::string addressOf(const std::string& name) const;
  std::string nameThere(const folders::Item& item) const;

  std::string host_;
  /// Below the folder in which a login begins; empty for that.
  std::string path_;
};

}  // namespace sites
