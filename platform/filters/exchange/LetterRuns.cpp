#include "filters/exchange/LetterRuns.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <cmath>
#include <span>

#include "base/Text.h"
#include "fonts/Library.h"

namespace filters {
namespace {

using text::PlacedGlyph;

/// How far into the text each character begins, in bytes, and where the last one ends.
std::vector<std::uint32_t> beginsIn(std::string_view text) {
  std::vector<std::uint32_t> begins;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if ((text[i] & 0xC0) != 0x80) begins.push_back(std::uint32_t(i));
  }
  begins.push_back(std::uint32_t(text.size()));
  return begins;
}

/// Other programs get capitals as letters.
std::string asShown(std::string characters, const text::CharacterFormat& format) {
  if (format.type(text::ScriptGroup::latin).capitals == text::Capitals::asTyped) return characters;
  std::u32string letters = toUtf32(characters);
  for (char32_t& letter : letters) letter = char32_t(u_toupper(UChar32(letter)));
  return toUtf8(letters);
}

/// Where another font stands in for the one that a text asks for, other machines may have that.
std::string familyOf(const PlacedGlyph& glyph) {
  for (const text::Type& type : glyph.format->types) {
    const auto face = fonts::Library::installed().find(type.family, type.style).face;
    if (!type.family.empty() && face.get() == glyph.face) return type.family;
  }
  return glyph.face->family();
}

class Collector {
 public:
  explicit Collector(const display::DrawnText& text) : text_(text) {}

  /// False when the letter, with its accents, belongs to another run.
  bool add(std::span<const PlacedGlyph> letter) {
    const PlacedGlyph& glyph = letter[baseIn(letter)];
    if (letters_.empty()) {
      first_ = &glyph;
      // Letters are as high as the size says; what slants or squeezes them stands in the matrix.
      size_ = std::hypot(glyph.matrix.b, glyph.matrix.e) * fonts::em;
      const double scale = size_ / fonts::em;
      if (scale <= 0) return true;
      line_ = glyph.matrix;
      for (double* part : {&line_.a, &line_.b, &line_.d, &line_.e}) *part /= scale;
      if (!line_.isInvertible()) return true;
      toLine_ = line_.inverted();
    } else if ((glyph.sign != 0) != (first_->sign != 0) || isBehindTab(glyph) || !isAlike(glyph)) {
      return false;
    }
    const RealPoint place = placeOf(glyph);
    // Some letters are as good as on the one before.
    if (std::abs(place.y) > 1 || (!letters_.empty() && place.x < reached_ - 1)) return false;
    if (!letters_.empty() && (isBehindOthers(glyph) || isBehindGap(glyph, place.x))) return false;
    reached_ = place.x;
    put(letter);
    return true;
  }

  bool isEmpty() const { return letters_.empty(); }
  const text::CharacterFormat* format() const { return first_->format; }

  /// Whether these are set apart from a word only by their size, and how they are placed.
  bool isDropCapOf(const PlacedGlyph& next) const {
    const PlacedGlyph& last = *glyphs_.back();
    const text::Story& story = *text_.layout->story();
    const text::Place begin = story.place(first_->position);
    const text::Paragraph& paragraph = story.paragraph(begin.paragraph);
    return first_->sign == 0 && next.sign == 0 && begin.offset == paragraph.opening() &&
           paragraph.format->dropCap.isOn && next.position == last.position + last.length &&
           next.face == first_->face && next.format->fill == first_->format->fill &&
           next.format->outline == first_->format->outline;
  }

  foreign::Text take() {
    foreign::Text run;
    run.face = std::shared_ptr<const fonts::Face>(text_.layout, first_->face);
    run.family = familyOf(*first_);
    run.style = first_->face->style();
    run.size = size_;
    run.matrix = then(line_, text_.matrix);
    const RealPoint fromLast = toLast_.map(RealPoint{line_.c, line_.f});
    run.beginsNextLine = isBegun_ && fromLast.y < -1;
    run.continuesLine = isBegun_ && !run.beginsNextLine;
    toLast_ = toLine_;
    isBegun_ = true;
    const text::Story& story = *text_.layout->story();
    const auto alignment =
        story.paragraph(story.place(first_->position).paragraph).format->alignment;
    if (alignment == text::Alignment::centre) run.alignment = foreign::Text::Anchor::middle;
    if (alignment == text::Alignment::right) run.alignment = foreign::Text::Anchor::end;

    if (first_->sign != 0) {
      for (std::size_t i = 0; i < letters_.size(); ++i) {
        letters_[i].character = static_cast<std::uint32_t>(run.characters.size());
        run.characters += toUtf8(std::u32string(1, glyphs_[i]->sign));
      }
    } else {
      text::Range range{first_->position, first_->position};
      for (const PlacedGlyph* glyph : glyphs_) {
        range.begin = std::min(range.begin, glyph->position);
        range.end = std::max(range.end, glyph->position + glyph->length);
      }
      run.characters = asShown(text_.layout->story()->text(range), *first_->format);
      const std::vector<std::uint32_t> begins = beginsIn(run.characters);
      for (std::size_t i = 0; i < letters_.size(); ++i) {
        const auto place = std::size_t(glyphs_[i]->position - range.begin);
        letters_[i].character = begins[std::min(place, begins.size() - 1)];
      }
    }
    double end = 0;
    for (const foreign::Letter& letter : letters_)
      end = std::max(end, letter.x + run.face->advance(letter.glyph) * size_ / fonts::em);
    run.width = end - letters_.front().x;
    run.letters = std::move(letters_);
    letters_.clear();
    glyphs_.clear();
    return run;
  }

