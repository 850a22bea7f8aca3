// Drawings are put together from stored nodes, and unsound ones refused.
#include "document/Assembly.h"

#include <gtest/gtest.h>

#include "document/Clones.h"
#include "document/LayerData.h"
#include "document/TextFrames.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/document/Dump.h"

using document::Node;
using document::NodeId;

namespace {

// Takes a small drawing apart into its nodes and has them put together again: sound nodes must
// give a drawing with an equal dump, and each kind of damage must give none. The constructor draws
// a curve with its clone and a group that holds another curve. From there nodes are gathered root
// by root, copied for the test, changed, and handed to assemble. The gathered pointers lead into
// the current version of the drawing, so whoever edits it gathers them again before copying.
class Assembly : public testing::Test {
 protected:
  using Nodes = std::vector<document::Shared<Node>>;

  Assembly() {
    EXPECT_TRUE(Unlogged::edit(document_, [&](document::Draft& draft) {
      const auto layer = document::Spot::frontOf(draft.version().data().activeLayer);
      document::addClone(draft, draft.add(drawing::curve({0, 0}), layer), layer);
      Node group;
      group.treeNodeType = document::TreeNodeType::group;
      group_ = draft.add(std::move(group), layer);
      // Added straight after the group, so its number is group_ + 1. The case of an object out of
      // range finds it by that.
      draft.add(drawing::curve({50, 0}), document::Spot::frontOf(group_));
      return Result();
    }));
    collectAll();
  }

  // Each parent comes before its children, and the root of the pages before all else. The case of
  // a missing root relies on this when it erases the first node.
  void collectAll() {
    nodes_.clear();
    for (const NodeId root :
         {document::pagesRoot, document::masterRoot, document::symbolRoot, document::selector}) {
      collect(*document_.version().find(root));
    }
  }

  /// All nodes anew, so that a test can change them.
  Nodes nodes() const {
    // What a node points to is still shared with the drawing. A test that wants other details
    // therefore puts new ones in their place.
    Nodes copies;
    for (const Node* node : nodes_) copies.push_back(document::makeShared<Node>(*node));
    return copies;
  }
  // Takes 10000 as the last number given out: 10001 is refused, while tests may number nodes of
  // their own from 2000 on.
  std::optional<document::Drawing> assembled(const Nodes& nodes) const {
    return document::assemble(nodes, document_.version().data(), 10000);
  }
  // The number must be among the nodes, for the result of the search isn't checked.
  Node& node(const Nodes& nodes, NodeId id) const {
    return **std::ranges::find(nodes, id, [](const auto& node) { return node->id; });
  }

  ZAdadTransDoc document_;
  NodeId group_ = 0;

 private:
  void collect(const Node& node) {
    nodes_.push_back(&node);
    document_.version().forEachChild(node, [&](const Node& child) { collect(child); });
  }

