// Draws controls of web forms as browsers show them.

#include <algorithm>

#include "module/web/FormField.h"
#include "raster/Convert.h"
#include "surface/DeviceContext.h"
#include "surface/Palette.h"

namespace web {

namespace {

// Text is measured and drawn with this same font, so that sizeOf leaves the right room for it.
// markupOf reckons with the same 13 pixels as letterSize; the two must change together.
const CFont letters{.size = 13};
// The hook and the dot in drawTick are laid out in fixed points for this size and must move along
// with it.
constexpr int tick = 15;
// The scale of placed fields rests on this and on edge: changeFormField divides the height of an
// object by that from sizeOf, so other numbers here would give fields placed earlier another
// scale.
constexpr int lineHeight = 18;
constexpr int edge = 6;
constexpr int arrow = 18;

int widthOf(const std::string& text) {
  // Measuring text takes a context, for which the smallest bitmap will do, as nothing is drawn.
  const CBitmap any(PixelSize{1, 1});
  CDC dc(any);
  dc.SelectObject(letters);
  return dc.GetTextExtent(text).width;
}

int widthOf(int count) {
  // Measured once, at the first call. Mind the overloads: 7 asks for the width of seven zeros, "7"
  // for that of the text.
  static const int usual = widthOf("0");
  return count * usual;
}

/// What the user wrote: "&" is a letter like others.
void write(CDC& dc, const std::string& text, const PixelRect& room, TextFormat format) {
  dc.DrawText(text, room, format | DT_NOPREFIX);
}

void drawTick(CDC& dc, const PixelRect& room, const FormField& field) {
  const surface::Palette& colours = surface::Palette::light;
  const auto selected = dc.select(CPen{PS_SOLID, 1, colours.label},
                                  CBrush(field.isChecked ? colours.highlight : colours.base));
  const PixelRect box = room.grown(-1);
  field.kind == FormKind::radioButton ? dc.Ellipse(box) : dc.RoundRect(box, 2);
  if (!field.isChecked) return;
  if (field.kind == FormKind::radioButton) {
    const auto inside = dc.select(CPen{PS_SOLID, 1, colours.base}, CBrush(colours.base));
    // Taking 5 from each side of the 15 leaves a dot 5 pixels wide.
    dc.Ellipse(room.grown(-5));
    return;
  }
  const auto sign = dc.select(CPen{PS_SOLID, 2, colours.base});
  dc.MoveTo(room.left + 4, room.top + 7);
  dc.LineTo(room.left + 6, room.top + 10);
  dc.LineTo(room.left + 11, room.top + 4);
}

void drawOptions(CDC& dc, PixelRect room, const FormField& field) {
  const surface::Palette& colours = surface::Palette::light;
  PixelRect line{room.left, room.top, room.right, room.top + lineHeight};
  for (const FormField::Option& option : field.options) {
    // A line that would not fit whole is left out. A list of 4 is 78 high, with 74 inside the
    // frame: four lines take 72, a fifth would need 90.
    if (line.bottom > room.bottom) return;
    if (option.isSelected) dc.FillSolidRect(line, colours.selected);
    write(dc, option.label, {line.left + 3, line.top, line.right, line.bottom},
          DT_VCENTER | DT_SINGLELINE);
    line = line.moved(0, lineHeight);
  }
}

void drawMenu(CDC& dc, const PixelRect& room, const FormField& field) {
  // Shows the first selected option, else the first of all, else nothing.
  const auto chosen = std::ranges::find(field.options, true, &FormField::Option::isSelected);
  const std::string shown = chosen != field.options.end() ? chosen->label
                            : field.options.empty()       ? std::string()
                                                          : field.options.front().label;
  write(dc, shown, {room.left + 3, room.top, room.right - arrow, room.bottom},
        DT_VCENTER | DT_SINGLELINE);
  const int x = room.right - arrow / 2, y = (room.top + room.bottom) / 2;
  const auto sign = dc.select(CPen{PS_SOLID, 1, surface::Palette::light.text});
  dc.MoveTo(x - 4, y - 2);
  dc.LineTo(x, y + 2);
  dc.LineTo(x + 4, y - 2);
}

void drawField(CDC& dc, const PixelRect& room, const FormField& field) {
  const surface::Palette& colours = surface::Palette::light;
  dc.SetTextColor(colours.text);
  dc.SetBkMode(TRANSPARENT);
  dc.SelectObject(letters);
  {
    // The braces let the selection end with the frame, before any content is drawn.
    const auto selected = dc.select(CPen{PS_SOLID, 1, colours.label},
                                    CBrush(field.isButton() ? colours.window : colours.base));
    dc.RoundRect(room, 3);
  }
  const PixelRect inside = room.grown(-2);
  if (field.isButton()) {
    write(dc, field.value, inside, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
  } else if (field.kind == FormKind::optionMenu) {
    drawMenu(dc, inside, field);
  } else if (field.kind == FormKind::optionList) {
    drawOptions(dc, inside, field);
  } else if (field.kind == FormKind::textArea) {
    // With the 2 taken before, 3 are gone on each side, together the 6 of edge, which leaves 18
    // for each row.
    write(dc, field.value, inside.grown(-1), DT_WORDBREAK);
  } else {
    // As many signs whatever it is.
    const std::string shown = field.kind == FormKind::password ? "•••••••" : field.value;
    write(dc, shown, {inside.left + 2, inside.top, inside.right, inside.bottom},
          DT_VCENTER | DT_SINGLELINE);
  }
}

}  // namespace

PixelSize sizeOf(const FormField& field) {
  // formFieldOf passes on whatever counts a drawing holds, so they are bounded here before a
  // bitmap is made by them: 5000 letters count as 200, and 0 as 1.
  constexpr int mostLetters = 200, mostLines = 100;
  const auto letterCount = [=](int count) { return std::clamp(count, 1, mostLetters); };
  const int height = lineHeight + edge;
  if (field.isTick()) return {tick, tick};
  if (field.isText()) return {widthOf(letterCount(field.size)) + edge, height};
  if (field.isButton()) return {widthOf(field.value) + 24, height + 2};
  if (field.kind == FormKind::textArea)
    return {widthOf(letterCount(field.columns)) + arrow + edge,
            std::clamp(field.rows, 1, mostLines) * lineHeight + edge};
  // At least as wide as seven zeros, so that a choice without options still has room to show.
  int width = widthOf(7);
  for (const FormField::Option& option : field.options)
    width = std::max(width, widthOf(option.label));
  // A menu is drawn closed, so it is one line high whatever its size says.
  const int lines = field.kind == FormKind::optionList ? std::clamp(field.size, 1, mostLines) : 1;
  return {width + arrow + edge + 4, lines * lineHeight + edge};
}

raster::ImagePtr pictureOf(const FormField& field) {
  constexpr int fineness = 3;
  const PixelSize size = sizeOf(field);
  const CBitmap bitmap(size, fineness);
  const PixelRect room{0, 0, size.width, size.height};
  CDC dc(bitmap);
  dc.FillSolidRect(room, RGB(255, 255, 255));
  field.isTick() ? drawTick(dc, room, field) : drawField(dc, room, field);
  const surface::Surface& drawn = bitmap.picture();
  // The surface holds finer pixels than the size tells: at scale 3 a tick box of 15 has rows of
  // 45, and its 2025 pixels divided by that give 45 rows.
  const int width = int(std::lround(size.width * drawn.scale()));
  raster::Picture picture{width, int(drawn.pixels().size()) / width, {}};
  picture.pixels.assign(drawn.pixels().begin(), drawn.pixels().end());
  const auto image = raster::imageOf(picture);
  return image ? *image : nullptr;
}

}  // namespace web
