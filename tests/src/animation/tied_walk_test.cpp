// Callouts and connectors hang on parts that come, fly and go in a random order: the history leads
// back and forth through the same drawings, and what is tied to a part has its key frames.
#include <random>

#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/TimeLines.h"
#include "document/operations/Transforms.h"
#include "effects/blend/KeyFrames.h"
#include "effects/extrusion/Extrusion.h"
#include "harness/Seeds.h"
#include "harness/Unlogged.h"
#include "src/frame/Shapes.h"
#include "tools/connector/ConnectorTool.h"
#include "tools/dimension/Dimension.h"

namespace {

// Each seed gives one repeatable sequence of random choices, because the helpers below all draw
// from the same generator. A new call of number, or a change in the order of calls, therefore
// changes the rest of the walk for that seed. One round is a call of step, which may call tie,
// followed by expectTied, which looks at the whole drawing and not just at what the step has
// touched.
class TiedWalk : public WithShapes, public testing::WithParamInterface<int> {
 protected:
  // Gives 0 to below - 1, so below has to be positive: a remainder by 0 is undefined. With 1 +
  // number(20) a frame lies between 1 and 20.
  int number(int below) { return int(random_() % unsigned(below)); }

  // Chooses among the direct children of the active layer, so a group counts as one object and its
  // members can't be met here. An empty layer gets a new drawing, which spares callers a check for
  // noNode.
  document::NodeId any() {
    const document::Version& version = drawing().version();
    std::vector<document::NodeId> all;
    version.forEachChild(*version.find(version.data().activeLayer),
                         [&](const document::Node& node) { all.push_back(node.id); });
    return all.empty() ? draw() : all[std::size_t(number(int(all.size())))];
  }

  /// Its body lies beside a part.
  document::NodeId sideOf(document::NodeId part) {
    // The coin is tossed only when the part has an extruded body, as the first condition ends the
    // test early. Half of the time the last part of that body stands in for the part itself.
    const document::Version& version = drawing().version();
    const document::NodeId body = effectFor(version, node(part), document::PathType::extrude);
    if (body == document::noNode || number(2) == 0) return part;
    return document::partsOf(version, body).back();
  }

  // Both picks may name the same object, and then a connector has both ends on it. The line is
  // first made in an unlogged edit and then handed to LogObjectCreate, which is skipped when the
  // edit has failed.
  Result tie() {
    const document::NodeId first = any(), second = any(), one = sideOf(first),
                           other = sideOf(second);
    // What is tied to another line follows that as it is now.
    if (isTiedLine(node(one)) || isTiedLine(node(other))) return {};
    const int point = number(2) ? document::snapIndex::centre : document::snapIndex::none;
    const Point from = rounded(drawing().version().box(node(one)).centre());
    const Point to = rounded(drawing().version().box(node(other)).centre());
    document::NodeId made = document::noNode;
    const Result edited = Unlogged::edit(drawing(), [&](document::Draft& draft) {
      const auto front = document::Spot::frontOf(draft.version().data().activeLayer);
      if (number(2)) {
        made = tools::addConnector(draft, {from, one, point}, {to, other, point}, number(2) == 0,
                                   front);
        return Result();
      }
      document::DimensionRecipe recipe;
      // A leader hangs on one part and gets a single tie. A slanted dimension needs its second end
      // as well, so the end point and the second tie are added together further down.
      recipe.kind = number(2) ? document::DimensionRecipe::Kind::leader
                              : document::DimensionRecipe::Kind::slanted;
      recipe.start = recipe.end = from;
      recipe.text = recipe.vertex = {from.x + 20 * mm, from.y + 30 * mm};
      std::vector<document::Link> ties{{document::LinkRole::start, one, point}};
      if (recipe.kind == document::DimensionRecipe::Kind::slanted) {
        recipe.end = to;
        ties.push_back({document::LinkRole::end, other, point});
      }
      made = tools::addDimension(draft, recipe, "1", std::move(ties), front);
      return Result();
    });
    return edited ? LogObjectCreate({drawing(), {drawing().handle(made)}}) : edited;
  }

