#include "tools/base/Pointing.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/DocumentData.h"
#include "document/Pick.h"

namespace tools {

const document::Node* objectAt(const CZozivorView& view, Point place, double pixels) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* page = version.find(version.data().activePage);
  const double within = view.zoom().pixelsInDrawing(pixels);
  return page ? document::objectAt(version, *page, place, within) : nullptr;
}

}  // namespace tools
