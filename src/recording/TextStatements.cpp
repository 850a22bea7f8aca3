// Texts that are written while a macro is recorded: their words, and how letters and paragraphs
// look.
#include <algorithm>
#include <tuple>

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/TextMeasures.h"
#include "document/TextShapes.h"
#include "module/automation/text/TextAttributes.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"
#include "styles/WStyleList.h"
#include "text/AlikeLetters.h"
#include "text/Commands.h"
#include "text/EachField.h"

using document::Node;
using document::NodeId;
using document::PathType;
using text::Story;

namespace {

std::string valueText(const std::string& value) {
  return textLiteral(value);
}
// The language prefers turning a character pointer into a bool over making a std::string of it, so
// a plain "..." literal would end up here and be written as a truth value. Attribute values that
// are words have to be std::string.
std::string valueText(bool value) {
  return boolText(value);
}
std::string valueText(int value) {
  return std::to_string(value);
}
// Float values come here, too: widening to double is a promotion, which ranks above the
// conversions to int or bool.
std::string valueText(double value) {
  return numberText(value);
}

/// What has to be set in a stretch of text, "Bold = True", that looks otherwise in the macro. What
/// the whole text has alike is told of that alone: the next one may be longer.
class Members {
 public:
  // Only references are kept, so the attributes have to outlive the call of `of`. Whether the
  // whole text is meant is told by address: pass the very same object as `now` and `whole` for
  // that, since an equal copy counts as a stretch.
  Members(const VBARecord& macro, const TXT_Attributes& now, const TXT_Attributes& before,
          const TXT_Attributes& whole)
      : units_(macro.units()), now_(now), before_(before), whole_(whole) {}

  // Members come out in the order of the arguments, which is the order of the lines in the macro.
  template <class... Values>
  std::vector<std::string> of(const TextAttribute<Values>&... attributes) {
    (add(attributes), ...);
    // The list itself is given away, so one Members serves for one call.
    return std::move(all_);
  }

 private:
  template <class Value>
  void add(const TextAttribute<Value>& attribute) {
    // For the whole text only what is alike everywhere passes, for a stretch only what is not. In
    // a text of one font with a single bold word, the font is told of the whole and Bold of each
    // stretch.
    if (isUniform(whole_, attribute.fields) != (&now_ == &whole_)) return;
    const Value value = attribute.of(now_, units_);
    // A stretch that was mixed before has no single value to compare with. Its value could match
    // by chance, so it counts as different and is told.
    const bool isSame =
        isUniform(before_, attribute.fields) && value == attribute.of(before_, units_);
    if (!isSame && !attribute.leavesAlone(value))
      all_.push_back(joined(attribute.name, " = ", valueText(value)));
  }

