// The selection as tools and components ask for it.

#include "application/IVGToolbarCommands.h"
#include "base/Text.h"
#include "document/Paper.h"
#include "document/operations/Layers.h"
#include "document/operations/Transforms.h"
#include "harness/Unlogged.h"
#include "module/selection/SelectionRecords.h"
#include "names/commands.h"
#include "src/selection/Showcase.h"

using document::LinkRole;
using Info = IDrawSelectionInfo;

namespace {

template <class Answer>
using Question = HRESULT (Info::*)(Answer*) const;

class SelectionInterface : public Showcase {
 protected:
  template <class Answer>
  Answer ask(Question<Answer> question) {
    Answer answer{};
    EXPECT_EQ((*doc().GetSelectionInfoItf().*question)(&answer), S_OK);
    return answer;
  }

  WNodeHandle objectOf(PathType type,
                       document::TreeNodeType level = document::TreeNodeType::object) {
    document::Node node = drawing::curve({});
    node.pathType = type;
    node.treeNodeType = level;
    if (type == PathType::mesh) {
      node.fill = std::make_shared<const fills::Fill>(fills::defaultFill(fills::FillKind::mesh));
    }
    return add(node);
  }
  WNodeHandle linked(WNodeHandle follower,
                     const std::vector<std::pair<LinkRole, WNodeHandle>>& to) {
    std::vector<document::Link> links;
    for (const auto& [role, node] : to) links.push_back({role, node.GetStaticID()});
    return make([&](document::Draft& draft, const auto&) {
      draft.link(follower.GetStaticID(), links);
      return follower.GetStaticID();
    });
  }
  WNodeHandle effectOf(PathType type) { return objectOf(type, document::TreeNodeType::linkGroup); }
};

}  // namespace

#define QUESTION(name) #name, &Info::name##Itf

