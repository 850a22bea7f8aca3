// Dimensions, callouts and connectors have no nodes of their own. They are edited by the places
// that they are made from; an end that is dropped on a point of an object is tied to it.
#pragma once

#include <optional>
#include <vector>

#include "application/transient/TransientObject.h"
#include "document/Links.h"
#include "tools/base/IDrawState.h"
#include "tools/base/Ties.h"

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
/// Leads such a place elsewhere, and ties it to what that belongs to. `pixel` is that of the hand,
/// or 0 for macros: see layOnMeasured(). The object is rebuilt when the draft is settled.
void moveGrip(document::Draft& draft, document::NodeId object, document::LinkRole role,
              const End& to, double pixel);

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
