#include "module/bitmaps/EffectDialog.h"

#include <cmath>

#include "base/Strings.h"
#include "module/bitmaps/EffectForm.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CSliderCtrl.h"
#include "windows/controls/CStatic.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/Beside.h"

namespace fx = raster::effects;

namespace {

using effectform::controlOf;
using effectform::Part;
using Type = raster::effects::Parameter::Type;

colour::Colour colourOf(std::span<const int> rgb) {
  return colour::Colour::rgb(rgb[0], rgb[1], rgb[2]);
}

}  // namespace

EffectDialog::EffectDialog(fx::Settings settings) : settings(std::move(settings)) {
  auto file = TemporaryFile::create(".ui");
  if (file && replaceFile(file->path(), effectform::drawn(this->settings.effect()))) {
    template_ = std::move(*file);
  }
}

std::filesystem::path EffectDialog::templateFile() const {
  return template_ ? template_->path() : std::filesystem::path();
}

const MessageMap& EffectDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<EffectDialog>(CDialog::GetMessageMap())
                              .command(effectform::reset, &EffectDialog::OnReset)
                              .message(WM_HSCROLL, [](EffectDialog& dialog, WPARAM, LPARAM slider) {
                                dialog.OnSlider(slider);
                              });
  return map;
}

template <class Work>
void EffectDialog::forEach(Work work) const {
  const auto& parameters = settings.effect().parameters;
  for (std::size_t i = 0; i < parameters.size(); ++i) work(parameters[i], i);
}

std::size_t EffectDialog::entry() const {
  std::size_t entry = 0;
  forEach([&](const fx::Parameter& parameter, std::size_t) {
    if (parameter.type == Type::entry) entry = std::size_t(settings.get(parameter)[0]);
  });
  return entry;
}

bool EffectDialog::OnInitDialog() {
  const bool hasEntries = effectform::hasEntries(settings.effect());
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    const double fraction = parameter.fraction;
    const units::Range range{parameter.least / fraction, parameter.most / fraction};
    const NumberFormat format{.range = range,
                              .unit = parameter.fraction > 1 ? Unit::plain : Unit::integer};
    switch (parameter.type) {
      case Type::choice:
      case Type::entry:
        for (int value = parameter.least; value <= parameter.most; ++value) {
          GetDlgItem<CComboBox>(controlOf(i))
              ->AddString(loadString("effect." + std::string(parameter.name) + '.' +
                                     std::to_string(value)));
        }
        break;
      case Type::list:
        if (!hasEntries) {
          for (std::size_t k = 0; k < settings.get(parameter).size(); ++k) {
            GetDlgItem<WNumbox>(controlOf(i, Part::box, k))->Initialize(format, 0);
          }
          break;
        }
        [[fallthrough]];
      case Type::number: {
        GetDlgItem<WNumbox>(controlOf(i))->Initialize(format, 0);
        const int most = parameter.usualMost > 0 ? parameter.usualMost : parameter.most;
        GetDlgItem<CSliderCtrl>(controlOf(i, Part::slider))
            ->SetRange(std::max(parameter.least, parameter.usualMost > 0 ? -most : parameter.least),
                       most);
        break;
      }
      default:
        break;
    }
  });
  show();
  const bool takesFocus = CDialog::OnInitDialog();
  placeBeside(*this, subjectOnScreen);
  if (onChange) onChange(settings);
  return takesFocus;
}

