// What the program says of what is selected, and what it offers for it.

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Paper.h"
#include "document/Pick.h"
#include "document/operations/Layers.h"
#include "document/operations/Transforms.h"
#include "effects/shadow/Shadow.h"
#include "harness/Unlogged.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/selection/Hints.h"
#include "module/selection/ObjectDescription.h"
#include "module/selection/SelectionRules.h"
#include "module/selection/StatusBar.h"
#include "names/commands.h"
#include "src/selection/Showcase.h"
#include "styles/WStyleList.h"
#include "tools/base/StateMachine.h"

namespace {

// The tests below select objects and then read back the status bar, the descriptions and the
// enabled commands. This fixture adds offered() to Showcase, so that one string can stand for a
// whole set of enabled commands in a comparison.
class Selected : public Showcase {
 protected:
  /// Those of some commands that are enabled.
  std::string offered() {
    // The order here is the order of the names in the result, so expected strings must keep it:
    // "mirror lock", not "lock mirror". A new entry changes the expectation of each case in which
    // its command is enabled.
    static constexpr std::pair<UINT, const char*> commands[] = {
        {cmd::mirrorLeftToRight, "mirror"},
        {cmd::lock, "lock"},
        {cmd::unlock, "unlock"},
        {cmd::alignLeft, "align"},
        {cmd::trimFrontObject, "trim"},
        {cmd::outlineToObject, "outline"},
        {cmd::placeInContainer, "inside"},
        {cmd::editContents, "contents"},
        {cmd::finishEditingContents, "finish"},
        {cmd::switchFreeAndFramedText, "convert"},
        {cmd::fitTextToPath, "fit"},
        {cmd::linkTextFrames, "link"},
        {cmd::bold, "bold"}};
    std::string names;
    for (const auto& [command, name] : commands) {
      // The blank goes before a name unless it is the first, so there is none at either end. If
      // nothing is enabled, the result is empty.
      if (isEnabled(command)) names += (names.empty() ? "" : " ") + std::string(name);
    }
    return names;
  }
};

}  // namespace

