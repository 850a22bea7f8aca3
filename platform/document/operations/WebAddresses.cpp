#include "document/operations/WebAddresses.h"

#include "document/Log.h"
#include "document/NumberedProperties.h"
#include "document/TransactionTable.h"

Result LogUrlUpdate(const document::Subject& objects, URLINFO address) {
  IDrawUrlUpdateData data{.address = std::move(address)};
  return document::log(objects, 259, data);
}

Result LogUrlBookmark(const document::Subject& object, std::string bookmark) {
  IDrawUrlUpdateData data{.what = IDrawUrlUpdateData::What::bookmark,
                          .bookmark = std::move(bookmark)};
  return document::log(object, 259, data);
}

namespace document {

URLINFO webAddressOf(const Node& node) {
  URLINFO info{propertyOf<std::string>(node, webAddressProperty)};
  if (info.address.empty()) return info;
  if (const auto* const region = findProperty<std::int64_t>(node, webRegionProperty))
    info.region = URLINFO::Region(std::clamp<std::int64_t>(*region, 0, 2));
  return info;
}

std::string bookmarkOf(const Node& node) {
  return propertyOf<std::string>(node, anchorNameProperty);
}

Result operations::updateAddresses(Work& work, IDrawUrlUpdateData& data) {
  for (const NodeId id : work.nodes) {
    work.draft.changeDetails(id, [&](Details& details) {
      if (data.what == IDrawUrlUpdateData::What::bookmark)
        return setTextProperty(details, anchorNameProperty, data.bookmark);
      setTextProperty(details, webAddressProperty, data.address.address);
      if (data.address.address.empty() || data.address.region == URLINFO::Region::none) {
        details.properties.erase(webRegionProperty);
      } else {
        details.properties[webRegionProperty] = std::int64_t(data.address.region);
      }
    });
  }
  return {};
}

}  // namespace document
