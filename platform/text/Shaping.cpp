/*
 * Turns the characters of a paragraph into glyphs and widths, piece by piece and as far as they
 * are asked for. Shaping decides where pieces end and takes over those of an earlier version that
 * a change did not touch. For each piece a PieceMaker marks the characters, divides them into
 * items of one face, script, level and kind, lets HarfBuzz shape them, and then widens blanks and
 * letters. Faces finds and remembers the fonts for formats and for characters that a font lacks.
 * Finished pieces count from their own start, so they can be shared and moved without a copy.
 */
#include "text/Shaping.h"

#include <hb.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <utility>

namespace text {

namespace {

// The number of characters at which a piece is to end. A rest of up to a quarter more is taken
// whole.
constexpr int usualPiece = 500;
// Characters on either side that HarfBuzz sees but does not shape, so that letters can join across
// the end of a piece.
constexpr int contextOfShaping = 5;
// Characters shaped beyond a planned cut and then thrown away, so that the cut can be judged with
// what follows it.
constexpr int overlap = 16;

// The factors of size multiply: a small capital that is also raised has 0.8 * 0.6 = 0.48 of the
// size of its type. The rises are shares of the full size.
constexpr double smallCapitals = 0.8;
constexpr double elevatedSize = 0.6;
constexpr double superscriptRise = 0.33;
constexpr double subscriptRise = -0.14;

struct DestroyBuffer {
  void operator()(hb_buffer_t* buffer) const { hb_buffer_destroy(buffer); }
};
using Buffer = std::unique_ptr<hb_buffer_t, DestroyBuffer>;

bool isEastAsian(char32_t c) {
  return (c >= 0x1100 && c <= 0x11FF) || (c >= 0x2E80 && c <= 0x9FFF) ||
         (c >= 0xA960 && c <= 0xA97F) || (c >= 0xAC00 && c <= 0xD7FF) ||
         (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFE30 && c <= 0xFE4F) ||
         (c >= 0xFF00 && c <= 0xFFEF) || (c >= 0x1B000 && c <= 0x1B16F) ||
         (c >= 0x20000 && c <= 0x3FFFF);
}

bool isIdeograph(char32_t c) {
  return (c >= 0x3400 && c <= 0x9FFF) || (c >= 0xAC00 && c <= 0xD7A3);
}
bool isWordSpace(char32_t c) {
  return c == U' ' || c == U'\u00A0';
}
bool isBreak(char32_t c) {
  return c == lineBreak || c == columnBreak;
}
// U+00A0 is missing here and U+2007 is left out on purpose of the range: both are blanks that hold
// a line together.
bool isBlankAtEnd(char32_t c) {
  return c == U' ' || c == U'\u3000' || isBreak(c) || (c >= 0x2000 && c <= 0x200B && c != 0x2007);
}
// U+00AD is the first code that Unicode lets a font ignore, so the comparison spares the lookup
// for those below it.
bool needsNoGlyph(char32_t c) {
  return c < 0x20 || isBreak(c) ||
         (c >= 0xAD && u_hasBinaryProperty(UChar32(c), UCHAR_DEFAULT_IGNORABLE_CODE_POINT));
}

hb_script_t scriptOf(char32_t c) {
  return hb_unicode_script(hb_unicode_funcs_get_default(), c);
}

// Digits, punctuation and accents mostly have no script of their own and take that of the letters
// near them.
bool isOwnScript(hb_script_t script) {
  return script != HB_SCRIPT_COMMON && script != HB_SCRIPT_INHERITED && script != HB_SCRIPT_UNKNOWN;
}

bool joinsLetters(hb_script_t script) {
  return script == HB_SCRIPT_ARABIC || script == HB_SCRIPT_SYRIAC ||
         script == HB_SCRIPT_MONGOLIAN || script == HB_SCRIPT_NKO || script == HB_SCRIPT_MANDAIC ||
         script == HB_SCRIPT_ADLAM || script == HB_SCRIPT_PHAGS_PA;
}

// Signs that are turned for want of a vertical form count as upright here; items() lays them down
// once their face is known.
bool standsUpright(char32_t c) {
  return u_getIntPropertyValue(UChar32(c), UCHAR_VERTICAL_ORIENTATION) != U_VO_ROTATED;
}

/// Brackets and long dashes are turned where a font has no form of them for vertical lines.
bool turnsWithoutForm(char32_t c) {
  return u_getIntPropertyValue(UChar32(c), UCHAR_VERTICAL_ORIENTATION) == U_VO_TRANSFORMED_ROTATED;
}

/// The script of each character from `begin` on; signs that all scripts share go with the letters
/// before them.
std::vector<hb_script_t> scriptsOf(std::u32string_view whole, int begin, int length) {
  const std::u32string_view text = whole.substr(begin, length);
  std::vector<hb_script_t> scripts(text.size());
  hb_script_t last = HB_SCRIPT_INVALID;
  // A piece may begin with signs, so the letters before it are asked, up to 1000 characters back.
  // The search ends at the first one with a script of its own.
  for (int i = begin; i > std::max(0, begin - 2 * usualPiece) && last == HB_SCRIPT_INVALID; --i) {
    if (const hb_script_t script = scriptOf(whole[i - 1]); isOwnScript(script)) last = script;
  }
  // Counts the signs at the start that have no letter before them. They take the script of the
  // first letter that follows: in "1. Да" the digit, the full stop and the blank become Cyrillic.
  std::size_t undecided = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const hb_script_t script = scriptOf(text[i]);
    if (isOwnScript(script)) {
      if (last == HB_SCRIPT_INVALID) std::fill_n(scripts.begin(), undecided, script);
      last = script;
    } else if (last == HB_SCRIPT_INVALID) {
      ++undecided;
    }
    scripts[i] = last;
  }
  if (last == HB_SCRIPT_INVALID) std::fill(scripts.begin(), scripts.end(), HB_SCRIPT_LATIN);
  return scripts;
}

ScriptGroup groupOf(char32_t c, hb_script_t script) {
  // The character decides before the script does, so that East Asian punctuation is set in East
  // Asian type whatever letters stand beside it.
  if (isEastAsian(c)) return ScriptGroup::eastAsian;
  return hb_script_get_horizontal_direction(script) == HB_DIRECTION_RTL ? ScriptGroup::rightToLeft
                                                                        : ScriptGroup::latin;
}

/// The letter that is nearest to a sign and set in the same type, those before it first; the sign
/// itself when there is none.
char32_t letterBeside(std::u32string_view text, int offset, ScriptGroup group) {
  constexpr int reach = 16;
  const auto isOne = [&](int i) {
    const hb_script_t script = scriptOf(text[i]);
    return isOwnScript(script) && groupOf(text[i], script) == group;
  };
  for (int i = offset - 1; i >= std::max(0, offset - reach); --i) {
    if (isOne(i)) return text[i];
  }
  for (int i = offset + 1; i < std::min(int(text.size()), offset + reach); ++i) {
    if (isOne(i)) return text[i];
  }
  return text[offset];
}

/// Whether two formats need separate shaping.
bool shapeAlike(const CharacterFormat& a, const CharacterFormat& b, ScriptGroup group) {
  // True when both formats can go into one call of the shaper. Just the type for this group and
  // the language count; colours and shifts are left to lookAlike.
  const Type& one = a.type(group);
  const Type& other = b.type(group);
  return one.size == other.size && one.style == other.style && one.elevation == other.elevation &&
         one.capitals == other.capitals && one.family == other.family && a.language == b.language;
}

/// Letters of different colours, and those set apart by hand, must stay letters by themselves.
bool lookAlike(const CharacterFormat& a, const CharacterFormat& b) {
  return a.fill == b.fill && a.outline == b.outline && a.kerning == b.kerning &&
         a.angle == b.angle && a.horizontalShift == b.horizontalShift &&
         a.verticalShift == b.verticalShift;
}

/// The language whose rules break the lines: that of the East Asian text, if there is any.
const std::string& languageOf(const Paragraph& paragraph) {
  for (const Run& run : paragraph.runs) {
    if (scriptGroup(run.format->language) == ScriptGroup::eastAsian) return run.format->language;
  }
  return paragraph.runs.front().format->language;
}

// Runs store their ends alone, so the run of an offset is the first that ends behind it. The
// offset must lie before the end of the last run.
std::vector<Run>::const_iterator runAt(const Paragraph& paragraph, int offset) {
  return std::upper_bound(paragraph.runs.begin(), paragraph.runs.end(), offset,
                          [](int value, const Run& run) { return value < run.end; });
}

// Copies the first `length` characters of a piece with their glyphs. The faces are taken over as
// they are, since the runs hold bare pointers to them.
std::shared_ptr<const Piece> shortened(const Piece& piece, int length) {
  auto made = std::make_shared<Piece>();
  made->faces = piece.faces;
  made->characters.assign(piece.characters.begin(), piece.characters.begin() + length);
  for (GlyphRun run : piece.runs) {
    if (run.begin >= length) break;
    const auto first = piece.glyphs.begin() + run.firstGlyph;
    const auto last = piece.glyphs.begin() + run.lastGlyph;
    run.end = std::min(run.end, length);
    run.firstGlyph = int(made->glyphs.size());
    // Where text runs to the left, the glyphs of the last characters come first, so they are
    // picked one by one instead of cut off at the end.
    std::copy_if(first, last, std::back_inserter(made->glyphs),
                 [&](const Glyph& glyph) { return glyph.character < length; });
    run.lastGlyph = int(made->glyphs.size());
    made->runs.push_back(run);
  }
  return made;
}

/// What the characters of a run have in common.
struct Item {
  int begin = 0;
  int end = 0;
  hb_script_t script = HB_SCRIPT_LATIN;
  ScriptGroup group = ScriptGroup::latin;
  std::uint8_t level = 0;
  bool isSmall = false;  ///< small letters shown as small capitals
  bool isUpright = false;
  bool isTab = false;
  bool hasGlyphs = true;
  // Points into the paragraph's runs. For an item made of several formats it is the first of them.
  const std::shared_ptr<const CharacterFormat>* format = nullptr;
  const fonts::Face* face = nullptr;

