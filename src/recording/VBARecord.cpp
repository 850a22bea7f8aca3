/*
 * Writes lines of a VBA macro and keeps account of what that macro can refer to when it plays. See
 * sets the drawing and version to which paths and measures relate, so it has to come before they
 * are asked for. Paths are built from variables, ranges, effects, searches by ID or places among
 * siblings, and Unrecordable is thrown where none of these will do. Changes that the macro doesn't
 * tell go through Lose, which marks objects as missing, differing or uncertain in order, and later
 * paths and checks heed those marks. Handles of drawing and node key these marks, so that several
 * drawings can be told apart.
 */
#include "module/recording/VBARecord.h"

#include <algorithm>
#include <utility>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/PageData.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/PictureLinks.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/operations/Containers.h"
#include "document/operations/Properties.h"
#include "document/preferences/WPrefsDoc.h"
#include "module/automation/ShapeSearch.h"

using document::Node;
using document::NodeId;
using document::noNode;
using document::PathType;
using document::TreeNodeType;
using document::Version;

// Keeps pointers to the drawing and the version, so both must outlive their use here. Origin,
// found objects and frame are entered just at the first sight of a drawing; afterwards they hold
// what the macro has reached, and a new version must not overwrite that. The last call works out
// the origin of the new measure.
void VBARecord::See(const document::DocumentKey& drawing, const Version& version,
                    const Measure& measure) {
  drawing_ = &drawing;
  version_ = &version;
  measure_ = measure;
  origins_.emplace(&drawing, version.preferences().GetDrawingOrigin());
  found_.try_emplace(&drawing, version);
  frames_.try_emplace(&drawing, version.data().shownFrames.active);
  MoveOrigin({});
}

// Shifts the known zero point and works out the origin for lengths anew; a way of zero does just
// the latter. With the left edge of the page at -100 and a zero point of 30, measure_.origin[0]
// becomes -70.
void VBARecord::MoveOrigin(Point way) {
  // Kept from the corner of the page on which the macro works.
  Point& origin = origins_[drawing_];
  origin = {origin.x + way.x, origin.y + way.y};
  // The macro's own page counts only in the active drawing. Elsewhere, or if that page is gone,
  // the active page of the version is used.
  const Node* const own = drawing_ == active_ ? version_->find(page_) : nullptr;
  const Node* const page = own ? own : version_->find(version_->data().activePage);
  if (!page || !page->details || !page->details->page) return;
  const Rect paper = page->details->page->area();
  measure_.origin[0] = paper.left + origin.x;
  measure_.origin[1] = paper.bottom + origin.y;
}

// Writes the unit when the drawing has not been told one or has another, so that numbers which
// follow are read in the unit they were worked out in.
void VBARecord::TellUnit() {
  const auto [told, isNew] = units_.emplace(drawing_, measure_.unit);
  if (!isNew && told->second == measure_.unit) return;
  told->second = measure_.unit;
  WriteLine(GetDocumentPath(), ".Unit = ", Constant("kvtUnit", measure_.unit));
}

// ---- Variables

std::string VBARecord::declare(NodeId object, const char* base, const char* type) {
  // An object keeps its name when it is declared again; a new one takes the next number for its
  // base, starting at 1. Having a variable, it can be named again, so it is no longer missing.
  std::string& name = variables_[handle(object)];
  if (name.empty()) name = base + std::to_string(++numbers_[base]);
  missing_.erase(handle(object));
  DeclareVariable(name, type);
  return name;
}

// Takes a new name at each call, unlike declare, since no object is tied to it. Numbers are
// counted by base across variables and ranges alike, which keeps the names apart.
std::string VBARecord::DeclareNumber(const std::string& base) {
  const std::string name = base + std::to_string(++numbers_[base]);
  DeclareVariable(name, "Double");
  return name;
}

std::string VBARecord::DeclareDocumentVariable() {
  return declare(document::pagesRoot, "doc", "Document");
}

