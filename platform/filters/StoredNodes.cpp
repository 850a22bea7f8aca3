#include "filters/StoredNodes.h"

#include <cmath>

#include "document/LayerData.h"
#include "document/PageData.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "styles/StoredStory.h"

namespace filters {

using document::Details;
using document::Node;
using fills::readInside;

namespace {

// Numbers of the fields. One that was ever written keeps its meaning for good. A part that was
// written for a node before it is named by its place among the parts of its kind.
enum Field : std::uint32_t {
  step = 1,  // from the number of the node before
  parent,    // only where it is another than that of the node before
  treeNodeType,
  pathType,
  flags,
  shift,  // a transformation that only moves, by whole units
  transformation,
  path = 10,
  fill = 12,
  outline = 14,
  transparency = 16,
  lens = 18,
  name = 30,
  image,
  imageBox,
  property,
  text,
  frame,
  page = 40,
  layer,
};
constexpr std::uint32_t again = 1;  // added to the field of a part

enum PageField : std::uint32_t { width = 1, height };
enum LayerField : std::uint32_t { onMasterPage = 1, colour, overridesColours };
enum TextField : std::uint32_t { story = 1, textFrame };

// All of them are written in one number. Further ones would need a field of their own, which older
// versions keep.
enum Flag : int {
  visible = 1,
  printable = 2,
  locked = 4,
  internallyLocked = 8,
  master = 16,
  nodeEditable = 32,
};

int toNumber(const document::NodeFlags& f) {
  return (f.visible ? visible : 0) | (f.printable ? printable : 0) | (f.locked ? locked : 0) |
         (f.internallyLocked ? internallyLocked : 0) | (f.master ? master : 0) |
         (f.nodeEditable ? nodeEditable : 0);
}

document::NodeFlags flagsFrom(std::int64_t number) {
  document::NodeFlags f;
  f.visible = number & visible;
  f.printable = number & printable;
  f.locked = number & locked;
  f.internallyLocked = number & internallyLocked;
  f.master = number & master;
  f.nodeEditable = number & nodeEditable;
  return f;
}

bool isWholeShift(const Matrix& m) {
  constexpr double limit = 1e15;
  return m.isTranslation() && std::abs(m.c) < limit && std::abs(m.f) < limit &&
         m.c == std::trunc(m.c) && m.f == std::trunc(m.f);
}

void writeProperty(wire::Writer& out, const document::Property& value) {
  if (const auto* number = std::get_if<std::int64_t>(&value)) {
    out.integer(2, *number);
  } else if (const auto* real = std::get_if<double>(&value)) {
    out.real(3, *real);
  } else if (const auto* text = std::get_if<std::string>(&value)) {
    out.text(4, *text);
  } else {
    const auto& bytes = std::get<std::vector<std::byte>>(value);
    out.text(5, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  }
}

void readProperty(wire::Reader& in, Details& details) {
  int key = 0;
  document::Property value;
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case 1:
        key = part.integer<int>();
        break;
      case 2:
        value = part.integer();
        break;
      case 3:
        value = part.real();
        break;
      case 4:
        value = part.text();
        break;
      case 5: {
        const auto bytes = std::as_bytes(std::span(part.bytes()));
        value = std::vector<std::byte>(bytes.begin(), bytes.end());
        break;
      }
    }
  });
  details.properties.insert_or_assign(key, std::move(value));
}

Rect readRect(wire::Reader& in) {
  Rect rect;
  std::int32_t* const sides[] = {&rect.left, &rect.top, &rect.right, &rect.bottom};
  std::size_t i = 0;
  fills::readRow(in, [&](std::int64_t number) {
    if (i == std::size(sides) || number != std::int32_t(number)) return in.fail();
    *sides[i++] = std::int32_t(number);
  });
  return rect;
}

std::shared_ptr<const document::LayerData> readLayer(wire::Reader& in) {
  auto data = std::make_shared<document::LayerData>();
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case onMasterPage:
        data->onMasterPage = part.integer<std::uint64_t>();
        break;
      case colour:
        fills::read(part, data->colour);
        break;
      case overridesColours:
        data->overridesColours = part.integer() != 0;
        break;
      default:
        part.keep(data->unknown);
    }
  });
  return data;
}

