// The program that reads 3D models and draws them.
#pragma once

#include <optional>

#include "base/Files.h"
#include "base/Threads.h"
#include "document/CDrawingProfile.h"

namespace technical {

struct ModelOrder {
  std::vector<std::string> files{};
  /// What the numbers of the models count: as they say themselves, inches, or millimetres.
  std::size_t unit = 0;
  /// The user turns the model himself, in a window of the converter.
  bool isTurnedByHand = false;
  /// None for a flat view.
  std::optional<DrawingProfileParams> profile{};
  std::string view{};
  /// That of the drawing: what one millimetre on the page stands for.
  double scale = 1;
  /// The window in front of which the converter keeps its own, as the desktop numbers them.
  std::uint64_t owner = 0;
};

/// The drawing, in a file that other parts of the program can import; none when the user wants none
/// after all. The converter ends with the work, whatever happens.
Outcome<std::optional<TemporaryFile>> drawModel(const ModelOrder& order, Progress& progress);

}  // namespace technical
