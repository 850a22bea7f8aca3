// What a drawing holds, counted in one walk over all of it.
#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "base/Threads.h"
#include "colour/Colour.h"
#include "document/Version.h"
#include "fills/Lens.h"
#include "raster/Image.h"
#include "text/Survey.h"

namespace documentinfo {

enum class Count {
  layers,
  // Objects
  objects,
  nodes,
  mostNodes,
  mostSubpaths,
  groups,
  curves,
  rectangles,
  ellipses,
  polygons,
  dimensions,
  angles,
  callouts,
  embedded,
  linkedFiles,
  guidelines,
  connectors,
  meshes,
  symbols,
  symbolInstances,
  // Effects
  envelopes,
  perspectives,
  distortions,
  blends,
  extrusions,
  bevels,
  contours,
  shadows,
  containers,
  clones,
  lenses,
  transparencies,
  // Fills
  unfilled,
  uniformFills,
  gradients,
  patterns,
  textures,
  printerTextures,
  hatchings,
  // Outlines
  unoutlined,
  outlined,
  behindFill,
  scaledWithObject,
  last
};

/// How often colours of each model and of each palette are used.
struct Colours {
  std::array<int, 26> models{};
  std::array<int, 41> palettes{};

  void add(const colour::Colour& colour);
};

struct Bitmap {
  raster::Kind kind = raster::Kind::rgb;
  bool isDuotone = false;
  int bitsPerPixel = 0;
  std::size_t bytes = 0;
  /// That it follows; empty for one that the drawing holds.
  std::string file = {};
};

struct Statistics {
  std::array<int, std::size_t(Count::last)> counts{};
  std::map<fills::LensKind, int> lensKinds;
  Colours ofFills;
  Colours ofOutlines;
  std::vector<Bitmap> bitmaps;
  TXT_Statistics texts;
  std::set<std::string> fonts;
  /// How many objects follow each style.
  std::map<std::string, int> graphicStyles;
  std::map<std::string, int> artisticTextStyles;
  std::map<std::string, int> paragraphTextStyles;
  std::set<std::uint64_t> colourStyles;

  int operator[](Count count) const { return counts[std::size_t(count)]; }
};

/// Of all pages, or of what lies in some nodes.
Statistics collectStatistics(const document::Version& version, Progress& progress,
                             const std::vector<document::NodeId>& nodes = {document::pagesRoot,
                                                                           document::masterRoot});

}  // namespace documentinfo
