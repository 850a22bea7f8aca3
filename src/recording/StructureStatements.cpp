// Objects are copied, grouped, taken apart and made into others.
#include <algorithm>
#include <map>
#include <unordered_set>

#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Symbols.h"
#include "document/TextShapes.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Symbols.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "module/recording/Statements.h"

using document::Node;
using document::NodeId;
using document::Version;
using Named = VBARecord::Named;

// ---- Members without values

void callMember(VBARecord& macro, const Done& done, const char* member) {
  macro.RecordSelectionCall(done.objects, member);
}

// Differs from callMember only in the flag noRange, for members that are not to be called on a
// named range.
void callOnSelection(VBARecord& macro, const Done& done, const char* member) {
  macro.RecordSelectionCall(done.objects, member, {}, VBARecord::noRange);
}

// Calls the member shape by shape, each by its own path, and only where the operation has changed
// the path of the object. The check for what macros can't reach runs over all objects before the
// first line is written, so that an Unrecordable leaves no half of a statement behind.
void callOnCurves(VBARecord& macro, const Done& done, const char* member) {
  macro.NeedContent(done.objects);
  // The order of this list is the order of the lines in the macro. The partition below puts
  // whatever has no master first and is stable, so that apart from this the order stays as it was.
  Objects objects = objectsMeant(done.before, done.objects, document::toChange);
  // Clones that go before their masters would not follow them any more.
  std::ranges::stable_partition(
      objects, [&](NodeId id) { return document::masterOf(macro.node(id)) == document::noNode; });
  // A macro does not reach the path that an envelope bends, nor the edge of a picture.
  if (std::ranges::any_of(objects, [&](NodeId id) {
        const Node& object = macro.node(id);
        const Node* const now = done.after.find(id);
        // A picture counts as cut when its path after the operation is another one than before.
        // One such object, or one whose path is bent, makes the whole operation unrecordable, also
        // for the others.
        const bool isCut =
            object.pathType == document::PathType::bitmap && now && now->path != object.path;
        return isCut || (object.details && object.details->bends);
      }))
    throw Unrecordable();
  for (const NodeId id : objects) {
    const Node& object = macro.node(id);
    const Node* const now = done.after.find(id);
    // Compares what the paths hold, not the pointers: an object whose path came out equal gets no
    // line, nor does one that is gone or has no path before or after.
    if (!now || !now->path || !object.path || *now->path == *object.path) continue;
    const std::string path = macro.GetShapePath(id);
    // A shape that is no curve yet takes two lines, first the conversion and then the member. The
    // path was fetched once and serves both.
    if (object.pathType != document::PathType::curve) macro.WriteLine(path, ".ConvertToCurves");
    macro.WriteLine(path, ".", member);
  }
}

// ---- Copies

