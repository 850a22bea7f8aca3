/*
 * Brings found objects before the user in two ways. showFound takes one: it closes and opens
 * containers until the object can be worked on, then selects it, and withoutTrace keeps such steps
 * from marking the document as modified. SelectAllFound takes many: it settles on one page and
 * frame, asks about parents that are in the way, frees the chosen objects in one step and words
 * the outcome. Both first turn what was found into what is seen, through seenAs.
 */
#include "module/finding/SelectingFound.h"

#include <algorithm>
#include <unordered_set>

#include "base/Country.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/UnderWay.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "module/app/Messages.h"
#include "module/docview/ShowingObjects.h"
#include "module/selection/NodeTests.h"
#include "names/texts/finding.h"
#include "tools/base/Creation.h"

using document::Bar;
using document::Node;
using document::NodeId;
using document::TreeNodeType;
using document::Version;

namespace finding {

namespace {

const std::vector<NodeId>& openContainers(const WVGDoc& document) {
  return document.version().data().openContainers;
}

/// The outermost first.
std::vector<NodeId> containersAround(const Version& version, NodeId object) {
  std::vector<NodeId> all;
  for (const Node* each = document::containerOf(version, *version.find(object)); each;
       each = document::containerOf(version, *each)) {
    // The walk goes outwards, so each one is put at the front. The index is then the nesting
    // level, which lets showFound compare this list with the open containers.
    all.insert(all.begin(), each->id);
  }
  return all;
}

/// Looking at what is inside changes nothing that anybody has to save.
template <class Change>
void withoutTrace(WVGDoc& document, Change&& change) {
  // What the user had begun is no part of it.
  document::leave(document, document::Ground::place);
  // Read after leaving, so that whatever leaving changes still counts as a modification.
  const bool wasModified = document.IsModified();
  tools::report(document::allOrNothing(document, change));
  if (!wasModified) document.markAsGoodAsSaved();
}

/// Parents that keep an object from being selected together with others, the outermost first.
struct InTheWay {
  std::vector<NodeId> groups;
  std::vector<NodeId> containers;
  /// Groups that are left of rollovers when these are taken apart.
  std::vector<NodeId> states;

  bool isEmpty() const { return groups.empty() && containers.empty(); }
};
// Climbs from the object's parent and stops at the layer or at the contents of the open container,
// since what lies beyond does not hinder. The object itself is not counted.
InTheWay inTheWay(const Version& version, NodeId object) {
  InTheWay all;
  const NodeId open = document::openContents(version);
  const Node* inner = version.find(object);
  for (const Node* node = version.parent(*inner); node; node = version.parent(*node)) {
    if (node->treeNodeType == TreeNodeType::layer || node->id == open) break;
    // A container holds its objects in a group that the user never sees.
    const Node* const above = version.parent(*node);
    const bool isContents = above && document::contentsOf(version, *above) == node;
    if (node->treeNodeType == TreeNodeType::object) {
      all.containers.insert(all.containers.begin(), node->id);
    } else if (document::stateOfGroup(*node) != document::MouseState::none) {
      // Gathered from the inside outwards, unlike the other two lists.
      all.states.push_back(node->id);
    } else if (!isContents) {
      all.groups.insert(all.groups.begin(), node->id);
    }
  }
  return all;
}

/// Each once, in the order in which they come.
struct Nodes {
  std::vector<NodeId> all;
  std::unordered_set<NodeId> known;

  void add(const std::vector<NodeId>& more) {
    for (const NodeId id : more) {
      // The second part of the answer says whether the id is new: adding 4, 7, 4 leaves 4, 7.
      if (known.insert(id).second) all.push_back(id);
    }
  }
};

/// What the user sees of these, each once.
std::vector<NodeId> seenOf(const Version& version, const std::vector<NodeId>& objects) {
  Nodes seen;
  for (const NodeId id : objects) {
    if (const Node* const node = selection::seenAs(version, *version.find(id)))
      seen.add({node->id});
  }
  // A member of a local variable is not moved by itself; a plain return would copy the list.
  return std::move(seen.all);
}

/// Asked once for all objects. Nothing for Cancel.
class Question {
 public:
  explicit Question(TextId text) : text_(text) {}
  std::optional<bool> answer() {
    // The button is remembered, Cancel too, so the box appears at most once. No is the default.
    if (!button_)
      button_ = AppMessageBox(
          {.text = loadString(text_), .type = MB_YESNOCANCEL | MB_ICONQUESTION | MB_DEFBUTTON2});
    return *button_ == IDCANCEL ? std::nullopt : std::optional(*button_ == IDYES);
  }

