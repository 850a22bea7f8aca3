// Where actions belong, and the names of what they can be about.
#pragma once

#include <string>
#include <vector>

#include "document/operations/Rollovers.h"
#include "document/operations/WebAddresses.h"
#include "module/movies/ActionKinds.h"

class WVGDoc;

namespace movies {

/// An object, the state that a rollover shows, or a frame.
struct ActionOwner {
  Owner owner = Owner::frame;
  /// Of frames none.
  WNodeHandle object{};
  document::MouseState state = document::MouseState::none;
  int frame = 1;

  bool hasSound() const { return state > document::MouseState::normal; }
};

/// The rollover that is being edited, the only selected object, or else the active frame.
ActionOwner ownerAtHand(const WVGDoc& document);
ActionOwner ownerOf(const WVGDoc& document, const WNodeHandle& object);

/// With links and sounds, wherever the drawing has them.
BEHAVIOR_LIST_PROP actionsOf(const WVGDoc& document, const ActionOwner& owner);

/// What is said of the link of an object besides where it leads.
struct LinkLook {
  URLINFO::Region region = URLINFO::Region::none;
  colour::Colour foreground{};
  colour::Colour background{};
  std::string tip{};
};
/// What is usual for new ones where there is no link.
LinkLook linkLookOf(const WVGDoc& document, const ActionOwner& owner);

/// One step. `look` is for the link that is in the list; nothing leaves it as it is.
Result setActions(WVGDoc& document, const ActionOwner& owner, const BEHAVIOR_LIST_PROP& list,
                  const std::optional<LinkLook>& look = std::nullopt);

/// As in "'intro' - Frame 3".
std::string nameOf(const WVGDoc& document, const ActionOwner& owner, const std::string& label);

/// The names of symbols, of those in one frame or of all (0).
std::vector<std::string> symbolNames(const document::Version& version, int frame);
/// Without that of one frame.
std::vector<std::string> frameLabels(const document::Version& version, int except);

}  // namespace movies
