// Moves, turns, scales, flips, skews and projects the selection by typed values, with copies, in
// the plane that the view draws on.
#pragma once

#include <array>

#include "module/technical/FieldPanel.h"
#include "module/technical/PlaneTransforms.h"

class WTechnicalTransformationDocker : public FieldPanel {
 public:
  WTechnicalTransformationDocker() : FieldPanel(4097) {}
  enum class Page { move, rotate, scale, flip, skew, project };

  /// The page that was used last.
  static Page page();
  static void setPage(Page page);

 protected:
  bool OnInitDialog() override;
  void Refresh() override;
  void apply() override;
  void onButton(UINT control) override;

 private:
  void bindMove();
  void bindChanges();
  void bindProjection();
  void bindCentre();
};
