// The page for gradients.

#include <cmath>

#include "fills/FountainArrow.h"
#include "names/dialogs/GradientFill.h"
#include "names/texts/panels.h"
#include "panels/FillPage.h"
#include "panels/StopBar.h"

namespace panels {

namespace {

using fills::Fountain;
using fills::FountainBlend;
using fills::FountainType;

using enum dialogs::GradientFill::Control;

// Edits the fountain inside fill_ directly through the bound controls. Angles are shown as they
// look on the page but kept in the object's own frame, so both ways must go through
// subject_.frame.
class FountainPage : public FillPage {
 public:
  FountainPage(const fills::Fill& before, const FillSubject& subject)
      : FillPage(dialogs::gradientFill, texts::fillFountain, fills::FillKind::fountain, before,
                 subject) {}

 protected:
  void bind() override {
    // The types count from 1 and the list from 0: choosing place 2, conical, makes
    // FountainType(3).
    bindChoice(
        typeList,
        {texts::fountainLinear, texts::fountainRadial, texts::fountainConical,
         texts::fountainSquare},
        [this] { return int(fountain_.type) - 1; },
        [this](int place) {
          // Comes first, so the arrow is dropped while the fountain still has its old type.
          dropArrow();
          fountain_.type = FountainType(place + 1);
        });
    bindStops();
    // The values of blend serve as places here, except stops, which has no line of its own and is
    // shown as straight.
    bindChoice(
        blendList,
        {texts::fountainStraight, texts::fountainClockwise, texts::fountainAnticlockwise},
        [this] { return fountain_.blend == FountainBlend::stops ? 0 : int(fountain_.blend); },
        [this](int place) { fountain_.blend = FountainBlend(place); });
    bindNumber(
        angleBox, degrees(), [this] { return angleOnPage(); },
        [this](double angle) {
          dropArrow();
          // What was typed is an angle on the page; this takes it back through the frame, so that
          // angleOnPage() shows the same number again.
          fountain_.angle = fills::angleInObject(toAngle(angle), subject_.frame.toPage);
        });
    bindPercent(
        midPoint, 1, 99, [this] { return fountain_.midPoint; },
        [this](int percent) { fountain_.midPoint = percent; });
    bindNumber(
        stepsBox, wholeNumbers(0, Fountain::mostSteps), [this] { return fountain_.steps; },
        [this](double number) {
          // One band is no gradient.
          const int steps = int(std::lround(number));
          // Stepping up from 0 reaches 1 and lands on 2; stepping down from 2 reaches 1 and lands
          // on 0. A 1 typed over 5 gives 2.
          fountain_.steps = steps != 1 ? steps : fountain_.steps == 2 ? 0 : 2;
        });
    bindPlace(centreX, -100, 100, &Fountain::centreX);
    bindPlace(centreY, -100, 100, &Fountain::centreY);
    bindPlace(edgePad, 0, Fountain::greatestEdgePad, &Fountain::edgePad);
  }

  // A copy, so the fill being edited keeps its own angle and span. The copy has the angle seen on
  // the page, since the sample is not turned with the object.
  fills::Fill sample() const override {
    fills::Fill upright = fill_;
    Fountain& shown = *upright.as<Fountain>();
    shown.angle = toAngle(angleOnPage());
    shown.span.reset();
    return upright;
  }

  void showRest() override {
    FillPage::showRest();
    stops_.Invalidate();
    for (const int id : {stopPosition, removeStop}) enableItem(id, stops_.isChosenInside());
    // With a third stop these two are shut; they are open for exactly two.
    for (const int id : {blendList, midPoint}) enableItem(id, fountain_.stops.size() == 2);
    for (const int id : {centreX, centreY}) enableItem(id, fountain_.type != FountainType::linear);
    enableItem(angleBox, fountain_.type != FountainType::radial);
    enableItem(edgePad, fountain_.type != FountainType::conical);
  }

 private:
  double angleOnPage() const { return degreesOnPage(fountain_, subject_.frame); }
  void dropArrow() { fills::dropArrow(fountain_, subject_.frame); }

  // The stop controls ask stops_ for the chosen stop at the time of use, so they follow the bar
  // when another is picked there. onChange leads back to show(), which brings the boxes up to
  // date.
  void bindStops() {
    stops_.SubclassDlgItem(bar, *this);
    stops_.onChange = [this] { show(); };
    bindColour(
        stopColour, false, [this] { return stops_.chosen().colour; },
        [this](const colour::Colour& colour) { stops_.chosen().colour = colour; });
    bindPercent(
        stopPosition, 0, 100, [this] { return stops_.chosen().position; },
        [this](int position) { stops_.moveChosen(position); });
    bindButton(addStop, [this] { stops_.addBesideChosen(); });
    bindButton(removeStop, [this] { stops_.removeChosen(); });
    bindButton(reverseStops, [this] { stops_.reverse(); });
  }

  /// Such a number takes over from an arrow that was laid by hand.
  void bindPlace(int id, int lowest, int highest, int Fountain::*part) {
    bindPercent(
        id, lowest, highest, [this, part] { return fountain_.*part; },
        [this, part](int percent) {
          fountain_.*part = percent;
          dropArrow();
        });
  }

  // Refers into fill_, so fill_ must go on holding this same fountain. It has to stand before
  // stops_, which is built from it.
  Fountain& fountain_ = *fill_.as<Fountain>();
  StopBar stops_{fountain_};
};

}  // namespace

std::unique_ptr<FillPage> makeFountainPage(const fills::Fill& before, const FillSubject& subject) {
  return std::make_unique<FountainPage>(before, subject);
}

}  // namespace panels
