/*
 * Brings objects, symbols and styles of another drawing into a draft, and fits them to it. Styles
 * come before the objects that follow them; the copies then get the names and colours that hold
 * here, and dimensions are measured again if the scale or resolution differs. Inserting objects
 * first settles on which layer each belongs and then goes the same way. Changes of plane and paper
 * work on objects that are already in the draft.
 */
#include "document/Insertion.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_set>

#include "document/Clones.h"
#include "document/ColourFollowing.h"
#include "document/DocumentData.h"
#include "document/Figures.h"
#include "document/KeyFrames.h"
#include "document/LinkPlaces.h"
#include "document/Links.h"
#include "document/NumberedProperties.h"
#include "document/PageTree.h"
#include "document/Paper.h"
#include "document/Reach.h"
#include "document/Repainting.h"
#include "document/SymbolCopies.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "document/operations/Sounds.h"
#include "document/operations/TimeLines.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "document/operations/shapes/Ties.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

namespace document {

namespace {

/// Of the styles and colour styles of a drawing those that some of its objects follow.
class StylesInUse {
 public:
  StylesInUse(const Version& version, const std::vector<NodeId>& objects) : version_(version) {
    // Objects that show a symbol follow the styles used in its definition, too.
    std::vector<NodeId> all = symbolsShownBy(version, objects);
    all.insert(all.end(), objects.begin(), objects.end());
    std::vector<const Node*> nodes = everythingIn(version, all);
    // The frames of a story share its words, and the first one may stay where it is.
    std::set<NodeId> stories;
    // Later frames lead to the first one, where the paragraphs are read. A set holds it once,
    // however many frames of its story are among the objects.
    for (const Node* const node : nodes)
      if (isText(*node) && node->details->frame != 0)
        stories.insert(framesOf(version, *node).front());
    for (const NodeId first : stories) nodes.push_back(version.find(first));
    // Nothing changes in it.
    Draft reading(version);
    // Repainting serves as a way to visit all fills and outlines: the callbacks note each and give
    // it back unchanged.
    for (const Node* const node : nodes) {
      if (node->details) add(node->details->style);
      if (isText(*node) && node->details->frame == 0) {
        const text::Story& story = *node->details->story;
        for (int i = 0; i < story.paragraphCount(); ++i) add(story.paragraph(i).format->style);
      }
      repaint(reading, node->id,
              {[this](const fills::FillPtr& fill) { return add(fill), fill; },
               [this](const fills::OutlinePtr& outline) { return add(outline), outline; }});
    }
  }

  /// Default styles are in every list.
  WStyleList styles() const {
    // Starts from the whole list and takes away what isn't followed.
    WStyleList styles = *version_.data().styles;
    for (const WStylePtr& style : version_.data().styles->GetArrayOfNamedStyles())
      if (!style->IsDefault() && !styles_.contains(style->GetName()))
        (void)styles.remove(style->GetName());
    return styles;
  }
  bool has(const styles::ColourStyle& style) const {
    // A style is needed as soon as one of its shades is, at whatever depth, since the shade hangs
    // on it.
    return colours_.contains(style.id) ||
           std::ranges::any_of(style.shades, [this](const auto& shade) { return has(shade); });
  }

 private:
  void add(const std::string& name) {
    // Climbs to the bases, which have to come along. It ends at a name already noted, because the
    // bases of that one were noted with it.
    for (WStylePtr style = version_.data().styles->GetStyle(name);
         style && styles_.insert(style->GetName()).second; style = style->base()) {
      add(style->parts().own.character.fill);
      add(style->parts().own.character.outline);
    }
  }
  void add(const fills::FillPtr& fill) {
    if (!fill) return;
    for (const fills::StyledColour& each : fill->styledColours) colours_.insert(each.style);
  }
  void add(const fills::OutlinePtr& outline) {
    if (outline) colours_.insert(outline->colourStyle);
  }

