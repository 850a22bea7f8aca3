/*
 * Keeps the lists of actions that frames and objects carry, turns them into tagged bytes and back,
 * and mends them when frames or labels change. An object has its whole list in one property, while
 * a frame has its label in its note and the rest as bytes beside it. Changes to objects go through
 * the log and end in setBehaviours; those to frames are handed on as a frame note. followFrames
 * and followLabel work on a draft instead and reach both stores through changeActions.
 */
#include "document/operations/Behaviours.h"

#include <algorithm>
#include <cstring>

#include "base/Wire.h"
#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/NumberedProperties.h"
#include "document/TransactionTable.h"
#include "document/Within.h"
#include "document/operations/Rollovers.h"
#include "document/operations/TimeLines.h"
#include "document/operations/WebAddresses.h"
#include "names/texts/operations.h"

using document::Node;
using document::Version;

namespace {

using Bytes = std::vector<std::byte>;

}  // namespace

// A handle without a document is refused here, before anything is logged; setBehaviours refuses
// one whose object it does not find.
Result LogBehaviors(const WNodeHandle& object, const Each<BEHAVIOR_LIST_PROP>& each) {
  ZAdadTransDoc* const document = object.GetDocument();
  if (!document) return document::refused(texts::operationNoObject);
  IDrawBehaviorsData data{.object = object, .each = each};
  return document::log(*document, document::Operation::behaviours, data);
}

// A node without the property gives the default list, for which isEmpty() holds, so callers need
// no check of their own.
BEHAVIOR_LIST_PROP behavioursOf(const Node& node) {
  const Bytes* const bytes = document::findProperty<Bytes>(node, document::behavioursProperty);
  return bytes ? document::behavioursFrom(
                     {reinterpret_cast<const char*>(bytes->data()), bytes->size()})
               : BEHAVIOR_LIST_PROP();
}

Result LogFrameBehaviors(ZAdadTransDoc& document, int frame, const BEHAVIOR_LIST_PROP& list) {
  document::FrameNote note{.label = list.label};
  // The label stands beside the actions.
  BEHAVIOR_LIST_PROP rest = list;
  rest.label.clear();
  // The comparison is with a whole default list, not with isEmpty(). A list that has only a label
  // stores no action bytes, but one with frameFlag off does even without records, as the flag
  // travels in these bytes.
  if (!(rest == BEHAVIOR_LIST_PROP())) note.actions = document::toBytes(rest);
  return LogFrameNote(document, frame, note);
}

BEHAVIOR_LIST_PROP behavioursOfFrame(const Version& version, int frame) {
  const document::FrameNote& note = document::noteOf(version, frame);
  BEHAVIOR_LIST_PROP list = document::behavioursFrom(note.actions);
  // The label of the note wins over one that the bytes may hold.
  list.label = note.label;
  return list;
}

bool showsLabelOf(const Version& version, int frame) {
  const BEHAVIOR_LIST_PROP list = behavioursOfFrame(version, frame);
  return list.frameFlag && !list.label.empty();
}

bool doesSomething(const Version& version, int frame) {
  return !behavioursOfFrame(version, frame).records.empty();
}

// A web address is enough by itself. Otherwise the object has to show some mouse state, and one of
// its states needs a sound or an action other than a link or sound. States without a group count
// for nothing.
bool doesSomething(const Version& version, const Node& object) {
  if (!document::webAddressOf(object).address.empty()) return true;
  if (document::shownStateOf(object) == document::MouseState::none) return false;
  return std::ranges::any_of(document::mouseStates, [&](document::MouseState state) {
    const Node* const group = stateOf(version, object, state);
    // Links and sounds are told elsewhere; the list only keeps their place.
    const auto isOwn = [](const BEHAVIORITEM& item) {
      return item.kind != BEHAVIORITEM::link && item.kind != BEHAVIORITEM::sound;
    };
    return group && (!soundOf(version, object, state).empty() ||
                     std::ranges::any_of(behavioursOf(*group).records, isOwn));
  });
}

int frameLedTo(const Version& version, int from, const BEHAVIORITEM& action) {
  // The sum is made in 64 bits and only then brought into 1 to mostFrames, so that a large step
  // cannot overflow. From frame 5, a step of -10 leads to frame 1.
  const auto bounded = [](std::int64_t frame) {
    return int(std::clamp<std::int64_t>(frame, 1, document::mostFrames));
  };
  if (action.mode == goingTo::frame) return bounded(action.number);
  if (action.mode == goingTo::step) return bounded(std::int64_t(from) + action.number);
  const auto& notes = version.data().frameNotes;
  // An empty text has to stop here, as it would otherwise match the first note that has no label.
  if (!notes || action.text.empty()) return 0;
  const auto found =
      std::ranges::find(*notes, action.text, [](const auto& note) { return note.second.label; });
  return found == notes->end() ? 0 : found->first;
}

