// What an animation does by itself: when it comes to a frame, when the pointer
// reaches a button, when somebody clicks on an object. Each of these has a list
// of actions.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/Each.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/WNodeHandle.h"

/// One action. What its kind does not use says nothing.
struct BEHAVIORITEM {
  /// The numbers stand in files; a newer version may have more.
  enum Kind : std::uint32_t {
    play = 0,
    stop = 1,
    goTo = 2,
    loadMovie = 3,
    unloadMovie = 4,
    stopSounds = 5,
    switchQuality = 6,
    showSymbol = 7,
    link = 8,
    sound = 9,
    waitForLoad = 10,
    hideSymbol = 11,
    none = 12
  };

  std::uint32_t kind = none;
  /// The symbol or movie that is meant; empty for the drawing's own.
  std::string target{};
  /// Which form the action has.
  std::uint32_t mode = 0;
  /// A frame, how many frames further, or a level.
  std::int32_t number = 0;
  /// A label, a symbol, a movie, a sound, or where a frame leads to.
  std::string text{};
  /// The symbol that a movie takes the place of, or the browser frame in which
  /// a link opens.
  std::string text2{};

  friend bool operator==(const BEHAVIORITEM&, const BEHAVIORITEM&) = default;
};

// Modes, by what they go by.
namespace goingTo {
enum : std::uint32_t { label = 0, frame = 1, step = 2 };
}
namespace waitingFor {
enum : std::uint32_t { label = 0, frame = 1, symbol = 2 };
}
namespace movieIn {
enum : std::uint32_t { level = 0, symbol = 1 };
}

struct BEHAVIOR_LIST_PROP {
  static constexpr std::size_t longestLabel = 65;

  /// Of frames only: the name by which actions find it.
  std::string label{};
  /// The timeline shows the label.
  bool frameFlag = true;
  std::vector<BEHAVIORITEM> records{};

  bool isEmpty() const { return label.empty() && records.empty(); }
  friend bool operator==(const BEHAVIOR_LIST_PROP&, const BEHAVIOR_LIST_PROP&) = default;
};

struct IDrawBehaviorsData {
  static constexpr IID iid = "{5E0B6C3A-7C7D-4C0B-9A53-0D2F6B1C4201}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::behaviours};
  WNodeHandle object{};
  Each<BEHAVIOR_LIST_PROP> each{};
};

/// An empty list takes the old one away.
Result LogBehaviors(const WNodeHandle& object, const Each<BEHAVIOR_LIST_PROP>& each);

Result LogFrameBehaviors(ZAdadTransDoc& document, int frame, const BEHAVIOR_LIST_PROP& list);

/// Of an object, or of the group of a rollover's state.
BEHAVIOR_LIST_PROP behavioursOf(const document::Node& node);
BEHAVIOR_LIST_PROP behavioursOfFrame(const document::Version& version, int frame);
/// Whether the timeline marks the frame as named, and as one that does
/// something.
bool showsLabelOf(const document::Version& version, int frame);
bool doesSomething(const document::Version& version, int frame);
/// The same for an object: a click on it, or a state of a rollover, does something.
bool doesSomething(const document::Version& version, const document::Node& object);
/// Where an action leads to from a frame; 0 for a label that no frame has.
int frameLedTo(const document::Version& version, int from, const BEHAVIORITEM& action);

namespace document {

struct Work;

/// Damaged bytes give as much of the list as is whole.
BEHAVIOR_LIST_PROP behavioursFrom(std::string_view bytes);
std::string toBytes(const BEHAVIOR_LIST_PROP& list);

class Draft;
/// Actions lead on to the frames to which they led, whatever number these get; `placeOf(frame)`
/// answers 0 for one that goes.
void followFrames(Draft& draft, const std::function<int(int)>& placeOf);
/// The same for the new label of a frame.
void followLabel(Draft& draft, const std::string& before, const std::string& now);

}  // namespace document
namespace document::operations {

Result setBehaviours(Work& work, IDrawBehaviorsData& data);

}  // namespace document::operations