TEST_F(SelectionInterface, SaysYesOfTheRightSelections) {
  const WNodeHandle fitted = freeText(), path = ellipse(), master = freeText(), member = curve();
  const WNodeHandle measured = curve(), dimension = dimensionOf(measured);
  ASSERT_TRUE(LogTextFitToPath(fitted, path, {}));
  const std::vector<std::pair<std::string, Nodes>> selections = {
      {"nothing", {}},
      {"box", {rectangle()}},
      {"frame", {framedText()}},
      {"master", {master}},
      {"clone", *LogClone({doc(), {master}})},
      {"fitted", {fitted}},
      {"path", {path}},
      {"bitmap", {bitmap()}},
      {"guide", {guideline()}},
      {"group",
       {group({member, bitmap(), objectOf(PathType::mesh), objectOf(PathType::object3D)})}},
      {"member", {member}},
      {"container", {containerWith(curve())}},
      {"locked", {locked(framedText())}},
      {"loose", {objectOf(PathType::connector)}},
      {"tied", {linked(objectOf(PathType::connector), {{LinkRole::start, curve()}})}},
      {"measured", {measured, dimension}},
      {"mesh", {objectOf(PathType::mesh)}},
      {"embedded", {objectOf(PathType::embedded)}},
      {"foreign", {objectOf(PathType::filterObject)}},
      {"symbol", {objectOf(PathType::none, document::TreeNodeType::symbolInstance)}},
      {"two", {curve(), rectangle()}},
  };
  const struct {
    const char* name;
    Question<bool> question;
    std::string yes;
  } rows[] = {
      {QUESTION(IsRectangleSelected), "box container two"},
      {QUESTION(IsFirstSelectedGroup), "group"},
      {QUESTION(IsSingleObjectInGroup), "member"},
      {QUESTION(IsSingleGroupedObjectDeleteable), "member"},
      {QUESTION(IsFirstSelectedControlLink), "master path"},
      {QUESTION(IsCloneMasterSelected), "master"},
      {QUESTION(IsTextOnPathControlSelected), "path"},
      {QUESTION(IsFittedTextPairSelected), "fitted"},
      {QUESTION(IsDimensionPairSelected), "measured"},
      {QUESTION(IsSingleConnectorSelected), "loose tied"},
      {QUESTION(IsSnapConnectLinkSelected), "tied"},
      {QUESTION(HasArtisticText), "master clone fitted"},
      {QUESTION(HasControlLinkArtisticText), "master"},
      {QUESTION(HasParagraphText), "frame locked"},
      {QUESTION(HasTextObjectSelected), "frame master clone fitted"},
      {QUESTION(HasInternalBitmap), "bitmap"},
      {QUESTION(HasBitmapInGroup), "group"},
      {QUESTION(HasLinkGroup), "measured"},
      {QUESTION(HasPathType22), "guide"},
      {QUESTION(HasPathType31), "foreign"},
      {QUESTION(IsPathType27Selected), "foreign"},
      {QUESTION(Has3DObjectDeep), "group"},
      {QUESTION(IsPathType32Selected), "mesh"},
      {QUESTION(HasPathType32InGroup), "group"},
      {QUESTION(IsSymbolSelection), "symbol"},
      {QUESTION(AllTreeNodeType4), "nothing symbol"},
      {QUESTION(AllOleObjects), "nothing embedded"},
      {QUESTION(CanExtractContainerContents), "container"},
      {QUESTION(CanUnlockSomeSelected), "locked"},
      {QUESTION(IsCommand33583Enabled), "two"},
      {QUESTION(IsBlendUnchanged), "two"},
      {QUESTION(CanUseSymbolCommand), "box frame master clone path container two"},
      // With a leading "-": of all but these.
      {QUESTION(HasSelection), "- nothing locked"},
      {QUESTION(IsFirstSelectedNormalObject), "- nothing group locked measured symbol"},
      {QUESTION(IsTextObjectNotEditable), "- nothing frame master fitted locked"},
      {QUESTION(HasValidContainerContents), "- nothing guide locked foreign"},
      {QUESTION(IsValidForTransparency), "- nothing guide locked embedded foreign"},
  };
  for (const auto& [name, nodes] : selections) {
    select(nodes);
    for (const auto& row : rows) {
      const bool isListed = std::ranges::count(split(row.yes, ' '), name) > 0;
      EXPECT_EQ(ask(row.question), isListed != row.yes.starts_with('-'))
          << row.name << ": " << name;
    }
  }
  EXPECT_EQ(info().HasGroupItf(nullptr), E_INVALIDARG);
}