// Gives the active drawing a variable while "ActiveDocument" still means it. Without one,
// GetDocumentPath throws for it as soon as another drawing is active.
void VBARecord::NameActiveDrawing() {
  if (!active_ || variables_.contains(WNodeHandle(active_, document::pagesRoot))) return;
  // The variable is entered for the drawing that is current, so the active one takes its place
  // while the line is written.
  const document::DocumentKey* const seen = std::exchange(drawing_, active_);
  WriteLine("Set ", DeclareDocumentVariable(), " = ActiveDocument");
  drawing_ = seen;
}

namespace {

/// What its objects have in common with others of the kind: the member that lists it, and the one
/// for its group.
struct EffectNames {
  // The second text follows the path of the control object and the third that of the effect, as in
  // s1.Effects.ContourEffect.Contour.ContourGroup.
  PathType group;
  const char* effect;
  const char* shape;
};
constexpr EffectNames effectNames[] = {
    {PathType::blend, ".Effects.BlendEffects(1)", ".Blend.BlendGroup"},
    {PathType::extrude, ".Effects.ExtrudeEffect", ".Extrude.ExtrudeGroup"},
    {PathType::bevel, ".Effects.ExtrudeEffect", ".Extrude.ExtrudeGroup"},
    {PathType::contour, ".Effects.ContourEffect", ".Contour.ContourGroup"},
    {PathType::dropShadow, ".Effects.DropShadowEffect", ".DropShadow.ShadowGroup"}};

// Kinds of group that the table lacks can't be told, so each caller must expect Unrecordable.
const EffectNames& namesOf(const Node& group) {
  const auto found = std::ranges::find(effectNames, group.pathType, &EffectNames::group);
  if (found == std::end(effectNames)) throw Unrecordable();
  return *found;
}

}  // namespace

std::string VBARecord::DeclareEffectVariable(NodeId group) {
  std::string& name = effects_[handle(group)];
  if (name.empty()) name = "eff" + std::to_string(++numbers_["eff"]);
  DeclareVariable(name, "Effect");
  return name;
}

// Keeps the expression as it reads now, in the place where DeclareEffectVariable would keep a
// name. GetShapePath and GetEffectPath then use either in the same way.
void VBARecord::FindEffect(const Node& group, NodeId control) {
  effects_[handle(group.id)] = EffectOf(GetShapePath(control), group);
}

std::string VBARecord::EffectOf(const std::string& shape, const Node& group) {
  return shape + namesOf(group).effect;
}

std::string VBARecord::GetEffectPath(NodeId group, NodeId control) const {
  const auto known = effects_.find(handle(group));
  return known != effects_.end() ? known->second : EffectOf(GetShapePath(control), node(group));
}

// The number is counted under the bare base: "made" becomes made1, then made2.
std::string VBARecord::DeclareRange(std::string_view base, Objects objects) {
  std::string name(base);
  name += std::to_string(++numbers_[name]);
  DeclareNamedRange(name, std::move(objects));
  return name;
}

void VBARecord::DeclareNamedRange(const std::string& name, Objects objects) {
  // Ranges count from 1 in the macro, hence the added one. The index is that of the range pushed
  // next, so this must run before the push. An object that was in an earlier range is from now on
  // named by this one.
  for (std::size_t i = 0; i < objects.size(); ++i)
    places_[handle(objects[i])] = {ranges_.size(), int(i) + 1};
  ranges_.push_back({name, std::move(objects), drawing_});
  DeclareVariable(name, "ShapeRange");
}

