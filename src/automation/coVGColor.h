// A colour for macros. One that was taken from a fill hands its changes back to it.
#pragma once

#include <functional>

#include "colour/Colour.h"
#include "com/Automation.h"

class coVGColor : public com::Object {
 public:
  /// `changed` is told of each change, and throws when it can't be taken over.
  explicit coVGColor(colour::Colour colour = {},
                     std::function<void(const colour::Colour&)> changed = {})
      : Object(type()), colour_(std::move(colour)), changed_(std::move(changed)) {}
  static const com::Class& type();

  const colour::Colour& colour() const { return colour_; }

  void rgbAssign(int red, int green, int blue);
  int part(int place) const;
  int red() const { return part(0); }
  int green() const { return part(1); }
  int blue() const { return part(2); }

 private:
  colour::Colour colour_;
  std::function<void(const colour::Colour&)> changed_;
};
