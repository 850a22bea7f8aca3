// What tools measure while something is being drawn or transformed, in the units and the scale of
// the drawing's rulers. Lengths and angles are those on the drawing plane.
#pragma once

#include <optional>
#include <string>

#include "base/Geometry.h"
#include "document/WNodeHandle.h"
#include "geometry/Segment.h"

class CZozivorView;

namespace tools {

struct Readout {
  /// Beside the pointer.
  std::string tip;
  /// In the status bar, in place of the information on the selection and of its details.
  std::string status;
  std::string details;
};

/// "30 × 20 mm"
std::string sizeText(const CZozivorView& view, double width, double height);
std::string distanceText(const CZozivorView& view, double distance);
/// "(12; 7.5)", from the rulers' origin.
std::string placeText(const CZozivorView& view, RealPoint place);
/// "24 mm, 30°": a line from one place to another.
std::string lineText(const CZozivorView& view, RealPoint from, RealPoint to);
/// Its direction, counted from the x axis.
double degreesOf(RealPoint way);
/// "30°"
std::string angleText(double degrees);

/// A box that is dragged out; `placement` brings it from the origin onto the page.
Readout boxReadout(const CZozivorView& view, double width, double height, const Matrix& placement);
/// Something that is taken from one place to another, on a plane that need not be the view's.
Readout moveReadout(const CZozivorView& view, RealPoint from, RealPoint to, const Matrix& plane);
/// "0, 5 mm (5 mm)", where there is little room.
std::string offsetText(const CZozivorView& view, RealPoint way);
/// "Line spacing: 5 mm (0, 5 mm)", for what is changed by pulling it.
std::string spacingText(const CZozivorView& view, const std::string& what, RealPoint way);
/// How far an extrusion reaches, and how it is turned.
std::string extrusionText(const CZozivorView& view, double depth, std::optional<double> degrees);
/// A segment that goes on from what is drawn so far.
Readout segmentReadout(const CZozivorView& view, const geometry::Segment& segment,
                       const geometry::Path& before = {});

enum class Stretched { both, across, up };
/// `size` is what it was before.
Readout scaleReadout(const CZozivorView& view, Stretched way, RealPoint factors, RealPoint size);
/// Where a free text will stand after a change, and how large its letters will be; empty for other
/// objects.
std::string textPlaceText(const CZozivorView& view, WNodeHandle object, const Matrix& change);
/// `before` is how far the object was turned already.
Readout rotationReadout(double degrees, double before);
Readout skewReadout(double degrees);

}  // namespace tools
