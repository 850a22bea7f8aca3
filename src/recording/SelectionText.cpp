// How a macro names several objects at once: by a range that it knows already, as all shapes of a
// page or layer, or by selecting them.
#include <algorithm>

#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "module/automation/ShapeType.h"
#include "module/recording/VBARecord.h"

using document::Node;
using document::NodeId;
using document::noNode;

/// What macros select they have to find by a click, too, in whichever frame.
constexpr document::Bars outOfReach =
    (document::toChoose - document::elsewhere) | document::Bars{document::Bar::locked};

namespace {

/// Whether the user has said so.
bool isAll(const EveryObject& all, const document::DocumentKey* drawing, const Objects& objects) {
  // Equal size and every object contained make the two sets the same, as long as no object is
  // listed twice. Handles carry the drawing, so equal ids in another drawing do not match.
  return all && !objects.empty() && all->size() == objects.size() &&
         std::ranges::all_of(objects,
                             [&](NodeId id) { return all->contains(WNodeHandle(drawing, id)); });
}

/// That alone whose body, contour or shadow this is.
NodeId ownerOf(const Node& object) {
  // The first control of such an effect is its owner. For everything else the answer is noNode.
  const bool isOwned =
      document::isEffectGroup(object) && (object.pathType == document::PathType::extrude ||
                                          object.pathType == document::PathType::contour ||
                                          object.pathType == document::PathType::dropShadow);
  return isOwned ? document::controlsOf(object).front() : noNode;
}

}  // namespace

// If a rectangle and its shadow are both listed, the shadow goes; a shadow listed without its
// rectangle stays. The order of the rest is kept, and all ids have to exist in the version.
Objects withoutOwned(const document::Version& version, Objects objects) {
  const std::unordered_set<NodeId> all(objects.begin(), objects.end());
  std::erase_if(objects, [&](NodeId id) { return all.contains(ownerOf(*version.find(id))); });
  return objects;
}

/// A single shape, or the text that stands for several.
struct VBARecord::Item {
  // If this is noNode, the item is a range: text is its name and members are what it holds.
  NodeId shape = noNode;
  std::string text = {};
  Objects members = {};
};

std::string VBARecord::textOf(const Item& item) const {
  return item.shape == noNode ? item.text : GetShapePath(item.shape);
}

// Lists the shapes from front to back without the missing ones. One unsure layer makes the whole
// answer empty, so an empty list means that the page or layer can't be relied on, or has nothing
// on it.
Objects VBARecord::shapesOn(const Node& pageOrLayer) const {
  Objects shapes;
  const auto add = [&](const Node& layer) {
    layer.children.fromFront([&](NodeId id) {
      if (!missing_.contains(handle(id))) shapes.push_back(id);
    });
    return !unsure_.contains(handle(layer.id));
  };
  bool isSure = true;
  if (pageOrLayer.treeNodeType == document::TreeNodeType::layer) {
    isSure = add(pageOrLayer);
  } else {
    // The &= has no short circuit, so later layers are still added after an unsure one.
    pageOrLayer.children.fromFront([&](NodeId layer) { isSure &= add(node(layer)); });
  }
  return isSure ? shapes : Objects();
}

