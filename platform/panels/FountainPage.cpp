// The page for gradients.

#include <cmath>
#include <numbers>

#include "panels/FillPage.h"
#include "panels/StopBar.h"

namespace panels {

namespace {

using fills::Fountain;
using fills::FountainBlend;
using fills::FountainType;

enum Control {
  typeList = 100,
  bar,
  stopColour,
  stopPosition,
  addStop,
  removeStop,
  reverseStops,
  blendList,
  midPoint,
  angleBox,
  centreX,
  centreY,
  edgePad,
  stepsBox,
};

class FountainPage : public FillPage {
 public:
  FountainPage(const fills::Fill& before, const FillSubject& subject)
      : FillPage(9301, "fill.fountain", fills::FillKind::fountain, before, subject) {
    // An object's colour is where its gradient begins.
    if (const auto* uniform = before.as<fills::Uniform>()) {
      fountain_.stops.front().colour = uniform->colour;
    }
  }

 protected:
  void bind() override {
    bindChoice(
        typeList, {"fountain.linear", "fountain.radial", "fountain.conical", "fountain.square"},
        [this] { return int(fountain_.type) - 1; },
        [this](int place) {
          dropArrow();
          fountain_.type = FountainType(place + 1);
        });
    bindStops();
    bindChoice(
        blendList, {"fountain.straight", "fountain.clockwise", "fountain.anticlockwise"},
        [this] { return fountain_.blend == FountainBlend::stops ? 0 : int(fountain_.blend); },
        [this](int place) { fountain_.blend = FountainBlend(place); });
    bindNumber(
        angleBox, degrees(),
        [this] { return angleOnPage(); },
        [this](double angle) {
          dropArrow();
          fountain_.angle = fills::angleInObject(toAngle(angle), subject_.frame.toPage);
        });
    bindWhole(midPoint, 1, 99, &Fountain::midPoint, false);
    bindWhole(stepsBox, 0, Fountain::mostSteps, &Fountain::steps, false);
    bindWhole(centreX, -100, 100, &Fountain::centreX, true);
    bindWhole(centreY, -100, 100, &Fountain::centreY, true);
    bindWhole(edgePad, 0, Fountain::greatestEdgePad, &Fountain::edgePad, true);
  }

  void showRest() override {
    FillPage::showRest();
    stops_.Invalidate();
    for (const int id : {stopPosition, removeStop}) enableItem(id, stops_.isChosenInside());
    for (const int id : {blendList, midPoint}) enableItem(id, fountain_.stops.size() == 2);
    for (const int id : {centreX, centreY}) enableItem(id, fountain_.type != FountainType::linear);
    enableItem(angleBox, fountain_.type != FountainType::radial);
    enableItem(edgePad, fountain_.type != FountainType::conical);
  }

 private:
  double angleOnPage() const {
    if (!fountain_.span) return toDegrees(fills::angleOnPage(fountain_.angle, subject_.frame.toPage));
    const auto [start, end, breadth] = arrowOf(fountain_, subject_.frame);
    return std::atan2(end.y - start.y, end.x - start.x) * 180 / std::numbers::pi;
  }

  /// Of an arrow that was laid by hand only the direction stays.
  void dropArrow() {
    if (fountain_.span) {
      fountain_.angle = fills::angleInObject(toAngle(angleOnPage()), subject_.frame.toPage);
    }
    fountain_.span.reset();
  }

  void bindStops() {
    stops_.SubclassDlgItem(bar, *this);
    stops_.onChange = [this] { show(); };
    bindColour(
        stopColour, false, [this] { return stops_.chosen().colour; },
        [this](const colour::Colour& colour) { stops_.chosen().colour = colour; });
    bindNumber(
        stopPosition, wholeNumbers(0, 100), [this] { return stops_.chosen().position; },
        [this](double position) { stops_.moveChosen(int(std::lround(position))); });
    bindButton(addStop, [this] { stops_.addBesideChosen(); });
    bindButton(removeStop, [this] { stops_.removeChosen(); });
    bindButton(reverseStops, [this] { stops_.reverse(); });
  }

  /// A number that `places` the gradient takes over from an arrow that was laid by hand.
  void bindWhole(int id, int lowest, int highest, int Fountain::*part, bool places) {
    bindNumber(
        id, wholeNumbers(lowest, highest), [this, part] { return fountain_.*part; },
        [this, part, places](double value) {
          fountain_.*part = int(std::lround(value));
          if (places) dropArrow();
        });
  }

  Fountain& fountain_ = *fill_.as<Fountain>();
  StopBar stops_{fountain_};
};

}  // namespace

std::unique_ptr<FillPage> makeFountainPage(const fills::Fill& before, const FillSubject& subject) {
  return std::make_unique<FountainPage>(before, subject);
}

}  // namespace panels
