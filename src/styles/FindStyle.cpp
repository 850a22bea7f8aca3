/*
 * Finds the next use of a style, first in the text that is being edited and then among the objects
 * of the document. The objects are gathered page by page from the active one on, and the list is
 * turned so that what follows the selected object comes first. That object is then brought into
 * view and selected, so repeated calls walk through the uses in a circle.
 */
#include "module/styles/FindStyle.h"

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/StyledLook.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ShowingObjects.h"
#include "module/selection/NodeTests.h"
#include "module/selection/StyleUse.h"
#include "names/texts/styles.h"

using document::Node;
using document::NodeId;

namespace {

// The kinds are compared first, so a text style and an object style that share a name are not
// taken for each other.
bool uses(const WVGDoc& document, const Node& object, const WStyle& style) {
  if (document::styleKindOf(object) != style.kind()) return false;
  return document::isText(object)
             ? usesTextStyle(document.handle(object), style.GetName())
             : document::styleOf(document.version(), object)->GetName() == style.GetName();
}

/// In the text that is being edited, behind the caret. False when it has no further place.
bool selectNextParagraph(const WVGDoc& document, const WStyle& style) {
  OnscreenText* const edited = OnscreenText::of(document);
  if (!edited || edited->frame().GetPathType() != document::PathType::paragraphText ||
      style.kind() != styles::Kind::paragraphText)
    return false;
  TEXT& text = edited->stream();
  const text::Story& story = *text.story();
  // Starts one paragraph behind the end of the selection: with that in paragraph 2, the search
  // begins at 3. It does not wrap round to the start; false sends the caller on to the objects.
  for (int i = story.place(text.GetSelection().end).paragraph + 1; i < story.paragraphCount();
       ++i) {
    if (story.paragraph(i).format->style != style.GetName()) continue;
    const int start = story.position({i, 0});
    text.Select({start, start + story.paragraph(i).length()});
    edited->refresh();
    return true;
  }
  return false;
}

}  // namespace

Result selectNextWithStyle(WVGDoc& document, const WStyle& style) {
  if (selectNextParagraph(document, style)) return {};
  const document::Version& version = document.version();
  // From the active page on, and back to it.
  std::vector<const Node*> pages = version.pages();
  const auto active = std::ranges::find(pages, version.data().activePage, &Node::id);
  // With pages 1, 2, 3, 4 and page 3 active, the order becomes 3, 4, 1, 2.
  if (active != pages.end()) std::ranges::rotate(pages, active);
  std::vector<NodeId> places;
  for (const Node* const page : pages) places.push_back(page->id);
  places.insert(places.end(), {document::masterRoot, document::symbolRoot});
  std::vector<NodeId> found;
  for (const Node* const object : everythingIn(version, places)) {
    if (object->treeNodeType != document::TreeNodeType::object || !uses(document, *object, style))
      continue;
    // What is kept is the object seen in place of this one, which may be another.
    const Node* const seen = selection::seenAs(version, *object);
    const bool isAtHand = seen && isFree(version, *seen, document::toClick - document::elsewhere);
    // A symbol may show several.
    if (isAtHand && (seen == object || std::ranges::count(found, seen->id) == 0))
      found.push_back(seen->id);
  }
  const auto last =
      std::ranges::find_if(found, [&](NodeId id) { return document.selection().contains(id); });
  // The selected object goes last: A, B, C with B selected become C, A, B. If B is the only one
  // found it stays in front, and the next test reports that there is no other.
  if (last != found.end()) std::ranges::rotate(found, last + 1);
  if (found.empty() || document.selection().contains(found.front())) {
    return Result::failure(filled(loadString(texts::styleNotUsed), {nameForUser(style)}));
  }
  restartBaseState();
  if (const Result gone = goTo(document, found.front()); !gone) return gone;
  selection::choose(document, {document.handle(found.front())});
  return {};
}
