/*
 * Edits one colour through several views at once: component boxes, hex text, colour field, ink
 * settings and palettes. They all read colour_, and model_ says in which model the components
 * appear. Bound controls change these two and leave the showing to BoundPage; the colour field and
 * the swatches report outside it and call show() themselves. before_ keeps the colour to compare
 * with.
 */
#include "panels/ColourPage.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "application/CZozivorApp.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/Black.h"
#include "colour/WAppColorInfo.h"
#include "names/dialogs/ColourPage.h"
#include "names/texts/panels.h"
#include "names/texts/status.h"
#include "panels/ColourNames.h"
#include "panels/Palettes.h"
#include "panels/ScreenDialog.h"
#include "panels/Swatch.h"
#include "windows/Report.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"

namespace panels {

namespace {

using colour::Colour;
using colour::Model;

using enum dialogs::ColourPage::Control;
constexpr int boxes = 4;
constexpr PixelSize sampleSize{66, 48};

struct Component {
  TextId name;
  // 0 stands for a component that the model lacks: showRest() hides its label and box.
  int highest = 0;
  int lowest = 0;
};

struct ShownModel {
  Model model;
  TextId name;
  std::array<Component, boxes> components;
};

// The order is that of the entries in the model list, and model_ is a place in it. RGB must stay
// first, as place 0 is what other code falls back on.
constexpr ShownModel models[] = {
    {Model::rgb,
     texts::colourModelRgb,
     {{{texts::colourRed, 255}, {texts::colourGreen, 255}, {texts::colourBlue, 255}}}},
    {Model::cmyk,
     texts::colourModelCmyk,
     {{{texts::colourCyan, 100},
       {texts::colourMagenta, 100},
       {texts::colourYellow, 100},
       {texts::colourBlack, 100}}}},
    {Model::hsb,
     texts::colourModelHsb,
     {{{texts::colourHue, 360}, {texts::colourSaturation, 255}, {texts::colourBrightness, 255}}}},
    {Model::lab,
     texts::colourModelLab,
     {{{texts::colourLightness, 100}, {texts::colourA, 127, -128}, {texts::colourB, 127, -128}}}},
    {Model::grey, texts::colourModelGrey, {{{texts::colourBrightness, 255}}}},
};

/// Colours of other models are shown as inks when they are printed, else as lights.
int placeOfModel(const Colour& colour) {
  // An ink goes by the model of its look; a spot colour without an ink to ask counts as CMYK.
  if (colour.ink()) return placeOfModel(colour.ink()->look);
  const Model model = colour.isCmyk() || colour.isSpot() ? Model::cmyk : colour.model();
  const auto found = std::ranges::find(models, model, &ShownModel::model);
  return found == std::end(models) ? 0 : int(found - models);
}

std::string hexOf(const Colour& colour) {
  const colour::Rgb rgb = swatches::conversion().rgb(colour);
  // Room for the #, six digits and the closing zero.
  char text[8];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", rgb.red, rgb.green, rgb.blue);
  return text;
}

std::optional<Colour> fromHex(std::string_view text) {
  text = trimmed(text);
  if (text.starts_with('#')) text.remove_prefix(1);
  unsigned value = 0;
  const char* const end = text.data() + text.size();
  // All six characters must be hex digits: "#FF8000" gives 255, 128 and 0, while "12345G" stops
  // early and gives nothing, as does a short form of three digits.
  if (text.size() != 6 || std::from_chars(text.data(), end, value, 16).ptr != end) return {};
  return Colour::rgb(value >> 16, value >> 8 & 0xFF, value & 0xFF);
}

const WAppColorInfo& colourInfo() {
  return DRAWGetAppInterface()->GetAppColorInfo();
}

}  // namespace

ColourPage::ColourPage(const Colour& before, std::optional<fills::Screen> screen)
    : ColourPage(dialogs::colourPage, before, screen) {}

// No colour at all starts as black, while before_ still remembers that there was none. model_ is
// worked out from colour_, which therefore has to be declared ahead of it.
ColourPage::ColourPage(int layout, const Colour& before, std::optional<fills::Screen> screen)
    : BoundPage(layout, loadString(texts::fillUniform)),
      before_(before),
      colour_(before.isNone() ? Colour::black() : before),
      screen_(screen),
      model_(placeOfModel(colour_)) {}

Colour ColourPage::components() const {
  const Model model = models[model_].model;
  const Colour& look = colour_.ink() ? colour_.ink()->look : colour_;
  // A look already in the shown model is passed on as it is, so that merely showing it costs no
  // rounding.
  return look.model() == model ? look : inModel(look, model, swatches::conversion());
}

void ColourPage::setLook(const Colour& look) {
  const colour::Ink* own = colour_.model() == Model::ink ? colour_.ink() : nullptr;
  // Inks of one name come onto one plate: until it gets a name, each goes by its look.
  const bool isNamed = own && own->name != componentsOf(own->look);
  colour_ =
      own ? Colour::ofInk(isNamed ? own->name : componentsOf(look), look, colour_.tint()) : look;
}

void ColourPage::chooseLook(const Colour& look) {
  const colour::Ink *const ink = colour_.ink(), *const known = before_.ink();
  // While the ink still has the name it came with, a newly picked look replaces it by a plain
  // colour, because the known ink is not to be redefined. With definesInk, or under a new name,
  // the ink stays and takes the look.
  if (ink && known && ink->name == known->name && !definesInk)
    colour_ = look;
  else
    setLook(look);
}

void ColourPage::take(const Colour& colour) {
  colour_ = colour;
  model_ = placeOfModel(colour);
}

void ColourPage::setColour(const Colour& colour) {
  before_ = colour;
  GetDlgItem<CStatic>(oldSample)->SetBitmap(swatches::ofColour(before_, sampleSize));
  // No colour changes only the old sample; the one being edited stays.
  if (!colour.isNone()) take(colour);
  show();
}

void ColourPage::bind() {
  field_.SubclassDlgItem(field, *this);
  field_.onChange = [this](const Colour& pointed) {
    // Grey has no place for what was pointed at.
    if (models[model_].model == Model::grey) model_ = 0;
    chooseLook(swatches::conversion().convert(pointed, models[model_].model));
    show();
  };
  for (const ShownModel& each : models) {
    GetDlgItem<CComboBox>(modelList)->AddString(loadString(each.name));
  }
  bindChoice(
      modelList, [this] { return model_; },
      [this](int place) {
        // Has to come first, since components() converts to the model that model_ names.
        model_ = place;
        setLook(components());
      });
  for (int component = 0; component < boxes; ++component) bindComponent(component);
  bindInk();
  bindButton(printableButton, [this] { colour_ = colourInfo().printable(colour_); });
  bindText(
      hexField, [this] { return hexOf(colour_.withTint(100)); },
      [this](const std::string& text) {
        const std::optional<Colour> typed = fromHex(text);
        // Half-typed text such as "#FF80" changes nothing; on leaving the field the text of the
        // present colour returns.
        if (!typed) return;
        chooseLook(*typed);
        model_ = placeOfModel(colour_);
      });
  bindPalettes();
  GetDlgItem<CStatic>(oldSample)->SetBitmap(swatches::ofColour(before_, sampleSize));
}

void ColourPage::bindComponent(int component) {
  // The ids of the boxes, and of their labels, must follow one another without a gap.
  const int box = firstBox + component;
  bindNumber(
      box, {},
      [this, component, box] {
        const Component& shown = models[model_].components[component];
        // The limits change with the model, so they are set at each showing, before the value goes
        // into the box: from RGB to Lab the second box turns from 0 to 255 into -128 to 127.
        GetDlgItem<WNumbox>(box)->SetFormat(wholeNumbers(shown.lowest, shown.highest));
        return components()[component];
      },
      [this, component](double value) {
        // A colour mixed by hand no longer belongs to the palette it was taken from.
        setLook(components().with(component, int(std::lround(value))).inPalette(colour::noPalette));
      });
}

void ColourPage::bindInk() {
  bindCheck(
      ownInk, [this] { return colour_.isSpot(); },
      [this](bool on) {
        // A new ink is called after its components, which setLook() recognises as still unnamed.
        // Switching off converts to a plain colour in the shown model.
        colour_ = on ? Colour::ofInk(componentsOf(colour_), colour_)
                     : swatches::conversion().convert(colour_, models[model_].model);
      });
  bindText(
      inkName, [this] { return colour_.ink() ? colour_.ink()->name : ""; },
      [this](const std::string& name) {
        if (trimmed(name).empty()) return;
        colour_ = Colour::ofInk(trimmed(name), components(), colour_.tint());
      });
  bindPercent(
      tintBox, 0, 100, [this] { return colour_.tint(); },
      [this](int tint) { colour_ = colour_.withTint(tint); });
  // screen_ may be empty; showRest() shows this button only when it is not.
  bindButton(screenButton, [this] { askForScreen(*screen_, colour_); });
}

void ColourPage::bindPalettes() {
  palettes_.attach(*this, grid, *GetDlgItem<CComboBox>(paletteList));
  // This copies the function, so onDone must be set before the page is created.
  palettes_.swatches.onOpen = onDone;
  palettes_.swatches.onChoose = [this](int place) {
    take(palettes_.swatches.entries()[place].colour);
    show();
  };
  palettes_.swatches.onRelease = [this] { show(); };
  bindChoice(
      paletteList, [this] { return palettes_.place(); },
      [this](int place) { palettes_.showPalette(place); });
  bindButton(addButton, [this] { addToPalette(); });
}

void ColourPage::addToPalette() {
  // Starts from the palette's content as it is now, and shows the palette again only if saving
  // succeeded.
  colour::Palette palette = OpenPalette(palettes_.file()).content();
  palette.entries.push_back({colour_, {}});
  if (succeeds(savePalette(palettes_.file(), palette))) palettes_.showPalette(palettes_.place());
}

// Runs inside show() with its flag up, so that texts set here do not come back as input.
void ColourPage::showRest() {
  for (int i = 0; i < boxes; ++i) {
    const Component& component = models[model_].components[i];
    showItem(firstLabel + i, component.highest > 0);
    showItem(firstBox + i, component.highest > 0);
    if (component.highest > 0) {
      SetDlgItemText(firstLabel + i, loadString(component.name) + ":");
    }
  }
  for (const int id : {inkNameLabel, inkName, tintLabel, tintBox}) enableItem(id, colour_.isSpot());
  showItem(screenButton, screen_ && colour_.isSpot());
  for (const int id : {unprintableNote, printableButton}) {
    showItem(id, !colourInfo().isPrintable(colour_));
  }
  field_.show(colour_.withTint(100));
  palettes_.mark(colour_);
  // Adding is offered only while no swatch is chosen and the palette is not a fixed one.
  enableItem(addButton, palettes_.swatches.chosen() < 0 &&
                            !WClrPaletteMgr::Instance().IsFixedPalette(palettes_.file()));
  GetDlgItem<CStatic>(newSample)->SetBitmap(swatches::ofColour(colour_, sampleSize));
  SetDlgItemText(nameLabel, nameOf(colour_));
}

}  // namespace panels
