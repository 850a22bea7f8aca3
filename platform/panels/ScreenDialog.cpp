/*
 * Runs a modal dialog on a copy of a halftone screen. The bound boxes read and write that copy,
 * showRest redraws the preview from it, and askForScreen hands it back only after OK, so
 * cancelling needs no undoing.
 */
#include "panels/ScreenDialog.h"

#include <cmath>

#include "base/Strings.h"
#include "fills/Halftone.h"
#include "names/dialogs/PrintScreen.h"
#include "names/texts/panels.h"
#include "panels/BoundPage.h"
#include "panels/Swatch.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"

namespace panels {

namespace {

using enum dialogs::PrintScreen::Control;
constexpr PixelSize previewSize{336, 96};
constexpr int finest = 600;

class ScreenDialog : public BoundPage {
 public:
  ScreenDialog(const fills::Screen& before, const colour::Colour& ink)
      : BoundPage(dialogs::printScreen), screen(before), ink_(ink) {}

  fills::Screen screen;

 protected:
  void bind() override {
    CComboBox& list = *GetDlgItem<CComboBox>(shapeList);
    list.AddString(loadString(texts::screenStandard));
    for (const fills::DotShape& shape : fills::dotShapes()) {
      list.AddString(loadString("screen." + std::string(shape.name)));
    }
    // Place 0 is the standard screen, which has no dot shape and for which placeOfShape gives a
    // negative place. Hence the shift by one: -1 is shown at 0, and the third shape, 2, at 3. The
    // list must be filled in the order of dotShapes().
    bindChoice(
        shapeList, [this] { return fills::placeOfShape(screen) + 1; },
        [this](int place) { fills::setShape(screen, place - 1); });
    bindNumber(
        frequencyBox, wholeNumbers(1, finest), [this] { return screen.frequency; },
        [this](double lines) { screen.frequency = std::uint16_t(std::lround(lines)); });
    bindNumber(
        angleBox, degrees(), [this] { return toDegrees(screen.angle); },
        [this](double angle) { screen.angle = toAngle(angle); });
  }

  void showRest() override {
    // Frequency and angle can be set only when one of the listed dot shapes is chosen, not for the
    // standard entry.
    for (const int id : {frequencyBox, angleBox}) enableItem(id, fills::placeOfShape(screen) >= 0);
    GetDlgItem<CStatic>(preview)->SetBitmap(swatches::ofScreen(screen, ink_, previewSize));
  }

 private:
  colour::Colour ink_;
};

}  // namespace

bool askForScreen(fills::Screen& screen, const colour::Colour& ink) {
  ScreenDialog dialog(screen, ink);
  if (dialog.DoModal() != IDOK) return false;
  screen = dialog.screen;
  return true;
}

}  // namespace panels