// For groups that are effects no longer in the later version. While the effect still leads to them
// they get a shape variable, for afterwards that path is lost.
void VBARecord::NameFormerEffects(const Version& after) {
  Objects former;
  for (const auto& [effect, name] : effects_) {
    // An ID alone doesn't say to which drawing it belongs. The handle made from it for the current
    // drawing equals the stored one only if that is the same drawing.
    const NodeId id = effect.GetStaticID();
    const Node* const group = effect == handle(id) ? after.find(id) : nullptr;
    if (group && !document::isEffectGroup(*group) && !HasVariable(id) && CanName(id))
      former.push_back(id);
  }
  // Sorted by ID, so that the order of the lines doesn't hang on that of the handles.
  std::ranges::sort(former);
  for (const NodeId id : former) {
    // Must be taken before the variable is declared: from then on GetShapePath gives the variable
    // itself, and the line would set it to itself.
    const std::string path = GetShapePath(id);
    WriteLine("Set ", DeclareShapeVariable(id), " = ", path);
  }
}

void VBARecord::NameNewShapes(const Version& before, const Beginning& begun) {
  nameNewShapesOn(version_->data().activePage, before, begun, "others");
  nameNewShapesOn(document::masterPage, before, begun, "othersOnAllPages");
}

// Finds new shapes by subtraction: the shapes there at the beginning go into one range, and at the
// end this is removed from all shapes of the page. With A and B there before and C made since, the
// range made1 holds C, and made1(1) names it.
void VBARecord::nameNewShapesOn(NodeId page, const Version& before, const Beginning& begun,
                                const char* others) {
  const auto liesOnPage = [page](const Version& version, const Node* node) {
    const Node* const layer = node ? version.parent(*node) : nullptr;
    return layer && layer->treeNodeType == TreeNodeType::layer && layer->parent == page;
  };
  // Asks for a shape that is new directly on a layer of the page and could so far be named by its
  // place alone.
  const auto lacksName = [&](const document::Change& change) {
    return liesOnPage(*version_, change.after) && !liesOnPage(before, change.before) &&
           canName(*change.after) && !HasVariable(change.after->id) &&
           !places_.contains(handle(change.after->id)) &&
           !effects_.contains(handle(change.after->id)) && searchFor(*change.after).empty();
  };
  // Without such a shape, or if the page itself is new, neither range is written.
  if (!before.find(page) || std::ranges::none_of(diff(before, *version_), lacksName)) return;
  Objects made = shapesOn(*version_->find(page));
  // The members kept here must match what the macro will have in the range, as GetShapePath takes
  // the numbers of its shapes from them.
  std::erase_if(made, [&](NodeId id) { return liesOnPage(before, before.find(id)); });
  // Goes in where the run began, before its statements. "ActivePage" serves there just for the
  // page that was active then; another one is given its full path.
  SetVariableBefore(begun.line, others, "ShapeRange",
                    GetPagePath(page, page != begun.page) + ".Shapes.All");
  const std::string name = DeclareRange("made", std::move(made));
  WriteLine("Set ", name, " = ", GetPagePath(page), ".Shapes.All");
  WriteLine(name, ".RemoveRange ", others);
}

// ---- Expressions

std::string VBARecord::Typed(double length, int axis) const {
  // Leaves the division by the scale to the macro, so that it is done with the scale of the
  // drawing in which it plays. A length of 10 at scale 4 with factor 2 gives 20 /
  // ActiveDocument.WorldScale.
  const double scale = version_->preferences().GetWorldScale();
  return joined(number(length * scale / measure_.factor[axis]), " / ", GetDocumentPath(),
                ".WorldScale");
}

// Says whether GetShapePath has something to go by, without writing anything. Names of its own
// help even an object whose parent is uncertain. Otherwise the way leads up through the parents,
// and a missing one or one whose children may be out of order ends it.
bool VBARecord::canName(const Node& shape) const {
  if (HasVariable(shape.id) || places_.contains(handle(shape.id)) ||
      effects_.contains(handle(shape.id)))
    return true;
  if (missing_.contains(handle(shape.id))) return false;
  if (isStructural(shape.treeNodeType)) return true;
  const Node* const parent = version_->parent(shape);
  return parent && !unsure_.contains(handle(parent->id)) && canName(*parent);
}

bool VBARecord::CanName(NodeId id) const {
  const Node* const object = version_->find(id);
  return object && canName(*object);
}

