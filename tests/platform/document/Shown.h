// What a page shows, to compare it with what it showed before.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <vector>

#include "document/Recipe.h"
#include "document/Version.h"
#include "fills/Stored.h"
#include "styles/StoredStory.h"
#include "text/Layout.h"

namespace drawing {

/// Its shape, its look and its words, whatever its number is and whoever is tied to it.
inline void dumpLook(wire::Writer& out, const document::Node& node) {
  // Moved step by step or at once, things lie in the same place but for the last digits.
  Matrix place = node.transformation;
  constexpr double finest = 1.0 / 1024;
  for (double* const distance : {&place.c, &place.f})
    *distance = std::round(*distance / finest) * finest;
  // A line that was moved lies where one does that was drawn there.
  const bool isOnlyMoved =
      node.path && place.a == 1 && place.b == 0 && place.d == 0 && place.e == 1;
  out.matrix(2, isOnlyMoved ? Matrix() : place);
  if (isOnlyMoved) {
    geometry::Path path = *node.path;
    path.transform(place);
    fills::write(out, 3, path);
  } else if (node.path) {
    fills::write(out, 3, *node.path);
  }
  if (node.fill) fills::write(out, 4, *node.fill);
  if (node.outline) fills::write(out, 5, *node.outline);
  static const document::Details none;
  const document::Details* const details = node.details ? node.details.get() : &none;
  out.text(6, details->name);
  out.text(7, details->style);
  if (details->layout) {
    styles::write(out, 8, *details->layout->story());
    styles::write(out, 9, details->layout->frames()[details->frame]);
  }
  if (details->recipe) write(out, 10, *details->recipe);
  if (details->image) fills::write(out, 29, *details->image);
}

/// Each object by its shape, its look and its place, and none by its number: one that was made anew
/// counts as the same. In an order that doesn't tell which lies in front.
inline std::vector<std::string> shownOn(const document::Version& version,
                                        const document::Node& page) {
  constexpr std::int32_t far = std::numeric_limits<std::int32_t>::max();
  std::vector<std::string> objects;
  for (const document::Node* node : version.drawn(page, {-far, far, far, -far})) {
    wire::Writer out;
    dumpLook(out, *node);
    objects.push_back(std::to_string(int(node->pathType)) + ' ' + out.take());
  }
  std::ranges::sort(objects);
  return objects;
}

/// Names what is there only once; empty when both are alike.
inline std::string difference(const std::vector<std::string>& before,
                              const std::vector<std::string>& after) {
  std::vector<std::string> gone, come;
  std::ranges::set_difference(before, after, std::back_inserter(gone));
  std::ranges::set_difference(after, before, std::back_inserter(come));
  const auto kindOf = [](const std::string& object) { return object.substr(0, object.find(' ')); };
  std::string told;
  for (const std::string& object : gone) told += " gone: type " + kindOf(object);
  for (const std::string& object : come) told += " new: type " + kindOf(object);
  return told;
}

}  // namespace drawing
