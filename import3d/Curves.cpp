#include "import3d/Curves.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRep_Tool.hxx>
#include <ElCLib.hxx>
#include <gce_MakeCirc.hxx>
#include <gce_MakeLin.hxx>
#include <gp_Circ.hxx>
#include <gp_Elips.hxx>
#include <numbers>
#include <optional>
#include <unordered_map>

#include "geometry/Arcs.h"

namespace import3d {

using geometry::Segment;

namespace {

/// In document units.
constexpr double tolerance = 2;
constexpr int deepest = 10;

/// Between two parameters a curve is followed by the cubic that leaves and arrives as it does, in
/// as many parts as that takes.
void follow(const Adaptor3d_Curve& curve, double from, double to, const View& view, int depth,
            std::vector<Segment>& line) {
  gp_Pnt start, end;
  gp_Vec leaving, arriving;
  curve.D1(from, start, leaving);
  curve.D1(to, end, arriving);
  const double third = (to - from) / 3;
  const RealPoint a = onPage(start.XYZ(), view), b = onPage(end.XYZ(), view);
  const Segment fit = Segment::curve(a, a + onPage(leaving.XYZ(), view) * third,
                                     b - onPage(arriving.XYZ(), view) * third, b);
  bool isClose = true;
  for (const double t : {0.25, 0.5, 0.75}) {
    const RealPoint place = onPage(curve.Value(from + (to - from) * t).XYZ(), view);
    isClose = isClose && length(fit.at(t) - place) <= tolerance;
  }
  if (isClose || depth == deepest) return line.push_back(fit);
  const double middle = (from + to) / 2;
  follow(curve, from, middle, view, depth + 1, line);
  follow(curve, middle, to, view, depth + 1, line);
}

std::vector<Segment> arc(const gp_Ax2& axes, double major, double minor, double from, double to,
                         const View& view) {
  const RealPoint centre = onPage(axes.Location().XYZ(), view);
  const RealPoint x = onPage(axes.XDirection().XYZ() * major, view);
  const RealPoint y = onPage(axes.YDirection().XYZ() * minor, view);
  std::vector<Segment> line;
  geometry::appendArc(line, {std::cos(from), std::sin(from)}, {}, to - from);
  for (Segment& segment : line) segment = segment.mapped({x.x, y.x, centre.x, x.y, y.y, centre.y});
  return line;
}

gp_Pnt placeOn(const Adaptor3d_Curve& curve, double share) {
  return curve.Value(std::lerp(curve.FirstParameter(), curve.LastParameter(), share));
}

template <class LineOrCircle>
bool runsAlong(const Adaptor3d_Curve& curve, const LineOrCircle& shape) {
  constexpr int places = 12;
  constexpr double closeness = 1e-3;
  for (int i = 0; i <= places; ++i)
    if (shape.Distance(placeOn(curve, double(i) / places)) > closeness) return false;
  return true;
}

bool isStraight(const Adaptor3d_Curve& curve) {
  const gce_MakeLin line(placeOn(curve, 0), placeOn(curve, 1));
  return line.IsDone() && runsAlong(curve, line.Value());
}

std::optional<gp_Circ> circleAlong(const Adaptor3d_Curve& curve) {
  const gce_MakeCirc circle(placeOn(curve, 0), placeOn(curve, 1.0 / 3), placeOn(curve, 2.0 / 3));
  if (!circle.IsDone() || !runsAlong(curve, circle.Value())) return std::nullopt;
  return circle.Value();
}

/// From one angle on a circle to another, by way of what lies between two parameters of a curve.
std::pair<double, double> anglesOn(const gp_Circ& circle, const Adaptor3d_Curve& curve, double from,
                                   double to) {
  const auto angleAt = [&](double place) {
    return ElCLib::Parameter(circle, curve.Value(std::lerp(from, to, place)));
  };
  const double start = angleAt(0);
  double end = start;
  for (const double place : {0.25, 0.5, 0.75, 1.0})
    end += std::remainder(angleAt(place) - end, 2 * std::numbers::pi);
  return {start, end};
}

/// The circle that an edge is a part of, as far as one can tell without comparing them.
const void* circleOf(const TopoDS_Edge& edge) {
  double first = 0, last = 0;
  TopLoc_Location place;
  const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, place, first, last);
  return curve.IsNull() || !curve->IsPeriodic() ? nullptr : curve.get();
}

/// Circles come cut where they begin and where they turn away: needless nodes on the page.
Parts withWholeArcs(const Parts& parts) {
  constexpr double closeness = 1e-7, round = 2 * std::numbers::pi;
  const auto meets = [](double end, double start) {
    return std::abs(std::remainder(start - end, round)) < closeness;
  };
  Parts whole;
  std::unordered_map<const void*, Parts> circles;
  for (Part part : parts) {
    const void* const circle = circleOf(part.edge);
    if (!circle) {
      whole.push_back(part);
      continue;
    }
    Parts& known = circles[circle];
    // At most one lies before it, and one behind.
    std::erase_if(known, [&](const Part& other) {
      const double length = other.to - other.from;
      if (meets(other.to, part.from)) return part.from -= length, true;
      if (meets(part.to, other.from)) return part.to += length, true;
      return false;
    });
    known.push_back(part);
  }
  for (const auto& [circle, arcs] : circles) whole.insert(whole.end(), arcs.begin(), arcs.end());
  return whole;
}

}  // namespace

std::vector<Segment> curveOnPage(const Adaptor3d_Curve& curve, double from, double to,
                                 const View& view) {
  switch (curve.GetType()) {
    case GeomAbs_Line:
      return {Segment::line(onPage(curve.Value(from).XYZ(), view),
                            onPage(curve.Value(to).XYZ(), view))};
    case GeomAbs_Circle: {
      const gp_Circ circle = curve.Circle();
      return arc(circle.Position(), circle.Radius(), circle.Radius(), from, to, view);
    }
    case GeomAbs_Ellipse: {
      const gp_Elips ellipse = curve.Ellipse();
      return arc(ellipse.Position(), ellipse.MajorRadius(), ellipse.MinorRadius(), from, to, view);
    }
    default:
      break;
  }
  // Some programs write lines and circles as splines. To be measured, they have to be what they
  // were.
  if (isStraight(curve))
    return {
        Segment::line(onPage(curve.Value(from).XYZ(), view), onPage(curve.Value(to).XYZ(), view))};
  if (const auto circle = circleAlong(curve)) {
    const auto [start, end] = anglesOn(*circle, curve, from, to);
    return arc(circle->Position(), circle->Radius(), circle->Radius(), start, end, view);
  }
  // Where a curve bends on the spot no one cubic can follow it.
  TColStd_Array1OfReal parts(1, curve.NbIntervals(GeomAbs_C1) + 1);
  curve.Intervals(parts, GeomAbs_C1);
  std::vector<Segment> line;
  double start = from;
  for (int i = 1; i <= parts.Length(); ++i) {
    const double end = i == parts.Length() ? to : std::min(parts(i), to);
    if (end <= start) continue;
    follow(curve, start, end, view, 0, line);
    start = end;
  }
  return line;
}

std::vector<std::vector<Segment>> linesOnPage(const Parts& parts, const View& view) {
  std::vector<std::vector<Segment>> lines;
  for (const Part& part : withWholeArcs(parts))
    lines.push_back(curveOnPage(BRepAdaptor_Curve(part.edge), part.from, part.to, view));
  return lines;
}

}  // namespace import3d