  /// Each key frame of a line comes with what it is tied to, unless that is a line itself, to which
  /// others come by its frames in between.
  void expectTied() {
    // The copy of the version holds still while the tree is searched from the root of the pages.
    // For each line with key frames the latest start among its parts counts: with parts that begin
    // at 5 and 9 the line must begin at 9, as one end would have nothing to hold on to before. An
    // early return leaves out what lies below that line, too.
    const document::Version version = drawing().version();
    const std::function<void(const document::Node&)> look = [&](const document::Node& line) {
      int first = 0;
      if (isTiedLine(line) && isKeyFrame(version, line)) {
        for (const document::Link& tie : line.details->links.to) {
          const document::Node* const other = version.find(tie.node);
          if (other && isTiedLine(*other)) return;
          const document::Node* const part = keyFrameAround(version, tie.node);
          // Not when it flies within something that flies.
          if (part && (keyFrameAround(version, part->parent) || version.isWithin(line, part->id)))
            return;
          if (part) first = std::max(first, spanOf(version, *part).first);
        }
      }
      // Zero means that no tie led to a key frame, and then there is nothing to compare.
      if (first > 0) EXPECT_EQ(spanOf(version, line).first, first);
      version.forEachChild(line, look);
    };
    look(*version.find(document::pagesRoot));
  }

  // The object is chosen before the active frame changes. Of the twelve numbers 1 and 2 tie a
  // line, and 10 and 11 fall to the default, so ties and key frames come twice as often as the
  // other steps. A refused operation is a valid outcome, which is why the caller drops the result.
  Result step() {
    const document::Subject object(drawing(), {drawing().handle(any())});
    const int frame = 1 + number(20);
    drawing().SetActiveFrame(frame);
    switch (number(12)) {
      case 0:
        draw({number(200) * mm, number(100) * mm});
        if (number(2)) return {};
        return LogExtrude(drawing(), Each<effects::Extrusion>::alike(
                                         {.type = effects::Extrusion::Type::parallelBack,
                                          .point = {20 * mm, 10 * mm}}));
      case 1:
      case 2:
        return tie();
      case 3:
        return LogKeyFrameDelete(object, number(2) == 0);
      case 4:
        return LogFramesInsert(drawing(), {frame, 1 + number(5), number(2) == 0});
      case 5:
        return LogFramesDelete(drawing(), {frame, 1 + number(5), number(2) == 0});
      case 6:
        // Shifts by -4 to 4 frames, with 0 among them.
        return LogObjectTimeLineTranslate(object, number(9) - 4);
      case 7:
        return LogObjectTimeLineLoop(object, number(2) == 0);
      case 8:
        return LogDistortMove(object, {number(50) * mm, 0});
      case 9:
        return number(3) ? LogGroup({drawing(), drawing().handles({any(), any()})}).result()
                         : LogObjectDelete(object);
      default:
        return LogKeyFrameInsert(object, frame).result();
    }
  }

 private:
  std::mt19937 random_{unsigned(GetParam())};
};

}  // namespace

TEST_P(TiedWalk, LeadsBackAndForth) {
  CTransactionMgr& history = *drawing().GetTransactionMgr();
  // One round can leave more than one step, for example when a drawing is extruded as well. The
  // limit lies far above the 80 rounds, since steps that fell out of the history would upset the
  // count below.
  history.SetNumUndosAllowed(1000);
  // states[0] is the drawing before the walk and states[i] the one after step i, hence one state
  // more than there are steps.
  std::vector<document::Version> states{drawing().version()};
  const Subscription listening = drawing().stepDone.listen([&](const document::StepNews& news) {
    if (news.phase == document::Phase::done) states.push_back(news.after);
  });
  for (int i = 0; i < 80; ++i) {
    (void)step();
    expectTied();
  }
  const std::size_t steps = history.GetNumUndos();
  ASSERT_EQ(steps + 1, states.size());
  // Undoes all but the first step. With 3 steps i takes 2 and then 1, so the first undo has to
  // give states[2] and the second states[1]. The redo below starts from there and therefore begins
  // with states[2].
  for (std::size_t i = steps; i-- > 1;) {
    ASSERT_TRUE(history.Undo());
    ASSERT_TRUE(diff(states[i], drawing().version()).empty()) << "undo of step " << i + 1;
  }
  for (std::size_t i = 2; i <= steps; ++i) {
    ASSERT_TRUE(history.Redo());
    ASSERT_TRUE(diff(states[i], drawing().version()).empty()) << "redo of step " << i;
  }
}

