// The panel in which the user says how the drawing shows depth: the angles and scales of its axes.
#pragma once

#include "document/ShownAxes.h"
#include "module/technical/AxesPreview.h"
#include "module/technical/FieldPanel.h"
#include "names/dialogs/ProjectedAxes.h"

class CProjectedAxesDockWnd : public FieldPanel {
 public:
  CProjectedAxesDockWnd() : FieldPanel(dialogs::projectedAxes) {}

 protected:
  bool OnInitDialog() override;
  void Refresh() override;
  void apply() override;
  void onButton(UINT control) override;

 private:
  void bindAxis(int angle, double ShownAxes::*part, int scale,
                double DrawingProfileParams::*length);
  void setAngle(double ShownAxes::*part, double degrees);
  void showAxis(int control);
  /// Axes that the user has not typed.
  void show(DrawingProfileParams profile);
  /// After a value was typed.
  void typed();
  /// The drawing's own axes where nobody has named them, the known profiles, and what was typed.
  std::vector<DrawingProfileParams> listed() const;
  /// After a change of the user's: it goes into the drawing at once, unless he wants to apply it
  /// himself.
  void changed();
  void followAngles();
  void save();
  void remove();
  std::optional<std::size_t> chosen() const;

  /// What the panel shows: the drawing's profile, until the user changes it.
  DrawingProfileParams profile_;
  DrawingProfileParams ofDrawing_;
  /// Axes that the drawing has not got yet. They wait while others are looked at.
  std::optional<DrawingProfileParams> typed_;
  bool scalesFollow_ = true;
  bool appliesAtOnce_ = true;
  AxesPreview preview_{profile_};
};
