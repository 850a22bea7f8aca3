// The few filters that drawings can do without a picture.
#pragma once

#include "filters/foreign/Port.h"
#include "filters/foreign/svg/Tree.h"

namespace foreign::svg {

/// What becomes of colours: their opposites, or white, so that a mask goes by what is there alone.
enum class Recolouring : std::uint8_t { none, inverted, white };

/// None where a filter does anything else.
Recolouring recolouringOf(const Element& filter);

/// Passes a drawing on in other colours.
class Recolourer : public Port {
 public:
  Recolourer(Port& port, Recolouring recolouring) : port_(port), recolouring_(recolouring) {}

  void beginLayer(const Layer& layer) override { port_.beginLayer(layer); }
  void endLayer() override { port_.endLayer(); }
  void beginGroup(const Group& group) override { port_.beginGroup(group); }
  void endGroup() override { port_.endGroup(); }
  void shape(const Shape& shape) override;
  void text(const Text& text) override;
  /// Pictures can become white; those that should be inverted keep their colours, which is told.
  void picture(const Picture& picture) override;
  void lost(Loss loss) override { port_.lost(loss); }

 private:
  colour::Colour changed(const colour::Colour& colour) const;
  void change(Paint& paint) const;

  Port& port_;
  Recolouring recolouring_;
};

}  // namespace foreign::svg
