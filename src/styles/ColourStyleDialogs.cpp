#include "module/styles/ColourStyleDialogs.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"
#include "module/styles/ColourStyleRows.h"
#include "names/dialogs/ColourShades.h"
#include "names/dialogs/CreateColourStyles.h"
#include "names/texts/styles.h"
#include "panels/BoundPage.h"
#include "panels/ColourNames.h"
#include "panels/Swatch.h"
#include "surface/DeviceContext.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/CStatic.h"

using colour::Colour;
using colour::Model;

namespace {

constexpr int mostShades = 20;

class ShadeDialog : public panels::BoundPage {
 public:
  /// For a shade that is there, or a new one, which has no number yet.
  ShadeDialog(const ColourStyle& parent, const ColourStyle& shade)
      : BoundPage(dialogs::colourShades),
        choice{{}, shade.colour, shade.isNameGenerated ? "" : shade.name},
        parent_(parent),
        shade_(shade) {}

  ShadeChoice choice;

 protected:
  using enum dialogs::ColourShades::Control;

  void bind() override {
    if (shade_.id) SetWindowText(loadString(texts::colourStyleEditShade));
    GetDlgItem<CStatic>(parentColour)->SetBitmap(swatches::ofColour(parent_.colour));
    SetDlgItemText(hue, units::format(hsb_(parent_.colour)[0], Unit::degree));
    bindNumber(
        number, panels::wholeNumbers(1, mostShades),
        [this] { return double(choice.series.number); },
        [this](double value) { choice.series.number = int(value); });
    bindChoice(
        way, {texts::colourStyleLighter, texts::colourStyleDarker, texts::colourStyleBoth},
        [this] { return int(choice.series.way); },
        [this](int place) { choice.series.way = ShadeWay(std::max(place, 0)); });
    bindPercent(
        similarity, 0, 100, [this] { return choice.series.similarity; },
        [this](int percent) { choice.series.similarity = percent; });
    bindText(
        dialogs::ColourShades::name, [this] { return choice.name; },
        [this](std::string text) { choice.name = std::move(text); });
    bindButton(resetName, "edit-clear", [this] { choice.name.clear(); });
    bindPart(saturation, 1);
    bindPart(brightness, 2);
    bindPercent(
        tint, 0, 100, [this] { return choice.colour.tint(); },
        [this](int percent) { choice.colour = choice.colour.withTint(percent); });
  }

  void showRest() override {
    const bool isSpot = start_.isSpot();
    const bool hasHue = !isSpot && !isGrey_;
    const bool isSeries = choice.series.number > 1;
    for (const int control : {numberLabel, number, wayLabel, way, similarityLabel, similarity})
      showItem(control, !shade_.id);
    for (const int control : {brightnessLabel, brightness}) showItem(control, !isSpot);
    for (const int control : {tintLabel, tint}) showItem(control, isSpot);
    for (const int control : {hueLabel, hue, saturationLabel, saturation})
      showItem(control, hasHue);
    for (const int control : {int(way), int(similarity)}) enableItem(control, isSeries);
    for (const int control :
         {int(dialogs::ColourShades::name), int(saturation), int(brightness), int(tint)})
      enableItem(control, !isSeries);
    enableItem(resetName, !isSeries && !choice.name.empty());
    SetDlgItemText(about, description());
    showPreview();
  }

 private:
  std::string description() const {
    if (choice.series.number > 1)
      return filled(loadString(texts::colourStyleShadesOf), {parent_.name});
    ColourStyle made = shade_;
    made.colour = choice.colour;
    const std::string name =
        choice.name.empty() ? panels::styleNameOf(made, &parent_, draft_.all()) : choice.name;
    return filled(loadString(texts::colourStyleShadeOf), {name, parent_.name});
  }

  void bindPart(int control, std::size_t component) {
    bindPercent(
        control, 0, 100,
        [=, this] { return int(std::lround(hsb_(choice.colour)[component] * 100 / 255.0)); },
        [=, this](int percent) {
          const Colour changed =
              hsb_(choice.colour).with(component, int(std::lround(percent * 255 / 100.0)));
          // Back at the start it is the very same colour.
          const Colour first = hsb_(start_);
          const bool isStart =
              std::abs(changed[1] - first[1]) <= 1 && std::abs(changed[2] - first[2]) <= 1;
          choice.colour =
              isStart ? start_ : swatches::conversion().convert(changed, start_.model());
        });
  }
  /// Of the parent's hue, which greys have not.
  Colour hsb_(const Colour& colour) const {
    const Colour own = swatches::conversion().convert(colour, Model::hsb);
    if (isGrey_) return own;
    return own.with(0, swatches::conversion().convert(parent_.colour, Model::hsb)[0]);
  }