 private:
  const TextId text_;
  std::optional<int> button_;
};

}  // namespace

std::string counted(std::size_t count, TextId one, TextId several) {
  return count == 1 ? loadString(one) : filled(loadString(several), {withSeparators(int(count))});
}

void closeContainers(WVGDoc& document, std::size_t openBefore) {
  // Without this, a call with nothing to close would still break off what the user had begun.
  if (openContainers(document).size() <= openBefore) return;
  withoutTrace(document, [&] {
    Result closed;
    while (closed && openContainers(document).size() > openBefore)
      closed = LogInsetraStopEdit(document);
    return closed;
  });
}

void showFound(WVGDoc& document, NodeId found, std::size_t openBefore) {
  const Version& version = document.version();
  const NodeId object = selection::seenAs(version, *version.find(found))->id;
  const std::vector<NodeId> around = containersAround(document.version(), object);
  // Finds how many containers can stay open. With A and B open and A and C around the object, the
  // lists part at index 1: with openBefore 0, A stays, B is closed, and C is the next to open.
  const auto same = std::ranges::mismatch(openContainers(document), around);
  const auto inCommon = std::size_t(same.in2 - around.begin());
  closeContainers(document, std::max(inCommon, openBefore));
  tools::report(goTo(document, object));
  // To look at something is no reason to lose what could be redone.
  const bool keepsRedo = document.GetTransactionMgr()->CanRedoTransaction().has_value();
  // The number of open containers is also the index of the next one to open. The size is compared
  // first, so that around[open] exists. A locked container ends the way inwards; the object is
  // selected all the same.
  const auto canOpen = [&] {
    const std::size_t open = openContainers(document).size();
    return !keepsRedo && open < std::min(around.size(), document::mostOpenContainers) &&
           isFree(document.version(), *document.version().find(around[open]), {Bar::locked});
  };
  if (canOpen()) {
    withoutTrace(document, [&] {
      Result opened;
      while (opened && canOpen())
        opened =
            LogInsetraStartEdit(document, document.handle(around[openContainers(document).size()]));
      return opened;
    });
  }
  selectAndShow(document, {document.handle(object)});
}

// Judges the objects by the version taken at the start. The document changes only after the last
// question, so Cancel leaves it as it was. At least one found object has to be one that is seen,
// since page and frame are taken from it.
std::optional<std::string> SelectAllFound(WVGDoc& document, const std::vector<NodeId>& found) {
  const Version before = document.latest();
  const std::vector<NodeId> objects = seenOf(before, found);
  const auto isOnActivePage = [&](NodeId id) {
    return pageWhereSeen(before, *before.find(id)) == before.data().activePage;
  };
  const auto isInActiveFrame = [&](NodeId id) {
    return isOnActivePage(id) &&
           isSeenIn(before, *before.find(id), before.data().shownFrames.active);
  };
  // One object decides on page and frame: preferably one in the active frame, else one on the
  // active page, else the first.
  auto first = std::ranges::find_if(objects, isInActiveFrame);
  if (first == objects.end()) first = std::ranges::find_if(objects, isOnActivePage);
  if (first == objects.end()) first = objects.begin();
  const NodeId page = pageWhereSeen(before, *before.find(*first));
  const int frame = frameWhereSeen(before, *before.find(*first));

  Question aboutGroups(texts::searchInGroups);
  Question aboutContainers(texts::searchInContainers);
  std::vector<NodeId> chosen;
  Nodes groups;
  Nodes containers;
  Nodes states;
  std::size_t onOtherPages = 0;
  std::size_t inOtherFrames = 0;
  std::size_t leftOut = 0;
  for (const NodeId id : objects) {
    if (pageWhereSeen(before, *before.find(id)) != page) {
      ++onOtherPages;
      continue;
    }
    if (!isSeenIn(before, *before.find(id), frame)) {
      ++inOtherFrames;
      continue;
    }
    const InTheWay way = inTheWay(before, id);
    bool isMeant = isFree(before, *before.find(id), {Bar::locked});
    // Containers come first. A locked object, or a No about its containers, skips what is left, so
    // nobody is asked about parents of an object that stays out anyway.
    for (const auto& [parents, question] :
         {std::pair{&way.containers, &aboutContainers}, std::pair{&way.groups, &aboutGroups}}) {
      if (!isMeant || parents->empty()) continue;
      const std::optional<bool> answer = question->answer();
      if (!answer) return std::nullopt;
      isMeant = *answer;
    }
    if (!isMeant) {
      ++leftOut;
      continue;
    }
    groups.add(way.groups);
    containers.add(way.containers);
    states.add(way.states);
    chosen.push_back(id);
  }

  // All that is chosen is seen where this one is.
  if (!chosen.empty()) tools::report(goTo(document, *first));
  if (!groups.all.empty() || !containers.all.empty()) {
    const Result freed = document::allOrNothing(document, [&] {
      document.GetTransactionMgr()->NameStep(loadString(texts::searchSelectStep));
      // What lies further out is opened first, so that all end on one level.
      for (const NodeId id : containers.all) {
        // One failure here gives up the whole step, unlike with the groups below.
        if (const auto out = LogInsetraExtract(document, document.handle(id)); !out)
          return out.result();
      }
      // One that holds together is no reason to leave out the others.
      for (const Nodes& each : {states, groups}) {
        for (const NodeId id : each.all) (void)LogUngroup({document, {document.handle(id)}});
      }
      return Result();
    });
    tools::report(freed);
    if (!freed) return std::nullopt;
    // A found group may itself have been taken apart. It is gone then, and does not count as left
    // out.
    std::erase_if(chosen, [&](NodeId id) { return !document.version().find(id); });
    // Where a group did not come apart, its objects still cannot be selected with the others.
    leftOut += std::erase_if(
        chosen, [&](NodeId id) { return !inTheWay(document.version(), id).isEmpty(); });
  }
  if (!chosen.empty()) selectAndShow(document, document.handles(chosen));
  std::string answer = counted(chosen.size(), texts::searchOneSelected, texts::searchSelected);
  // A count of zero adds nothing: 3 selected and 1 on another page give two sentences.
  const auto add = [&answer](std::size_t count, TextId one, TextId several) {
    if (count > 0) answer += ' ' + counted(count, one, several);
  };
  add(onOtherPages, texts::searchOneOnOtherPage, texts::searchOnOtherPages);
  add(inOtherFrames, texts::searchOneInOtherFrame, texts::searchInOtherFrames);
  add(leftOut, texts::searchOneLeftOut, texts::searchLeftOut);
  return answer;
}

}  // namespace finding
