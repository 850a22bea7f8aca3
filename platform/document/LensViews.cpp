#include "document/LensViews.h"

#include <algorithm>
#include <tuple>

#include "document/CoveredAreas.h"
#include "document/EffectGroups.h"
#include "document/PointSharing.h"
#include "document/operations/shapes/Ties.h"
#include "document/snapping/ObjectPoints.h"

namespace document {

namespace {

std::optional<Point> viewOf(const Node* lens) {
  return lens && lens->details && lens->details->lens ? lens->details->lens->viewPoint
                                                      : std::nullopt;
}

/// What a lens shows of another place: the smallest thing there, or else beside it, and of a copy
/// and its original the one that `goes`. What fills all of the lens is only the ground. Null for
/// other nodes.
const Node* shownBy(const Version& version, const Node* lens,
                    const std::function<bool(const Node&)>& goes) {
  const auto place = viewOf(lens);
  const Node* const page = place ? version.pageOf(*lens) : nullptr;
  if (!page) return nullptr;
  const Rect& size = version.box(*lens);
  const RealPoint reach = RealPoint(double(size.width()), double(size.height())) *
                          (0.5 / enlargementOf(*lens->details->lens));
  const Rect seen = Rect::between(rounded(*place - reach), rounded(*place + reach));
  const Node* shown = nullptr;
  enum class Lies { there, beside, below };
  std::tuple least(Lies::below, HUGE_VAL, false);
  for (const Node* const piece : version.drawn(*page, seen)) {
    if (piece == lens || piece->pathType == PathType::connector ||
        isPartOfDimension(version, *piece))
      continue;
    Rect box = version.box(*piece);
    const Lies lies = box.contains(seen)     ? Lies::below
                      : box.contains(*place) ? Lies::there
                                             : Lies::beside;
    box.include(*place);
    const std::tuple rank(lies, double(box.width()) * double(box.height()), !goes(*piece));
    if (rank >= least) continue;
    least = rank;
    shown = piece;
  }
  return shown;
}

/// How far a place on a body lies on the way from its shape to its other end.
double partOfWay(const Version& version, const Node& body, const Node& shape, RealPoint place) {
  const auto isThere = [&](const Node& side) { return side.path && surrounds(side, place); };
  if (!lidOf(version, body) && isThere(shape)) return 0;
  const Node* seen = nullptr;
  version.forEachChild(body, [&](const Node& side) {
    if (!seen || isThere(side)) seen = &side;
  });
  return seen ? partOfDepth(version, *seen, place).value_or(0) : 0;
}

/// Where a place on a piece has gone. On a body it stays as high above the shape.
RealPoint placeNow(const Draft& draft, const Node& piece, RealPoint place, const Matrix& move) {
  const Node* const body = bodyOf(draft.before(), piece);
  const Node* const now = body ? draft.find(body->id) : nullptr;
  if (!now) return move.map(place);
  const double part = partOfWay(draft.before(), *body, shapeOfBody(draft.before(), piece), place);
  return move.map(place - wayOf(effectOf(*body)) * part) + wayOf(effectOf(*now)) * part;
}

}  // namespace

double enlargementOf(const fills::Lens& lens) {
  return lens.kind == fills::LensKind::magnify ? std::clamp(lens.rate, 0.1, 100.0) : 1;
}

bool showsOneOf(const Version& version, const Node& lens, const std::vector<NodeId>& nodes) {
  const auto isAmong = [&](const Node& piece) {
    return std::ranges::any_of(nodes, [&](NodeId id) { return version.isWithin(piece, id); });
  };
  const Node* const shown = shownBy(version, &lens, isAmong);
  return shown && isAmong(*shown);
}

void takeViewsAlong(Draft& draft, const std::unordered_set<NodeId>& movedLenses) {
  const Version& before = draft.before();
  const auto moveOf = [&](const Node& piece) {
    // Pieces that an effect shows are made anew, but the whole lies as its object does.
    const Node* was = &piece;
    for (const Node* at = was; at; at = before.parent(*at))
      if (isEffectGroup(*at)) was = at;
    const Node* const is = draft.find(was->id);
    return is ? then(was->transformation.inverted(), is->transformation) : Matrix();
  };
  for (const NodeId id : movedLenses) {
    const Node* const was = before.find(id);
    const Node* const shown =
        shownBy(before, was, [&](const Node& piece) { return !moveOf(piece).isIdentity(); });
    if (!shown || !viewOf(draft.find(id))) continue;
    // From where it lay before: a step may move things several times.
    const Point view = rounded(placeNow(draft, *shown, RealPoint(*viewOf(was)), moveOf(*shown)));
    if (view == viewOf(draft.find(id))) continue;
    draft.changeDetails(id, [&](Details& details) {
      auto lens = std::make_shared<fills::Lens>(*details.lens);
      lens->viewPoint = view;
      details.lens = std::move(lens);
    });
  }
}

}  // namespace document