namespace {

/// Writes "Set s2 = s1.Duplicate(1, 0)". `from` and `to` tell which copy is whose.
void writeCopies(VBARecord& macro, const Named& source, const Objects& from, const Objects& to,
                 std::string_view arguments) {
  // The macro may hold the originals in another order than `from`, so the copies are put into that
  // order. With from = {a, b}, to = {x, y} and source.order = {b, a}, made is {y, x}, and later
  // lines that pick a copy from the range get the right one.
  const Objects made = inOrderOf(source.order, from, to);
  // One shape with one copy gets a shape variable. Everything else gets a range: a range gives one
  // by Duplicate itself, while a shape or the selection must be asked for it by DuplicateAsRange.
  if (source.kind == Named::shape && made.size() == 1) {
    const std::string name = macro.DeclareShapeVariable(made.front());
    macro.WriteLine("Set ", name, " = ", source.text, ".Duplicate(", arguments, ")");
  } else {
    const std::string name = macro.DeclareRange("dup", made);
    macro.WriteLine("Set ", name, " = ", source.text,
                    source.kind == Named::range ? ".Duplicate(" : ".DuplicateAsRange(", arguments,
                    ")");
  }
  // Where the call was made on the selection, the copies are the selection afterwards. Otherwise
  // the record of what is selected stays as RecordSelectionChange left it.
  if (source.isSelection()) macro.SetCurrentSelection(made);
}

/// Copies have the effects of their originals, in whatever drawing the macro runs: only those are
/// named from which all is made.
void leaveOutEffects(const Version& before, Objects& originals, Objects& copies) {
  // Taken before anything is left out, so that each group is judged by the full list. For
  // originals {A, B, G} with G an effect group controlled by A and B, and copies {a, b, g}, there
  // remain {A, B} and {a, b}. If B were not among the originals, G would stay.
  const std::unordered_set<NodeId> all(originals.begin(), originals.end());
  const auto isMadeOfOthers = [&](NodeId id) {
    const Node& node = *before.find(id);
    return document::isEffectGroup(node) &&
           std::ranges::all_of(document::controlsOf(node),
                               [&](NodeId control) { return all.contains(control); });
  };
  Objects kept, made;
  for (std::size_t i = 0; i < originals.size(); ++i) {
    if (isMadeOfOthers(originals[i])) continue;
    kept.push_back(originals[i]);
    // There may be fewer copies than originals. Those without a partner stay in `kept` alone, and
    // the two lists then differ in length.
    if (i < copies.size()) made.push_back(copies[i]);
  }
  originals = std::move(kept);
  copies = std::move(made);
}

/// Those that were moved away from the viewer lie behind their originals. Both are told from the
/// back.
void sayWhatLiesBehind(VBARecord& macro, const Objects& originals, const Objects& copies,
                       const Version& after) {
  // Copies are sorted by the parent they have now, since order can only be compared among children
  // of one parent. Within each entry they keep their order from the back, so its front is the
  // hindmost.
  std::map<NodeId, Objects> beside;
  for (const NodeId copy : copies) beside[after.find(copy)->parent].push_back(copy);
  for (const NodeId id : originals) {
    const Node& original = *after.find(id);
    // Extracting takes the whole entry out, so only the first, hindmost original of a parent
    // decides. With originals 10 and 11 and copies 20 and 21 on one layer, 10 takes both copies:
    // if 20 lies behind 10, both are sent behind it, and 11 finds nothing left.
    const auto those = beside.extract(original.parent);
    if (!those || !after.isBehind(*after.find(those.mapped().front()), original)) continue;
    macro.RecordSelectionCall(those.mapped(), joined("OrderBackOf ", macro.GetShapePath(id)));
  }
}

// No offset gives an empty text, so the call is written with empty brackets. Otherwise it is both
// distances, converted by the macro and separated by a comma.
std::string offsetText(const VBARecord& macro, Point offset) {
  return offset == Point() ? std::string()
                           : joined(macro.Width(offset.x), ", ", macro.Height(offset.y));
}

}  // namespace

Objects withShapes(const Done& done, Objects objects) {
  // The count is fixed before the loop because shapes are appended to the same list. They are not
  // looked at in their turn.
  for (std::size_t i = 0, count = objects.size(); i < count; ++i) {
    const NodeId shape = document::shapeFilledBy(*done.before.find(objects[i]));
    const Node *const before = done.before.find(shape), *const now = done.after.find(shape);
    // A shape went along if it has another parent or another transformation than before. One that
    // was made or deleted by the operation has no node on one side and is not added.
    const bool wentAlong =
        before && now &&
        (before->parent != now->parent || before->transformation != now->transformation);
    // Two texts may fill the same shape, or the user may have selected it too; it must be named
    // only once.
    if (wentAlong && std::ranges::count(objects, shape) == 0) objects.push_back(shape);
  }
  return objects;
}

Objects originalsOf(const Done& done, const Objects& copies, bool isStacked) {
  const auto all = [&](document::Partners partners) {
    return isStacked
               ? inStackingOrder(done.before, nodesMeant(done.before, done.objects, {}, partners))
               : nodesMeant(done.before, done.objects, document::toChange, partners);
  };
  // Whether the copies include shapes that go with words is told by the count alone. If the list
  // with all partners is as long as the copies, it is taken as it is; otherwise the list with
  // effects only is returned, whatever its length. Callers pair both lists by index, so the order
  // must match that of the copies.
  Objects whole = all(document::Partners::together);
  return whole.size() == copies.size() ? whole : all(document::Partners::effects);
}