void VBARecord::Need(const Objects& objects) const {
  if (!std::ranges::all_of(objects, [&](NodeId id) { return CanName(id); })) throw Unrecordable();
}

// For statements that rely on what the objects are like, not just on finding them: an object that
// can be named may still differ in kind, bends or picture link from what the macro has.
void VBARecord::NeedContent(const Objects& objects) const {
  Need(objects);
  for (const NodeId id : objectsMeant(*version_, objects, {}))
    if (differing_.contains(handle(id))) throw Unrecordable();
}

void VBARecord::NeedEffect(NodeId group) const {
  if (missing_.contains(handle(group))) throw Unrecordable();
}

// For statements that count on the words of a text. Lose marks those whose story has changed
// without the macro.
void VBARecord::NeedWords(NodeId text) const {
  Need({text});
  if (rewritten_.contains(handle(text))) throw Unrecordable();
}

// True while a container is open that the macro has not opened itself, so that it would work
// outside of it.
bool VBARecord::IsLeftOutside() const {
  return std::ranges::any_of(version_->data().openContainers,
                             [&](NodeId id) { return unopened_.contains(handle(id)); });
}

// Throws before it writes anything if the container can't be named. Lose counts on this and passes
// over such a container.
void VBARecord::RecordLeaving(NodeId container) {
  Need({container});
  const bool isSymbol = node(container).treeNodeType == document::TreeNodeType::symbolInstance;
  WriteLine(GetShapePath(container),
            isSymbol ? ".Symbol.Definition.RunDocumentCommand" : ".Insetra.LeaveEditMode");
  SetCurrentSelection({});
}

// Counts from 1 as the macro does and takes off the siblings that the macro doesn't have. Those
// with a higher place come earlier in this count: at index 3 with two of them missing, 4 - 2 gives
// "2".
std::string VBARecord::placeAmongSiblings(const Node& shape) const {
  std::size_t place = version_->parent(shape)->children.indexOf(shape.place) + 1;
  for (const WNodeHandle& each : missing_) {
    const Node* const other =
        each == handle(each.GetStaticID()) ? version_->find(each.GetStaticID()) : nullptr;
    if (other && other->parent == shape.parent && other->place > shape.place) --place;
  }
  return std::to_string(place);
}

// Gives a search by ID, or an empty text where that won't do. It serves for shapes that the
// drawing had when it was first seen or at the last ForgetObjects; one made since must be reached
// in another way.
std::string VBARecord::searchFor(const Node& shape) const {
  const Node* const page = version_->pageOf(shape);
  if (!page || !found_.at(drawing_).find(shape.id) || !std::in_range<std::int32_t>(shape.id))
    return {};
  const ShapeSearch search{.staticId = std::int32_t(shape.id)};
  // The search is tried here on the same page first, so that the macro is not given one that finds
  // nothing.
  if (search.among(*version_, {page->id}, true).empty()) return {};
  return joined(GetPagePath(page->id), ".FindShape(StaticID:=", std::to_string(shape.id), ")");
}

// Gives the control object if a variable or range names it, and noNode otherwise.
NodeId VBARecord::namedControlOf(const Node& shape) const {
  // Blends have two, and an object has several of them.
  const bool isOnlyOne = shape.pathType != PathType::blend && document::isEffectGroup(shape) &&
                         std::ranges::count(effectNames, shape.pathType, &EffectNames::group) > 0;
  const NodeId control = isOnlyOne ? document::controlsOf(shape).front() : noNode;
  return HasVariable(control) || places_.contains(handle(control)) ? control : noNode;
}