// Goes through a table of selections made in one document. For each it compares the line, the
// fill, the offered commands and the hint kind, so a rule that reaches too far shows up in a
// neighbouring case.
TEST_F(Selected, IsToldAndGetsWhatMakesSense) {
  const WNodeHandle box = rectangle(), round = ellipse(), words = freeText(), frame = framedText();
  const WNodeHandle member = ellipse(), master = ellipse(), measured = rectangle();
  const WNodeHandle fitted = freeText(), path = ellipse();
  ASSERT_TRUE(LogTextFitToPath(fitted, path, {}));
  // Cloning also changes what is said of the source: master is "Original ellipse" below and no
  // longer gets "outline", while the clone is offered the same as a plain shape.
  const WNodeHandle clone = LogClone({doc(), {master}})->front();
  const document::Node dimension = *doc().version().find(dimensionOf(ellipse()).GetStaticID());
  // Takes the child of the dimension that has a text layout, which is its written measure. The
  // table expects "Free text" for it, but no command of the list except bold.
  WNodeHandle figure;
  doc().version().forEachChild(dimension, [&](const document::Node& part) {
    if (part.details && part.details->layout) figure = doc().handle(part);
  });
  const WNodeHandle black = filled(rectangle(), fills::Fill(colour::Colour::black()));
  // An ellipse recipe that runs from 0 to 90 degrees, not all the way round, is called an arc. Its
  // commands and hint kind remain those of an ellipse.
  const WNodeHandle arc =
      shape(PathType::ellipse, document::EllipseRecipe{10 * mm, 10 * mm, 0, toAngle(90)});

  // What a plain single shape is offered. Align and trim are missing because one shape has nothing
  // to be aligned with or trimmed against; a group of two gets trim, and two separate objects get
  // both.
  const std::string shapes = "mirror lock outline inside fit";
  // Objects made within the initialisers exist before the loop selects anything. So member already
  // lies in its group whichever case is tried first, and the cases do not depend on their order.
  const struct {
    Nodes nodes;
    std::string line, fill, commands;
    int hintKind;
  } cases[] = {
      {{}, "", "", "", 0},
      {{box}, "Rectangle on Layer 1", "No fill", shapes, 4},
      {{black}, "Rectangle on Layer 1", "Black", shapes, 4},
      {{round}, "Ellipse on Layer 1", "No fill", shapes, 5},
      {{arc}, "Arc on Layer 1", "No fill", shapes, 5},
      {{curve()}, "Curve on Layer 1", "No fill", shapes, 3},
      {{shape(PathType::polygon, document::PolygonRecipe{mm, mm, 6})},
       "Polygon with 6 corners on Layer 1",
       "No fill",
       shapes,
       6},
      {{words}, "Free text on Layer 1", "Black", "mirror lock inside convert fit bold", 7},
      {{frame}, "Framed text on Layer 1", "Black", "mirror lock inside convert fit bold", 8},
      {{fitted}, "Text on a path on Layer 1", "Black", "mirror lock inside fit bold", 15},
      {{path}, "Ellipse with text on Layer 1", "No fill", "mirror lock inside fit", 5},
      {{bitmap()}, "RGB bitmap on Layer 1", "No fill", "mirror lock inside", 9},
      {{guideline()}, "Guide on layer Guides", "No fill", "lock", 0},
      {{dimensionOf(measured)}, "Dimension on Layer 1", "No fill", "mirror lock inside bold", 14},
      // It stays where its dimension has it.
      {{figure}, "Free text in a group on Layer 1", "Black", "bold", 7},
      {{master}, "Original ellipse on Layer 1", "No fill", "mirror lock inside fit", 5},
      {{clone}, "Cloned ellipse on Layer 1", "No fill", shapes, 5},
      {{group({member, bitmap()})},
       "Group of 2 objects on Layer 1",
       "No fill",
       "mirror lock trim inside",
       2},
      {{member}, "Ellipse in a group on Layer 1", "No fill", shapes, 5},
      {{containerWith(ellipse())},
       "Rectangle (container) on Layer 1",
       "No fill",
       "mirror lock outline inside contents fit",
       4},
      {{locked(rectangle())}, "Locked: Rectangle on Layer 1", "No fill", "unlock", 0},
      {{locked(freeText())}, "Locked: Free text on Layer 1", "Black", "unlock", 0},
      {{box, black},
       "2 objects on Layer 1",
       "Various fills",
       "mirror lock align trim outline inside",
       1},
      {{words, round},
       "2 objects on Layer 1",
       "Various fills",
       "mirror lock align trim inside fit bold",
       1},
      {{frame, framedText()},
       "2 objects on Layer 1",
       "Black",
       "mirror lock align trim inside link bold",
       1},
      {{box, round, words, frame},
       "4 objects on Layer 1",
       "Various fills",
       "mirror lock align trim inside bold",
       1},
  };
  for (const auto& each : cases) {
    // Names the failing case in the test output by its expected line.
    SCOPED_TRACE(each.line);
    select(each.nodes);
    EXPECT_EQ(status::information().text, each.line);
    EXPECT_EQ(status::fill().text, each.fill);
    // A swatch is due when something is selected and its fills agree. "No fill" therefore has a
    // picture too, while an empty selection and "Various fills" have none.
    EXPECT_EQ(bool(status::fill().picture), !each.nodes.empty() && each.fill != "Various fills");
    EXPECT_EQ(offered(), each.commands);
    EXPECT_EQ(GetSelectionHintKind(&doc()), each.hintKind);
  }
  // Its dimension would write it anew for ever.
  select({figure});
  EXPECT_FALSE(isEnabled(cmd::sequenceFromText));
}