/// Whatever way three parts go and whenever they set out, two lines lead from middle to middle.
TEST_P(TiedWalk, LinesLeadFromPartToPartInEachFrame) {
  const std::vector<document::NodeId> parts{draw(), draw({60 * mm, 50 * mm}), draw({120 * mm, 0})};
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    // The connectors form a chain, first to second and second to third part, so the middle part
    // carries an end of both.
    for (std::size_t i = 1; i < parts.size(); ++i) {
      const auto middle = [&](document::NodeId part) {
        return tools::End{rounded(draft.version().box(*draft.find(part)).centre()), part,
                          document::snapIndex::centre};
      };
      tools::addConnector(draft, middle(parts[i - 1]), middle(parts[i]), false,
                          document::Spot::frontOf(draft.version().data().activeLayer));
    }
    return Result();
  }));
  const auto anyPart = [&] {
    // Draws again until it meets neither a line nor a blend between key frames. It would never end
    // on a layer without any other object, so the steps below must leave one.
    document::NodeId part = any();
    while (isTiedLine(node(part)) || isKeyFrameBlend(drawing().version(), node(part))) part = any();
    return part;
  };
  const auto randomStep = [&] {
    const document::Subject part(drawing(), {drawing().handle(anyPart())});
    const int frame = 1 + number(24);
    drawing().SetActiveFrame(frame);
    switch (number(6)) {
      case 0:
        return LogFramesInsert(drawing(), {frame, 1 + number(5)});
      case 1:
        return LogFramesDelete(drawing(), {frame, 1 + number(5)});
      case 2:
        return LogGroup({drawing(), drawing().handles({anyPart(), anyPart()})}).result();
      case 3:
        return LogKeyFrameInsert(part, frame).result();
      default:
        return LogDistortMove(part, {(number(60) - 30) * mm, (number(60) - 30) * mm});
    }
  };
  for (int i = 0; i < 40; ++i) {
    // A refused step has changed nothing that needs a look at all frames.
    if (!randomStep()) continue;
    for (int frame = 1; frame <= drawing().GetLastFrameUsed(); ++frame) {
      const document::Version version = drawing().latest().atFrame(frame);
      std::vector<RealPoint> middles, ends;
      const document::Node& page = *version.pages().front();
      for (const document::Node* const each : version.drawn(page, version.paintedBox(page))) {
        // Closed paths count as parts and open ones as lines. Each drawn node is taken to have a
        // path that isn't empty, so the random steps must not bring in other kinds of objects.
        if (each->path->types.back().isClosed()) {
          middles.push_back(version.box(*each).centre());
        } else {
          for (const Point end : {each->path->points.front(), each->path->points.back()})
            ends.push_back(each->transformation.map(RealPoint(end)));
        }
      }
      // Two lines with two ends each. Without this count a line that is missing in a frame would
      // pass unnoticed, as the loop below checks just the ends it finds.
      ASSERT_EQ(ends.size(), 4u) << frame;
      for (const RealPoint end : ends)
        ASSERT_TRUE(std::ranges::any_of(
            middles, [&](RealPoint middle) { return length(end - middle) < 0.01 * mm; }))
            << "step " << i << ", frame " << frame;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, TiedWalk, seeds(2));