  // Tabs stay by themselves. Formats that differ in colour or kerning may share an item, so that
  // letters still join across the border; featuresOf and space() go back to the single runs for
  // what differs.
  bool goesOnWith(const Item& next) const {
    return script == next.script && group == next.group && level == next.level &&
           isSmall == next.isSmall && isUpright == next.isUpright && !isTab && !next.isTab &&
           hasGlyphs == next.hasGlyphs && face == next.face &&
           (*format == *next.format || shapeAlike(**format, **next.format, group));
  }
};

/// Turns a stretch of a paragraph into glyphs.
class PieceMaker {
 public:
  // A piece that stands alone gets no context, so that its ends are shaped as if nothing were
  // beside them.
  PieceMaker(const ShapingRules& rules, const Paragraph& paragraph,
             const std::vector<std::uint8_t>& levels, int begin, int end, bool isAlone)
      : rules_(rules),
        paragraph_(paragraph),
        text_(paragraph.characters),
        levels_(levels),
        begin_(begin),
        length_(end - begin),
        contextBegin_(isAlone ? begin : std::max(0, begin - contextOfShaping)),
        codes_(text_.begin() + contextBegin_,
               text_.begin() +
                   (isAlone ? end : std::min(int(text_.size()), end + contextOfShaping))) {}