Objects copied(VBARecord& macro, const Done& done, const document::Nodes& copies) {
  // Without copies the macro goes on looking at the drawing before the operation. In the other
  // case it has moved on to the one after, where the copies are. Callers that ask the macro for
  // nodes must reckon with both.
  if (copies.empty()) return withShapes(done, done.objects);
  // Stacked, from the back, as the copies are expected here and as sayWhatLiesBehind needs them.
  Objects made = idsOf(copies), originals = originalsOf(done, made, true);
  leaveOutEffects(done.before, originals, made);
  const Named source = macro.RecordSelectionChange(originals);
  writeCopies(macro, source, originals, made, {});
  macro.LoseInCopies(done.before, originals, done.after, made);
  // Must come after the duplicating is written, which speaks of the originals in the old drawing,
  // and before the ordering, which speaks of copies that only the new one has.
  macro.See(done.after);
  sayWhatLiesBehind(macro, originals, made, done.after);
  return made;
}

// A plain shift goes into the arguments of Duplicate. Any other change is written as copies made
// in place, followed by the transformation of these copies.
void writeDuplicate(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawDuplicateData>();
  const std::optional<Point> offset = data.offset();
  // Asked before anything is written, since it may refuse the operation. A plain shift needs no
  // matrix and so no such question.
  if (!offset) needNoLabels(done, data.ground);
  Objects copies = idsOf(data.duplicates), originals = originalsOf(done, copies);
  leaveOutEffects(done.before, originals, copies);
  const Named source = macro.RecordSelectionChange(originals, VBARecord::ordered);
  writeCopies(macro, source, originals, copies, offsetText(macro, offset.value_or(Point())));
  macro.LoseInCopies(done.before, originals, done.after, copies);
  if (offset) return;
  // The copies exist only in the drawing after the operation, so the macro has to look at that
  // before they can be transformed.
  macro.See(done.after);
  transformBy(macro, copies, data.change);
}

void writeClone(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawCloneData>();
  const Named source = macro.RecordSelectionChange(done.objects, VBARecord::ordered);
  // They come in the order in which their masters are painted.
  const Objects clones = idsOf(data.clones);
  macro.LoseInCopies(done.before, source.order, done.after, clones);
  // Even a single clone gets a range variable: CloneAsRange is used for a shape as well, unlike in
  // writeCopies.
  const std::string name = macro.DeclareRange("dup", clones);
  macro.WriteLine("Set ", name, " = ", source.text,
                  source.kind == Named::range ? ".Clone(" : ".CloneAsRange(",
                  offsetText(macro, data.offset), ")");
  if (source.isSelection()) macro.SetCurrentSelection(clones);
}

void writeDelete(VBARecord& macro, const Done& done, const char*) {
  macro.RecordSelectionCall(done.objects, "Delete");
}

// ---- Order and groups

void writeOrder(VBARecord& macro, const Done& done, const char* member) {
  const NodeId reference = done.as<IDrawArrangeData>().reference.GetStaticID();
  // The reference is needed besides the objects, because the line names it as an argument: the
  // member, a space, then the path of the reference.
  macro.Need({reference});
  macro.Need(done.objects);
  macro.RecordSelectionCall(done.objects, joined(member, " ", macro.GetShapePath(reference)));
}

void writeGroup(VBARecord& macro, const Done& done, const char*) {
  const NodeId group = done.as<IDrawGroupData>().group.GetStaticID();
  // An object and its shadow are several only where both are selected.
  const bool isAlone = withoutOwned(done.before, done.objects).size() == 1;
  // Here the selection itself is written and grouped as ActiveSelection, so that what belongs to
  // the one object comes along. Several objects are named in whatever way the macro finds best.
  if (isAlone) macro.RecordSelection(done.objects);
  const Named members =
      isAlone ? Named{"ActiveSelection"} : macro.RecordSelectionChange(done.objects);
  const std::string name = macro.DeclareShapeVariable(group);
  macro.WriteLine("Set ", name, " = ", members.text, ".Group");
  if (members.isSelection())
    macro.SetCurrentSelection(Objects{group});
  else
    macro.SetCurrentSelection({});
}