// Looks at the same ellipse twice: first while its container is open for editing, then after that
// has been finished. What is selected is alike, but the answers differ.
TEST_F(Selected, InsideAContainer) {
  const WNodeHandle inner = ellipse();
  select({containerWith(inner)});
  // The container has to be selected first, as this command acts on the selection. After it the
  // ellipse can be selected as an object of the opened container.
  ASSERT_TRUE(program.command(cmd::editContents));
  select({inner});
  EXPECT_EQ(status::information().text, "Ellipse in a container on Layer 1");
  // There is nothing else in it that could take the ellipse.
  EXPECT_EQ(offered(), "mirror lock outline finish fit");
  // While the container is open, its ellipse counts as an ordinary object and not as selected
  // contents. Once editing is finished, selecting the same ellipse gives true, as checked at the
  // end.
  EXPECT_FALSE(info().AreContentsSelected());
  EXPECT_FALSE(isEnabled(cmd::insertPageAfter));

  ASSERT_TRUE(program.command(cmd::finishEditingContents));
  select({inner});
  EXPECT_TRUE(info().AreContentsSelected());
}

TEST_F(Selected, WhileTextIsEdited) {
  const WNodeHandle words = freeText();
  ASSERT_TRUE(program.command(cmd::textTool));
  // A click of the text tool in the middle of existing text starts editing that text. The box has
  // a fractional centre type, so it is rounded to a place the hand can click.
  hand.click(rounded(words.GetObjectBBox().centre()));
  ASSERT_TRUE(info().IsEditingText());
  EXPECT_EQ(info().GetPrimaryPathType(), PathType::artisticText);
  EXPECT_EQ(status::information().text, "Free text on Layer 1");
  // Looks for the style name alone, since the rest of the text depends on more than this test is
  // about.
  EXPECT_NE(status::details().text.find("Regular, "), std::string::npos) << status::details().text;
  EXPECT_FALSE(isEnabled(cmd::switchFreeAndFramedText));
  EXPECT_FALSE(isEnabled(cmd::weld));

  // During text editing this takes the letters, not the objects of the page. Bold then applies to
  // them, which the style name in the status bar shows.
  ASSERT_TRUE(program.command(cmd::selectAll));
  EXPECT_TRUE(info().IsTextStreamBeingEdited());
  ASSERT_TRUE(program.command(cmd::bold));
  EXPECT_NE(status::details().text.find("Bold, "), std::string::npos);
}

TEST_F(Selected, IsMeasuredInTheUnitsAndScaleOfTheDrawing) {
  select({rectangle()});
  EXPECT_EQ(status::details().text, "40 × 20 mm, centre 20, 10 mm");
  WPrefsDoc& preferences = *doc().GetDocPrefs();
  preferences.SetWorldScale(100);
  preferences.SetXRulerUnits(Unit::metre);
  setZero(preferences, doc().version(), {30 * mm, 0});
  // At 1 : 100 the width of 40 mm is 4 m, and the height of 20 mm is 2000 mm because only the
  // horizontal unit was changed. With the zero point at 30 mm the centre lies at 20 - 30 = -10 mm,
  // which is -1 m. Nothing is selected anew, so the text must follow the preferences by itself.
  EXPECT_EQ(status::details().text, "4 m × 2000 mm, centre -1 m, 1000 mm");

  select({curve()});
  EXPECT_EQ(status::details().text, "2 nodes");
  select({bitmap()});
  EXPECT_TRUE(status::details().text.starts_with("300 × 150 dpi")) << status::details().text;

  const WNodeHandle words = freeText();
  ASSERT_TRUE(Unlogged::edit(doc(), [&](document::Draft& draft) {
    // The letters are enlarged by a transform, and their font size is not set. The status bar has
    // to include the factor of 2 to arrive at 24 pt.
    draft.transform(words.GetStaticID(), Matrix::scaling(2, 2));
    return Result();
  }));
  select({words});
  EXPECT_NE(status::details().text.find(" 24 pt"), std::string::npos) << status::details().text;
}

