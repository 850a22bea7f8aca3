/*
 * Puts an envelope around an object and lets the points of its four sides be pulled. start() and
 * click() go through frame(), which adds an envelope where there is none. collect() then shows the
 * sides and their points, and pull() moves one of these in a copy of the envelope and logs the
 * change. Both number the points by pointsOf(), so its order must stay the same between them.
 */
#include "tools/envelope/EnvelopeTool.h"

#include <array>

#include "application/CZozivorDoc.h"
#include "document/preferences/WPrefsApp.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/Creation.h"
#include "tools/base/EffectTool.h"

namespace {

using document::EffectKind;
using document::Node;
using effects::Envelope;
using tools::EffectHandle;
using tools::Pointer;

constexpr tools::ToolId id{.number = 77,
                           .distinct = 0xCC,
                           .command = cmd::envelopeTool,
                           .group = cmd::effectTools,
                           .bar = "Envelope",
                           .barName = texts::barEnvelope,
                           .staysWhenAllIsSelected = true};

/// A point of a side, by its number there.
struct SidePoint {
  // A pointer to the member, not to a path, so the same point can be looked up in any copy of an
  // envelope.
  geometry::Path Envelope::*side;
  std::size_t index;
};

constexpr std::array sides = {&Envelope::bottom, &Envelope::top, &Envelope::left, &Envelope::right};

/// All points that can be pulled: corners come first, each named by one of its sides.
std::vector<SidePoint> pointsOf(const Envelope& envelope) {
  // These four must stay in front, as pull() takes every number below four for a corner. Bottom
  // and top are enough to name them, since left and right end in the same places.
  std::vector<SidePoint> points = {{&Envelope::bottom, 0},
                                   {&Envelope::bottom, envelope.bottom.points.size() - 1},
                                   {&Envelope::top, 0},
                                   {&Envelope::top, envelope.top.points.size() - 1}};
  for (const auto side : sides) {
    // Both ends are left out, as they are corners. Four sides of four points each give 4 corners
    // and 8 inner points, so 12 handles.
    for (std::size_t i = 1; i + 1 < (envelope.*side).points.size(); ++i)
      points.push_back({side, i});
  }
  return points;
}

/// Click the object to put a frame round it, and pull at the nodes and curves of its sides.
class EnvelopeTool : public tools::EffectTool {
 public:
  EnvelopeTool() : EffectTool(id, texts::promptEnvelope) {}

 protected:
  void start(CZozivorView& view, WPARAM command) override {
    // An object that is selected already gets its envelope before the base class starts, without a
    // click.
    frame(*view.GetDocument());
    EffectTool::start(view, command);
  }
  void click(CZozivorView& view, const Pointer&) override { frame(*view.GetDocument()); }

  void collect(const document::Version& version, const Node& object,
               tools::EffectHandles& handles) const override {
    const auto toPage = placeOfBend(version, object, EffectKind::envelope);
    // Without an envelope there is no place for it, and the next line would have nothing to read.
    if (!toPage) return;
    const Envelope envelope = *effects::envelopeOf(version, object);
    for (const auto side : sides) {
      geometry::Path line = envelope.*side;
      line.transform(*toPage);
      handles.guide.append(line);
    }
    for (const SidePoint& point : pointsOf(envelope)) {
      const geometry::Path& side = envelope.*point.side;
      handles.add(toPage->map(RealPoint(side.points[point.index])),
                  side.types[point.index].isControl() ? EffectHandle::Look::round
                                                      : EffectHandle::Look::square);
    }
  }

  // A drag beside the handles changes nothing; new envelopes come from frame().
  Result dragOut(const document::Subject&, const Pointer&, const Pointer&, double) override {
    return {};
  }

  Result pull(const document::Subject& object, std::size_t handle, const Pointer& to,
              double tolerance) override {
    const document::Version& version = object.document().version();
    const Node& node = *version.find(object.nodes().front().GetStaticID());
    const Matrix toFrame = placeOfBend(version, node, EffectKind::envelope)->inverted();
    const Envelope shown = *effects::envelopeOf(version, node);
    Envelope envelope = shown;
    const SidePoint pulled = pointsOf(envelope)[handle];
    // A copy, since the point itself moves below while the other sides are still compared with its
    // old place.
    const Point from = (envelope.*pulled.side).points[pulled.index];
    const Point place = toFrame.map(to.place);
    // The way is measured in the envelope's own frame, where its points lie, not on the page.
    const Point way{place.x - from.x, place.y - from.y};
    const auto move = [&](geometry::Path& side, std::size_t index) {
      side.points[index].x += way.x;
      side.points[index].y += way.y;
    };
    constexpr std::size_t corners = 4;
    if (handle >= corners) {
      geometry::Path& side = envelope.*pulled.side;
      const bool isNode = !side.types[pulled.index].isControl();
      move(side, pulled.index);
      // A node takes the curves beside it along.
      if (isNode && side.types[pulled.index - 1].isControl()) move(side, pulled.index - 1);
      // There is a point on either side of it, because pointsOf() gives inner points only from 1
      // to the last but one.
      if (isNode && side.types[pulled.index + 1].isControl()) move(side, pulled.index + 1);
      return LogEnvelopeEdit(object, Each<Envelope>::changed(shown, envelope), tolerance);
    }
    // Two sides meet in a corner.
    for (const auto each : sides) {
      geometry::Path& side = envelope.*each;
      const std::size_t last = side.points.size() - 1;
      // Ends are found by their place, as the handle names just one of the sides that meet. Pulled
      // from (0, 0) to (10, 5), an end at (0, 0) goes along in every side, and a control beside it
      // at (30, 0) goes to (40, 5).
      if (side.points[0] == from) {
        move(side, 0);
        if (side.types[1].isControl()) move(side, 1);
      } else if (side.points[last] == from) {
        move(side, last);
        if (side.types[last - 1].isControl()) move(side, last - 1);
      }
    }
    return LogEnvelopeEdit(object, Each<Envelope>::changed(shown, envelope), tolerance);
  }

 private:
  void frame(CZozivorDoc& document) const {
    const Node* node = object(document);
    // A second click on an object that has its envelope keeps that one, with whatever was pulled
    // in it.
    if (!node || isBentBy(document.version(), *node, EffectKind::envelope)) return;
    tools::report(LogEnvelopeAdd({document, {document.handle(*node)}}, tools::newEnvelope()));
  }
};

}  // namespace

effects::Envelope tools::newEnvelope() {
  // Mode and straight lines come from the preferences. The sides keep what an Envelope starts
  // with.
  return {.mode = Envelope::Mode(preferences().GetEnvelopeMapMode()),
          .keepsLines = preferences().GetEnvelopeKeepsLines()};
}

void tools::rememberEnvelope(const Envelope& envelope) {
  // The mode is stored as a number and turned back by newEnvelope(), so renumbering the modes
  // would change what stored preferences mean.
  preferences().SetEnvelopeMapMode(int(envelope.mode));
  preferences().SetEnvelopeKeepsLines(envelope.keepsLines);
}

void InitializeEnvelopeTool() {
  InitializeEnvelopeEffect();
  tools::registerTool<EnvelopeTool>(id);
}