  // Only referred to, so the version has to outlive this object.
  const Version& version_;
  std::set<std::string> styles_;
  std::set<styles::ColourStyleId> colours_;
};

/// `isWanted` is asked of each colour style. Answers the styles that have another name here.
template <class IsWanted>
std::map<std::string, std::string> take(Draft& draft, const Version& other,
                                        const WStyleList& wanted, IsWanted isWanted) {
  auto styles = std::make_shared<WStyleList>(*draft.version().data().styles);
  // On a clash of names this drawing keeps its own style, and the one that comes gets another
  // name.
  auto renamed = styles->merge(wanted, WStyleList::Clash::keepsOwn);
  // An unchanged list stays the same object, so that a later comparison by pointer still finds it
  // equal.
  if (!(*styles == *draft.version().data().styles)) draft.data().styles = std::move(styles);
  auto colours = std::make_shared<styles::ColourStyles>(*draft.version().data().colourStyles);
  bool isNew = false;
  for (const styles::ColourStyle& style : other.data().colourStyles->all()) {
    if (!isWanted(style)) continue;
    if (!colours->find(style.id)) {
      // The addition stands before `|| isNew`, or it would be skipped once something had been
      // added.
      isNew = colours->add(style) != 0 || isNew;
      continue;
    }
    // Here it may lack some of its shades.
    for (const styles::ColourStyle& shade : style.shades)
      if (!colours->find(shade.id) && isWanted(shade))
        isNew = colours->add(shade, style.id) != 0 || isNew;
  }
  if (isNew) draft.data().colourStyles = std::move(colours);
  return renamed;
}

bool hasSameStyles(const Version& a, const Version& b) {
  // Compares pointers, not contents. Equal lists held separately count as different and merely go
  // through the merge.
  return a.data().styles == b.data().styles && a.data().colourStyles == b.data().colourStyles;
}

/// Those that the objects follow.
std::map<std::string, std::string> takeStyles(Draft& draft, const Version& other,
                                              const std::vector<NodeId>& objects) {
  // An empty answer means that no style was renamed.
  if (hasSameStyles(draft.version(), other)) return {};
  const StylesInUse used(other, objects);
  return take(draft, other, used.styles(), [&](const auto& style) { return used.has(style); });
}

}  // namespace

// Takes all styles, followed or not. No objects come with them, so the new names are of no use
// here.
void takeStyles(Draft& draft, const Version& other) {
  if (hasSameStyles(draft.version(), other)) return;
  (void)take(draft, other, *other.data().styles, [](const auto&) { return true; });
}

namespace {

NodeId guidesLayerOf(const Version& version) {
  // Stays so when the active page has no such layer; guidelines then go where other objects go.
  NodeId guides = noNode;
  version.forEachChild(*version.find(version.data().activePage), [&](const Node& layer) {
    if (layer.pathType == PathType::guidesLayer) guides = holderOf(layer);
  });
  return guides;
}

/// Controls of forms belong there: a drawing without such a layer gets that of the other one.
void bringWebLayer(Draft& draft, const Version& other, const std::vector<NodeId>& objects) {
  // The master page tells whether the drawing has such a layer at all.
  if (webLayerOf(draft.version(), draft.version().masterPage())) return;
  for (const NodeId id : objects) {
    // A form object counts only if it lies on a web layer in its own drawing.
    const Node& object = *other.find(id);
    const Node* const layer = other.layerOf(object);
    if (object.pathType != PathType::formObject || !layer || layer->pathType != PathType::webLayer)
      continue;
    addLayer(draft, {.name = freeLayerName(draft.version(), layer->name()),
                     .colour = layer->details->layer->colour,
                     .flags = {},
                     .kind = PathType::webLayer});
    // One layer is enough for all of them.
    return;
  }
}

/// On the active page, as far as the user can work there.
NodeId webPlaceOf(const Version& version) {
  const Node* const layer = webLayerOf(version, *version.find(version.data().activePage));
  // A layer where the user can't choose anything is treated like a missing one.
  return layer && isFree(version, *layer, toChoose) ? layer->id : noNode;
}

void renameStyles(Draft& draft, NodeId id, const std::map<std::string, std::string>& names) {
  const Node& object = *draft.find(id);
  // Nodes without details follow no style.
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
  // Each paragraph is looked up once: if A became B and B became C, one in A ends in B, not in C.
  for (int i = 0; i < story->paragraphCount(); ++i) {
    const text::Paragraph& paragraph = story->paragraph(i);
    const auto name = names.find(paragraph.format->style);
    if (name == names.end()) continue;
    TXT_Attributes style;
    style.paragraph.style = name->second;
    // Marks the style as the one attribute to apply.
    style.set.add(text::Field::style);
    const int start = story->position({i, 0});
    story = story->apply({start, start + paragraph.length()}, style).story;
  }
  // The story is replaced only if a paragraph was given a new name; until then both pointers are
  // the same.
  if (story != before) setStory(draft, id, story);
}

}  // namespace

std::vector<NodeId> bringOver(Draft& draft, const Version& other, const std::vector<NodeId>& nodes,
                              const std::function<Spot(const Node&)>& spotFor) {
  // Done before copying, so that the styles are here when the objects arrive.
  const auto renamed = takeStyles(draft, other, nodes);
  // Whatever this version doesn't find has come with the copies.
  const Version before = draft.version();
  const auto copies = copyWithSymbols(draft, other, nodes, spotFor);
  // What follows a colour style that is known here takes the colour that it has here.
  const auto colours = draft.version().data().colourStyles;
  ColourFollowing following(*colours);
  following.runStyles(draft);
  std::vector<NodeId> come = copies;
  for (const NodeId definition : symbolsShownBy(draft.version(), copies))
    if (std::ranges::count(copies, definition) == 0) come.push_back(definition);
  // Symbols that were here before keep their looks, and so are left out of what is fitted.
  std::erase_if(come, [&](NodeId id) { return before.find(id); });
  // A fixed state to walk through while the draft changes underneath.
  const Version asCome = draft.version();
  for (const Node* const node : everythingIn(asCome, come)) {
    const NodeId id = node->id;
    if (!renamed.empty()) renameStyles(draft, id, renamed);
    following.run(draft, id);
  }
  tellApart(draft, come, before);
  // With equal scale and resolution the dimensions already say the right thing.
  if (measureAlike(draft.version().preferences(), other.preferences())) return copies;
  // Dimensions tell what they measure here, and clones say the same as their originals.
  std::unordered_set<NodeId> measured;
  // An original is measured before its clones, which take over what it says. `measured` keeps one
  // that is reached both directly and through a clone from being done twice.
  const std::function<void(NodeId)> measure = [&](NodeId id) {
    // Dimensions that were here before already measure by these preferences.
    const Node* const node = before.find(id) ? nullptr : draft.find(id);
    if (!node || node->pathType != PathType::dimension || !measured.insert(id).second) return;
    const NodeId master = masterOf(*node);
    measure(master);
    rebuild(draft, id);
    if (master == noNode) return;
    // Read only after the clone was rebuilt, as that may have given it other parts; held by value
    // while these change.
    const Children parts = draft.find(id)->children;
    parts.fromBack([&](NodeId part) { rebuild(draft, part); });
  };
  for (const Node* const node : everythingIn(asCome, come)) measure(node->id);
  return copies;
}

std::vector<NodeId> bringSymbols(Draft& draft, const Version& other,
                                 const std::vector<NodeId>& definitions) {
  // Definitions lie directly under the symbol root, not on a layer.
  return bringOver(draft, other, definitions,
                   [](const Node&) { return Spot::frontOf(symbolRoot); });
}

Outcome<std::vector<NodeId>> insertObjects(Draft& draft, const Version& other) {
  std::vector<NodeId> objects;
  const auto takeFrom = [&](const Node& page) {
    other.forEachChild(page, [&](const Node& layer) {
      // Only what lies directly on a layer is listed; contents of groups come with them.
      other.forEachChild(layer, [&](const Node& object) { objects.push_back(object.id); });
    });
  };
  takeFrom(other.masterPage());
  for (const Node* page : other.pages()) takeFrom(*page);
  return insertObjects(draft, other, objects);
}

Outcome<std::vector<NodeId>> insertObjects(Draft& draft, const Version& other,
                                           const std::vector<NodeId>& objects) {
  // Asked first, so that a failure leaves the draft untouched.
  const auto place = placeOfNewObjects(draft.version());
  if (!place) return place.result();
  const NodeId guides = guidesLayerOf(draft.version());
  const bool hasSounds =
      std::ranges::any_of(objects, [&](NodeId id) { return soundRecipeOf(*other.find(id)); });
  // The sound layer is asked for only when a sound comes.
  const NodeId sounds = hasSounds ? soundLayer(draft) : noNode;
  bringWebLayer(draft, other, objects);
  // Has to follow the line above, so that a web layer just added is found.
  const NodeId forWeb = webPlaceOf(draft.version());
  std::vector<NodeId> inserted = bringOver(draft, other, objects, [&](const Node& object) {
    // Sounds go before all other rules. Guidelines and objects from a web layer have places of
    // their own if these exist; all others go to the place for new objects.
    if (soundRecipeOf(object)) return Spot::frontOf(sounds);
    const bool isGuideline = object.pathType == PathType::guideline && guides != noNode;
    const Node* const layer = other.layerOf(object);
    const bool isForWeb = forWeb != noNode && layer && layer->pathType == PathType::webLayer;
    return Spot::frontOf(isGuideline ? guides : isForWeb ? forWeb : *place);
  });
  beginAnew(draft, inserted, other.data().shownFrames.active);
  return inserted;
}

/// Whether a line ends at an object that has not come with it.
static bool holdsOnToOthers(const Version& version, const Node& line,
                            const std::unordered_set<NodeId>& come) {
  return isTiedLine(line) && std::ranges::any_of(line.details->links.to, [&](const Link& link) {
           const Node* at = isTie(line, link) ? version.find(link.node) : nullptr;
           // Noted before climbing, because afterwards null could mean either an end that doesn't
           // exist or one that lies elsewhere.
           const bool isThere = at;
           while (at && !come.contains(at->id)) at = version.parent(*at);
           return isThere && !at;
         });
}

void changePlane(Draft& draft, const std::vector<NodeId>& objects, const DrawnPlane& from,
                 const Matrix& to) {
  if (from.matrix() == to) return;
  // Guidelines stay as they are, and so do lines tied to something outside, which would be torn
  // from it.
  std::vector<NodeId> drawn = objects;
  const std::unordered_set<NodeId> come(objects.begin(), objects.end());
  std::erase_if(drawn, [&](NodeId id) {
    const Node& node = *draft.find(id);
    return node.pathType == PathType::guideline || holdsOnToOthers(draft.version(), node, come);
  });
  // Measured afresh at each call, once before the change and once after it.
  const auto middle = [&] {
    Rect box;
    for (const NodeId id : drawn) box.include(draft.version().box(*draft.find(id)));
    return box.centre();
  };
  const RealPoint before = middle();
  // Moves the middle to the origin, undoes the old plane, applies the new one and moves back. From
  // a flat plane to one that doubles widths, with the middle at 300, an x of 310 becomes 320.
  const Matrix turn =
      then(then(Matrix::translation(-before.x, -before.y), from.matrix().inverted()),
           then(to, Matrix::translation(before.x, before.y)));
  for (const NodeId id : drawn)
    from.matrix().isIdentity() ? draft.transform(id, turn) : changeOn(from, draft, id, turn, {});
  // What the middle has moved all the same is taken back by one rounded step for all, so they keep
  // their places relative to each other.
  const Point back = rounded(before - middle());
  for (const NodeId id : drawn) draft.shift(id, back.x, back.y);
}

void changePaper(Draft& draft, NodeId object, const Rect& from) {
  // The desktop lies around each paper.
  const Node* const layer = draft.version().layerOf(*draft.find(object));
  if (layer && layer->pathType == PathType::desktopLayer) return;
  const Rect to = paperOf(draft.version(), *draft.find(object));
  // Keeps the distance from the lower left corner: if the left edge was at -100 and is at -150
  // here, the object moves by -50.
  const Point way{to.left - from.left, to.bottom - from.bottom};
  if (way != Point()) draft.shift(object, way.x, way.y);
}

}  // namespace document