/// The parts of one kind that nodes of the chunk share.
template <class Value>
class Parts {
 public:
  /// Reads a part, or finds it again.
  std::shared_ptr<const Value> read(wire::Reader& in, std::uint32_t field) {
    if (in.field() == field) {
      auto value = std::make_shared<Value>();
      fills::read(in, *value);
      return values_.emplace_back(std::move(value));
    }
    const auto place = in.integer<std::uint32_t>();
    if (place < values_.size()) return values_[place];
    in.fail();
    return nullptr;
  }

 private:
  std::vector<std::shared_ptr<const Value>> values_;
};

class NodeReader {
 public:
  explicit NodeReader(const ReadValues& shared) : shared_(shared) {}

  std::vector<document::Shared<Node>> read(std::string_view bytes) {
    std::vector<document::Shared<Node>> nodes;
    wire::Reader in(bytes, &shared_.images);
    while (in.next()) {
      if (in.field() != 1) continue;
      if (nodes.size() == mostNodes) return {};
      wire::Reader node = in.inside();
      nodes.push_back(document::makeShared<Node>());
      readNode(node, *nodes.back());
      if (!node.ok()) return {};
    }
    return in.ok() ? std::move(nodes) : std::vector<document::Shared<Node>>();
  }

 private:
  void readNode(wire::Reader& in, Node& node) {
    std::shared_ptr<Details> details;
    const auto detailed = [&]() -> Details& {
      if (!details) details = std::make_shared<Details>();
      return *details;
    };
    while (in.next()) {
      switch (in.field()) {
        case step:
          lastId_ += static_cast<std::uint64_t>(in.integer());
          break;
        case parent:
          lastParent_ = in.integer<std::uint64_t>();
          break;
        case treeNodeType:
          node.treeNodeType = document::TreeNodeType(in.integer<std::uint8_t>());
          break;
        case pathType:
          node.pathType = document::PathType(in.integer<std::uint8_t>());
          break;
        case flags:
          node.flags = flagsFrom(in.integer());
          break;
        case shift: {
          wire::Reader numbers = in.inside();
          node.transformation.c = static_cast<double>(numbers.bare());
          node.transformation.f = static_cast<double>(numbers.bare());
          if (!numbers.ok()) in.fail();
          break;
        }
        case transformation:
          node.transformation = in.matrix();
          break;
        case path:
        case path + again:
          node.path = paths_.read(in, path);
          break;
        case fill:
        case fill + again:
          node.fill = fills_.read(in, fill);
          break;
        case outline:
        case outline + again:
          node.outline = outlines_.read(in, outline);
          break;
        case transparency:
        case transparency + again:
          detailed().transparency = transparencies_.read(in, transparency);
          break;
        case lens:
        case lens + again:
          detailed().lens = lenses_.read(in, lens);
          break;
        case name:
          detailed().name = in.text();
          break;
        case image:
          detailed().image = std::static_pointer_cast<const raster::Image>(in.attachment());
          break;
        case imageBox:
          detailed().imageBox = readRect(in);
          break;
        case property:
          readProperty(in, detailed());
          break;
        case text: {
          const auto number = in.integer<std::uint32_t>();
          if (number >= shared_.texts.size()) return in.fail();
          detailed().story = shared_.texts[number].story;
          detailed().layout = shared_.texts[number].layout;
          break;
        }
        case frame:
          detailed().frame = in.integer<int>();
          break;
        case page: {
          auto data = std::make_shared<document::PageData>();
          filters::read(in, *data);
          detailed().page = std::move(data);
          break;
        }
        case layer:
          detailed().layer = readLayer(in);
          break;
        default:
          in.keep(detailed().unknown);
      }
    }
    node.id = lastId_;
    node.parent = lastParent_;
    if (!details) return;
    const auto frames = details->layout ? std::ssize(details->layout->frames()) : 1;
    if (details->frame < 0 || details->frame >= frames) in.fail();
    node.details = std::move(details);
  }

  const ReadValues& shared_;
  document::NodeId lastId_ = document::noNode;
  document::NodeId lastParent_ = document::noNode;
  Parts<geometry::Path> paths_;
  Parts<fills::Fill> fills_;
  Parts<fills::Outline> outlines_;
  Parts<fills::Transparency> transparencies_;
  Parts<fills::Lens> lenses_;
};

/// Objects that are frames of one text share its layout.
const void* identityOf(const Details& details) {
  return details.layout ? static_cast<const void*>(details.layout.get()) : details.story.get();
}

}  // namespace

void TextNumbers::add(const Details& details) {
  if (!identityOf(details)) return;
  const auto next = static_cast<std::uint32_t>(texts_.size());
  if (!numbers_.try_emplace(identityOf(details), next).second) return;
  texts_.push_back({details.layout ? details.layout->story() : details.story, details.layout});
}

