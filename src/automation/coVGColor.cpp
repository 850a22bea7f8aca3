#include "module/automation/coVGColor.h"

#include "base/Strings.h"

void coVGColor::rgbAssign(int red, int green, int blue) {
  for (const int part : {red, green, blue}) {
    if (part < 0 || part > 255)
      com::fail(E_INVALIDARG, "script.range", {loadString("script.colour"), "0", "255"});
  }
  colour_ = colour::Colour::rgb(red, green, blue);
  if (changed_) changed_(colour_);
}

int coVGColor::part(int place) const {
  if (colour_.model() != colour::Model::rgb) com::fail(E_FAIL, "automation.not-rgb");
  return colour_[std::size_t(place)];
}

const com::Class& coVGColor::type() {
  using C = coVGColor;
  static const com::Class type("Color",
                               {
                                   com::method("RGBAssign", &C::rgbAssign, "Red, Green, Blue"),
                                   com::property("RGBRed", &C::red),
                                   com::property("RGBGreen", &C::green),
                                   com::property("RGBBlue", &C::blue),
                               });
  return type;
}
