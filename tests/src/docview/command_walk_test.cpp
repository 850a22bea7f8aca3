// Editing commands in a random order, undone to the start: the drawing is written as it was. On the
// way the laws of drawings are asked.

#include <random>

#include "TestData.h"
#include "document/MeasuringGround.h"
#include "document/operations/Arranging.h"
#include "document/operations/Effects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "effects/extrusion/Extrusion.h"
#include "harness/Laws.h"
#include "harness/OpenDrawing.h"
#include "harness/Seeds.h"
#include "module/docview/LayerCommands.h"
#include "module/docview/ShapingCommands.h"
#include "module/docview/WDrawingInfo.h"
#include "module/frame/TryOut.h"
#include "names/commands.h"
#include "platform/document/Shown.h"
#include "platform/filters/Roads.h"
#include "src/docview/Editing.h"
#include "src/docview/OneSize.h"
#include "src/docview/Walks.h"
#include "src/states/Hand.h"

namespace {

constexpr UINT commands[] = {
    cmd::cut,
    cmd::copy,
    cmd::paste,
    cmd::paste,
    cmd::paste,
    cmd::deleteSelection,
    cmd::duplicate,
    cmd::duplicate,
    cmd::clone,
    cmd::selectOriginal,
    cmd::selectClones,
    cmd::repeat,
    cmd::toFront,
    cmd::toBack,
    cmd::raise,
    cmd::lower,
    cmd::reverseOrder,
    cmd::groupObjects,
    cmd::ungroup,
    cmd::ungroupAll,
    cmd::combine,
    cmd::breakApart,
    cmd::convertToCurves,
    cmd::outlineToObject,
    cmd::weld,
    cmd::intersect,
    cmd::trim,
    cmd::trimHiddenPartsAtOnce,
    cmd::trimFrontObjectAtOnce,
    cmd::trimBackObjectAtOnce,
    cmd::alignLeft,
    cmd::alignTop,
    cmd::centreOnPage,
    cmd::distributeCentres,
    cmd::equalGapsUpAndDown,
    cmd::clearTransformations,
    cmd::lock,
    cmd::unlockAll,
    cmd::insertPageAfter,
    cmd::insertPageBefore,
    cmd::deletePage,
    cmd::deletePage,
    cmd::duplicatePage,
    cmd::previousPage,
    cmd::nextPage,
    cmd::switchPageOrientation,
    cmd::addPageFrame,
    cmd::newSymbol,
    cmd::editSymbol,
    cmd::finishSymbol,
    cmd::finishSymbol,
    cmd::revertSymbol,
    cmd::newLayer,
    cmd::newLayerOnEveryPage,
    cmd::deleteLayer,
    cmd::deleteLayer,
    cmd::layerOnEveryPage,
    cmd::layerPrintable,
    cmd::moveToLayer,
    cmd::copyToLayer,
    cmd::webCompatibleText,
    cmd::editOnAllLayers,
    cmd::undo,
    cmd::redo,
};

/// These open a panel, which asks for a target: the walk lets the object selected last be it.
constexpr std::pair<UINT, IDrawShapingData::Kind> shapings[] = {
    {cmd::weld, IDrawShapingData::Kind::weld},
    {cmd::intersect, IDrawShapingData::Kind::intersect},
    {cmd::trim, IDrawShapingData::Kind::trim}};

class CommandWalk : public Editing, public testing::WithParamInterface<int> {
 protected:
  CommandWalk(std::initializer_list<Breaker> breakers =
                  {{laws::leavesAlike, "another page",
                    "the page in front takes what lies on the desktop"}})
      : known(breakers) {}

  WNodeHandle anyLayer() {
    const document::Children& layers = version().find(version().data().activePage)->children;
    return drawing().handle(layers.at(random() % layers.size()));
  }
  document::Nodes anyObjects() {
    const auto there = editableObjects(version());
    document::Nodes chosen;
    for (int i = int(random() % 3); i >= 0; --i)
      chosen.push_back(drawing().handle(*there[random() % there.size()]));
    return chosen;
  }

