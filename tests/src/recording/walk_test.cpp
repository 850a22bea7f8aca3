// Whatever is done in a drawing, its macro does it again.

#include "base/Files.h"
#include "document/Answer.h"
#include "document/operations/Arranging.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/ObjectCommands.h"
#include "module/docview/PageSetup.h"
#include "module/filters/Importing.h"
#include "module/finding/FoundObjects.h"
#include "module/finding/Replacement.h"
#include "module/links/LinkedObjects.h"
#include "module/states/ToolMeasures.h"
#include "raster/Builder.h"
#include "raster/Files.h"
#include "src/recording/Walker.h"
#include "tools/base/Creation.h"
#include "tools/connector/ConnectorTool.h"

namespace {

// Does random things to a drawing while they are recorded, so that the macro can be compared with
// what was done. A number given to act() chooses the operation, and the values for it come from
// the random source, so that one seed repeats the same walk. What does not suit the present
// objects returns a failure with an empty reason instead of being forced. The helpers above act()
// put together the steps that need more than one call. The second test walks twice from one seed,
// with and without a handler that renames objects, and expects equal counts.
class RecordedWalk : public Walker {
 protected:
  /// In all objects, whatever is selected.
  Result replace(const finding::Replacement& what) {
    // One version serves both the search for changes and the gathering of objects, so that the two
    // speak of the same state.
    const document::Version now = drawing().latest();
    const auto found = finding::GatherFoundObjects(now, finding::changes(what, now));
    return found.objects.empty() ? Result::failure("")
                                 : ApplyReplacement(drawing(), what, found.objects).result();
  }

  /// From one object to another, tied to their centres, corners or sides.
  Result connect() {
    using document::LinkRole;
    // An end is tied to the centre or to one of the eight points numbered just below it. Where the
    // object has no such point, or is itself a connector, the end is a free place.
    const auto anyEnd = [&] {
      const WNodeHandle object = anyObject();
      const int point = document::snapIndex::centre - any(0, 8);
      const auto place = objectPoint(version(), node(object), point);
      const bool isLine = node(object).pathType == document::PathType::connector;
      return place && !isLine ? tools::End{rounded(*place), object.GetStaticID(), point}
                              : tools::End{anyPlace()};
    };
    const tools::End from = anyEnd(), to = anyEnd();
    // Two free ends have the same unset object, so this also turns away a connector that would be
    // tied to nothing, besides one from an object to itself.
    if (from.object == to.object || from.place == to.place) return Result::failure("");
    return tools::createAll(program.view(),
                            [&](document::Draft& draft, const document::Spot& spot) {
                              return tools::addConnector(draft, from, to, false, spot);
                            });
  }

  /// A picture that stays in its file.
  std::string picture(int width) {
    // The width is the name, so followFile() works with 10.png and 20.png only, and asking for a
    // width again rewrites that file.
    const std::string path = program.home() / (std::to_string(width) + ".png");
    auto image = raster::Builder::make(raster::Kind::rgb, {width, 10});
    const auto colours = colour::Conversion::plain();
    EXPECT_TRUE(
        replaceFile(path, *raster::toBytes(*image->finish(), raster::FileFormat::png, *colours)));
    return path;
  }
  // Goes down through all parts, so that a picture deep inside nested groups is found too.
  static bool holdsPicture(const WNodeHandle& object) {
    bool holds = object.GetPathType() == document::PathType::bitmap;
    for (WNodeHandle part = object.GetBelow(); part; part = part.GetNext())
      holds |= holdsPicture(part);
    return holds;
  }
  Result followFile() {
    // The file is written before anything is chosen, so a picture that is linked to it already
    // finds it renewed.
    const std::string file = picture(any(1, 2) * 10);
    const auto linked = links::linkedPictures(drawing());
    // Without a linked picture there is nothing to relink or update, so one is imported; otherwise
    // that happens half of the time.
    if (linked.empty() || any(0, 1))
      return ImportFileIntoDocument(&drawing(), file,
                                    {.linksPictures = true, .asksForPages = false}, anyPlace())
          .result();
    return doAndWait(any(0, 1) ? links::linkTo(drawing(), linked.front(), file)
                               : links::updateLinks(drawing(), linked));
  }