// Tries the ways from the surest to the weakest: variable, range, effect, control object, search,
// and last the place below the parent. The last one climbs by calling itself, giving such paths as
// ActiveLayer.Shapes(2).Shapes(1), and it breaks as soon as siblings come or go unnoticed.
std::string VBARecord::GetShapePath(NodeId id) const {
  if (HasVariable(id)) return VariableOf(id);
  if (const auto place = places_.find(handle(id)); place != places_.end()) {
    return joined(ranges_[place->second.first].name, "(", std::to_string(place->second.second),
                  ")");
  }
  const Node& shape = node(id);
  if (const auto effect = effects_.find(handle(id)); effect != effects_.end())
    return effect->second + namesOf(shape).shape;
  // Played on another object, the macro means what is made of that.
  if (const NodeId control = namedControlOf(shape); control != noNode)
    return GetEffectPath(id, control) + namesOf(shape).shape;
  if (std::string search = searchFor(shape); !search.empty()) return search;
  // The definitions of symbols have no names.
  if (!version_->parent(shape)) throw Unrecordable();
  const Node& parent = *version_->parent(shape);
  std::string above;
  if (parent.treeNodeType == TreeNodeType::layer) {
    // A layer ends the climb. The group inside a container is no step of its own: the path goes on
    // from its holder, by Shapes(1) for a symbol and by Insetra for others.
    above = GetLayerPath(parent.id);
  } else if (const Node* const holder = version_->parent(parent);
             holder && document::groupInside(*version_, *holder) == &parent) {
    const bool isSymbol = holder->treeNodeType == TreeNodeType::symbolInstance;
    above = GetShapePath(holder->id) + (isSymbol ? ".Shapes(1)" : ".Insetra");
  } else {
    above = GetShapePath(parent.id);
  }
  return joined(above, ".Shapes(", placeAmongSiblings(shape), ")");
}

std::string VBARecord::GetLayerPath(NodeId id, bool full) const {
  if (HasVariable(id)) return VariableOf(id);
  // With full set the short name is not used, as activating a layer needs the path to it and not
  // to the one that is active.
  if (!full && id == layer_ && drawing_ == active_) return "ActiveLayer";
  const Node& layer = node(id);
  const std::string page = GetPagePath(layer.parent);
  // These three have members of their own on the page; other layers are looked up by name.
  switch (layer.pathType) {
    case PathType::gridLayer:
      return page + ".GridLayer";
    case PathType::desktopLayer:
      return page + ".DesktopLayer";
    case PathType::guidesLayer:
      return page + ".GuidesLayer";
    default: {
      // One that the macro has made may have got another name.
      const Objects onPages = nodesOfLayer(*version_, layer);
      // If the macro holds this layer in a variable on some page, the name is read from that when
      // the macro plays.
      const auto made =
          std::ranges::find_if(onPages, [&](NodeId each) { return HasVariable(each); });
      const std::string name =
          made != onPages.end() ? VariableOf(*made) + ".Name" : textLiteral(layer.name());
      return joined(page, ".Layers(", name, ")");
    }
  }
}

std::string VBARecord::GetPagePath(NodeId id, bool full) const {
  if (HasVariable(id)) return VariableOf(id);
  if (!full && id == page_ && drawing_ == active_) return "ActivePage";
  if (id == document::masterPage) return GetDocumentPath() + ".MasterPage";
  // Counts the pages before this one, leaving out those the macro doesn't have: with A, B and C,
  // and B missing, C is Pages(2).
  int number = 1;
  for (const Node* const page : version_->pages()) {
    if (page->id == id) break;
    number += !missing_.contains(handle(page->id));
  }
  return joined(GetDocumentPath(), ".Pages(", std::to_string(number), ")");
}

// A drawing that is not active can be reached through its variable alone, which NameActiveDrawing
// provides in time.
std::string VBARecord::GetDocumentPath() const {
  if (drawing_ == active_) return "ActiveDocument";
  if (HasVariable(document::pagesRoot)) return VariableOf(document::pagesRoot);
  throw Unrecordable();
}

// ---- Where the macro works

void VBARecord::SetCurrentPlace(NodeId page, NodeId layer) {
  // Lengths are kept from the corner of the current page, so a change of page moves their origin.
  // This may run before See, when there is nothing to measure yet.
  page_ = page;
  layer_ = layer;
  if (version_ && drawing_) MoveOrigin({});
}

