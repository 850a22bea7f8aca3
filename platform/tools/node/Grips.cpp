/*
 * Lets the user pull the places from which a dimension, a callout or a connector is made.
 * gripsOfSelection() derives these places from the selected object, and gripAt() picks the one
 * under the pointer. While one is dragged, GripDragging takes back its last provisional change and
 * makes a new one through moveGrip(), so the drawing is its own preview and a release merely keeps
 * it. moveGrip() moves the place first and settles the ties afterwards, since the tie of a
 * measuring dimension can shift its ends once more.
 */
#include "tools/node/Grips.h"

#include <algorithm>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/Masters.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/operations/shapes/Ties.h"
#include "document/snapping/ObjectPoints.h"
#include "tools/base/Creation.h"
#include "tools/base/ExactEnds.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/MeasuredParts.h"
#include "tools/base/Pointing.h"
#include "tools/base/ShownDrag.h"
#include "tools/base/StateRegistry.h"
#include "tools/base/Ties.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using document::LinkRole;
using document::Node;
using document::NodeId;

/// In pixels.
constexpr double nearness = 6;

const DimensionRecipe* dimensionOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<DimensionRecipe>()
                                              : nullptr;
}

// The text is never tied, nor is the elbow of a leader. The vertex of an angular dimension can be,
// as it is one of the measured places.
bool canBeTied(const Node& node, LinkRole role) {
  const DimensionRecipe* dimension = dimensionOf(node);
  const bool isElbow =
      role == LinkRole::vertex && dimension && dimension->kind == DimensionRecipe::Kind::leader;
  return role != LinkRole::control && !isElbow;
}

DimensionRecipe moved(DimensionRecipe recipe, LinkRole role, Point to) {
  // Compared before anything is changed, since moving the text would spoil the test. In a leader
  // whose elbow and text both lie at (5, 5), pulling the text to (9, 9) takes the elbow along, so
  // the line stays straight.
  const bool isStraightLeader =
      recipe.kind == DimensionRecipe::Kind::leader && recipe.vertex == recipe.text;
  if (role == LinkRole::start) recipe.start = to;
  if (role == LinkRole::end) recipe.end = to;
  if (role == LinkRole::control) recipe.text = to;
  if (role == LinkRole::vertex || (role == LinkRole::control && isStraightLeader))
    recipe.vertex = to;
  return recipe;
}

/// That of a dimension, a callout, or any other line that can be tied.
Purpose purposeOf(const Node& object) {
  const DimensionRecipe* const dimension = dimensionOf(object);
  if (!dimension) return Purpose::connects;
  return dimension->kind == DimensionRecipe::Kind::leader ? Purpose::explains : Purpose::measures;
}

/// Where others have taken the place of parts that are gone, one end is pulled to them, and the
/// others lie on them already.
void tieOtherEnds(const document::Version& version, const DimensionRecipe& recipe,
                  std::span<End> ends) {
  // Goes on only when exactly one end is tied. An end takes the first suitable part at its place,
  // as it counts as tied from then on and further parts are passed over.
  if (std::ranges::count_if(ends, &End::isTied) != 1) return;
  for (End& end : ends)
    for (const Node* const part : partsAt(version, end.place))
      if (!end.isTied() && part->pathType != document::PathType::connector)
        end = endOn(version, *part, {end.place}, wayOf(recipe));
}

/// An end that is pulled onto a part measures that as if the dimension were drawn there.
void measureTo(const document::Version& version, double pixel, LinkRole role,
               DimensionRecipe& recipe, std::vector<document::Link>& ties) {
  // `roles` and `ends` run in step: the end at an index has the role at that index. The vertex
  // takes part for angular dimensions alone.
  std::vector<LinkRole> roles{LinkRole::start, LinkRole::end};
  if (recipe.kind == DimensionRecipe::Kind::angular) roles.push_back(LinkRole::vertex);
  std::vector<End> ends;
  for (const LinkRole each : roles) {
    const Point place = each == LinkRole::start ? recipe.start
                        : each == LinkRole::end ? recipe.end
                                                : recipe.vertex;
    const auto tie = std::ranges::find(ties, each, &document::Link::role);
    // One that was led to where the other end lay may have to go elsewhere now.
    ends.push_back(tie == ties.end() ? End{place}
                                     : End{rounded(heldPlace(version, *tie, RealPoint(place))),
                                           tie->node, tie->point});
  }
  // Writes the present places of the ends into the recipe. It refers to `ends` itself and not to a
  // copy, so a call after an end has moved gives the dimension as it is then.
  const auto measure = [&] {
    for (std::size_t i = 0; i < ends.size(); ++i) recipe = moved(recipe, roles[i], ends[i].place);
    return recipe;
  };
  // A reference into the vector, so nothing may be added to `ends` from here on. The role has to
  // be one of `roles`; moveGrip() has turned the text away before.
  End& pulled = ends[std::size_t(std::ranges::find(roles, role) - roles.begin())];
  if (pixel > 0) tieOtherEnds(version, recipe, ends);
  layOnMeasured(version, pixel, ends, {&pulled, 1}, measure);
  recipe = measure();
  // The list is made anew from the ends, so that ties found by tieOtherEnds() get in beside that
  // of the pulled one.
  ties.clear();
  for (std::size_t i = 0; i < ends.size(); ++i)
    if (ends[i].isTied()) ties.push_back(ends[i].as(roles[i]));
}

