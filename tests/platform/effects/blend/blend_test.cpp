#include "effects/blend/Blend.h"

#include "document/Symbols.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Projection.h"
#include "document/operations/Separating.h"
#include "document/operations/Symbols.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/operations/shapes/Shaping.h"
#include "effects/contour/Contour.h"
#include "effects/extrusion/Extrusion.h"
#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"
#include "harness/Unlogged.h"
#include "platform/effects/Stage.h"

using document::LinkRole;
using document::PathType;
using effects::Blend;

namespace {

class BlendTest : public Stage {
 protected:
  void SetUp() override {
    InitializeBlendEffect();
    InitializeContourEffect();
  }

  WNodeHandle small = add(shapes::rectangle(0, 0, 10'000, 10'000));
  WNodeHandle large =
      add(shapes::rectangle(100'000, 0, 130'000, 30'000), colour::Colour::rgb(0, 0, 255));

  WNodeHandle blend(const Blend& record, const WNodeHandle& path = {}) {
    IDrawBlendData data{
        .each = Each<effects::Blend>::alike(record), .start = small, .end = large, .path = path};
    const auto group = LogBlend({document, {}}, data);
    EXPECT_TRUE(group) << group.reason();
    return group ? *group : WNodeHandle();
  }
  /// All between `small` and `large`: steps, and what some of them have become.
  std::vector<WNodeHandle> row() const {
    std::vector<WNodeHandle> row;
    for (WNodeHandle from = small; from != large; row.push_back(from)) {
      for (const document::NodeId id : effectsOn(document.version(), node(from))) {
        const document::Node& group = *document.version().find(id);
        const document::Links& ends = group.details->links;
        if (ends.find(LinkRole::start) != from.GetStaticID()) continue;
        for (const auto* part : parts(group)) row.push_back(document.handle(*part));
        from = document.handle(*document.version().find(ends.find(LinkRole::end)));
        break;
      }
    }
    row.pop_back();
    return row;
  }
  std::vector<Rect> boxesOfRow() const {
    std::vector<Rect> boxes;
    for (const WNodeHandle& object : row()) boxes.push_back(object.GetObjectBBox());
    return boxes;
  }
};

}  // namespace

TEST_F(BlendTest, BetweenBodiesAreBodies) {
  InitializeExtrusionEffect();
  using Type = effects::Extrusion::Type;
  for (const Type type : {Type::parallelBack, Type::parallelFront}) {
    const auto deepen = [&](const WNodeHandle& shape, std::int32_t depth) {
      ASSERT_TRUE(LogExtrude({document, {shape}},
                             Each<effects::Extrusion>::alike({.type = type, .point = {0, depth}})));
    };
    deepen(small, 10'000);
    deepen(large, 20'000);
    const WNodeHandle steps = blend({.steps = 3});
    const auto topOfMiddle = [&] { return document.version().box(*parts(node(steps))[1]).top; };
    EXPECT_EQ(topOfMiddle(), 20'000 + 15'000);
    // Neither end is seen through its body.
    const document::Version& version = document.version();
    EXPECT_TRUE(version.isBehind(*effect(small, PathType::extrude), node(steps)));
    EXPECT_TRUE(version.isBehind(node(steps), *effect(large, PathType::extrude)));
    deepen(large, 40'000);
    EXPECT_EQ(topOfMiddle(), 20'000 + 25'000);

    const std::vector<Rect> whole = boxesOfRow();
    ASSERT_TRUE(LogBlendSplit({document, {}}, document.handle(*parts(node(steps))[1])));
    const WNodeHandle middle = row()[1];
    EXPECT_EQ(version.box(*effect(middle, PathType::extrude)), whole[1]);
    EXPECT_EQ(row()[0].GetObjectBBox(), whole[0]);
    EXPECT_EQ(row()[2].GetObjectBBox(), whole[2]);
    ASSERT_TRUE(LogBlendFuse({document, {}}, middle));
    EXPECT_EQ(boxesOfRow(), whole);

    ASSERT_TRUE(LogEffectClear({document, {small}}, PathType::extrude));
    EXPECT_EQ(topOfMiddle(), 20'000);
    ASSERT_TRUE(LogEffectClear({document, {steps}}, PathType::blend));
  }
}

TEST_F(BlendTest, InAClonedGroupTheStepsFollowTheirOriginals) {
  const WNodeHandle steps = blend({.steps = 3});
  const WNodeHandle inner = *LogGroup({document, {steps}});
  const WNodeHandle all = *LogGroup({document, {inner, plate(300'000)}});
  const WNodeHandle clone = LogClone({document, {all}}, {0, 900'000})->front();
  expectCloneAlike(clone, all, "cloned");
  ASSERT_TRUE(LogDistortMove({document, {large}}, {0, 80'000}));
  expectCloneAlike(clone, all, "moved");
  blend({.steps = 5});
  expectCloneAlike(clone, all, "with more steps");
}

TEST_F(BlendTest, IsSeparatedInAGroupThatHasAClone) {
  const WNodeHandle all = *LogGroup({document, {small, blend({.steps = 3}), large}});
  const WNodeHandle clone = LogClone({document, {all}}, {0, 900'000})->front();
  ASSERT_TRUE(LogSeparateLink({document, {large}}));
  expectCloneAlike(clone, all, "separated");
}

TEST_F(BlendTest, InAClonedGroupOneOfTwoInARowIsCleared) {
  const WNodeHandle last = plate(300'000), first = blend({.steps = 3});
  ASSERT_TRUE(LogBlend({document, {}}, {.start = large, .end = last}));
  const WNodeHandle all = *LogGroup({document, {*LogGroup({document, {first}}), plate(600'000)}});
  const WNodeHandle clone = LogClone({document, {all}}, {0, 900'000})->front();
  ASSERT_TRUE(LogEffectClear({document, {first}}, PathType::blend));
  expectCloneAlike(clone, all, "cleared");
}

TEST_F(BlendTest, InAClonedGroupItIsSplitAndFusedLikeItsOriginal) {
  const WNodeHandle steps = blend({.steps = 3});
  const WNodeHandle all = *LogGroup({document, {steps}});
  const WNodeHandle clone = LogClone({document, {all}}, {0, 900'000})->front();
  const WNodeHandle middle = document.handle(*parts(node(steps))[1]);
  ASSERT_TRUE(LogBlendSplit({document, {}}, middle));
  expectCloneAlike(clone, all, "split");
  ASSERT_TRUE(LogBlendFuse({document, {}}, middle));
  expectCloneAlike(clone, all, "fused");
}

TEST_F(BlendTest, DoesNotTakeThePlaceOfWhatItIsMadeFrom) {
  const WNodeHandle framed = plate(300'000);
  ASSERT_TRUE(LogContour({document, {framed}}, Each<effects::Contour>::alike({})));
  const WNodeHandle steps = blend({.steps = 2});
  ASSERT_TRUE(
      LogObjectReplaceBy({document, {small}}, document.handle(*effect(framed, PathType::contour))));
  EXPECT_FALSE(LogObjectReplaceBy({document, {framed}}, steps));
}

TEST_F(BlendTest, DoesNotEndInAGroupInWhichItLies) {
  const WNodeHandle beside = plate(300'000), steps = blend({.steps = 2});
  const WNodeHandle group = *LogGroup({document, {steps, beside}});
  EXPECT_FALSE(LogBlend({document, {steps}}, {.start = small, .end = group}));
  EXPECT_FALSE(LogBlend({document, {steps}}, {.start = beside, .end = group}));
  EXPECT_FALSE(LogBlend({document, {steps}}, {.path = document.handle(*parts(node(steps))[0])}));
  EXPECT_FALSE(LogBlend({document, {}}, {.start = group, .end = beside}));
  ASSERT_TRUE(LogBlend({document, {steps}}, {.start = small, .end = beside}));
  EXPECT_EQ(parts(node(steps)).size(), 2u);

  // Nor does one that has another end from now on.
  const WNodeHandle outer = plate(600'000), inner = plate(900'000);
  const WNodeHandle pair = *LogGroup({document, {inner, plate(1'200'000)}});
  IDrawBlendData between{.start = outer, .end = inner};
  ASSERT_TRUE(LogBlend({document, {}}, between));
  ASSERT_TRUE(LogObjectReplaceBy({document, {outer}}, pair));
  EXPECT_FALSE(effect(inner, PathType::blend));
}

TEST_F(BlendTest, ClonedFromAHalfStaysWhole) {
  const WNodeHandle steps = blend({.steps = 5});
  const WNodeHandle other =
      *LogBlend({document, {}}, {.each = Each<effects::Blend>::alike({.steps = 2}),
                                 .start = plate(300'000),
                                 .end = plate(600'000)});
  ASSERT_TRUE(LogBlendSplit({document, {steps}}, document.handle(*parts(node(steps))[2])));
  ASSERT_TRUE(LogEffectCopy({document, {other}}, steps, PathType::blend, true));
  const auto halfOf = [&](const WNodeHandle& group) {
    return effects::blendOf(document.version(), node(group))->half;
  };
  const Blend::Half half = halfOf(steps);
  ASSERT_NE(half, Blend::Half());
  EXPECT_EQ(halfOf(other), Blend::Half());
  ASSERT_TRUE(LogBlend({document, {steps}},
                       {.each = Each<effects::Blend>([](Blend& own) { own.steps = 4; })}));
  EXPECT_EQ(parts(node(other)).size(), 4u);
  EXPECT_EQ(halfOf(other), Blend::Half());
  EXPECT_EQ(halfOf(steps), half);
}

TEST_F(BlendTest, StepsLieBetweenItsEndsAndFollowThem) {
  const WNodeHandle group = blend({.steps = 3});
  EXPECT_EQ(boxes(node(group)), (std::vector{Rect::between({25'000, 0}, {40'000, 15'000}),
                                             Rect::between({50'000, 0}, {70'000, 20'000}),
                                             Rect::between({75'000, 0}, {100'000, 25'000})}));
  EXPECT_EQ(*parts(node(group))[1]->fill, fills::Fill(colour::Colour::rgb(128, 0, 128)));
  EXPECT_TRUE(document.version().isBehind(node(small), *parts(node(group)).front()));
  EXPECT_TRUE(document.version().isBehind(*parts(node(group)).back(), node(large)));

  // One end alone draws the steps after it; both are moved by their group.
  ASSERT_TRUE(LogDistortMove({document, {small}}, {0, 40'000}));
  EXPECT_EQ(boxes(node(group))[1], Rect::between({50'000, 20'000}, {70'000, 40'000}));
  ASSERT_TRUE(LogDistortMove({document, {group}}, {0, 1000}));
  EXPECT_EQ(boxes(node(group))[1], Rect::between({50'000, 21'000}, {70'000, 41'000}));
  EXPECT_EQ(large.GetObjectBBox().bottom, 1000);

  // The same two shapes again change the blend that they have.
  EXPECT_EQ(blend({.steps = 2000}), group);
  EXPECT_EQ(parts(node(group)).size(), std::size_t(Blend::mostSteps));
}

TEST_F(BlendTest, StepsAreStackedAsTheirEndsAre) {
  const WNodeHandle group = blend({.steps = 3});
  const std::vector<Rect> before = boxes(node(group));
  ASSERT_TRUE(LogArrangeReverse({document, {small, large}}));
  EXPECT_TRUE(document.version().isBehind(node(large), node(small)));
  EXPECT_EQ(boxes(node(group)), std::vector(before.rbegin(), before.rend()));
}

TEST_F(BlendTest, RunsAlongAPathAndIsSplitAndFused) {
  geometry::Path line;
  line.moveTo({5000, 5000});
  line.curveTo({5000, 90'000}, {115'000, 90'000}, {115'000, 15'000});
  const WNodeHandle path = add(line);
  const WNodeHandle group = blend({.steps = 5}, path);
  EXPECT_GT(boxes(node(group))[2].bottom, 50'000);
  ASSERT_TRUE(LogMoveBOPCtl({document, {group}}, 0.25, 0.75));
  EXPECT_GT(small.GetObjectBBox().bottom, 20'000);
  ASSERT_TRUE(LogObjectLock({document, {small}}));
  EXPECT_FALSE(LogMoveBOPCtl({document, {group}}, 0.5, {}));
  ASSERT_TRUE(LogObjectUnlock({document, {small}}));

  const WNodeHandle step = document.handle(*parts(node(group))[2]);
  ASSERT_TRUE(LogBlendSplit(document, step));
  EXPECT_EQ(parts(node(group)).size(), 2u) << "it is the first half now";
  EXPECT_FALSE(node(step).flags.isLockedByProgram);
  EXPECT_EQ(effectsOn(document.version(), node(step)).size(), 2u);
  ASSERT_TRUE(LogBlendFuse(document, step));
  EXPECT_EQ(parts(*effect(small, PathType::blend)).size(), 5u);
  EXPECT_FALSE(LogBlendFuse(document, small));

  // What is slid along the path lies on it, and so do the steps up to there.
  ASSERT_TRUE(LogDistortMove({document, {large}}, {0, 80'000}));
  const WNodeHandle middle = row()[2];
  ASSERT_TRUE(LogBlendSplit(document, middle));
  ASSERT_TRUE(LogMoveBOPCtl({document, {group}}, {}, 0.5));
  const geometry::Ruler ruler(line);
  for (const Rect& step : boxes(*effect(small, PathType::blend))) {
    const RealPoint place = ruler.at(ruler.nearestDistance(step.centre())).point;
    EXPECT_LT(length(place - RealPoint(step.centre())), 10);
  }
}

TEST_F(BlendTest, KeepsItsStepsWhenItIsSplitOrItsPathTurnedRound) {
  geometry::Path line;
  line.moveTo({5000, 5000});
  line.curveTo({5000, 90'000}, {115'000, 90'000}, {115'000, 15'000});
  // The middles of their boxes move as they turn.
  const auto triangle = [&](std::int32_t x, std::int32_t size) {
    geometry::Path path;
    path.moveTo({x, 0});
    path.lineTo({x + size, 0});
    path.lineTo({x, size});
    path.close();
    return add(std::move(path));
  };
  small = triangle(0, 10'000);
  const WNodeHandle other = triangle(100'000, 30'000);
  // The same shape as the small one, which grows and turns on its way.
  const WNodeHandle copy = LogObjectDuplicate({document, {small}}, {})->front();
  ASSERT_TRUE(
      LogDistortMatrix({document, {copy}}, then(Matrix::scaling(3, 3), Matrix::rotation(100))));
  const Point way = rounded(other.GetObjectBBox().centre() - copy.GetObjectBBox().centre());
  ASSERT_TRUE(LogDistortMove({document, {copy}}, way));
  // Its way leads away from both ends and back beside them.
  geometry::Path detour;
  detour.moveTo({60'000, 300'000});
  detour.curveTo({60'000, 100'000}, {-200'000, 60'000}, {80'000, 40'000});
  // Both ends of a ring lie at its rightmost point, where the circle begins, or elsewhere.
  const geometry::Path ring = shapes::circle({-95'000, 5000}, 100'000),
                       higher = shapes::circle({5000, 105'000}, 100'000),
                       wider = shapes::circle({5000, 105'000}, 120'000),
                       farther = shapes::circle({5000, 205'000}, 130'000);
  constexpr Angle turn = 80 * angleUnitsPerDegree;
  const struct {
    Blend record;
    const geometry::Path* path = nullptr;
    /// Its ends lie in the same place.
    bool isRing = false;
  } cases[] = {{{.steps = 7, .angle = turn}},
               {{.steps = 7, .angle = turn, .isLoop = true}},
               {{.steps = 7}, &line},
               {{.steps = 7, .angle = turn, .usesFullPath = true, .turnsWithPath = true}, &line},
               {{.steps = 7, .spacingAcceleration = 8, .acceleratesShapes = true}, &line},
               {{.steps = 7}, &detour},
               {{.steps = 7, .usesFullPath = true}, &detour},
               {{.steps = 7}, &higher},
               {{.steps = 7, .spacingAcceleration = 5}, &farther},
               {{.steps = 7}, &ring, true},
               {{.steps = 7, .angle = turn, .turnsWithPath = true}, &higher, true},
               {{.steps = 7, .spacingAcceleration = -5}, &higher, true},
               {{.steps = 7}, &wider, true},
               {{.isSpaced = true, .spacing = 70'000}, &higher, true},
               {{.isSpaced = true, .spacing = 70'000, .spacingAcceleration = 5}, &higher, true},
               {{.steps = 7, .usesFullPath = true}, &ring, true},
               {{.steps = 7, .usesFullPath = true}, &higher, true}};
  for (const WNodeHandle& end : {other, copy}) {
    large = end;
    SCOPED_TRACE(end == copy ? "turned copy" : "other");
    for (int number = 0; const auto& [record, course, isRing] : cases) {
      SCOPED_TRACE(number++);
      const Point away = isRing ? Point{-110'000, -10'000} : Point{};
      if (isRing) ASSERT_TRUE(LogDistortMove({document, {large}}, away));
      for (const std::vector<std::size_t>& places :
           {std::vector<std::size_t>{1}, {5}, {1, 5, 3}, {5, 3, 1}}) {
        SCOPED_TRACE(testing::PrintToString(places));
        const WNodeHandle path = course ? add(*course) : WNodeHandle();
        blend(record, path);
        const std::vector<Rect> before = boxesOfRow();
        const auto expectSame = [&](const std::vector<Rect>& now) {
          ASSERT_EQ(now.size(), before.size());
          for (std::size_t i = 0; i < now.size(); ++i) {
            EXPECT_NEAR(now[i].left, before[i].left, 30) << i;
            EXPECT_NEAR(now[i].top, before[i].top, 30) << i;
            EXPECT_NEAR(now[i].right, before[i].right, 30) << i;
          }
        };
        std::vector<WNodeHandle> ends;
        for (const std::size_t place : places) {
          ends.push_back(row()[place]);
          ASSERT_TRUE(LogBlendSplit(document, ends.back()));
          expectSame(boxesOfRow());
        }
        expectStored(*effect(large, PathType::blend)->details->recipe);
        if (course && record.angle == 0) {
          std::vector<WNodeHandle> everything{small, large, path};
          everything.insert(everything.end(), ends.begin(), ends.end());
          ASSERT_TRUE(LogDistortMatrix({document, everything}, Matrix::scaling(-1, 1)));
          std::vector<Rect> mirrored = boxesOfRow();
          for (Rect& each : mirrored) each = {-each.right, each.top, -each.left, each.bottom};
          expectSame(mirrored);
          ASSERT_TRUE(document.GetTransactionMgr()->Undo());
        }
        if (course) {
          ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
            draft.change(path.GetStaticID(), [&](document::Node& changed) {
              geometry::Path back = *course;
              geometry::reverse(back);
              changed.path = std::make_shared<const geometry::Path>(std::move(back));
            });
            return Result();
          }));
          expectSame(boxesOfRow());
        }
        for (const WNodeHandle& end : ends) {
          ASSERT_TRUE(LogBlendFuse(document, end));
          expectSame(boxesOfRow());
        }
        ASSERT_TRUE(LogEffectClear({document, {small}}, PathType::blend));
      }
      if (isRing) ASSERT_TRUE(LogDistortMove({document, {large}}, {-away.x, -away.y}));
    }
  }
}

TEST_F(BlendTest, BringsItsEndsToThePath) {
  // A square turns into itself four times on its way round.
  large = LogObjectDuplicate({document, {small}}, {30'000, 0})->front();
  constexpr std::int32_t radius = 123'457;  // its measured end misses its start by a hair
  const geometry::Path ring = shapes::circle({0, 0}, radius);
  for (const bool isFull : {false, true}) {
    const Blend record{.steps = 7, .usesFullPath = isFull, .turnsWithPath = true};
    ASSERT_TRUE(LogBlend({document, {}}, {.each = Each<effects::Blend>::alike(record),
                                          .start = small,
                                          .end = large,
                                          .path = add(ring),
                                          .bringsEnds = true}));
    const std::vector<Rect> steps = boxesOfRow();
    EXPECT_EQ(small.GetObjectBBox(), large.GetObjectBBox());
    for (int i = 0; i < 8; ++i) {
      const RealPoint place = Matrix::rotation(45 * i).mapVector(small.GetObjectBBox().centre());
      const RealPoint middle = i == 0 ? large.GetObjectBBox().centre() : steps[i - 1].centre();
      EXPECT_LT(length(middle - place), 100) << i;
    }
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
  geometry::Path line;
  line.moveTo({90'000, 90'000});
  line.lineTo({-50'000, 90'000});
  ASSERT_TRUE(LogBlend({document, {}}, {.each = Each<effects::Blend>::alike({}),
                                        .start = small,
                                        .end = large,
                                        .path = add(line),
                                        .bringsEnds = true}));
  EXPECT_EQ(small.GetObjectBBox().centre(), (RealPoint{-50'000, 90'000})) << "the nearer end";
  EXPECT_EQ(large.GetObjectBBox().centre(), (RealPoint{90'000, 90'000}));
}

TEST_F(BlendTest, StaysOnAPathThatIsMovedOrReshaped) {
  geometry::Path line;
  line.moveTo({5000, 5000});
  line.curveTo({5000, 90'000}, {115'000, 90'000}, {115'000, 15'000});
  for (const bool isRing : {false, true}) {
    const WNodeHandle path = add(isRing ? shapes::circle({0, 0}, 100'000) : line);
    ASSERT_TRUE(LogBlend({document, {}}, {.each = Each<effects::Blend>::alike({.steps = 5}),
                                          .start = small,
                                          .end = large,
                                          .path = path,
                                          .bringsEnds = true}));
    const auto reshape = [&] {
      geometry::Path other = *node(path).path;
      other.points[1].y += 60'000;
      other.points.back().x += 40'000;
      if (isRing) other.points.front() = other.points.back();
      return LogCurveEdit(path, std::move(other));
    };
    const std::function<Result()> changes[] = {
        [&] {
          return LogDistortMove({document, {path}}, {70'000, -30'000});
        },
        [&] {
          return LogDistortMove({document, {path, small}}, {70'000, -30'000});
        },
        [&] {
          return LogDistortStretch({document, {path}}, 2, 0.5, document::centreOfBox);
        },
        reshape};
    for (std::size_t i = 0; i < std::size(changes); ++i) {
      ASSERT_TRUE(changes[i]());
      const geometry::Ruler ruler(pathOnPage(document.version(), node(path)));
      std::vector<Rect> all = boxesOfRow();
      all.insert(all.end(), {small.GetObjectBBox(), large.GetObjectBBox()});
      for (const Rect& each : all) {
        const RealPoint middle = each.centre();
        EXPECT_LT(length(ruler.at(ruler.nearestDistance(middle)).point - middle), 10) << i;
      }
      ASSERT_TRUE(document.GetTransactionMgr()->Undo());
    }
  }
}

TEST_F(BlendTest, MixesColoursOfPlainAreasAndGradients) {
  using colour::Colour;
  const auto colourOfMiddle = [&](std::size_t stop) {
    return *row()[1].GetDocument()->version().find(row()[1].GetStaticID())->fill->colours()[stop];
  };
  fills::Fountain fountain;
  fountain.stops = {{Colour::rgb(0, 0, 0), 0}, {Colour::rgb(0, 200, 0), 100}};
  fills::Fill fill;
  fill.content = fountain;
  ASSERT_TRUE(LogLook({document, {small}}, fills::alike(fill)));
  blend({.steps = 3});
  EXPECT_EQ(colourOfMiddle(1), Colour::rgb(0, 100, 128));
  fountain.stops = {
      {Colour::rgb(200, 0, 0), 0}, {Colour::rgb(0, 0, 0), 25}, {Colour::rgb(0, 0, 0), 100}};
  fill.content = fountain;
  ASSERT_TRUE(LogLook({document, {large}}, fills::alike(fill)));
  EXPECT_EQ(colourOfMiddle(0), Colour::rgb(100, 0, 0));
  EXPECT_EQ(colourOfMiddle(1), Colour::rgb(0, 25, 0));
}

TEST_F(BlendTest, TurnsGradientsOnTheirWay) {
  using fills::Fountain;
  blend({.steps = 3});
  for (const auto& [first, last] :
       {std::pair(Fountain{.angle = toAngle(350)}, Fountain{.angle = toAngle(80)}),
        {Fountain{.span = {{{0, 0.5}, {1, 0.5}}}}, Fountain{.span = {{{0.5, 0}, {0.5, 1}}}}}}) {
    fills::Fill fill;
    fill.content = first;
    ASSERT_TRUE(LogLook({document, {small}}, fills::alike(fill)));
    fill.content = last;
    ASSERT_TRUE(LogLook({document, {large}}, fills::alike(fill)));
    const Fountain& middle = *node(row()[1]).fill->as<Fountain>();
    if (!middle.span) EXPECT_NEAR(std::remainder(toDegrees(middle.angle), 360), 35, 0.01);
    if (middle.span) {
      const RealPoint way = middle.span->end - middle.span->start;
      EXPECT_NEAR(way.x, std::sqrt(0.5), 0.001);
      EXPECT_NEAR(way.y, std::sqrt(0.5), 0.001);
    }
  }
}

TEST_F(BlendTest, StaysARingWhenItsEndsGrowOrAllOfIt) {
  constexpr std::int32_t radius = 123'457;
  ASSERT_TRUE(LogDistortStretch({document, {small}}, 1.0001, 1.0003, document::lowerLeftOfBox));
  const WNodeHandle path = add(shapes::circle({0, 0}, radius));
  ASSERT_TRUE(LogBlend({document, {}}, {.each = Each<effects::Blend>::alike({.steps = 7}),
                                        .start = small,
                                        .end = large,
                                        .path = path,
                                        .bringsEnds = true}));
  const auto width = [&] {
    Rect all;
    for (const Rect& step : boxesOfRow()) all.include(step);
    return double(all.width());
  };
  ASSERT_GT(width(), 2 * radius);
  for (const int corner : {1, 3, 5, 7}) {
    for (const WNodeHandle& end : {small, large}) {
      for (const double factor : {0.8, 1.5}) {
        ASSERT_TRUE(LogDistortStretch({document, {end}}, factor, factor, corner));
        EXPECT_GT(width(), 2 * radius) << corner << " " << factor;
        ASSERT_TRUE(document.GetTransactionMgr()->Undo());
      }
    }
  }
  ASSERT_TRUE(LogDistortStretch({document, {small, large, path}}, 20, 20, document::centreOfBox));
  EXPECT_GT(width(), 40 * radius);
}

TEST_F(BlendTest, IsTheSamePictureWhenAllOfItIsTurnedOrMirrored) {
  constexpr Angle turn = 60 * angleUnitsPerDegree;
  geometry::Path line;
  for (const Point place : {Point{0, 0}, Point{40'000, 70'000}, Point{120'000, 20'000}})
    line.isEmpty() ? line.moveTo(place) : line.lineTo(place);
  const WNodeHandle path = add(line);
  const struct {
    Blend record;
    bool hasPath = false;
  } cases[] = {{{.steps = 3, .angle = turn}},
               {{.steps = 3, .angle = turn, .isLoop = true}},
               {{.steps = 3, .turnsWithPath = true}, true},
               {{.steps = 3, .angle = turn, .turnsWithPath = true}, true}};
  for (const auto& [record, hasPath] : cases) {
    SCOPED_TRACE(record.isLoop + 2 * hasPath);
    ASSERT_TRUE(blend(record, hasPath ? path : WNodeHandle()).NodeInUse());
    document::Nodes all{small, large};
    if (hasPath) all.push_back(path);
    expectSamePicture(small, PathType::blend, {document, all});
    ASSERT_TRUE(LogEffectClear({document, {small}}, PathType::blend));
  }
}

TEST_F(BlendTest, TurnsItsStepsOnTheDrawingPlane) {
  const WNodeHandle ring = add(geometry::ellipse(Rect::between({0, 0}, {200'000, 200'000})));
  const CDrawingPlane top = document.version().data().drawingProfile.GetPlaneXZ();
  constexpr Angle turn = 60 * angleUnitsPerDegree;
  for (const Blend& record : {Blend{.steps = 5, .usesFullPath = true, .turnsWithPath = true},
                              Blend{.steps = 5, .angle = turn, .isLoop = true}}) {
    const WNodeHandle group = blend(record, record.turnsWithPath ? ring : WNodeHandle());
    const auto corners = [&] {
      std::vector<RealPoint> places;
      for (const document::Node* const step : parts(node(group)))
        for (const Point each : step->path->points)
          places.push_back(step->transformation.map(RealPoint(each)));
      return places;
    };
    const std::vector<RealPoint> flat = corners();
    ASSERT_TRUE(LogDistortProject({document, {small, large, ring}}, top, {}));
    const std::vector<RealPoint> laid = corners();
    ASSERT_EQ(laid.size(), flat.size());
    for (std::size_t i = 0; i < flat.size(); ++i)
      EXPECT_LT(length(laid[i] - top.GetMatrix().map(flat[i])), 30) << i;
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
    ASSERT_TRUE(LogEffectClear({document, {small}}, PathType::blend));
  }
}

TEST_F(BlendTest, TurnsAndGrowsWithItsEnds) {
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.change(small.GetStaticID(), [](document::Node& changed) {
      auto pen = std::make_shared<fills::Outline>(1000);
      pen->scalesWithObject = true;
      changed.outline = std::move(pen);
    });
    return Result();
  }));
  const auto copy = LogObjectDuplicate({document, {small}}, {100'000, 0});
  ASSERT_TRUE(copy);
  const document::Subject end(document, *copy);
  ASSERT_TRUE(LogDistortMatrix(end, then(Matrix::scaling(3, 3), Matrix::rotation(60))));
  const auto group = LogBlend(
      {document, {}},
      {.each = Each<effects::Blend>::alike({.steps = 1}), .start = small, .end = copy->front()});
  ASSERT_TRUE(group);
  const document::Node& step = *parts(node(*group)).front();
  EXPECT_NEAR(step.transformation.rotationDegrees(), 30, 0.01);
  EXPECT_EQ(step.outline->width, 2000);
  // A square of twice the size that stands on a corner of 30 degrees.
  EXPECT_NEAR(double(boxes(node(*group)).front().width()), 20'000 * 1.366, 20);
}

TEST_F(BlendTest, IsOneThingForWhoAlignsAndDescribesIt) {
  const WNodeHandle group = blend({.steps = 3});
  const WNodeHandle other = add(shapes::rectangle(500'000, 0, 510'000, 10'000));
  using Align = IDrawAlignDistributeData;
  ASSERT_TRUE(LogAlign({document, {other, group}},
                       {.isHorizontal = true, .horizontal = Align::Side::second}));
  EXPECT_EQ(small.GetObjectBBox().left, 500'000);
  EXPECT_EQ(large.GetObjectBBox().left, 600'000);

  ASSERT_TRUE(
      LogUrlUpdate({document, {group}}, Each<URLINFO>::alike({.address = "https://example.org"})));
  ASSERT_TRUE(LogObjectDataModifyData({document, {group}}, std::string(document::nameField),
                                      std::string_view("Row")));
  EXPECT_EQ(webAddressOf(node(group)).address, "https://example.org");
  EXPECT_EQ(node(group).name(), "Row");
  for (const WNodeHandle& end : {small, large}) {
    EXPECT_TRUE(webAddressOf(node(end)).address.empty());
    EXPECT_TRUE(node(end).name().empty());
  }
}

TEST_F(BlendTest, OfAStepLeavesNothingTiedToItWhenTheStepIsMadeAnew) {
  const WNodeHandle group = blend({.steps = 3});
  const WNodeHandle other = add(shapes::rectangle(0, 200'000, 10'000, 210'000));
  ASSERT_TRUE(LogBlend({document, {}}, {.each = Each<effects::Blend>::alike({.steps = 1}),
                                        .start = document.handle(*parts(node(group))[1]),
                                        .end = other}));
  ASSERT_TRUE(node(other).details);
  blend({.steps = 4});
  for (const document::NodeId follower : node(other).details->links.followers) {
    const document::Node* tied = document.version().find(follower);
    ASSERT_TRUE(tied && tied->details);
    EXPECT_TRUE(
        std::ranges::count(tied->details->links.to, other.GetStaticID(), &document::Link::node));
  }
  ASSERT_TRUE(LogDistortMove({document, {other}}, {0, 1000}));
}

TEST_F(BlendTest, NeedsTwoShapes) {
  EXPECT_FALSE(LogBlend({document, {small}}, {}));
  EXPECT_FALSE(LogBlend({document, {}}, {.start = small, .end = small}));
  EXPECT_FALSE(LogBlend({document, {}}, {.start = small, .end = large, .path = large}));
  // Between photographs there would be nothing but frames.
  document::Node photo = node(large);
  photo.pathType = PathType::bitmap;
  const WNodeHandle end = document.handle(drawing::add(document, {std::move(photo)}).front());
  EXPECT_FALSE(LogBlend({document, {}}, {.start = small, .end = end}));
}

TEST_F(BlendTest, EndsWithEitherEndAndTakesBothAlong) {
  CTransactionMgr& history = *document.GetTransactionMgr();
  const WNodeHandle path = add(shapes::rectangle(0, 200'000, 200'000, 300'000));
  const auto group = LogBlend({document, {}}, {.start = small, .end = large, .path = path});
  ASSERT_TRUE(group);
  for (const WNodeHandle& gone : {small, large, path}) {
    ASSERT_TRUE(LogObjectDelete({document, {gone}}));
    EXPECT_FALSE(group->NodeInUse());
    for (const WNodeHandle& other : {small, large, path})
      EXPECT_EQ(other.NodeInUse(), other != gone);
    ASSERT_TRUE(history.Undo());
  }
  ASSERT_TRUE(LogObjectDelete({document, {*group}}));
  EXPECT_FALSE(small.NodeInUse() || large.NodeInUse() || path.NodeInUse());
}

TEST_F(BlendTest, GoesOnWithWhatItsEndBecomes) {
  CTransactionMgr& history = *document.GetTransactionMgr();
  const WNodeHandle group = blend({.steps = 3});
  const WNodeHandle other = add(shapes::rectangle(0, 50'000, 10'000, 60'000));
  ASSERT_TRUE(LogObjectCreate({document, {other}}));
  const auto startOf = [&] {
    return document.handle(node(group).details->links.find(document::LinkRole::start));
  };
  ASSERT_TRUE(LogObjectReplaceBy({document, {small}}, other));
  EXPECT_EQ(startOf(), other);
  EXPECT_FALSE(small.NodeInUse());
  ASSERT_TRUE(history.Undo());
  for (const bool isFirst : {true, false}) {
    const document::Nodes both =
        isFirst ? document::Nodes{small, other} : document::Nodes{other, small};
    ASSERT_TRUE(LogCombine({document, both}));
    EXPECT_TRUE(isEffectGroup(node(group)));
    EXPECT_TRUE(startOf().NodeInUse());
    ASSERT_TRUE(history.Undo());
  }
  // Between an object and itself there is nothing.
  ASSERT_TRUE(LogObjectReplaceBy({document, {small}}, large));
  EXPECT_TRUE(large.NodeInUse());
  EXPECT_FALSE(group.NodeInUse());
}

TEST_F(BlendTest, InASymbolItIsSeparatedWhereverThatIsPlaced) {
  const WNodeHandle pair = *LogGroup({document, {small, large}});
  ASSERT_TRUE(LogBlend({document, {}}, {.start = pair, .end = plate(300'000)}));
  const WNodeHandle symbol = *LogSymbolCreate({document, {pair}}, "Row");
  const WNodeHandle other = *LogSymbolPlace(
      document, SymbolHelper::GetSymbolDefinitionFromSymbolInstance(symbol), {0, 500'000});
  ASSERT_TRUE(LogInsetraStartEdit(document, symbol));
  const auto partsOf = [this](const WNodeHandle& instance) {
    return parts(*groupInside(document.version(), node(instance)));
  };
  ASSERT_EQ(partsOf(symbol).size(), 3u);
  ASSERT_TRUE(LogSeparateLink({document, {document.handle(*partsOf(symbol)[1])}}));
  ASSERT_EQ(partsOf(other).size(), 3u);
  EXPECT_EQ(partsOf(other)[1]->treeNodeType, document::TreeNodeType::group);
}

TEST_F(BlendTest, GroupsAreBlendedMemberByMember) {
  const WNodeHandle second =
      add(shapes::rectangle(0, 20'000, 10'000, 30'000), colour::Colour::rgb(0, 255, 0));
  const auto pair = LogGroup({document, {small, second}});
  ASSERT_TRUE(pair);
  const auto group =
      LogBlend({document, {}},
               {.each = Each<effects::Blend>::alike({.steps = 3}), .start = *pair, .end = large});
  ASSERT_TRUE(group) << group.reason();
  const auto steps = parts(node(*group));
  ASSERT_EQ(steps.size(), 6u);
  EXPECT_EQ(*steps[2]->fill, fills::Fill(colour::Colour::rgb(128, 0, 128)));
  EXPECT_EQ(*steps[3]->fill, fills::Fill(colour::Colour::rgb(0, 128, 128)));
  EXPECT_FALSE(LogBlendSplit(document, document.handle(*steps[2])));
  ASSERT_TRUE(LogDistortMove({document, {second}}, {0, 40'000}));
  EXPECT_EQ(parts(node(*group)).size(), 6u);
}
