// Fill and outline of the selected objects.

#include "base/Strings.h"
#include "colour/WClrPaletteMgr.h"
#include "document/operations/Properties.h"
#include "fills/Library.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/selection/ObjectDescription.h"
#include "panels/ColourDialog.h"
#include "panels/OutlineSamples.h"
#include "panels/Swatch.h"
#include "tools/base/Creation.h"

namespace {

using fills::Outline;
using framework::Choice;
using framework::ChoiceField;

/// The series of technical pens.
constexpr double millimetres[] = {0.13, 0.18, 0.25, 0.35, 0.5, 0.7, 1, 1.4, 2};

/// Makes a choice anew only when what it shows is another one: pictures take time.
template <class Shown>
class Remembered {
 public:
  template <class Make>
  const Choice& get(const std::shared_ptr<const Shown>& shown, Make&& make) {
    if (shown != shown_) choice_ = make(*shown);
    shown_ = shown;
    return choice_;
  }

 private:
  std::shared_ptr<const Shown> shown_;
  Choice choice_;
};

fills::OutlinePtr sharedOutline() {
  const WVGDoc* document = GetActiveVGDoc();
  const fills::OutlinePtr* outline =
      document ? document->GetSelectionInfo().facts().outline.common() : nullptr;
  return outline ? *outline : nullptr;
}

/// Null where the selected objects differ.
const Outline* commonOutline() {
  return sharedOutline().get();
}

void change(const Outline& outline, WOutlineFlags parts) {
  if (WVGDoc* document = GetActiveVGDoc()) {
    tools::report(LogPenOutline(*document, WOutlineHandle(outline), parts));
  }
}

// Width.

std::string widthText(std::int32_t width) {
  const WVGDoc* document = GetActiveVGDoc();
  const Unit unit =
      document ? document->version().preferences().GetOutlineThicknessUnits() : Unit::millimetre;
  return units::format(width, unit, {.decimals = 2, .padded = true});
}

std::vector<std::int32_t> widths() {
  std::vector<std::int32_t> all{0, Outline::hairline};
  for (const double width : millimetres) all.push_back(toUnit(width * unitsPerMillimetre));
  return all;
}

std::vector<Choice> widthChoices() {
  std::vector<Choice> choices;
  for (const std::int32_t width : widths()) {
    choices.push_back({width == 0                   ? loadString("status.no-outline")
                       : width == Outline::hairline ? loadString("outline.hairline")
                                                    : widthText(width),
                       ""});
  }
  return choices;
}

Choice shownWidth() {
  const Outline* outline = commonOutline();
  if (!outline) return {};
  return {outline->isNone() ? loadString("status.no-outline") : widthText(outline->width), ""};
}

void setWidth(std::int32_t width) {
  if (width == 0) return change(Outline::none(), WOutlineFlags::type);
  const Outline* before = commonOutline();
  const bool appears = before && before->isNone();
  change(Outline(width), WOutlineFlags::width | (appears ? WOutlineFlags::type : 0u));
}

Result typeWidth(const std::string& text) {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {};
  const Unit unit = document->version().preferences().GetOutlineThicknessUnits();
  const auto width = units::parse(text, unit, {}, {0, 10 * unitsPerInch});
  if (!width) return width.result();
  setWidth(toUnit(*width));
  return {};
}

// Style and arrowheads.

Choice pictureOf(const Outline& outline) {
  return {"", "", swatches::ofLineStyle(outline)};
}

std::vector<Choice> choicesOf(const std::vector<CBitmap>& samples) {
  std::vector<Choice> choices;
  for (const CBitmap& sample : samples) choices.push_back({"", "", sample});
  return choices;
}

std::vector<Choice> styleChoices() {
  return choicesOf(outline_samples::ofStyles());
}

Choice shownStyle() {
  const Outline* outline = commonOutline();
  if (!outline || outline->isNone()) return {};
  const int style = fills::Library::ofProgram().styleOf(*outline);
  const std::vector<Choice> choices = styleChoices();
  if (style >= 0 && style < int(choices.size())) return choices[style];
  static Remembered<Outline> remembered;
  return remembered.get(sharedOutline(), &pictureOf);
}

void chooseStyle(std::size_t place) {
  Outline outline;
  fills::Library::ofProgram().standardStyles()[place].applyTo(outline);
  change(outline, WOutlineFlags::type | WOutlineFlags::dashes | WOutlineFlags::dotLength);
}

template <std::shared_ptr<const fills::Arrowhead> Outline::*end>
std::vector<Choice> arrowChoices() {
  return choicesOf(outline_samples::ofArrows(end));
}

template <std::shared_ptr<const fills::Arrowhead> Outline::*end>
Choice shownArrow() {
  const Outline* outline = commonOutline();
  if (!outline || outline->isNone()) return {};
  return arrowChoices<end>()[fills::Library::ofProgram().numberOf(outline->*end)];
}

template <std::shared_ptr<const fills::Arrowhead> Outline::*end, WOutlineFlags::Part part>
void chooseArrow(std::size_t number) {
  Outline outline;
  outline.*end = fills::Library::ofProgram().arrowhead(int(number));
  change(outline, part);
}

// Colours.

std::vector<colour::Colour> paletteColours() {
  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  const PaletteID palette = palettes.GetDefaultPalette();
  std::vector<colour::Colour> colours{colour::Colour()};
  for (int i = 0; i < palettes.GetPaletteSize(palette); ++i) {
    colours.push_back(palettes.GetPaletteColor(palette, i));
  }
  return colours;
}

std::vector<Choice> colourChoices() {
  std::vector<Choice> choices{{loadString("colour.other"), "colours"}};
  for (const colour::Colour& colour : paletteColours()) {
    choices.push_back({colour.isNone() ? loadString(28914) : GetColorStatusText(colour), "",
                       swatches::ofColour(colour)});
  }
  return choices;
}

Choice shownFill() {
  const WVGDoc* document = GetActiveVGDoc();
  const fills::FillPtr* fill =
      document ? document->GetSelectionInfo().facts().fill.common() : nullptr;
  if (!fill) return {};
  static Remembered<fills::Fill> remembered;
  return remembered.get(*fill, [](const fills::Fill& shown) {
    return Choice{describeFill(shown), "", swatches::ofFill(shown)};
  });
}

/// The first choice asks for a colour of the user's own. None when he has thought better of it.
std::optional<colour::Colour> chosenColour(std::size_t place, const colour::Colour& before) {
  if (place > 0) return paletteColours()[place - 1];
  ColourDialog dialog(before);
  return dialog.DoModal() == IDOK ? std::optional(dialog.colour) : std::nullopt;
}

void chooseFill(std::size_t place) {
  WVGDoc* document = GetActiveVGDoc();
  if (!document) return;
  const fills::FillPtr* fill = document->GetSelectionInfo().facts().fill.common();
  const auto* uniform = fill ? (*fill)->as<fills::Uniform>() : nullptr;
  const auto chosen = chosenColour(place, uniform ? uniform->colour : colour::Colour::black());
  if (!chosen) return;
  const colour::Colour& colour = *chosen;
  tools::report(
      LogFill(*document, colour.isNone() ? WFillHandle() : WFillHandle(fills::Fill(colour))));
}

Choice shownColour() {
  const fills::OutlinePtr outline = sharedOutline();
  if (!outline) return {};
  static Remembered<Outline> remembered;
  return remembered.get(outline, [](const Outline& shown) {
    return Choice{shown.isNone() ? loadString(28914) : GetColorStatusText(shown.colour), "",
                  swatches::ofOutline(shown)};
  });
}

void chooseColour(std::size_t place) {
  WVGDoc* document = GetActiveVGDoc();
  const Outline* outline = commonOutline();
  const auto chosen = chosenColour(place, outline ? outline->colour : colour::Colour::black());
  if (document && chosen) tools::report(LogOutline(*document, *chosen));
}

// Kind of fill.

constexpr fills::FillKind kinds[] = {
    fills::FillKind::none,       fills::FillKind::uniform, fills::FillKind::fountain,
    fills::FillKind::dotPattern, fills::FillKind::texture, fills::FillKind::hatch,
};

std::string nameOf(fills::FillKind kind) {
  if (kind == fills::FillKind::uniform) return loadString("fill.uniform");
  return describeFill(fills::defaultFill(kind));
}

std::vector<Choice> kindChoices() {
  std::vector<Choice> choices;
  for (const fills::FillKind kind : kinds) {
    choices.push_back({nameOf(kind), "", swatches::ofFill(fills::defaultFill(kind))});
  }
  return choices;
}

Choice shownKind() {
  const WVGDoc* document = GetActiveVGDoc();
  const fills::FillPtr* fill =
      document ? document->GetSelectionInfo().facts().fill.common() : nullptr;
  return {fill ? nameOf((*fill)->kind()) : "", ""};
}

void chooseKind(std::size_t place) {
  if (WVGDoc* document = GetActiveVGDoc()) {
    tools::report(LogFill(*document, WFillHandle(fills::defaultFill(kinds[place]))));
  }
}

}  // namespace

void registerOutlineFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(36910, {ChoiceField{{"", "line-width"},
                                           96,
                                           &widthChoices,
                                           &shownWidth,
                                           [](std::size_t place) { setWidth(widths()[place]); },
                                           &typeWidth}});
  frame.registerFields(36911, {ChoiceField{{}, 92, &styleChoices, &shownStyle, &chooseStyle}});
  frame.registerFields(
      36912, {ChoiceField{{},
                          92,
                          &arrowChoices<&Outline::startArrow>,
                          &shownArrow<&Outline::startArrow>,
                          &chooseArrow<&Outline::startArrow, WOutlineFlags::startArrow>}});
  frame.registerFields(36913,
                       {ChoiceField{{},
                                    92,
                                    &arrowChoices<&Outline::endArrow>,
                                    &shownArrow<&Outline::endArrow>,
                                    &chooseArrow<&Outline::endArrow, WOutlineFlags::endArrow>}});
  frame.registerFields(36914, {ChoiceField{{}, 120, &kindChoices, &shownKind, &chooseKind}});
  frame.registerFields(35659,
                       {ChoiceField{{"", "fill"}, 110, &colourChoices, &shownFill, &chooseFill}});
  frame.registerFields(
      35660, {ChoiceField{{"", "outline"}, 110, &colourChoices, &shownColour, &chooseColour}});
}
