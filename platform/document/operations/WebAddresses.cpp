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

namespace {

std::string textOf(const Node& node, int number) {
  if (!node.details) return {};
  const auto found = node.details->properties.find(number);
  const auto* const text =
      found == node.details->properties.end() ? nullptr : std::get_if<std::string>(&found->second);
  return text ? *text : std::string();
}

void set(Details& details, int number, const std::string& text) {
  if (text.empty()) {
    details.properties.erase(number);
  } else {
    details.properties[number] = text;
  }
}

}  // namespace

URLINFO webAddressOf(const Node& node) {
  URLINFO info{textOf(node, webAddressProperty)};
  if (info.address.empty()) return info;
  const auto found = node.details->properties.find(webRegionProperty);
  if (found != node.details->properties.end()) {
    if (const auto* const region = std::get_if<std::int64_t>(&found->second))
      info.region = URLINFO::Region(std::clamp<std::int64_t>(*region, 0, 2));
  }
  return info;
}

std::string bookmarkOf(const Node& node) {
  return textOf(node, anchorNameProperty);
}

Result operations::updateAddresses(Work& work, IDrawUrlUpdateData& data) {
  for (const NodeId id : work.nodes) {
    work.draft.changeDetails(id, [&](Details& details) {
      if (data.what == IDrawUrlUpdateData::What::bookmark)
        return set(details, anchorNameProperty, data.bookmark);
      set(details, webAddressProperty, data.address.address);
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
