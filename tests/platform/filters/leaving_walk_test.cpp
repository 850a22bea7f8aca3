// However the user looks at a drawing, the same leaves the program.
#include <gtest/gtest.h>

#include <random>

#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/Trial.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "harness/Seeds.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/filters/Roads.h"

namespace {

using document::Draft;
using document::Node;
using document::NodeId;
constexpr int mm = unitsPerMillimetre;

fills::FillPtr filled(int red) {
  return std::make_shared<fills::Fill>(colour::Colour::rgb(red, 80, 200));
}

class LeavingWalk : public testing::TestWithParam<int> {
 protected:
  ZAdadTransDoc document_;
  std::optional<document::Trial> trial_;
  std::vector<NodeId> objects_;
  WNodeHandle rollover_, container_, symbol_;
  std::mt19937 random_{unsigned(GetParam())};
  Roads roads_;

  /// Below a number.
  int below(int end) { return int(random_() % unsigned(end)); }

  void SetUp() override {
    std::vector<Node> nodes;
    for (int i = 0; i < 10; ++i) {
      Node& node = nodes.emplace_back(
          drawing::curve({(i - 5) * 20 * mm, i % 3 * 25 * mm}, (10 + below(20)) * mm));
      node.fill = filled(25 * i);
      node.outline = std::make_shared<const fills::Outline>(mm, colour::Colour::rgb(0, 0, 0));
      node.flags.isPrintableItself = i != 8;
      node.flags.isVisibleItself = i != 9;
    }
    const auto ids = drawing::add(document_, std::move(nodes));
    const auto at = [&](std::size_t i) { return document_.handle(ids[i]); };
    document_.TreeMgr()->SelectNode(at(0), ELocking::any);
    ASSERT_TRUE(LogROCreate(document_));
    rollover_ = document_.TreeMgr()->FirstSelected();
    // It looks different while it is pressed.
    const document::Version& version = document_.version();
    const NodeId pressed =
        stateOf(version, *version.find(rollover_.GetStaticID()), document::MouseState::down)
            ->children.front();
    ASSERT_TRUE(Unlogged::edit(document_, [&](Draft& draft) {
      draft.change(pressed, [](Node& node) { node.fill = filled(255); });
      setTimeLine(draft, ids[5], document::TimeLine{2, 3});
      return Result();
    }));
    container_ = at(2);
    ASSERT_TRUE(LogInsetraPlaceInside({document_, {at(1)}}, container_, true));
    const auto instance = LogSymbolCreate({document_, {at(3)}}, "Bolt");
    ASSERT_TRUE(instance);
    symbol_ = document_.handle(
        document::definitionOf(*document_.version().find(instance->GetStaticID())));
    // Nobody has placed it.
    ASSERT_TRUE(LogObjectDelete({document_, {*instance}}));
    objects_ = {rollover_.GetStaticID(), ids[2], ids[4], ids[5], ids[6], ids[7], ids[8]};
    // One that is larger, so that a note beside the first one lies on its paper.
    ASSERT_TRUE(
        LogPageCreate(document_, {.goesThere = false, .width = 841 * mm, .height = 594 * mm}));
    ASSERT_TRUE(LogDistortMove({document_, {at(7)}}, {200 * mm, 0}));
  }

  /// Answers what the user does.
  std::string lookElsewhere() {
    const document::DocumentData& data = document_.version().data();
    if (trial_) {
      trial_.reset();
      return "gives up what he tries";
    }
    switch (below(8)) {
      case 0:
        document_.SetShownFrames({data.shownFrames.active, below(3), below(3)});
        return "onion skin";
      case 1: {
        const NodeId layer = data.activeLayer;
        EXPECT_TRUE(Unlogged::edit(document_, [&](Draft& draft) {
          draft.changeDetails(layer, [](document::Details& details) {
            auto changed = std::make_shared<document::LayerData>(*details.layer);
            changed->overridesColours = !changed->overridesColours;
            details.layer = std::move(changed);
          });
          return Result();
        }));
        return "layer's colours";
      }
      case 2:
        trial_.emplace(document_);
        EXPECT_TRUE(Unlogged::edit(document_, [&](Draft& draft) {
          const NodeId object = objects_[std::size_t(below(int(objects_.size())))];
          if (below(2) == 0) {
            draft.remove(object);
          } else {
            draft.change(object, [](Node& node) { node.fill = filled(1); });
          }
          return Result();
        }));
        return "tries something";
      case 3: {
        if (!data.openContainers.empty()) return close();
        const auto pages = document_.version().pages();
        document_.SetActivePage(document_.handle(*pages[pages[0]->id == data.activePage]));
        return "turns the page";
      }
      default:
        return data.openContainers.empty() ? open() : close();
    }
  }

  std::string open() {
    if (below(3) == 0) {
      EXPECT_TRUE(LogSymbolStartEdit(document_, symbol_));
      return "opens a symbol";
    }
    const bool isRollover = below(2) == 0;
    EXPECT_TRUE(LogInsetraStartEdit(document_, isRollover ? rollover_ : container_));
    if (isRollover) EXPECT_TRUE(LogROState({document_, {rollover_}}, document::MouseState::down));
    return isRollover ? "presses a rollover" : "opens a container";
  }

  std::string close() {
    EXPECT_TRUE(LogInsetraStopEdit(document_));
    return "closes it";
  }
};

}  // namespace

TEST_P(LeavingWalk, WhatLeavesDoesNotDependOnTheView) {
  std::vector<NodeId> chosen;
  while (chosen.empty()) {
    for (const NodeId object : objects_)
      if (below(3) == 0) chosen.push_back(object);
  }
  const NodeId page = document_.version().data().activePage;
  const auto leaving = [&] {
    return roads_.take({.content = document_.snapshot()}, chosen, {page});
  };
  const Roads::Bytes before = leaving();
  std::string story;
  for (int i = 0; i < 8; ++i) {
    story += lookElsewhere() + "; ";
    for (const auto& [road, bytes] : leaving())
      ASSERT_TRUE(bytes == before.at(road)) << road << " is another after: " << story;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, LeavingWalk, seeds(6));
