// Black on its way to a press: the black ink alone, so that lines and text come out sharp, and dark
// on whatever it lies upon.
#pragma once

#include "colour/Black.h"
#include "display/DisplayList.h"
#include "document/Version.h"
#include "filters/foreign/Recording.h"

namespace filters {

/// White needs no ink: printed over other colours it would be gone, and so it never is.
bool isPaper(const colour::Colour& colour);

/// A pattern of two colours as inks print them, unless they are greys, which need no other ink. In
/// other fills colours run into each other as they are.
fills::FillPtr withPrintedDots(const fills::FillPtr& fill);

/// The dots of a black-and-white picture and its paper as inks, which a press has on plates of
/// their own: mixed as on the screen, black would come on all four. Null where neither colour is
/// one.
raster::ImagePtr inInks(const display::DrawnImage& drawn, bool hasOnlyInks);

/// Black that lets through what lies below, from place to place more of it.
bool isShadow(const raster::Image& image);

/// Black throughout with all that lies in it, whichever way that was chosen.
bool isBlack(const document::Version& version, const document::Node& object);

/// Tells lines, letters and areas as inks print them. Gradients run as they are mixed.
class BlackInk : public foreign::Passing {
 public:
  using Passing::Passing;

  void shape(const foreign::Shape& shape) override { to_.shape(inInk(shape)); }
  void text(const foreign::Text& text) override { to_.text(inInk(text)); }

 private:
  template <class Drawn>
  static Drawn inInk(Drawn drawn) {
    drawn.fill.colour = printed(drawn.fill.colour);
    drawn.line.colour = printed(drawn.line.colour);
    return drawn;
  }
};

}  // namespace filters