  const com::Units& units_;
  const TXT_Attributes &now_, &before_, &whole_;
  std::vector<std::string> all_;
};

// Many members depend on this: bullets, indents, tab stops, hyphenation and the space around
// paragraphs are told of framed text alone, not of free text.
bool isFramed(const Node& text) {
  return text.pathType == PathType::paragraphText;
}

/// As macros write them: what ends a paragraph there begins a new line in free text.
std::string wordsOf(const Story& story, text::Range range) {
  std::string words = story.text(range);
  // The text is UTF-8, where this byte is not part of any longer sign, so replacing single bytes
  // leaves all other letters whole.
  std::ranges::replace(words, '\n', '\r');
  return words;
}

// Places count from 0 and the end lies behind the last letter: the first five letters are Range(0,
// 5). writeWords also passes -1 as the end, for the end of whatever text the macro finds.
std::string rangeText(const VBARecord& macro, NodeId text, text::Range range) {
  return joined(macro.GetShapePath(text), ".Text.Range(", std::to_string(range.begin), ", ",
                std::to_string(range.end), ")");
}

std::string storyText(const VBARecord& macro, NodeId text) {
  return macro.GetShapePath(text) + ".Text.Story";
}

/// Of the whole text, as the page shows it.
TXT_Attributes lookOf(const Story& story, const Node& text) {
  return measuredOnPage(story.attributes({0, story.length()}), text);
}

std::vector<std::string> membersOfLetters(Members members) {
  return members.of(look::font, look::size, look::bold, look::italic, look::underline,
                    look::strikeout, look::overline, look::script, look::effect, look::language,
                    look::kerning, look::shiftAcross, look::shiftUp, look::angle);
}

// Tells first what the whole text has alike, then what each stretch has of its own. Ranges of
// `now` are looked up in `before`, so both must have the same letters in the same places;
// writeWords sees to that.
void writeLetters(VBARecord& macro, const Node& text, const Story& before, const Story& now) {
  const Objects object{text.id};
  const TXT_Attributes whole = lookOf(now, text);
  // `whole` stands in twice on purpose, as Members knows by its address that the whole text is
  // meant.
  macro.WriteMembers(storyText(macro, text.id),
                     membersOfLetters({macro, whole, lookOf(before, text), whole}));
  for (const auto& [letters, format] : text::alikeLettersOf(now, {0, now.length()})) {
    // Macros tell lengths as the page shows them.
    const TXT_Attributes look = measuredOnPage(now.attributes(letters), text);
    const TXT_Attributes other = measuredOnPage(before.attributes(letters), text);
    macro.WriteMembers(rangeText(macro, text.id, letters),
                       membersOfLetters({macro, look, other, whole}));
    // What these letters have in the macro by now. Where it has no fill or outline of its own,
    // that of the text is what they show, so both sides of the comparisons below fall back to the
    // text.
    const text::CharacterFormat& own = other.character;
    // Colours from outside the macro stand in the letters themselves; others have those of the
    // text.
    const auto& fill = format->fill ? format->fill : text.fill;
    // If neither side has a fill of its own, the fill of the text is compared with itself and
    // nothing is written. Letters that have become red in a black text differ, and their fill is
    // recorded for this range alone.
    if (fill &&
        !(other.has(text::Field::fill) && text::isSame(fill, own.fill ? own.fill : text.fill)))
      RecordFill(macro, {object, letters}, *fill);
    const auto& outline = format->outline ? format->outline : text.outline;
    if (outline && !(other.has(text::Field::outline) &&
                     text::isSame(outline, own.outline ? own.outline : text.outline)))
      RecordOutline(macro, {object, letters}, outlineToTell(outline, text), WOutlineFlags::all());
  }
}

/// Bullets and drop caps. `other` is what the paragraph has in the macro, before and after that.
void writeBeginning(VBARecord& macro, const std::string& path, const TXT_Attributes& look,
                    TXT_Attributes& other) {
  const text::ParagraphFormat& now = look.paragraph;
  // A reference into `other`: each line written below is also carried out here, so that
  // writeParagraph afterwards compares with what the macro really has by then.
  text::ParagraphFormat& was = other.paragraph;
  // One call removes both effects. Both are therefore marked as off, and if one of them should
  // stay, the blocks below compare with that and can apply it again.
  if ((was.bullet.isOn && !now.bullet.isOn) || (was.dropCap.isOn && !now.dropCap.isOn)) {
    macro.WriteLine(path, ".RemoveParagraphEffect");
    was.dropCap.isOn = false;
    // The indents are fitted back only where a bullet was on, which std::exchange tells while it
    // switches the bullet off.
    if (std::exchange(was.bullet.isOn, false)) fitIndentsToBullet(other, false);
  }
  if (now.dropCap.isOn && now.dropCap != was.dropCap) {
    macro.WriteLine(path, ".ApplyDropCapEffect ", std::to_string(now.dropCap.lines), ", ",
                    macro.Width(now.dropCap.distance), ", ", boolText(now.dropCap.isHanging));
    was.dropCap = now.dropCap;
    // A drop cap takes the place of a bullet. Noting that here lets the next block write a wanted
    // bullet after it.
    was.bullet.isOn = false;
  }
  const text::Bullet& bullet = now.bullet;
  // The place of the bullet is an argument of the same call, so a change of that indent alone
  // writes the whole bullet again.
  if (bullet.isOn && (bullet != was.bullet || now.indents.bullet != was.indents.bullet)) {
    const bool hangs = isHangingIndent(look);
    macro.WriteLine(path, ".ApplyBulletEffect ",
                    textLiteral(toUtf8(std::u32string_view(&bullet.character, 1))), ", ",
                    textLiteral(bullet.family), ", ", numberText(text::toPoints(bullet.size)), ", ",
                    numberText(text::toPoints(bullet.shift)), ", ", macro.Width(now.indents.bullet),
                    ", ", boolText(hangs));
    was.bullet = bullet;
    was.indents.bullet = now.indents.bullet;
    // Comes last, when the new bullet and its indent are noted: `other` then has the indents that
    // the call leaves, and writeParagraph tells only those that still differ.
    fitIndentsToBullet(other, hangs);
  }
}

void writeTabs(VBARecord& macro, const std::string& path, const text::Tabs& now,
               const text::Tabs& before) {
  const auto has = [](const text::Tabs& tabs, const text::TabStop& stop) {
    return std::ranges::count(tabs.stops, stop) > 0;
  };
  // Stops can be added one by one, but for one that is gone all are cleared. From stops at 1 and 2
  // to 1, 2 and 3 gives just "Add 3"; from 1 and 2 to 1 and 3 gives "Clear", "Add 1", "Add 3".
  const bool allStay =
      std::ranges::all_of(before.stops, [&](const text::TabStop& stop) { return has(now, stop); });
  std::vector<std::string> members;
  if (!allStay) members.push_back("Clear");
  for (const text::TabStop& stop : now.stops) {
    if (allStay && has(before, stop)) continue;
    members.push_back(joined("Add ", macro.Width(stop.position), ", ",
                             macro.Constant("kvtTabAlignment", int(stop.alignment)), ", ",
                             boolText(stop.hasLeader)));
  }
  if (now.leader != before.leader)
    members.push_back("LeaderCharacter = " +
                      textLiteral(toUtf8(std::u32string_view(&now.leader, 1))));
  if (now.leaderSpacing != before.leaderSpacing)
    members.push_back("LeaderSpacing = " + std::to_string(now.leaderSpacing));
  macro.WriteMembers(path + ".TabStops", members);
}

std::vector<std::string> membersOfLines(Members members, const Node& text) {
  if (!isFramed(text))
    return members.of(look::alignment, look::wordSpacing, look::characterSpacing);
  return members.of(look::alignment, look::wordSpacing, look::characterSpacing,
                    look::smallestWordSpacing, look::largestWordSpacing,
                    look::largestCharacterSpacing, look::usesHyphenation, look::breaksCapitalised,
                    look::hyphenationZone, look::shortestWord, look::lettersBefore,
                    look::lettersAfter);
}

/// `other` is what the macro has there, `whole` what all paragraphs have alike.
void writeParagraph(VBARecord& macro, const Node& text, const std::string& path,
                    const TXT_Attributes& look, TXT_Attributes other, const TXT_Attributes& whole) {
  // `other` is a copy that writeBeginning may change. The comparison with it has to stand before
  // that, and paragraphs that are alike already write nothing.
  if (look.paragraph == other.paragraph) return;
  // Bullets bring indents of their own.
  if (isFramed(text)) writeBeginning(macro, path, look, other);
  const text::Spacing &spacing = look.paragraph.spacing, &was = other.paragraph.spacing;
  // One call sets all four, so a difference in any of them writes them all. The other spacings
  // have members of their own in membersOfLines.
  if (std::tie(spacing.unit, spacing.line, spacing.before, spacing.after) !=
      std::tie(was.unit, was.line, was.before, was.after)) {
    const auto value = [&](const TextAttribute<float>& attribute) {
      return ", " + numberText(attribute.of(look, macro.units()));
    };
    // Each value brings its own comma in front. Free text gets the unit and the line spacing only,
    // framed text also the space before and after.
    macro.WriteLine(path, ".SetLineSpacing ", std::to_string(int(spacing.unit)),
                    value(look::lineSpacing),
                    isFramed(text) ? value(look::spaceBefore) + value(look::spaceAfter) : "");
  }
  std::vector<std::string> members = membersOfLines({macro, look, other, whole}, text);
  if (!isFramed(text)) {
    macro.WriteMembers(path, members);
    // Tab stops have no line here for free text, so a change of them is noted in the macro as
    // unsupported.
    if (look.paragraph.tabs != other.paragraph.tabs) macro.WriteUnsupported("TextEdit");
    return;
  }
  // `look` stands in for the whole text, so these indents are told of each paragraph even if all
  // paragraphs have them alike. writeParagraphs leaves them out of what it tells of the whole, and
  // bullets shift them paragraph by paragraph.
  std::ranges::move(Members(macro, look, other, look)
                        .of(look::firstLineIndent, look::leftIndent, look::rightIndent),
                    std::back_inserter(members));
  macro.WriteMembers(path, members);
  writeTabs(macro, path, look.paragraph.tabs, other.paragraph.tabs);
}

// If the paragraphs are alike both before and now, one set of lines for the whole text does.
// Otherwise each paragraph is compared with what it had itself. Both stories need the same letters
// and as many paragraphs.
void writeParagraphs(VBARecord& macro, const Node& text, const Story& before, const Story& now) {
  const TXT_Attributes whole = lookOf(now, text), wholeBefore = lookOf(before, text);
  const std::string path = storyText(macro, text.id);
  const auto isLikeFirst = [&](const Story& story) {
    for (int i = 1; i < story.paragraphCount(); ++i)
      if (*story.paragraph(i).format != *story.paragraph(0).format) return false;
    return true;
  };
  // `before` has to be alike as well: from mixed paragraphs there is no single state that the
  // lines could be compared with.
  if (isLikeFirst(before) && isLikeFirst(now))
    return writeParagraph(macro, text, path, whole, wholeBefore, whole);
  // What all have alike is told once here. In the loop Members skips exactly that, because `whole`
  // is another object than the look of the paragraph.
  macro.WriteMembers(path, membersOfLines({macro, whole, wholeBefore, whole}, text));
  for (int i = 0; i < now.paragraphCount(); ++i) {
    // From the first letter of the paragraph to behind its last, without the break: "ab" and "cd"
    // in two paragraphs give 0 to 2 and 3 to 5.
    const text::Range range{now.position({i, 0}), now.position({i, now.paragraph(i).length()})};
    writeParagraph(macro, text, rangeText(macro, text.id, range),
                   measuredOnPage(now.attributes(range), text),
                   measuredOnPage(before.attributes(range), text), whole);
  }
}

/// What macros have no members for: the way in which lines run, and what letters stand for.
bool needsMore(const Story& before, const Story& now) {
  if (before.isVertical() != now.isVertical()) return true;
  // Paragraphs are compared by number, so both stories must have equally many; writeWords throws
  // before this if they don't.
  for (int i = 0; i < now.paragraphCount(); ++i)
    if (now.paragraph(i).format->isRightToLeft != before.paragraph(i).format->isRightToLeft)
      return true;
  const auto letters = text::alikeLettersOf(now, {0, now.length()});
  return std::ranges::any_of(letters, [&](const text::AlikeLetters& each) {
    const TXT_Attributes other = before.attributes(each.letters);
    return each.format->link != other.character.link || each.format->field != other.character.field;
  });
}

/// What was written last. Words that both have at their ends stay, unless all were typed anew.
void writeWords(VBARecord& macro, const Node& text, const Story& before, const Story& now,
                bool isAllNew = false) {
  // In UTF-32 each sign is one element, so an index here is also a place in the story. In UTF-8 a
  // letter with an accent would shift all that follow.
  const std::u32string old = toUtf32(before.text()), words = toUtf32(now.text());
  // Signs that stand for no words have a place among the letters, but not in the words.
  if (int(old.size()) != before.length() || int(words.size()) != now.length()) throw Unrecordable();
  std::shared_ptr<const Story> written = std::make_shared<const Story>(before);
  if (old != words) {
    // From "cold" to "could" the first 2 letters stay and so do the last 2: `replaced` is 2 to 2,
    // `added` is "u", and the line reads Range(2, 2).Text = "u".
    const int begin = isAllNew ? 0 : int(std::ranges::mismatch(words, old).in1 - words.begin());
    int behind = 0;
    // What is counted at the end must not reach into what stays at the beginning. From "aa" to
    // "aaa" both old letters are taken already, so nothing is left to count and the new "a" goes
    // in at the end.
    while (!isAllNew && behind < std::min(before.length(), now.length()) - begin &&
           old[old.size() - 1 - std::size_t(behind)] ==
               words[words.size() - 1 - std::size_t(behind)])
      ++behind;
    const text::Range replaced{begin, before.length() - behind};
    const std::string added = wordsOf(now, {begin, now.length() - behind});
    // What reaches the end of this text does so in longer ones, too.
    const bool reachesEnd = behind == 0 && before.length() > 0;
    // Pure additions at the end become InsertAfter. From "red hat" to "red cap" the end is
    // replaced instead, as Range(4, -1). An empty text does not count as reaching its end and gets
    // Range(0, 0).
    if (reachesEnd && replaced.isEmpty()) {
      macro.WriteLine(storyText(macro, text.id), ".InsertAfter ", textLiteral(added));
    } else {
      macro.WriteLine(rangeText(macro, text.id, {begin, reachesEnd ? -1 : replaced.end}),
                      ".Text = ", textLiteral(added));
    }
    // The same replacement is done on the story, so that the new letters have the look they take
    // on in the macro. Only what differs from that is written below.
    written = text::directed(before.replace(replaced, added, {}, !isFramed(text)));
  }
  // Later steps compare paragraph by paragraph, which needs equal counts.
  if (written->paragraphCount() != now.paragraphCount()) throw Unrecordable();
  writeLetters(macro, text, *written, now);
  writeParagraphs(macro, text, *written, now);
  if (needsMore(*written, now)) macro.WriteUnsupported("TextEdit");
}

}  // namespace

