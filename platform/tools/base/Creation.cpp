#include "tools/base/Creation.h"

#include <cstdlib>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/DocumentData.h"
#include "document/Log.h"
#include "fills/Outline.h"
#include "windows/CWinApp.h"

namespace tools {

namespace {

constexpr int objectCreate = 20;

}  // namespace

Rect boxOf(const Pointer& from, const Pointer& to) {
  double width = double(to.place.x) - from.place.x;
  double height = double(to.place.y) - from.place.y;
  if (to.control) {
    const double side = std::max(std::abs(width), std::abs(height));
    width = std::copysign(side, width);
    height = std::copysign(side, height);
  }
  const RealPoint corner = from.place;
  const RealPoint start = to.shift ? corner - RealPoint{width, height} : corner;
  return Rect::between(rounded(start), rounded(corner + RealPoint{width, height}));
}

Result create(CZozivorView& view, document::Node node) {
  CZozivorDoc& document = *view.GetDocument();
  if (!node.outline) node.outline = std::make_shared<fills::Outline>();
  document::NodeId id = document::noNode;
  const Result added = document.edit([&](document::Draft& draft) {
    id = draft.add(std::move(node),
                   document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  });
  if (!added) return added;
  const WNodeHandle made = document.handle(id);
  document.TreeMgr()->ClearSel();
  document.TreeMgr()->SelectNode(made);
  return document::log({document, {made}}, objectCreate);
}

void report(const Result& result) {
  if (!result) AfxMessageBox(result.reason(), MB_OK | MB_ICONEXCLAMATION);
}

}  // namespace tools
