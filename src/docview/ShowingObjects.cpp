#include "module/docview/ShowingObjects.h"

#include "document/DocumentData.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGView.h"

document::NodeId pageWhereSeen(const document::Version& version, const document::Node& node) {
  const document::Node* const page = version.pageOf(node);
  return !page || page->flags.master ? version.data().activePage : page->id;
}

Result goToPageOf(WVGDoc& document, document::NodeId node) {
  const document::Version& version = document.version();
  return document.SetCurrentPage(document.handle(pageWhereSeen(version, *version.find(node))));
}

void selectAndShow(WVGDoc& document, const document::Nodes& objects) {
  selection::choose(document, objects);
  const document::Version& version = document.version();
  Rect box;
  for (const WNodeHandle& each : objects)
    box.include(version.box(*version.find(each.GetStaticID())));
  if (WVGView* const view = GetActiveVGView()) view->ZoomMgr()->scrollIntoView(box);
}