  /// What is selected is cut and comes back.
  void cutAndPaste() {
    const auto shown = [this] {
      return drawing::shownOn(version(), *version().find(version().data().activePage));
    };
    const auto before = shown();
    const std::size_t steps = history().GetNumUndos();
    if (!program.command(cmd::cut)) return;
    // Connectors go only with what they are tied to.
    if (history().GetNumUndos() == steps) return;
    ASSERT_TRUE(program.command(cmd::paste));
    known.judge(laws::comesBack, "all", drawing::difference(before, shown()));
  }

  /// The user looks elsewhere, or otherwise, and comes back.
  void lookElsewhere() {
    const document::NodeId page = version().data().activePage;
    std::vector<document::NodeId> chosen = drawing().selection().ids();
    const auto leaving = [&] { return roads.take(drawing().drawing(), chosen, {page}); };
    const auto before = leaving();
    const auto compare = [&](std::string_view view) {
      std::string others;
      for (const auto& [road, bytes] : leaving())
        if (bytes != before.at(road)) others += road + "; ";
      known.judge(laws::leavesAlike, view, others);
    };
    const document::Selection selection = drawing().selection();
    const std::size_t steps = history().GetNumUndos();
    switch (random() % 5) {
      case 0: {
        TryOut tryOut(drawing());
        tryOut.show([](WVGDoc& shown) {
          (void)LogLook(shown, fills::alike(fills::Fill(colour::Colour::rgb(1, 2, 3))));
        });
        return compare("a fill that is tried out");
      }
      case 1:
        program.command(cmd::selectAllObjects);
        compare("another selection");
        break;
      case 2:
        program.command(cmd::zoomIn);
        program.command(cmd::wireframe);
        compare("larger, as a wireframe");
        program.command(cmd::zoomToPage);
        program.command(cmd::normalQuality);
        break;
      case 3:
        if (!program.command(cmd::nextPage) && !program.command(cmd::previousPage)) return;
        compare("another page");
        ASSERT_TRUE(drawing().SetActivePage(drawing().handle(page)));
        break;
      default:
        if (!program.command(cmd::editContents) && !program.command(cmd::editSymbol)) return;
        compare("an open container");
        while (history().GetNumUndos() > steps) ASSERT_TRUE(history().Undo());
    }
    drawing().TreeMgr()->restore(selection);
  }

  /// No if it has nothing else to do with what is selected.
  virtual bool changeOtherwise() { return false; }
  virtual void drawMore() {
    const int x = int(random() % 20);
    draw(square(x, int(random() % 20), 15));
  }
  void walk(int actions);

  std::mt19937 random{unsigned(GetParam())};
  /// There are always as many objects.
  std::size_t least = 3;
  KnownBreakers known;
  Roads roads;
};

/// Bodies and plates on any plane, with what measures them, tells about them and joins them.
class TechnicalWalk : public CommandWalk {
 protected:
  TechnicalWalk() : CommandWalk({{laws::comesBack, "all", "lines that measure come free"}}) {
    least = 12;
  }

  Point anyCorner(const document::Nodes& parts) {
    const document::Node& part = node(parts[random() % parts.size()]);
    return part.transformation.map(part.path->points[random() % 4]);
  }
  void drawMore() override {
    program.command(planes[random() % std::size(planes)]);
    document::Nodes parts;
    for (int i = 0; i < 3; ++i) {
      const int x = 50 * i + int(random() % 9);
      parts.push_back(draw(square(x, int(random() % 40), 30)));
      if (random() % 3 == 0) continue;
      using Type = effects::Extrusion::Type;
      effects::Extrusion body{.type = random() % 2 ? Type::parallelBack : Type::parallelFront};
      body.point = at(8, 6);
      EXPECT_TRUE(LogExtrude({drawing(), {parts.back()}}, Each<effects::Extrusion>::alike(body)));
    }
    for (const UINT tool : {cmd::slantedDimensionTool, cmd::verticalDimensionTool, cmd::calloutTool,
                            cmd::connectorTool}) {
      const Point from = anyCorner(parts), to = anyCorner(parts);
      program.command(tool);
      if (tool == cmd::connectorTool) {
        hand.drag(from, to);
      } else {
        for (const Point place : {from, to, rounded(RealPoint(to) + RealPoint(at(5, 20)))})
          hand.click(place);
      }
    }
    program.command(cmd::pickTool);
  }

