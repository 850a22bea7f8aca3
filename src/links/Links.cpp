#include "module/links/Links.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/EmbeddedFiles.h"
#include "document/TextFrames.h"
#include "document/operations/Symbols.h"
#include "document/operations/WebAddresses.h"
#include "names/texts/links.h"
#include "names/texts/web.h"

namespace links {

namespace {

using document::Node;

constexpr std::pair<std::string_view, LinkKind> schemes[] = {
    {"http", LinkKind::web}, {"https", LinkKind::web}, {"ftp", LinkKind::ftp},
    {"ftps", LinkKind::ftp}, {"sftp", LinkKind::ftp},  {"mailto", LinkKind::mail},
    {"file", LinkKind::file}};

void addTextLinks(const Node& text, std::vector<Link>& links) {
  // All frames show the same story.
  if (text.details->frame != 0) return;
  const text::Story& story = *text.details->story;
  for (int i = 0; i < story.paragraphCount(); ++i) {
    for (const text::Run& run : story.paragraph(i).runs) {
      if (run.format->link.empty()) continue;
      const Link link = ClassifyAddress(run.format->link);
      if (std::ranges::count(links, link) == 0) links.push_back(link);
    }
  }
}

}  // namespace

Link ClassifyAddress(const std::string& address) {
  const std::string target(trimmed(address));
  Link link{.target = target, .name = target};
  if (target.starts_with(document::bookmarkSign)) {
    link.kind = LinkKind::bookmark;
    if (const auto page = document::pageIn(target))
      link.name = filled(loadString(texts::htmlLinkedPage), {std::to_string(*page)});
    if (target == document::lostPage) link.name = loadString(texts::htmlLostPage);
    return link;
  }
  const std::string scheme = document::schemeOf(target);
  const auto known =
      std::ranges::find(schemes, scheme, &std::pair<std::string_view, LinkKind>::first);
  if (known != std::end(schemes)) {
    link.kind = known->second;
  } else if (document::fullAddress(target).starts_with("ftp")) {
    link.kind = LinkKind::ftp;
  }
  // The icon tells the scheme, and the list is sorted by what comes after it.
  if (known != std::end(schemes) && link.kind != LinkKind::file) {
    const std::size_t name = target.find_first_not_of('/', scheme.size() + 1);
    if (name != std::string::npos) link.name = target.substr(name);
  }
  return link;
}

std::string fullAddress(const Link& link) {
  return document::fullAddress(link.target);
}

std::string fileOf(const Link& link) {
  if (link.kind != LinkKind::file) return link.target;
  std::string_view rest = std::string_view(link.target).substr(link.target.find(':') + 1);
  // Two slashes come before the name of a computer, which is this one or empty.
  if (rest.starts_with("//")) rest.remove_prefix(std::min(rest.find('/', 2), rest.size()));
  std::string path;
  for (std::size_t i = 0; i < rest.size(); ++i) {
    unsigned code = 0;
    const bool isCode = rest[i] == '%' && i + 2 < rest.size() &&
                        std::from_chars(rest.data() + i + 1, rest.data() + i + 3, code, 16).ptr ==
                            rest.data() + i + 3;
    path += isCode ? char(code) : rest[i];
    if (isCode) i += 2;
  }
  return path;
}

std::string missingText(const std::string& file) {
  const std::filesystem::path path = std::filesystem::absolute(file);
  return filled(loadString(texts::linksMissing),
                {path.filename().string(), path.parent_path().string()});
}

std::vector<Link> linksOf(const Node& node) {
  std::vector<Link> links;
  if (!node.details) return links;
  if (document::isText(node)) addTextLinks(node, links);
  if (const auto picture = document::pictureLinkOf(node)) {
    links.push_back({LinkKind::picture, picture->file,
                     std::filesystem::path(picture->file).filename().string()});
  }
  if (node.pathType == document::PathType::embedded) {
    if (const auto file = document::fileLinkOf(node))
      links.push_back({LinkKind::embeddedFile, file->file, document::embeddedName(node)});
  }
  if (node.parent == document::symbolRoot) {
    const std::string library = document::propertiesOf(node).link;
    if (!library.empty()) links.push_back({LinkKind::symbol, library, node.name()});
  }
  if (const URLINFO url = document::webAddressOf(node); !url.address.empty()) {
    const Link link = ClassifyAddress(url.address);
    if (std::ranges::count(links, link) == 0) links.push_back(link);
  }
  return links;
}

}  // namespace links