 private:
  /// Whether a letter looks like the others.
  bool isAlike(const PlacedGlyph& glyph) const {
    return glyph.face == first_->face && glyph.format == first_->format &&
           glyph.matrix.a == first_->matrix.a && glyph.matrix.b == first_->matrix.b &&
           glyph.matrix.d == first_->matrix.d && glyph.matrix.e == first_->matrix.e;
  }

  RealPoint placeOf(const PlacedGlyph& glyph) const {
    return toLine_.map(RealPoint{glyph.matrix.c, glyph.matrix.f});
  }

  bool runsLeft(const PlacedGlyph& glyph) const {
    const char32_t character = text_.layout->story()->characterAt(glyph.position);
    const UCharDirection direction = u_charDirection(UChar32(character));
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
  }
  /// Accents have no more room than their letter. They stand before it where text runs left.
  std::size_t baseIn(std::span<const PlacedGlyph> letter) const {
    std::size_t widest = 0;
    for (std::size_t i = 1; i < letter.size(); ++i) {
      const double more = letter[i].face->advance(letter[i].glyph) -
                          letter[widest].face->advance(letter[widest].glyph);
      if (more > 0 || (more == 0 && runsLeft(letter[i]))) widest = i;
    }
    return widest;
  }
  void put(std::span<const PlacedGlyph> letter) {
    const auto begin = std::ptrdiff_t(letters_.size());
    for (const PlacedGlyph& each : letter) {
      const RealPoint place = placeOf(each);
      letters_.push_back({each.glyph, place.x, 0, std::abs(place.y) > 1 ? place.y : 0});
      glyphs_.push_back(&each);
    }
    if (letter.size() == 1) return;
    // Texts stand where their first letter does, which no accent is. In India vowels may stand
    // before their letter.
    const auto own = letters_.begin() + begin;
    auto first = own + std::ptrdiff_t(baseIn(letter));
    for (auto each = own; each != letters_.end() && !runsLeft(letter.front()); ++each)
      if (each->y == 0 && each->x < first->x && first_->face->advance(each->glyph) > 0)
        first = each;
    std::iter_swap(own, first);
  }

  /// In other programs tabs are as wide as a blank.
  bool isBehindTab(const PlacedGlyph& glyph) const {
    const PlacedGlyph& last = *glyphs_.back();
    const text::Range between{std::min(last.position + last.length, glyph.position + glyph.length),
                              std::max(last.position, glyph.position)};
    return between.length() > 0 &&
           text_.layout->story()->text(between).find('\t') != std::string::npos;
  }

  /// Text makes way for things by lines that stand beside each other.
  bool isBehindGap(const PlacedGlyph& glyph, double x) const {
    const PlacedGlyph& last = *glyphs_.back();
    const double end = reached_ + last.face->advance(last.glyph) * size_ / fonts::em;
    const auto lineOf = [this](const PlacedGlyph& each) {
      return text_.layout->step({each.position}, text::Step::lineStart).position;
    };
    return x > end + 1 && glyph.sign == 0 && lineOf(glyph) != lineOf(last);
  }

  /// Where the line changes its direction, other runs may hold what stands between the letters.
  bool isBehindOthers(const PlacedGlyph& glyph) {
    const int last = glyphs_.back()->position;
    const bool isNext =
        glyph.position == last + glyphs_.back()->length || glyph.position + glyph.length == last;
    if (glyph.sign != 0 || isNext) return false;
    if (glyphAt_.empty()) {
      for (const PlacedGlyph& each : text_.glyphs) {
        if (each.sign != 0) continue;
        const auto place = std::size_t(each.position);
        if (place >= glyphAt_.size()) glyphAt_.resize(place + 1);
        glyphAt_[place] = &each;
      }
    }
    const auto [begin, end] = std::minmax(last, glyph.position);
    return std::any_of(glyphAt_.begin() + begin, glyphAt_.begin() + end,
                       [&](const auto* each) { return each && !isAlike(*each); });
  }

  const display::DrawnText& text_;
  /// That of each character; empty until it is needed.
  std::vector<const PlacedGlyph*> glyphAt_;
  const PlacedGlyph* first_ = nullptr;
  double size_ = 0;
  /// Where the last letter stands.
  double reached_ = 0;
  Matrix line_;
  Matrix toLine_;
  /// Of the run before.
  Matrix toLast_;
  bool isBegun_ = false;
  std::vector<foreign::Letter> letters_;
  std::vector<const PlacedGlyph*> glyphs_;
};

}  // namespace

void forEachRun(
    const display::DrawnText& text,
    const std::function<void(foreign::Text run, const text::CharacterFormat* format)>& see) {
  Collector run(text);
  const auto finish = [&](const PlacedGlyph* next) {
    if (run.isEmpty()) return;
    const text::CharacterFormat* format = run.format();
    const bool isDropCap = next && run.isDropCapOf(*next);
    foreign::Text taken = run.take();
    taken.isDropCap = isDropCap;
    see(std::move(taken), format);
  };
  for (std::size_t i = 0, next = 0; i < text.glyphs.size(); i = next) {
    const PlacedGlyph& glyph = text.glyphs[i];
    const auto isOfLetter = [&](const PlacedGlyph& other) {
      return glyph.sign == 0 && other.sign == 0 && other.position == glyph.position;
    };
    for (next = i + 1; next < text.glyphs.size() && isOfLetter(text.glyphs[next]);) ++next;
    const auto letter = text.glyphs.subspan(i, next - i);
    if (run.add(letter)) continue;
    finish(&glyph);
    run.add(letter);
  }
  finish(nullptr);
}

}  // namespace filters