  bool changeOtherwise() override {
    const document::MeasuringGround ground(
        version().data().drawingProfile.planeOf(EDrawingPlane(random() % 4)));
    const Point way = at(double(random() % 9) - 4, 3);
    switch (random() % 12) {
      case 0:
      case 1:
        return LogDistortMove(drawing(), way).ok();
      case 2:
        return LogDistortProjectedRotate(drawing(), ground, 30 * angleUnitsPerDegree, way).ok();
      case 3:
        return LogDistortProjectedStretch(drawing(), ground, -1, 1).ok();
      case 4: {
        program.numberField(cmd::objectSize, random() % 2).change((20 + random() % 20) * mm);
        return true;
      }
      default:
        return false;
    }
  }

  static constexpr UINT planes[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ};
  Hand hand{program};
};

}  // namespace

void CommandWalk::walk(int actions) {
  const Agreeing agreeing(program.frame());
  history().SetNumUndosAllowed(10'000);
  const WNodeHandle firstLayer = activeLayer();
  const document::NodeId lastId = drawing().snapshot().lastId;
  const std::string before = bytesOf(version(), lastId);
  const int objects = drawing().GetDrawingStatistics().objects;

  Laws laws(drawing(), known);
  int rounds = 0;
  for (int done = 0; done < actions;) {
    const auto there = editableObjects(version());
    if (there.size() < least) {
      SetActiveLayerCommand(drawing(), anyLayer());
      if (!activeLayer().GetLocked() && activeLayer().GetVisible()) drawMore();
      continue;
    }
    select(anyObjects());
    constexpr int toNextCut = 25, toNextLook = 500;
    if (++rounds % toNextCut == 0) cutAndPaste();
    if (rounds % toNextLook == 0) lookElsewhere();
    if (changeOtherwise()) {
      laws.ask("moved, turned, flipped or resized");
      continue;
    }
    const UINT command = commands[random() % std::size(commands)];
    const std::size_t steps = history().GetNumUndos();
    const auto shaping =
        std::ranges::find(shapings, command, &std::pair<UINT, IDrawShapingData::Kind>::first);
    if (command == cmd::moveToLayer) {
      // It waits for a click on the layer, and so does the next.
      done += LogLayerMoveTo(drawing(), anyLayer()).ok();
    } else if (command == cmd::copyToLayer) {
      done += LogLayerCopyTo(drawing(), anyLayer()).ok();
    } else if (shaping == std::end(shapings)) {
      done += program.command(command);
    } else {
      IDrawShapingData data = usualShaping(shaping->second);
      done += RunShapingOnSelection(drawing(), data).ok();
    }
    ASSERT_LE(history().GetNumUndos(), steps + 1) << command;
    ASSERT_TRUE(history().GetNumUndos() <= steps || !history().GetUndoName().empty()) << command;
    laws.ask(nameOf(command));
    known.judge(laws::hasOneSize, nameOf(command), sizesApart(program));
  }
  EXPECT_GT(history().GetNumUndos(), std::size_t(actions) / 2);

  while (history().CanUndoTransaction()) ASSERT_TRUE(history().Undo());
  program.command(cmd::flatPlane);
  ASSERT_TRUE(drawing().SetActiveLayer(firstLayer));
  EXPECT_TRUE(bytesOf(version(), lastId) == before);
  EXPECT_EQ(drawing().GetDrawingStatistics().objects, objects);
}

TEST_P(CommandWalk, IsUndoneToTheSameBytes) {
  ASSERT_TRUE(openDrawing(program, std::string(testData) + "/../../samples/bearing.plx"));
  program.settle();
  walk(2000);
  EXPECT_FALSE(drawing().IsModified());
}

TEST_P(TechnicalWalk, IsUndoneToTheSameBytes) {
  walk(500);
}

INSTANTIATE_TEST_SUITE_P(Seeds, CommandWalk, seeds(1));
INSTANTIATE_TEST_SUITE_P(Seeds, TechnicalWalk, seeds(1));
