// The fill, and the colour of the outline.

#include "base/Strings.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/frame/fields/Remembered.h"
#include "module/selection/ObjectDescription.h"
#include "panels/ColourNames.h"
#include "panels/Palettes.h"
#include "panels/Swatch.h"
#include "windows/CWinApp.h"

namespace {

using fills::FillKind;
using framework::Choice;
using framework::ChoiceField;

constexpr UINT fillDialog = 37100;
constexpr UINT outlineColourDialog = 37108;
constexpr int listWidth = 112;

std::vector<colour::Colour> paletteColours() {
  std::vector<colour::Colour> colours(1);
  for (const colour::PaletteEntry& entry : panels::OpenPalette::standard().content().entries) {
    colours.push_back(entry.colour);
  }
  return colours;
}

/// Its first entry opens a dialog.
ChoiceField colourField(const char* icon, const char* other, UINT dialog, Choice (*shown)(),
                        void (WTBItemsMgr::*apply)(const colour::Colour&) const) {
  const auto choices = [other] {
    std::vector<Choice> all{{loadString(other), "colours"}};
    for (const colour::Colour& colour : paletteColours()) {
      all.push_back({panels::nameOf(colour), "", swatches::ofColour(colour)});
    }
    return all;
  };
  const auto choose = [dialog, apply](std::size_t place) {
    if (place == 0) return AfxGetMainWnd()->PostMessage(WM_COMMAND, dialog);
    (WTBItemsMgr().*apply)(paletteColours()[place - 1]);
  };
  return {{"", icon}, listWidth, choices, shown, choose};
}

Choice shownFill() {
  const fills::FillPtr fill = WTBItemsMgr().fill();
  if (!fill) return {};
  static Remembered<fills::Fill> remembered;
  return remembered.get(fill, [](const fills::Fill& shown) {
    return Choice{shown.isNone() ? panels::nameOf({}) : describeFill(shown), "",
                  swatches::ofFill(shown)};
  });
}

Choice shownOutlineColour() {
  const fills::OutlinePtr outline = WTBItemsMgr().outline();
  if (!outline) return {};
  static Remembered<fills::Outline> remembered;
  return remembered.get(outline, [](const fills::Outline& shown) {
    return Choice{panels::nameOf(shown.isNone() ? colour::Colour() : shown.colour), "",
                  swatches::ofOutline(shown)};
  });
}

// Kind of fill.

constexpr FillKind kinds[] = {FillKind::none,  FillKind::uniform,    FillKind::fountain,
                              FillKind::hatch, FillKind::dotPattern, FillKind::texture};

std::string nameOf(FillKind kind) {
  if (kind == FillKind::uniform) return loadString("fill.uniform");
  return describeFill(fills::defaultFill(kind));
}

ChoiceField kindField() {
  const auto choices = [] {
    std::vector<Choice> all;
    for (const FillKind kind : kinds) {
      all.push_back({nameOf(kind), "", swatches::ofFill(fills::defaultFill(kind))});
    }
    return all;
  };
  const auto shown = [] {
    const fills::FillPtr fill = WTBItemsMgr().fill();
    return Choice{fill ? nameOf(fill->kind()) : "", ""};
  };
  const auto choose = [](std::size_t place) {
    const WTBItemsMgr items;
    if (items.fill() && items.fill()->kind() == kinds[place]) return;
    items.applyFill(fills::defaultFill(kinds[place]));
  };
  return {{}, 120, choices, shown, choose};
}

}  // namespace

void registerColourFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(36914, {kindField()});
  frame.registerFields(35659, {colourField("fill", "fill.other", fillDialog, &shownFill,
                                           &WTBItemsMgr::applyFillColour)});
  frame.registerFields(35660, {colourField("outline", "colour.other", outlineColourDialog,
                                           &shownOutlineColour, &WTBItemsMgr::applyOutlineColour)});
}
