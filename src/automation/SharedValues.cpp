#include "module/automation/SharedValues.h"

#include <pwd.h>
#include <unistd.h>

#include "com/SafeArray.h"
#include "document/DocumentData.h"
#include "document/PageData.h"
#include "document/Paper.h"
#include "module/app/WVGApp.h"
#include "module/docview/PageCommands.h"
#include "module/docview/WVGDoc.h"

namespace {

constexpr GUID family = "{A2524F00-50C1-11D3-8EA3-0090271BECDD}"_guid;
constexpr std::int32_t technicalProduct = 2;

std::optional<SharedValue> valueOf(GUID id) {
  const std::uint32_t number = id.data1 & 0xFF;
  id.data1 &= ~0xFFu;
  return id == family ? std::optional(SharedValue(number)) : std::nullopt;
}

VARIANT numbers(std::vector<VARIANT> row) {
  return SAFEARRAY(std::move(row), VT_I4);
}

std::string userName() {
  const passwd* const user = ::getpwuid(::getuid());
  return user && *user->pw_name ? user->pw_name : g_pVGApp->GetDefaultDocPrefs().GetUserName();
}

/// Both of a spread.
VARIANT pagesInSight(const WVGDoc& document) {
  const Spread spread = currentSpread(document);
  std::vector<VARIANT> pages;
  for (std::int32_t page = spread.first; page <= spread.last; ++page) pages.push_back(page - 1);
  return numbers(std::move(pages));
}

/// Objects and groups, with what is in them; nothing of the desktop, which all pages share.
std::int32_t objectsIn(const document::Version& version, const document::Node& parent) {
  std::int32_t count = 0;
  version.forEachChild(parent, [&](const document::Node& child) {
    using document::TreeNodeType;
    if (child.pathType == document::PathType::desktopLayer) return;
    count +=
        child.treeNodeType == TreeNodeType::object || child.treeNodeType == TreeNodeType::group;
    count += objectsIn(version, child);
  });
  return count;
}

/// Of each page, by a function of its place and its node.
template <class Make>
VARIANT forPages(const document::Version& version, Make make, VARTYPE type = VT_VARIANT) {
  std::vector<VARIANT> row;
  for (const document::Node* const page : version.pages())
    row.push_back(make(std::int32_t(row.size()), *page));
  return SAFEARRAY(std::move(row), type);
}

}  // namespace

GUID identityOf(SharedValue value) {
  GUID id = family;
  id.data1 |= std::uint32_t(value);
  return id;
}

std::optional<VARIANT> sharedByProgram(const GUID& id) {
  const auto value = valueOf(id);
  if (!value) return std::nullopt;
  const ProductEntry product = g_pVGApp->GetRegistryInfo();
  switch (*value) {
    case SharedValue::productClass:
      return technicalProduct;
    case SharedValue::settingsKey:
      return product.key;
    case SharedValue::executable:
      return SAFEARRAY({product.executable, std::int32_t(1)});
    case SharedValue::productName:
      return product.name;
    case SharedValue::filePattern:
      return product.filter;
    case SharedValue::mitreLimit:
      return std::int32_t(g_pVGApp->GetAppPrefs().GetMiterLimit());
    case SharedValue::version:
      return product.version;
    default:
      return std::nullopt;
  }
}

std::optional<VARIANT> sharedByDrawing(WVGDoc& document, const GUID& id) {
  const auto value = valueOf(id);
  if (!value) return std::nullopt;
  const document::Version& version = document.version();
  const WPrefsDoc& preferences = version.preferences();
  const auto pages = version.pages();
  const auto current = std::int32_t(
      std::ranges::find(pages, version.data().activePage, &document::Node::id) - pages.begin());
  const auto sizeOf = [](const document::Node& page) {
    return numbers({page.details->page->width, page.details->page->height});
  };
  switch (*value) {
    case SharedValue::title:
      return document.GetTitle();
    case SharedValue::paperSize:
      return sizeOf(*pages[std::size_t(current)]);
    case SharedValue::pageCount:
      return std::int32_t(pages.size());
    case SharedValue::currentPage:
      return current + 1;
    case SharedValue::pageLabels:
      return forPages(
          version,
          [&document](std::int32_t place, const document::Node& page) -> VARIANT {
            return page.details->name.empty()
                       ? document.pageName(place)
                       : std::to_string(place + 1) + ": " + page.details->name;
          },
          VT_BSTR);
    case SharedValue::paperSizes:
      return forPages(version,
                      [&](std::int32_t, const document::Node& page) { return sizeOf(page); });
    case SharedValue::author:
      return document.summary().author.empty() ? userName() : document.summary().author;
    case SharedValue::keywords:
      return document.summary().keywords;
    case SharedValue::subject:
      return document.summary().subject;
    case SharedValue::shownPages:
      return pagesInSight(document);
    case SharedValue::rulerUnit:
      return std::int32_t(preferences.GetXRulerUnits());
    case SharedValue::origin:
      return numbers({zeroOf(version).x, zeroOf(version).y});
    case SharedValue::pageLayout:
      return std::uint16_t(preferences.GetPageLayout());
    case SharedValue::bleed:
      return std::int32_t(preferences.GetBleed());
    case SharedValue::objectCounts:
      return forPages(version, [&](std::int32_t place, const document::Node& page) -> VARIANT {
        return SAFEARRAY({place + 1, false, objectsIn(version, page)});
      });
    default:
      return std::nullopt;
  }
}