// Begins with one item for each object and then lets known ranges take the place of their members.
// A range is used only if it fits as a whole; what no range covers stays a single shape.
std::vector<VBARecord::Item> VBARecord::compressed(const Objects& objects, bool isOrdered) const {
  std::vector<Item> items;
  std::unordered_map<NodeId, std::size_t> places;
  for (const NodeId id : objects) {
    places.emplace(id, items.size());
    items.push_back({.shape = id});
  }
  std::vector<bool> isCovered(items.size());
  const auto substitute = [&](Objects members, std::string_view text) {
    // Bodies, contours and shadows that are not listed themselves do not count if their owner is
    // listed. A member that no longer exists stays in, and so keeps the range from fitting.
    std::erase_if(members, [&](NodeId id) {
      const Node* const member = places.contains(id) ? nullptr : version_->find(id);
      return member && places.contains(ownerOf(*member));
    });
    if (members.empty() || members.size() > places.size()) return false;
    const auto anchor = places.find(members.front());
    if (anchor == places.end()) return false;
    const std::size_t first = anchor->second;
    for (std::size_t i = 0; i < members.size(); ++i) {
      const auto found = places.find(members[i]);
      // With order, the members have to stand side by side as in the range. For objects A, B, C, D
      // the range B, C fits at 1 and 2, but C, B does not, as B would have to be at 3.
      if (found == places.end() || (isOrdered && found->second != first + i)) return false;
    }
    for (const NodeId member : members) {
      isCovered[places.at(member)] = true;
      // A member that is taken can't be used by another range.
      places.erase(member);
    }
    // The place of the first member now holds the range itself and has to survive the sweep below.
    isCovered[first] = false;
    items[first] = {.text = std::string(text), .members = members};
    return true;
  };

  if (named_ == everything_ && isAll(everything_, drawing_, objects))
    substitute(objects, joined("all", std::to_string(numbers_.at("all"))));
  // The latest ranges are tried first, and those of other drawings are passed over.
  for (auto range = ranges_.rbegin(); range != ranges_.rend() && !places.empty(); ++range)
    if (range->drawing == drawing_) substitute(range->members, range->name);

  std::vector<Item> left;
  for (std::size_t i = 0; i < items.size(); ++i)
    if (!isCovered[i]) left.push_back(std::move(items[i]));
  return left;
}

// If the user has chosen everything, gives that a variable of its own. This happens only if the
// lines written here would select exactly the same objects; otherwise nothing is written.
void VBARecord::nameEverything(const Objects& objects) {
  if (named_ == everything_ || !isAll(everything_, drawing_, objects)) return;
  const Node* const page = version_->pageOf(node(objects.front()));
  Objects all = page ? shapesOn(*page) : Objects();
  // Leaves out what the written lines will not have in the selection: guidelines, which are
  // removed again, and objects that can't be selected.
  std::erase_if(all, [&](NodeId id) {
    return node(id).pathType == document::PathType::guideline ||
           !isFree(*version_, node(id), document::toSelect - document::elsewhere);
  });
  // Without a page the list is empty and isAll says no, so page is not null below.
  if (!isAll(everything_, drawing_, withoutOwned(*version_, all))) return;
  const std::string path = GetPagePath(page->id);
  WriteLine(path, ".Shapes.All.CreateSelection");
  WriteLine(path, ".FindShapes(Type:=kvtGuidelineShape).RemoveFromSelection");
  const std::string name = joined("all", std::to_string(++numbers_["all"]));
  DeclareVariable(name, "ShapeRange");
  WriteLine("Set ", name, " = ActiveSelectionRange");
  named_ = everything_;
  // The lines above have changed the selection of the running macro, and later calls to select
  // build on that.
  selection_ = std::move(all);
}

// Finds the shortest way to address the objects: a shape by its path, a range by its name, or else
// the selection, for which lines are written first. The caller gets the text to call on, its kind
// and the objects in the order in which the macro will have them.
VBARecord::Named VBARecord::RecordSelectionChange(const Objects& all, unsigned how) {
  Need(all);
  const Objects objects = withoutOwned(*version_, all);
  nameEverything(objects);
  const bool isOrdered = how & ordered;
  const std::vector<Item> items = compressed(objects, isOrdered);
  // Unless it is selected, what an effect has made only follows its objects.
  const bool follows = objects.size() == 1 && document::isEffectGroup(node(objects.front()));
  if (items.size() == 1 && !follows) {
    const Item& item = items.front();
    if (item.shape != noNode) return {textOf(item), Named::shape, objects};
    // A range of one is as good as that one, unless it is selected: later there may be more.
    if (how & noRange && objects.size() == 1 && selection_ != objects)
      return {GetShapePath(objects.front()), Named::shape, objects};
    // With noRange a range of several objects is not returned but selected below.
    if (!(how & noRange)) return {item.text, Named::range, item.members};
  }
  select(objects, items, isOrdered);
  return {"ActiveSelection", Named::selection, *selection_};
}

void VBARecord::RecordSelection(const Objects& objects) {
  Need(objects);
  nameEverything(objects);
  select(objects, compressed(objects, false), false);
}

