// Node editing: each function works on the enabled nodes and leaves those of its result enabled.
// A segment is chosen by its last node. Control points follow their nodes without being asked.
#pragma once

#include "geometry/Path.h"

namespace geometry {

// --- choosing

/// The point that closes a subpath is the first one again: enabling either enables both.
void setEnabled(Path& path, std::size_t point, bool on = true);
void enableAll(Path& path, bool on = true);
std::size_t enabledCount(const Path& path);
/// Those that are no ends of open subpaths: only they can be corners, or broken.
std::size_t enabledInnerCount(const Path& path);

// --- nodes and segments. They answer whether anything was changed.

/// A new node in the middle of each chosen segment, which keeps its shape.
bool addNodes(Path& path);
/// A node at a parameter of the segment that ends at `last`; only it is enabled then. Answers its
/// index.
std::size_t addNode(Path& path, std::size_t last, double t);
/// Joins the neighbours of the deleted nodes by lines or curves much like those before. The path
/// may be empty then.
bool deleteNodes(Path& path);
/// Opens a closed subpath there, or makes two of an open one.
bool breakNodes(Path& path);
/// Makes one node, half-way, of two enabled open ends.
bool joinNodes(Path& path);
/// Connects two enabled open ends by a line.
bool connectNodes(Path& path);
bool toLines(Path& path);
bool toCurves(Path& path);

// --- form

/// Corners where the curve doesn't turn become smooth nodes, and stay smooth when it is bent: what
/// was fitted, cut or converted knows no joints.
void findJoints(Path& path, bool onlyEnabled = false);
/// Control points are turned and stretched to fit the joint. Open ends have none, nor have nodes
/// between two lines.
bool setJoints(Path& path, Joint joint);
/// Moves the nodes with their control points; curves stay smooth where a joint demands it.
bool moveNodes(Path& path, RealPoint by);
bool transformNodes(Path& path, const Matrix& matrix);
/// Brings all enabled nodes to one x or one y, that of the last of them.
bool alignNodes(Path& path, bool sameX, bool sameY);
/// Moves one control point; the one across its node follows where the joint demands it. A line
/// there keeps it in its direction, unless it may make a corner.
bool moveControl(Path& path, std::size_t control, Point to, bool makesCorner = false);
/// Pulls the segment that ends at `last` by the place at a parameter. A line becomes a curve.
bool bendSegment(Path& path, std::size_t last, double t, RealPoint by);

/// Deletes nodes that the curve does not need to stay within the tolerance.
bool reduceNodes(Path& path, double tolerance);
/// Evens the stretches between enabled nodes out, by an amount from 0 to 1.
bool smoothNodes(Path& path, double amount);

}  // namespace geometry
