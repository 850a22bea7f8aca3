// Places of a drawing to which its own links lead. Links name a page by its number and an object by
// its bookmark; they go on leading there when pages come, go and move, and bookmarks get new names.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "document/Draft.h"

namespace document {

/// Gives the links of all objects and letters that a version has the address that `now` says for
/// theirs.
void renewAddresses(Draft& draft, const Version& of,
                    const std::function<std::string(const std::string& address)>& now);

/// For all pages that have another number than before. What led to one that is gone leads nowhere.
void followPages(Draft& draft, const Version& before);

/// For copies of what a drawing had before: pages and bookmarks may have changed since.
void followPlaces(Draft& draft, const std::vector<NodeId>& copies, const Version& before);

/// For objects that have come with some pages of another drawing, where all pages became `pages`
/// here: noNode for those that stayed away.
void leadToPages(Draft& draft, const std::vector<NodeId>& objects,
                 const std::vector<NodeId>& pages);

/// For objects that were copied with their pages: what led from one of these to another does so
/// among the copies, which `copyOf` tells for each.
void leadToCopies(Draft& draft, const std::vector<NodeId>& copies,
                  const std::map<NodeId, NodeId>& copyOf);

/// For objects that have come while others had their bookmarks already: links go on leading to
/// these. What leads to one of the objects from among them does so, too, by a new name.
void tellApart(Draft& draft, const std::vector<NodeId>& come, const Version& before);

/// A bookmark leads to one object: copies, and all that lies in them, leave it to the original.
void forgetBookmarks(Draft& draft, const std::vector<NodeId>& copies);

}  // namespace document