// A guide has a position but no size of its own, so one field is enabled and the other is not.
TEST_F(Selected, GuideIsPlacedByTyping) {
  const WNodeHandle guide = guideline();
  select({guide});
  EXPECT_TRUE(isEnabled(cmd::objectPosition));
  EXPECT_FALSE(isEnabled(cmd::objectSize));
  // Field 1 is the vertical one: typing 12 mm into it puts the guide's box at that height.
  program.numberField(cmd::objectPosition, 1).change(12 * mm);
  EXPECT_EQ(guide.GetObjectBBox().top, 12 * mm);
}

TEST_F(Selected, HasNoOutlineWhereNothingHasOneHoweverWideItWouldBe) {
  const WNodeHandle box = rectangle(), round = ellipse();
  // The two absent outlines differ in width, 1 mm and 2 mm. Comparing outlines field by field
  // would find them different, yet neither is drawn, so the answer must be "No outline".
  for (const auto& [object, width] : {std::pair(box, mm), std::pair(round, 2 * mm)}) {
    fills::Outline gone = fills::Outline::none();
    gone.width = width;
    select({object});
    ASSERT_TRUE(LogLook(doc(), fills::alike(gone)));
  }
  select({box, round});
  EXPECT_EQ(status::outline().text, "No outline");
}

TEST_F(Selected, ShowsItsFillAndOutlineAsTheyLook) {
  const WNodeHandle box = filled(rectangle(), fills::Fill(colour::Colour::rgb(255, 0, 0)));
  select({box});
  fills::Outline pen(mm / 2);
  // Lets the width grow with the object: after the stretch by 2 in both directions, 0.5 mm is
  // shown as 1 mm.
  pen.scalesWithObject = true;
  ASSERT_TRUE(LogLook(doc(), fills::alike(pen)));
  EXPECT_EQ(status::outline().text, "Black, 0.5 mm");
  ASSERT_TRUE(LogDistortStretch(doc(), 2, 2));
  EXPECT_EQ(status::outline().text, "Black, 1 mm");

  // Reads one pixel in row 8 of the swatch. The picture is fetched again at each call, so the same
  // function serves before and after a change of fill.
  const auto fillAt = [](int x) {
    const CBitmap swatch = status::fill().picture;
    return swatch.picture().picture({x, 8, x + 1, 9}).front();
  };
  // The pixel has its opacity in the top byte, then red, green and blue: this is opaque red.
  EXPECT_EQ(fillAt(8), 0xFFFF0000);
  filled(box, fills::defaultFill(fills::FillKind::fountain));
  EXPECT_EQ(status::fill().text, "Gradient");
  EXPECT_NE(fillAt(2), fillAt(13));

  // However large a pattern is, the swatch shows it.
  fills::Fill hatching = fills::defaultFill(fills::FillKind::hatch);
  hatching.as<fills::Hatch>()->lines.front().spacing = 200 * mm;
  hatching.as<fills::Hatch>()->lines.front().origin = {100 * mm, 0};
  for (const fills::Fill& fill : {fills::defaultFill(fills::FillKind::dotPattern), hatching}) {
    filled(box, fill);
    const auto inside = status::fill().picture.picture().picture({2, 2, 14, 14});
    const auto [dark, light] = std::ranges::minmax(inside);
    // The two extremes are compared in their lowest byte, and a difference above 100 means that
    // dark and light are both plainly there. The area read leaves out the two outermost columns
    // and rows at the upper left.
    EXPECT_GT(int(light & 0xFF) - int(dark & 0xFF), 100) << status::fill().text;
  }
}