  /// The others create something.
  static constexpr int actions = 65;

  // The remainder needs at least one page; with three pages it gives 0, 1 or 2.
  WNodeHandle anyPage() {
    const auto pages = version().pages();
    return drawing().handle(*pages[random() % pages.size()]);
  }

  // Numbers from 0 to 54 have cases of their own. The other ten of the 65 reach the default and
  // create an object, so that deleting and combining do not use the drawing up.
  Result act(int what) override {
    WVGDoc& document = drawing();
    // These are the numbers of the cases below that change the order of objects. Whoever renumbers
    // those cases must change this list too, or the check of the connector ends guards the wrong
    // steps.
    constexpr int orders[] = {9, 10, 11, 12, 40, 41};
    if (std::ranges::count(orders, what) > 0 && !CheckConnectorEnds(document))
      return Result::failure("");
    switch (what) {
      case 0:
        return LogDistortMove(document, anyPlace(), any(0, 3) == 0);
      case 1:
        return LogDistortMoveAbsolute(document, anyPlace());
      case 2:
        // From 1 to 300 degrees, so that no turn is empty or a full circle.
        return LogDistortRotate(document, any(1, 300) * angleUnitsPerDegree, anyPlace(),
                                any(0, 3) == 0);
      case 3:
        return LogDistortSkew(document, any(-30, 30) * angleUnitsPerDegree, 0, any(1, 9));
      case 4:
        // The hundredth keeps the factor from being zero: -15 gives -1.49, 0 gives 0.01 and 15
        // gives 1.51. Factors below zero also mirror the object.
        return LogDistortStretch(document, any(-15, 15) / 10.0 + 0.01, 1.2, any(1, 9));
      case 5:
        return LogDistortStretchAbsolute(document, any(5, 15) / 10.0, any(5, 15) / 10.0, any(1, 9));
      case 6:
        // A width factor of -1 with an unchanged height mirrors the selection from left to right.
        return LogDistortStretch(document, -1, 1);
      case 7:
        return LogObjectDelete(document);
      case 8:
        return LogObjectDuplicate(document, any(0, 1) ? anyPlace() : Point()).result();
      case 9:
        return LogArrangeToFront(document);
      case 10:
        return LogArrangeBackOne(document);
      case 11:
        return LogArrangeReverse(document);
      case 12:
        return LogArrangeAfterObject(document, anyObject());
      // Grouping has two numbers, and so comes up twice as often as either way of ungrouping.
      case 13:
      case 14:
        return LogGroup(document).result();
      case 15:
        return LogUngroup(document).result();
      case 16:
        return LogUngroupAll(document).result();
      case 17:
        // Combining needs two objects at least, and breaking apart below takes exactly one.
        if (document.selection().size() < 2) return Result::failure("");
        return combineObjects(document).result();
      case 18:
        if (document.selection().size() != 1) return Result::failure("");
        return breakObjectsApart(document).result();
      case 19:
        return LogConvertToCurves(document).result();
      case 20:
        return LogLook(document, fills::alike(fills::Fill(anyColour())));
      case 21: {
        using enum fills::FillKind;
        constexpr fills::FillKind kinds[] = {fountain, printerTexture, dotPattern, texture, hatch};
        // Numbers from 5 to 9 lie beyond the five kinds, so half of the fills are the plain
        // default one.
        const int kind = any(0, 9);
        fills::Fill fill = kind < 5 ? fills::defaultFill(kinds[kind]) : fills::Fill();
        // Half of the hatches are changed, so that they no longer match the library and the macro
        // has to describe their lines. The fill holds its content as a value of its own kind, so a
        // copy is changed and put back whole.
        if (fill.kind() == hatch && any(0, 1)) {
          fills::Hatch lines = *fill.as<fills::Hatch>();
          lines.isFromLibrary = false;
          lines.lines.back().pen.cap = geometry::Cap::round;
          fill.content = std::move(lines);
        }
        return LogLook(document, fills::alike(fill));
      }
      case 22:
        return LogOutline(document, anyColour());
      case 23: {
        // The width lies between 0.1 and 3 mm, in steps of a tenth.
        fills::Outline pen(any(1, 30) * mm / 10, anyColour());
        pen.join = geometry::Join::round;
        pen.cap = geometry::Cap::round;
        pen.scalesWithObject = any(0, 2) == 0;
        return LogLook(document, fills::alike(pen));
      }
      case 24:
        return LogPen(document, any(1, 10));
      case 25:
        return LogOverprintOutline(document, any(0, 1));
      case 26:
        // The quotation marks in the name must be written in the macro so that they do not end its
        // string early.
        return LogLayerCreate(document, {.name = "New \"layer\"", .colour = anyColour()}).result();
      case 27:
        return document.SetActiveLayer(anyLayer()) ? Result() : Result::failure("");
      case 28:
        return LogLayerMoveTo(document, anyLayer());
      case 29:
        return LogLayerCopyTo(document, anyLayer());
      case 30:
        // An object can be renamed this way as well as a layer. The tab tests that a character
        // which is not printed survives the macro.
        return LogLayerRename(document, any(0, 1) ? anyLayer() : anyObject(),
                              "Part\t" + std::to_string(any(0, 1000)));
      case 31:
        return LogLayerColor(document, anyLayer(), anyColour());
      case 32:
        return LogAlign(document, {.isHorizontal = true,
                                   .horizontal = IDrawAlignDistributeData::Side::first,
                                   .target = IDrawAlignDistributeData::Target(any(0, 2))});
      case 33: {
        // The new pages are made without going there, and the last of them is then made current by
        // a call of its own, so the macro has to bring back both.
        const bool isBefore = any(0, 1) == 1;
        const auto made =
            LogPageCreate(document, {.count = any(1, 2), .isBefore = isBefore, .goesThere = false});
        return made.ok() ? document.SetCurrentPage(made->back()) : made.result();
      }
      case 34:
        return LogPageDelete(document, 1);
      case 35:
        return LogPageOrientation(document, any(0, 1));
      case 36:
        return LogFillet(document, 2 * mm);
      case 37:
        return LogOutlineToObject(document);
      case 38: {
        // What follows goes to replace(), and so reaches objects that are not selected.
        finding::OutlineReplacement pens;
        pens.to.width = {{{any(1, 30) * mm / 10, true}}};
        pens.to.overprints = {any(0, 1) == 1, any(0, 3) == 0};
        return replace(pens);
      }
      case 39:
        return replace(
            finding::ModelReplacement{.places = {.inOutlines = any(0, 1) == 1},
                                      .from = {},
                                      .to = any(0, 1) ? colour::Model::cmyk : colour::Model::rgb});
      case 40:
        return any(0, 1) ? LogArrangeToBack(document) : LogArrangeForwardOne(document);
      case 41:
        return LogArrangeBeforeObject(document, anyObject());
      case 42:
        // Macros reach no edge of a picture.
        return std::ranges::any_of(selected(), holdsPicture) ? Result::failure("")
                                                             : LogCurveOpenClose(document);
      case 43: {
        const WNodeHandle object = anyObject();
        // Only plain curves have their points moved here; other kinds of object are turned away.
        if (node(object).pathType != document::PathType::curve) return Result::failure("");
        // The path is copied, for the node belongs to a version that must stay as it is. The
        // second point is then moved to the right by 1 to 9 mm, which needs a path of at least two
        // points.
        geometry::Path path = *node(object).path;
        path.points[1].x += any(1, 9) * mm;
        return LogCurveEdit(object, std::move(path));
      }
      case 44: {
        const int corners = any(3, 12);
        return changeSelectedMeasures<document::PolygonRecipe>(
            document, [corners](document::PolygonRecipe& own) {
              own.corners = corners;
              // A star step may not exceed what the new corners allow: 12 corners allow 5, 5 allow
              // 2, and 3 or 4 allow only 1. A smaller step is kept.
              own.step = std::min(own.step, std::max(1, (corners - 1) / 2));
            });
      }
      case 45:
        return LogDistribute(document, {.isHorizontal = true,
                                        .horizontal = IDrawAlignDistributeData::Side::first,
                                        .overPage = any(0, 1) == 1});
      case 46:
        return LogLayerEdit(document, {.layers = {anyLayer()},
                                       .colour = anyColour(),
                                       .isPrintable = any(0, 1) == 1,
                                       .overridesColour = any(0, 1) == 1});
      case 47:
        return any(0, 1) ? LogLayerPrintable(document, anyLayer(), any(0, 1), any(0, 1))
                         : LogLayerMulti(document);
      case 48:
        return LogPageSize(document, any(100, 300) * mm, any(100, 300) * mm);
      case 49:
        // Both pages are drawn independently, so they may be the same one.
        return LogPageMove(document, anyPage(), anyPage(), any(0, 1));
      case 50: {
        // Starting from the present setup keeps the values that are not set here, such as the
        // size, from being changed along with the bleed and the background.
        IDrawPageSetupData setup = pageSetupOf(document);
        setup.bleed = any(0, 9) * mm;
        setup.background = {.kind = document::PageBackground::Kind::colour, .colour = anyColour()};
        setup.forCurrentPage = any(0, 1);
        return LogPageSetup(document, setup);
      }
      case 51: {
        const WNodeHandle page = anyPage();
        // The objects are to go to another page, so the active one is refused. The layer is then
        // chosen from the page that was drawn, not from the active one.
        if (page.GetStaticID() == version().data().activePage) return Result::failure("");
        const WNodeHandle layer = anyLayer(page.GetStaticID());
        return any(0, 1) ? LogPageMoveTo(document, layer) : LogPageCopyTo(document, layer);
      }
      case 52:
        return connect();
      case 53:
        return followFile();
      case 54:
        // front() needs a selection, which must be there before act() is called.
        return LogObjectReplaceBy({document, {selected().front()}}, anyObject());
      default:
        return create();
    }
  }
};

}  // namespace

