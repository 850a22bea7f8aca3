// The sites that the user visits, each in a small file of its own.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "base/Result.h"

namespace sites {

struct SiteLink {
  /// As in "ftp.example.org" or "ftp.example.org:2121".
  std::string host;
  bool isAnonymous = true;
  /// It goes when the program ends, unless the user keeps it.
  bool isTemporary = true;

  friend bool operator==(const SiteLink&, const SiteLink&) = default;
};

/// The server in what the user types, such as "ftp://ftp.example.org/parts"; empty for what names
/// none.
std::string hostOf(const std::string& address);

std::filesystem::path linksFolder();
std::filesystem::path linkNamed(const std::string& name);
/// Where the link to a site lies, whatever the user calls it, or would lie.
std::filesystem::path linkPathOf(const std::string& host);
bool IsLinkFile(const std::filesystem::path& file);
/// None for what is no link to a site.
std::optional<SiteLink> ReadLinkFile(const std::filesystem::path& file);
/// Whether this program has been there.
bool isVisited(const std::filesystem::path& file);
Result WriteLinkFile(const std::filesystem::path& file, const SiteLink& link);
/// Of this program; those that others still use stay.
void PurgeTemporaryLinks();
/// Sites that the user has just named. One that can't be reached is nothing to come back to.
void expectSite(const std::string& host);
void siteWasReached(const std::string& host, bool isReached);

}  // namespace sites
