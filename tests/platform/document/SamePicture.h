// The law of places: what is scaled, mirrored or turned as a whole is the same picture.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/Reach.h"
#include "document/Trial.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/Transforms.h"

namespace drawing {

/// Does it to all that lies on the active layer, and takes it back. Answers which objects lie
/// elsewhere then; empty where all is well. Objects may be made anew meanwhile.
inline std::string differsWhenTransformed(ZAdadTransDoc& document, const Matrix& about,
                                          double tolerance = 30) {
  using Shown = std::pair<document::PathType, Rect>;
  std::vector<document::NodeId> all;
  document::Nodes objects;
  const document::Node& layer = *document.version().find(document.version().data().activeLayer);
  // What comes over to a page that faces this one is laid there.
  const document::Node* const page = document.version().pageOf(layer);
  if (!page || facing(document.version(), *page).page) return {};
  document.version().forEachChild(layer, [&](const document::Node& node) {
    all.push_back(node.id);
    objects.push_back(document.handle(node));
  });
  const RealPoint middle = document.version().box(layer).centre();
  const Matrix change = then(then(Matrix::translation(-middle.x, -middle.y), about),
                             Matrix::translation(middle.x, middle.y));
  const auto shown = [&] {
    std::vector<Shown> boxes;
    const document::Version& version = document.version();
    for (const document::Node* piece : piecesOf(version, all, {document::Bar::locked})) {
      // A clone within a symbol may follow an original outside, which is transformed, too. Figures
      // of dimensions say another number, and stay legible.
      const document::Bars bars = barsOf(version, *piece);
      const bool isCloneInSymbol =
          bars.has(document::Bar::copy) && masterOf(*piece) != document::noNode;
      if (piece->pathType != document::PathType::guideline && !isCloneInSymbol &&
          !bars.has(document::Bar::figure))
        boxes.emplace_back(piece->pathType, version.box(*piece));
    }
    return boxes;
  };
  const std::vector<Shown> before = shown();
  const document::Trial trial(document);
  if (objects.empty() || !LogDistortMatrix({document, objects}, change)) return {};
  std::vector<Shown> now = shown();
  std::string told;
  for (const auto& [type, box] : before) {
    const Rect wanted = change.mapBox(box);
    const auto farness = [&, kind = type](const Shown& other) {
      if (other.first != kind) return 1e12;
      const Rect& is = other.second;
      return std::max(
          {std::abs(double(is.left) - wanted.left), std::abs(double(is.right) - wanted.right),
           std::abs(double(is.top) - wanted.top), std::abs(double(is.bottom) - wanted.bottom)});
    };
    const auto nearest = std::ranges::min_element(now, {}, farness);
    const double off = nearest == now.end() ? 1e12 : farness(*nearest);
    if (off > tolerance)
      told += " " + std::to_string(int(type)) + " by " + std::to_string(std::int64_t(off));
    else
      now.erase(nearest);
  }
  return told;
}

}  // namespace drawing
