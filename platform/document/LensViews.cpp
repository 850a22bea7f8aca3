#include "document/LensViews.h"

#include "document/EffectGroups.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Lens.h"

namespace document {

namespace {

/// Where an object has gone in this step; none where it stayed.
std::optional<Matrix> moveOf(const Draft& draft, NodeId id) {
  const Node *const was = draft.before().find(id), *const is = draft.find(id);
  if (!was || !is || was->transformation == is->transformation ||
      !was->transformation.isInvertible())
    return std::nullopt;
  return then(was->transformation.inverted(), is->transformation);
}

/// The place that a lens showed before this step: a step may move things several times.
Point placeShown(const Draft& draft, const Node& lens) {
  const Node* const was = draft.before().find(lens.id);
  const bool hadPlace = was && was->details && was->details->lens && was->details->lens->viewPoint;
  return *(hadPlace ? *was : lens).details->lens->viewPoint;
}

/// Pieces that an effect shows are made anew wherever its object goes. Any other goes by itself.
const Node& leaderOf(const Version& version, const Node& piece) {
  for (const Node* around = &piece; around; around = version.parent(*around)) {
    if (!isEffectGroup(*around)) continue;
    const Node* leader = version.find(controlsOf(*around).front());
    // Groups lie as their members do.
    while (leader->treeNodeType != TreeNodeType::object && !leader->children.isEmpty())
      leader = version.find(leader->children.front());
    return leaderOf(version, *leader);
  }
  return piece;
}

/// What the smallest thing has done that lies at the place that a lens shows.
std::optional<Matrix> moveOfView(const Draft& draft, const Node& lens, const Matrix& move) {
  // What comes together with a new one lies where that has been moved.
  const bool isNew = !draft.before().find(lens.id);
  const Version& version = isNew ? draft.version() : draft.before();
  const Point told = placeShown(draft, lens), place = isNew ? move.map(told) : told;
  const Node* const page = version.pageOf(*version.find(lens.id));
  if (!page) return std::nullopt;
  const Rect& size = version.box(lens);
  const RealPoint reach(double(size.width()) / 2, double(size.height()) / 2);
  std::vector<NodeId> there;
  page->places.find(Rect::between(rounded(place - reach), rounded(place + reach)), there);

  std::optional<Matrix> found;
  double least = HUGE_VAL;
  for (const NodeId id : there) {
    const Node& piece = *version.find(id);
    if (id == lens.id || piece.pathType == PathType::connector || isPartOfDimension(version, piece))
      continue;
    const NodeId object = leaderOf(version, piece).id;
    const auto own = !isNew                        ? moveOf(draft, object)
                     : draft.before().find(object) ? std::nullopt
                                                   : std::optional(move);
    Rect box = version.box(piece);
    box.include(place);
    const double area = double(box.width()) * double(box.height());
    // A copy lies where its original does before it is moved.
    constexpr double rounding = 1.001;
    if (own ? area > least * rounding : area * rounding >= least) continue;
    least = area;
    found = own;
  }
  return found;
}

}  // namespace

void takeViewsAlong(Draft& draft, const std::unordered_map<NodeId, Matrix>& movedLenses) {
  for (const auto& [id, move] : movedLenses) {
    const Node* const lens = draft.find(id);
    if (!lens || !lens->details->lens || !lens->details->lens->viewPoint) continue;
    const Point place =
        moveOfView(draft, *lens, move).value_or(Matrix()).map(placeShown(draft, *lens));
    if (place == *lens->details->lens->viewPoint) continue;
    auto shown = std::make_shared<fills::Lens>(*lens->details->lens);
    shown->viewPoint = place;
    draft.changeDetails(id, [&](Details& details) { details.lens = std::move(shown); });
  }
}

}  // namespace document