  // The order matters: items() needs the marks of where letters begin, and it puts the capitals
  // into `codes_` that shape() reads. Tabs and breaks get a run without glyphs, so that the runs
  // cover the whole piece.
  std::shared_ptr<const Piece> make() {
    piece_->characters.resize(length_);
    markCharacters();
    for (const Item& item : items()) {
      GlyphRun run = runOf(item);
      if (item.hasGlyphs && item.face) {
        shape(item, run);
        space(item, run);
      }
      piece_->runs.push_back(run);
    }
    return piece_;
  }

 private:
  /// Where lines and letters may end, and what blanks do there.
  void markCharacters();
  /// Stretches of one face, script and direction.
  std::vector<Item> items();
  Item itemAt(int i, const Run& run, hb_script_t script);
  /// Another face than the chosen one for a character that goes with its neighbour, or that is
  /// missing there.
  const fonts::Face* faceAt(int i, const Item& item, const Item* previous);
  // Puts a face into the piece, which keeps it alive for the bare pointers in items and runs.
  const fonts::Face* held(const std::shared_ptr<const fonts::Face>& face);
  /// That goes with a letter and has no glyph in its face; 0 for none.
  char32_t missingAccent(int letter, const fonts::Face& face) const;

  GlyphRun runOf(const Item& item) const;
  std::vector<hb_feature_t> featuresOf(const Item& item) const;
  void shape(const Item& item, GlyphRun& run);
  /// Widens words and letters as the formats say.
  void space(const Item& item, const GlyphRun& run);