TEST_P(RecordedWalk, ComesOutTheSameFromItsMacro) {
  walk(actions, 40);
}

/// What handlers of events do belongs to the step that they answer.
TEST_P(RecordedWalk, HandlersAddNeitherStepsNorLines) {
  // Returns the number of undo steps and of macro lines that set a name. A new drawing and the
  // same seed make both runs draw the same numbers, so that only the handler can make a
  // difference.
  const auto stepsAndNames = [&](bool hasHandler) {
    EXPECT_TRUE(program.command(cmd::newDrawing));
    random.seed(unsigned(GetParam()));
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(create());
    record();
    for (int i = 0; i < 30; ++i) {
      // With fewer than three objects another is created first, and the run ends early if that
      // fails.
      if (there().size() < 3 && !create()) break;
      // The same object may be drawn twice, in which case only one is selected.
      select({anyObject(), anyObject()});
      // The count from before tells whether act() really made a step. One that succeeds without
      // changing anything has nothing for a handler to answer.
      const std::size_t steps = history().GetNumUndos();
      const bool isDone = act(any(0, actions - 1)).ok() && history().GetNumUndos() > steps;
      if (!hasHandler || !isDone || there().empty()) continue;
      // While this object lives, what is done counts as the answer to the step before. It must
      // therefore outlive the renaming, and ends with each round.
      const document::Answer answer(drawing());
      EXPECT_TRUE(LogLayerRename(drawing(), drawing().handle(*there().front()), std::to_string(i)));
    }
    const std::size_t steps = history().GetNumUndos();
    // Renamings by act() itself make such lines too, but equally many in both runs, so any surplus
    // comes from the handler.
    const auto isName = [](const std::string& line) { return line.find(".Name = ") != line.npos; };
    return std::pair(steps, std::ranges::count_if(recorded(), isName));
  };
  const auto alone = stepsAndNames(false);
  EXPECT_EQ(stepsAndNames(true), alone);
}

// Both tests above run once for each of these seeds.
INSTANTIATE_TEST_SUITE_P(Seeds, RecordedWalk, seeds(4));
