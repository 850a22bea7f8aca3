// An outline that is being read or changed. A copy is an outline of its own: changes never reach
// what others hold.
#pragma once

#include <memory>

#include "fills/Outline.h"

class WOutlineHandle {
 public:
  /// The outline that new objects get.
  WOutlineHandle();
  WOutlineHandle(fills::Outline outline);
  /// Null counts as no outline.
  WOutlineHandle(fills::OutlinePtr outline);

  /// The bits of GetCGEType beside the kind.
  static constexpr int behindFill = 0x10;
  static constexpr int scalesWithObject = 0x20;

  /// An OutlineKind and the two bits above.
  int GetCGEType() const;
  /// Of several kinds at once the one counts that fits the dash pattern.
  void SetCGEType(int type);

  const fills::Outline& GetCGEOutline() const { return *outline_; }
  /// The value that documents keep and share.
  const fills::OutlinePtr& GetRefCountOutline() const { return outline_; }
  void SetCGEOutline(fills::Outline outline);
  void SetToNoOutline();

  std::int32_t GetWidth() const { return outline_->width; }
  void SetWidth(std::int32_t width);
  const fills::Screen& GetScreenSpecs() const { return outline_->screen; }
  bool Overprints() const { return outline_->overprints; }
  void SetOverprint(bool on);

  /// Numbers of the program's arrowheads (see Library.h), 0 for none or one that is not among them.
  int GetLeftArrowStyle() const;
  int GetRightArrowStyle() const;

  /// One of the eleven preset pens, 0 to 10.
  bool SetPresetPen(int number);

  /// Two handles are equal when their outlines look alike in every detail.
  friend bool operator==(const WOutlineHandle& a, const WOutlineHandle& b);

 private:
  template <class Change>
  void change(Change change);

  fills::OutlinePtr outline_;
};
