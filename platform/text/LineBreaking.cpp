#include "text/LineBreaking.h"

#include <unicode/uchar.h>
#include <unicode/unum.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

#include "text/Hyphenation.h"

namespace text {

using namespace std::string_view_literals;

namespace {

constexpr double defaultTab = unitsPerInch / 2;
/// Sums of advances may exceed their room by a rounding error.
constexpr double tolerance = 1;

char32_t decimalSign(const std::string& language) {
  thread_local std::map<std::string, char32_t> signs;
  const auto [place, isNew] = signs.try_emplace(language, U'.');
  if (isNew) {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UNumberFormat, decltype(&unum_close)> format(
        unum_open(UNUM_DECIMAL, nullptr, 0, language.c_str(), nullptr, &error), &unum_close);
    UChar sign[8] = {};
    if (format &&
        unum_getSymbol(format.get(), UNUM_DECIMAL_SEPARATOR_SYMBOL, sign, 8, &error) == 1) {
      place->second = sign[0];
    }
  }
  return place->second;
}

/// The line as it would be if it ended at one of the places where it may.
struct Candidate {
  int end = -1;
  int visibleEnd = 0;
  double width = 0;
  bool hasHyphen = false;

  explicit operator bool() const { return end >= 0; }
};

/// Walks along a line until it is full.
class Breaker {
 public:
  Breaker(int begin, const LineRoom& room, Shaping& shaping, const Paragraph& paragraph)
      : begin_(begin), room_(room), shaping_(shaping), measures_(shaping), paragraph_(paragraph) {}

  LineContent run() {
    const int length = paragraph_.length();
    visibleEnd_ = begin_;
    for (int i = begin_; i < length; ++i) {
      const CharacterMeasure measure = measures_[i];
      if (i > begin_) noteCandidates(i, measure.flags);
      const bool isTab = paragraph_.characters[i] == U'\t';
      const double advance = isTab ? tabAt(i) : measure.advance;
      x_ += advance;
      // What stands before a tab stays where it is when the line is filled.
      if (isTab) blanks_ = 0;
      if (measure.flags & endsLine) return content({i + 1, visibleEnd_, visible_});
      if (measure.flags & isBlank) {
        blanks_ += advance;
        continue;
      }
      if (!(measure.flags & mayHang)) {
        visible_ = x_;
        visibleBlanks_ = blanks_;
      }
      visibleEnd_ = i + 1;
      if (visible_ > room_.width + tolerance) return full(i);
    }
    return content({length, visibleEnd_, visible_});
  }

 private:
  void noteCandidates(int i, std::uint8_t flags) {
    if (!(flags & beginsLetter)) return;
    letter_ = {i, visibleEnd_, visible_};
    if (!(flags & beginsLine)) return;
    if (paragraph_.characters[i - 1] == softHyphen) {
      const double width = visible_ + hyphenWidth(i - 1);
      if (width <= room_.width + tolerance) best_ = {i, visibleEnd_, width, true};
    } else {
      best_ = {i, visibleEnd_, visible_};
    }
  }

  /// The character at `i` is one too many.
  LineContent full(int i) {
    if (const Candidate squeezed = squeezedWord(i)) return content(squeezed);
    const int wordBegin = best_ ? best_.end : begin_;
    if (const Candidate divided = dividedWord(wordBegin)) return content(divided);
    if (best_) return content(best_);
    if (letter_ && wordWidth(i) > room_.widest) return content(letter_);
    return content({begin_, begin_, 0});
  }

  /// Justified lines may take one more word when its spaces can shrink enough, and when that comes
  /// closer to the natural width than leaving it out.
  Candidate squeezedWord(int i) {
    const Alignment alignment = paragraph_.format->alignment;
    if (!best_ || (alignment != Alignment::full && alignment != Alignment::forced)) return {};
    const Spacing& spacing = paragraph_.format->spacing;
    const double shrinkable = visibleBlanks_ * std::max(0.0, 1 - double(spacing.smallestWord) /
                                                                     std::max(spacing.word, 1));
    const double most = std::min(shrinkable, room_.width - best_.width);
    double width = visible_;
    for (int end = i + 1; width - room_.width <= most; ++end) {
      const bool isAtEnd = end == paragraph_.length();
      const std::uint8_t flags = isAtEnd ? 0 : measures_[end].flags;
      if (isAtEnd || flags & (beginsLine | isBlank)) {
        int behind = end;
        while (behind < paragraph_.length() && measures_[behind].flags & isBlank) ++behind;
        return {behind, end, width};
      }
      width += measures_[end].advance;
    }
    return {};
  }