void VBARecord::select(const Objects& objects, const std::vector<Item>& items, bool isOrdered) {
  for (const NodeId id : objects) {
    // Checked for all objects before the first line is written, so a refusal leaves no half
    // selection behind.
    if (!isFree(*version_, node(id), outOfReach)) throw Unrecordable();
  }
  constexpr std::size_t longestLine = 80;
  // What is added comes before the rest, so the last ones are written first.
  const auto write = [&](const std::vector<Item>& all, std::string_view first,
                         std::string_view next) {
    // A single item is called directly, as in "all1.CreateSelection".
    if (all.size() == 1) return WriteLine(textOf(all.front()), ".", first);
    std::string line, start = joined("ActiveDocument.", first, " ");
    for (auto item = all.rbegin(); item != all.rend(); ++item) {
      line = line.empty() ? textOf(*item) : joined(textOf(*item), ", ", line);
      // The length is tested after adding, so a line may exceed the limit by its last item. If C
      // and D fill the first line, it reads "CreateSelection C, D", and the next one
      // "AddToSelection A, B".
      if (start.size() + line.size() <= longestLine) continue;
      WriteLine(start, std::exchange(line, {}));
      start = joined("ActiveDocument.", next, " ");
    }
    if (!line.empty()) WriteLine(start, line);
  };
  // The order that the selection has afterwards, with ranges spelled out as their members.
  const auto selected = [](const std::vector<Item>& all) {
    Objects order;
    for (const Item& item : all) {
      if (item.shape != noNode) order.push_back(item.shape);
      order.insert(order.end(), item.members.begin(), item.members.end());
    }
    return order;
  };

  // Tries to change the present selection instead of making a new one. This needs a known
  // selection, and the order must not matter.
  if (selection_ && !isOrdered && !isAll(everything_, drawing_, objects)) {
    const std::unordered_set<NodeId> wanted(objects.begin(), objects.end());
    const std::unordered_set<NodeId> present(selection_->begin(), selection_->end());
    Objects added, removed;
    std::ranges::copy_if(objects, std::back_inserter(added),
                         [&](NodeId id) { return !present.contains(id); });
    std::ranges::copy_if(*selection_, std::back_inserter(removed),
                         [&](NodeId id) { return !wanted.contains(id); });
    if (added.empty() && removed.empty()) return;
    // An object that can no longer be named can't be removed by a line, so the selection is then
    // made anew.
    const bool canNameAll = std::ranges::all_of(removed, [&](NodeId id) { return CanName(id); });
    if (canNameAll) {
      const auto addedItems = compressed(added, false), removedItems = compressed(removed, false);
      // With five single shapes selected and a sixth wanted, one item beats six, and a single
      // AddToSelection is written. Exchanging one of two shapes takes two items as well, so it is
      // selected anew.
      if (addedItems.size() + removedItems.size() < items.size()) {
        if (!removed.empty()) write(removedItems, "RemoveFromSelection", "RemoveFromSelection");
        if (!added.empty()) write(addedItems, "AddToSelection", "AddToSelection");
        Objects order = selected(addedItems);
        // What was added comes first, followed by what remains in its old order.
        std::ranges::copy_if(*selection_, std::back_inserter(order),
                             [&](NodeId id) { return wanted.contains(id); });
        selection_ = std::move(order);
        return;
      }
    }
  } else if (selection_ && *selection_ == objects) {
    // Where the order counts, or everything is meant, only the very same list spares the lines.
    return;
  }
  write(items, "CreateSelection", "AddToSelection");
  selection_ = selected(items);
}

VBARecord::Named VBARecord::RecordSelectionCall(const Objects& objects, std::string_view member,
                                                std::string_view memberOfRange, unsigned how) {
  Named named = RecordSelectionChange(objects, how);
  // An empty memberOfRange means that ranges have the same member as shapes.
  const bool isOther = named.kind == Named::range && !memberOfRange.empty();
  WriteLine(named.text, ".", isOther ? memberOfRange : member);
  return named;
}

