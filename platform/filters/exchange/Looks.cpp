#include "filters/exchange/Looks.h"

#include <algorithm>
#include <cmath>

namespace filters {
namespace {

using fills::Transparency;

/// The stops of a fountain stand at whole percents, each at one of its own.
std::vector<fills::Stop> stopsOf(const std::vector<foreign::Stop>& given) {
  std::vector<fills::Stop> stops;
  for (const foreign::Stop& stop : given) {
    const int least = stops.empty() ? 0 : stops.back().position + 1;
    const int position = std::max(static_cast<int>(std::lround(stop.place * 100)), least);
    if (stops.empty() && position > 0) stops.push_back({stop.colour, 0});
    stops.push_back({stop.colour, position});
  }
  // Hard edges at the end push back those before them.
  int most = 100;
  for (auto stop = stops.rbegin(); stop != stops.rend(); ++stop, --most) {
    stop->position = std::min(stop->position, most);
  }
  std::erase_if(stops, [](const fills::Stop& stop) { return stop.position < 0; });
  if (stops.back().position < 100) stops.push_back({stops.back().colour, 100});
  return stops;
}

/// Dashes are told by small whole numbers of one length.
bool setDashes(fills::Outline& outline, const std::vector<double>& dashes) {
  double shortest = 0;
  double sum = 0;
  for (const double dash : dashes) {
    if (dash > 0) shortest = shortest == 0 ? dash : std::min(shortest, dash);
    sum += dash;
  }
  if (shortest <= 0) return false;
  const std::size_t count =
      std::min<std::size_t>(dashes.size(), fills::DashPattern::mostElements) / 2 * 2;
  // The finest unit that still keeps within the greatest sum comes closest.
  double unit = 0;
  double leastError = 0;
  for (int parts = 1; parts <= 12; ++parts) {
    const double length = std::max(shortest / parts, sum / fills::DashPattern::greatestSum);
    double error = 0;
    for (const double dash : dashes) {
      error = std::max(error, std::abs(std::round(dash / length) * length - dash));
    }
    if (unit == 0 || error < leastError * 0.9) {
      unit = length;
      leastError = error;
    }
  }
  outline.kind = fills::OutlineKind::dashed;
  outline.dotLength = std::max(1, toUnit(unit));
  outline.dashes.resize(static_cast<int>(count));
  for (std::size_t i = 0; i < count; ++i) outline.dashes.set(static_cast<int>(i), 0);
  for (std::size_t i = 0; i < count; ++i) {
    const int free = fills::DashPattern::greatestSum - outline.dashes.sum();
    outline.dashes.set(static_cast<int>(i),
                       std::min(static_cast<int>(std::lround(dashes[i] / unit)), free));
  }
  return count > 0;
}

}  // namespace

fills::Fountain fountainOf(const foreign::Gradient& gradient, const fills::Frame& frame) {
  fills::Fountain fountain;
  std::vector<foreign::Stop> stops = gradient.stops;
  if (gradient.isRadial) {
    // Radial fountains begin at their edge.
    fountain.type = fills::FountainType::radial;
    std::ranges::reverse(stops);
    for (foreign::Stop& stop : stops) stop.place = 1 - stop.place;
  }
  fountain.stops = stopsOf(stops);
  if (fountain.stops.size() > fills::Fountain::mostStops) {
    fountain.stops.resize(fills::Fountain::mostStops);
  }
  fountain.blend =
      fountain.stops.size() > 2 ? fills::FountainBlend::stops : fills::FountainBlend::straight;
  const fills::FountainSpan arrow{gradient.toPage.map(RealPoint{0, 0}),
                                  gradient.toPage.map(RealPoint{1, 0})};
  fills::setArrow(fountain, arrow, frame);
  return fountain;
}

fills::FillPtr fillOf(const foreign::Paint& paint, const fills::Frame& frame) {
  if (paint.isNone()) return nullptr;
  auto fill = std::make_shared<fills::Fill>(paint.colour);
  if (paint.gradient && !paint.gradient->stops.empty()) {
    fill->content = fountainOf(*paint.gradient, frame);
  }
  fill->overprints = paint.overprints;
  return fill;
}

fills::OutlinePtr outlineOf(const foreign::Line& line) {
  if (line.isNone()) return nullptr;
  auto outline = std::make_shared<fills::Outline>(std::max(1, toUnit(line.pen.width)), line.colour);
  outline->cap = line.pen.cap;
  outline->join = line.pen.join;
  outline->overprints = line.overprints;
  if (!line.pen.dashes.empty()) setDashes(*outline, line.pen.dashes);
  return outline;
}

TransparencyPtr transparencyOf(double opacity, fills::MergeMode mergeMode,
                               Transparency::Part part) {
  if (opacity >= 1 && mergeMode == fills::MergeMode::normal) return nullptr;
  auto transparency = std::make_shared<Transparency>();
  transparency->levels = std::make_shared<fills::Fill>(colour::Colour::grey(128));
  transparency->start = 100 * (1 - std::clamp(opacity, 0.0, 1.0));
  transparency->mergeMode = mergeMode;
  transparency->part = part;
  return transparency;
}

TransparencyPtr transparencyOf(const foreign::Gradient& fading, double opacity, const Rect& box,
                               fills::MergeMode mergeMode, Transparency::Part part) {
  foreign::Gradient greys = fading;
  for (foreign::Stop& stop : greys.stops) {
    // What is white covers.
    const double level = std::clamp(stop.opacity * opacity, 0.0, 1.0);
    stop.colour = colour::Colour::grey(static_cast<int>(std::lround(level * 255)));
  }
  auto transparency = std::make_shared<Transparency>();
  auto levels = std::make_shared<fills::Fill>();
  levels->content = fountainOf(greys, {box, Matrix()});
  transparency->levels = std::move(levels);
  transparency->mergeMode = mergeMode;
  transparency->part = part;
  return transparency;
}

}  // namespace filters
