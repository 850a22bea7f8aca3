// All about the pen that objects are drawn with.
#pragma once

#include "base/Units.h"
#include "fills/WOutlineFlags.h"
#include "names/dialogs/Outline.h"
#include "panels/BoundPage.h"
#include "panels/OutlineSamples.h"

class OutlineDialog : public panels::BoundPage {
 public:
  OutlineDialog(fills::Outline outline, Unit unit)
      : BoundPage(dialogs::outline), outline(std::move(outline)), unit(unit) {}

  fills::Outline outline;
  /// In which widths are shown; the user may choose another.
  Unit unit;
  /// What the user has set.
  WOutlineFlags changes;
  /// The part of the screen that shows it, which the dialog leaves free.
  PixelRect subjectOnScreen;

 protected:
  bool OnInitDialog() override;
  void bind() override;
  void showRest() override;
  void OnOK() override;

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

  /// What stands in the field for dashes is no pattern.
  bool hasBadDashes_ = false;
};
