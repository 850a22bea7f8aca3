/*
 * Builds and runs one dialog for whatever parameters an effect has. The constructor writes a form
 * made by effectform to a temporary file, and OnInitDialog then fills its controls, which are
 * found again through the place of each parameter. The settings are the shared state: box, list
 * and flag changes go through read(), while sliders, colours, curves and clicks into the picture
 * write to them directly. show() brings the controls in line with the settings, and onChange
 * passes them on for a preview. Lists with entries show one entry at a time, so entry() decides
 * which values the controls stand for.
 */
#include "module/bitmaps/EffectDialog.h"

#include <cmath>

#include "base/Strings.h"
#include "module/bitmaps/EffectForm.h"
#include "names/commands.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "raster/Builder.h"
#include "raster/effects/Levels.h"
#include "raster/effects/Replace.h"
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

// Needs at least three values, in the order red, green, blue.
colour::Colour colourOf(std::span<const int> rgb) {
  return colour::Colour::rgb(rgb[0], rgb[1], rgb[2]);
}

}  // namespace

// The parameters are moved from before the body runs, so the body must use this->settings and
// image_. The template is taken over only when its text was written; otherwise isDrawn_ holds the
// reason, and the caller has to look at it before running the dialog.
EffectDialog::EffectDialog(fx::Settings settings, raster::ImagePtr image)
    : settings(std::move(settings)), image_(std::move(image)) {
  auto file = TemporaryFile::create(".ui");
  const std::string drawn = effectform::drawn(this->settings.effect(), image_ != nullptr);
  isDrawn_ = file ? replaceFile(file->path(), drawn) : file.result();
  if (isDrawn_) template_ = std::move(*file);
}

std::filesystem::path EffectDialog::templateFile() const {
  return template_ ? template_->path() : std::filesystem::path();
}

int EffectDialog::helpTopic() const {
  return int(cmd::brightnessAndContrast);
}

const MessageMap& EffectDialog::GetMessageMap() const {
  // One map serves all dialogs of this class, hence the handlers get the dialog as an argument
  // instead of capturing it.
  static const auto map = MessageMapOf<EffectDialog>(CDialog::GetMessageMap())
                              .command(effectform::reset, &EffectDialog::OnReset)
                              .message(WM_HSCROLL, [](EffectDialog& dialog, WPARAM, LPARAM slider) {
                                dialog.OnSlider(slider);
                              });
  return map;
}

// The place handed to work is what controlOf turns into control numbers. It must count the same
// parameters in the same order as effectform::drawn does.
template <class Work>
void EffectDialog::forEach(Work work) const {
  const auto& parameters = settings.effect().parameters;
  for (std::size_t i = 0; i < parameters.size(); ++i) work(parameters[i], i);
}

// Gives 0 for an effect without such a parameter, so that its lists and curves are read from their
// beginning.
std::size_t EffectDialog::entry() const {
  std::size_t entry = 0;
  forEach([&](const fx::Parameter& parameter, std::size_t) {
    if (parameter.type == Type::entry) entry = std::size_t(settings.get(parameter)[0]);
  });
  return entry;
}

/// What is looked at only by a few effects: the picture itself, and how often it has each level.
void EffectDialog::initPictures() {
  const fx::Effect& effect = settings.effect();
  // The curve has to be attached first, because the test of curve_ below decides whether a
  // histogram is needed.
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    if (parameter.type != Type::curve) return;
    curve_.SubclassDlgItem(controlOf(i), *this);
    curve_.onChange = [this, i] { readCurve(i); };
  });
  const bool showsLevels = effectform::showsLevels(effect);
  if (image_ && (showsLevels || curve_)) {
    // Counts the levels in the picture that onScreen makes. If that fails the histogram stays
    // empty, and the dialog works on without it.
    const auto small = fx::onScreen(*image_, {swatches::conversion()});
    if (small) {
      histogram_ = raster::histogram(**small, (*small)->area(), swatches::conversion());
    }
  }
  if (!image_) return;
  if (showsLevels) levels_.SubclassDlgItem(effectform::levels, *this);
  if (!effectform::showsPicture(effect)) return;
  picture_.SubclassDlgItem(effectform::picture, *this);
  picture_.setImage(image_, [this](const auto& part) { return withFoundColour(part); });
  // A click sets the centre in per cent, measured at the middle of the pixel. In a picture 200
  // wide, x = 100 gives 201 * 50 / 200 = 50, and x = 99 gives 49. The parameter after the found
  // one takes the vertical share.
  if (const auto centre = effectform::centreOf(effect)) {
    picture_.setMode(panels::PictureView::Mode::mark);
    picture_.onMark = [this, centre = *centre](PixelPoint point) {
      const auto& parameters = settings.effect().parameters;
      settings.set(parameters[centre], 0, (2 * point.x + 1) * 50 / image_->width());
      settings.set(parameters[centre + 1], 0, (2 * point.y + 1) * 50 / image_->height());
      show();
      if (onChange) onChange(settings);
    };
  }
  // Buttons for picking exist only in a form with a picture, which the returns above have made
  // sure of.
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    if (parameter.type == Type::colour)
      GetDlgItem<CButton>(controlOf(i, Part::pick))->SetIcon("color-picker");
  });
}

