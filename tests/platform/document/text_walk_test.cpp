// Texts typed, linked, bound to shapes and taken apart in a random order: undone to the beginning
// and redone to the end, the document must be at every step what it was there before.
#include <gtest/gtest.h>

#include <random>

#include "document/Log.h"
#include "document/TUSR.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "harness/Reopening.h"
#include "harness/Seeds.h"
#include "names/commands.h"
#include "platform/document/Drawing.h"
#include "platform/document/Dump.h"

using document::NodeId;
using document::PathType;

namespace {

// Changes a document in a random order that depends on the seed alone. step() picks a text on the
// active layer and types in it, links it, binds it to a shape, takes it apart or makes a new
// object, and its result says whether the change was accepted. TextWalk calls it 400 times, notes
// a dump for each undo step, and then goes through the whole history backwards and forwards to
// compare. After each accepted step expectWellSet() checks the layouts too.
class Walk {
 public:
  explicit Walk(int seed) : random_(unsigned(seed)) {}

  ZAdadTransDoc document;

  // Gives 0 to below - 1; below must not be 0. The sequence of std::mt19937 is fixed by the
  // standard, so a failing seed can be run again with the same numbers.
  int number(int below) { return int(random_() % unsigned(below)); }

  // Gives an empty handle when the layer has no such object. step() passes such handles on for
  // shapes and second frames, so the operations must refuse them without a change.
  WNodeHandle any(PathType kind) {
    std::vector<NodeId> found;
    const auto& version = document.version();
    version.forEachChild(*version.find(version.data().activeLayer),
                         [&](const document::Node& node) {
                           if (node.pathType == kind) found.push_back(node.id);
                         });
    return found.empty() ? WNodeHandle() : document.handle(found[number(int(found.size()))]);
  }
  WNodeHandle anyText() {
    return any(number(3) ? PathType::paragraphText : PathType::artisticText);
  }