void writeUngroup(VBARecord& macro, const Done& done, const char* member) {
  const Named groups = macro.RecordSelectionChange(done.objects);
  // Compared as a string_view, since two pointers to char would be compared by address.
  const bool isDeep = std::string_view(member) == "UngroupAllEx";
  Objects members;
  // Collects what the range will hold, in the drawing before, where the groups still stand. For a
  // group of a and H, with H holding b and c, UngroupAllEx gives a, b, c, and any other member
  // gives a, H. The lambda gets itself as an argument because it can't call itself by name.
  const auto add = [&](const Node& node, bool opens, const auto& self) -> void {
    if (!opens || !isUngroupable(done.before, node)) return members.push_back(node.id);
    done.before.forEachChild(node, [&](const Node& child) { self(child, isDeep, self); });
  };
  // The groups selected are opened in either case; `isDeep` decides only about those inside. The
  // order is that in which the macro holds the groups.
  for (const NodeId id : groups.order) add(*done.before.find(id), true, add);
  const std::string name = macro.DeclareRange("grp", members);
  macro.WriteLine("Set ", name, " = ", groups.text, ".", member);
  macro.SetCurrentSelection(std::move(members));
}

// ---- Objects that become others

void writeBreakApart(VBARecord& macro, const Done& done, const char*) {
  if (done.objects.size() != 1) throw Unrecordable();
  macro.NeedWords(done.objects.front());
  const Named whole = macro.RecordSelectionChange(done.objects);
  const auto& pieces = done.operation.result();
  // Without a told result the range is declared with no known objects. The line is written all the
  // same.
  const std::string name = macro.DeclareRange("brk", pieces ? *pieces : Objects());
  macro.WriteLine("Set ", name, " = ", whole.text, ".BreakApartEx()");
  macro.SetCurrentSelection({});
}

void writeShaping(VBARecord& macro, const Done& done, const char*) {
  using Shaping = IDrawShapingData::Kind;
  const auto& data = done.as<IDrawShapingData>();
  const NodeId result = data.result.GetStaticID();
  // The operation may leave no object, and then there is nothing that the variable could stand
  // for.
  if (!done.after.find(result)) throw Unrecordable();
  if (!data.isShaping) {
    // Macros leave a single object as it is, also a group.
    if (done.objects.size() < 2) throw Unrecordable();
    const Named parts =
        macro.RecordSelectionChange(done.objects, VBARecord::noRange | VBARecord::ordered);
    const std::string name = macro.DeclareShapeVariable(result);
    macro.WriteLine("Set ", name, " = ", parts.text, ".Combine");
    return macro.SetCurrentSelection({});
  }
  const char* const method = data.kind == Shaping::weld         ? "Weld"
                             : data.kind == Shaping::intersect  ? "Intersect"
                             : data.kind == Shaping::trimHidden ? nullptr
                                                                : "Trim";
  // Trimming what is hidden has no method here and ends as a comment. This comes before the check
  // of the count, so it is a comment for a single object too.
  if (!method) return writeUnsupported(macro, done, "ShapingCommand");
  if (done.objects.size() < 2) throw Unrecordable();
  macro.Need(done.objects);
  // The first object is the target, the others are the sources. For objects {5, 6, 7} the call is
  // made on 6 and 7, with 5 as its first argument.
  const std::string target = macro.GetShapePath(done.objects.front());
  const Objects others(done.objects.begin() + 1, done.objects.end());
  const Named sources =
      macro.RecordSelectionChange(others, VBARecord::noRange | VBARecord::ordered);
  const std::string name = macro.DeclareShapeVariable(result);
  macro.WriteLine("Set ", name, " = ", sources.text, ".", method, "(", target, ", ",
                  boolText(data.keepsSources), ", ", boolText(data.keepsTarget), ")");
  macro.SetCurrentSelection({});
}

