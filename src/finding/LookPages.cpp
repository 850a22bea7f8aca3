// The colour of uniform fills, and all that a search can say of outlines.

#include "base/Strings.h"
#include "module/finding/CFRWizardSheet.h"
#include "names/dialogs/FindColour.h"
#include "names/dialogs/FindOutlines.h"
#include "names/texts/status.h"

namespace finding {

// The order matters: `OutlinePage` hands over just these names and the value to set, so its place
// in the list is all that ties a name to a cap.
std::vector<std::string> capNames() {
  return {loadString(texts::outlineFlat), loadString(texts::outlineRound),
          loadString(texts::outlineSquare)};
}

namespace {

// Edits `info().uniform` in place; the bound functions keep references to it.
class ColourPage : public WizardPage {
 public:
  explicit ColourPage(CFRWizardSheet& wizard) : WizardPage(dialogs::findColour, wizard) {}

 protected:
  using enum dialogs::FindColour::Control;

  void bind() override {
    UniformTest& test = info().uniform;
    // Two boxes share one flag. Ticking `anyColour` gives false == true, so the condition goes
    // off; ticking `thisColour` gives true == true, so it goes on. `isThis` is captured by value
    // because it ends with each round.
    for (const bool isThis : {false, true}) {
      bindCheck(
          isThis ? thisColour : anyColour, [=, &test] { return test.colour.isOn == isThis; },
          [=, &test](bool on) { test.colour.isOn = isThis == on; });
    }
    bindChosen(colour, test.colour.value);
    bindCondition(hasOverprint, test.overprints.isOn, {overprint});
    bindYesNo(overprint, test.overprints.value);
  }

  void showRest() override {
    WizardPage::showRest();
    // The colour is only greyed out while any colour will do; its value stays for when the
    // condition is on again.
    enableItem(colour, info().uniform.colour.isOn);
    tellSummary(summary);
  }
};

class OutlinePage : public WizardPage {
 public:
  explicit OutlinePage(CFRWizardSheet& wizard) : WizardPage(dialogs::findOutlines, wizard) {}

 protected:
  using enum dialogs::FindOutlines::Control;

  void bind() override {
    OutlineTest& test = info().outline;
    bindCondition(hasWidth, test.width.isOn, {comparison, width});
    bindComparison(comparison, test.width.comparison);
    bindPen(width, test.width);
    bindCondition(hasColour, test.colour.isOn, {colour});
    bindChosen(colour, test.colour.value);
    bindSwitch(hasBehindFill, behindFill, test.isBehindFill);
    bindSwitch(hasScaling, scaling, test.scalesWithObject);
    bindSwitch(hasOverprint, overprint, test.overprints);
    bindCondition(hasCap, test.cap.isOn, {caps});
    bindList(caps, capNames(), test.cap.value);
  }

  void showRest() override {
    WizardPage::showRest();
    tellSummary(summary);
  }

 private:
  // A property that is yes or no needs two controls, because a search has three answers: the box
  // off for no matter, or on with yes or no in the list. `holds` reads the pair in the same way.
  void bindSwitch(int box, int list, Condition<bool>& condition) {
    bindCondition(box, condition.isOn, {list});
    bindYesNo(list, condition.value);
  }
};

}  // namespace

Page makeColourPage(CFRWizardSheet& wizard) {
  return std::make_unique<ColourPage>(wizard);
}

Page makeOutlinePage(CFRWizardSheet& wizard) {
  return std::make_unique<OutlinePage>(wizard);
}

}  // namespace finding