  Candidate dividedWord(int wordBegin) {
    const Hyphenation& rules = paragraph_.format->hyphenation;
    const double used = best_ ? best_.width : 0;
    if (!rules.isOn || room_.width - used < rules.zone) return {};
    int wordEnd = wordBegin + 1;
    while (wordEnd < paragraph_.length() && !(measures_[wordEnd].flags & (beginsLine | isBlank))) {
      ++wordEnd;
    }
    const std::u32string_view word =
        std::u32string_view(paragraph_.characters).substr(wordBegin, wordEnd - wordBegin);
    const auto places = dividingPlaces(word, paragraph_.formatAt(wordBegin)->language, rules);
    Candidate divided;
    double width = 0;
    for (int i = begin_; i < wordBegin; ++i) width += advanceOf(i);
    int done = wordBegin;
    for (const int place : places) {
      for (; done < wordBegin + place; ++done) width += advanceOf(done);
      const double withHyphen = width + hyphenWidth(done - 1);
      if (withHyphen > room_.width + tolerance) break;
      divided = {done, done, withHyphen, true};
    }
    return divided;
  }

  /// How long the word is that `i` belongs to and that began with the line; no further than it
  /// matters.
  double wordWidth(int i) {
    double width = visible_;
    while (++i < paragraph_.length() && width <= room_.widest &&
           !(measures_[i].flags & (beginsLine | isBlank))) {
      width += measures_[i].advance;
    }
    return width;
  }

  double advanceOf(int i) {
    for (const TabRoom& tab : tabs_) {
      if (tab.offset == i) return tab.width;
    }
    return measures_[i].advance;
  }

  double hyphenWidth(int offset) {
    const GlyphRun& run = runAt(shaping_.shaped(), offset);
    return run.face ? run.face->advance(run.face->glyph(U'-')) * run.scale : 0;
  }

  double tabAt(int i) {
    const ParagraphFormat& format = *paragraph_.format;
    const double at = room_.start + x_;
    const auto& stops = format.tabs.stops;
    auto stop = std::find_if(stops.begin(), stops.end(),
                             [&](const TabStop& s) { return s.position > at + tolerance; });
    // Where the other lines begin is a stop for the first.
    const double indent = room_.left;
    double end = (std::floor(at / defaultTab) + 1) * defaultTab;
    TabAlignment alignment = TabAlignment::left;
    bool hasLeader = false;
    if (indent > at + tolerance && (stop == stops.end() || stop->position > indent)) {
      end = indent;
    } else if (stop != stops.end()) {
      end = stop->position;
      alignment = stop->alignment;
      hasLeader = stop->hasLeader;
    }
    // No line reaches a stop beyond its end: the column may have become narrower, or a picture
    // stand there. It counts as one at the end then, and what was aligned to it ends before that.
    if (end - room_.start > room_.width + tolerance) {
      end = room_.start + room_.width;
      if (alignment != TabAlignment::left) alignment = TabAlignment::right;
    }
    const double width = end - at - beforeStop(i + 1, alignment);
    tabs_.push_back({i, std::max(width, 0.0), hasLeader});
    return tabs_.back().width;
  }

  /// The part of the text behind a tab that stands before its stop.
  double beforeStop(int from, TabAlignment alignment) {
    if (alignment == TabAlignment::left) return 0;
    const char32_t sign = decimalSign(paragraph_.formatAt(from)->language);
    double width = 0;
    int i = from;
    for (; i < paragraph_.length() && width < room_.width; ++i) {
      const char32_t c = paragraph_.characters[i];
      if (c == U'\t' || measures_[i].flags & endsLine) break;
      if (alignment == TabAlignment::decimal && (c == sign || endsWholeNumber(i))) break;
      width += measures_[i].advance;
    }
    if (alignment == TabAlignment::decimal && paragraph_.format->isRightToLeft) {
      // Numbers run to the right there, too: their decimals come first.
      for (int whole = i - 1; whole >= from && isInNumber(whole); --whole)
        width -= measures_[whole].advance;
      for (; isInNumber(i); ++i) width += measures_[i].advance;
    }
    return alignment == TabAlignment::centre ? width / 2 : width;
  }

