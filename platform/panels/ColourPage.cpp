#include "panels/ColourPage.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/Conversion.h"
#include "panels/ColourNames.h"
#include "panels/Palettes.h"
#include "panels/Swatch.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"

namespace panels {

namespace {

using colour::Colour;
using colour::Model;

enum Control {
  modelList = 100,
  nameLabel,
  newSample,
  oldSample,
  field,
  paletteList,
  grid,
  hexField,
  addButton,
  tintBox,
  firstLabel = 110,
  tintLabel = 119,
  firstBox = 120,
};
constexpr int boxes = 4;
constexpr PixelSize sampleSize{64, 32};

struct Component {
  const char* name = nullptr;
  int highest = 0;
  int lowest = 0;
};

struct ShownModel {
  Model model;
  const char* name;
  std::array<Component, boxes> components;
};

constexpr ShownModel models[] = {
    {Model::rgb,
     "colour.model-rgb",
     {{{"colour.red", 255}, {"colour.green", 255}, {"colour.blue", 255}}}},
    {Model::cmyk,
     "colour.model-cmyk",
     {{{"colour.cyan", 100},
       {"colour.magenta", 100},
       {"colour.yellow", 100},
       {"colour.black", 100}}}},
    {Model::hsb,
     "colour.model-hsb",
     {{{"colour.hue", 360}, {"colour.saturation", 255}, {"colour.brightness", 255}}}},
    {Model::lab,
     "colour.model-lab",
     {{{"colour.lightness", 100}, {"colour.a", 127, -128}, {"colour.b", 127, -128}}}},
    {Model::grey, "colour.model-grey", {{{"colour.brightness", 255}}}},
};

/// Colours of other models are shown as inks when they are printed, else as lights.
int placeOfModel(const Colour& colour) {
  const Model model = colour.isCmyk() || colour.isSpot() ? Model::cmyk : colour.model();
  const auto found = std::ranges::find(models, model, &ShownModel::model);
  return found == std::end(models) ? 0 : int(found - models);
}

std::string hexOf(const Colour& colour) {
  const colour::Rgb rgb = swatches::conversion().rgb(colour);
  char text[8];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", rgb.red, rgb.green, rgb.blue);
  return text;
}

std::optional<Colour> fromHex(std::string_view text) {
  text = trimmed(text);
  if (text.starts_with('#')) text.remove_prefix(1);
  unsigned value = 0;
  const char* const end = text.data() + text.size();
  if (text.size() != 6 || std::from_chars(text.data(), end, value, 16).ptr != end) return {};
  return Colour::rgb(value >> 16, value >> 8 & 0xFF, value & 0xFF);
}

}  // namespace

ColourPage::ColourPage(const Colour& before)
    : BoundPage(9104, loadString("fill.uniform")),
      before_(before),
      colour_(before.isNone() ? Colour::black() : before),
      model_(placeOfModel(colour_)) {}

Colour ColourPage::components() const {
  const Model model = models[model_].model;
  return colour_.model() == model ? colour_ : swatches::conversion().convert(colour_, model);
}

void ColourPage::bind() {
  field_.SubclassDlgItem(field, *this);
  field_.onChange = [this](const Colour& pointed) {
    // Grey has no place for what was pointed at.
    if (models[model_].model == Model::grey) model_ = 0;
    colour_ = pointed;
    colour_ = components();
    show();
  };
  for (const ShownModel& each : models) {
    GetDlgItem<CComboBox>(modelList)->AddString(loadString(each.name));
  }
  bindChoice(
      modelList, [this] { return model_; },
      [this](int place) {
        model_ = place;
        colour_ = components();
      });
  for (int component = 0; component < boxes; ++component) bindComponent(component);
  bindNumber(
      tintBox, wholeNumbers(0, 100), [this] { return colour_.tint(); },
      [this](double tint) { colour_ = colour_.withTint(int(std::lround(tint))); });
  bindText(
      hexField, [this] { return hexOf(colour_); },
      [this](const std::string& text) {
        const std::optional<Colour> typed = fromHex(text);
        if (typed) model_ = placeOfModel(colour_ = *typed);
      });
  bindPalettes();
  GetDlgItem<CStatic>(oldSample)->SetBitmap(swatches::ofColour(before_, sampleSize));
}

void ColourPage::bindComponent(int component) {
  const int box = firstBox + component;
  bindNumber(
      box, {},
      [this, component, box] {
        const Component& shown = models[model_].components[component];
        GetDlgItem<WNumbox>(box)->SetFormat(wholeNumbers(shown.lowest, shown.highest));
        return components()[component];
      },
      [this, component](double value) {
        colour_ =
            components().with(component, int(std::lround(value))).inPalette(colour::noPalette);
      });
}

void ColourPage::bindPalettes() {
  palettes_ = WClrPaletteMgr::Instance().knownPalettes();
  for (const auto& palette : palettes_) GetDlgItem<CComboBox>(paletteList)->AddString(palette.name);
  swatches_.SubclassDlgItem(grid, *this);
  swatches_.setEntries(OpenPalette::standard().content().entries);
  swatches_.onChoose = [this](int place) {
    model_ = placeOfModel(colour_ = swatches_.entries()[place].colour);
    show();
  };
  bindChoice(
      paletteList, [this] { return palette_; },
      [this](int place) {
        swatches_.setEntries(OpenPalette(palettes_[palette_ = place].file).content().entries);
      });
  bindButton(addButton, [this] { addToPalette(); });
}

void ColourPage::addToPalette() {
  const std::filesystem::path& file = palettes_[palette_].file;
  colour::Palette palette = OpenPalette(file).content();
  palette.entries.push_back({colour_, {}});
  if (const Result saved = savePalette(file, palette); !saved) {
    AfxMessageBox(saved.reason(), MB_OK | MB_ICONEXCLAMATION);
    return;
  }
  swatches_.setEntries(std::move(palette.entries));
}

void ColourPage::showRest() {
  for (int i = 0; i < boxes; ++i) {
    const char* name = models[model_].components[i].name;
    showItem(firstLabel + i, name != nullptr);
    showItem(firstBox + i, name != nullptr);
    if (name) SetDlgItemText(firstLabel + i, loadString(name) + ":");
  }
  showItem(tintLabel, colour_.isSpot());
  showItem(tintBox, colour_.isSpot());
  field_.show(colour_);
  const auto& entries = swatches_.entries();
  if (swatches_.chosen() < 0 || entries[swatches_.chosen()].colour != colour_) {
    const auto found = std::ranges::find(entries, colour_, &colour::PaletteEntry::colour);
    swatches_.setChosen(found == entries.end() ? -1 : int(found - entries.begin()));
  }
  enableItem(addButton, swatches_.chosen() < 0 && !palettes_.empty() &&
                            !WClrPaletteMgr::Instance().IsFixedPalette(palettes_[palette_].file));
  GetDlgItem<CStatic>(newSample)->SetBitmap(swatches::ofColour(colour_, sampleSize));
  SetDlgItemText(nameLabel, nameOf(colour_));
}

}  // namespace panels