  const ShapingRules& rules_;
  const Paragraph& paragraph_;
  const std::u32string_view text_;
  const std::vector<std::uint8_t>& levels_;
  // Three ways of counting meet here. Items, flags and glyphs count from `begin_`, `text_` from
  // the start of the paragraph and `codes_` from `contextBegin_`. If a piece begins at 500 and its
  // context at 495, character 3 is `text_[503]` and `codes_[8]`.
  const int begin_;
  const int length_;
  const int contextBegin_;
  /// The characters as they are shaped: capitals in place, a few more on both sides for context.
  std::vector<hb_codepoint_t> codes_;
  std::shared_ptr<Piece> piece_ = std::make_shared<Piece>();
};

void PieceMaker::markCharacters() {
  const std::string& language = languageOf(paragraph_);
  // Null when there are no rules for the language; then no character is marked as one that may
  // hang.
  const LineBreakRules::Characters* const rules =
      rules_.lineBreaks ? rules_.lineBreaks->of(language) : nullptr;
  const auto breaks = breaksOf(text_, begin_, begin_ + length_, language, rules);
  for (int i = 0; i < length_; ++i) {
    const char32_t c = text_[begin_ + i];
    std::uint8_t flags = breaks[i];
    if (isBlankAtEnd(c)) flags |= isBlank;
    if (isBreak(c)) flags |= endsLine;
    if (rules && rules->hanging.find(c) != std::u32string::npos) flags |= mayHang;
    piece_->characters[i].flags = flags;
  }
}

const fonts::Face* PieceMaker::held(const std::shared_ptr<const fonts::Face>& face) {
  auto& faces = piece_->faces;
  if (face && std::find(faces.begin(), faces.end(), face) == faces.end()) faces.push_back(face);
  return face.get();
}

std::vector<Item> PieceMaker::items() {
  const auto scripts = scriptsOf(text_, begin_, length_);
  std::vector<Item> items;
  auto run = runAt(paragraph_, begin_);
  const CharacterFormat* chosenFormat = nullptr;
  ScriptGroup chosenGroup = ScriptGroup::latin;
  const fonts::Face* chosenFace = nullptr;
  for (int i = 0; i < length_; ++i) {
    if (run->end <= begin_ + i) ++run;
    Item item = itemAt(i, *run, scripts[i]);
    // Faces are asked again just where the format or the group changes, not for each character.
    if (run->format.get() != chosenFormat || item.group != chosenGroup) {
      chosenFormat = run->format.get();
      chosenGroup = item.group;
      chosenFace = held(rules_.faces.of(run->format, item.group).face);
    }
    // Accents go with their letter.
    if (!items.empty() && !(piece_->characters[i].flags & beginsLetter))
      item.isSmall = items.back().isSmall;
    item.face = chosenFace;
    item.face = faceAt(i, item, items.empty() ? nullptr : &items.back());
    // Comes after faceAt, because it is the face finally used that must have the vertical form.
    if (item.isUpright && item.face && turnsWithoutForm(text_[begin_ + i]) &&
        !item.face->hasSoundVerticalForms())
      item.isUpright = false;
    if (!items.empty() && items.back().goesOnWith(item)) {
      items.back().end = item.end;
    } else {
      items.push_back(item);
    }
  }
  return items;
}

Item PieceMaker::itemAt(int i, const Run& run, hb_script_t script) {
  const char32_t c = text_[begin_ + i];
  Item item;
  item.begin = i;
  item.end = i + 1;
  item.script = script;
  item.group = groupOf(c, script);
  item.level = levels_.empty() ? 0 : levels_[begin_ + i];
  item.isTab = c == U'\t';
  item.hasGlyphs = !item.isTab && !isBreak(c);
  item.isUpright = rules_.isVertical && item.hasGlyphs && standsUpright(c);
  item.format = &run.format;
  const Capitals capitals = run.format->type(item.group).capitals;
  if (capitals != Capitals::asTyped) {
    // The capital goes into `codes_` alone, while `text_` keeps what was typed. u_toupper gives
    // one code for one, so the places in both still agree.
    hb_codepoint_t& code = codes_[begin_ + i - contextBegin_];
    code = hb_codepoint_t(u_toupper(UChar32(c)));
    // Letters typed as capitals keep their full size among small capitals.
    item.isSmall = capitals == Capitals::small && u_islower(UChar32(c));
  }
  return item;
}

const fonts::Face* PieceMaker::faceAt(int i, const Item& item, const Item* previous) {
  const char32_t c = text_[begin_ + i];
  const hb_codepoint_t code = codes_[begin_ + i - contextBegin_];
  // An accent must be shaped together with its letter, so it takes that letter's face without
  // being looked up.
  if (previous && !(piece_->characters[i].flags & beginsLetter)) return previous->face;
  // A blank stays in the face before it, so that words in a substitute font are not split into
  // items at each blank.
  if (code == U' ' && previous && previous->face && previous->group == item.group)
    return previous->face;
  if (!item.face || needsNoGlyph(code)) return item.face;
  if (item.face->has(code)) {
    const char32_t accent = missingAccent(i, *item.face);
    if (accent == 0) return item.face;
    // The chosen face has the letter but not its accent. A substitute found for the accent is used
    // for both if it has the letter too; otherwise the letter stays in the chosen face.
    const auto& both = rules_.faces.substitute(accent, *item.format, item.group);
    return both && both->has(code) ? held(both) : item.face;
  }
  const fonts::Face* const substitute =
      held(rules_.faces.substitute(code, *item.format, item.group));
  // A comma comes from the font of the letters beside it: others may draw it for other scripts.
  const char32_t letter =
      isOwnScript(scriptOf(c)) ? c : letterBeside(text_, begin_ + i, item.group);
  // Either the character is a letter itself, or no letter near it can help, or the letter beside
  // it stays in the chosen face. Then the plain substitute serves.
  if (letter == c || item.face->has(letter)) return substitute;
  const auto& beside = rules_.faces.substitute(letter, *item.format, item.group);
  return beside && beside->has(code) ? held(beside) : substitute;
}

char32_t PieceMaker::missingAccent(int letter, const fonts::Face& face) const {
  const auto codeAt = [&](int i) { return codes_[begin_ + i - contextBegin_]; };
  hb_codepoint_t whole = codeAt(letter);
  for (int i = letter + 1; i < length_ && !(piece_->characters[i].flags & beginsLetter); ++i) {
    const hb_codepoint_t accent = codeAt(i);
    hb_codepoint_t composed = 0;
    // An accent is not missing if the face has the letter and the accent as one character. The
    // result goes on to the next accent: e with a circumflex becomes ê, and with an acute behind
    // that, ế.
    if (hb_unicode_compose(hb_unicode_funcs_get_default(), whole, accent, &composed) &&
        face.has(composed)) {
      whole = composed;
    } else if (!needsNoGlyph(accent) && !face.has(accent)) {
      return accent;
    }
  }
  return 0;
}

GlyphRun PieceMaker::runOf(const Item& item) const {
  const Type& type = (*item.format)->type(item.group);
  const double size = std::clamp(type.size, smallestSize, largestSize);
  // The run has no glyphs yet. Its first one will be the next in the piece, and shape() moves
  // `lastGlyph` on.
  GlyphRun run{.begin = item.begin,
               .end = item.end,
               .firstGlyph = int(piece_->glyphs.size()),
               .lastGlyph = int(piece_->glyphs.size()),
               .face = item.face,
               .scale = size / fonts::em,
               .height = rules_.faces.of(*item.format, item.group).height,
               .group = item.group,
               .level = item.level,
               .isUpright = item.isUpright,
               .isTab = item.isTab,
               .leans = type.style.italic && item.face && !item.face->style().italic};
  if (item.isSmall) run.scale *= smallCapitals;
  if (type.elevation != Elevation::none) {
    run.scale *= elevatedSize;
    // The rise goes by the size before it is reduced: at size 10 a superscript is drawn at 6 and
    // raised by 3.3.
    run.rise = size * (type.elevation == Elevation::superscript ? superscriptRise : subscriptRise);
  }
  return run;
}

std::vector<hb_feature_t> PieceMaker::featuresOf(const Item& item) const {
  std::vector<hb_feature_t> features;
  if (item.isUpright && !item.face->hasSoundVerticalForms()) {
    // Then the characters that Unicode has for them serve.
    features.push_back(
        {HB_TAG('v', 'e', 'r', 't'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END});
  }
  const auto withoutLigatures = [&](unsigned from, unsigned to) {
    for (const hb_tag_t tag : {HB_TAG('l', 'i', 'g', 'a'), HB_TAG('c', 'l', 'i', 'g')})
      features.push_back({tag, 0, from, to});
  };
  // Ligatures would swallow the space that is to come between letters, or break an even pitch.
  // With them off for the whole item, the borders below need no look.
  if (paragraph_.format->spacing.character != 0 || (*item.format)->kerning != 0 ||
      item.face->hasFixedPitch()) {
    withoutLigatures(HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END);
    return features;
  }
  const Run* previous = nullptr;
  for (const Run& part : paragraph_.runs) {
    // Just borders inside the item count, and just those where the look changes.
    if (previous && previous->end > begin_ + item.begin && previous->end < begin_ + item.end &&
        !lookAlike(*previous->format, *part.format)) {
      // HarfBuzz counts as `codes_` does. For a run that ends at 501 with the context from 495,
      // the border is 6, and ligatures are off for the characters 5 and 6 on its two sides.
      const unsigned border = unsigned(previous->end - contextBegin_);
      withoutLigatures(border - 1, border + 1);
    }
    previous = &part;
  }
  return features;
}

void PieceMaker::shape(const Item& item, GlyphRun& run) {
  // One buffer for each thread is used over and over; clearing it keeps its memory.
  thread_local const Buffer buffer(hb_buffer_create());
  hb_buffer_clear_contents(buffer.get());
  // The whole of `codes_` is handed over with the item's place in it. What lies outside the item
  // serves as context, and the clusters that come back are places in `codes_`.
  hb_buffer_add_codepoints(buffer.get(), codes_.data(), int(codes_.size()),
                           unsigned(begin_ + item.begin - contextBegin_), item.end - item.begin);
  hb_direction_t direction = run.runsLeft() ? HB_DIRECTION_RTL : HB_DIRECTION_LTR;
  // Upright text runs from top to bottom, whatever its level says.
  if (item.isUpright) direction = HB_DIRECTION_TTB;
  hb_buffer_set_direction(buffer.get(), direction);
  hb_buffer_set_script(buffer.get(), item.script);
  hb_buffer_set_language(buffer.get(),
                         hb_language_from_string((*item.format)->language.c_str(), -1));
  const std::vector<hb_feature_t> features = featuresOf(item);
  hb_shape(item.face->shaper(), buffer.get(), features.data(), unsigned(features.size()));

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer.get(), &count);
  for (unsigned i = 0; i < count; ++i) {
    // Back to the count of the piece: cluster 8 with the context from 495 and the piece from 500
    // is character 3.
    const int character = int(infos[i].cluster) + contextBegin_ - begin_;
    // HarfBuzz counts upwards, so a step down the line is negative and its sign is turned.
    const std::int32_t advance = item.isUpright ? -positions[i].y_advance : positions[i].x_advance;
    piece_->glyphs.push_back(
        {infos[i].codepoint, character, advance, positions[i].x_offset, positions[i].y_offset});
    // All glyphs of a cluster add to its first character. The others in a ligature keep a width of
    // 0 and no `hasGlyph`.
    CharacterMeasure& measure = piece_->characters[character];
    measure.advance += float(advance * run.scale);
    measure.flags |= hasGlyph;
    // A line or piece that began at this character would need other glyphs; addPiece avoids such
    // places.
    if (hb_glyph_info_get_glyph_flags(&infos[i]) & HB_GLYPH_FLAG_UNSAFE_TO_BREAK)
      measure.flags |= breaksShape;
  }
  run.lastGlyph = int(piece_->glyphs.size());
}

// Works on the widths that shape() has summed up, so it must come after it. The glyphs keep their
// own advances.
void PieceMaker::space(const Item& item, const GlyphRun& run) {
  const Spacing& spacing = paragraph_.format->spacing;
  const double space = item.face->advance(item.face->glyph(U' ')) * run.scale / whole;
  const bool isJoinedScript = joinsLetters(item.script);
  // Kerning may differ within an item, so the run is followed along with the characters.
  auto part = runAt(paragraph_, begin_ + item.begin);
  for (int i = item.begin; i < item.end; ++i) {
    if (part->end <= begin_ + i) ++part;
    CharacterMeasure& measure = piece_->characters[i];
    // A word blank is scaled first and then gets the space between letters as well, even in a
    // script whose letters join.
    if (isWordSpace(text_[begin_ + i])) {
      measure.advance = float(measure.advance * (double(spacing.word) / whole));
    } else if (isJoinedScript) {
      // Space between joined letters would tear them apart, so they are marked and keep their
      // width here.
      measure.flags |= isJoined;
      continue;
    }
    const double extra = double(spacing.character) + part->format->kerning;
    // Accents without a width and the rest of a ligature get no space, or one letter would be
    // widened several times.
    if (extra != 0 && measure.advance > 0) measure.advance += float(extra * space);
  }
}

}  // namespace