TEST_F(SelectionInterface, FindsAnEffectFromEitherOfItsParts) {
  const struct {
    PathType kind;
    Question<bool> isGroup, isControl, isSecondControl, isValid;
    Question<WNodeHandle> group, control;
  } rows[] = {
      {PathType::extrude, &Info::IsExtrudeGroupSelectedItf, &Info::IsExtrudeControlSelectedItf,
       &Info::IsSecondExtrudeControlItf, &Info::IsExtrudeSelectedItf, &Info::GetExtrudeGroupItf,
       &Info::GetExtrudeControlItf},
      {PathType::contour, &Info::IsLinkGroup15SelectedItf, &Info::IsContourControlSelectedItf,
       &Info::IsSecondContourControlItf, &Info::IsContourGroupValidItf, &Info::GetContourGroupItf,
       &Info::GetContourControlItf},
      {PathType::dropShadow, &Info::IsDropShadowGroupSelectedItf, &Info::IsShadowControlSelectedItf,
       &Info::IsSecondShadowControlItf, &Info::IsShadowValidItf, &Info::GetShadowGroupItf,
       &Info::GetShadowControlItf},
      {PathType::artisticMedia, &Info::IsLinkGroup28SelectedItf, &Info::IsNMediaControlSelectedItf,
       &Info::IsSecondNMediaControlItf, &Info::IsNMediaValidItf, &Info::GetNMediaGroupItf,
       &Info::GetNMediaControlItf},
  };
  for (const auto& made : rows) {
    const WNodeHandle control = curve();
    const WNodeHandle effect = linked(effectOf(made.kind), {{LinkRole::control, control}});
    for (const auto& row : rows) {
      SCOPED_TRACE(testing::Message() << int(made.kind) << " asked as " << int(row.kind));
      const bool isMeant = &row == &made;
      select({control});
      EXPECT_EQ(ask(row.isControl), isMeant);
      EXPECT_FALSE(ask(row.isGroup));
      EXPECT_EQ(ask(row.group), isMeant ? effect : WNodeHandle());
      select({control, effect});
      EXPECT_FALSE(ask(row.isControl));
      EXPECT_EQ(ask(row.isGroup), isMeant);
      EXPECT_EQ(ask(row.isSecondControl), isMeant);
      EXPECT_EQ(ask(row.isValid), isMeant);
      EXPECT_EQ(ask(row.control), isMeant ? control : WNodeHandle());
    }
    select({curve(), effect});
    EXPECT_FALSE(ask(made.isValid));
  }

  const WNodeHandle start = curve(), end = curve();
  const WNodeHandle blend =
      linked(effectOf(PathType::blend), {{LinkRole::start, start}, {LinkRole::end, end}});
  select({end});
  EXPECT_EQ(ask(&Info::GetBlendGroupItf), blend);
  EXPECT_EQ(ask(&Info::GetBlendStartItf), start);
  EXPECT_EQ(ask(&Info::GetBlendEndItf), end);
}

TEST_F(SelectionInterface, FollowsChangesInWhatItKeeps) {
  EXPECT_FALSE(ask(&Info::DocumentHasPrintableContentItf));
  const WNodeHandle box =
      shape(PathType::rectangle, document::RectangleRecipe{100 * mm, 40 * mm, {10 * mm, 0, 0, 0}});
  select({box});
  EXPECT_TRUE(ask(&Info::DocumentHasPrintableContentItf));
  EXPECT_EQ(ask(&Info::GetPropRectangleItf)->roundness, (std::array<double, 4>{50, 0, 0, 0}));
  EXPECT_EQ(ask(&Info::GetPropCommonItf)->centre, (Point{50 * mm, 20 * mm}));
  EXPECT_FALSE(ask(&Info::IsCommand33882EnabledItf));  // nothing to click

  ASSERT_TRUE(LogDistortMove(doc(), {mm, 0}));
  ASSERT_TRUE(LogLook(doc(), fills::alike(fills::Outline(mm))));
  const WNodeHandle dimension = dimensionOf(box);
  EXPECT_EQ(ask(&Info::GetPropCommonItf)->centre, (Point{51 * mm, 20 * mm}));
  EXPECT_EQ(ask(&Info::GetPropOutlineItf)->outline->width, mm);
  EXPECT_TRUE(ask(&Info::IsCommand33882EnabledItf));

  select({dimension, box});
  EXPECT_EQ(ask(&Info::GetDimensionPairFirstItf), box);
  EXPECT_EQ(ask(&Info::GetPropDimensionItf)->recipe.end.x, 40 * mm);
  select({linked(objectOf(PathType::connector), {{LinkRole::end, box}})});
  EXPECT_EQ(ask(&Info::GetPropConnectorItf)->end, box);
  EXPECT_FALSE(ask(&Info::GetPropConnectorItf)->start);

  IDrawLayerEditData change;
  change.layers = {doc().handle(doc().version().data().activeLayer)};
  change.isPrintable = false;
  ASSERT_TRUE(LogLayerEdit(doc(), change));
  EXPECT_FALSE(ask(&Info::DocumentHasPrintableContentItf));
}