void EffectDialog::show() {
  const bool hasEntries = effectform::hasEntries(settings.effect());
  const std::size_t shown = entry();
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    const std::span<const int> values = settings.get(parameter);
    const int box = controlOf(i);
    const auto number = [&](std::size_t k, int control) {
      GetDlgItem<WNumbox>(control)->SetValue(double(values[k]) / parameter.fraction);
    };
    switch (parameter.type) {
      case Type::flag:
        CheckDlgButton(box, values[0]);
        break;
      case Type::choice:
      case Type::entry:
        GetDlgItem<CComboBox>(box)->SetCurSel(values[0] - parameter.least);
        break;
      case Type::colour:
        GetDlgItem<CStatic>(controlOf(i, Part::sample))
            ->SetBitmap(swatches::ofColour(colourOf(values)));
        break;
      case Type::list:
        if (!hasEntries) {
          for (std::size_t k = 0; k < values.size(); ++k) number(k, controlOf(i, Part::box, k));
          break;
        }
        [[fallthrough]];
      case Type::number: {
        const std::size_t k = std::min(parameter.type == Type::list ? shown : 0, values.size() - 1);
        number(k, box);
        GetDlgItem<CSliderCtrl>(controlOf(i, Part::slider))->SetPos(values[k]);
        break;
      }
    }
  });
}

void EffectDialog::read() {
  const bool hasEntries = effectform::hasEntries(settings.effect());
  const std::size_t shown = entry();
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    const int box = controlOf(i);
    const auto number = [&](std::size_t k, int control) {
      const double value = GetDlgItem<WNumbox>(control)->GetValue() * parameter.fraction;
      settings.set(parameter, k, int(std::lround(value)));
    };
    switch (parameter.type) {
      case Type::flag:
        settings.set(parameter, 0, IsDlgButtonChecked(box) != 0);
        break;
      case Type::choice:
      case Type::entry:
        settings.set(parameter, 0, GetDlgItem<CComboBox>(box)->GetCurSel() + parameter.least);
        break;
      case Type::colour:
        break;
      case Type::list:
        if (!hasEntries) {
          const std::size_t count = settings.get(parameter).size();
          for (std::size_t k = 0; k < count; ++k) number(k, controlOf(i, Part::box, k));
          break;
        }
        [[fallthrough]];
      case Type::number:
        number(parameter.type == Type::list ? shown : 0, box);
        break;
    }
  });
}

/// What was read may belong to another entry now, and sliders follow their boxes.
void EffectDialog::tell() {
  read();
  show();
  if (onChange) onChange(settings);
}

bool EffectDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  const int control = wParam.low();
  const int code = wParam.high();
  bool isChange = code == NBN_CHANGE || code == NBN_STEP || code == CBN_SELENDOK;
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    if (control != controlOf(i) || code != BN_CLICKED) return;
    if (parameter.type == Type::flag) isChange = true;
    if (parameter.type == Type::colour) chooseColour(i);
  });
  if (isChange) tell();
  return CDialog::OnCommand(wParam, lParam);
}

void EffectDialog::OnSlider(LPARAM) {
  const std::size_t shown = entry();
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    const bool isList = parameter.type == Type::list && effectform::hasEntries(settings.effect());
    if (parameter.type != Type::number && !isList) return;
    const int position = GetDlgItem<CSliderCtrl>(controlOf(i, Part::slider))->GetPos();
    const std::size_t k = isList ? shown : 0;
    const int before = settings.get(parameter)[std::min(k, settings.get(parameter).size() - 1)];
    // A slider stands at its end for all values beyond.
    const int most = parameter.usualMost > 0 ? parameter.usualMost : parameter.most;
    if (position == std::min(before, most)) return;
    settings.set(parameter, k, position);
  });
  show();
  if (onChange) onChange(settings);
}

void EffectDialog::OnReset() {
  settings = fx::Settings(settings.effect());
  show();
  if (onChange) onChange(settings);
}

void EffectDialog::chooseColour(std::size_t i) {
  const fx::Parameter& parameter = settings.effect().parameters[i];
  ColourDialog dialog(colourOf(settings.get(parameter)));
  if (dialog.DoModal() != IDOK) return;
  const colour::Rgb rgb = swatches::conversion().rgb(dialog.colour);
  const int parts[] = {rgb.red, rgb.green, rgb.blue};
  for (std::size_t k = 0; k < 3; ++k) settings.set(parameter, k, parts[k]);
  show();
  if (onChange) onChange(settings);
}
