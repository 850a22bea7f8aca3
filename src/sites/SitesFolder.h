// All sites that the user visits, as links to them.
#pragma once

#include "folders/Folder.h"

namespace sites {

class SitesFolder : public folders::Folder {
 public:
  static constexpr const char* place = "sites:";
  static folders::Item asPlace();

  std::string address() const override { return place; }
  std::string name() const override;
  std::string icon() const override { return "folder-network"; }
  std::string shownAddress() const override { return name(); }
  std::string wayToFill() const override;
  /// The address of a server is enough.
  std::string addressFor(const std::string& typed) const override;
  Result list(const Take& take, Progress& progress) const override;
  Subscription watch(std::function<void()> changed) const override;

  Outcome<folders::Item> rename(const folders::Item& item, const std::string& name) const override;
  bool hasTrash() const override { return true; }
  Result remove(const std::vector<folders::Item>& items, Progress& progress) const override;
};

}  // namespace sites
