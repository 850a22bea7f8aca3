#include "panels/OutlineDialog.h"

#include <cmath>

#include "panels/Swatch.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"

namespace {

using fills::Outline;

enum Control {
  preview = 99,
  widthBox,
  colourList,
  styleList,
  startList,
  endList,
  cornerList,
  capList,
  behindFill,
  growsWithObject,
  swapArrows,
  dotLengthBox,
  nibStretchBox,
  nibAngleBox,
};
constexpr double widest = 10.0 * unitsPerInch;
constexpr PixelSize previewSize{440, 88};

fills::Library& library() {
  return fills::Library::ofProgram();
}

}  // namespace

Outline& OutlineDialog::change(std::uint32_t parts) {
  changes.add(parts);
  return outline;
}

void OutlineDialog::bind() {
  bindNumber(
      widthBox, panels::lengths(unit, 0, widest), [this] { return outline.width; },
      [this](double width) { change(WOutlineFlags::width).width = toUnit(width); });
  bindColour(
      colourList, false, [this] { return outline.colour; },
      [this](const colour::Colour& colour) {
        change(WOutlineFlags::colour).colour = colour;
        outline.colourStyle = 0;
      });
  bindStyle();
  bindArrow(startList, &Outline::startArrow, WOutlineFlags::startArrow);
  bindArrow(endList, &Outline::endArrow, WOutlineFlags::endArrow);
  bindButton(swapArrows, [this] {
    change(WOutlineFlags::startArrow | WOutlineFlags::endArrow).startArrow.swap(outline.endArrow);
  });
  bindShape();
  bindCheck(
      behindFill, [this] { return outline.behindFill; },
      [this](bool on) { change(WOutlineFlags::behindFill).behindFill = on; });
  bindCheck(
      growsWithObject, [this] { return outline.scalesWithObject; },
      [this](bool on) { change(WOutlineFlags::scaleWithObject).scalesWithObject = on; });
}

void OutlineDialog::bindStyle() {
  CComboBox& list = *GetDlgItem<CComboBox>(styleList);
  for (const fills::LineStyle& style : outline_samples::styles()) {
    list.SetItemBitmap(list.AddString(""), outline_samples::of(style));
  }
  bindChoice(
      styleList, [this] { return outline_samples::placeOfStyle(outline); },
      [this](int place) {
        const std::int32_t before = outline.width;
        outline_samples::styles()[place].applyTo(change(outline_samples::partsOfStyle));
        // Several strands need their room.
        if (outline.width != before) changes.add(WOutlineFlags::width);
      });
  bindNumber(
      dotLengthBox, panels::lengths(unit, 0, widest),
      [this] { return outline.dotLength > 0 ? outline.dotLength : outline.width; },
      [this](double length) { change(WOutlineFlags::dotLength).dotLength = toUnit(length); });
}

void OutlineDialog::bindArrow(int id, outline_samples::Arrow end, std::uint32_t part) {
  CComboBox& list = *GetDlgItem<CComboBox>(id);
  for (int number = 0; number <= library().arrowheadCount(); ++number) {
    list.SetItemBitmap(list.AddString(""), outline_samples::of(end, library().arrowhead(number)));
  }
  bindChoice(
      id,
      [this, end] {
        // One that came with a drawing need not stand in the list.
        const int number = library().numberOf(outline.*end);
        return number == 0 && outline.*end ? -1 : number;
      },
      [this, end, part](int number) { change(part).*end = library().arrowhead(number); });
}

void OutlineDialog::bindShape() {
  bindChoice(
      cornerList, {"outline.mitred", "outline.round", "outline.bevelled"},
      [this] { return int(outline.join); },
      [this](int place) { change(WOutlineFlags::join).join = geometry::Join(place); });
  bindChoice(
      capList, {"outline.flat", "outline.round", "outline.square"},
      [this] { return int(outline.cap); },
      [this](int place) { change(WOutlineFlags::caps).cap = geometry::Cap(place); });
  bindNumber(
      nibStretchBox, panels::wholeNumbers(1, 100), [this] { return outline.nibStretch; },
      [this](double percent) {
        change(WOutlineFlags::nibStretch).nibStretch = int(std::lround(percent));
      });
  bindNumber(
      nibAngleBox, panels::degrees(), [this] { return toDegrees(outline.nibAngle); },
      [this](double angle) { change(WOutlineFlags::nibAngle).nibAngle = toAngle(angle); });
}

void OutlineDialog::showRest() {
  enableItem(dotLengthBox, outline.kind != fills::OutlineKind::solid);
  enableItem(nibAngleBox, outline.nibStretch < 100);
  GetDlgItem<CStatic>(preview)->SetBitmap(swatches::ofPen(outline, previewSize));
}

void OutlineDialog::OnOK() {
  unit = GetDlgItem<WNumbox>(widthBox)->format().unit;
  BoundPage::OnOK();
}
