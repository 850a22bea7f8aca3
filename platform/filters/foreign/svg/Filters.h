// The few filters that drawings can do without a picture.
#pragma once

#include "filters/foreign/Port.h"
#include "filters/foreign/svg/Tree.h"

namespace foreign::svg {

/// Whether all that a filter does is to turn colours into their opposites.
bool invertsColours(const Element& filter);

/// Passes a drawing on in the opposite colours.
class Inverter : public Port {
 public:
  explicit Inverter(Port& port) : port_(port) {}

  void beginLayer(const Layer& layer) override { port_.beginLayer(layer); }
  void endLayer() override { port_.endLayer(); }
  void beginGroup(const Group& group) override { port_.beginGroup(group); }
  void endGroup() override { port_.endGroup(); }
  void shape(const Shape& shape) override;
  void text(const Text& text) override;
  /// Pictures keep their colours, which is told.
  void picture(const Picture& picture) override;
  void lost(Loss loss) override { port_.lost(loss); }

 private:
  Port& port_;
};

}  // namespace foreign::svg