  bool isDigit(int i) const {
    return i >= 0 && i < paragraph_.length() && u_isdigit(UChar32(paragraph_.characters[i]));
  }
  bool isInNumber(int i) const {
    return isDigit(i) || (isDigit(i - 1) && isDigit(i + 1) && paragraph_.characters[i] != U' ');
  }
  /// As the blank of "40 kg", but not that of "1 250 kg", nor the letter of "M8x40".
  bool endsWholeNumber(int i) const {
    if (isDigit(i) || !isDigit(i - 1)) return false;
    int begin = i - 1;
    while (isDigit(begin - 1)) --begin;
    if (begin > 0 && u_isalpha(UChar32(paragraph_.characters[begin - 1]))) return false;
    const char32_t c = paragraph_.characters[i];
    const bool isBlank = u_isblank(UChar32(c));
    const bool mayGroup = isBlank || U",.'\u2019"sv.find(c) != std::u32string_view::npos;
    const bool isGroup = isDigit(i + 1) && (!isBlank || (isDigit(i + 2) && isDigit(i + 3)));
    return !(mayGroup && isGroup);
  }

  LineContent content(const Candidate& candidate) {
    LineContent made;
    made.end = candidate.end;
    made.visibleEnd = candidate.visibleEnd;
    made.width = candidate.width;
    made.hasHyphen = candidate.hasHyphen;
    for (const TabRoom& tab : tabs_) {
      if (tab.offset < made.end) made.tabs.push_back(tab);
    }
    return made;
  }

  const int begin_;
  const LineRoom& room_;
  Shaping& shaping_;
  Measures measures_;
  const Paragraph& paragraph_;

  double x_ = 0;
  double visible_ = 0;  ///< up to the last character that is no blank
  int visibleEnd_ = 0;
  double blanks_ = 0;  ///< all blanks so far, and those before the last visible character
  double visibleBlanks_ = 0;
  std::vector<TabRoom> tabs_;
  Candidate best_;    ///< the last place where the rules let a line end
  Candidate letter_;  ///< the last place between two letters
};

/// Whether a line that begins or ends here looks different from what was shaped as a whole. Blanks
/// part what they stand between.
bool partsLetters(int offset, Measures& measures, const Paragraph& paragraph) {
  return offset > 0 && offset < paragraph.length() && measures[offset].flags & breaksShape &&
         !(measures[offset - 1].flags & isBlank) && !(measures[offset].flags & isBlank);
}

}  // namespace

LineContent lineFrom(int begin, const LineRoom& room, Shaping& shaping,
                     const Paragraph& paragraph) {
  Measures measures(shaping);
  LineRoom left = room;
  LineContent line;
  for (int attempt = 0; attempt < 8; ++attempt) {
    line = Breaker(begin, left, shaping, paragraph).run();
    if (line.end == begin || !line.tabs.empty() ||
        !(partsLetters(begin, measures, paragraph) ||
          partsLetters(line.end, measures, paragraph))) {
      return line;
    }
    line.own = shaping.alone(begin, line.end);
    double width = 0;
    for (const Shaped::Part& part : line.own->parts()) {
      for (int i = part.begin; i < std::min(part.end(), line.visibleEnd); ++i) {
        width += part.piece->characters[i - part.begin].advance;
      }
    }
    if (line.hasHyphen) {
      const GlyphRun& run = runAt(*line.own, line.visibleEnd - 1);
      if (run.face) width += run.face->advance(run.face->glyph(U'-')) * run.scale;
    }
    line.width = width;
    if (width <= room.width + tolerance) return line;
    left.width -= std::max(width - room.width, tolerance);
  }
  return line;
}

void Measures::seek(int offset) {
  shaping_.reach(offset);
  const Shaped::Part& part = shaping_.shaped().partAt(offset);
  piece_ = part.piece.get();
  begin_ = part.begin;
  end_ = part.end();
}

const GlyphRun& runAt(const Shaped& shaped, int offset) {
  const Shaped::Part& part = shaped.partAt(offset);
  const auto& runs = part.piece->runs;
  return *std::prev(
      std::upper_bound(runs.begin() + 1, runs.end(), offset - part.begin,
                       [](int value, const GlyphRun& run) { return value < run.begin; }));
}

}  // namespace text
