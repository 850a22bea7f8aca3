// Whatever is done to what a group holds, its clone holds the same, and what was changed in the
// clone itself stays.
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <random>
#include <set>

#include "document/Clones.h"
#include "document/Step.h"
#include "document/Symbols.h"
#include "document/Within.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Shaping.h"
#include "fills/Fill.h"
#include "harness/Reopening.h"
#include "harness/Seeds.h"
#include "platform/document/Drawing.h"
#include "platform/document/Dump.h"
#include "platform/geometry/shapes.h"

using document::Node;
using document::NodeId;
using document::Subject;
using document::TreeNodeType;

namespace {

// Walks at random through the operations on a group and its clone, and checks after the steps what
// must hold between the two. SetUp builds a group within a group and clones the outer one; step
// then picks members and an operation, carries it out and notes its name. The tests differ in
// where the steps happen: in the original alone, in either, or across both. Operations may replace
// or remove nodes, so numbers are kept instead of pointers, and each is looked up anew. The
// parameter seeds all choices, and the noted steps are told when a check fails.
class ClonesWalk : public testing::TestWithParam<int> {
 protected:
  ZAdadTransDoc document;
  // Refers into the document, which must therefore be declared before it.
  CTransactionMgr& history = *document.GetTransactionMgr();
  std::mt19937 random{unsigned(GetParam())};
  NodeId group = document::noNode, clone = document::noNode;
  std::string steps;