// Gives the call that creates the text in one line, with the story that this call leaves in the
// macro. There is none for a text that runs through several frames, for one whose direction is not
// that of the default style, or for free text without letters.
std::optional<NewText> callForText(const VBARecord& macro, const Node& text) {
  const text::Frame& frame = document::frameOf(text);
  const Story& story = *text.details->story;
  const bool isBox = isFramed(text);
  const styles::Kind kind = isBox ? styles::Kind::paragraphText : styles::Kind::artisticText;
  const auto& style = macro.version().data().styles->defaultOf(kind);
  const TXT_Attributes& usual = style->GetProperties();
  const bool isAlone = document::framesOf(macro.version(), text).size() == 1;
  if (!isAlone || story.isVertical() != usual.isVertical || (story.isEmpty() && !isBox))
    return std::nullopt;
  text::CharacterFormat letters = usual.character;
  // Without colours of their own the letters show those of the text, which is what writeLetters
  // compares with.
  letters.fill = nullptr;
  letters.outline = nullptr;
  text::ParagraphFormat paragraph = usual.paragraph;
  paragraph.style = style->GetName();

  // The call takes one font and one size, those of the first letter. If a text begins in size 12
  // and goes on in 24, it is created in 12 and the rest is left to writeLookOfText.
  const TXT_Attributes first = story.attributes({0, 1});
  const text::Type& type = first.character.type(text::scriptGroup(first.character.language));
  // The font and size of the call go for letters of every script, not just for that of the first
  // one.
  for (text::Type& each : letters.types) {
    each.family = type.family;
    each.size = type.size;
  }
  // Whoever has chosen no font writes in that of the program.
  std::string arguments = type.family.empty() ? "" : ", Font:=" + textLiteral(type.family);
  arguments += ", Size:=" + numberText(look::size.of(first, macro.units()));
  // Free text lies beside its place, or around it.
  if (paragraph.alignment != first.paragraph.alignment) {
    // The expected story follows the argument; otherwise the alignment would be told a second
    // time.
    paragraph.alignment = first.paragraph.alignment;
    arguments += ", Alignment:=" + std::to_string(look::alignment.of(first, macro.units()));
  }
  const std::string words = wordsOf(story, {0, story.length()});
  const RealPoint at{text.transformation.c, text.transformation.f};
  std::string place = joined(macro.X(at.x), ", ", macro.Y(at.y), ", ");
  // Heights grow upwards, so the second corner lies to the right and below: from 10, 100 with a
  // width of 50 and a height of 20 it is 60, 80.
  if (isBox) place += joined(macro.X(at.x + frame.width), ", ", macro.Y(at.y - frame.height), ", ");
  TXT_SetAttributes writing;
  writing.isVertical = story.isVertical();
  writing.set = {text::Field::verticalWriting};
  const auto made = text::directed(Story(letters, paragraph).replace({}, words, {}, !isBox));
  return NewText{joined(isBox ? "CreateParagraphText(" : "CreateArtisticText(", place,
                        textLiteral(words), arguments, ")"),
                 writing.isVertical ? made->apply({}, writing).story : made,
                 {.columns = isBox ? usual.columns : text::Columns()}};
}

