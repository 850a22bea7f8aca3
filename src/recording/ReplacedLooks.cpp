// What a search has given another look: fills and outlines, as far as they have changed.
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "module/automation/coVGOutline.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"
#include "text/Story.h"

using document::Node;
using document::NodeId;
using fills::Outline;

namespace {

/// The objects that have each value now.
template <class Value>
using Groups = std::vector<std::pair<Value, Objects>>;

// Puts the object with others of an equal value or opens a new group. Groups keep the order in
// which their values first appeared, and values need nothing but a comparison for equality.
template <class Value>
void add(Groups<Value>& groups, const Value& value, NodeId object) {
  const auto same = std::ranges::find(groups, value, &std::pair<Value, Objects>::first);
  same == groups.end() ? groups.push_back({value, {object}}) : same->second.push_back(object);
}

/// A text that gets a fill by a macro has it in all its letters.
bool isOfOneLook(const Node& text) {
  // The text has to have a story. A fill or outline on a single run is enough to say no.
  const text::Story& story = *text.details->story;
  for (int i = 0; i < story.paragraphCount(); ++i) {
    for (const text::Run& run : story.paragraph(i).runs)
      if (run.format->fill || run.format->outline) return false;
  }
  return true;
}

// Objects other than texts pass. A text has to have the same story as before, too, because a
// change within it is more than a new look of the object.
bool canBeTold(const Node& before, const Node& after) {
  return !document::isText(after) ||
         (before.details->story == after.details->story && isOfOneLook(after));
}

void writeFills(VBARecord& macro, const Done& done, const Objects& objects) {
  Groups<fills::Fill> groups;
  for (const NodeId id : objects) {
    const fills::FillPtr &before = done.before.find(id)->fill, &after = done.after.find(id)->fill;
    // A fill that was taken away is not told here.
    if (before == after || !after) continue;
    // All others lie on each object in their own way.
    const bool isShared = after->kind() == fills::FillKind::uniform;
    // Objects with the same uniform fill share one call, while every other fill gets a group for
    // its object alone, even if two are equal.
    isShared ? add(groups, *after, id) : groups.push_back({*after, {id}});
  }
  for (const auto& [fill, filled] : groups) {
    // Caught for each group, so one fill that can't be told leaves a note and the others are still
    // written.
    try {
      RecordFill(macro, filled, fill);
      // With noRange the call goes to a single shape or to the selection, not to a range variable.
      if (fill.overprints)
        macro.RecordSelectionCall(filled, "OverprintFill = True", {}, VBARecord::noRange);
    } catch (const Unrecordable&) {
      macro.WriteUnsupported("Fill");
    }
  }
}

/// As the page shows them.
template <auto value>
auto changedOutlines(const Done& done, const Objects& objects) {
  Groups<std::decay_t<decltype(Outline().*value)>> groups;
  for (const NodeId id : objects) {
    const Node &before = *done.before.find(id), &after = *done.after.find(id);
    // Outlines that were added or taken away are passed over; the comparison needs both.
    if (before.outline == after.outline || !before.outline || !after.outline) continue;
    const Outline now = outlineOnPage(*after.outline, after);
    // Compares this one value as it is on the page, so an object whose width alone has changed is
    // not listed for its colour.
    if (outlineOnPage(*before.outline, before).*value != now.*value) add(groups, now.*value, id);
  }
  return groups;
}

template <auto value>
void writeOutlines(VBARecord& macro, const Done& done, const Objects& objects, WOutlineFlags part) {
  for (const auto& [wanted, outlined] : changedOutlines<value>(done, objects)) {
    // The other values keep their defaults, and part says which one is meant.
    Outline outline;
    outline.*value = wanted;
    RecordOutline(macro, outlined, outline, part);
  }
}

// Each property is told by itself. If three objects get a new width and one of them a new colour,
// the width goes to three and the colour to one.
void writeLooks(VBARecord& macro, const Done& done, const Objects& objects) {
  writeFills(macro, done, objects);
  writeOutlines<&Outline::colour>(macro, done, objects, WOutlineFlags::colour);
  writeOutlines<&Outline::scalesWithObject>(macro, done, objects, WOutlineFlags::scaleWithObject);
  writeOutlines<&Outline::width>(macro, done, objects, WOutlineFlags::width);
  for (const auto& [overprints, outlined] : changedOutlines<&Outline::overprints>(done, objects)) {
    macro.RecordSelectionCall(outlined, "OverprintOutline = " + boolText(overprints), {},
                              VBARecord::noRange);
  }
}

}  // namespace

void writeReplacedLook(VBARecord& macro, const Done& done, const char*) {
  Objects told;
  // Macros select on one page at a time.
  Groups<const Node*> pages;
  for (const NodeId id : done.objects) {
    const Node &before = *done.before.find(id), &after = *done.after.find(id);
    // Macros see a dimension as one object.
    if (done.before.parent(before)->pathType == document::PathType::dimension) throw Unrecordable();
    if (!canBeTold(before, after)) continue;
    told.push_back(id);
    add(pages, done.after.pageOf(after), id);
  }
  macro.Need(told);
  for (const auto& [page, objects] : pages) writeLooks(macro, done, objects);
  // One note stands for however many texts were left out above.
  if (told.size() < done.objects.size()) macro.WriteUnsupported("TextReplace");
}