  void SetUp() override {
    std::vector<Node> nodes;
    // Each rectangle differs in height and overlaps the next by 3'000: for i = 1 it spans 7'000 to
    // 17'000 across, for i = 2 14'000 to 24'000. So shaping meets shapes that overlap as well as
    // some that lie apart.
    for (int i = 0; i < 6; ++i) {
      nodes.push_back(drawing::curve({}));
      nodes.back().path = std::make_shared<const geometry::Path>(
          shapes::rectangle(i * 7'000, i * 3'000, i * 7'000 + 10'000, i * 3'000 + 9'000 + i * 500));
    }
    const auto handles = document.handles(drawing::add(document, std::move(nodes)));
    // An inner group lets the steps happen at two depths, and between them.
    const WNodeHandle inner = *LogGroup({document, {handles[0], handles[1]}});
    const WNodeHandle outer =
        *LogGroup({document, {inner, handles[2], handles[3], handles[4], handles[5]}});
    group = outer.GetStaticID();
    clone = LogClone({document, {outer}}, {0, 300'000})->front().GetStaticID();
  }

  // From 0 to one less than the bound, which must be above 0 as it divides.
  int number(int below) { return int(random() % unsigned(below)); }
  // Null once the object is gone. The helpers below don't check for that, so they need numbers
  // that are still there.
  const Node* find(NodeId id) const { return document.version().find(id); }
  bool isObject(NodeId id) const { return find(id)->treeNodeType == TreeNodeType::object; }

  /// What the user can choose in a group.
  std::vector<NodeId> membersOf(NodeId whole) const {
    std::vector<NodeId> members;
    // Holders are left out, but the walk goes on to what they hold. An instance of a symbol counts
    // itself, while its contents don't.
    forEachBelow(document.version(), *find(whole), [&](const Node& each) {
      if (!isHolder(document.version(), each)) members.push_back(each.id);
      return each.treeNodeType != TreeNodeType::symbolInstance;
    });
    return members;
  }

  /// Those in the clone that follow a member of the original.
  std::vector<NodeId> clonesOfMember(NodeId member) const {
    // Clones elsewhere drop out, such as those that a step made within the original.
    std::vector<NodeId> clones = clonesOf(document.version(), *find(member));
    std::erase_if(clones,
                  [&](NodeId id) { return !document.version().isWithin(*find(id), clone); });
    return clones;
  }

  /// Does something to one or two members of a group. Mostly they lie beside each other.
  bool step(NodeId whole) { return step(whole, membersOf(whole)); }
  // False where nothing was done, so that the caller can skip its checks. There must be at least
  // one member, as the first is looked at before they are counted.
  bool step(NodeId whole, std::vector<NodeId> members) {
    std::ranges::shuffle(members, random);
    const NodeId parent = find(members.front())->parent;
    // In three cases of four only members with the same parent as the first remain. In the fourth
    // the two may come from different groups.
    if (number(4)) std::erase_if(members, [&](NodeId id) { return find(id)->parent != parent; });
    if (members.size() < 2) return false;
    const NodeId one = members[0], other = members[1];
    // The subject without objects is for operations on the drawing itself, such as ending the edit
    // of contents.
    const Subject first{document, {document.handle(one)}}, drawing{document, {}},
        both{document, {document.handle(one), document.handle(other)}};
    const std::pair<const char*, std::function<bool()>> kinds[] = {
        {"group", [&] { return bool(LogGroup(both)); }},
        {"ungroup", [&] { return bool(LogUngroup(first)); }},
        {"ungroup all", [&] { return bool(LogUngroupAll(first)); }},
        {"delete", [&] { return bool(LogObjectDelete(first)); }},
        {"duplicate",
         [&] {
           return bool(LogObjectDuplicate(first, {3'000, 20'000}));
         }},
        {"to front", [&] { return bool(LogArrangeToFront(first)); }},
        {"reverse", [&] { return bool(LogArrangeReverse(both)); }},
        {"place inside",
         [&] {
           // A group would hold a copy in each of its shapes.
           return isObject(other) && LogInsetraPlaceInside(first, both.nodes()[1], number(2));
         }},
        {"take out", [&] { return bool(LogInsetraExtract(drawing, document.handle(one))); }},
        {"edit contents", [&] { return editContents(one); }},
        {"combine", [&] { return bool(LogCombine(both)); }},
        {"break apart", [&] { return bool(LogBreakApart(first)); }},
        {"shape",
         [&] {
           // One of the first three kinds of shaping.
           IDrawShapingData data{.kind = IDrawShapingData::Kind(number(3))};
           data.keepsTarget = number(3) == 0;
           return bool(LogWeld(both, data));
         }},
        {"replace", [&] { return bool(LogObjectsReplace(first, document.handle(other))); }},
        // One that was made in the clone follows for itself.
        {"symbol", [&] { return whole == group && LogSymbolCreate(both, ""); }},
        {"revert symbol", [&] { return bool(LogSymbolRevert(first)); }},
        {"rollover", [&] { return bool(LogROCreate(first)); }},
        {"break rollover", [&] { return bool(LogROBreakApart(first)); }},
        {"move",
         [&] {
           return bool(LogDistortMove(first, {5'000, 1'000}));
         }},
        {"mirror", [&] { return bool(LogDistortStretch(first, -1, 1)); }},
    };
    const auto& [name, carryOut] = kinds[number(int(std::size(kinds)))];
    const std::size_t done = history.GetNumUndos();
    // An operation may report success and yet leave no entry to undo. Such a step counts as not
    // done and isn't noted.
    if (!carryOut() || history.GetNumUndos() == done) return false;
    steps += std::string(name) + (whole == clone ? " in the clone, " : ", ");
    return true;
  }

  /// Other contents than before, in one step.
  bool editContents(NodeId container) {
    const Subject drawing{document, {}};
    if (!isObject(container) || !LogInsetraStartEdit(drawing, document.handle(container)))
      return false;
    // Only the number is kept, as the deletion that may follow changes the drawing.
    const NodeId inside = groupInside(document.version(), *find(container))->id;
    // Half the time what was inside goes first. The result doesn't matter, for the curve added
    // next changes the contents either way.
    if (number(2)) (void)LogObjectDelete({document, document.handles(membersOf(inside))});
    const auto add = [&](document::Draft& draft) {
      return Outcome(std::vector{
          draft.add(drawing::curve({3'000, 4'000}, 2'000), document::Spot::frontOf(inside))});
    };
    (void)addObjects(document, document::Operation::createObject, document::Selects::nothing, add);
    // Without this the container would still be open for editing when the next step begins.
    return bool(LogInsetraStopEdit(drawing));
  }
};

}  // namespace

TEST_P(ClonesWalk, AClonedGroupLooksLikeItsOriginal) {
  // Boxes of the objects, measured from the lower left corner of the whole, so that the distance
  // between original and clone drops out. They come in the order of the walk, and a different
  // order of objects counts as a difference, too.
  const auto layoutOf = [&](NodeId id) {
    const Rect whole = document.version().box(*find(id));
    const Matrix home = Matrix::translation(-whole.left, -whole.bottom);
    std::vector<Rect> layout;
    forEachWithin(document.version(), *find(id), [&](const Node& each) {
      if (isObject(each.id)) layout.push_back(home.mapBox(document.version().box(each)));
    });
    return layout;
  };
  const auto isNear = [](const Rect& a, const Rect& b) {
    constexpr int rounding = 8;
    // Asked both ways, since a small box inside a large one would pass one way alone. Each side
    // may thus be off by 8: edges at 100 and 107 are near, at 100 and 109 not.
    return a.grown(rounding).contains(b) && b.grown(rounding).contains(a);
  };
  // What was coloured in the clone, by what it follows.
  std::map<NodeId, fills::Fill> coloured;
  const auto colour = [&] {
    const std::vector<NodeId> members = membersOf(clone);
    const NodeId id = members[std::size_t(number(int(members.size())))];
    if (!isObject(id)) return;
    const fills::Fill fill(colour::Colour::rgb(number(256), 100, 200));
    ASSERT_TRUE(changeEach({document, {document.handle(id)}}, document::Operation::replaceObject,
                           [&](document::Draft& draft, NodeId object) {
                             draft.change(object, [&](Node& node) {
                               node.fill = std::make_shared<fills::Fill>(fill);
                             });
                           }));
    // Filed under the original, since that is what later steps act on. A second colour for the
    // same object replaces the first.
    coloured.insert_or_assign(masterOf(*find(id)), fill);
  };
  Reopening reopening;
  for (int i = 0; i < 12; ++i) {
    if (number(3) == 0) colour();
    // Taken after the colouring, so that undoing the step must lead back to the coloured clone.
    const std::string before = drawing::dump(document.version());
    const std::size_t done = history.GetNumUndos();
    if (!step(group)) continue;
    if (!find(group)) break;
    // While the original stands, a step among its members may not cost it its clone.
    ASSERT_TRUE(find(clone)) << steps;
    ASSERT_TRUE(std::ranges::equal(layoutOf(clone), layoutOf(group), isNear)) << steps;
    for (const auto& [master, fill] : coloured) {
      // An original that was deleted or has left the group no longer says anything about the
      // clone.
      if (!find(master) || !document.version().isWithin(*find(master), group)) continue;
      const auto clones = clonesOfMember(master);
      // Exactly one follower, and still in its own colour: neither lost, doubled nor painted over
      // by the step.
      ASSERT_TRUE(clones.size() == 1 && *find(clones[0])->fill == fill) << steps << master;
    }
    ASSERT_EQ(reopening.fault(document.snapshot()), "") << steps;
    const std::string after = drawing::dump(document.version());
    // One step may leave several entries in the history. All of them are undone and redone, and
    // the dump must match at both ends.
    const std::size_t all = history.GetNumUndos() - done;
    for (std::size_t each = 0; each < all; ++each) ASSERT_TRUE(history.Undo());
    ASSERT_TRUE(drawing::dump(document.version()) == before) << steps;
    for (std::size_t each = 0; each < all; ++each) ASSERT_TRUE(history.Redo());
    ASSERT_TRUE(drawing::dump(document.version()) == after) << steps;
  }
}

TEST_P(ClonesWalk, AClonedGroupKeepsWhatWasDoneInIt) {
  // Curves put straight into the clone, which follow nothing in the original.
  std::set<NodeId> added;
  // How many followers each member of the original had in the clone when last counted.
  std::map<NodeId, std::size_t> clones;
  for (int i = 0; i < 20; ++i) {
    const bool isInClone = number(2);
    if (isInClone && number(3) == 0) {
      const std::vector<NodeId> members = membersOf(clone);
      // The new curve goes beside a member chosen at random, so it may land in the outer group or
      // deeper.
      const NodeId around = find(members[std::size_t(number(int(members.size())))])->parent;
      const auto add = [&](document::Draft& draft) {
        added.insert(draft.add(drawing::curve({0, 310'000}), document::Spot::frontOf(around)));
        return Result();
      };
      ASSERT_TRUE(Unlogged::edit(document, add));
    } else if (!step(isInClone ? clone : group)) {
      continue;
    }
    if (!find(group) || !find(clone) || masterOf(*find(clone)) != group) break;
    // Only a step in the clone may take away what was added there. After one in the original
    // nothing is struck off, so the next line demands that all of it is still there.
    if (isInClone) std::erase_if(added, [&](NodeId id) { return !find(id); });
    for (const NodeId id : added) ASSERT_TRUE(find(id)) << steps;
    for (const NodeId id : membersOf(group)) {
      if (!isObject(id)) continue;
      const std::size_t now = clonesOfMember(id).size();
      // Whoever takes it away there, or copies it, has done so.
      const auto [before, isNew] = clones.emplace(id, now);
      if (!isInClone && !isNew) {
        // A step in the original neither takes the last follower away nor brings back one that was
        // deleted in the clone.
        ASSERT_EQ(now > 0, before->second > 0) << steps << id;
        // Nor may followers multiply: from 2 there may remain 2 or 1, but not 3.
        ASSERT_LE(now, std::max<std::size_t>(before->second, 1)) << steps << id;
      }
      // Noted after steps in the clone, too, so that the next step in the original is measured
      // against what was done there.
      before->second = now;
    }
  }

  if (!find(group) || !find(clone) || masterOf(*find(clone)) != group) return;
  // Gives up all that the clone has of its own.
  const document::OwnOfClone all{true, true, true, true, true};
  ASSERT_TRUE(LogCloneRevertToMaster({document, {document.handle(clone)}}, all));
  for (const NodeId id : membersOf(group)) {
    // It isn't enough that a follower exists: it must lie in a follower of the same parent. For an
    // object in the inner group that is the clone's inner group, not the outer one.
    const NodeId around = find(id)->parent;
    EXPECT_TRUE(std::ranges::any_of(
        clonesOfMember(id),
        [&](NodeId each) { return masterOf(*find(find(each)->parent)) == around; }))
        << steps << id << " is not back";
  }
}

/// An original may come to lie in its clone, or the other way round.
TEST_P(ClonesWalk, MembersOfBothComeTogether) {
  Reopening reopening;
  for (int i = 0; i < 12 && find(group) && find(clone); ++i) {
    std::vector<NodeId> members = membersOf(group);
    for (const NodeId id : membersOf(clone)) members.push_back(id);
    // Members of both are drawn from one pool, and the step runs as one in the original. So making
    // symbols is allowed throughout, and no step is noted as one in the clone.
    if (!step(group, std::move(members))) continue;
    // Should an original lie within its own clone, copying could feed on itself. The bound catches
    // a drawing that grows without end.
    ASSERT_LT(document.version().nodeCount(), 3'000u) << steps;
    ASSERT_EQ(reopening.fault(document.snapshot()), "") << steps;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ClonesWalk, seeds(100));