raster::ImagePtr EffectDialog::withFoundColour(const raster::ImagePtr& part) const {
  const auto* const replacement = settings.as<fx::ColourReplacement>();
  // While a colour is being picked the part is shown unchanged, so that the user clicks on true
  // colours. Effects other than colour replacement get it unchanged as well.
  if (!replacement || picture_.mode() == panels::PictureView::Mode::pick) return part;
  const fx::ColourMatch match{replacement->from, replacement->tolerance, replacement->leavesGreys};
  const auto found = fx::maskOf(*part, match, {swatches::conversion()});
  auto mask = raster::Builder::make(raster::Kind::mask, part->size());
  if (!found || !mask) return part;
  for (int y = 0; y < part->height(); ++y) {
    // Any weight above 0 counts as found and becomes opaque; the rest gets an alpha of 50 out of
    // 255 and looks faded. A weak match therefore stands out as clearly as a full one.
    std::transform((*found)->row(y), (*found)->row(y) + part->width(), mask->row(y),
                   [](int weight) { return std::uint8_t(weight > 0 ? 255 : 50); });
  }
  raster::Properties properties = part->properties();
  properties.alpha = mask->finish();
  return part->with(std::move(properties));
}

bool EffectDialog::OnInitDialog() {
  // Comes before show(), which passes curve, levels and centre to the controls attached here.
  initPictures();
  const bool hasEntries = effectform::hasEntries(settings.effect());
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    // Settings hold whole numbers, and boxes show them divided by the fraction. With a fraction of
    // 10, a least value of -450 is shown as -45, and decimals are allowed; with a fraction of 1
    // the box takes integers.
    const double fraction = parameter.fraction;
    const units::Range range{parameter.least / fraction, parameter.most / fraction};
    const NumberFormat format{.range = range,
                              .unit = parameter.fraction > 1 ? Unit::plain : Unit::integer};
    switch (parameter.type) {
      case Type::choice:
      case Type::entry:
        // Items are added in the order of their values without gaps, because show() and read()
        // convert between item and value by adding or subtracting the least value.
        for (int value = parameter.least; value <= parameter.most; ++value) {
          GetDlgItem<CComboBox>(controlOf(i))
              ->AddString(loadString("effect." + std::string(parameter.name) + '.' +
                                     std::to_string(value)));
        }
        break;
      case Type::list:
        // Without entries each value of the list has a box of its own. With entries the list
        // shares the box and slider of a plain number, hence the fall through.
        if (!hasEntries) {
          for (std::size_t k = 0; k < settings.get(parameter).size(); ++k) {
            GetDlgItem<WNumbox>(controlOf(i, Part::box, k))->Initialize(format, 0);
          }
          break;
        }
        [[fallthrough]];
      case Type::number: {
        GetDlgItem<WNumbox>(controlOf(i))->Initialize(format, 0);
        // A slider may cover less than its box allows. With least -300 and usualMost 100 it runs
        // from -100 to 100; with least 0 it runs from 0 to 100. Without a usualMost it covers the
        // full range.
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
  // Lets the listener show the starting settings before the user has touched anything, which
  // requires onChange to be set before the dialog runs.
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
      case Type::curve:
        showCurve(i);
        break;
      case Type::height:
        break;
      case Type::list:
        if (!hasEntries) {
          for (std::size_t k = 0; k < values.size(); ++k) number(k, controlOf(i, Part::box, k));
          break;
        }
        [[fallthrough]];
      case Type::number: {
        // A list shorter than the number of entries shows its last value for the entries beyond
        // it: entry 3 of a list of three values shows the one at index 2.
        const std::size_t k = std::min(parameter.type == Type::list ? shown : 0, values.size() - 1);
        number(k, box);
        GetDlgItem<CSliderCtrl>(controlOf(i, Part::slider))->SetPos(values[k]);
        break;
      }
    }
  });
  showLevels();
  if (picture_) picture_.lookAgain();
  const auto centre = effectform::centreOf(settings.effect());
  if (!picture_ || !centre) return;
  // Turns per cent back into a pixel. 50 of a length of 200 gives 100, while 100 would give 200,
  // which is outside, and is held at 199.
  const auto share = [&](std::size_t i, int length) {
    return std::min(settings.get(settings.effect().parameters[i])[0] * length / 100, length - 1);
  };
  picture_.setPoint(
      PixelPoint{share(*centre, image_->width()), share(*centre + 1, image_->height())});
}

