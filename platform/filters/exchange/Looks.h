// Paints, lines and opacities of other programs as fills, outlines and transparencies.
#pragma once

#include "fills/Lens.h"
#include "fills/Outline.h"
#include "fills/Placement.h"
#include "filters/foreign/Port.h"
#include "geometry/Segment.h"

namespace filters {

/// Whether a fountain would draw stripes much wider or narrower than they are: its colours stand at
/// whole percents.
bool isTooFine(const foreign::Gradient& gradient, const geometry::Box& area);
fills::Fountain fountainOf(const foreign::Gradient& gradient, const fills::Frame& frame);

/// Whether a matrix turns and enlarges, but neither slants nor squeezes: pens stay round.
bool isEven(const Matrix& matrix);

/// Null for no paint.
fills::FillPtr fillOf(const foreign::Paint& paint, const fills::Frame& frame);
/// Null for no line.
fills::OutlinePtr outlineOf(const foreign::Line& line);

using TransparencyPtr = std::shared_ptr<const fills::Transparency>;

/// Null for what is opaque.
TransparencyPtr transparencyOf(double opacity,
                               fills::MergeMode mergeMode = fills::MergeMode::normal,
                               fills::Transparency::Part part = fills::Transparency::Part::all);
/// The opacities of the gradient's stops, all weakened by the same.
TransparencyPtr transparencyOf(const foreign::Gradient& fading, double opacity,
                               const fills::Frame& frame,
                               fills::MergeMode mergeMode = fills::MergeMode::normal,
                               fills::Transparency::Part part = fills::Transparency::Part::all);
/// The same for the greys of a picture.
TransparencyPtr transparencyOf(const foreign::Picture& stencil, double opacity,
                               const fills::Frame& frame, fills::MergeMode mergeMode);

}  // namespace filters