// Looks for a larger choice from which the objects can be picked by their kind. If three texts are
// meant and the user chose them among five objects, the five are returned, and a loop can test
// each one. If the choice holds a fourth text, or lacks one of the three, the objects come back
// unchanged.
Objects VBARecord::chosenWith(const Objects& objects, const Kind& kind) const {
  const Node* const first = version_->find(objects.front());
  if (!first) return objects;
  Objects chosen;
  if (everything_) {
    for (const WNodeHandle& each : *everything_) chosen.push_back(each.GetStaticID());
  } else if (const auto place = places_.find(handle(first->id)); place != places_.end()) {
    chosen = ranges_[place->second.first].members;
  }
  const auto areMeant = std::ranges::count_if(chosen, [&](NodeId id) {
    const Node* const other = version_->find(id);
    return other && kind.holds(*other);
  });
  const std::unordered_set<NodeId> all(chosen.begin(), chosen.end());
  const bool areAll = std::ranges::all_of(objects, [&](NodeId id) { return all.contains(id); });
  return areAll && areMeant == std::ssize(objects) ? chosen : objects;
}

void VBARecord::RecordOnEach(const Objects& objects, const std::function<void(NodeId)>& write) {
  if (objects.empty()) return;
  const Node* const first = version_->find(objects.front());
  // The first object decides the kind. If the others differ from it, writeLoop finds them not
  // alike and returns plain lines.
  const kvtShapeType type = first ? shapeTypeOf(*first) : kvtShapeType::none;
  const Kind kind{[type](const Node& other) { return shapeTypeOf(other) == type; },
                  [&](const std::string& each) {
                    return joined(each, ".Type = ", Constant("kvtShapeType", int(type)));
                  }};
  // Empty after a loop has been written; otherwise these are the lines one by one.
  for (const std::string& line : writeLoop(objects, kind, write)) WriteLine(line);
}

// Writes a loop or nothing at all: on false the lines of the single objects are dropped, and the
// caller has to tell them another way. It is also true if write gave no lines.
bool VBARecord::RecordAlike(const Objects& objects, const Kind& kind,
                            const std::function<void(NodeId)>& write) {
  return !objects.empty() && writeLoop(objects, kind, write).empty();
}

std::vector<std::string> VBARecord::writeLoop(const Objects& objects, const Kind& kind,
                                              const std::function<void(NodeId)>& write) {
  const std::string each = "eachShape";
  const Objects chosen = chosenWith(objects, kind);
  // Comes before the number of lines is taken, so that TakeBack does not remove the lines written
  // here.
  nameEverything(chosen);
  const std::vector<Item> items = compressed(chosen, false);
  // A loop needs one range that covers everything chosen.
  bool areAlike = items.size() == 1 && items.front().shape == noNode;
  const std::size_t begin = lines().size();
  std::vector<std::string> all, ofEach;
  for (const NodeId id : objects) {
    write(id);
    // Lets write record as usual and takes its lines out again, to compare them or hand them back.
    std::vector<std::string> own = TakeBack(begin);
    all.insert(all.end(), own.begin(), own.end());
    if (!areAlike || own.empty()) continue;
    const std::string path = GetShapePath(id);
    bool isNamed = false;
    for (std::string& line : own) {
      // Other texts have no such letters.
      areAlike &= line.find(".Text.Range(") == line.npos;
      const std::size_t place = line.find(path);
      if (place == line.npos) continue;
      // Lines that differ only in the path of their shape become the same: two shapes, each with a
      // line ".Rotate 90" after its path, both give "eachShape.Rotate 90".
      line.replace(place, path.size(), each);
      isNamed = true;
    }
    if (ofEach.empty()) ofEach = own;
    // Each object has to be named at least once, have the same lines as the first and be of the
    // kind. A text that runs through several frames is not told by a loop.
    areAlike &= isNamed && own == ofEach && kind.holds(node(id)) &&
                (!isText(node(id)) || framesOf(*version_, node(id)).size() == 1);
  }
  if (!areAlike || ofEach.empty()) return all;
  DeclareVariable(each, "Shape");
  WriteLine("For Each ", each, " In ", textOf(items.front()));
  Indent();
  // A kind without a condition takes the range as it is, and the loop has no If.
  if (kind.condition) {
    WriteLine("If ", kind.condition(each), " Then");
    Indent();
  }
  for (const std::string& line : ofEach) WriteLine(line);
  if (kind.condition) {
    Outdent();
    WriteLine("End If");
  }
  Outdent();
  WriteLine("Next");
  return {};
}