// On the new page the macro goes on with the layer that matches the one it had. If there is none,
// or the old one was of a special kind or on the master page, no layer counts as active and layers
// are told by path.
void VBARecord::SetCurrentPage(const Version& version, NodeId page) {
  const Node* const layer = version.find(layer_);
  const bool isOnEachPage = layer && document::isOrdinaryLayer(*layer) && !layer->flags.master;
  const Node* const same =
      isOnEachPage ? layerOnPage(version, *version.find(page), layer->details->layer->onMasterPage)
                   : nullptr;
  SetCurrentPlace(page, same ? same->id : noNode);
}

// Brings the macro to the page, zero point and frame of the given version, writing just what
// differs from where it is.
void VBARecord::GoTo(const Version& there) {
  // Another drawing comes to the front by a line of its own.
  if (drawing_ != active_) return;
  const NodeId page = there.data().activePage;
  if (const Node* const here = version_->find(page); here && page != page_) {
    Need({page});
    // The only page needs no line to activate it, but the account of page and layer must still
    // follow.
    if (version_->pages().size() > 1)
      RecordActivatePage(page);
    else
      SetCurrentPage(*version_, page);
  }
  RecordZeroPoint(there);
  const int frame = there.data().shownFrames.active;
  // A drawing without an entry gets this frame at once, so nothing differs and nothing is written.
  // Otherwise the new frame is stored and a change from 0 to 3, say, is written as unsupported.
  if (std::exchange(frames_.try_emplace(drawing_, frame).first->second, frame) != frame)
    WriteUnsupported("GoToFrame");
}

// Told as a shift of the present zero point, one line for each axis that moves. The unit has to
// come first because the lengths are given in it; the account is moved last, once the lines are
// written.
void VBARecord::RecordZeroPoint(const Version& there) {
  const Point zero = there.preferences().GetDrawingOrigin(), known = origins_.at(drawing_);
  const Point way{zero.x - known.x, zero.y - known.y};
  if (way == Point()) return;
  TellUnit();
  const auto move = [&](const char* member, const std::string& length) {
    const std::string place = GetDocumentPath() + member;
    WriteLine(place, " = ", place, " + ", length);
  };
  if (way.x != 0) move(".DrawingOriginX", Width(way.x));
  if (way.y != 0) move(".DrawingOriginY", Height(way.y));
  MoveOrigin(way);
}

// Keeps page, layer and the number of lines so far, so that a variable found necessary later can
// still be set ahead of the run.
void VBARecord::BeginHere() {
  begun_ = {handle(page_), handle(layer_), lines().size()};
}

void VBARecord::RecordActivatePage(NodeId page) {
  if (page == page_ || page == document::masterPage) return;
  // The next run may begin on another one.
  if (begun_.page == handle(page) && !HasVariable(page))
    SetVariableBefore(begun_.line, variables_[begun_.page] = "firstPage", "Page", "ActivePage");
  WriteLine(GetPagePath(page, true), ".Activate");
  SetCurrentPage(*version_, page);
  // Nothing stays selected on the page that is left.
  SetCurrentSelection({});
}

void VBARecord::RecordActivateLayer(NodeId layer) {
  // Of a layer on every page the one that the page has itself.
  const Node& used = *document::layerInUse(*version_, node(layer));
  if (used.id == layer_) return;
  // The page goes first, as activating it chooses a layer too and would undo a layer set earlier.
  RecordActivatePage(used.parent);
  // That may have another name there, too.
  if (begun_.layer == handle(used.id) && !HasVariable(used.id))
    SetVariableBefore(begun_.line, variables_[begun_.layer] = "firstLayer", "Layer", "ActiveLayer");
  WriteLine(GetLayerPath(used.id, true), ".Activate");
  layer_ = used.id;
}

void VBARecord::RecordReferencePoint(int point) {
  // The first time for a drawing a line is written whatever the point is; later just when it
  // differs from the last one told.
  const auto [told, isNew] = referencePoints_.emplace(drawing_, point);
  if (!isNew && std::exchange(told->second, point) == point) return;
  WriteLine(GetDocumentPath(), ".ReferencePoint = ", Constant("kvtReferencePoint", point));
}

