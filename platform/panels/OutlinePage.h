// All about the pen that objects are drawn with, for dialogs and panels. What draws them has the
// controls of dialogs/Outline.ui under the same numbers.
#pragma once

#include "base/Units.h"
#include "fills/WOutlineFlags.h"
#include "names/dialogs/Outline.h"
#include "panels/BoundPage.h"
#include "panels/OutlineSamples.h"

class OutlinePage : public panels::BoundPage {
 public:
  OutlinePage(int layout, fills::Outline outline, Unit unit, PixelSize previewSize)
      : BoundPage(layout), outline(std::move(outline)), unit(unit), previewSize_(previewSize) {}

  fills::Outline outline;
  /// In which widths are shown; the user may choose another.
  Unit unit;
  /// For widths in pixels.
  Resolution resolution{};
  /// What the user has set.
  WOutlineFlags changes;

 protected:
  void bind() override;
  void showRest() override;
  /// False when what stands there is no pattern: the user is told.
  bool checkDashes();
  void showIn(Unit unit);

 private:
  /// The outline, to change these parts of it.
  fills::Outline& change(std::uint32_t parts);
  void choosePen();
  void bindStyle();
  void listStyles();
  void bindDashes();
  void listArrowheads();
  /// The number of one of the two that the user has made; 0 for none.
  int ownArrowhead() const;
  void bindArrow(int id, outline_samples::Arrow end, std::uint32_t part);
  void bindShape();

  const PixelSize previewSize_;
  /// What stands in the field for dashes is no pattern.
  bool hasBadDashes_ = false;
};
