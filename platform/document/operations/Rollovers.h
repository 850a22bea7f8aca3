// Rollovers: objects that look different on a web page while the pointer rests on them, and while
// they are pressed. A rollover is a container that shows one of up to three groups.
#pragma once

#include <array>
#include <string>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/WNodeHandle.h"

namespace document {

/// The numbers stand in files and macros.
enum class MouseState { none = 0, normal = 1, over = 2, down = 3 };
constexpr std::array mouseStates = {MouseState::normal, MouseState::over, MouseState::down};

}  // namespace document

struct IDrawROStateData {
  static constexpr IID iid = "{9B423840-1144-11D4-B6A8-00A0C9B07561}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::rollover};
  /// The numbers stand in macros.
  enum class Change {
    show = 1,
    setSound = 2,
    place = 5,
    create = 6,
    breakApart = 7,
    clear = 10,
    copy = 11
  };

  Change change = Change::show;
  /// Into which objects are placed; the others work on the object itself.
  WNodeHandle rollover{};
  document::MouseState state = document::MouseState::normal;
  std::string sound{};
};

/// Makes one rollover of objects. Its states look the same at first.
Result LogROCreate(const document::Subject& objects);
/// The groups of its states lie in its place afterwards, and are selected.
Result LogROBreakApart(const document::Subject& rollover);
/// While it is being edited, new objects go into that state.
Result LogROState(const document::Subject& rollover, document::MouseState state);
/// Plays when the state begins; empty for none.
Result LogROStateWithName(const document::Subject& rollover, document::MouseState state,
                          std::string sound);
/// The objects lie in front of what the state has already.
Result LogROContents(const document::Subject& objects, WNodeHandle rollover,
                     document::MouseState state);
/// Empties a state; the normal one stays.
Result LogROClear(const document::Subject& rollover, document::MouseState state);
/// Copies what a state shows into the next one that is empty.
Result LogROCopy(const document::Subject& rollover, document::MouseState state);

namespace document {

class Draft;
struct Work;

/// The state that a rollover shows; none for other objects.
MouseState shownStateOf(const Node& node);
/// Of the group that holds what a rollover has for a state; none for other nodes.
MouseState stateOfGroup(const Node& group);
/// The group of a state; null when it has none.
const Node* stateOf(const Version& version, const Node& rollover, MouseState state);
std::string soundOf(const Version& version, const Node& rollover, MouseState state);
/// The innermost open container, if it is a rollover.
const Node* openRollover(const Version& version);

/// The same drawing with all rollovers in one state, as far as they have it.
Version withStates(const Version& version, MouseState state);

/// Also when nothing is in that state yet.
void showState(Draft& draft, NodeId rollover, MouseState state);
/// After its contents have changed: its frame fits again, and it shows its normal state. One that
/// holds nothing any more goes.
void finishRollover(Draft& draft, NodeId rollover);

}  // namespace document
namespace document::operations {

Result changeRollover(Work& work, IDrawROStateData& data);

}  // namespace document::operations