  std::vector<const Node*> nodes_;
};

TEST_F(Assembly, GivesTheSameDrawing) {
  auto stored = nodes();
  // Followers are found anew.
  for (const auto& node : stored) {
    if (!node->details) continue;
    auto details = std::make_shared<document::Details>(*node->details);
    // No node here has the number 999.
    details->links.followers = {999};
    node->details = details;
  }
  const auto drawing = assembled(stored);
  ASSERT_TRUE(drawing);
  EXPECT_EQ(drawing->lastId, 10000u);
  EXPECT_EQ(drawing::dump(drawing->version), drawing::dump(document_.version()));
}

TEST_F(Assembly, RefusesWhatIsNoDrawing) {
  const NodeId page = document_.version().pages().front()->id;
  const NodeId layer = document_.version().data().activeLayer;
  const struct {
    const char* what;
    std::function<void(Nodes&)> damage;
  } cases[] = {
      {"a number twice",
       [](Nodes& all) { all.push_back(document::makeShared<Node>(*all.back())); }},
      {"no number", [&](Nodes& all) { node(all, group_).id = 0; }},
      {"a number beyond the last", [&](Nodes& all) { all.back()->id = 10001; }},
      {"a parent that is not there", [&](Nodes& all) { node(all, group_).parent = 999; }},
      {"a circle", [&](Nodes& all) { node(all, group_).parent = group_; }},
      {"a missing root", [](Nodes& all) { all.erase(all.begin()); }},
      {"a missing layer",
       [&](Nodes& all) { std::erase(all, document::Shared(&node(all, layer))); }},
      {"a page without a size", [&](Nodes& all) { node(all, page).details = nullptr; }},
      {"an object on a page itself", [&](Nodes& all) { node(all, group_).parent = page; }},
      {"an object out of range",
       [&](Nodes& all) { node(all, group_ + 1).transformation = Matrix::translation(1e12, 0); }},
      {"a kind that does not exist",
       [&](Nodes& all) { node(all, group_).treeNodeType = document::TreeNodeType(200); }},
      {"groups without end",
       [&](Nodes& all) {
         // A chain: 2000 lies in the group, 2001 in 2000, and so on. With as many new groups as
         // the deepest nesting, all below one that is nested already, the last lies too deep.
         for (NodeId id = 2000; id < 2000 + NodeId(document::deepestNesting); ++id) {
           all.push_back(document::makeShared<Node>(node(all, group_)));
           // The copy still has the number of the group until here; without a new one the nodes
           // would be refused for a number that comes twice.
           all.back()->id = id;
           all.back()->parent = id == 2000 ? group_ : id - 1;
         }
       }},
  };
  for (const auto& [what, damage] : cases) {
    // Copied afresh for each case, so that no damage hides behind the one before.
    auto damaged = nodes();
    damage(damaged);
    EXPECT_FALSE(assembled(damaged)) << what;
  }
}

TEST_F(Assembly, LeavesTextsAndTheirCopiesTheirFrames) {
  ASSERT_TRUE(Unlogged::edit(document_, [&](document::Draft& draft) {
    std::vector<NodeId> frames;
    for (const char* const words : {"one\ntwo", ""}) {
      frames.push_back(addText(draft, text::Story::of(words),
                               {.kind = text::Frame::Kind::box, .width = 500'000, .height = 60'000},
                               {}, document::Spot::frontOf(group_)));
    }
    linkFrames(draft, frames[0], frames[1]);
    // Both frames are copied in one call, so that a linked pair is copied and not two single
    // texts.
    draft.copy(frames, [&](const Node&) { return document::Spot::frontOf(group_); });
    return Result();
  }));
  // The edit has added nodes that the list from the constructor doesn't hold.
  collectAll();
  const auto drawing = assembled(nodes());
  ASSERT_TRUE(drawing);
  EXPECT_EQ(drawing::dump(drawing->version), drawing::dump(document_.version()));
}

TEST_F(Assembly, SeparatesFramesThatDoNotBelongTogether) {
  // Three frames of one text, of which the last leads back to the first.
  auto stored = nodes();
  const auto layout = text::Layout::of(text::Story::of("one\ntwo"), {{}, {}, {}});
  const NodeId first = 2000;
  for (int i = 0; i < 3; ++i) {
    auto details = std::make_shared<document::Details>();
    details->story = layout->story();
    details->layout = layout;
    details->frame = i;
    // A ring: 2000 leads to 2001, 2001 to 2002, and for i = 2 the remainder is 0, which leads back
    // to 2000.
    details->links.to = {{document::LinkRole::nextFrame, first + (i + 1) % 3}};
    stored.push_back(document::makeShared<Node>());
    stored.back()->id = first + i;
    stored.back()->parent = group_;
    stored.back()->pathType = document::PathType::paragraphText;
    stored.back()->details = std::move(details);
  }
  const auto drawing = assembled(stored);
  ASSERT_TRUE(drawing);
  // The ring isn't refused but undone: each frame stands alone, with a layout of one frame and the
  // whole text.
  for (int i = 0; i < 3; ++i) {
    const Node& text = *drawing->version.find(first + i);
    EXPECT_EQ(framesOf(drawing->version, text), std::vector{first + i});
    EXPECT_EQ(text.details->layout->frames().size(), 1u);
    EXPECT_EQ(text.details->layout->story()->text(), "one\ntwo");
  }
}

}  // namespace
