/*
 * Each call on the list becomes one entry, and play() makes the same calls on another port in the
 * order in which they were recorded. Nodes and glyphs are copied on recording, so later changes to
 * the originals do not show. Playing leaves the entries as they are and can be repeated.
 */
#include "display/DisplayList.h"

namespace display {
namespace {

// Joins lambdas into one visitor; std::visit does not compile if a kind of operation has no case.
template <class... Cases>
struct Each : Cases... {
  using Cases::operator()...;
};

std::shared_ptr<const document::Node> copyOf(const document::Node& node) {
  return std::make_shared<const document::Node>(node);
}

}  // namespace

void DisplayList::beginPage(const document::Node& page) {
  operations_.emplace_back(Begin{End::page, copyOf(page)});
}

void DisplayList::beginLayer(const document::Node& layer) {
  operations_.emplace_back(Begin{End::layer, copyOf(layer)});
}

void DisplayList::beginObject(const document::Node& object) {
  operations_.emplace_back(Begin{End::object, copyOf(object)});
}

void DisplayList::text(const DrawnText& text) {
  operations_.emplace_back(Text{text, {text.glyphs.begin(), text.glyphs.end()}});
}

// The port must not be this list: recording would grow the vector while the loop runs over it.
void DisplayList::play(Port& port) const {
  const Each perform{
      [&](End end) {
        switch (end) {
          case End::page:
            return port.endPage();
          case End::layer:
            return port.endLayer();
          case End::object:
            return port.endObject();
          case End::group:
            return port.endGroup();
        }
      },
      [&](const Begin& begin) {
        switch (begin.what) {
          case End::page:
            return port.beginPage(*begin.node);
          case End::layer:
            return port.beginLayer(*begin.node);
          case End::object:
            return port.beginObject(*begin.node);
          // Never recorded, as a group begins with its DrawnGroup.
          case End::group:
            return;
        }
      },
      [&](const DrawnGroup& group) { port.beginGroup(group); },
      [&](const DrawnPath& path) { port.path(path); },
      [&](const DrawnImage& image) { port.image(image); },
      [&](const Text& text) {
        DrawnText played = text.text;
        played.glyphs = text.glyphs;
        port.text(played);
      },
      [&](const DrawnLens& lens) { port.lens(lens); },
  };
  for (const auto& operation : operations_) std::visit(perform, operation);
}

}  // namespace display