ScriptGroup scriptGroup(char32_t character) {
  return groupOf(character, scriptOf(character));
}

void Height::include(const Height& other) {
  ascent = std::max(ascent, other.ascent);
  // Descents count downwards from the line as negative numbers, so the lowest is the smallest.
  descent = std::min(descent, other.descent);
  line = std::max(line, other.line);
  size = std::max(size, other.size);
}

// An offset before the second part belongs to the first. There must be at least one part.
const Shaped::Part& Shaped::partAt(int offset) const {
  return *std::prev(
      std::upper_bound(parts_.begin() + 1, parts_.end(), offset,
                       [](int value, const Part& part) { return value < part.begin; }));
}

// The pieces are shared; just the places where they begin are worked out anew.
Shaped Shaped::moved(int by) const {
  Shaped shaped(begin_ + by);
  for (const Part& part : parts_) shaped.add(part.piece);
  return shaped;
}

// Counts the characters at both ends that agree in code and in format. First the characters alone
// are compared, then the runs can only make the counts smaller.
Common commonOf(const Paragraph& a, const Paragraph& b) {
  const int most = std::min(a.length(), b.length());
  const auto start =
      std::mismatch(a.characters.begin(), a.characters.begin() + most, b.characters.begin());
  Common common;
  common.atStart = int(start.first - a.characters.begin());
  // The end may not reach into the common start: "aa" and "aaa" share 2 characters at the start
  // and so 0 at the end.
  const auto end =
      std::mismatch(a.characters.rbegin(), a.characters.rbegin() + (most - common.atStart),
                    b.characters.rbegin());
  common.atEnd = int(end.first - a.characters.rbegin());

  const auto sameFormat = [](const Run& one, const Run& other) {
    return one.format == other.format || *one.format == *other.format;
  };
  // Goes through the runs in step. A differing format ends the common part where its run begins,
  // and differing ends cut it at the nearer one: with ends at 5 and 8 it is 5 at most.
  for (std::size_t i = 0; i < a.runs.size() && i < b.runs.size(); ++i) {
    const int begin = i > 0 ? a.runs[i - 1].end : 0;
    if (!sameFormat(a.runs[i], b.runs[i])) common.atStart = std::min(common.atStart, begin);
    if (a.runs[i].end != b.runs[i].end) {
      common.atStart = std::min({common.atStart, a.runs[i].end, b.runs[i].end});
    }
    if (a.runs[i].end > common.atStart) break;
  }
  // The same from the back. Distances are taken from the end of each paragraph, since the lengths
  // may differ.
  for (std::size_t i = 1; i <= a.runs.size() && i <= b.runs.size(); ++i) {
    const std::size_t one = a.runs.size() - i;
    const std::size_t other = b.runs.size() - i;
    const int end = a.length() - a.runs[one].end;
    const int begin = a.length() - (one > 0 ? a.runs[one - 1].end : 0);
    const int otherBegin = b.length() - (other > 0 ? b.runs[other - 1].end : 0);
    if (!sameFormat(a.runs[one], b.runs[other])) common.atEnd = std::min(common.atEnd, end);
    if (begin != otherBegin) common.atEnd = std::min({common.atEnd, begin, otherBegin});
    if (begin > common.atEnd) break;
  }
  return common;
}

