#include "document/Insertion.h"

#include <algorithm>

#include "document/ColourFollowing.h"
#include "document/DocumentData.h"
#include "document/Links.h"
#include "document/NumberedProperties.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/SymbolCopies.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "document/operations/Sounds.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

namespace document {

std::map<std::string, std::string> takeStyles(Draft& draft, const Version& other) {
  std::map<std::string, std::string> renamed;
  if (other.data().styles != draft.version().data().styles) {
    auto styles = std::make_shared<WStyleList>(*draft.version().data().styles);
    renamed = styles->merge(*other.data().styles, WStyleList::Clash::keepsOwn);
    if (!(*styles == *draft.version().data().styles)) draft.data().styles = std::move(styles);
  }
  auto colours = std::make_shared<styles::ColourStyles>(*draft.version().data().colourStyles);
  bool isNew = false;
  for (const styles::ColourStyle& style : other.data().colourStyles->all()) {
    if (!colours->find(style.id)) isNew = colours->add(style) != 0 || isNew;
  }
  if (isNew) draft.data().colourStyles = std::move(colours);
  return renamed;
}

namespace {

NodeId guidesLayerOf(const Version& version) {
  NodeId guides = noNode;
  version.forEachChild(*version.find(version.data().activePage), [&](const Node& layer) {
    if (layer.pathType == PathType::guidesLayer) guides = holderOf(layer);
  });
  return guides;
}

/// By an object to which links lead.
bool isTaken(const Version& version, const std::string& name) {
  const std::vector<const Node*> anchors = anchorsOf(version);
  return std::ranges::any_of(anchors,
                             [&name](const Node* object) { return bookmarkOf(*object) == name; });
}

/// On the active page, as far as the user can work there.
NodeId webPlaceOf(const Version& version) {
  const Node* const layer = webLayerOf(version, *version.find(version.data().activePage));
  const bool isOpen = layer && layer->flags.visible && !layer->flags.locked &&
                      version.data().openContainers.empty();
  return isOpen ? layer->id : noNode;
}

void renameStyles(Draft& draft, NodeId id, const std::map<std::string, std::string>& names) {
  const Node& object = *draft.find(id);
  if (!object.details) return;
  if (!isText(object)) {
    const auto name = names.find(object.details->style);
    if (name == names.end()) return;
    draft.changeDetails(id, [&](Details& details) { details.style = name->second; });
    return;
  }
  // The frames of one story share it.
  if (object.details->frame != 0) return;
  const std::shared_ptr<const text::Story> before = object.details->story;
  std::shared_ptr<const text::Story> story = before;
  for (int i = 0; i < story->paragraphCount(); ++i) {
    const text::Paragraph& paragraph = story->paragraph(i);
    const auto name = names.find(paragraph.format->style);
    if (name == names.end()) continue;
    TXT_Attributes style;
    style.paragraph.style = name->second;
    style.set.add(text::Field::style);
    const int start = story->position({i, 0});
    story = story->apply({start, start + paragraph.length()}, style).story;
  }
  if (story != before) setStory(draft, id, story);
}

}  // namespace

std::vector<NodeId> insertObjects(Draft& draft, const Version& other) {
  std::vector<NodeId> objects;
  const auto takeFrom = [&](const Node& page) {
    other.forEachChild(page, [&](const Node& layer) {
      other.forEachChild(layer, [&](const Node& object) { objects.push_back(object.id); });
    });
  };
  takeFrom(other.masterPage());
  for (const Node* page : other.pages()) takeFrom(*page);
  return insertObjects(draft, other, objects);
}

std::vector<NodeId> insertObjects(Draft& draft, const Version& other,
                                  const std::vector<NodeId>& objects) {
  const auto renamed = takeStyles(draft, other);
  const NodeId place = placeOfNewObjects(draft.version());
  const NodeId guides = guidesLayerOf(draft.version());
  const bool hasSounds =
      std::ranges::any_of(objects, [&](NodeId id) { return soundRecipeOf(*other.find(id)); });
  const NodeId sounds = hasSounds ? soundLayer(draft) : noNode;
  const NodeId forWeb = webPlaceOf(draft.version());
  const Version before = draft.version();
  const auto copies = copyWithSymbols(draft, other, objects, [&](const Node& object) {
    if (soundRecipeOf(object)) return Spot::frontOf(sounds);
    const bool isGuideline = object.pathType == PathType::guideline && guides != noNode;
    const Node* const layer = other.layerOf(object);
    const bool isForWeb = forWeb != noNode && layer && layer->pathType == PathType::webLayer;
    return Spot::frontOf(isGuideline ? guides : isForWeb ? forWeb : place);
  });
  // What follows a colour style that is known here takes the colour that it has here.
  const auto colours = draft.version().data().colourStyles;
  ColourFollowing following(*colours);
  std::vector<NodeId> come = copies;
  for (const NodeId definition : symbolsShownBy(draft.version(), copies))
    if (!before.find(definition)) come.push_back(definition);
  const Version asCome = draft.version();
  for (const Node* const node : everythingIn(asCome, come)) {
    const NodeId id = node->id;
    if (!renamed.empty()) renameStyles(draft, id, renamed);
    following.run(draft, id);
    // Links go on leading to the object that was here before.
    if (const std::string name = bookmarkOf(*draft.find(id));
        !name.empty() && isTaken(before, name))
      draft.changeDetails(id, [](Details& each) { each.properties.erase(anchorNameProperty); });
  }
  // They tell what they measure here: the scale may be another one.
  for (const Node* const node : everythingIn(asCome, come))
    if (node->pathType == PathType::dimension && draft.find(node->id)) rebuild(draft, node->id);
  return copies;
}

void changePlane(Draft& draft, const std::vector<NodeId>& objects, const Matrix& from,
                 const Matrix& to) {
  if (from == to) return;
  std::vector<NodeId> drawn = objects;
  std::erase_if(drawn, [&](NodeId id) { return draft.find(id)->pathType == PathType::guideline; });
  const auto middle = [&] {
    Rect box;
    for (const NodeId id : drawn) box.include(draft.version().box(*draft.find(id)));
    return box.centre();
  };
  const RealPoint before = middle();
  const Matrix turn = then(then(Matrix::translation(-before.x, -before.y), from.inverted()),
                           then(to, Matrix::translation(before.x, before.y)));
  for (const NodeId id : drawn) draft.transform(id, turn);
  const Point back = rounded(before - middle());
  for (const NodeId id : drawn) draft.shift(id, back.x, back.y);
}

}  // namespace document
