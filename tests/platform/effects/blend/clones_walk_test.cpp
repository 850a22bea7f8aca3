// Members of a group get effects, lose them and come together otherwise: its clone looks the same.
#include "document/Clones.h"
#include "document/Symbols.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/shapes/Shaping.h"
#include "effects/shadow/Shadow.h"
#include "platform/effects/StageWalk.h"

namespace {

class ClonedEffectsWalk : public StageWalk {
 protected:
  void SetUp() override {
    StageWalk::SetUp();
    InitializeShadowEffect();
  }
  WNodeHandle create() override {
    const int place = made_++;
    return add(shapes::rectangle(place * 60'000, place * 9'000, place * 60'000 + 30'000,
                                 place * 9'900 + 20'000));
  }

  bool step(const WNodeHandle& one, const WNodeHandle& other) {
    const document::Subject object{document, {one}}, both{document, {one, other}};
    // A blend doesn't learn that the groups around its ends were stacked otherwise.
    const bool canBlend = node(one).parent == node(other).parent;
    switch (number(15)) {
      case 0:
        return bool(LogContour(object, Each<effects::Contour>::alike({.offset = 2000})));
      case 1:
        return bool(LogDropShadowSet(object, Each<effects::Shadow>::alike({})));
      case 2:
      case 3:
        return canBlend &&
               LogBlend(
                   {document, {}},
                   {.each = Each<effects::Blend>::alike({.steps = 3}), .start = one, .end = other});
      case 14:
        return canBlend && LogBlend(object, {.end = other});
      case 4:
        return bool(LogEffectClear(object, document::PathType::contour));
      case 5:
        return bool(LogGroup(both));
      case 6:
        return bool(LogUngroup(object));
      case 7:
        return bool(LogObjectDelete(object));
      case 8:
        return bool(LogObjectDuplicate(object, {3'000, 20'000}));
      case 9:
        return bool(LogArrangeToFront(object));
      case 10:
        return bool(LogInsetraPlaceInside(object, other, false));
      case 11:
        return bool(LogInsetraExtract({document, {}}, one));
      case 12:
        return bool(LogCombine(both));
      default:
        return bool(LogDistortMove(object, {5'000, 1'000}));
    }
  }

 private:
  int made_ = 0;
};

}  // namespace

TEST_P(ClonedEffectsWalk, LookLikeTheirOriginals) {
  document::Nodes objects;
  for (int i = 0; i < 5; ++i) objects.push_back(create());
  const WNodeHandle group = *LogGroup({document, objects});
  const WNodeHandle clone = LogClone({document, {group}}, {0, 900'000})->front();
  for (int i = 0; i < 12 && !HasFailure(); ++i) {
    document::Nodes members;
    forEachBelow(document.version(), node(group), [&](const document::Node& each) {
      if (!isHolder(document.version(), each)) members.push_back(document.handle(each));
      return each.treeNodeType != document::TreeNodeType::linkGroup;
    });
    const WNodeHandle one = members[std::size_t(number(int(members.size())))];
    const WNodeHandle other = members[std::size_t(number(int(members.size())))];
    if (!step(one, other)) continue;
    if (!group.NodeInUse()) break;
    ASSERT_TRUE(clone.NodeInUse());
    const std::string name = document.GetTransactionMgr()->GetUndoName();
    expectCloneAlike(clone, group, name.c_str());
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ClonedEffectsWalk, seeds(50));
