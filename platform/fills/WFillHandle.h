// A fill that is being read or changed. A copy is a fill of its own: changes never reach what
// others hold.
#pragma once

#include <memory>

#include "fills/Fill.h"

class WFillHandle {
 public:
  /// No fill.
  WFillHandle();
  WFillHandle(fills::Fill fill);
  /// Null counts as no fill.
  WFillHandle(fills::FillPtr fill);

  static WFillHandle CreateFill(fills::FillKind kind) { return fills::defaultFill(kind); }

  fills::FillKind GetCGEType() const { return fill_->kind(); }
  const fills::Fill& GetCGEFill() const { return *fill_; }
  /// The value that documents keep and share.
  const fills::FillPtr& GetRefCountFill() const { return fill_; }

  const Matrix& GetTilingMatrix() const { return fill_->placement; }

  bool SetUniformColorspec(const colour::Colour& colour);
  int GetNumFountainColors() const;

  bool Overprints() const { return fill_->overprints; }
  void SetOverprint(bool on);

  /// Two handles are equal when their fills look alike in every detail.
  friend bool operator==(const WFillHandle& a, const WFillHandle& b);

 private:
  template <class Change>
  void change(Change change);

  fills::FillPtr fill_;
};