bool isTied(const Node& node, LinkRole role) {
  // A link whose node is gone remains in the list as noNode and doesn't count as a tie.
  const auto isThere = [role](const document::Link& tie) {
    return tie.role == role && tie.node != document::noNode;
  };
  return node.details && std::ranges::any_of(node.details->links.to, isThere);
}

/// By what the object is, and what becomes of its end.
document::Operation moving(const Node& object, LinkRole role, const End& to) {
  // The order decides: a dimension is edited as such whether or not its end gets tied. For other
  // lines a loose end is a mere change of form, and a tied one is told apart by whether that end
  // had a tie before.
  if (dimensionOf(object)) return document::Operation::editDimension;
  if (!to.isTied()) return document::Operation::replaceObject;
  return isTied(object, role) ? document::Operation::retieConnector
                              : document::Operation::tieConnector;
}

/// The drawing shows at once what a release would give.
class GripDragging : public DragTool {
 public:
  int GetStateNumber() const override { return 116; }
  GUID GetStateID() const override { return gripState; }
  bool showsCrossHair() const override { return true; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::move; }

 protected:
  /// Dimensions end on the same points as when they are drawn.
  bool drawsTiedLines() const override { return purpose_ == Purpose::measures; }
  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer&) override {
    // Outside a drag, and for places that can't be tied, this asks for nothing special. Otherwise
    // the object itself is left out, since an end must not snap to its own line, and parts of
    // dimensions count for connectors only.
    if (!isDragging() || !isTieable_) return std::nullopt;
    const CZozivorDoc& document = *view.GetDocument();
    return CSnappingManager::How{
        .counts =
            [&document, connects = purpose_ == Purpose::connects](const Node& node) {
              return !isSelected(document, node) &&
                     (connects || !document::isPartOfDimension(document.version(), node));
            },
        .wantsTies = true,
        .measures = purpose_ == Purpose::measures};
  }

  void press(CZozivorView& view, const Pointer& at) override {
    grip_ = gripAt(view, at.place);
    // A grip is found only for a single selected object, so onlySelected() has one to give below.
    // What the grip may do is settled here and holds for the whole drag.
    if (!grip_) return;
    const Node& object = *onlySelected(*view.GetDocument());
    isTieable_ = canBeTied(object, grip_->role);
    purpose_ = purposeOf(object);
    holdBy(view, grip_->place);
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    // The last provisional change is taken back before anything is read, so each step starts from
    // the drawing as it was at the press and steps don't add up.
    cancel(view);
    CZozivorDoc& document = *view.GetDocument();
    if (!grip_ || !onlySelected(document)) return;
    Pointer there = to;
    there.place = atSteps(from.place, to);
    // A loose end goes to the bare place without looking for an object. Keeping the way loosens
    // the ends of dimensions and callouts, but a connector still ties itself.
    const bool isLoose = !isTieable_ || (to.keepsWay() && purpose_ != Purpose::connects);
    End end = isLoose ? End{there.place}
                      : endOnObjectAt(view, there, purpose_, document.selection().first());
    shown_.begin(document);
    const Result moved =
        changeEach(document, moving(*onlySelected(document), grip_->role, end),
                   [&](document::Draft& draft, NodeId id) {
                     moveGrip(draft, id, grip_->role, end, view.zoom().pixelsInDrawing(1));
                   });
    // A step that fails leaves the drawing as it was before the drag.
    if (!moved) cancel(view);
  }

  // The place of the release isn't used: what the last drag step has put into the drawing stands.
  void release(CZozivorView&, const Pointer&, const Pointer&) override { shown_.end(true); }
  void cancel(CZozivorView&) override { shown_.end(false); }

 private:
  std::optional<Grip> grip_;
  bool isTieable_ = false;
  Purpose purpose_ = Purpose::connects;
  ShownDrag shown_;
};

}  // namespace

