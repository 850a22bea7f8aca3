// All that a document says of itself, as bytes: equal documents give equal ones.
#pragma once

#include <string>

#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/Recipe.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Stored.h"
#include "styles/ColourStyles.h"
#include "styles/StoredStory.h"
#include "styles/WStyleList.h"
#include "text/Layout.h"

namespace drawing {

inline void dump(wire::Writer& out, const document::Version& version, const document::Node& node) {
  out.message(1, [&] {
    for (const std::int64_t number :
         {std::int64_t(node.id), std::int64_t(node.parent), std::int64_t(node.treeNodeType),
          std::int64_t(node.pathType), std::int64_t(node.flags.visible),
          std::int64_t(node.flags.printable), std::int64_t(node.flags.locked),
          std::int64_t(node.flags.master)}) {
      out.bare(number);
    }
  });
  out.matrix(2, node.transformation);
  if (node.path) fills::write(out, 3, *node.path);
  if (node.fill) fills::write(out, 4, *node.fill);
  if (node.outline) fills::write(out, 5, *node.outline);
  if (const document::Details* details = node.details.get()) {
    out.text(6, details->name);
    out.text(7, details->style);
    if (details->layout) {
      styles::write(out, 8, *details->layout->story());
      styles::write(out, 9, details->layout->frames()[details->frame]);
    }
    if (details->recipe) write(out, 10, *details->recipe);
    for (const auto& link : details->links.to) {
      out.integer(11, int(link.role));
      out.integer(12, std::int64_t(link.node));
    }
    for (const auto follower : details->links.followers) out.integer(13, std::int64_t(follower));
    if (const auto& page = details->page) {
      out.message(14, [&] {
        for (const int value :
             {page->width, page->height, page->paperType, int(page->hasOwnSize)}) {
          out.bare(value);
        }
      });
    }
    if (details->layer) fills::write(out, 15, details->layer->colour);
    if (details->image) fills::write(out, 29, *details->image);
    if (details->data) {
      for (const document::Datum& each : *details->data) {
        out.text(26, each.field);
        out.text(27, document::DataFormat().write(each.value));
      }
    }
  }
  const document::Extent& extent = version.extent(node);
  for (const Rect& box : {extent.shape, extent.painted}) {
    out.message(16, [&] {
      for (const auto side : {box.left, box.top, box.right, box.bottom}) out.bare(side);
    });
  }
  out.message(17, [&] {
    version.forEachChild(node, [&](const document::Node& child) { dump(out, version, child); });
  });
}

inline std::string dump(const document::Version& version) {
  wire::Writer out;
  for (const auto root : {document::pagesRoot, document::masterRoot, document::symbolRoot}) {
    dump(out, version, *version.find(root));
  }
  const document::DocumentData& data = version.data();
  out.integer(20, std::int64_t(data.activePage));
  out.integer(21, std::int64_t(data.activeLayer));
  out.text(22, toBytes(*data.styles));
  out.text(23, toBytes(*data.colourStyles));
  for (const document::DataField& field : *data.dataFields) out.text(28, field.name);
  const WPrefsDoc& setup = version.preferences();
  out.message(25, [&] {
    for (const int value : {data.newPage.width, data.newPage.height, int(data.editsAllLayers),
                            int(setup.GetFacingPages()), int(setup.GetLeftPageFirst()),
                            int(setup.GetPageBorderVisible()), int(setup.GetBleed())}) {
      out.bare(value);
    }
  });
  // What is found by its place must be what the tree holds.
  for (const document::Node* page : version.pages()) {
    constexpr std::int32_t limit = std::numeric_limits<std::int32_t>::max();
    for (const auto* object : version.objectsIn(*page, {-limit, limit, limit, -limit})) {
      out.integer(24, std::int64_t(object->id));
    }
  }
  return out.take();
}

inline std::string dump(const ZAdadTransDoc& document) {
  std::string bytes = dump(document.version());
  for (const auto id : document.selection().ids()) bytes += " " + std::to_string(id);
  return bytes;
}

}  // namespace drawing