// The two settings are what the called macro found and what it left. Where lines here have set
// unit or reference point, they are put back to what it found, since its result may depend on
// them; afterwards the account follows what it left.
void VBARecord::RecordMacroCall(std::string_view call, const MacroSettings& found,
                                const MacroSettings& left) {
  // When it ran, nothing was set for it.
  if (units_.contains(drawing_)) {
    measure_.unit = found.unit;
    TellUnit();
  }
  if (referencePoints_.contains(drawing_)) RecordReferencePoint(found.referencePoint);
  WriteLine(call);
  // A setting that the macro didn't change and that was never told stays unknown, so that the next
  // line which needs it still writes it.
  const auto take = [this](auto& told, std::int32_t before, std::int32_t after) {
    if (before != after || told.contains(drawing_)) told[drawing_] = after;
  };
  take(units_, found.unit, left.unit);
  take(referencePoints_, found.referencePoint, left.referencePoint);
}

void VBARecord::RecordActivateWindow(HWND window) {
  const auto declareWindow = [&](HWND each) {
    const std::string name = windows_[each] = "w" + std::to_string(++numbers_["w"]);
    DeclareVariable(name, "Window");
    return name;
  };
  // A window kept in windowBefore_ means that this one was opened from it, and the exchange lets
  // that count just once. The older one gets its name first: Set w1 = ActiveWindow, then Set w2 =
  // w1.NewWindow. A known window is activated, and one without a name is passed over.
  if (const HWND before = std::exchange(windowBefore_, HWND())) {
    if (!windows_.contains(before)) WriteLine("Set ", declareWindow(before), " = ActiveWindow");
    WriteLine("Set ", declareWindow(window), " = ", windows_.at(before), ".NewWindow");
  } else if (const auto known = windows_.find(window); known != windows_.end()) {
    WriteLine(known->second, ".Activate");
  }
}

void VBARecord::RecordCloseWindow(HWND window) {
  if (const auto known = windows_.find(window); known != windows_.end())
    WriteLine(known->second, ".Close");
}

// Drops names and marks for the objects of the current drawing and takes its present state as the
// one to search by ID. Other drawings keep theirs, as does the variable of this document.
void VBARecord::ForgetObjects() {
  const auto isHere = [&](const WNodeHandle& each) { return each == handle(each.GetStaticID()); };
  const auto isKeyHere = [&](const auto& each) {
    return isHere(each.first) && each.first.GetStaticID() != document::pagesRoot;
  };
  std::erase_if(variables_, isKeyHere);
  std::erase_if(effects_, isKeyHere);
  std::erase_if(places_, isKeyHere);
  std::erase_if(missing_, isHere);
  std::erase_if(unsure_, isHere);
  std::erase_if(differing_, isHere);
  std::erase_if(rewritten_, isHere);
  std::erase_if(unopened_, isHere);
  // Emptied but not removed: places_ holds indexes into ranges_, and those of other drawings must
  // stay right.
  for (Range& range : ranges_)
    if (range.drawing == drawing_) range.members.clear();
  found_.at(drawing_) = *version_;
}

// Clears what the current version no longer bears out. An effect whose group can't be found is
// kept; just one that has become an ordinary group is dropped, so that its path no longer leads
// through the effect.
void VBARecord::Tidy() {
  // One that was separated is a group like any other.
  std::erase_if(effects_, [&](const auto& effect) {
    const NodeId id = effect.first.GetStaticID();
    const Node* const group = effect.first == handle(id) ? version_->find(id) : nullptr;
    return group && !document::isEffectGroup(*group);
  });
  if (selection_) std::erase_if(*selection_, [&](NodeId id) { return !version_->find(id); });
  // A layer can't outlast its page here, so both are reset together.
  if (page_ != noNode && !version_->find(page_)) SetCurrentPlace(noNode, noNode);
  if (layer_ != noNode && !version_->find(layer_)) layer_ = noNode;
}

