// Transparencies, and lenses through which other objects are seen.
#include "display/Play.h"
#include "document/Reach.h"
#include "document/operations/Properties.h"
#include "effects/lens/Lens.h"
#include "fills/FountainArrow.h"
#include "fills/WFillHandle.h"
#include "module/recording/AlikeObjects.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"

namespace {

// Gives the whole range one set of levels by a single call. Angles and tiles are measured in the
// frame of the first object, which can stand for the others because SeenTransparency also compares
// the levels as they lie on the page. Where the call can't hold the details, a With block is
// opened on what it returns and the details follow inside it.
void writeLevels(VBARecord& macro, const VBARecord::Named& objects, const std::string& target,
                 const fills::Transparency& now) {
  const fills::Frame frame = display::frameOf(macro.version(), macro.node(objects.order.front()));
  const std::string ends =
      joined(std::to_string(int(now.start)), ", ", std::to_string(int(now.end)));
  // Without levels the transparency is uniform, and start is its one value; end is not told.
  if (!now.levels) {
    macro.WriteLine(target, ".ApplyUniformTransparency ", std::to_string(int(now.start)));
  } else if (const auto* const dots = now.levels->as<fills::DotPattern>()) {
    macro.BeginWith(joined(target, ".ApplyPatternTransparency(kvtTwoColorPattern, ",
                           canvasText(macro, *dots), ", 0, ", ends, ", ",
                           boolText(dots->tiling.followsObject), ")"));
    writeTiles(macro, *now.levels, frame);
    macro.EndWith();
  } else if (const auto* const texture = now.levels->as<fills::Texture>()) {
    macro.BeginWith(joined(target, ".ApplyTextureTransparency(", textLiteral(texture->name), ", ",
                           textLiteral(texture->library), ", ", ends, ")"));
    writeTextureDetails(macro, *now.levels, frame);
    macro.EndWith();
  } else {
    // The cast isn't checked here: writeTransparencies refuses with canTell whatever is no
    // fountain, pattern or texture before it gets this far.
    const auto& fountain = *now.levels->as<fills::Fountain>();
    // Turns a grey level into a percentage of transparency, the darker the higher: 255 gives 0 and
    // 0 gives 100. The division drops the rest, so that 128 gives 127 * 100 / 255 = 49.
    const auto percent = [](const fills::Stop& stop) {
      return std::to_string((255 - greyLevel(stop.colour)) * 100 / 255);
    };
    std::string list = joined(
        percent(fountain.stops.front()), ", ", percent(fountain.stops.back()), ", ",
        macro.Constant("kvtFountainFillType", int(fountain.type)), ", ", angleText(fountain, frame),
        ", ", std::to_string(std::min(fountain.steps, mostFountainSteps)), ", ",
        std::to_string(fountain.edgePad), ", ", std::to_string(fountain.midPoint));
    // The centre goes at the end of the list, so that a linear fountain can simply leave it out.
    if (fountain.type != fills::FountainType::linear)
      list +=
          joined(", ", std::to_string(fountain.centreX), ", ", std::to_string(fountain.centreY));
    // The arguments hold just the first and the last stop. Further stops or a span need the block
    // with details.
    if (fountain.stops.size() == 2 && !fountain.span) {
      macro.WriteLine(target, ".ApplyFountainTransparency ", list);
    } else {
      macro.BeginWith(joined(target, ".ApplyFountainTransparency(", list, ")"));
      writeFountainDetails(macro, fountain, frame, true);
      macro.EndWith();
    }
  }
}

// Has to agree with the branches of writeLevels, whose last one takes what is left for a fountain.
// A kind added to one needs adding to the other. No levels at all means a uniform transparency,
// which can be told.
bool canTell(const fills::Transparency& transparency) {
  const fills::Fill* const levels = transparency.levels.get();
  return !levels || levels->as<fills::Fountain>() || levels->as<fills::DotPattern>() ||
         levels->as<fills::Texture>();
}

/// What macros say when an object is frozen from now on, or no more; empty when that stays.
const char* freezingText(bool wasFrozen, bool isFrozen) {
  return wasFrozen == isFrozen ? "" : isFrozen ? "Freeze" : "Unfreeze";
}

// What decides whether objects share their statements. Two that carry equal transparencies but are
// turned differently stay apart, as one angle in the macro would not suit both.
struct SeenTransparency {
  fills::Transparency own;
  /// Macros tell an angle as it is on the page, which differs for objects that are turned.
  fills::FillPtr levelsOnPage;
  /// What of it has changed: others keep the rest of their own.
  bool hasOtherLevels = false;
  // Texts to be written after the target as they are: assignments such as "MergeMode = ..." or the
  // bare calls Freeze and Unfreeze.
  std::vector<std::string> members = {};

