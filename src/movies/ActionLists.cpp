#include "module/movies/ActionLists.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "module/docview/RolloverStates.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/ObjectKinds.h"
#include "module/web/LinkProperties.h"
#include "module/web/Rollovers.h"
#include "names/texts/movies.h"
#include "names/texts/operations.h"

namespace movies {

namespace {

using document::MouseState;
using document::Node;
using Item = BEHAVIORITEM;

/// Null for frames.
const Node* nodeOf(const WVGDoc& document, const ActionOwner& owner) {
  return document.version().find(owner.object.GetStaticID());
}

/// What has the list: of a rollover the group of its state.
const Node* holderOf(const document::Version& version, const Node& object, MouseState state) {
  return state == MouseState::none ? &object : document::stateOf(version, object, state);
}

Item* itemOf(BEHAVIOR_LIST_PROP& list, Item::Kind kind) {
  const auto found = std::ranges::find(list.records, kind, &Item::kind);
  return found == list.records.end() ? nullptr : &*found;
}

/// What the drawing says elsewhere too stands there alone.
void show(BEHAVIOR_LIST_PROP& list, Item::Kind kind, const std::string& text,
          const std::string& text2 = "") {
  std::erase_if(list.records, [&](const Item& item) {
    return item.kind == kind && (text.empty() || &item != itemOf(list, kind));
  });
  if (text.empty()) return;
  if (!itemOf(list, kind)) list.records.push_back({.kind = kind});
  itemOf(list, kind)->text = text;
  itemOf(list, kind)->text2 = text2;
}

Result setLink(WVGDoc& document, const Node& object, const Item* link, const LinkLook& look) {
  const document::Subject subject(document, {document.handle(object)});
  const URLINFO url = document::webAddressOf(object);
  const TARGETFRAMEINFO target = document::targetFrameOf(object);
  URLINFO wanted = url;
  wanted.address = link ? web::addressFrom(link->text) : std::string();
  if (link) {
    wanted.region = look.region;
    wanted.foreground = look.foreground;
    wanted.background = look.background;
  }
  if (!(wanted == url)) {
    if (Result set = web::applyAddress(subject, wanted); !set) return set;
  }
  const std::string frame = link ? link->text2 : std::string();
  const std::string tip = link ? look.tip : target.comment;
  return target.frame == frame && target.comment == tip
             ? Result()
             : web::applyTargetFrame(subject, {.frame = frame, .comment = tip});
}

Result setSound(WVGDoc& document, const Node& rollover, MouseState state, const Item* sound) {
  const std::string file = sound ? sound->text : std::string();
  if (document::soundOf(document.version(), rollover, state) == file) return {};
  if (Result fits = web::MakeSoundFileName(file); !fits) return fits;
  return LogROStateWithName({document, {document.handle(rollover)}}, state, file);
}

}  // namespace

ActionOwner ownerOf(const WVGDoc& document, const WNodeHandle& object) {
  const Node& node = *document.version().find(object.GetStaticID());
  const MouseState state = document::shownStateOf(node);
  return {.owner = state == MouseState::none ? Owner::object : Owner::rollover,
          .object = object,
          .state = state};
}

ActionOwner ownerAtHand(const WVGDoc& document) {
  if (const Node* const open = document::openRollover(document.version()))
    return ownerOf(document, document.handle(*open));
  // Who has chosen it in the timeline means it, whichever frame is shown.
  const Node* const single = document.GetSelectionInfo().single();
  const bool isFit = single && (single->treeNodeType == document::TreeNodeType::object ||
                                single->treeNodeType == document::TreeNodeType::group);
  return isFit ? ownerOf(document, document.handle(*single))
               : ActionOwner{.frame = document.GetActiveFrame()};
}

BEHAVIOR_LIST_PROP actionsOf(const WVGDoc& document, const ActionOwner& owner) {
  const document::Version& version = document.version();
  if (owner.owner == Owner::frame) {
    BEHAVIOR_LIST_PROP list = behavioursOfFrame(version, owner.frame);
    for (Item& item : list.records) {
      if (item.kind == Item::link) item.text = web::captionOf(item.text);
    }
    return list;
  }
  const Node* const object = nodeOf(document, owner);
  const Node* const holder = object ? holderOf(version, *object, owner.state) : nullptr;
  if (!holder) return {};
  BEHAVIOR_LIST_PROP list = behavioursOf(*holder);
  show(list, Item::link, web::captionOf(document::webAddressOf(*object).address),
       document::targetFrameOf(*object).frame);
  show(list, Item::sound, document::soundOf(version, *object, owner.state));
  return list;
}

LinkLook linkLookOf(const WVGDoc& document, const ActionOwner& owner) {
  const Node* const object = nodeOf(document, owner);
  URLINFO url = object ? document::webAddressOf(*object) : URLINFO();
  if (url.address.empty()) url = web::usualLink();
  return {.region = url.region,
          .foreground = url.foreground,
          .background = url.background,
          .tip = object ? document::targetFrameOf(*object).comment : std::string()};
}

Result setActions(WVGDoc& document, const ActionOwner& owner, const BEHAVIOR_LIST_PROP& wanted,
                  const std::optional<LinkLook>& look) {
  BEHAVIOR_LIST_PROP list = wanted;
  if (owner.owner == Owner::frame) {
    for (Item& item : list.records) {
      if (item.kind == Item::link) item.text = web::addressFrom(item.text);
    }
    if (list == behavioursOfFrame(document.version(), owner.frame)) return {};
    const Result set = LogFrameBehaviors(document, owner.frame, list);
    if (const Item* const link = itemOf(list, Item::link); set && link) {
      web::addRecentText(web::Recent::addresses, link->text);
      web::addRecentText(web::Recent::targetFrames, link->text2);
    }
    return set;
  }
  return document::allOrNothing(document, [&]() -> Result {
    const Node* object = nodeOf(document, owner);
    if (!object || !isFree(document.version(), *object, document::toChange))
      return document::refused(texts::operationNoObject);
    const LinkLook link = look.value_or(linkLookOf(document, owner));
    if (Result set = setLink(document, *object, itemOf(list, Item::link), link); !set) return set;
    object = nodeOf(document, owner);
    if (owner.hasSound()) {
      if (Result set = setSound(document, *object, owner.state, itemOf(list, Item::sound)); !set)
        return set;
      object = nodeOf(document, owner);
    }
    for (Item& item : list.records) {
      if (item.kind == Item::link || item.kind == Item::sound) item = {.kind = item.kind};
    }
    const Node* const holder = holderOf(document.version(), *object, owner.state);
    // An object with no more than its link needs no list.
    if (owner.owner == Owner::object) list.records.clear();
    if (!holder || behavioursOf(*holder) == list) return {};
    return LogBehaviors(document.handle(*holder), Each<BEHAVIOR_LIST_PROP>::alike(list));
  });
}

std::string nameOf(const WVGDoc& document, const ActionOwner& owner, const std::string& label) {
  if (owner.owner == Owner::frame) {
    const std::string frame =
        loadString(texts::actionFrameWord) + ' ' + std::to_string(owner.frame);
    return label.empty() ? frame : '\'' + label + "' - " + frame;
  }
  const Node* const object = nodeOf(document, owner);
  if (!object) return {};
  const std::string name =
      object->name().empty() ? withCapital(kindText(document.version(), *object)) : object->name();
  return owner.owner == Owner::rollover ? name + ": " + GetRolloverStateName(owner.state) : name;
}

std::vector<std::string> symbolNames(const document::Version& version, int frame) {
  std::vector<std::string> names;
  const auto look = [&](const auto& self, const Node& node) -> void {
    // A symbol with key frames is one symbol, and there between them too.
    if (mainKeyFrame(version, node) != node.id) return;
    const std::vector<document::NodeId> sequence = sequenceOf(version, node);
    const bool isSeen =
        frame == 0 || (sequence.empty() ? !timeLineOf(node) || timeLineOf(node)->isSeenIn(frame)
                                        : spanOfSequence(version, sequence).contains(frame));
    if (!isSeen) return;
    if (document::definitionOf(node) != document::noNode && !node.name().empty())
      names.push_back(node.name());
    version.forEachChild(node, [&](const Node& child) { self(self, child); });
  };
  look(look, version.masterPage());
  for (const Node* page : version.pages()) look(look, *page);
  return names;
}

std::vector<std::string> frameLabels(const document::Version& version, int except) {
  std::vector<std::string> labels;
  const auto& notes = version.data().frameNotes;
  if (!notes) return labels;
  for (const auto& [frame, note] : *notes) {
    if (frame != except && !note.label.empty()) labels.push_back(note.label);
  }
  return labels;
}

}  // namespace movies
