#include "module/automation/special/coVGConnector.h"

#include <algorithm>

#include "document/Node.h"
#include "document/Step.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/SnapPoint.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using document::Link;
using document::LinkRole;

coVGConnector::coVGConnector(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
    : ShapePart(type(), std::move(drawing), node, [](const document::Node& each) {
        return each.pathType == document::PathType::connector && each.path &&
               !each.path->points.empty();
      }) {}

template <LinkRole end>
ComPtr<coVGSnapPoint> coVGConnector::point() const {
  const std::vector<Point>& points = data().path->points;
  const Point place =
      data().transformation.map(end == LinkRole::start ? points.front() : points.back());
  if (data().details) {
    const std::vector<Link>& ties = data().details->links.to;
    const auto tie = std::ranges::find(ties, end, &Link::role);
    if (tie != ties.end() && tie->node != document::noNode)
      return makeCom<coVGSnapPoint>(drawing(), place, tie->node, document().handle(tie->node),
                                    tie->point);
  }
  return makeCom<coVGSnapPoint>(drawing(), place, data().id);
}

template <LinkRole end>
void coVGConnector::attach(ComPtr<coVGSnapPoint> point) const {
  if (!point || (point->shape() && point->shape() == node())) throw com::Error(E_INVALIDARG);
  if (point->shape() && point->drawing() != drawing())
    com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  std::vector<Link> ties;
  if (data().details) ties = data().details->links.to;
  const bool wasTied = std::erase_if(ties, [](const Link& tie) { return tie.role == end; }) > 0;
  if (point->shape()) ties.push_back({end, point->shape().GetStaticID(), point->index()});
  using document::Operation;
  need(document::changeEach(
      subject(), wasTied ? Operation::retieConnector : Operation::tieConnector,
      [&](document::Draft& draft, document::NodeId id) { draft.link(id, std::move(ties)); }));
}

const com::Class& coVGConnector::type() {
  using C = coVGConnector;
  static const com::Class type(
      "Connector",
      {com::property("StartPoint", &C::point<LinkRole::start>, &C::attach<LinkRole::start>),
       com::property("EndPoint", &C::point<LinkRole::end>, &C::attach<LinkRole::end>)});
  return type;
}
