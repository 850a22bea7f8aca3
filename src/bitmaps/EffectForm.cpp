/*
 * Writes the form of an effect's dialog as the XML of a Qt Designer file, put together from
 * strings. drawn() goes through the parameters, lets field() choose the controls for each, and
 * wraps the rows with pictures above and buttons below. The small helpers nest inside one another,
 * each returning a complete element. EffectDialog asks the same questions about entries, levels
 * and centre as this code, so that it only reaches for controls that were drawn.
 */
#include "module/bitmaps/EffectForm.h"

#include <algorithm>

namespace effectform {

namespace {

using raster::effects::Effect;
using raster::effects::Parameter;
using Type = Parameter::Type;

// Nothing is escaped, so attributes and content must already be valid XML. A space comes before
// the attributes only if there are any.
std::string element(const char* name, const std::string& attributes, const std::string& content) {
  return '<' + std::string(name) + (attributes.empty() ? "" : ' ' + attributes) + '>' + content +
         "</" + name + '>';
}

std::string property(const char* name, const std::string& value) {
  return element("property", "name=\"" + std::string(name) + '"', value);
}

// Captions are written as ids with the prefix "effect.", the same scheme that the dialog uses for
// the items of its combo boxes.
std::string text(const char* name, std::string_view id) {
  return property(name, "<string id=\"effect." + std::string(id) + "\"/>");
}

// The control number appears twice: in the name, to which the buddy of a label refers, and in the
// property controlId.
std::string widget(const char* kind, int control, const std::string& properties = {}) {
  return element(
      "widget", "class=\"" + std::string(kind) + "\" name=\"c" + std::to_string(control) + '"',
      property("controlId", element("number", {}, std::to_string(control))) + properties);
}

/// Enter is for OK alone.
std::string button(int control, std::string_view caption) {
  // In a QDialog push buttons are autoDefault unless told otherwise, and Enter would then press
  // the one that has the focus.
  return widget("QPushButton", control,
                text("text", caption) + property("autoDefault", "<bool>false</bool>"));
}

std::string cell(int row, int column, const std::string& content) {
  return element("item",
                 "row=\"" + std::to_string(row) + "\" column=\"" + std::to_string(column) + '"',
                 content);
}

std::string inLine(std::initializer_list<std::string> widgets) {
  std::string items;
  for (const std::string& each : widgets) items += element("item", {}, each);
  return element("layout", "class=\"QHBoxLayout\"", items);
}

/// A square of weights, or a row of as many boxes as there are.
std::string grid(std::size_t parameter, std::size_t count) {
  // Exactly 25 values form a square of five by five, where value 7 stands in row 1, column 2. Any
  // other count makes a single row, and a count of 0 never reaches the division.
  constexpr std::size_t square = 25;
  const std::size_t columns = count == square ? 5 : count;
  std::string cells;
  for (std::size_t i = 0; i < count; ++i) {
    cells += cell(int(i / columns), int(i % columns),
                  widget("NumericBox", controlOf(parameter, Part::box, i)));
  }
  return element("layout", "class=\"QGridLayout\"", cells);
}

// The least size keeps room for what is drawn there, since the form gives the canvas no content
// that could claim it.
std::string canvas(int control, PixelSize least) {
  return widget(
      "Canvas", control,
      property("minimumSize", "<size><width>" + std::to_string(least.width) + "</width><height>" +
                                  std::to_string(least.height) + "</height></size>"));
}

std::string field(const Effect& effect, std::size_t i, bool hasPicture) {
  const Parameter& parameter = effect.parameters[i];
  const int box = controlOf(i);
  // Built ahead of the choice because two kinds share it: plain numbers, and lists of which one
  // entry is seen at a time.
  const std::string number = inLine(
      {widget("QSlider", controlOf(i, Part::slider),
              property("orientation", "<enum>Qt::Horizontal</enum>") +
                  property("minimumSize", "<size><width>180</width><height>0</height></size>")),
       widget("NumericBox", box)});
  switch (parameter.type) {
    case Type::flag:
      return widget("QCheckBox", box, text("text", parameter.name));
    case Type::choice:
    case Type::entry:
      return widget("QComboBox", box);
    case Type::colour: {
      const std::string sample = widget("QLabel", controlOf(i, Part::sample));
      // Without a picture there is nothing to click into, so only the sample and the button for
      // the colour dialog remain.
      if (!hasPicture) return inLine({sample, button(box, "pick-colour")});
      return inLine({sample, button(box, "pick-colour"),
                     widget("QToolButton", controlOf(i, Part::pick),
                            property("checkable", "<bool>true</bool>") +
                                text("toolTip", "pick-from-picture"))});
    }
    case Type::curve:
      return canvas(box, {256, 256});
    case Type::list:
      if (!hasEntries(effect)) {
        // The defaults are copied, and in() works on the copy; they serve only to learn how many
        // values the list has.
        std::any defaults = effect.defaults;
        return grid(i, parameter.in(defaults).size());
      }
      return number;
    default:
      return number;
  }
}

}  // namespace

// Decides how lists are drawn: with an entry parameter one box and slider serve the chosen entry,
// without one each value has its box. Drawing, showing and reading all have to follow this same
// answer.
bool hasEntries(const Effect& effect) {
  return std::ranges::count(effect.parameters, Type::entry, &Parameter::type) > 0;
}

// Effects with a curve aren't named here, as the dialog puts the histogram behind the curve
// itself.
bool showsLevels(const Effect& effect) {
  return effect.name == "LevelsEffect" || effect.name == "EqualizeEffect" ||
         effect.name == "ThresholdEffect";
}

// Gives the place of the horizontal centre. Callers take the parameter right after it as the
// vertical one, so the two must stay neighbours in that order.
std::optional<std::size_t> centreOf(const Effect& effect) {
  const auto found = std::ranges::find_if(effect.parameters, [](const Parameter& parameter) {
    return parameter.name.ends_with("CenterX");
  });
  if (found == effect.parameters.end()) return {};
  return std::size_t(found - effect.parameters.begin());
}

// Either a centre to mark or a colour to pick is reason enough for showing the picture.
bool showsPicture(const Effect& effect) {
  return centreOf(effect) || std::ranges::count(effect.parameters, Type::colour, &Parameter::type);
}

std::string drawn(const Effect& effect, bool hasPicture) {
  std::string pictures;
  if (hasPicture && showsPicture(effect)) {
    pictures += element("item", {}, canvas(picture, {320, 220}));
  }
  if (hasPicture && showsLevels(effect))
    pictures += element("item", {}, canvas(levels, {264, 100}));
  std::string rows;
  for (std::size_t i = 0; i < effect.parameters.size(); ++i) {
    const Parameter& parameter = effect.parameters[i];
    // Heights belong to the curve before them and are edited in its canvas. Their row number is
    // left out, not reused, so that the other rows still match their parameters.
    if (parameter.type == Type::height) continue;
    // A check box carries its own caption, so it gets no label.
    if (parameter.type != Type::flag) {
      rows += cell(int(i), 0,
                   element("widget", "class=\"QLabel\" name=\"l" + std::to_string(i) + '"',
                           text("text", parameter.name) +
                               property("buddy", element("cstring", {},
                                                         'c' + std::to_string(controlOf(i))))));
    }
    rows += cell(int(i), 1, field(effect, i, hasPicture));
  }
  // Reset stands apart from the standard buttons, since it leaves the dialog open.
  const std::string buttons = element(
      "layout", "class=\"QHBoxLayout\"",
      element("item", "alignment=\"Qt::AlignBottom\"", button(reset, "reset")) +
          element("item", {},
                  element("widget", "class=\"QDialogButtonBox\" name=\"buttons\"",
                          property("standardButtons",
                                   "<set>QDialogButtonBox::Cancel|QDialogButtonBox::Ok</set>"))));
  // The attribute idbasedtr says that the strings are looked up by their ids, without which text()
  // would give no captions.
  return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n" +
         element("ui", "version=\"4.0\" idbasedtr=\"true\"",
                 element("widget", "class=\"QDialog\" name=\"Effect\"",
                         text("windowTitle", effect.name) +
                             element("layout", "class=\"QVBoxLayout\"",
                                     pictures +
                                         element("item", {},
                                                 element("layout", "class=\"QFormLayout\"",
                                                         property("fieldGrowthPolicy",
                                                                  "<enum>QFormLayout::"
                                                                  "AllNonFixedFieldsGrow</enum>") +
                                                             rows)) +
                                         element("item", {}, buttons))));
}

}  // namespace effectform