  Result create() {
    // Braces evaluate their parts from left to right, which keeps the order of the drawn numbers
    // fixed.
    const Point at{number(900'000), number(900'000)};
    NodeId made = 0;
    switch (number(3)) {
      case 0:
        made = createArtisticText(document, at, "lift it off").GetStaticID();
        break;
      case 1:
        made =
            createFramedText(document, {at.x, at.y + 200'000, at.x + 400'000, at.y}).GetStaticID();
        break;
      default:
        made = drawing::add(document, {drawing::curve(at, 300'000)}).front();
    }
    // The log call below names no object, so the new one has to be selected first.
    document.TreeMgr()->restore(document::Selection({made}));
    return document::log(document, document::Operation::createObject);
  }

  Result type(TEXT& text) {
    // May run backwards or past the end of the text, as {20, 5} does in a short one. The numbers
    // are drawn before the edit begins, whichever case is then chosen.
    const text::Range chosen{number(30), number(30)};
    const int what = number(6);
    const auto kind = text::Spread(number(6));
    const double factor = 0.8 + number(5) / 10.0;
    const int look = cmd::bold + number(12);
    return LogTyping(text.FirstFrame(), [&](TEXT& in, document::Draft& draft) {
      const document::Version before = draft.version();
      in.Select(chosen);
      switch (what) {
        case 0:
          in.Type("turn the shaft\nby hand ");
          break;
        case 1:
          in.Delete(text::Step::nextWord);
          break;
        case 2:
          in.RunEditCommand(look);
          break;
        case 3:
          in.Paste(in.story()->copy({0, 25}));
          break;
        case 4:
          in.ApplySpacing(kind, factor);
          break;
        default:
          in.Type("שלום 日本 ");
      }
      // Tells LogTyping whether anything came of it; deleting at the end of a text, for instance,
      // may change nothing.
      return !draft.version().isSameAs(before);
    });
  }

  Result step() {
    // Keeps the document small by deleting what the last step left selected.
    if (document.version().nodeCount() > 60)
      return document::log(document, document::Operation::deleteObjects);
    const WNodeHandle text = anyText();
    // Without a text there is nothing to work on, so the walk makes something. Otherwise one step
    // in six creates and half of the others type.
    if (!text || number(6) == 0) return create();
    if (number(2) == 0) return type(*textOf(text));
    const document::Subject subject(document, {text});
    document.TreeMgr()->restore(document::Selection({text.GetStaticID()}));
    const WNodeHandle shape = any(PathType::curve);
    IDrawMoveData move{{number(200'000) - 100'000, number(200'000) - 100'000}};
    IDrawDuplicateData duplicate{Matrix::translation(50'000, 50'000)};
    switch (number(13)) {
      case 0:
        return LogTextLinkFrames(text, any(PathType::paragraphText));
      case 1:
        return LogTextSeparateFrames(subject);
      case 2:
        return LogTextFitToPath(text, shape, {});
      case 3:
        return LogTextPlaceInsidePath(text, shape);
      case 4:
        return LogTextRepel(
            {document, {shape}},
            Each<CTxtRepelInfo>::alike({text::Wrap(number(7)), (number(9) - 2) * 50'000}));
      case 5:
        return LogTextBreakApart(document).result();
      case 6:
        // May well be the same text again, or none.
        document.TreeMgr()->SelectNode(anyText());
        return LogTextCombine(document).result();
      case 7:
        return LogTextConvertToArtistic(document);
      case 8:
        return LogTextEditColumns(subject,
                                  Each<TXT_Columns>::alike({{{100, 10}, {200, 0}}, false}));
      case 9:
        // Moves the shape about half the time, since a text bound to it must follow.
        return document::log(number(2) ? subject : document::Subject(document, {shape}),
                             document::Operation::move, move);
      case 10:
        return document::log(document, document::Operation::duplicate, duplicate);
      case 11:
        return document::log(number(3) ? subject : document::Subject(document, {shape}),
                             document::Operation::deleteObjects);
      default:
        return LogTextChangeCase(subject, text::Case(number(5)));
    }
  }

 private:
  std::mt19937 random_;
};

/// Texts that were set anew bit by bit must look as if they had been set at once.
void expectWellSet(const document::Version& version) {
  version.forEachChild(*version.find(version.data().activeLayer), [&](const document::Node& node) {
    if (!node.details || !node.details->layout) return;
    const text::Layout& layout = *node.details->layout;
    const auto fresh = text::Layout::of(layout.story(), layout.frames());
    const auto lines = layout.lines(node.details->frame);
    const auto expected = fresh->lines(node.details->frame);
    ASSERT_EQ(lines.size(), expected.size());
    for (std::size_t i = 0; i < lines.size(); ++i) {
      ASSERT_EQ(lines[i].range, expected[i].range);
      ASSERT_NEAR(lines[i].start.x, expected[i].start.x, 0.01);
      ASSERT_NEAR(lines[i].start.y, expected[i].start.y, 0.01);
      ASSERT_NEAR(lines[i].end.x, expected[i].end.x, 0.01);
    }
    ASSERT_EQ(layout.shownEnd(), fresh->shownEnd());
    // Nothing around it has been missed.
    NodeId noneMade = 0;
    // Settling a text that is already settled must move nothing. The draft is thrown away, so the
    // version stays as it was.
    document::Draft draft(version, noneMade);
    settleText(draft, node.id);
    ASSERT_FALSE(hasMoved(&node, *draft.find(node.id)));
  });
}

class TextWalk : public testing::TestWithParam<int> {};

TEST_P(TextWalk, IsTheSameAtEveryStepOfUndoAndRedo) {
  Walk walk(GetParam());
  CTransactionMgr& history = *walk.document.GetTransactionMgr();
  // Far more than the 400 steps of the walk, so the beginning stays within reach of undo.
  history.SetNumUndosAllowed(100'000);
  // What was there when so many steps could be undone.
  std::vector<std::string> states = {drawing::dump(walk.document.version())};
  // Asks for ever older steps until there is none: with three steps, 0, 1 and 2 are answered with
  // true, and 3 ends the count.
  const auto steps = [&] {
    std::size_t count = 0;
    while (history.CanUndoTransaction(count)) ++count;
    return count;
  };
  Reopening reopening;
  for (int i = 0; i < 400; ++i) {
    const document::Version before = walk.document.latest();
    if (!walk.step()) {
      ASSERT_TRUE(walk.document.latest().isSameAs(before)) << "a refused step changed something";
      continue;
    }
    ASSERT_NO_FATAL_FAILURE(expectWellSet(walk.document.version())) << "step " << i;
    ASSERT_EQ(reopening.fault(walk.document.snapshot()), "") << history.GetUndoName();
    // Steps may have been joined.
    states.resize(steps());
    states.push_back(drawing::dump(walk.document.version()));
  }
  // A walk whose steps were mostly refused would prove little.
  ASSERT_GT(states.size(), 100u);
  for (std::size_t i = states.size() - 1; i-- > 0;) {
    ASSERT_TRUE(history.Undo());
    ASSERT_EQ(drawing::dump(walk.document.version()), states[i]) << "undone to " << i;
  }
  // Starts at 1 because the undos ended at states[0].
  for (std::size_t i = 1; i < states.size(); ++i) {
    ASSERT_TRUE(history.Redo());
    ASSERT_EQ(drawing::dump(walk.document.version()), states[i]) << "redone to " << i;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, TextWalk, seeds(4));

}  // namespace
