// A catalogue of pictures on a web server, as folders that can be browsed. Its address begins with
// "webcat:".
#pragma once

#include "base/IniFile.h"
#include "folders/Folder.h"

namespace webcatalogue {

/// From now on such addresses can be opened, and those of catalogues as one types them.
void addToFolders();

/// The address of the catalogue with that name among the settings, as in "Images=Title,http://...";
/// empty without one.
std::string MakeWebCatalogRoot(const IniFile& profile, std::string_view key);
/// The same for a file whose first line is the title and whose second the address of a catalogue.
std::string rootFrom(const std::filesystem::path& catalogueFile);
/// Puts the catalogue in which a folder lies among the settings. False for other folders.
bool KeepWebCatalogRoot(IniFile& profile, std::string_view key, const std::string& address);

class WebCatalogue : public folders::Folder {
 public:
  /// Null for an address that is none.
  static folders::FolderPtr open(const std::string& address);

  std::string address() const override { return address_; }
  std::string name() const override;
  std::string icon() const override { return "folder-cloud"; }
  std::string parent() const override;
  /// That of the folder on the server.
  std::string shownAddress() const override { return base_; }
  bool beginsWithLargest(std::optional<std::size_t> detail) const override { return !detail; }

  Result list(const Take& take, Progress& progress) const override;
  /// The file takes its place when all of it has arrived.
  Result fetchTo(const folders::Item& item, const std::filesystem::path& path,
                 Progress& progress) const;
  Outcome<folders::LocalFile> fetch(const folders::Item& item, Progress& progress) const override;
  Outcome<folders::LocalFile> fetchPreview(const folders::Item& item,
                                           Progress& progress) const override;

 private:
  explicit WebCatalogue(std::string address);

  std::string address_;
  /// On the server, with a slash at its end.
  std::string base_;
};

}  // namespace webcatalogue