const Faces::Chosen& Faces::of(const std::shared_ptr<const CharacterFormat>& format,
                               ScriptGroup group) {
  // Entries are found by the address of the format. The entry holds the format too, so that no
  // other can get the same address while the entry is there.
  Entry& entry = entries_[format.get()];
  entry.format = format;
  Chosen& chosen = entry.types[int(group)];
  // The height is worked out along with the face. When no face is found, the next call searches
  // again.
  if (!chosen.face) {
    const Type& type = format->type(group);
    chosen.face =
        library_.find(type.family.empty() ? library_.defaultFamily() : type.family, type.style)
            .face;
    const double size = std::clamp(type.size, smallestSize, largestSize);
    const fonts::Metrics metrics = chosen.face ? chosen.face->metrics() : fonts::Metrics{};
    const double scale = size / fonts::em;
    chosen.height = {metrics.ascent * scale, metrics.descent * scale, metrics.lineHeight() * scale,
                     size};
  }
  return chosen;
}

const std::shared_ptr<const fonts::Face>& Faces::substitute(
    char32_t character, const std::shared_ptr<const CharacterFormat>& format, ScriptGroup group) {
  Entry& entry = entries_[format.get()];
  entry.format = format;
  const auto [place, isNew] = entry.substitutes.try_emplace({group, character});
  // A search without result is remembered as well, so a character that no font has is looked for
  // once for each format and group.
  if (isNew) {
    const Type& type = format->type(group);
    place->second =
        library_.findFor(character, type.family.empty() ? library_.defaultFamily() : type.family,
                         type.style, format->language);
  }
  return place->second;
}