void writeReplacement(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawReplaceData>();
  const NodeId other = data.other.GetStaticID();
  // Only the case of one object whose replacement was moved into its place is written; a copy put
  // there is not.
  if (!data.isMoved || done.objects.size() != 1) throw Unrecordable();
  macro.Need({done.objects.front(), other});
  macro.WriteLine(macro.GetShapePath(done.objects.front()), ".ReplaceWith ",
                  macro.GetShapePath(other));
  macro.SetCurrentSelection({});
}

void writeSeparation(VBARecord& macro, const Done& done, const char*) {
  macro.RecordSelectionCall(done.objects, "Separate", {}, VBARecord::noRange);
  macro.SetCurrentSelection({});
}

void writeOutlineToObject(VBARecord& macro, const Done& done, const char*) {
  Objects made = idsOf(done.as<IDrawOutlineToObjectData>().newObjects);
  // An entry may be empty, so these go before the lists are counted and before the first one is
  // used for a name.
  std::erase(made, document::noNode);
  if (made.empty()) throw Unrecordable();
  // A group leaves an outline of each member: only the first ones are told.
  const auto isNew = [](const document::Change& change) { return !change.before; };
  // Counts the nodes that only the later drawing has. If a group left three outlines and one is
  // told, 3 is not 1, and no variable may claim to hold the result.
  const bool tellsAll =
      std::ranges::count_if(diff(done.before, done.after), isNew) == std::ssize(made);
  // No named range, because the last line below works on ActiveSelectionRange and so needs the
  // objects to be selected.
  const Named sources = macro.RecordSelectionChange(done.objects, VBARecord::noRange);
  if (sources.kind == Named::shape) {
    if (!tellsAll) {
      macro.WriteLine(sources.text, ".Outline.ConvertToObject");
      return macro.SetCurrentSelection({});
    }
    const std::string name = macro.DeclareShapeVariable(made.front());
    return macro.WriteLine("Set ", name, " = ", sources.text, ".Outline.ConvertToObject");
  }
  // The outlines are told in the order of the objects, so they are known in the range only if the
  // macro has these in the same order. Otherwise the variable is declared with nothing in it, and
  // later lines can't pick a wrong outline from it.
  const std::string name =
      macro.DeclareRange("otl", tellsAll && sources.order == done.objects ? made : Objects());
  macro.WriteLine("Set ", name, " = ActiveSelectionRange.ConvertOutlineToObject");
  macro.SetCurrentSelection({});
}

// ---- Locks, clones, containers

void writeLock(VBARecord& macro, const Done& done, const char*) {
  if (done.as<IDrawLockData>().isLocked) {
    macro.RecordSelectionCall(done.objects, "Locked = True", "Lock");
  } else {
    macro.Need(done.objects);
    // What is locked can't be selected.
    for (const NodeId id : done.objects) macro.WriteLine(macro.GetShapePath(id), ".Locked = False");
  }
  macro.SetCurrentSelection({});
}

void RecordUnlockingAll(VBARecord& macro, const Objects& objects) {
  // The variable is filled from the selection, which gives the objects in reverse. Keeping the
  // order as it came would make later lines name the wrong one.
  const Objects selected(objects.rbegin(), objects.rend());
  macro.WriteLine(macro.GetPagePath(macro.version().data().activePage), ".UnlockAllShapes");
  macro.WriteLine("Set ", macro.DeclareRange("unlocked", selected), " = ActiveSelectionRange");
  macro.SetCurrentSelection(selected);
}

void writeCloneLinks(VBARecord& macro, const Done& done, const char*) {
  macro.Need(done.objects);
  const document::OwnOfClone& parts = done.as<IDrawRevertToMasterData>().parts;
  // Made once for all objects, since the same parts are given back to each.
  std::vector<const char*> linked;
  if (parts.fill) linked.push_back("FillLinked");
  if (parts.outline) linked.push_back("OutlineLinked");
  if (parts.shape) linked.push_back("ShapeLinked");
  if (parts.transformation) linked.push_back("TransformLinked");
  if (parts.colourMask) linked.push_back("BitmapColorMaskLinked");
  for (const NodeId id : done.objects) {
    const Node& clone = *done.before.find(id);
    if (!clone.details || clone.details->links.find(document::LinkRole::master) == document::noNode)
      continue;
    const std::string link = macro.GetShapePath(id) + ".CloneLink";
    // If the clone gives up all that it had of its own, one call does it. With its own fill and
    // outline, giving back both writes RestoreAllLinks, giving back the fill alone writes
    // FillLinked = True. Two parts out of three make a With block.
    if (clone.details->links.own == parts) {
      macro.WriteLine(link, ".RestoreAllLinks");
    } else if (linked.size() == 1) {
      macro.WriteLine(link, ".", linked.front(), " = True");
    } else if (!linked.empty()) {
      macro.BeginWith(link);
      for (const char* const part : linked) macro.WriteLine(".", part, " = True");
      macro.EndWith();
    }
  }
}

