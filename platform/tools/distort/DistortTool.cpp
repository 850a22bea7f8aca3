/*
 * Adds a distortion to an object by a drag, or changes the one it has by two handles. collect()
 * places the handles, dragOut() builds a new distortion from the settings in newDistortion(), and
 * pull() edits a copy of the present one. Both get the strength from the pointer's place through
 * withStrength(), the reverse of armOf(). The turning since the press is summed up in turned_, so
 * press() has to come before either of them.
 */
#include "tools/distort/DistortTool.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/EffectTool.h"

namespace {

using document::EffectKind;
using document::Node;
using effects::Distortion;
using tools::EffectHandle;
using tools::Pointer;
using Kind = Distortion::Kind;

constexpr tools::ToolId id{.number = 79,
                           .distinct = 0xCB,
                           .command = cmd::distortTool,
                           .group = cmd::effectTools,
                           .bar = "Distortion",
                           .barName = texts::barDistortion,
                           .staysWhenAllIsSelected = true};

/// Drag from the centre of the distortion: sideways to push and pull or to let teeth grow, around
/// it to twist. Each drag beside the handles adds another distortion.
class DistortTool : public tools::EffectTool {
 public:
  DistortTool() : EffectTool(id, texts::promptDistort) {}

  bool isShownWithFrame(const document::Version& version, const Node& object) const override {
    return isBentBy(version, object, EffectKind::distortion);
  }

 protected:
  // These numbers follow the order in which collect() adds the handles, and pull() tells the
  // handles apart by them.
  enum Handle : std::size_t { centre, strength };

  void press(CZozivorView& view, const Pointer& at) override {
    // Without this, the turning of an earlier drag would be added to the next twist.
    turned_ = 0;
    // No two random ones are alike.
    ++tools::newDistortion().seed;
    EffectTool::press(view, at);
  }

  /// Where the strength is shown, from the centre.
  static RealPoint armOf(const Distortion& distortion) {
    const double radius = distortion.radius;
    switch (distortion.kind) {
      // An amplitude of 200 reaches the radius: 100 at a radius of 50 puts the handle 25 to the
      // right of the centre, -100 as far to the left.
      case Kind::push:
        return {distortion.amplitude / 200.0 * radius, 0};
      case Kind::zigzag:
        return {distortion.amplitude / 100.0 * radius, 0};
      default: {
        // Angles are kept in millionths of a degree, so 90000000 is a quarter turn. Whole turns do
        // not show: 450 degrees gives the same arm as 90.
        const double angle = double(distortion.angle) / 1e6 * std::numbers::pi / 180;
        return RealPoint{std::cos(angle), std::sin(angle)} * (radius / 2);
      }
    }
  }

  void collect(const document::Version& version, const Node& object,
               tools::EffectHandles& handles) const override {
    const auto toPage = placeOfBend(version, object, EffectKind::distortion);
    if (!toPage) return;
    const Distortion distortion = *effects::distortionOf(version, object);
    const RealPoint middle = distortion.centre, end = middle + armOf(distortion);
    handles.line(toPage->map(middle), toPage->map(end));
    handles.add(toPage->map(middle), EffectHandle::Look::diamond);
    handles.add(toPage->map(end));
  }

  Result dragOut(const document::Subject& object, const Pointer& from, const Pointer& to,
                 double tolerance) override {
    using namespace document::operations;
    const document::Version& version = object.document().version();
    const Rect box = boxAround(version, bendable(version, {object.nodes().front().GetStaticID()}));
    Distortion distortion = tools::newDistortion();
    // The place is used as it is on the page, while pull() first maps it into the frame of the
    // distortion that is there.
    distortion.centre = from.place;
    // As macros have it, so that they can do it again.
    distortion.radius = effects::reachFrom(from.place, box);
    // Kind and seed stay as they were set. The strength starts from zero, or the last twist would
    // be added to this one.
    distortion.amplitude = 0;
    distortion.angle = 0;
    distortion = withStrength(distortion, to.place);
    remember(distortion, tolerance);
    return LogDistortionAdd(object, distortion, tolerance);
  }

  Result pull(const document::Subject& object, std::size_t handle, const Pointer& to,
              double tolerance) override {
    const document::Version& version = object.document().version();
    const Node& node = *version.find(object.nodes().front().GetStaticID());
    const Matrix toFrame = placeOfBend(version, node, EffectKind::distortion)->inverted();
    const Distortion shown = *effects::distortionOf(version, node);
    Distortion distortion = shown;
    const Point place = toFrame.map(to.place);
    if (handle == strength) {
      distortion = withStrength(distortion, place);
    } else {
      // Radius and strength stay, so the other handle moves along with the centre.
      distortion.centre = place;
    }
    remember(distortion, tolerance);
    return LogDistortionEdit(object, Each<Distortion>::changed(shown, distortion), tolerance);
  }

 private:
  Distortion withStrength(Distortion distortion, Point place) {
    const RealPoint arm = RealPoint(place) - RealPoint(distortion.centre);
    const double part = arm.x / distortion.radius;
    if (distortion.kind == Kind::push) {
      // A drag of 25 at a radius of 50 gives a part of 0.5 and so 100. Up and down do not count.
      distortion.amplitude = std::clamp(int(std::lround(part * 200)), -200, 200);
    } else if (distortion.kind == Kind::zigzag) {
      // Teeth have no direction: dragging to the left gives as much as dragging to the right.
      distortion.amplitude = std::clamp(int(std::lround(std::abs(part) * 100)), 0, 100);
    } else {
      // Whoever goes round the centre several times turns so often.
      const double begun = double(distortion.angle) / 1e6 + turned_;
      const double angle = std::atan2(arm.y, arm.x) * 180 / std::numbers::pi;
      // The shorter way round is taken from the last direction. From 170 degrees to -170 the
      // difference is -340, which becomes 20, so the twist goes on to 190 instead of springing
      // back.
      turned_ += std::remainder(angle - begun, 360);
      // The whole turn since the press is added each time, so the angle passed in must not contain
      // it yet.
      distortion.angle += std::int64_t(std::llround(turned_ * 1e6));
    }
    return distortion;
  }

  /// For the next one, once it has been let go.
  static void remember(const Distortion& distortion, double tolerance) {
    // Steps with another tolerance leave the settings alone, so a drag that is still going on does
    // not change them.
    if (tolerance == 0) tools::newDistortion() = distortion;
  }

  /// In degrees, since the press.
  double turned_ = 0;
};

}  // namespace

effects::Distortion& tools::newDistortion() {
  // One object serves the whole run. Callers get a reference and change it in place.
  static Distortion distortion;
  return distortion;
}

void InitializeDistortTool() {
  InitializeDistortionEffect();
  tools::registerEffectTool<DistortTool>(id);
}