// `made` is the text as the macro has it so far, such as the story from callForText. Where the
// words agree, only lines for the look follow.
void writeLookOfText(VBARecord& macro, const Node& text, const Story& made) {
  writeWords(macro, text, made, *text.details->story);
}

void writeText(VBARecord& macro, const Done& done, const char*) {
  // A text that has lost its last letters goes with them.
  Objects gone;
  for (const document::Change& change : diff(done.before, done.after))
    if (!change.after) gone.push_back(change.before->id);
  if (!gone.empty()) {
    macro.Need(gone);
    macro.RecordSelectionCall(gone, "Delete");
  }
  macro.RecordOnEach(done.objects, [&](NodeId id) {
    const Node *const before = done.before.find(id), *const now = done.after.find(id);
    // Texts that were deleted above are no longer in `after` and are passed over here.
    if (!before || !now || !isText(*before) || !isText(*now)) return;
    macro.NeedWords(id);
    // What all letters were given stands in the object, also what they had before.
    const TXT_Attributes look = lookOf(*before->details->story, *before);
    // True if the object had this value, or if its letters showed it: where all letters of a black
    // text were red already, making the object red changes nothing to be told.
    const auto hadAlready = [&](text::Field field, const auto& ofLetters, const auto& ofText,
                                const auto& value) {
      return text::isSame(ofText, value) ||
             (look.has(field) && ofLetters && text::isSame(ofLetters, value));
    };
    if (now->fill && !hadAlready(text::Field::fill, look.character.fill, before->fill, now->fill))
      RecordFill(macro, {{id}}, *now->fill);
    if (!hadAlready(text::Field::outline, look.character.outline, before->outline, now->outline))
      RecordOutline(macro, {{id}}, outlineToTell(now->outline, *now), WOutlineFlags::all());
    // Of what was there before, the first new letter has left nothing.
    const Node* const begun = done.operation.after().find(id);
    const bool isAllNew = begun && isText(*begun) && begun->details->story->length() <= 1;
    writeWords(macro, *now, *before->details->story, *now->details->story, isAllNew);
    // The caret may stand in another frame of the story.
    for (const NodeId frame : framesOf(done.after, *now)) {
      // Frames that were not there before, or that the macro has no name for, are left out.
      const Node* const other = done.before.find(frame);
      if (other && isText(*other) && macro.CanName(frame))
        writeFrameChange(macro, done, *other, *done.after.find(frame));
    }
  });
}

