// All that a document says of itself, as bytes: equal documents give equal ones. What files store
// is all there, so a member that is added to a node is in it without another word.
#pragma once

#include <limits>
#include <string>

#include "document/DocumentData.h"
#include "document/StoredNodes.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Stored.h"

namespace drawing {

namespace detail {

template <class See>
void forEachBelow(const document::Version& version, const document::Node& node, See& see) {
  see(node);
  version.forEachChild(node,
                       [&](const document::Node& child) { forEachBelow(version, child, see); });
}

template <class See>
void forEach(const document::Version& version, See see) {
  for (const auto root : {document::pagesRoot, document::masterRoot, document::symbolRoot})
    forEachBelow(version, *version.find(root), see);
}

}  // namespace detail

/// An object by itself. Its text may have been set anew meanwhile.
inline std::string dump(const document::Node& node) {
  document::TextNumbers texts;
  if (node.details) texts.add(*node.details);
  wire::Attachments images;
  document::NodeWriter writer(images, texts);
  writer.add(node);
  wire::Writer out(&images);
  out.text(1, writer.take());
  for (const document::StoredText& text : texts.texts()) write(out, 2, text);
  for (const auto& image : images.take())
    fills::write(out, 3, *static_cast<const raster::Image*>(image.get()));
  return out.take();
}

inline std::string dump(const document::Version& version) {
  document::TextNumbers texts;
  detail::forEach(version, [&](const document::Node& node) {
    if (node.details) texts.add(*node.details);
  });
  wire::Attachments images;
  wire::Writer out(&images);
  detail::forEach(version, [&](const document::Node& node) {
    // Nodes that have become equal need not share what they have in common.
    document::NodeWriter one(images, texts);
    one.add(node);
    out.text(1, one.take());
    const document::Extent& extent = version.extent(node);
    for (const Rect& box : {extent.shape, extent.painted}) {
      out.message(2, [&] {
        for (const auto side : {box.left, box.top, box.right, box.bottom}) out.bare(side);
      });
    }
  });
  for (const document::StoredText& text : texts.texts()) write(out, 3, text);
  write(out, 4, version.data());
  write(out, 5, version.preferences());
  // What is found by its place must be what the tree holds.
  for (const document::Node* page : version.pages()) {
    constexpr std::int32_t limit = std::numeric_limits<std::int32_t>::max();
    for (const auto* object : version.objectsIn(*page, {-limit, limit, limit, -limit})) {
      out.integer(6, std::int64_t(object->id));
    }
  }
  for (const auto& image : images.take())
    fills::write(out, 7, *static_cast<const raster::Image*>(image.get()));
  return out.take();
}

inline std::string dump(const ZAdadTransDoc& document) {
  std::string bytes = dump(document.version());
  for (const auto id : document.selection().ids()) bytes += " " + std::to_string(id);
  return bytes;
}

}  // namespace drawing
