// Where a drawing points outside itself: addresses of objects and texts, pictures that follow
// files, symbols of libraries.
#pragma once

#include <string>
#include <vector>

#include "document/Version.h"

namespace links {

enum class LinkKind { web, ftp, mail, picture, file, bookmark, embeddedFile, symbol };

enum class LinkState {
  broken,
  /// There, but not as the drawing knows it.
  changed,
  checking,
  valid,
  unchecked,
  /// The way to its server was closed, so that nobody knows.
  notReached
};

struct Link {
  LinkKind kind = LinkKind::web;
  /// The file, or the address as it was written.
  std::string target;
  /// What a list shows.
  std::string name;

  friend bool operator==(const Link&, const Link&) = default;
};

/// By its scheme; without one it leads into the web. What has none and is no name of a server is
/// taken for an address all the same.
Link ClassifyAddress(const std::string& address);
/// As a browser wants it: with a scheme, and otherwise untouched.
std::string fullAddress(const Link& link);
/// The path of an address that begins with "file:".
std::string fileOf(const Link& link);

/// What the user reads of a file that is gone.
std::string missingText(const std::string& file);

/// Each address once.
std::vector<Link> linksOf(const document::Node& node);

}  // namespace links
