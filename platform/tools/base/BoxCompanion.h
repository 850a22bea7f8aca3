// Handles that a tool adds to the frame which others show around the selection, such as those that
// spread the lines of a text. A press on one goes to a state of that tool.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "com/Guid.h"
#include "windows/CWnd.h"

class CZozivorView;

namespace tools {

class BoxCompanion {
 public:
  virtual ~BoxCompanion() = default;
  /// The state that takes a press there.
  virtual std::optional<GUID> stateAt(PixelPoint place) const = 0;
};

enum class FrameOf { pickTool, drawingTools };

/// Once, at the start of the program. They show their handles for as long as they live.
void addBoxCompanion(std::function<std::unique_ptr<BoxCompanion>(CZozivorView&)> make,
                     FrameOf tool = FrameOf::pickTool);
std::vector<std::unique_ptr<BoxCompanion>> makeBoxCompanions(CZozivorView& view, FrameOf tool);

}  // namespace tools
