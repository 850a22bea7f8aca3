#include "panels/ColourDialog.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Strings.h"
#include "colour/Conversion.h"
#include "panels/Swatch.h"
#include "panels/ColourNames.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"
#include "windows/controls/WNumbox.h"

namespace {

using colour::Colour;
using colour::Model;

constexpr int modelList = 100;
constexpr int nameLabel = 101;
constexpr int sample = 102;
constexpr int firstLabel = 110;
constexpr int firstBox = 120;
constexpr int boxes = 4;

struct Component {
  const char* name = nullptr;
  int highest = 0;
};

struct ModelOfDialog {
  Model model;
  const char* name;
  std::array<Component, boxes> components;
};

const ModelOfDialog models[] = {
    {Model::cmyk,
     "colour.model-cmyk",
     {{{"colour.cyan", 100},
       {"colour.magenta", 100},
       {"colour.yellow", 100},
       {"colour.black", 100}}}},
    {Model::rgb,
     "colour.model-rgb",
     {{{"colour.red", 255}, {"colour.green", 255}, {"colour.blue", 255}}}},
    {Model::hsb,
     "colour.model-hsb",
     {{{"colour.hue", 360}, {"colour.saturation", 255}, {"colour.brightness", 255}}}},
    {Model::grey, "colour.model-grey", {{{"colour.brightness", 255}}}},
};

const ModelOfDialog& modelOf(const Colour& colour) {
  return *std::ranges::find(models, colour.model(), &ModelOfDialog::model);
}

}  // namespace

ColourDialog::ColourDialog(const Colour& before) : CDialog(9104), colour(before) {
  const bool isOffered = std::ranges::count(models, colour.model(), &ModelOfDialog::model) > 0;
  if (!isOffered) colour = colour::Conversion::plain()->convert(colour, Model::rgb);
  if (colour.isNone()) colour = Colour::black();
}

const MessageMap& ColourDialog::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<ColourDialog> made(CDialog::GetMessageMap());
    made.control(CBN_SELENDOK, modelList, &ColourDialog::OnModel);
    for (int i = 0; i < boxes; ++i) {
      made.control(NBN_CHANGE, firstBox + i, &ColourDialog::OnComponent);
      made.control(NBN_STEP, firstBox + i, &ColourDialog::OnComponent);
    }
    return made;
  }();
  return map;
}

bool ColourDialog::OnInitDialog() {
  auto& list = *GetDlgItem<CComboBox>(modelList);
  for (const ModelOfDialog& each : models) list.AddString(loadString(each.name));
  list.SetCurSel(int(&modelOf(colour) - models));
  showComponents();
  return CDialog::OnInitDialog();
}

void ColourDialog::showComponents() {
  const ModelOfDialog& model = modelOf(colour);
  for (int i = 0; i < boxes; ++i) {
    const Component& component = model.components[i];
    showItem(firstLabel + i, component.name != nullptr);
    showItem(firstBox + i, component.name != nullptr);
    if (!component.name) continue;
    SetDlgItemText(firstLabel + i, loadString(component.name));
    GetDlgItem<WNumbox>(firstBox + i)
        ->Initialize({.range = {0, double(component.highest)}, .unit = Unit::integer}, colour[i]);
  }
  showSample();
}

void ColourDialog::showSample() {
  GetDlgItem<CStatic>(sample)->SetBitmap(swatches::ofColour(colour, {64, 32}));
  SetDlgItemText(nameLabel, panels::nameOf(colour));
}

void ColourDialog::OnModel() {
  const int chosen = GetDlgItem<CComboBox>(modelList)->GetCurSel();
  if (chosen < 0) return;
  colour = colour::Conversion::plain()->convert(colour, models[chosen].model);
  showComponents();
}

void ColourDialog::OnComponent() {
  const ModelOfDialog& model = modelOf(colour);
  for (int i = 0; i < boxes; ++i) {
    if (!model.components[i].name) continue;
    colour = colour.with(i, int(std::lround(GetDlgItem<WNumbox>(firstBox + i)->GetValue())));
  }
  showSample();
}