namespace document {

namespace {

BEHAVIORITEM itemIn(wire::Reader in) {
  // A record without field 1 counts as play, not as none, which is the default of the struct. Only
  // damaged bytes give none, and behavioursFrom leaves such an item out.
  BEHAVIORITEM item{.kind = BEHAVIORITEM::play};
  while (in.next()) {
    switch (in.field()) {
      case 1:
        item.kind = in.integer<std::uint32_t>();
        break;
      case 2:
        item.target = in.text();
        break;
      case 3:
        item.mode = in.integer<std::uint32_t>();
        break;
      case 4:
        item.number = in.integer<std::int32_t>();
        break;
      case 5:
        item.text = in.text();
        break;
      case 6:
        item.text2 = in.text();
        break;
      default:
        break;
    }
  }
  return in.ok() ? item : BEHAVIORITEM();
}

}  // namespace

BEHAVIOR_LIST_PROP behavioursFrom(std::string_view bytes) {
  BEHAVIOR_LIST_PROP list;
  wire::Reader in(bytes);
  while (in.next()) {
    if (in.field() == 1) list.label = in.text();
    if (in.field() == 2) list.frameFlag = in.integer() != 0;
    if (in.field() != 3) continue;
    BEHAVIORITEM item = itemIn(in.inside());
    if (in.ok() && item.kind != BEHAVIORITEM::none) list.records.push_back(std::move(item));
  }
  return list;
}

// Apart from the kind, only what differs from the defaults is written, since the reader starts
// from these. That is why frameFlag is written just when it is off.
std::string toBytes(const BEHAVIOR_LIST_PROP& list) {
  wire::Writer out;
  if (!list.label.empty()) out.text(1, list.label);
  if (!list.frameFlag) out.integer(2, 0);
  for (const BEHAVIORITEM& item : list.records) {
    out.message(3, [&] {
      out.integer(1, item.kind);
      if (!item.target.empty()) out.text(2, item.target);
      if (item.mode != 0) out.integer(3, item.mode);
      if (item.number != 0) out.integer(4, item.number);
      if (!item.text.empty()) out.text(5, item.text);
      if (!item.text2.empty()) out.text(6, item.text2);
    });
  }
  return out.take();
}

namespace {

Bytes storedBytes(const BEHAVIOR_LIST_PROP& list) {
  const std::string text = toBytes(list);
  Bytes bytes(text.size());
  std::memcpy(bytes.data(), text.data(), bytes.size());
  return bytes;
}

/// Calls `change(frame, action)` with all actions of this movie; the frame is 0 for those of
/// buttons. Of these only the meant ones are asked.
void changeActions(
    Draft& draft, const std::function<void(int, BEHAVIORITEM&)>& change,
    const std::function<bool(const Node&)>& isMeant = [](const Node&) { return true; }) {
  // The list comes by value, so that callers can compare it with the one before and write only
  // real changes. Actions with a target are passed over: their frames and labels are not those of
  // this drawing.
  const auto changed = [&change](BEHAVIOR_LIST_PROP list, int frame) {
    for (BEHAVIORITEM& action : list.records)
      if (action.target.empty()) change(frame, action);
    return list;
  };
  if (const auto notes = draft.version().data().frameNotes) {
    for (const auto& [frame, note] : *notes) {
      const BEHAVIOR_LIST_PROP before = behavioursFrom(note.actions);
      const BEHAVIOR_LIST_PROP now = changed(before, frame);
      if (now == before) continue;
      FrameNote other = note;
      other.actions = toBytes(now);
      setNote(draft, frame, std::move(other));
    }
  }
  // Taken after the notes are done, and kept as a copy, so that the walk does not run over what
  // changeDetails is changing.
  const Version version = draft.version();
  forEachInDrawing(version, [&](const Node& node) {
    if (!findProperty<Bytes>(node, behavioursProperty) || !isMeant(node)) return;
    const BEHAVIOR_LIST_PROP before = behavioursOf(node), now = changed(before, 0);
    if (now == before) return;
    draft.changeDetails(node.id, [&](Details& details) {
      details.properties[behavioursProperty] = storedBytes(now);
    });
  });
}

// The kind has to be asked along with the mode, because the same number means something else
// elsewhere: 1 is a frame for goTo, but a symbol for loadMovie.
bool goesToFrame(const BEHAVIORITEM& action) {
  return (action.kind == BEHAVIORITEM::goTo && action.mode == goingTo::frame) ||
         (action.kind == BEHAVIORITEM::waitForLoad && action.mode == waitingFor::frame);
}

bool goesToLabel(const BEHAVIORITEM& action) {
  return (action.kind == BEHAVIORITEM::goTo && action.mode == goingTo::label) ||
         (action.kind == BEHAVIORITEM::waitForLoad && action.mode == waitingFor::label);
}

}  // namespace

void followFrames(Draft& draft, const std::function<int(int)>& placeOf) {
  // What led to a frame that goes leads to the next one that is left.
  const auto placeNear = [&](int frame) {
    // If frames 3 and 4 go and frame 5 becomes 3, then 3, 4 and 5 all give 3. Where nothing is
    // left further on, the search turns back towards frame 1.
    frame = std::clamp(frame, 1, mostFrames);
    for (int next = frame; next <= mostFrames; ++next)
      if (const int place = placeOf(next)) return place;
    while (frame > 1 && placeOf(frame) == 0) --frame;
    return std::max(placeOf(frame), 1);
  };
  // Labels are looked up in the state from before the changes, which is also the numbering that
  // placeOf expects.
  const Version version = draft.version();
  const auto frameOfLabel = [&version](const BEHAVIORITEM& action) {
    // The action made here has mode 0, a label, so that waitForLoad is looked up like goTo. The
    // starting frame 1 plays no part in that.
    return goesToLabel(action)
               ? frameLedTo(version, 1, {.kind = BEHAVIORITEM::goTo, .text = action.text})
               : 0;
  };
  const auto nameFrame = [](BEHAVIORITEM& action, int frame) {
    action.mode = action.kind == BEHAVIORITEM::goTo ? std::uint32_t(goingTo::frame)
                                                    : std::uint32_t(waitingFor::frame);
    action.number = frame;
    action.text.clear();
  };
  // A label whose frame stays needs no change, as it moves along with the frame. Only when that
  // frame goes does the action get a number instead.
  const auto follow = [&](int frame, BEHAVIORITEM& action) {
    if (const int labelled = frameOfLabel(action); labelled > 0 && placeOf(labelled) == 0) {
      nameFrame(action, placeNear(labelled));
    } else if (goesToFrame(action)) {
      action.number = placeNear(action.number);
    } else if (frame > 0 && action.kind == BEHAVIORITEM::goTo && action.mode == goingTo::step &&
               placeOf(frame) > 0) {
      // Both ends may move, so the step is measured anew. With frames 12 and 13 gone, a step of 5
      // from frame 10 led to 15, which is now 13, and becomes 3. Steps of buttons have no fixed
      // start and stay.
      action.number = placeNear(frame + action.number) - placeOf(frame);
    }
  };
  // On other pages all stays in its frames. The labels are those of all pages and go, so that what
  // led there by one has to name its frame.
  const auto pageBeside = [&version](const Node& node) -> const Node* {
    const Node* const page = version.pageOf(node);
    const bool isHere = !page || page->id == version.data().activePage || page->id == masterPage;
    return isHere ? nullptr : page;
  };
  const auto stay = [&](int frame, BEHAVIORITEM& action) {
    // changeActions filters objects only, so the notes of frames come through this pass too. Their
    // frame is above 0, which leaves them to follow.
    const int labelled = frame == 0 ? frameOfLabel(action) : 0;
    // If the label's frame moves from 8 to 6, the action now names frame 8, where it led on its
    // own page.
    if (labelled > 0 && placeOf(labelled) != labelled) nameFrame(action, labelled);
  };
  changeActions(draft, stay, [&](const Node& node) {
    const Node* const page = pageBeside(node);
    return page && isAnimated(version, *page);
  });
  changeActions(draft, follow, [&](const Node& node) { return !pageBeside(node); });
}

// Covers both goTo and waitForLoad, in frames and in objects on every page that the walk reaches.
void followLabel(Draft& draft, const std::string& before, const std::string& now) {
  changeActions(draft, [&](int, BEHAVIORITEM& action) {
    if (goesToLabel(action) && action.text == before) action.text = now;
  });
}

namespace operations {

Result setBehaviours(Work& work, IDrawBehaviorsData& data) {
  const Node* const object = work.find(data.object);
  if (!object) return refused(texts::operationNoObject);
  const BEHAVIOR_LIST_PROP own = behavioursOf(*object);
  const auto next = data.each.of(own.isEmpty() ? nullptr : &own);
  work.draft.changeDetails(object->id, [&](Details& details) {
    // The property is erased rather than stored empty. isEmpty() does not look at frameFlag, so a
    // list with nothing but that flag goes as well.
    if (!next || next->isEmpty()) {
      details.properties.erase(behavioursProperty);
      return;
    }
    details.properties[behavioursProperty] = storedBytes(*next);
  });
  return {};
}

}  // namespace operations
}  // namespace document