/// That is what changes when the user gives them another one.
TEST_F(Selected, ShadowsShowTheLookOfTheirObjects) {
  const auto red = colour::Colour::rgb(255, 0, 0);
  const WNodeHandle box = filled(rectangle(), fills::Fill(red)), words = freeText();
  // Gives the object a shadow and selects the shadow alone, not the object. The version is fetched
  // after the shadow was set, since the effect must be found in it.
  const auto selectShadowOf = [&](const WNodeHandle& object) {
    ASSERT_TRUE(LogDropShadowSet({doc(), {object}}, Each<effects::Shadow>::alike({})));
    const document::Version& version = doc().version();
    const document::Node& node = *version.find(object.GetStaticID());
    select({doc().handle(effectFor(version, node, PathType::dropShadow))});
  };
  selectShadowOf(box);
  // The fill may be absent, so this is checked before the next line dereferences it.
  ASSERT_TRUE(WTBItemsMgr().fill());
  EXPECT_EQ(*WTBItemsMgr().fill(), fills::Fill(red));
  EXPECT_TRUE(WTBItemsMgr().outline());

  selectShadowOf(words);
  // Keeps the story as it was before the command. The comparison below is of contents, so it shows
  // that bold reached the text although only its shadow is selected.
  const auto thin = textOf(words)->story();
  ASSERT_TRUE(program.command(cmd::bold));
  EXPECT_FALSE(*textOf(words)->story() == *thin);
}

TEST_F(Selected, IsMetNearItsLinesAloneHoweverItWasStretched) {
  const WNodeHandle box = filled(rectangle(), {});
  select({box});
  // Stretches the height alone, by 20. A reach of 1 mm measured before the stretch would become 20
  // mm above and below, and the miss at 2 mm under the box would turn into a hit.
  ASSERT_TRUE(LogDistortStretch(doc(), 1, 20));
  const document::Version& version = doc().version();
  const document::Node& node = *version.find(box.GetStaticID());
  const Rect& edges = version.box(node);
  const auto hit = [&](Point place) {
    // The node found is compared by address, which works because both come from the same version.
    // The reach is 1 mm, so 0.9 mm outside an edge hits and 2 mm misses, on the stretched and the
    // unstretched axis alike.
    return document::objectAt(version, *version.pageOf(node), place, mm) == &node;
  };
  const Point middle = rounded(edges.centre());
  EXPECT_TRUE(hit({edges.left - mm * 9 / 10, middle.y}));
  EXPECT_FALSE(hit({edges.left - 2 * mm, middle.y}));
  EXPECT_TRUE(hit({middle.x, edges.bottom - mm * 9 / 10}));
  EXPECT_FALSE(hit({middle.x, edges.bottom - 2 * mm}));
}

TEST_F(Selected, HasALineAsWideAsItLooks) {
  const WNodeHandle box = filled(rectangle(), {});
  select({box});
  fills::Outline pen(mm / 2);
  pen.scalesWithObject = true;
  ASSERT_TRUE(LogLook(doc(), fills::alike(pen)));
  ASSERT_TRUE(LogDistortStretch(doc(), 10, 10));
  const document::Version& version = doc().version();
  const document::Node& node = *version.find(box.GetStaticID());
  const Rect& edges = version.box(node);
  const auto hit = [&](int away) {
    const Point place{edges.left - away, (edges.bottom + edges.top) / 2};
    // With a reach of zero, only the width of the line can make this a hit. The pen of 0.5 mm is 5
    // mm wide after the stretch by 10, and half of that, 2.5 mm, lies outside the edge: 2 mm hits,
    // 3 mm misses.
    return document::objectAt(version, *version.pageOf(node), place, 0) == &node;
  };
  EXPECT_TRUE(hit(2 * mm));
  EXPECT_FALSE(hit(3 * mm));
  // What is drawn next looks like it.
  WTBItemsMgr().applyAsDefaults();
  const WStyleList& styles = *doc().version().data().styles;
  // The default takes the width as seen, 0.5 mm times 10, and not the 0.5 mm that was set before
  // the stretch.
  EXPECT_EQ(styles.defaultOf(styles::Kind::graphic)->outline().GetWidth(), 5 * mm);
}

