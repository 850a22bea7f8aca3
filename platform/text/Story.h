// The text of one text object with its formats, whatever frames it runs through.
//
// A story never changes: every operation gives a new one that shares with the old all paragraphs
// that stayed. So a snapshot is a pointer, and undo puts an old pointer back.
//
// A position counts whole characters from 0, and one more for each end of a paragraph: with n
// paragraphs and c characters the last position is c + n - 1.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "text/Attributes.h"
#include "text/Sequence.h"

namespace text {

/// Inside a paragraph these break the line, and the column, without ending the paragraph.
constexpr char32_t lineBreak = U'\u2028';
constexpr char32_t columnBreak = U'\f';
constexpr char32_t softHyphen = U'\u00AD';

/// The characters from one position up to another.
struct Range {
  int begin = 0;
  int end = 0;

  friend bool operator==(const Range&, const Range&) = default;

  int length() const { return end - begin; }
  bool isEmpty() const { return begin >= end; }
};

/// A position told by its paragraph.
struct Place {
  int paragraph = 0;
  int offset = 0;

  friend auto operator<=>(const Place&, const Place&) = default;
};

/// A stretch of characters that look the same.
struct Run {
  int end = 0;  ///< it begins where the run before ends
  std::shared_ptr<const CharacterFormat> format;

  friend bool operator==(const Run& a, const Run& b) {
    return a.end == b.end && (a.format == b.format || *a.format == *b.format);
  }
};

struct Paragraph {
  std::u32string characters;
  /// At least one; the last ends with the paragraph and formats what is typed at its end.
  std::vector<Run> runs;
  std::shared_ptr<const ParagraphFormat> format;

  int length() const { return int(characters.size()); }
  /// The positions that it takes, that of its end as well.
  int extent() const { return length() + 1; }
  /// Where it really begins: breaks of columns before its first letter only lead there.
  int opening() const;
  const std::shared_ptr<const CharacterFormat>& formatAt(int offset) const;
};

class Story;

/// A new story, and which characters of the old one became which of the new.
struct Edit {
  std::shared_ptr<const Story> story;
  Range replaced;  ///< in the old story
  Range inserted;  ///< in the new story
};

/// What text brings along when it is put into a story: fragments come from copy().
struct Fragment {
  std::vector<std::shared_ptr<const Paragraph>> paragraphs;

  bool isEmpty() const { return paragraphs.empty(); }
  std::int64_t length() const;
  /// With breaks of lines where paragraphs ended.
  Fragment asOneParagraph() const;
};

class Story {
 public:
  static constexpr int mostCharacters = 1 << 30;

  /// One empty paragraph.
  explicit Story(const CharacterFormat& character = {}, const ParagraphFormat& paragraph = {});
  static std::shared_ptr<const Story> of(std::string_view text,
                                         const CharacterFormat& character = {},
                                         const ParagraphFormat& paragraph = {});
  /// From paragraphs read from a file. Runs that don't fit their characters are mended.
  static std::shared_ptr<const Story> of(std::vector<Paragraph> paragraphs, bool isVertical = false,
                                         std::shared_ptr<const LineBreakRules> rules = {});

  friend bool operator==(const Story& a, const Story& b);

  int length() const { return paragraphs_.extent() - 1; }
  bool isEmpty() const { return length() == 0; }
  int paragraphCount() const { return paragraphs_.size(); }
  const Paragraph& paragraph(int index) const { return *paragraphs_[index]; }
  const Sequence<Paragraph>& paragraphs() const { return paragraphs_; }

  /// Positions and places outside the text are moved to its nearest end.
  Place place(int position) const;
  int position(Place place) const;
  Range clamped(Range range) const;

  /// As plain text: each break of a line or paragraph is a line feed.
  std::string text(Range range) const;
  std::string text() const { return text({0, length()}); }
  /// A line feed at the end of a paragraph, 0 behind the text.
  char32_t characterAt(int position) const;

  /// The look of what is typed at a position: that of the character before it in the paragraph.
  const std::shared_ptr<const CharacterFormat>& typingFormat(int position) const;
  /// What all characters and paragraphs of the range have in common. An empty range answers for
  /// what is typed there.
  TXT_Attributes attributes(Range range) const;

  /// Replaces characters by plain text, which may come from outside and be anything (see Plain.h).
  /// It looks as `format` says, or else like what it replaces. A text that would make the story
  /// longer than `mostCharacters` is refused: the same story comes back.
  Edit replace(Range range, std::string_view text,
               const std::shared_ptr<const CharacterFormat>& format = {},
               bool oneParagraph = false) const;
  Edit replace(Range range, const Fragment& fragment) const;
  Edit erase(Range range) const { return replace(range, std::string_view()); }
  Fragment copy(Range range) const;

  /// Changes what the record sets: characters of the range, and every paragraph that it touches.
  Edit apply(Range range, const TXT_SetAttributes& change) const;
  /// Gives each stretch of characters the format that `change` makes of its own.
  using Reformat = std::function<void(CharacterFormat&)>;
  Edit reformat(Range range, const Reformat& change) const;
  /// The same for every paragraph that the range touches.
  using ReformatParagraph = std::function<void(ParagraphFormat&)>;
  Edit reformatParagraphs(Range range, const ReformatParagraph& change) const;

  /// Vertical writing and the rules for breaking lines hold for the whole story.
  bool isVertical() const { return isVertical_; }
  const std::shared_ptr<const LineBreakRules>& lineBreakRules() const { return rules_; }

 private:
  using ParagraphPointer = std::shared_ptr<const Paragraph>;

  /// The first of the new paragraphs joins the text before the range, the last the text behind it.
  Edit replace(Range range, const std::vector<ParagraphPointer>& paragraphs) const;
  Edit transform(Range range, const Reformat& characters,
                 const ReformatParagraph& paragraphs) const;

  Sequence<Paragraph> paragraphs_;
  std::shared_ptr<const LineBreakRules> rules_;
  bool isVertical_ = false;
};

/// After plain text came in: paragraphs that had no letters before run from right to left if their
/// first letter does.
std::shared_ptr<const Story> directed(const Edit& edit);

/// The stretch of a story that is new to it, compared with an older version of it.
Range changedPart(const Story& before, const Story& after);

}  // namespace text