TEST_F(SelectionInterface, ChangesThePaperOfOnePageOrOfAll) {
  constexpr int a3 = 5, a5 = 7;
  const auto widths = [&] {
    std::vector<int> all;
    for (const auto* page : doc().version().pages()) all.push_back(page->details->page->width / mm);
    return all;
  };
  const auto apply = [&](WPropPageSize record) {
    const std::size_t before = doc().GetTransactionMgr()->GetNumUndos();
    EXPECT_TRUE(ApplyPropPageSize(doc(), record));
    return doc().GetTransactionMgr()->GetNumUndos() - before;
  };
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  const WPropPageSize lyingA3{WPropPageSize::type | WPropPageSize::orientation, a3, true};
  EXPECT_EQ(apply(lyingA3), 1u);
  EXPECT_EQ(widths(), (std::vector{420, 420}));
  EXPECT_EQ(apply(lyingA3), 0u);

  ASSERT_TRUE(program.command(cmd::sizeForThisPageOnly));
  EXPECT_EQ(apply({WPropPageSize::type, a5}), 1u);
  EXPECT_EQ(widths(), (std::vector{420, 210}));
  EXPECT_EQ(apply({WPropPageSize::orientation, a3, false}), 1u);
  EXPECT_EQ(widths(), (std::vector{420, 148}));
  EXPECT_EQ(ask(&Info::GetPropPageSizeItf)->paperType, a5);

  // In a booklet the paper is meant, which two pages share.
  ASSERT_TRUE(Unlogged::edit(doc(), [](document::Draft& draft) {
    draft.preferences().SetPageLayout(3);
    return Result();
  }));
  EXPECT_EQ(apply(lyingA3), 1u);
  EXPECT_EQ(widths(), (std::vector{210, 210}));
  EXPECT_EQ(ask(&Info::GetPropPageSizeItf)->paperType, a3);
}

TEST_F(SelectionInterface, ChangesOfFittedTextWhatIsMarked) {
  using Vertical = FITTEXTDATA::Vertical;
  const WNodeHandle words = freeText();
  ASSERT_TRUE(LogTextFitToPath(words, ellipse(), {}));
  select({words});
  EXPECT_TRUE(ask(&Info::GetPropFittedTextItf)->isPathClosed);

  WPropFittedText record;
  record.fit = {.orientation = FITTEXTDATA::Orientation::slanted,
                .vertical = Vertical::below,
                .distance = mm};
  const std::tuple<unsigned, Vertical, int> steps[] = {
      {WPropFittedText::vertical, Vertical::below, 0},
      {WPropFittedText::orientation, Vertical::baseline, 0},
      {WPropFittedText::distance, Vertical::byDistance, mm},
      {WPropFittedText::orientation, Vertical::byDistance, mm},
  };
  for (const auto& [changed, vertical, distance] : steps) {
    record.changed = changed;
    ASSERT_TRUE(ApplyPropFittedText(doc(), record));
    EXPECT_EQ(ask(&Info::GetPropFittedTextItf)->fit.vertical, vertical) << changed;
    EXPECT_EQ(ask(&Info::GetPropFittedTextItf)->fit.distance, distance) << changed;
  }
}

TEST_F(SelectionInterface, CountsPlacesFromACentreOrFromTheRulers) {
  using enum IVGToolbarCommands::Reference;
  const IVGToolbarCommands& bars = *DRAWGetAppInterface()->GetToolbarCommands();
  const WNodeHandle round = ellipse();
  select({rectangle()});
  setZero(*doc().GetDocPrefs(), doc().version(), {mm, 0});
  for (const auto& [object, reference, shown] : {std::tuple(WNodeHandle(), centre, at(30, 40)),
                                                 {round, centre, at(45, 45)},
                                                 {round, origin, at(49, 50)}}) {
    EXPECT_EQ(bars.ToReferencePosition(doc(), object, reference, at(50, 50)), shown);
    EXPECT_EQ(bars.FromReferencePosition(doc(), object, reference, shown), at(50, 50));
  }
}
