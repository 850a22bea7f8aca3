// What a text says and how it looks, from one of its places to another.
#include <algorithm>

#include "base/Files.h"
#include "document/Looks.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "module/automation/curves/CurvePart.h"
#include "module/automation/text/TextParts.h"
#include "module/automation/text/coVGText.h"
#include "module/docview/WVGDoc.h"
#include "module/filters/Importing.h"
#include "names/texts/macro-text.h"
#include "text/Search.h"

using text::Range;

// The whole story can be had from any text, the other scopes only from framed text. They begin
// with the words of this frame and end with the frame or with the story: a frame holding 10 to 20
// of 50 gives 10 to 20 or 10 to 50.
ComPtr<coVGTextRange> coVGText::stretch(kvtTextScope scope) const {
  needWithin("Scope", int(scope), 0, int(kvtTextScope::story));
  if (scope == kvtTextScope::story) return wholeStory();
  needFramed();
  const Range own = document::rangeOfFrame(data());
  return part(scope == kvtTextScope::frame ? own : Range{own.begin, story()->length()});
}

std::vector<int> coVGText::startsOf(kvtTextUnit unit) const {
  const auto all = wholeStory();
  switch (unit) {
    case kvtTextUnit::characters:
      return all->parts<TextUnit::character>()->starts();
    case kvtTextUnit::words:
      return all->parts<TextUnit::word>()->starts();
    case kvtTextUnit::paragraphs:
      return all->parts<TextUnit::paragraph>()->starts();
  }
  // Only a number outside the enumeration gets this far, and the check fails for it.
  needWithin("Unit", int(unit), 0, int(kvtTextUnit::paragraphs));
  return {};
}

// Macros count from 1. With starts at 0, 4, 8 and 13, Start 2 and Count 1 give 4 to 8. The last
// entry can only be an end or an empty place, hence the limit for Count: from Start 2 it is at
// most 2. A Count of 0 gives a place without words.
ComPtr<coVGTextRange> coVGText::stretch(int start, int count, kvtTextUnit unit) const {
  const std::vector<int> starts = startsOf(unit);
  const int all = int(starts.size());
  needWithin("Start", start, 1, all);
  needWithin("Count", count, 0, all - start);
  return part({starts[std::size_t(start - 1)], starts[std::size_t(start - 1 + count)]});
}

void coVGText::setContents(kvtTextScope scope, const std::string& words) const {
  const auto range = stretch(scope);
  // Text without a frame cannot be left empty. The stretch is found first, so a wrong scope is
  // reported before this.
  if (!isFramed() && words.empty()) com::fail(E_INVALIDARG, texts::macroTextEmpty);
  range->setText(words);
}

int coVGText::find(const std::string& wanted, bool matchesCase, int start, bool wraps,
                   kvtTextUnit unit) const {
  // A Count of 0 turns the unit into a plain position, and checks Start on the way.
  const int from = stretch(start, 0, unit)->start();
  auto found = text::find(*story(), wanted, from, matchesCase);
  // The second search covers the story from its beginning, not just the part before `from`, so a
  // match that spans the starting place is found too.
  if (!found && wraps) found = text::find(*story(), wanted, 0, matchesCase);
  if (!found) return -1;
  const std::vector<int> starts = startsOf(unit);
  // The number of starts up to the match is the unit that holds it, counted from 1: with starts at
  // 0, 4 and 8, a match at 5 gives 2. The result is at least 1, so it stays apart from the -1 for
  // no match.
  return std::max(int(std::ranges::upper_bound(starts, found->begin) - starts.begin()), 1);
}

void coVGText::replace(const std::string& wanted, const std::string& words, bool matchesCase,
                       int start, bool replacesAll, bool wraps, kvtTextUnit unit) const {
  const int first = stretch(start, 0, unit)->start();
  // Replacing everything with wrapping means the whole story, so it begins at the front and one
  // pass forward is enough.
  const int from = replacesAll && wraps ? 0 : first;
  const auto found = [&](int place) { return text::find(*story(), wanted, place, matchesCase); };
  // Without a match this ends before edit(), so there is neither a step to undo nor a failure.
  if (!found(from) && !(wraps && found(0))) return;
  edit([&](TEXT& text) {
    text.BeginChange();
    text.Select({from, from});
    bool isDone = true;
    // The search that wraps is only tried when there is nothing ahead.
    bool isAny = text.FindText(wanted, false, matchesCase) ||
                 (wraps && text.FindText(wanted, true, matchesCase));
    // Later searches do not wrap. Otherwise replacing "a" with "aa" would come round to its own
    // words again and not end. A refused replacement stops the loop, and its answer makes edit()
    // fail after the change has been closed.
    while (isAny && isDone) {
      isDone = text.ReplaceSelection(words);
      isAny = replacesAll && text.FindText(wanted, false, matchesCase);
    }
    text.EndChange();
    return isDone;
  });
}

