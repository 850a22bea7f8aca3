// Fields of panels for what is measured in the drawing.
#pragma once

#include "module/docview/CommandSteps.h"
#include "panels/BoundFields.h"

namespace technical {

/// In the unit of the horizontal ruler and the scale of the drawing.
framework::NumberField lengthField(std::function<double()> value,
                                   std::function<void(double)> change,
                                   double least = -farthestPlace);
/// The same in the unit of the vertical ruler.
framework::NumberField heightField(std::function<double()> value,
                                   std::function<void(double)> change);
/// From 0 to 360 degrees.
double directionOf(RealPoint way);

/// In degrees.
framework::NumberField angleField(std::function<double()> value, std::function<void(double)> change,
                                  double most = 360);
/// One of several texts. The value outlives the field.
framework::ChoiceField listField(std::vector<TextId> names, std::size_t& value);
panels::SwitchField switchField(bool& value);

}  // namespace technical