  bool isChanged() const { return hasOtherLevels || !members.empty(); }
  bool operator==(const SeenTransparency& other) const {
    return own == other.own && hasOtherLevels == other.hasOtherLevels && members == other.members &&
           WFillHandle(levelsOnPage) == WFillHandle(other.levelsOnPage);
  }
};

/// As each of the objects has it now.
void writeTransparencies(VBARecord& macro, const Done& done) {
  // Works in two passes: the first sorts the objects by look and throws if one can't be told, the
  // second writes. So an object that can't be told is found before the statements for the others
  // are written.
  AlikeObjects<SeenTransparency> alike;
  Objects bare;
  for (const document::NodeId id : done.objects) {
    const document::Node& given = *done.before.find(id);
    const bool wasFrozen = effects::isFrozenTransparency(given);
    // The group of a frozen one goes when it thaws.
    const document::Node* object = done.after.find(id);
    // The object keeps its ID while it is frozen or not, except on thawing: then the ID of the
    // group is gone and its first child is looked at instead.
    if (!object && wasFrozen) object = done.after.find(given.children.at(0));
    if (!object) throw Unrecordable();
    const auto before = effects::transparencyOf(done.before, given);
    const auto now = effects::transparencyOf(done.after, *object);
    if (now && !canTell(*now)) throw Unrecordable();
    const bool isFrozen = effects::isFrozenTransparency(effects::frozenWith(done.after, *object));
    if (!now) {
      bare.push_back(id);
      continue;
    }
    SeenTransparency seen{*now, fills::fillOnPage(now->levels, object->transformation)};
    // Without an earlier transparency a default one stands in for it, but the tests for before
    // still make each member be told, even one that equals the default.
    fills::Transparency old = before ? *before : fills::Transparency();
    if (!before || old.part != now->part)
      seen.members.push_back("AppliedTo = " +
                             macro.Constant("kvtTransparencyAppliedTo", int(now->part)));
    if (!before || old.mergeMode != now->mergeMode)
      seen.members.push_back("MergeMode = " + macro.Constant("kvtMergeMode", int(now->mergeMode)));
    if (wasFrozen != isFrozen) seen.members.push_back(freezingText(wasFrozen, isFrozen));
    // Part and merge mode have their own lines by now. Made equal here, they don't count as other
    // levels: if just the merge mode changed, old equals now and a single MergeMode line is
    // written.
    old.part = now->part;
    old.mergeMode = now->mergeMode;
    seen.hasOtherLevels = !before || old != *now;
    alike.add({id}, seen, seen.isChanged());
  }
  for (const auto& [look, objects, letters, isChanged] : std::move(alike).changed()) {
    const VBARecord::Named named = macro.RecordSelectionChange(objects, VBARecord::noRange);
    const std::string target = named.text + ".Transparency";
    // The levels come first: an object that had no transparency gets one by that call, and the
    // members then act on it.
    if (look.hasOtherLevels) writeLevels(macro, named, target, look.own);
    macro.WriteMembers(target, look.members);
  }
  if (!bare.empty())
    macro.RecordSelectionCall(bare, "Transparency.ApplyNoTransparency", {}, VBARecord::noRange);
}

// Writes one line where the arguments tell everything. A view point, a lens that leaves the page
// as it is, or freezing needs a With block on the lens of the effect that the call returns.
void writeLensOf(VBARecord& macro, const std::string& objects, const fills::Lens& lens,
                 const std::string& freezing) {
  const auto colour = [&](const colour::Colour& each) {
    return each.isNone() ? std::string("Nothing") : macro.Colour(each);
  };
  const std::string list =
      joined(macro.Constant("kvtLensType", int(lens.kind)), ", ", numberText(lens.rate), ", ",
             colour(lens.first), ", ", colour(lens.second), ", ", std::to_string(int(lens.way)));
  if (lens.changesPage && !lens.viewPoint && freezing.empty())
    return macro.WriteLine(objects, ".CreateLens ", list);
  macro.BeginWith(joined(objects, ".CreateLens(", list, ").Lens"));
  // RemoveFace is the opposite of changesPage, hence the negation. In the block it is told either
  // way.
  macro.WriteLine(".RemoveFace = ", boolText(!lens.changesPage));
  if (lens.viewPoint) {
    macro.WriteLine(".UseViewPoint = True");
    macro.WriteLine(".ViewPointX  = ", macro.X(lens.viewPoint->x));
    macro.WriteLine(".ViewPointY  = ", macro.Y(lens.viewPoint->y));
  }
  if (!freezing.empty()) macro.WriteLine(".", freezing);
  macro.EndWith();
}

/// The same for lenses: each member of a group has its own.
void writeLenses(VBARecord& macro, const Done& done) {
  // The lens of one object in one version; a null lens means that it has none.
  struct State {
    std::shared_ptr<const fills::Lens> lens;
    bool isFrozen = false;
  };
  const auto stateIn = [](const document::Version& version, document::NodeId id) {
    // Frozen state and lens are both read from the node that frozenWith gives, which need not be
    // the object itself.
    const document::Node& carrier = effects::frozenWith(version, *version.find(id));
    return State{effects::lensOf(version, carrier), effects::isFrozenLens(carrier)};
  };
  // What a frozen one lay on is no object of its own.
  Objects all = objectsMeant(done.before, done.objects, document::toChange);
  // Of a frozen group the first child stands for the lens, so its other children are dropped. This
  // looks at the version before, where the freezing may still be in place.
  std::erase_if(all, [&](document::NodeId id) {
    const document::Node& above = *done.before.parent(*done.before.find(id));
    const bool isFrozen = effects::isFrozenLens(above) || effects::isFrozenTransparency(above);
    return isFrozen && above.children.at(0) != id;
  });
  const GivenObjects given(done, all);
  AlikeObjects<std::pair<fills::Lens, std::string>> alike;
  Objects bare;
  for (const document::NodeId id : all) {
    const State before = stateIn(done.before, id), now = stateIn(done.after, id);
    if (now.lens) {
      const std::string freezing = freezingText(before.isFrozen, now.isFrozen);
      // Compares the lenses themselves, not the pointers, as two versions may hold equal lenses in
      // different places.
      const bool isNew = !before.lens || *before.lens != *now.lens;
      alike.add({id}, {*now.lens, freezing}, isNew || !freezing.empty());
    } else if (before.lens) {
      bare.push_back(id);
    }
  }
  for (const auto& [look, objects, letters, isChanged] : std::move(alike).changed())
    writeLensOf(macro,
                macro.RecordSelectionChange(given.standingFor(objects), VBARecord::noRange).text,
                look.first, look.second);
  if (!bare.empty())
    macro.RecordSelectionCall(given.standingFor(bare),
                              "ClearEffect " + macro.Constant("kvtEffectType", 9), {},
                              VBARecord::noRange);
}

}  // namespace

// Lenses and transparencies come from the same kind of operation, and its data tells which of the
// two was drawn. They differ in whose state is read: for lenses the objects inside groups, for
// transparencies the given objects themselves.
void writeLens(VBARecord& macro, const Done& done, const char*) {
  done.as<IDrawLensData>().lens ? writeLenses(macro, done) : writeTransparencies(macro, done);
}
