/*
 * Keeps the link of an object in properties of its node, reads it back as one URLINFO, and works
 * out from the written text what an address leads to. The two Log functions fill a request, and
 * `updateAddresses` carries one out on the nodes and their key frames. The functions for text
 * build on each other: `addressBeside` tells files from servers and leaves servers to
 * `fullAddress`, which asks `schemeOf` whether something must be put in front. Addresses are
 * stored as they were given and completed only for who asks.
 */
#include "document/operations/WebAddresses.h"

#include <algorithm>
#include <charconv>

#include "base/Text.h"
#include "colour/ColourText.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/NumberedProperties.h"
#include "document/TransactionTable.h"

Result LogUrlUpdate(const document::Subject& objects, const Each<URLINFO>& each) {
  IDrawUrlUpdateData data{.address = each};
  return document::log(objects, document::Operation::linkAddress, data);
}

// Only `what` tells the two requests apart. With alternativeText the address part stays at its
// default, and the link of the objects isn't touched.
Result LogUrlAltName(const document::Subject& objects, std::string alternativeText) {
  IDrawUrlUpdateData data{.what = IDrawUrlUpdateData::What::alternativeText,
                          .alternativeText = std::move(alternativeText)};
  return document::log(objects, document::Operation::linkAddress, data);
}