  void showPreview() {
    const std::vector<Colour> colours =
        choice.series.number > 1 ? shadesOf(start_, choice.series, swatches::conversion())
                                 : std::vector{choice.colour};
    const CBitmap all(previewSize);
    CDC picture(all);
    const int width = previewSize.width / int(colours.size());
    for (std::size_t i = 0; i < colours.size(); ++i)
      picture.DrawBitmap(PixelPoint{int(i) * width, 0},
                         swatches::ofColour(colours[i], {width, previewSize.height}));
    GetDlgItem<CStatic>(preview)->SetBitmap(all);
  }

  static constexpr PixelSize previewSize{320, 40};

  const ColourStyle& parent_;
  const bool isGrey_ = styles::isGrey(parent_.colour, swatches::conversion());
  const ColourStyle shade_;
  const Colour start_ = shade_.colour;
  const ColourStyleDraft draft_{*GetActiveVGDoc()};
};

/// As chosen last, for as long as the program runs.
AutoCreateOptions lastOptions;

class CreateDialog : public panels::BoundPage {
 public:
  explicit CreateDialog(const WVGDoc& document)
      : BoundPage(dialogs::createColourStyles), document_(document) {}

  MadeColourStyles made;
  bool isIncomplete = false;

 protected:
  using enum dialogs::CreateColourStyles::Control;

  void bind() override {
    lastOptions.convertsPaletteColours = g_pVGApp->GetAppPrefs().GetConvertPaletteColorsState();
    bindSwitch(dialogs::CreateColourStyles::fills, &AutoCreateOptions::fills);
    bindSwitch(outlines, &AutoCreateOptions::outlines);
    bindSwitch(merge, &AutoCreateOptions::convertsPaletteColours);
    bindSwitch(group, &AutoCreateOptions::groupsShades);
    bindNumber(
        // No two hues lie farther apart.
        tolerance, panels::degrees(0, 180), [] { return double(lastOptions.tolerance); },
        [](double degrees) { lastOptions.tolerance = int(std::lround(degrees)); });
    GetDlgItem<CRowsCtrl>(preview)->SetModel(rows_);
  }

  void showRest() override {
    const styles::ColourUses uses = coloursOfSelection(document_, lastOptions);
    isIncomplete = uses.isIncomplete;
    made = makeColourStyles(document_, uses, lastOptions);
    enableItem(tolerance, lastOptions.groupsShades);
    enableItem(IDOK, !made.styles.empty());
    rows_->show(*made.data.styles, made.styles);
    CRowsCtrl& tree = *GetDlgItem<CRowsCtrl>(preview);
    tree.Refresh();
    tree.RefreshCells();
    for (const RowId row : rows_->rowsIn(topRow)) tree.Expand(row);
  }

  void OnOK() override {
    g_pVGApp->GetAppPrefs().SetConvertPaletteColorsState(lastOptions.convertsPaletteColours);
    BoundPage::OnOK();
  }

 private:
  void bindSwitch(int control, bool AutoCreateOptions::*option) {
    bindCheck(
        control, [=] { return lastOptions.*option; }, [=](bool on) { lastOptions.*option = on; });
  }

  const WVGDoc& document_;
  std::shared_ptr<ColourStyleRows> rows_ = std::make_shared<ColourStyleRows>();
};

std::optional<ShadeChoice> ask(ShadeDialog&& dialog) {
  if (dialog.DoModal() != IDOK) return std::nullopt;
  return dialog.choice;
}

}  // namespace

std::optional<ShadeChoice> askForShades(const ColourStyle& parent, const Colour& start) {
  ColourStyle shade;
  shade.colour = start;
  return ask(ShadeDialog(parent, shade));
}

std::optional<ShadeChoice> askForShade(const ColourStyle& parent, const ColourStyle& shade) {
  return ask(ShadeDialog(parent, shade));
}

std::optional<document::ColourStylesData> askForColourStyles(const WVGDoc& document) {
  CreateDialog dialog(document);
  if (dialog.DoModal() != IDOK) return std::nullopt;
  if (dialog.isIncomplete) AfxMessageBox(loadString(texts::colourStyleIncomplete));
  return dialog.made.data;
}
