/*
 * Turns lengths in millimetres into objects and styles of a drawing. Rules, boxes and letters
 * convert their places with onPage() and are then added to draft_ in front of what parent_ already
 * holds. So layer(), firstLayer() and group() decide where later calls draw, and one of the first
 * two has to come before the first object. finish() comes last: it puts the default styles in
 * place, settles the draft and hands over its version.
 */
#include "Drafter.h"

#include <cmath>

#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/PaperTypes.h"
#include "document/TextFrames.h"
#include "styles/TechnicalLines.h"
#include "styles/WStyleList.h"

namespace samples {

using document::Node;
using document::NodeId;
using geometry::Path;

namespace {

std::int32_t unitsOf(double millimetres) {
  return std::int32_t(std::lround(millimetres * unitsPerMillimetre));
}

document::Drawing emptyDrawing(std::int32_t width, std::int32_t height, WPrefsDoc preferences) {
  preferences.SetPaperWidth(width);
  preferences.SetPaperHeight(height);
  const document::PaperType* paper = document::paperOfSize(width, height);
  // A size that matches no known paper gets the number 0.
  preferences.SetPaperSizeType(paper ? paper->number : 0);
  return document::newDrawing(preferences);
}

// Builds the full set of attributes for a look. Every script gets the same family, size and
// weight, so mixed text looks alike.
TXT_Attributes attributesOf(const Lettering& look) {
  using text::Field;
  using text::Fields;
  TXT_Attributes attributes;
  for (text::Type& type : attributes.character.types) {
    type.family = "Noto Sans";
    // Capitals are 72 % as high as the type.
    type.size = unitsOf(look.size / 0.72);
    type.style.weight = look.isBold ? 600 : 400;
  }
  attributes.character.fill = plain(look.colour);
  attributes.paragraph.alignment = look.alignment;
  // Names the fields that are given here.
  attributes.set = Fields::ofAllScripts(Field::family) | Fields::ofAllScripts(Field::size) |
                   Fields::ofAllScripts(Field::weight) | Fields{Field::fill, Field::alignment};
  return attributes;
}

}  // namespace

colour::Colour rgb(std::uint32_t hex) {
  // The shifts bind more tightly than the masks, so 0x0b7285 becomes 11, 114 and 133.
  return colour::Colour::rgb(hex >> 16 & 0xFF, hex >> 8 & 0xFF, hex & 0xFF);
}

fills::FillPtr plain(std::uint32_t hex) {
  return std::make_shared<fills::Fill>(rgb(hex));
}

Path line(RealPoint from, RealPoint to) {
  Path path;
  path.moveTo(rounded(from));
  path.lineTo(rounded(to));
  return path;
}

Drafter::Drafter(double width, double height, WPrefsDoc preferences)
    : width_(width),
      height_(height),
      drawing_(emptyDrawing(unitsOf(width), unitsOf(height), std::move(preferences))) {}

RealPoint Drafter::onPage(double x, double y) const {
  // The origin moves to the middle of the page and y turns to point upwards. On a page of 210 by
  // 297 the upper left corner becomes (-105, 148.5) before scaling to units.
  return RealPoint{x - width_ / 2, height_ / 2 - y} * unitsPerMillimetre;
}

void Drafter::layer(const char* name, std::uint32_t colour, document::NodeFlags flags) {
  const NodeId all = document::addLayer(draft_, {name, rgb(colour), flags});
  // The layer is looked up again on the first page, since objects are added to its holder there.
  const Node& page = *draft_.version().pages().front();
  parent_ = document::holderOf(*document::layerOnPage(draft_.version(), page, all));
}

void Drafter::layerStyle(const std::string& style) {
  // Changes the layer that is current now, so it has to follow layer() directly, before the next
  // one takes over.
  for (const NodeId id : document::nodesOfLayer(draft_.version(), *draft_.find(parent_)))
    draft_.changeDetails(id, [&](document::Details& details) { details.style = style; });
}

void Drafter::firstLayer(const char* name) {
  parent_ = draft_.version().data().activeLayer;
  // The layer's counterpart on the master page leads to the nodes that belong to it, and each of
  // them gets the name.
  const NodeId all = draft_.find(parent_)->details->layer->onMasterPage;
  for (const NodeId id : document::nodesOfLayer(draft_.version(), *draft_.find(all))) {
    draft_.changeDetails(id, [name](document::Details& details) { details.name = name; });
  }
}

NodeId Drafter::group(const std::string& name, const std::function<void()>& draw) {
  Node node;
  node.treeNodeType = document::TreeNodeType::group;
  auto details = std::make_shared<document::Details>();
  details->name = name;
  node.details = std::move(details);
  // The new group is added while front() still means the old parent; only then does parent_ become
  // the group. Putting it back after draw() lets groups be nested.
  const NodeId around = std::exchange(parent_, draft_.add(std::move(node), front()));
  draw();
  return std::exchange(parent_, around);
}

fills::OutlinePtr Drafter::pen(double width) {
  // One outline is kept for each width and shared by all objects drawn with it.
  auto& pen = pens_[width];
  if (!pen) {
    fills::Outline outline(unitsOf(width), rgb(ink));
    outline.cap = geometry::Cap::round;
    outline.join = geometry::Join::round;
    pen = std::make_shared<fills::Outline>(outline);
  }
  return pen;
}

void Drafter::add(Path path, fills::FillPtr fill, fills::OutlinePtr outline) {
  if (path.isEmpty()) return;
  Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<const Path>(std::move(path));
  node.fill = std::move(fill);
  node.outline = std::move(outline);
  draft_.add(std::move(node), front());
}

void Drafter::rule(double x0, double y0, double x1, double y1, double width) {
  add(line(onPage(x0, y0), onPage(x1, y1)), nullptr, pen(width));
}

void Drafter::box(double left, double top, double right, double bottom, double width) {
  Path path = line(onPage(left, top), onPage(right, top));
  path.lineTo(rounded(onPage(right, bottom)));
  path.lineTo(rounded(onPage(left, bottom)));
  path.close();
  add(std::move(path), nullptr, pen(width));
}

void Drafter::textStyle(styles::Kind kind, const Lettering& look) {
  // The first look given for a name stays; later ones under the same name change nothing.
  if (draft_.data().styles->GetStyle(look.style)) return;
  // The list is copied, extended and swapped in, so whoever holds the earlier list sees no change.
  auto styles = std::make_shared<WStyleList>(*draft_.data().styles);
  (void)styles->add(kind, look.style, attributesOf(look));
  draft_.data().styles = std::move(styles);
}

void Drafter::letter(double x, double y, std::string_view text, const Lettering& look) {
  TXT_Attributes attributes = attributesOf(look);
  if (look.style) {
    textStyle(styles::Kind::artisticText, look);
    // The text takes what the style holds, not what was passed, so both agree even if the style
    // was there before.
    attributes = draft_.data().styles->GetStyle(look.style)->GetProperties();
    attributes.paragraph.style = look.style;
  }
  // The baseline lies half a capital's height below y, which centres capitals on y: with a size of
  // 2.5 and y at 10 it is at 11.25.
  const RealPoint base = onPage(x, y + look.size / 2);
  document::addText(draft_, text::Story::of(text, attributes.character, attributes.paragraph), {},
                    Matrix::translation(base.x, base.y), front());
}

document::Drawing Drafter::finish() {
  // What the user draws is seen beside its dimensions.
  auto styles = std::make_shared<WStyleList>(*draft_.data().styles);
  styles->changeDefaults(changesGraphic, WOutlineHandle(pen(usual)));
  addTechnicalLines(*styles);
  draft_.data().styles = std::move(styles);
  (void)draft_.settle();
  // Taken after settle(), so that the result includes the new styles and whatever settling
  // changes.
  drawing_.version = draft_.version();
  return drawing_;
}

}  // namespace samples