// Enters the differences between two versions that the macro doesn't tell, so that later
// statements don't build on them. New objects become missing, and parents whose children went or
// moved become unsure. Changes of kind or words are marked on the object itself.
void VBARecord::Lose(const Version& before, const Version& after) {
  const auto bendsOf = [](const Node& node) {
    return node.details ? node.details->bends : nullptr;
  };
  // Shared stories are equal at once; just where the pointers differ are the words compared, as
  // formatting alone doesn't count.
  const auto hasOtherWords = [](const Node& node, const Node& now) {
    if (!isText(now)) return false;
    const bool isElsewhere =
        node.pathType != now.pathType || frameOf(node).kind != frameOf(now).kind;
    return isElsewhere || (node.details->story != now.details->story &&
                           node.details->story->text() != now.details->story->text());
  };
  const auto &open = before.data().openContainers, &openNow = after.data().openContainers;
  for (const NodeId id : openNow)
    if (std::ranges::count(open, id) == 0) unopened_.insert(handle(id));
  // The macro would stay in those that it has opened, and draw there.
  for (const NodeId id : open) {
    // One that is still open is left alone. One in unopened_ was never entered by the macro, so
    // its mark is removed and there is nothing to leave.
    if (std::ranges::count(openNow, id) > 0 || unopened_.erase(handle(id)) > 0) continue;
    try {
      RecordLeaving(id);
    } catch (const Unrecordable&) {
      // It has not got there either.
    }
  }
  for (const document::Change& change : diff(before, after)) {
    if (change.before && change.after &&
        (change.before->pathType != change.after->pathType ||
         bendsOf(*change.before) != bendsOf(*change.after) ||
         isLinkedPicture(*change.before) != isLinkedPicture(*change.after)))
      differing_.insert(handle(change.after->id));
    if (change.before && change.after && hasOtherWords(*change.before, *change.after))
      rewritten_.insert(handle(change.after->id));
    if (!change.before) {
      missing_.insert(handle(change.after->id));
    } else if (!change.after) {
      // What came and went without the macro leaves no trace in it, so its mark is simply removed.
      // Otherwise the macro still has the object, and counting among its siblings would go wrong.
      if (missing_.erase(handle(change.before->id)) == 0)
        unsure_.insert(handle(change.before->parent));
    } else if ((change.before->parent != change.after->parent ||
                change.before->place != change.after->place) &&
               !missing_.contains(handle(change.after->id))) {
      // A move upsets the order at both ends, which may be the same parent. A missing object is
      // left out, since the macro has it in neither place.
      unsure_.insert(handle(change.before->parent));
      unsure_.insert(handle(change.after->parent));
    }
  }
  // What is selected can't be told after such changes, so it becomes unknown, which is not the
  // same as empty.
  selection_.reset();
}

// A copy lacks what its original lacks, so the marks are carried over, pair by pair and then down
// through the children. The two lists must be in the same order; where one is shorter, the rest is
// passed over.
void VBARecord::LoseInCopies(const Version& before, const Objects& originals, const Version& after,
                             const Objects& copies) {
  if (missing_.empty() && unsure_.empty() && differing_.empty() && rewritten_.empty()) return;
  const auto childrenOf = [](const Version& version, NodeId id) {
    Objects children;
    // A node that is not in the version yields no children, which ends the descent there.
    if (const Node* const node = version.find(id))
      version.forEachChild(*node, [&](const Node& child) { children.push_back(child.id); });
    return children;
  };
  for (std::size_t i = 0; i < originals.size() && i < copies.size(); ++i) {
    for (auto* const lacking : {&missing_, &unsure_, &differing_, &rewritten_})
      if (lacking->contains(handle(originals[i]))) lacking->insert(handle(copies[i]));
    LoseInCopies(before, childrenOf(before, originals[i]), after, childrenOf(after, copies[i]));
  }
}