void coVGText::importFile(const std::string& file, int start, kvtTextUnit unit) const {
  // Found before the file is read, so that a wrong Start fails early.
  const auto place = stretch(start, 0, unit);
  if (file.find_first_not_of(" \t") == std::string::npos) throw com::Error(E_INVALIDARG);
  const auto read = readForImport(file, {.asksForPages = false});
  need(read.result());
  const document::Version& drawing = read->content.drawing;
  text::Fragment words;
  // The words of all texts in the file are joined into one fragment, paragraph after paragraph,
  // and go in with a single paste.
  for (const document::Node* const node : everyText(drawing)) {
    const text::Range all{0, node->details->story->length()};
    std::ranges::move(document::seenWords(*node, all).paragraphs,
                      std::back_inserter(words.paragraphs));
  }
  if (words.isEmpty()) com::fail(E_FAIL, texts::macroTextNoWords, {file});
  // Asked only now, after the reading, so that it is where the place is at the time of the edit.
  const int position = place->start();
  edit([&](TEXT& text) {
    text.Select({position, position});
    return text.Paste(words);
  });
}

void coVGText::exportTo(const std::string& file, int start, int count, kvtTextUnit unit) const {
  // The words are fetched before anything is written: a wrong stretch leaves the file as it was.
  const std::string words = stretch(start, count, unit)->text();
  if (file.find_first_not_of(" \t") == std::string::npos) throw com::Error(E_INVALIDARG);
  need(replaceFile(file, words));
}

std::vector<com::Row> coVGText::wordRows() {
  using T = coVGText;
  using com::method;
  // The names and defaults in the strings stand in the order of the parameters of each method. The
  // new value of a property comes last and is not named.
  return {com::property("Contents", &T::contents, &T::setContents, "Scope=kvtAllText"),
          question("Find", &T::find,
                   "Text, CaseSensitive=False, Start=1, Wrap=False, Unit=kvtCharacters"),
          method("Replace", &T::replace,
                 "Text, Replacement, CaseSensitive=False, Start=1, ReplaceAll=False, Wrap=False, "
                 "Unit=kvtCharacters"),
          method("Import", &T::importFile, "FileName, Start=1, Unit=kvtCharacters"),
          question("Export", &T::exportTo, "FileName, Start, Count, Unit=kvtCharacters")};
}

// ---- Records

template <class Record>
ComPtr<Record> coVGText::knownRecord(const Stretch& stretch,
                                     ComPtr<coVGTextRange> (*find)(const coVGText&, Stretch)) {
  // One record for each type and stretch, so asking again gives the same object. `known` refers to
  // the place in the map and is filled below only once the record is complete.
  ComPtr<IDispatch>& known = records_[{&Record::type(), stretch}];
  if (!known) {
    auto made = makeCom<Record>();
    // Another object for the same text: this one holds the record.
    made->belongTo([drawing = drawing(), node = node(), stretch, find] {
      // Made anew for each use, so the stretch is worked out from its numbers in the text as it is
      // then.
      const auto text = makeCom<coVGText>(drawing, node);
      text->checkAlive();
      return find(*text, stretch);
    });
    known = made;
  }
  // The type of the record is part of the key, so the object found is of this type.
  return ComPtr<Record>(static_cast<Record*>(known.get()));
}
template <class Record>
ComPtr<Record> coVGText::record(kvtTextScope scope) {
  (void)stretch(scope);
  // The -1 stands where ranges have their unit. Units are checked to be 0 or more, so a scope and
  // a range never share a key.
  return knownRecord<Record>({int(scope), 0, -1}, [](const coVGText& text, Stretch of) {
    return text.stretch(kvtTextScope(of[0]));
  });
}
template <class Record>
ComPtr<Record> coVGText::recordInRange(int start, int count, kvtTextUnit unit) {
  // Only the unit and the frame are checked now. Start and Count are checked when the record looks
  // for its text, since the number of units may have changed by then.
  needWithin("Unit", int(unit), 0, int(kvtTextUnit::paragraphs));
  if (unit == kvtTextUnit::paragraphs) needFramed();
  return knownRecord<Record>({start, count, int(unit)}, [](const coVGText& text, Stretch of) {
    return text.stretch(of[0], of[1], kvtTextUnit(of[2]));
  });
}
template <class Record>
void coVGText::setRecord(kvtTextScope scope, ComPtr<Record> record) const {
  // Setting copies nothing into `records_`: the record that is passed in is applied to the stretch
  // at once.
  if (!record) throw com::Error(E_INVALIDARG);
  record->giveTo(*stretch(scope));
}
template <class Record>
void coVGText::setRecordInRange(int start, int count, kvtTextUnit unit,
                                ComPtr<Record> record) const {
  if (!record) throw com::Error(E_INVALIDARG);
  record->giveTo(*stretch(start, count, unit));
}

std::vector<com::Row> coVGText::recordRows() {
  std::vector<com::Row> rows;
  // The pointer is always null and never used; it only tells the lambda which type of record to
  // register, once by scope and once by range.
  const auto add = [&]<class Record>(const char* name, const char* inRange, Record*) {
    using T = coVGText;
    rows.push_back(
        com::property(name, &T::record<Record>, &T::setRecord<Record>, "Scope=kvtAllText"));
    rows.push_back(com::property(inRange, &T::recordInRange<Record>, &T::setRecordInRange<Record>,
                                 "Start, Count, Unit=kvtCharacters"));
  };
  add("FontProperties", "FontPropertiesInRange", static_cast<StructFontProperties*>(nullptr));
  add("AlignProperties", "AlignPropertiesInRange", static_cast<StructAlignProperties*>(nullptr));
  add("SpaceProperties", "SpacePropertiesInRange", static_cast<StructSpaceProperties*>(nullptr));
  add("HyphenationSettings", "HyphenationSettingsInRange",
      static_cast<StructHyphenationSettings*>(nullptr));
  return rows;
}
