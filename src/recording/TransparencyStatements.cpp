// Transparencies, and lenses through which other objects are seen.
#include "display/Play.h"
#include "document/operations/Properties.h"
#include "effects/lens/Lens.h"
#include "module/recording/AlikeObjects.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"

namespace {

void writeTransparency(VBARecord& macro, const VBARecord::Named& objects,
                       const fills::Transparency& now, bool isFrozen) {
  const std::string target = objects.text + ".Transparency";
  const fills::Frame frame = display::frameOf(macro.version(), macro.node(objects.order.front()));
  const std::string ends =
      joined(std::to_string(int(now.start)), ", ", std::to_string(int(now.end)));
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
    const auto& fountain = *now.levels->as<fills::Fountain>();
    const auto percent = [](const fills::Stop& stop) {
      return std::to_string((255 - greyLevel(stop.colour)) * 100 / 255);
    };
    std::string list = joined(
        percent(fountain.stops.front()), ", ", percent(fountain.stops.back()), ", ",
        macro.Constant("kvtFountainFillType", int(fountain.type)), ", ", angleText(fountain, frame),
        ", ", std::to_string(std::min(fountain.steps, mostFountainSteps)), ", ",
        std::to_string(fountain.edgePad), ", ", std::to_string(fountain.midPoint));
    if (fountain.type != fills::FountainType::linear)
      list +=
          joined(", ", std::to_string(fountain.centreX), ", ", std::to_string(fountain.centreY));
    if (fountain.stops.size() == 2 && !fountain.span) {
      macro.WriteLine(target, ".ApplyFountainTransparency ", list);
    } else {
      macro.BeginWith(joined(target, ".ApplyFountainTransparency(", list, ")"));
      writeFountainDetails(macro, fountain, frame, true);
      macro.EndWith();
    }
  }
  macro.BeginWith(target);
  macro.WriteLine(".AppliedTo = ", macro.Constant("kvtTransparencyAppliedTo", int(now.part)));
  macro.WriteLine(".MergeMode = ", macro.Constant("kvtMergeMode", int(now.mergeMode)));
  if (isFrozen) macro.WriteLine(".Freeze");
  macro.EndWith();
}

bool canTell(const fills::Transparency& transparency) {
  const fills::Fill* const levels = transparency.levels.get();
  return !levels || levels->as<fills::Fountain>() || levels->as<fills::DotPattern>() ||
         levels->as<fills::Texture>();
}

/// As each of the objects has it now.
void writeTransparencies(VBARecord& macro, const Done& done) {
  AlikeObjects<fills::Transparency> alike;
  Objects bare;
  for (const document::NodeId id : done.objects) {
    const document::Node& object = *done.after.find(id);
    const auto before = effects::transparencyOf(done.before, *done.before.find(id));
    const auto now = effects::transparencyOf(done.after, object);
    // A macro would thaw it.
    if (effects::isFrozenTransparency(object) || (now && !canTell(*now))) throw Unrecordable();
    if (now)
      alike.add({id}, *now, !before || *before != *now);
    else if (before)
      bare.push_back(id);
  }
  for (const auto& [transparency, objects, letters, isChanged] : std::move(alike).changed())
    writeTransparency(macro, macro.RecordSelectionChange(objects, VBARecord::noRange), transparency,
                      false);
  if (!bare.empty())
    macro.RecordSelectionCall(bare, "Transparency.ApplyNoTransparency", {}, VBARecord::noRange);
}

}  // namespace

void writeLens(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawLensData>();
  if (data.each) return writeTransparencies(macro, done);
  if (data.transparency && !canTell(*data.transparency)) throw Unrecordable();
  const VBARecord::Named named = macro.RecordSelectionChange(done.objects, VBARecord::noRange);
  if (data.transparency) return writeTransparency(macro, named, *data.transparency, data.isFrozen);
  const std::string& objects = named.text;
  if (!data.lens) return macro.WriteLine(objects, ".Transparency.ApplyNoTransparency");

  const fills::Lens& lens = *data.lens;
  const auto colour = [&](const colour::Colour& each) {
    return each.isNone() ? std::string("Nothing") : macro.Colour(each);
  };
  const std::string list =
      joined(macro.Constant("kvtLensType", int(lens.kind)), ", ", numberText(lens.rate), ", ",
             colour(lens.first), ", ", colour(lens.second), ", ", std::to_string(int(lens.way)));
  if (lens.changesPage && !lens.viewPoint && !data.isFrozen)
    return macro.WriteLine(objects, ".CreateLens ", list);
  macro.BeginWith(joined(objects, ".CreateLens(", list, ").Lens"));
  macro.WriteLine(".RemoveFace = ", boolText(!lens.changesPage));
  if (lens.viewPoint) {
    macro.WriteLine(".UseViewPoint = True");
    macro.WriteLine(".ViewPointX  = ", macro.X(lens.viewPoint->x));
    macro.WriteLine(".ViewPointY  = ", macro.Y(lens.viewPoint->y));
  }
  if (data.isFrozen) macro.WriteLine(".Freeze");
  macro.EndWith();
}
