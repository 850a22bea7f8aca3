// What has become of fills and outlines. It is read from the objects, and from the letters of
// texts, as they are after the step: what was done may have given each another look. Those that
// have come out alike share a statement.
#include "document/Looks.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "document/operations/Properties.h"
#include "fills/FountainArrow.h"
#include "fills/Relaying.h"
#include "module/automation/coVGOutline.h"
#include "module/recording/AlikeObjects.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"
#include "text/AlikeLetters.h"

using document::Node;
using document::NodeId;
using document::Stretch;
using fills::Fill;
using fills::Outline;

VBARecord::Named Painted::named(VBARecord& macro, unsigned how) const {
  if (!letters) return macro.RecordSelectionChange(objects, how);
  macro.NeedWords(objects.front());
  return {joined(macro.GetShapePath(objects.front()), ".Text.Range(",
                 std::to_string(letters->begin), ", ", std::to_string(letters->end), ")"),
          VBARecord::Named::shape, objects};
}

void Painted::call(VBARecord& macro, std::string_view member, std::string_view memberOfRange,
                   unsigned how) const {
  if (letters)
    macro.WriteLine(named(macro).text, ".", member);
  else
    macro.RecordSelectionCall(objects, member, memberOfRange, how);
}

Outline outlineToTell(const fills::OutlinePtr& kept, const Node& object) {
  if (!kept || kept->isNone()) return Outline::none();
  Outline outline = fills::penOnPage(*kept, object.transformation);
  outline.colourStyle = 0;
  return outline;
}

namespace {

template <class Value>
using Shared = std::shared_ptr<const Value>;

template <class Value>
bool isSame(const Shared<Value>& a, const Shared<Value>& b) {
  return a == b || (a && b && *a == *b);
}

/// What an object, or some letters of a text, had and have now. Either may be null.
template <class Value>
struct Change {
  Stretch what;
  Shared<Value> before, now;

  bool isNew() const { return !isSame(before, now); }
};

/// Of the letters that the frame shows, those that look alike together. Never empty.
template <auto ofObject, auto ofLetters>
auto looksOfLetters(const Node& text) {
  const auto& ofText = text.*ofObject;
  std::vector<std::pair<text::Range, std::decay_t<decltype(ofText)>>> all;
  const text::Range shown = document::rangeOfFrame(text);
  for (const auto& [letters, format] : text::alikeLettersOf(*text.details->story, shown)) {
    const auto& look = (*format).*ofLetters ? (*format).*ofLetters : ofText;
    if (!all.empty() && isSame(all.back().second, look))
      all.back().first.end = letters.end;
    else
      all.emplace_back(letters, look);
  }
  if (all.empty()) all.emplace_back(shown, ofText);
  return all;
}

/// Of all that the operation was for, also where it has left it alone.
template <class Value, auto ofObject, auto ofLetters>
std::vector<Change<Value>> changesIn(const Done& done) {
  std::vector<Change<Value>> all;
  for (const NodeId id : document::objectsMeant(done.before, done.objects, document::toChange)) {
    const Node &before = *done.before.find(id), &now = *done.after.find(id);
    if (!isText(now)) {
      all.push_back({{id}, before.*ofObject, now.*ofObject});
      continue;
    }
    const auto old = looksOfLetters<ofObject, ofLetters>(before);
    const auto parts = looksOfLetters<ofObject, ofLetters>(now);
    for (const auto& [letters, look] : parts) {
      const auto other = std::ranges::find_if(old, [&](const auto& each) {
        return each.first.begin < letters.end && letters.begin < each.first.end &&
               !isSame(each.second, look);
      });
      const Stretch what{id, parts.size() > 1 ? std::optional(letters) : std::nullopt};
      all.push_back({what, other == old.end() ? look : other->second, look});
    }
  }
  return all;
}

/// Each once, also texts of which only letters have a statement: who names the whole selection
/// means them too.
template <class Value>
Objects objectsIn(const std::vector<Change<Value>>& changes) {
  Objects all;
  for (const Change<Value>& change : changes)
    if (all.empty() || all.back() != change.what.object) all.push_back(change.what.object);
  return all;
}

/// Macros have a switch for it. Another fill or outline leaves it as it was.
template <class Value>
void writeOverprinting(VBARecord& macro, const Done& done,
                       const std::vector<Change<Value>>& changes, const char* member) {
  const auto overprints = [](const Shared<Value>& look) {
    return look && !look->isNone() && look->overprints;
  };
  const GivenObjects given(done, objectsIn(changes));
  for (const bool isOn : {false, true}) {
    Objects objects;
    for (const auto& [what, before, now] : changes) {
      const bool isThere = now && !now->isNone() && !what.letters;
      if (isThere && now->overprints == isOn && overprints(before) != isOn)
        objects.push_back(what.object);
    }
    if (objects.empty()) continue;
    macro.RecordSelectionCall(given.standingFor(objects), joined(member, " = ", boolText(isOn)), {},
                              VBARecord::noRange);
  }
}

/// False when all look as before.
bool writeFills(VBARecord& macro, const Done& done) {
  const auto changes = changesIn<Fill, &Node::fill, &text::CharacterFormat::fill>(done);
  AlikeObjects<Fill> alike;
  for (const Change<Fill>& change : changes) {
    Fill fill = change.now ? *change.now : Fill();
    fill.overprints = false;
    fill.styledColours.clear();
    alike.add(change.what, fill, change.isNew());
  }
  const auto changed = std::move(alike).changed();
  if (changed.empty()) return false;
  const GivenObjects given(done, objectsIn(changes));
  for (const auto& [fill, objects, letters, isNew] : changed)
    RecordFill(macro, {letters ? objects : given.standingFor(objects), letters}, fill);
  writeOverprinting(macro, done, changes, "OverprintFill");
  return true;
}

using WriteOutline = void (*)(VBARecord& macro, const Painted& painted, const Outline& outline,
                              WOutlineFlags parts, unsigned how);

/// Tells the parts that were `asked` for, and whatever else has changed.
void writeOutlines(VBARecord& macro, const Done& done, WOutlineFlags asked,
                   WriteOutline write = &RecordOutline) {
  using F = WOutlineFlags;
  const auto changes = changesIn<Outline, &Node::outline, &text::CharacterFormat::outline>(done);
  const auto isLine = [](const fills::OutlinePtr& outline) {
    return outline && !outline->isNone();
  };
  F parts = asked;
  Objects lines;
  for (const auto& [what, before, now] : changes) {
    if (!isLine(before)) continue;
    if (lines.empty() || lines.back() != what.object) lines.push_back(what.object);
    const Node& object = *done.after.find(what.object);
    if (isLine(now))
      parts.add(differences(penOnPage(*before, object.transformation),
                            penOnPage(*now, object.transformation))
                    .parts());
  }
  constexpr std::uint32_t style = F::type | F::dashes | F::enhancedStyle;
  if (parts.has(style)) parts.add(style);
  // Where the macro is run, they may look different.
  const bool tellsAll = asked.isDirty() && std::ranges::none_of(changes, &Change<Outline>::isNew);

  AlikeObjects<Outline> alike, fresh;
  for (const Change<Outline>& change : changes) {
    const Outline outline = outlineToTell(change.now, *done.after.find(change.what.object));
    if (isLine(change.before)) {
      Outline told;
      update(told, outline, outline.isNone() ? F(style) : parts);
      alike.add(change.what, told, tellsAll || change.isNew());
    } else if (!outline.isNone()) {
      fresh.add(change.what, outline, true);
    }
  }
  // Among lines and plain areas, a macro changes the lines alone, as users do. So areas that get an
  // outline have a statement of their own.
  const Objects all = objectsIn(changes);
  const GivenObjects givenLines(done, lines), given(done, all);
  const unsigned how = lines.size() < all.size() ? VBARecord::noRange : VBARecord::anyhow;
  for (const auto& [outline, objects, letters, isNew] : std::move(alike).changed())
    write(macro, {letters ? objects : givenLines.standingFor(objects), letters}, outline,
          outline.isNone() ? F(style) : parts, how);
  for (const auto& [outline, objects, letters, isNew] : std::move(fresh).changed())
    RecordOutline(macro, {letters ? objects : given.standingFor(objects), letters}, outline,
                  F::all());
  writeOverprinting(macro, done, changes, "OverprintOutline");
}

}  // namespace