namespace document {

namespace {

constexpr std::string_view pageSign = "#_PAGE";

}  // namespace

URLINFO webAddressOf(const Node& node) {
  URLINFO info{.address = propertyOf<std::string>(node, webAddressProperty)};
  // The stored number is brought into 0 to 2 before the cast, so that a 7 becomes `shape` and not
  // a value that the enum doesn't name.
  if (const auto* const region = findProperty<std::int64_t>(node, webRegionProperty))
    info.region = URLINFO::Region(std::clamp<std::int64_t>(*region, 0, 2));
  // Without an address the colours keep their defaults, whatever the node holds. The region is
  // read even then.
  if (info.address.empty()) return info;
  info.foreground = colour::fromText(propertyOf<std::string>(node, foregroundProperty));
  info.background = colour::fromText(propertyOf<std::string>(node, backgroundProperty));
  return info;
}

// A node's own address comes first, then that of its original, asked in the same way. Where no
// original is found, `shapeMeantBy` has the last word.
const Node& linkedBy(const Version& version, const Node& node) {
  if (!webAddressOf(node).address.empty()) return node;
  const Node* const original = version.find(originalOf(version, node.id));
  return original ? linkedBy(version, *original) : shapeMeantBy(version, node);
}

std::string schemeOf(const std::string& address) {
  const std::size_t colon = address.find(':');
  if (colon == std::string::npos || colon == 0) return {};
  const std::string_view start = std::string_view(address).substr(0, colon);
  const auto isFit = [](unsigned char sign) {
    return std::isalnum(sign) || sign == '+' || sign == '-' || sign == '.';
  };
  // "example.org:8080" has none.
  const bool isPort = colon + 1 < address.size() && std::isdigit(address[colon + 1]) &&
                      (start.find('.') != std::string_view::npos || start == "localhost");
  // One unfit sign before the colon means that there is no scheme: "example.org/a:b" has a slash
  // there and gives an empty string. "tel:123" gives "tel", since a digit behind the colon makes a
  // port only after a dot or "localhost".
  return std::ranges::all_of(start, isFit) && !isPort ? toLower(start) : std::string();
}

std::string fullAddress(const std::string& address) {
  const std::string target(trimmed(address));
  if (target.empty() || !schemeOf(target).empty()) return target;
  return (startsWithIgnoringCase(target, "ftp.") ? "ftp://" : "http://") + target;
}

std::string addressBeside(const std::string& address) {
  const std::string wanted(trimmed(address));
  // Only what stands before the first slash, question mark or hash decides: "manual.pdf#page=2" is
  // judged by "manual.pdf", and "example.org/a.pdf" by "example.org". Where none of these occurs,
  // `min` turns npos into the whole length.
  const std::size_t end = std::min(wanted.find_first_of("/?#"), wanted.size());
  const std::string first = toLower(wanted.substr(0, end));
  const std::size_t dot = first.rfind('.');
  // "manual.pdf" is a file, "example.org" a server.
  constexpr const char* files[] = {
      "htm",  "html", "php", "asp",  "aspx", "jsp", "cgi",  "pl",  "pdf",  "txt", "csv",
      "xml",  "json", "css", "js",   "zip",  "gz",  "png",  "jpg", "gif",  "svg", "jpeg",
      "webp", "mp3",  "mp4", "webm", "wav",  "ogg", "mov",  "doc", "docx", "xls", "xlsx",
      "ppt",  "pptx", "odt", "ods",  "plx",  "dxf", "step", "stp"};
  // A first part without a dot, or with its last dot at either end, counts as a file or folder:
  // "docs/a", "../a" and "#name" stay as they are. An ending that isn't in the list makes a
  // server.
  const bool isFile = dot == std::string::npos || dot == 0 || dot + 1 == first.size() ||
                      std::ranges::count(files, first.substr(dot + 1)) > 0;
  // A colon outweighs the rest, as in "localhost:8080" or "mailto:" addresses; `fullAddress` then
  // decides whether a scheme is needed.
  const bool isServer = first.find(':') != std::string::npos || !isFile;
  return isServer ? fullAddress(wanted) : wanted;
}

std::string alternativeTextOf(const Node& node) {
  return propertyOf<std::string>(node, alternativeTextProperty);
}

std::string bookmarkOf(const Node& node) {
  return propertyOf<std::string>(node, anchorNameProperty);
}

std::string bookmarkShownBy(const Version& version, const Node& node) {
  // Without time lines the node answers for itself. With them the name is looked up at the main
  // key frame, where `updateAnchorName` puts it.
  if (!version.data().timeLineEnds) return bookmarkOf(node);
  const Node* const original = version.find(originalOf(version, node.id));
  return bookmarkOf(*version.find(mainKeyFrame(version, original ? *original : node)));
}

std::string pageAddress(int page) {
  return std::string(pageSign) + std::to_string(page);
}

std::optional<int> pageIn(std::string_view address) {
  if (!address.starts_with(pageSign)) return {};
  int page = 0;
  const char* const end = address.data() + address.size();
  const auto read = std::from_chars(address.data() + pageSign.size(), end, page);
  // The number must fill the rest of the address and be above 0. "#_PAGE12" gives 12; "#_PAGE12a",
  // a number too large for an int, and `lostPage` with its 0 give nothing.
  return read.ec == std::errc() && read.ptr == end && page > 0 ? std::optional(page) : std::nullopt;
}

Result operations::updateAddresses(Work& work, IDrawUrlUpdateData& data) {
  const bool isText = data.what == IDrawUrlUpdateData::What::alternativeText;
  for (const NodeId id : withKeyFrames(work.version(), work.nodes)) {
    const URLINFO own = webAddressOf(work.node(id));
    const bool isLink = !own.address.empty();
    const auto next = data.address.of(isLink ? &own : nullptr);
    // No answer for an object that has a link takes the link away; for one without a link it
    // leaves everything as it was, the region included.
    const URLINFO to = next || isLink ? next.value_or(URLINFO()) : own;
    // Objects whose link stays the same are left out of the draft. The comparison says nothing
    // about alternative text, so that is written each time.
    if (!isText && to == own) continue;
    work.draft.changeDetails(id, [&](Details& details) {
      if (isText) return setTextProperty(details, alternativeTextProperty, data.alternativeText);
      const bool isAny = !to.address.empty();
      setTextProperty(details, webAddressProperty, to.address);
      // Colours go together with the address, as `webAddressOf` doesn't read them without one.
      setTextProperty(details, foregroundProperty, isAny ? colour::toText(to.foreground) : "");
      setTextProperty(details, backgroundProperty, isAny ? colour::toText(to.background) : "");
      // `none` is stored as a missing property, which `webAddressOf` reads back as `none`.
      if (to.region == URLINFO::Region::none) {
        details.properties.erase(webRegionProperty);
      } else {
        details.properties[webRegionProperty] = std::int64_t(to.region);
      }
    });
  }
  return {};
}

}  // namespace document
