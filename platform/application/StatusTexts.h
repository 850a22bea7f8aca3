// What tools say of their work in the status bar.
#pragma once

#include <string>

#include "application/Measures.h"
#include "document/Version.h"
#include "geometry/Path.h"

namespace status {

/// Its name, with a remark on those that show on all pages.
std::string GetLayerDisplayName(const document::Version& version, const document::Node& layer);
/// "Rectangle on layer Parts"
std::string onLayer(const std::string& subject, const document::Version& version,
                    const document::Node& layer);
/// Where a new object will lie: "New rectangle on layer Parts".
std::string layerHint(const document::Version& version, const std::string& subject);
/// Why nothing can be drawn on the active layer; empty when it can.
std::string layerWarning(const document::Version& version);

/// "From 270° to 90°, 180° in all". Equal angles are a whole turn.
std::string ellipseAngles(const Measures& measures, Angle start, Angle end);
/// Of a corner, in per cent: 100 takes half of the shorter side. 0 where there is no such side.
double roundness(double width, double height, double radius);
/// "Corner radius 10 mm (50 %)"
std::string rectangleCorner(const Measures& measures, double width, double height, double radius);
/// "12 nodes in 2 parts"
std::string nodeCount(const geometry::Path& path);
std::string nodeCount(std::size_t nodes, std::size_t parts, bool isPolygon = false);
/// "3 nodes chosen in 2 parts"
std::string chosenCount(std::size_t nodes, std::size_t parts);
/// "Node after a line (corner)"
std::string nodeText(geometry::NodeType type);
/// The nodes that are chosen for editing: kind and place of a single one, else how many they are.
std::string chosenNodes(const Measures& measures, const geometry::Path& path, const Matrix& toPage);

/// "40 × 20 mm, centre 30, 10 mm"; empty for an empty box.
/// Of a size other than the box's where they were measured on a slanting plane.
std::string FormatSelectionBoundsText(const Measures& measures, const Rect& box,
                                      std::optional<RealPoint> size = {});

}  // namespace status
