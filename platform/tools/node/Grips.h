// Dimensions, callouts and connectors have no nodes of their own. They are edited by the places
// that they are made from; an end that is dropped on a point of an object is tied to it.
#pragma once

#include <optional>
#include <vector>

#include "application/transient/TransientObject.h"
#include "document/Links.h"
#include "tools/base/IDrawState.h"

class CZozivorDoc;

namespace tools {

struct Grip {
  Point place;
  /// `control` stands for the text.
  document::LinkRole role;
};

/// Empty unless a single such object is selected.
std::vector<Grip> gripsOfSelection(const CZozivorDoc& document);
std::optional<Grip> gripAt(const CZozivorView& view, Point place);

class GripMarks : public Tarmis::CBaseTransientObject {
 public:
  void show(std::vector<Grip> grips);
  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  std::vector<Grip> grips_;
};

/// The state to which the node tool lends a press on a grip.
constexpr GUID gripState = stateClass(0xA9);
void registerGripDragging();

}  // namespace tools