TEST_F(Selected, NamesItsLayersAndItself) {
  const WNodeHandle first = rectangle();
  // Objects made from here on lie on the new layer, as the expected lines for second and for the
  // ellipse in the table show.
  ASSERT_TRUE(LogLayerCreate(doc(), {.name = "Parts"}));
  const WNodeHandle second = rectangle();
  ASSERT_TRUE(Unlogged::edit(doc(), [&](document::Draft& draft) {
    // The name contains %1, which has the form of a placeholder. It must come through as typed and
    // not be replaced when the line is put together.
    draft.changeDetails(second.GetStaticID(), [](auto& details) { details.name = "100%1 steel"; });
    return Result();
  }));
  // The mixed cases part kind from layer: first and second are both rectangles but on two layers,
  // while the ellipse and second share a layer but not a kind. With nothing selected the line is
  // empty, though the count and the description say so in words.
  const struct {
    Nodes nodes;
    std::string line, count, description, layer;
  } cases[] = {
      {{}, "", "Nothing selected", "Nothing selected", ""},
      {{second}, "100%1 steel: rectangle on layer Parts", "1 object", "100%1 steel", "Parts"},
      {{first, second},
       "2 objects on several layers",
       "2 objects",
       "Several like this rectangle",
       "Several layers"},
      {{ellipse(), second},
       "2 objects on layer Parts",
       "2 objects",
       "Objects of several kinds",
       "Parts"},
  };
  for (const auto& each : cases) {
    select(each.nodes);
    EXPECT_EQ(describeSelection(doc()).line, each.line);
    EXPECT_EQ(GetSelectionCountText(doc()), each.count);
    EXPECT_EQ(GetSelectionDescriptionText(doc()), each.description);
    EXPECT_EQ(GetSelectionLayerText(doc()), each.layer);
  }
}

TEST_F(Selected, IsLookedAtOnceForEachChange) {
  select({rectangle(), ellipse()});
  // The serial tells whether the selection has been looked at anew. A refresh without a change
  // must leave it alone, and the commands that follow must raise it.
  const std::uint64_t serial = info().GetSelectionSerial();
  program.frame().refresh();
  EXPECT_EQ(info().GetSelectionSerial(), serial);
  ASSERT_TRUE(program.command(cmd::groupObjects));
  EXPECT_TRUE(info().HasUngroupableGroup());
  ASSERT_TRUE(program.command(cmd::lock));
  // A locked group is still a group, but cannot be ungrouped.
  EXPECT_FALSE(info().HasUngroupableGroup());
  // Two steps back: the first undoes the lock, the second the grouping.
  ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_FALSE(info().HasGroup());
  EXPECT_GT(info().GetSelectionSerial(), serial);
}

// Container and plain rectangle are selected in turn, so an answer kept from the selection before
// would show here.
TEST_F(Selected, IsNotTakenForItsNeighbours) {
  const WNodeHandle container = containerWith(ellipse()), plain = rectangle();
  select({plain});
  EXPECT_FALSE(info().facts().has(selection::Trait::container));
  EXPECT_TRUE(isAllowedBySelection(doc(), cmd::copyContents));
  select({container});
  EXPECT_TRUE(info().facts().has(selection::Trait::container));
  EXPECT_FALSE(isAllowedBySelection(doc(), cmd::copyContents));
  select({container, curve()});
  // A container by itself may be opened, as the table of the first test has it, but not together
  // with another object.
  EXPECT_FALSE(isEnabled(cmd::editContents));
}