// Channel 0 stands for all channels together, and channel n for channels[n - 1]. Parameters named
// for the channel of equalising or threshold take precedence over the entry. A channel that the
// histogram lacks falls back to the joint counts, as happens when the histogram is empty. A limit
// of -1 is passed where there is no threshold.
void EffectDialog::showLevels() {
  const fx::Effect& effect = settings.effect();
  std::size_t channel = entry();
  int limit = -1;
  for (const fx::Parameter& parameter : effect.parameters) {
    if (parameter.name == "EqualizeChannel" || parameter.name == "ThresholdChannel") {
      channel = std::size_t(settings.get(parameter)[0]);
    }
    if (parameter.name == "ThresholdLevel") limit = settings.get(parameter)[0];
  }
  const bool isThere = channel > 0 && channel <= histogram_.channels.size();
  const raster::Counts& counts = isThere ? histogram_.channels[channel - 1] : histogram_.all;
  if (levels_) {
    levels_.setHistogram(counts);
    levels_.setLimit(limit);
  }
  if (curve_) curve_.setHistogram(counts);
}

// The parameter at i holds where the handles stand, and the next one holds their heights. Each
// entry owns a run of points slots, so entry 2 begins at 2 * points; a negative position marks an
// unused slot.
void EffectDialog::showCurve(std::size_t i) {
  const auto& parameters = settings.effect().parameters;
  const std::span<const int> from = settings.get(parameters[i]);
  const std::span<const int> to = settings.get(parameters[i + 1]);
  constexpr std::size_t points = fx::ToneCurve::points;
  panels::CurveEditor::Handles shown;
  for (std::size_t k = entry() * points; k < (entry() + 1) * points; ++k) {
    if (from[k] >= 0) shown.push_back({from[k], std::max(to[k], 0)});
  }
  std::ranges::sort(shown, {}, &raster::Duotone::Handle::darkness);
  // Equal handles need no new curve, even after a change of entry, since readCurve() asks for the
  // entry anew.
  if (shown == handles_) return;
  handles_ = std::move(shown);
  const auto levels = [](const panels::CurveEditor::Handles& handles) {
    std::vector<fx::CurvePoint> line;
    for (const auto& handle : handles) line.push_back({handle.darkness, handle.ink});
    return fx::curveThrough(line);
  };
  // The editor gets the address of handles_, the same vector that readCurve() reads when the
  // editor reports a change.
  curve_.setCurve(&handles_, levels, points);
}

// Writes the handles back to the slots of the entry that is seen. Slots left over get -1 in both
// parameters, so that a removed handle doesn't return with the next showCurve().
void EffectDialog::readCurve(std::size_t i) {
  const auto& parameters = settings.effect().parameters;
  const std::size_t first = entry() * fx::ToneCurve::points;
  for (std::size_t k = 0; k < fx::ToneCurve::points; ++k) {
    const bool isThere = k < handles_.size();
    settings.set(parameters[i], first + k, isThere ? handles_[k].darkness : -1);
    settings.set(parameters[i + 1], first + k, isThere ? handles_[k].ink : -1);
  }
  if (onChange) onChange(settings);
}

