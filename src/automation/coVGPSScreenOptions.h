// The halftone screen with which a PostScript printer prints a fill or an outline.
#pragma once

#include <functional>

#include "fills/Screen.h"
#include "module/automation/FillSource.h"
#include "module/automation/coVGOutline.h"

class coVGPSScreenOptions : public com::Object {
 public:
  explicit coVGPSScreenOptions(FillSourcePtr fill);
  explicit coVGPSScreenOptions(OutlineSourcePtr outline);
  static const com::Class& type();
  void checkAlive() const override { owner_().checkAlive(); }
  std::shared_ptr<com::Steps> steps() const override { return owner_().steps(); }
  void forEachPart(const std::function<void()>& call) override { forEach_(call); }

  /// Among all shapes of dots, from 0.
  int index() const;
  std::string name() const { return nameOf(index()); }
  double angle() const { return toDegrees(read_().angle); }
  void setAngle(double degrees);
  int frequency() const { return read_().frequency; }
  void setFrequency(int lines);
  /// False when there is none of that name.
  bool select(const std::string& name);
  /// By name or by place.
  bool setProperties(const VARIANT& screen, double angle, int frequency);
  std::string nameOf(int index) const;
  void reset() { write_(fills::Screen()); }
  /// False when the user thinks better of it.
  bool showDialog(int window);

 private:
  std::function<const DocumentBound&()> owner_;
  std::function<fills::Screen()> read_;
  std::function<void(const fills::Screen&)> write_;
  std::function<colour::Colour()> ink_;
  std::function<void(const std::function<void()>& call)> forEach_;
};
