#include "module/docview/ShowingObjects.h"

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGView.h"

document::NodeId pageWhereSeen(const document::Version& version, const document::Node& node) {
  const document::Node* const page = version.pageOf(node);
  return !page || page->flags.master ? version.data().activePage : page->id;
}

int frameWhereSeen(const document::Version& version, const document::Node& node) {
  const int active = version.data().shownFrames.active;
  if (isSeenIn(version, node, active)) return active;
  for (int frame = 1; frame <= lastFrame(version); ++frame)
    if (isSeenIn(version, node, frame)) return frame;
  return active;
}

int framesAsPages(const document::Version& version) {
  return version.pages().size() == 1 ? lastFrame(version) : 1;
}

bool canGoTo(const document::Version& version, const document::Node& node) {
  return isFree(version, node, document::toChoose - document::elsewhere);
}

Result goToPageOf(WVGDoc& document, document::NodeId node) {
  const document::Version& version = document.version();
  return document.SetCurrentPage(document.handle(pageWhereSeen(version, *version.find(node))));
}

Result goTo(WVGDoc& document, document::NodeId node) {
  const int frame = frameWhereSeen(document.version(), *document.version().find(node));
  const Result gone = goToPageOf(document, node);
  if (gone) document.SetActiveFrame(frame);
  return gone;
}

void selectInAnyFrame(WVGDoc& document, const document::Selection& selection) {
  const int frame = document.GetActiveFrame();
  document.TreeMgr()->restore(selection);
  for (const document::NodeId id : selection.ids()) {
    const document::Node* const node = document.version().find(id);
    if (!node || document.selection().contains(id)) continue;
    // What is selected where it is seen stays so in all frames.
    document.SetActiveFrame(frameWhereSeen(document.version(), *node));
    document.TreeMgr()->restore(selection);
  }
  document.SetActiveFrame(frame);
}

void selectAndShow(WVGDoc& document, const document::Nodes& objects) {
  selection::choose(document, objects);
  const document::Version& version = document.version();
  Rect box;
  for (const WNodeHandle& each : objects)
    box.include(boxWithBody(version, *version.find(each.GetStaticID())));
  if (WVGView* const view = GetActiveVGView()) view->ZoomMgr()->scrollIntoView(box);
}
