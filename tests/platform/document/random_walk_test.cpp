// Thousands of operations in a random order: undone to the beginning and redone to the end, the
// document must be at every step what it was there before.
#include <gmock/gmock.h>

#include <set>

#include "document/TransactionTable.h"
#include "harness/Seeds.h"
#include "platform/document/Dump.h"
#include "platform/document/RandomSteps.h"

namespace {

class RandomWalk : public testing::TestWithParam<int> {};

TEST_P(RandomWalk, EveryStepComesBackAsItWas) {
  RandomSteps walk(GetParam());
  ZAdadTransDoc& document = walk.document;
  CTransactionMgr& history = *document.GetTransactionMgr();
  struct Sides {
    std::string before;
    std::string after;
    document::ShownFrames shown;  // in others an object would not stay selected
  };
  std::vector<Sides> steps;
  std::map<std::string, int> refusals;
  for (int i = 0; i < 1000; ++i) {
    walk.prepare();
    const std::string before = drawing::dump(document);
    const document::ShownFrames shown = document.version().data().shownFrames;
    const std::size_t stepsBefore = history.GetNumUndos();
    const bool isTried = walk.number(12) == 0;
    const bool isGroup = walk.number(8) == 0;
    if (isTried) history.BeginTempTrans();
    if (isGroup) history.StartGroup();
    const Result result = walk.next();
    if (isGroup && walk.number(2) == 0) (void)walk.step();
    if (isGroup) history.EndGroup();
    if (isTried) {
      history.EndTempTrans(false);
      ASSERT_TRUE(drawing::dump(document) == before) << "taken back at " << i;
    } else if (!result && !isGroup) {
      ++refusals[result.reason()];
      ASSERT_TRUE(drawing::dump(document) == before)
          << "refused at " << i << ": " << result.reason();
    } else if (history.GetNumUndos() > stepsBefore) {
      steps.push_back({before, drawing::dump(document), shown});
    }
  }
  EXPECT_GT(steps.size(), 300u) << testing::PrintToString(refusals) << " were refused";

  for (std::size_t i = steps.size(); i-- > 0;) {
    document.SetShownFrames(steps[i].shown);
    ASSERT_TRUE(history.Undo()) << i;
    ASSERT_TRUE(drawing::dump(document) == steps[i].before)
        << history.GetRedoName() << ", undone at " << i;
  }
  EXPECT_EQ(history.CanUndoTransaction(), std::nullopt);
  for (std::size_t i = 0; i < steps.size(); ++i) {
    ASSERT_TRUE(history.Redo()) << i;
    ASSERT_TRUE(drawing::dump(document) == steps[i].after)
        << history.GetUndoName() << ", redone at " << i;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomWalk, seeds(10));

/// A new operation belongs into the walk, or to those that are left out here: their objects and
/// data come from higher rooms, the program logs them by itself, or they are no steps.
TEST(RandomSteps, MeetAllOtherOperations) {
  const std::set<std::string> leftOut = {"BitmapCrop",
                                         "BitmapResolveLink",
                                         "Change",
                                         "CloneRevertToMaster",
                                         "ConvertByICCProfile",
                                         "ConvertToBitmap",
                                         "CurveEdit",
                                         "DimensionCreate",
                                         "DimensionEdit",
                                         "DimensionLabel",
                                         "DrawingProfile",
                                         "EffectClear",
                                         "EffectCopy",
                                         "FormObjectEdit",
                                         "LiveShape",
                                         "LookReplace",
                                         "Marker",
                                         "MoveOnAudio",
                                         "ObjectDataFieldAdd",
                                         "ObjectReplace",
                                         "PageCleanupDesktop",
                                         "Paste",
                                         "PolygonEdit",
                                         "SnapConnectRebind",
                                         "SnapConnectSet",
                                         "StyleKeepList",
                                         "StyleLoadTemplate",
                                         "StyleSaveAs",
                                         "SymbolChange",
                                         "SymbolRevert",
                                         "TextEdit",
                                         "TextFitToPath",
                                         "TextGroupLinkFrames",
                                         "TextMakeHtml",
                                         "TextPlaceInsidePath",
                                         "TextReplace",
                                         "TextSeparateFrames",
                                         "TextUndoRedo"};
  std::set<std::string> unmet;
  for (const document::TransactionType& type : document::transactionTypes()) {
    if (type.apply) unmet.insert(type.name);
  }
  const auto isLeftOut = [&](const std::string& name) { return leftOut.contains(name); };
  for (int seed = 1; seed <= 40 && !std::ranges::all_of(unmet, isLeftOut); ++seed) {
    RandomSteps walk(seed);
    for (int i = 0; i < 1500; ++i) {
      walk.prepare();
      if (!walk.next()) continue;
      const auto operation = walk.document.GetTransactionMgr()->CanUndoTransaction();
      if (operation) unmet.erase(document::transactionType(*operation).name);
    }
  }
  std::erase_if(unmet, isLeftOut);
  EXPECT_THAT(unmet, testing::IsEmpty());
}

}  // namespace
