// All about the pen that objects are drawn with, for dialogs and panels. What draws them has the
// controls of dialogs/Outline.ui under the same numbers.
#pragma once

#include "base/Units.h"
#include "fills/Alike.h"
#include "names/dialogs/Outline.h"
#include "panels/BoundPage.h"
#include "panels/OutlineSamples.h"

class OutlinePage : public panels::BoundPage {
 public:
  OutlinePage(int layout, fills::Outline outline, Unit unit, PixelSize previewSize)
      : BoundPage(layout), outline(std::move(outline)), unit(unit), previewSize_(previewSize) {}

  /// The one that is shown.
  fills::Outline outline;
  /// In which widths are shown; the user may choose another.
  Unit unit;
  /// For widths in pixels.
  Resolution resolution{};
  /// What the user has done to it, for each of several that may differ.
  Each<fills::Outline> changes() const;
  bool isChanged() const { return !changes_.empty(); }

 protected:
  /// Another one, with which nothing has been done yet.
  void begin(fills::Outline shown);
  /// All are to have it, as it is.
  void take(const fills::Outline& taken);
  void bind() override;
  void showRest() override;
  /// False when what stands there is no pattern: the user is told.
  bool checkDashes();
  void showIn(Unit unit);

 private:
  template <class Edit, class... Values>
  void change(Edit edit, Values... values) {
    changes_.emplace_back(edit, std::move(values)...);
    outline = *changes_.back().of(&outline);
  }
  template <class Value>
  void set(Value fills::Outline::*member, std::type_identity_t<Value> value) {
    change([](fills::Outline& own, auto part, const Value& wanted) { own.*part = wanted; }, member,
           std::move(value));
  }
  void choosePen();
  void bindStyle();
  void listStyles();
  void bindDashes();
  void listArrowheads();
  /// The number of one of the two that the user has made; 0 for none.
  int ownArrowhead() const;
  void bindArrow(int id, outline_samples::Arrow end);
  void bindShape();

  const PixelSize previewSize_;
  /// One after the other.
  std::vector<Each<fills::Outline>> changes_;
  /// What becomes of objects without a line.
  Bare bare_ = Bare::joinAlone;
  /// What stands in the field for dashes is no pattern.
  bool hasBadDashes_ = false;
};