void RecordReplacing(VBARecord& macro, const ReplacedWords& replaced) {
  const std::string document = macro.GetDocumentPath();
  // The same words serve the master page and each page. The argument for upper and lower case is
  // written only when it is wanted.
  const std::string replace =
      joined(".ReplaceText ", textLiteral(replaced.wanted), ", ", textLiteral(replaced.words),
             replaced.matchesCase ? ", True" : "");
  macro.DeclareVariable("eachPage", "Page");
  macro.DeclareVariable("pageBefore", "Page");
  macro.DeclareVariable("selectedBefore", "ShapeRange");
  // Each page comes into view for it.
  macro.WriteLine("Set pageBefore = ", document, ".ActivePage");
  macro.WriteLine("Set selectedBefore = ", document, ".SelectionRange");
  // The master page gets a line of its own, as the loop goes through the pages alone.
  macro.WriteLine(document, ".MasterPage", replace);
  macro.WriteLine("For Each eachPage In ", document, ".Pages");
  macro.Indent();
  macro.WriteLine("eachPage", replace);
  macro.Outdent();
  macro.WriteLine("Next");
  // The page comes back first and the selection last, so that the macro ends with what was
  // selected at its start.
  macro.WriteLine("pageBefore.Activate");
  macro.WriteLine("selectedBefore.CreateSelection");
}
