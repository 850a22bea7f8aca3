// Colours that macros make, each by the numbers of its own model.
#include "module/automation/ColorManager.h"
#include "module/automation/TreeNodes.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/special/coVGDuotone.h"
#include "module/docview/WVGDoc.h"

ComPtr<coVGColor> coVGPeer::createCmykColor(int cyan, int magenta, int yellow, int black) {
  auto colour = makeCom<coVGColor>();
  colour->assignCmyk(cyan, magenta, yellow, black);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createGreyColor(int level) {
  auto colour = makeCom<coVGColor>();
  colour->assignGrey(level);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createBlackOrWhite(bool isWhite) {
  auto colour = makeCom<coVGColor>();
  colour->assignBlackOrWhite(isWhite);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createRegistrationColor() {
  return makeCom<coVGColor>(colour::Colour::registration());
}
template <colour::Model model>
ComPtr<coVGColor> coVGPeer::createOf(int first, int second, int third) {
  auto colour = makeCom<coVGColor>();
  colour->assign(model, {first, second, third});
  return colour;
}
ComPtr<coVGColor> coVGPeer::createFixedColor(int palette, int index, int tint) {
  auto colour = makeCom<coVGColor>();
  colour->assignFromPalette(palette, index, tint);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createColor(const std::string& text) {
  auto colour = makeCom<coVGColor>();
  colour->assignText(text);
  return colour;
}
ComPtr<coVGColor> coVGPeer::createScriptColor(int model, int palette, int first, int second,
                                              int third, int fourth, int fifth, int sixth) {
  auto colour = makeCom<coVGColor>();
  colour->assignScript(model, palette, first, second, third, fourth, fifth, sixth);
  return colour;
}

ComPtr<coVGDuotone> coVGPeer::createDuotone() {
  return makeCom<coVGDuotone>(freeDuotone(usualDuotone()));
}
ComPtr<coVGColorManager> coVGPeer::colorManager() const {
  return makeCom<coVGColorManager>();
}
ComPtr<coVGTreeManager> coVGPeer::treeManager() const {
  const auto document = activeDocument();
  return document ? document->treeManager() : nullptr;
}

std::vector<com::Row> coVGPeer::colourRows() {
  using A = coVGPeer;
  using com::method;
  using enum colour::Model;
  return {
      method("CreateColor", &A::createColor, "Text=\"\""),
      method("CreateRGBColor", &A::createOf<rgb>, "Red, Green, Blue"),
      method("CreateCMYColor", &A::createOf<cmy>, "Cyan, Magenta, Yellow"),
      method("CreateCMYKColor", &A::createCmykColor, "Cyan, Magenta, Yellow, Black"),
      method("CreateGrayColor", &A::createGreyColor, "GrayValue"),
      method("CreateHSBColor", &A::createOf<hsb>, "Hue, Saturation, Brightness"),
      method("CreateHLSColor", &A::createOf<hls>, "Hue, Lightness, Saturation"),
      method("CreateYIQColor", &A::createOf<yiq>, "Y, I, Q"),
      method("CreateLabColor", &A::createOf<lab>, "L, A, B"),
      method("CreateBWColor", &A::createBlackOrWhite, "White"),
      method("CreateRegistrationColor", &A::createRegistrationColor),
      method("CreateFixedColor", &A::createFixedColor, "PaletteID, PaletteIndex, Tint=100"),
      method("CreateScriptColor", &A::createScriptColor,
             "Model, Palette, V1, V2=0, V3=0, V4=0, V5=0, V6=0"),
      method("CreateDuotone", &A::createDuotone),
      com::property("ColorManager", &A::colorManager),
      com::property("TreeManager", &A::treeManager),
  };
}
