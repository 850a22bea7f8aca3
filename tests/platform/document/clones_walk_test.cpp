// Whatever is done to what a group holds, its clone holds the same, and what was changed in the
// clone itself stays.
#include <gtest/gtest.h>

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
using document::TreeNodeType;

namespace {

class ClonesWalk : public testing::TestWithParam<int> {
 protected:
  ZAdadTransDoc document;
  std::mt19937 random{unsigned(GetParam())};
  NodeId group = document::noNode, clone = document::noNode;
  /// What was coloured in the clone, by what it follows.
  std::map<NodeId, colour::Colour> coloured;
  /// What was deleted in the clone, by what it followed, and what was put into it.
  std::set<NodeId> deleted, added, known;

  int number(int below) { return int(random() % unsigned(below)); }
  const Node* find(NodeId id) const { return document.version().find(id); }

  void SetUp() override {
    std::vector<Node> nodes;
    for (int i = 0; i < 6; ++i) {
      nodes.push_back(drawing::curve({}));
      nodes.back().path = std::make_shared<const geometry::Path>(
          shapes::rectangle(i * 7'000, i * 3'000, i * 7'000 + 10'000, i * 3'000 + 9'000 + i * 500));
    }
    const auto handles = document.handles(drawing::add(document, std::move(nodes)));
    const WNodeHandle inner = *LogGroup({document, {handles[0], handles[1]}});
    const WNodeHandle outer =
        *LogGroup({document, {inner, handles[2], handles[3], handles[4], handles[5]}});
    group = outer.GetStaticID();
    clone = LogClone({document, {outer}}, {0, 300'000})->front().GetStaticID();
  }

  /// What the user can choose in a group.
  std::vector<NodeId> membersOf(NodeId whole) const {
    std::vector<NodeId> members;
    forEachBelow(document.version(), *find(whole), [&](const Node& each) {
      if (!isHolder(document.version(), each)) members.push_back(each.id);
      return each.treeNodeType != TreeNodeType::symbolInstance;
    });
    return members;
  }

  std::vector<Rect> layoutOf(NodeId id) const {
    const Rect whole = document.version().box(*find(id));
    const Matrix home = Matrix::translation(-whole.left, -whole.bottom);
    std::vector<Rect> layout;
    forEachWithin(document.version(), *find(id), [&](const Node& each) {
      if (each.treeNodeType == TreeNodeType::object)
        layout.push_back(home.mapBox(document.version().box(each)));
    });
    return layout;
  }

  std::string difference() const {
    if (!find(clone)) return "gone";
    const auto wanted = layoutOf(group), now = layoutOf(clone);
    if (wanted.size() != now.size())
      return std::to_string(now.size()) + " for " + std::to_string(wanted.size());
    constexpr int trace = 8;
    for (std::size_t i = 0; i < now.size(); ++i)
      if (!wanted[i].grown(trace).contains(now[i]) || !now[i].grown(trace).contains(wanted[i]))
        return "another place";
    for (const auto& [master, colour] : coloured) {
      if (!find(master) || !document.version().isWithin(*find(master), group)) continue;
      bool isSo = false;
      for (const NodeId id : clonesOf(document.version(), *find(master)))
        isSo = isSo || (document.version().isWithin(*find(id), clone) && find(id)->fill &&
                        *find(id)->fill == fills::Fill(colour));
      if (!isSo) return "another colour of " + std::to_string(master);
    }
    return {};
  }

  /// Whether all objects of the original are there once, but for those that were deleted, and all
  /// that was put into the clone itself.
  std::string missing() {
    for (const NodeId id : added)
      if (!find(id)) return "lost " + std::to_string(id);
    for (const NodeId id : membersOf(group)) {
      if (find(id)->treeNodeType == TreeNodeType::group) continue;
      const auto clones = clonesOf(document.version(), *find(id));
      const auto there = std::ranges::count_if(
          clones, [&](NodeId each) { return document.version().isWithin(*find(each), clone); });
      if (there > 0) known.insert(id);
      if (there != (known.contains(id) && !deleted.contains(id)))
        return std::to_string(there) + " of " + std::to_string(id);
    }
    return {};
  }

  /// Does something to members of the clone.
  std::string changeClone() {
    std::vector<NodeId> members = membersOf(clone);
    std::ranges::shuffle(members, random);
    if (members.size() < 3) return {};
    const document::Subject first{document, document.handles({members[0]})},
        pair{document, document.handles({members[0], members[1]})};
    switch (number(8)) {
      case 0: {
        std::set<NodeId> gone;
        forEachWithin(document.version(), *find(members[0]), [&](const Node& each) {
          gone.insert(masterOf(each));
          if (added.contains(each.id)) gone.insert(each.id);
        });
        if (!LogObjectDelete(first)) return {};
        deleted.merge(gone);
        std::erase_if(added, [&](NodeId id) { return !find(id); });
        return "delete'";
      }
      case 1: {
        const auto made = drawing::add(document, {drawing::curve({0, 310'000}, 3'000)});
        const NodeId around = find(members[0])->parent;
        if (!Unlogged::edit(document, [&](document::Draft& draft) {
              return draft.move(made[0], document::Spot::frontOf(around)), Result();
            }))
          return {};
        added.insert(made[0]);
        return "add'";
      }
      case 2:
        return LogGroup(pair) ? "group'" : "";
      case 3:
        return LogUngroup(first) ? "ungroup'" : "";
      case 4:
        return LogArrangeToFront(first) ? "toFront'" : "";
      case 5:
        // A group would hold a copy in each of its shapes.
        return find(members[1])->treeNodeType == TreeNodeType::object &&
                       LogInsetraPlaceInside(first, document.handle(members[1]), true)
                   ? "inside'"
                   : "";
      case 6:
        return LogInsetraExtract({document, {}}, document.handle(members[0])) ? "extract'" : "";
      default:
        return LogDistortMove(first, {5'000, 1'000}) ? "move'" : "";
    }
  }

  void colourMember() {
    std::vector<NodeId> members = membersOf(clone);
    std::erase_if(members, [&](NodeId id) {
      return find(id)->treeNodeType != TreeNodeType::object || masterOf(*find(id)) == 0;
    });
    if (members.empty()) return;
    const NodeId id = members[std::size_t(number(int(members.size())))];
    const auto colour = colour::Colour::rgb(number(256), 100, 200);
    const auto paint = [&](document::Draft& draft, NodeId object) {
      draft.change(object, [&](Node& node) { node.fill = std::make_shared<fills::Fill>(colour); });
    };
    if (changeEach({document, {document.handle(id)}}, document::Operation::replaceObject, paint))
      coloured.insert_or_assign(masterOf(*find(id)), colour);
  }

  /// Does something to members of the original.
  std::pair<std::string, bool> step() {
    std::vector<NodeId> members = membersOf(group);
    std::ranges::shuffle(members, random);
    // Mostly such as lie beside each other.
    const NodeId parent = find(members.front())->parent;
    if (number(4)) std::erase_if(members, [&](NodeId id) { return find(id)->parent != parent; });
    const bool isAlone = members.size() < 2;
    members.resize(std::min<std::size_t>(members.size(), 2));
    const document::Subject first{document, document.handles({members[0]})},
        pair{document, document.handles(members)};
    switch (number(15)) {
      case 0:
        return {"group", !isAlone && LogGroup(pair)};
      case 1:
        return {"ungroup", bool(LogUngroup(first))};
      case 2:
        return {"ungroupAll", bool(LogUngroupAll(first))};
      case 3:
        return {"delete", !isAlone && LogObjectDelete(first)};
      case 4:
        return {"duplicate", bool(LogObjectDuplicate(first, {3'000, 20'000}))};
      case 5:
        return {"toFront", bool(LogArrangeToFront(first))};
      case 6:
        return {"reverse", bool(LogArrangeReverse(pair))};
      case 7:
      case 8: {
        const bool centres = number(2);
        return {"inside",
                !isAlone && LogInsetraPlaceInside(first, document.handle(members[1]), centres)};
      }
      case 9:
      case 10:
        return {"extract", bool(LogInsetraExtract({document, {}}, document.handle(members[0])))};
      case 11:
        return {"combine", !isAlone && LogCombine(pair)};
      case 12:
        return {"breakApart", bool(LogBreakApart(first))};
      case 13:
        return {"symbol", bool(LogSymbolCreate(pair, ""))};
      default:
        return {"move", bool(LogDistortMove(first, {5'000, 1'000}))};
    }
  }
};

}  // namespace

TEST_P(ClonesWalk, AClonedGroupHoldsWhatItsOriginalHolds) {
  CTransactionMgr& history = *document.GetTransactionMgr();
  Reopening reopening;
  std::string steps;
  for (int i = 0; i < 12; ++i) {
    if (number(3) == 0) colourMember();
    const std::string before = drawing::dump(document.version());
    const auto [name, isDone] = step();
    if (!isDone) continue;
    steps += name + " ";
    if (!find(group)) break;
    ASSERT_EQ(difference(), "") << steps;
    const std::string after = drawing::dump(document.version());
    ASSERT_EQ(reopening.fault(document.snapshot()), "") << steps;
    ASSERT_TRUE(history.Undo());
    ASSERT_TRUE(drawing::dump(document.version()) == before) << steps;
    ASSERT_TRUE(history.Redo());
    ASSERT_TRUE(drawing::dump(document.version()) == after) << steps;
  }
}

TEST_P(ClonesWalk, AClonedGroupKeepsWhatWasDoneInIt) {
  std::string steps;
  for (int i = 0; i < 20 && find(group) && find(clone); ++i) {
    if (number(2)) {
      steps += changeClone() + " ";
    } else if (const auto [name, isDone] = step(); isDone) {
      steps += name + " ";
    }
    if (!find(group) || !find(clone) || masterOf(*find(clone)) != group) break;
    ASSERT_EQ(missing(), "") << steps;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ClonesWalk, seeds(100));