void EffectDialog::read() {
  const bool hasEntries = effectform::hasEntries(settings.effect());
  // Taken before anything is read, since the loop may change the entry itself. The boxes still
  // hold values of the entry shown until now, and these must not land in the newly chosen one.
  const std::size_t shown = entry();
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    const int box = controlOf(i);
    const auto number = [&](std::size_t k, int control) {
      const double value = GetDlgItem<WNumbox>(control)->GetValue() * parameter.fraction;
      // Rounds, because 0.29 * 100 comes out slightly below 29 and would be cut to 28.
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
      // These are already in the settings: takeColour() and readCurve() write them when they
      // change.
      case Type::colour:
      case Type::curve:
      case Type::height:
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
  // Reading comes first, as show() would overwrite what was just typed. It then fills the boxes
  // for the entry that is chosen now.
  read();
  show();
  if (onChange) onChange(settings);
}

bool EffectDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  const int control = wParam.low();
  const int code = wParam.high();
  bool isChange = code == NBN_CHANGE || code == NBN_STEP || code == CBN_SELENDOK;
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    // Colour buttons don't count as a change here, since takeColour() shows and tells by itself. A
    // flag has no such path and goes through tell().
    if (code != BN_CLICKED) return;
    if (parameter.type == Type::colour && control == controlOf(i, Part::pick)) pickColour(i);
    if (control != controlOf(i)) return;
    if (parameter.type == Type::flag) isChange = true;
    if (parameter.type == Type::colour) chooseColour(i);
  });
  if (isChange) tell();
  return CDialog::OnCommand(wParam, lParam);
}

// The message isn't asked which slider moved; instead each one is compared with its setting.
void EffectDialog::OnSlider(LPARAM) {
  const std::size_t shown = entry();
  forEach([&](const fx::Parameter& parameter, std::size_t i) {
    const bool isList = parameter.type == Type::list && effectform::hasEntries(settings.effect());
    if (parameter.type != Type::number && !isList) return;
    const auto* const slider = GetDlgItem<CSliderCtrl>(controlOf(i, Part::slider));
    const std::size_t k = isList ? shown : 0;
    // With a setting of 250 and a slider that ends at 100, the slider rests at 100 and the 250
    // survives the moves of others. Only when it is drawn to 80, say, does 80 replace it.
    const int before = settings.get(parameter)[std::min(k, settings.get(parameter).size() - 1)];
    // A slider stands at its end for all values beyond.
    if (slider->GetPos() == std::clamp(before, slider->GetRangeMin(), slider->GetRangeMax()))
      return;
    settings.set(parameter, k, slider->GetPos());
  });
  show();
  if (onChange) onChange(settings);
}

void EffectDialog::OnReset() {
  // Returns to the effect's defaults, not to the settings with which the dialog opened.
  settings = fx::Settings(settings.effect());
  show();
  if (onChange) onChange(settings);
}

void EffectDialog::chooseColour(std::size_t i) {
  const fx::Parameter& parameter = settings.effect().parameters[i];
  ColourDialog dialog(colourOf(settings.get(parameter)));
  if (dialog.DoModal() != IDOK) return;
  takeColour(i, dialog.colour);
}

// Both ways to a colour, the colour dialog and a click into the picture, end here. The colour is
// converted to RGB, since the parameter holds three numbers.
void EffectDialog::takeColour(std::size_t i, const colour::Colour& colour) {
  const colour::Rgb rgb = swatches::conversion().rgb(colour);
  const int parts[] = {rgb.red, rgb.green, rgb.blue};
  for (std::size_t k = 0; k < 3; ++k) {
    settings.set(settings.effect().parameters[i], k, parts[k]);
  }
  show();
  if (onChange) onChange(settings);
}

void EffectDialog::pickColour(std::size_t i) {
  using enum panels::PictureView::Mode;
  // The button stays down while a click is awaited, and pressing it again ends the waiting. The
  // others are released, so that just one parameter waits for the colour.
  const bool picks = IsDlgButtonChecked(controlOf(i, Part::pick)) != 0;
  forEach([&](const fx::Parameter& parameter, std::size_t other) {
    if (parameter.type == Type::colour && other != i)
      CheckDlgButton(controlOf(other, Part::pick), false);
  });
  picture_.setMode(picks ? pick : pan);
  // Draws the picture anew, because withFoundColour() leaves out its marking in pick mode.
  picture_.lookAgain();
  picture_.onPick = [this, i](const colour::Colour& colour) {
    CheckDlgButton(controlOf(i, Part::pick), false);
    // Picking has to end before takeColour() shows the picture again, or the replaced colour would
    // stay unmarked.
    picture_.setMode(pan);
    takeColour(i, colour);
  };
}