void moveGrip(document::Draft& draft, NodeId id, LinkRole role, const End& to, double pixel) {
  if (const DimensionRecipe* const dimension = dimensionOf(*draft.find(id)))
    setMeasures(draft, id, moved(*dimension, role, to.place));
  // Read again after setMeasures(), so that the recipe handed to measureTo() below has the moved
  // place already.
  const Node node = *draft.find(id);
  if (!dimensionOf(node)) {
    // The points are in the object's own coordinates, so the page place goes back through the
    // inverse matrix. The start is the first point; any other role means the last.
    geometry::Path line = *node.path;
    (role == LinkRole::start ? line.points.front() : line.points.back()) =
        node.transformation.inverted().map(to.place);
    draft.change(id, [&](Node& changed) {
      changed.path = std::make_shared<const geometry::Path>(std::move(line));
    });
  }
  // The text and a leader's elbow have moved by now, and the ties of the other places stay as they
  // are.
  if (!canBeTied(node, role)) return;
  std::vector<document::Link> ties =
      node.details ? node.details->links.to : std::vector<document::Link>();
  // The old tie of this place goes in any case, so an end dropped on nothing becomes loose. Ties
  // to nodes that are gone are cleared away with it.
  std::erase_if(ties, [role](const document::Link& tie) {
    return tie.role == role || tie.node == document::noNode;
  });
  if (to.isTied()) ties.push_back(to.as(role));
  // A purpose of measuring implies a dimension recipe, so there is one to copy. measureTo() may
  // move the ends and replace the ties, hence the second setMeasures().
  if (to.isTied() && purposeOf(node) == Purpose::measures) {
    DimensionRecipe recipe = *dimensionOf(node);
    measureTo(draft.version(), pixel, role, recipe, ties);
    setMeasures(draft, id, recipe);
  }
  draft.link(id, std::move(ties));
}

std::vector<Grip> gripsOfSelection(const CZozivorDoc& document) {
  const Node* node = onlySelected(document);
  if (!node || !isFree(document.version(), *node, document::toChange)) return {};
  // The line of a connector is in its own coordinates and is mapped to the page here, whereas the
  // places in a recipe below are taken as they stand.
  if (node->pathType == document::PathType::connector && node->path && !node->path->isEmpty()) {
    return {{node->transformation.map(node->path->points.front()), LinkRole::start},
            {node->transformation.map(node->path->points.back()), LinkRole::end}};
  }
  const DimensionRecipe* dimension = dimensionOf(*node);
  if (!dimension) return {};
  using Kind = DimensionRecipe::Kind;
  // The text comes first on purpose of gripAt(), which takes the first of equally near grips: on a
  // straight leader, text and elbow coincide, and pulling the text moves both. A leader gets text,
  // start and vertex, an angular dimension these and the end, other kinds text, start and end.
  std::vector<Grip> grips{{dimension->text, LinkRole::control},
                          {dimension->start, LinkRole::start}};
  if (dimension->kind != Kind::leader) grips.push_back({dimension->end, LinkRole::end});
  if (dimension->kind == Kind::leader || dimension->kind == Kind::angular) {
    grips.push_back({dimension->vertex, LinkRole::vertex});
  }
  return grips;
}

std::optional<Grip> gripAt(const CZozivorView& view, Point place) {
  const std::vector<Grip> grips = gripsOfSelection(*view.GetDocument());
  const auto away = [&](const Grip& grip) { return length(RealPoint(grip.place) - place); };
  const auto nearest = std::ranges::min_element(grips, {}, away);
  // The reach is given in pixels and turned into drawing units, so it feels the same at any zoom.
  // With no grips at all, min_element() gives the end, which must not be dereferenced.
  const bool isNear =
      nearest != grips.end() && away(*nearest) <= view.zoom().pixelsInDrawing(nearness);
  return isNear ? std::optional(*nearest) : std::nullopt;
}

void GripMarks::show(std::vector<Grip> grips) {
  grips_ = std::move(grips);
  changed();
}

void GripMarks::Draw(Tarmis::IDrawingSurface& surface) {
  surface.PushBrushStyle({display::white});
  for (const Grip& grip : grips_) surface.DrawRectangleOnPoint(grip.place, {6, 6});
  surface.PopBrushStyle();
}

// The tool hands a press on a grip over by this identifier, so the state has to be registered
// before the node tool is used.
void registerGripDragging() {
  RegisterStateFactory(gripState, [] { return std::make_unique<GripDragging>(); });
}

}  // namespace tools