TEST_F(Selected, FindsWhatBelongsTogether) {
  const WNodeHandle box = rectangle(), other = ellipse(), dimension = dimensionOf(box);
  // Builds the contour's node by hand: a link group whose control link names the ellipse. That
  // link is what ties the two together when both are selected.
  const WNodeHandle contour = make([&](document::Draft& draft, const auto& spot) {
    document::Node node;
    node.treeNodeType = document::TreeNodeType::linkGroup;
    node.pathType = PathType::contour;
    const document::NodeId id = draft.add(node, spot);
    draft.link(id, {{document::LinkRole::control, other.GetStaticID()}});
    return id;
  });
  select({dimension, box});
  EXPECT_EQ(info().GetDimensionPair().follower, dimension);
  EXPECT_FALSE(info().IsFittedTextPairSelected());
  // Both are of fitting kinds, but the dimension measures box and not this ellipse, so they are no
  // pair.
  select({dimension, other});
  EXPECT_FALSE(info().IsDimensionPairSelected());
  EXPECT_FALSE(info().IsContourGroupValid());
  select({contour, other});
  EXPECT_EQ(info().GetEffect(PathType::contour).control, other);
  // Two objects are selected, yet the line speaks of the contour alone, because the other one is
  // its control object.
  EXPECT_EQ(status::information().text, "Contour on Layer 1");
}

TEST_F(Selected, CanBeAskedAfterItsDrawingIsClosed) {
  select({rectangle()});
  doc().GetSelectionInfoItf().reset();
  // The reference held here keeps the object alive after the document has closed. Its methods must
  // then answer E_FAIL instead of reaching for the drawing.
  const ComPtr<IDrawSelectionInfo> held = doc().GetSelectionInfoItf();
  std::size_t count = 0;
  EXPECT_EQ(held->GetNumSelectedItf(&count), S_OK);
  EXPECT_EQ(count, 1u);
  doc().OnCloseDocument();
  program.settle();
  EXPECT_EQ(held->GetNumSelectedItf(&count), E_FAIL);
  EXPECT_EQ(held->PickSelectableObjectsItf(), E_FAIL);
}

TEST_F(Selected, AllIsWhatTheToolTakes) {
  // A tool without an object filter, so picking everything is limited by the general rules alone.
  struct Plain : IDrawState {
    void HandleMessage(CZozivorView&, UINT, WPARAM, LPARAM) override {}
    int GetStateNumber() const override { return 999; }
    GUID GetStateID() const override { return stateClass(1); }
    bool IsBaseState() const override { return true; }
  };
  // The same tool with a filter that accepts nothing but ellipses.
  struct Choosy : Plain, IDrawStateObjectFilter {
    GUID GetStateID() const override { return stateClass(2); }
    bool AcceptObject(WNodeHandle object) const override {
      return object.GetPathType() == PathType::ellipse;
    }
  };
  RegisterStateFactory(stateClass(1), [] { return std::make_unique<Plain>(); });
  RegisterStateFactory(stateClass(2), [] { return std::make_unique<Choosy>(); });
  const WNodeHandle round = ellipse();
  // The guide and the locked ellipse must be left out of the pick, so the count below is 2: round
  // and the rectangle. The locked ellipse would also pass the filter of Choosy, yet is not picked
  // there either.
  rectangle(), guideline(), locked(ellipse());

  ASSERT_TRUE(SMStartAtState(stateClass(1)));
  int changes = 0;
  // Listening lasts as long as this object. Picking two objects must be announced once, not once
  // for each.
  const Subscription counting = doc().selectionChanged.listen([&] { ++changes; });
  EXPECT_EQ(info().PickSelectableObjectsItf(), S_OK);
  EXPECT_EQ(info().facts().count, 2u);
  EXPECT_EQ(changes, 1);

  ASSERT_TRUE(SMStartAtState(stateClass(2)));
  // Drops the rectangle from the selection and keeps round. Picking afresh from an empty selection
  // must give the same result.
  EXPECT_EQ(info().DeselectUnacceptedObjectsItf(), S_OK);
  EXPECT_EQ(doc().TreeMgr()->selectedNodes(), Nodes{round});
  select({});
  EXPECT_EQ(info().PickSelectableObjectsItf(), S_OK);
  EXPECT_EQ(doc().TreeMgr()->selectedNodes(), Nodes{round});
}