Shaping::Shaping(const ShapingRules& rules, const Paragraph& paragraph)
    : rules_(rules), paragraph_(paragraph) {}

const std::vector<std::uint8_t>& Shaping::levels() const {
  // Worked out at the first call and kept. An empty list means that the whole text is at level 0.
  if (!levels_) levels_ = levelsOf(paragraph_.characters, paragraph_.format->isRightToLeft);
  return *levels_;
}

// Takes over the pieces before and behind a change and shapes the gap between them. Wherever it
// returns early, what is there so far is valid and reach() makes the rest.
Shaping::Shaping(const ShapingRules& rules, const Paragraph& paragraph, const Paragraph& before,
                 const Shaped& old)
    : Shaping(rules, paragraph) {
  if (&paragraph == &before) {
    shaped_ = old;
    return;
  }
  // Spacing is part of the widths in a piece, so with another spacing none can be kept.
  if (old.parts().size() < 2 || !(paragraph.format->spacing == before.format->spacing)) return;
  // A change can alter the direction of text far away from it, so the levels are compared even
  // where characters and formats agree.
  const auto runsAlike = [&](const Piece& piece, int begin) {
    return std::all_of(piece.runs.begin(), piece.runs.end(), [&](const GlyphRun& run) {
      if (levels().empty()) return run.level == 0;
      return std::all_of(levels().begin() + begin + run.begin, levels().begin() + begin + run.end,
                         [&](std::uint8_t level) { return level == run.level; });
    });
  };

  const Common common = commonOf(before, paragraph);
  std::size_t next = 0;
  for (const Shaped::Part& part : old.parts()) {
    // A piece is kept if it ends at least `reachOfChange` before the first difference, because
    // letters near it may have been shaped by what stood there.
    if (part.end() + reachOfChange > common.atStart || !runsAlike(*part.piece, part.begin)) break;
    shaped_.add(part.piece);
    ++next;
  }
  const int moved = paragraph.length() - before.length();
  // Passes over the pieces that the change may have touched. Take four pieces of 500, a letter
  // inserted at 1000 and a reach below 500: the first and the last are kept, the last now begins
  // at 1501, and 500 to 1501 is shaped anew.
  while (next < old.parts().size() &&
         old.parts()[next].begin - reachOfChange < before.length() - common.atEnd) {
    ++next;
  }
  if (next == old.parts().size()) return;
  const int behind = old.parts()[next].begin + moved;
  // After a large insertion the gap is not shaped at once but as reach() asks for it.
  if (behind - shaped_.end() > 3 * usualPiece) return;
  while (shaped_.end() < behind) addPiece(behind);
  for (; next < old.parts().size(); ++next) {
    const Shaped::Part& part = old.parts()[next];
    // The old piece is held against the levels at its new place.
    if (!runsAlike(*part.piece, part.begin + moved)) return;
    shaped_.add(part.piece);
  }
}