void writeFill(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawFillData>();
  // Where the macro is run, they may look different.
  if (writeFills(macro, done)) return;
  const auto fill = fills::givenToAll(data.each);
  if (!fill) return;
  const document::Node* const first = firstPart(macro.version(), done.objects.front());
  RecordFill(macro, {done.objects},
             first ? fills::fillInObject(*fill, first->transformation) : *fill);
}

void writeOutline(VBARecord& macro, const Done& done, const char*) {
  writeOutlines(macro, done, fills::givenToAll(done.as<IDrawPenOutlineData>().each));
}

void writePen(VBARecord& macro, const Done& done, const char*) {
  writeOutlines(macro, done, WOutlineFlags::width);
}

void writeOutlineColour(VBARecord& macro, const Done& done, const char*) {
  writeOutlines(
      macro, done, WOutlineFlags::colour,
      [](VBARecord& macro, const Painted& painted, const Outline& outline, WOutlineFlags parts,
         unsigned how) {
        if (outline.isNone())
          painted.call(macro, "Outline.Type = kvtNoOutline", "SetOutlineProperties 0", how);
        else if (parts.parts() == WOutlineFlags::colour)
          painted.call(macro, "Outline.Color" + macro.ColourAssign(outline.colour),
                       "SetOutlineProperties Color:=" + macro.Colour(outline.colour), how);
        else
          RecordOutline(macro, painted, outline, parts, how);
      });
}

void writeOverprint(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawOverprintData>();
  macro.RecordSelectionCall(
      done.objects,
      joined(data.isFill ? "OverprintFill" : "OverprintOutline", " = ", boolText(data.overprints)),
      {}, VBARecord::noRange);
}

void writeReplacedLook(VBARecord& macro, const Done& all, const char*) {
  // Macros reach what a symbol shows only where it is open.
  Objects onPages = all.objects;
  const auto isInSymbol = [&](NodeId id) { return !all.after.pageOf(*all.after.find(id)); };
  if (std::erase_if(onPages, isInSymbol) > 0)
    macro.WriteUnsupported(document::operationName(all.operation.operation()));
  const Done done{all.operation, all.before, all.after, std::move(onPages)};
  macro.Need(done.objects);
  // Macros select on one page at a time.
  std::vector<std::pair<const Node*, Objects>> pages;
  for (const NodeId id : done.objects) {
    const Node* const page = done.after.pageOf(*done.after.find(id));
    const auto known = std::ranges::find(pages, page, &std::pair<const Node*, Objects>::first);
    known == pages.end() ? pages.push_back({page, {id}}) : known->second.push_back(id);
  }
  for (const auto& [page, objects] : pages) {
    const Done here{done.operation, done.before, done.after, objects};
    writeFills(macro, here);
    writeOutlines(macro, here, {});
  }
  writeRecolouredEffects(macro, done);
}