std::uint32_t TextNumbers::of(const Details& details) const {
  return numbers_.at(identityOf(details));
}

template <class Value>
void NodeWriter::part(std::uint32_t field, const std::shared_ptr<const Value>& value) {
  if (!value) return;
  auto& written = written_[field];
  const auto [place, isNew] =
      written.try_emplace(value.get(), static_cast<std::uint32_t>(written.size()));
  if (isNew) {
    fills::write(out_, field, *value);
  } else {
    out_.integer(field + again, place->second);
  }
}

void NodeWriter::add(const Node& node) {
  out_.message(1, [&] {
    out_.integer(step, static_cast<std::int64_t>(node.id - lastId_));
    lastId_ = node.id;
    if (node.parent != lastParent_) {
      out_.integer(parent, static_cast<std::int64_t>(node.parent));
      lastParent_ = node.parent;
    }
    if (node.treeNodeType != document::TreeNodeType::object) {
      out_.integer(treeNodeType, int(node.treeNodeType));
    }
    if (node.pathType != document::PathType::none) out_.integer(pathType, int(node.pathType));
    if (node.flags != document::NodeFlags()) out_.integer(flags, toNumber(node.flags));
    if (isWholeShift(node.transformation)) {
      if (!node.transformation.isIdentity()) {
        out_.message(shift, [&] {
          out_.bare(static_cast<std::int64_t>(node.transformation.c));
          out_.bare(static_cast<std::int64_t>(node.transformation.f));
        });
      }
    } else {
      out_.matrix(transformation, node.transformation);
    }
    part(path, node.path);
    part(fill, node.fill);
    part(outline, node.outline);
    if (node.details) details(*node.details);
  });
}

void NodeWriter::details(const Details& details) {
  part(transparency, details.transparency);
  part(lens, details.lens);
  if (!details.name.empty()) out_.text(name, details.name);
  if (details.image) {
    out_.integer(image, out_.attachments()->add(details.image));
    const Rect& box = details.imageBox;
    fills::writeRow(out_, imageBox,
                    std::initializer_list{box.left, box.top, box.right, box.bottom});
  }
  if (details.story || details.layout) {
    out_.integer(text, texts_.of(details));
    if (details.frame != 0) out_.integer(frame, details.frame);
  }
  for (const auto& [key, value] : details.properties) {
    out_.message(property, [&] {
      out_.integer(1, key);
      writeProperty(out_, value);
    });
  }
  if (details.page) write(out_, page, *details.page);
  if (details.layer) {
    out_.message(layer, [&] {
      out_.integer(onMasterPage, static_cast<std::int64_t>(details.layer->onMasterPage));
      fills::write(out_, colour, details.layer->colour);
      if (details.layer->overridesColours) out_.integer(overridesColours, 1);
      out_.kept(details.layer->unknown);
    });
  }
  out_.kept(details.unknown);
}

std::vector<document::Shared<Node>> readNodes(std::string_view bytes, const ReadValues& shared) {
  return NodeReader(shared).read(bytes);
}

void write(wire::Writer& out, std::uint32_t field, const StoredText& text) {
  out.message(field, [&] {
    styles::write(out, story, *text.story);
    if (!text.layout) return;
    for (const text::Frame& frame : text.layout->frames()) styles::write(out, textFrame, frame);
  });
}

void read(wire::Reader& in, StoredText& text) {
  std::vector<text::Frame> frames;
  readInside(in, [&](wire::Reader& part) {
    if (part.field() == story) text.story = styles::readStory(part);
    if (part.field() == textFrame) styles::read(part, frames.emplace_back());
  });
  if (!text.story) in.fail();
  if (!in.ok() || frames.empty()) return;
  text.layout = text::Layout::of(text.story, std::move(frames));
}

void write(wire::Writer& out, std::uint32_t field, const document::PageData& data) {
  out.message(field, [&] {
    out.integer(width, data.width);
    out.integer(height, data.height);
    out.kept(data.unknown);
  });
}

void read(wire::Reader& in, document::PageData& data) {
  readInside(in, [&](wire::Reader& part) {
    switch (part.field()) {
      case width:
        data.width = part.integer<std::int32_t>();
        break;
      case height:
        data.height = part.integer<std::int32_t>();
        break;
      default:
        part.keep(data.unknown);
    }
  });
  if (data.width < 0 || data.height < 0) in.fail();
}

}  // namespace filters