// Shapes until the character at the offset is covered; an offset at or behind the end shapes the
// whole paragraph.
void Shaping::reach(int offset) {
  while (shaped_.end() <= offset && shaped_.end() < paragraph_.length())
    addPiece(paragraph_.length());
}

/// Adds a piece that ends at `limit` or sooner. Pieces end only where the letters on both sides
/// look as if they had been shaped together, so that nobody can tell from a line where the pieces
/// met.
void Shaping::addPiece(int limit) {
  const int begin = shaped_.end();
  const int cut = cutBehind(begin, limit);
  // At the end of the paragraph no letter follows that could have been shaped together with the
  // last one, so nothing needs to be tested.
  if (cut == paragraph_.length()) return shaped_.add(shape(begin, cut, false));
  const auto longer = shape(begin, std::min(cut + overlap, paragraph_.length()), false);
  int length = cut - begin;
  // Whether the piece may end before this character: it must begin a letter, and its shape must
  // not depend on the one before.
  const auto isSafe = [&](int at) {
    const std::uint8_t flags = longer->characters[at].flags;
    return flags & beginsLetter && !(flags & breaksShape);
  };
  while (length > 1 && !isSafe(length)) --length;
  // No good place was found. The planned cut is used all the same, since going on with pieces of
  // one character would be slow and no better.
  if (length == 1) length = cut - begin;
  shaped_.add(shortened(*longer, length));
}

// For a stretch that is shaped without regard to its neighbours. An empty one gives a result
// without pieces.
std::shared_ptr<const Shaped> Shaping::alone(int begin, int end) const {
  auto shaped = std::make_shared<Shaped>(begin);
  if (begin < end) shaped->add(shape(begin, end, true));
  return shaped;
}

/// A good end for the next piece: behind a space, or between two ideographs.
int Shaping::cutBehind(int begin, int limit) const {
  const std::u32string_view text = paragraph_.characters;
  // Up to 625 characters go into one piece, so that no tiny one is left over. Of 700, the first
  // cut is sought from 500 back to 251.
  if (limit - begin <= usualPiece + usualPiece / 4) return limit;
  for (int i = begin + usualPiece; i > begin + usualPiece / 2; --i) {
    // An accent behind a blank is drawn on it, and several blanks stay together, so neither is a
    // place to cut.
    if (text[i - 1] == U' ' && text[i] != U' ' && !u_isblank(UChar32(text[i])) &&
        u_getCombiningClass(UChar32(text[i])) == 0) {
      return i;
    }
  }
  for (int i = begin + usualPiece; i > begin + usualPiece / 2; --i) {
    if (isIdeograph(text[i - 1]) && isIdeograph(text[i])) return i;
  }
  // Neither a blank nor a pair of ideographs was found, as in a very long word; the cut then goes
  // where nextLetter puts it.
  return nextLetter(text, begin + usualPiece);
}

std::shared_ptr<const Piece> Shaping::shape(int begin, int end, bool isAlone) const {
  return PieceMaker(rules_, paragraph_, levels(), begin, end, isAlone).make();
}

}  // namespace text
