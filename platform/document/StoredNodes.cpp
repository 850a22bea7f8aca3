#include "document/StoredNodes.h"

#include <cmath>

#include "document/Bends.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"

namespace document {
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
  showsBody = 16,
};
constexpr std::uint32_t again = 1;  // added to the field of a part

// Written in one number. Others have a field of their own, which older versions keep.
enum Flag : int {
  visible = 1,
  printable = 2,
  locked = 4,
  internallyLocked = 8,
  master = 16,
  nodeEditable = 32,
};

int toNumber(const NodeFlags& all) {
  const auto [isVisible, isPrintable, isLocked, isInternallyLocked, isMaster, isNodeEditable,
              showsBody] = all;
  return (isVisible ? visible : 0) | (isPrintable ? printable : 0) | (isLocked ? locked : 0) |
         (isInternallyLocked ? internallyLocked : 0) | (isMaster ? master : 0) |
         (isNodeEditable ? nodeEditable : 0);
}

NodeFlags flagsFrom(std::int64_t number) {
  NodeFlags f;
  f.isVisibleItself = number & visible;
  f.isPrintableItself = number & printable;
  f.isLockedItself = number & locked;
  f.isLockedByProgram = number & internallyLocked;
  f.master = number & master;
  f.nodeEditable = number & nodeEditable;
  return f;
}

bool isWholeShift(const Matrix& m) {
  constexpr double limit = 1e15;
  return m.isTranslation() && std::abs(m.c) < limit && std::abs(m.f) < limit &&
         m.c == std::trunc(m.c) && m.f == std::trunc(m.f);
}

/// The parts of one kind that nodes share.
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
  explicit NodeReader(const std::vector<StoredText>& texts) : texts_(texts) {}

  void read(wire::Reader& in, Node& node) {
    std::shared_ptr<Details> details;
    while (in.next()) {
      switch (in.field()) {
        case step:
          lastId_ += static_cast<std::uint64_t>(in.integer());
          break;
        case parent:
          lastParent_ = in.integer<std::uint64_t>();
          break;
        case treeNodeType:
          node.treeNodeType = TreeNodeType(in.integer<std::uint8_t>());
          break;
        case pathType:
          node.pathType = PathType(in.integer<std::uint8_t>());
          break;
        case flags:
          node.flags = flagsFrom(in.integer());
          break;
        case showsBody:
          node.flags.showsBody = in.integer() != 0;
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
        default:
          if (!details) details = std::make_shared<Details>();
          readField(in, *details, texts_);
      }
    }
    node.id = lastId_;
    node.parent = lastParent_;
    if (!details) return;
    const auto frames = details->layout ? std::ssize(details->layout->frames()) : 1;
    if (details->frame < 0 || details->frame >= frames) in.fail();
    if (details->bends) {
      auto bends = std::make_shared<Bends>(*details->bends);
      bends->result = node.path;
      bends->layout = details->layout;
      bends->isStale = false;
      details->bends = std::move(bends);
    }
    node.details = std::move(details);
  }

 private:
  const std::vector<StoredText>& texts_;
  NodeId lastId_ = noNode;
  NodeId lastParent_ = noNode;
  Parts<geometry::Path> paths_;
  Parts<fills::Fill> fills_;
  Parts<fills::Outline> outlines_;
};

}  // namespace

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
    if (node.treeNodeType != TreeNodeType::object) {
      out_.integer(treeNodeType, int(node.treeNodeType));
    }
    if (node.pathType != PathType::none) out_.integer(pathType, int(node.pathType));
    if (node.flags != NodeFlags()) out_.integer(flags, toNumber(node.flags));
    if (node.flags.showsBody) out_.integer(showsBody, 1);
    if (!isWholeShift(node.transformation)) {
      out_.matrix(transformation, node.transformation);
    } else if (!node.transformation.isIdentity()) {
      fills::writeRow(out_, shift,
                      std::initializer_list{static_cast<std::int64_t>(node.transformation.c),
                                            static_cast<std::int64_t>(node.transformation.f)});
    }
    part(path, node.path);
    part(fill, node.fill);
    part(outline, node.outline);
    if (node.details) write(out_, *node.details, texts_);
  });
}

std::vector<Shared<Node>> readNodes(std::string_view bytes, const wire::Attachments::Values& images,
                                    const std::vector<StoredText>& texts, std::size_t most) {
  std::vector<Shared<Node>> nodes;
  NodeReader reader(texts);
  wire::Reader in(bytes, &images);
  while (in.next()) {
    if (in.field() != 1) continue;
    if (nodes.size() == most) return {};
    wire::Reader node = in.inside();
    nodes.push_back(makeShared<Node>());
    reader.read(node, *nodes.back());
    if (!node.ok()) return {};
  }
  return in.ok() ? std::move(nodes) : std::vector<Shared<Node>>();
}

}  // namespace document