void writePlaceInside(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawInsetraPlaceInsideData>();
  const NodeId container = data.container.GetStaticID();
  macro.Need({container});
  // Macros take the whole group of a shape, and fill all its members.
  if (document::outermost(done.before, macro.node(container)).id != container) throw Unrecordable();
  macro.RecordSelectionCall(done.objects, joined("AddToInsetra ", macro.GetShapePath(container),
                                                 ", ", boolText(data.centres)));
  macro.SetCurrentSelection({});
}

namespace {

/// With all that lies in it.
void needContainer(const VBARecord& macro, NodeId container) {
  const Version& version = macro.version();
  // Collects the container and the direct children of the group inside, and asks for all of them
  // in one call.
  Objects needed{container};
  if (const Node* const contents = document::groupInside(version, macro.node(container)))
    version.forEachChild(*contents, [&](const Node& each) { needed.push_back(each.id); });
  macro.Need(needed);
}

}  // namespace

void writeContainer(VBARecord& macro, const Done& done, const char* member) {
  // Serves two operations with different data, and both tell the container. The pointer is null
  // for the one that isn't an edit.
  const auto* const edit = done.operation.data<IDrawInsetraEditData>();
  const NodeId container = edit ? edit->container.GetStaticID()
                                : done.as<IDrawInsetraExtractData>().container.GetStaticID();
  const auto &before = done.before.data().openContainers, &after = done.after.data().openContainers;
  // Fewer open containers after than before means that one was left, for instance 2 and then 1.
  // That needs no call on the container, so it returns before asking for its contents.
  if (after.size() < before.size()) return macro.RecordLeaving(container);
  needContainer(macro, container);
  const Node& holder = macro.node(container);
  if (holder.treeNodeType == document::TreeNodeType::symbolInstance) {
    // Macros open the first one that they can.
    const NodeId first = document::reachableInstance(done.before, document::definitionOf(holder));
    // A definition is opened through an instance. If the macro would get in by another one than
    // the user did, the places inside would differ, so this is not recorded.
    if (first != container) throw Unrecordable();
    macro.WriteLine(macro.GetShapePath(container), ".Symbol.Definition.RunDefinitionCommand");
  } else {
    macro.WriteLine(macro.GetShapePath(container), ".Insetra.", member);
  }
  // Comes after the line is written, since the path names the container as seen from outside.
  macro.FollowInto(container);
  macro.SetCurrentSelection({});
}

void writeSymbolOpening(VBARecord& macro, const Done& done, const char*) {
  // The last entry is the one opened latest. The list can't be empty here: this is for operations
  // that have opened something.
  const NodeId instance = done.after.data().openContainers.back();
  // One that is there only meanwhile can't be named.
  if (!done.before.find(instance)) throw Unrecordable();
  needContainer(macro, instance);
  macro.WriteLine(macro.GetShapePath(instance), ".Symbol.Definition.RunDefinitionCommand");
  macro.FollowInto(instance);
  macro.SetCurrentSelection({});
}

void writeRollover(VBARecord&, const Done& done, const char*) {
  // What it shows makes a difference to the macro only where new objects would go into it.
  const bool isOnlyShown = done.as<IDrawROStateData>().change == IDrawROStateData::Change::show;
  // Either this refuses, or it writes nothing at all: merely showing another state passes silently
  // as long as no rollover was open before.
  if (!isOnlyShown || document::openRollover(done.before)) throw Unrecordable();
}
