// What a writing tool goes through, and how it shows the user where it is.
#pragma once

#include "document/Reach.h"
#include "document/TEXT.h"
#include "module/docview/WVGDoc.h"
#include "text/Story.h"

enum class WritingScope {
  word = 1,
  sentence = 2,
  paragraph = 3,
  drawing = 4,
  selectedLetters = 5,
  /// The text that is edited or, while none is, the selected ones.
  texts = 8
};

struct WritingScopes {
  std::vector<WritingScope> all;
  WritingScope current = WritingScope::drawing;
};
/// Those that there are now.
WritingScopes GetScopes(WVGDoc& document);

struct WritingPiece {
  WNodeHandle text;
  text::Range range;
};
std::vector<WritingPiece> piecesOf(WVGDoc& document, WritingScope scope);
std::vector<WritingPiece> wholeTexts(const document::Nodes& texts);

/// All texts that are free for the user, wherever he would have to go for them: as they are read,
/// from the active page on; of each its first frame. Those of a symbol come once, as its definition
/// has them.
document::Nodes textsFree(const WVGDoc& document, document::Bars to);

/// That the user edits, in the drawing or in the window for its words; null for none.
TEXT* textInHand(const WVGDoc& document);

/// Goes from place to place. Whatever the user changes meanwhile stays.
class TextTour {
 public:
  using Search = std::function<std::optional<text::Range>(const text::Story&, int from, int end)>;

  TextTour() = default;
  TextTour(WVGDoc& document, WritingScope scope) : pieces_(piecesOf(document, scope)) {}
  explicit TextTour(std::vector<WritingPiece> pieces) : pieces_(std::move(pieces)) {}

  const std::vector<WritingPiece>& pieces() const { return pieces_; }
  /// Goes on behind a position of a text, if that is on the way.
  void goTo(const TEXT& text, int position);

  /// The next place that suits, with the letters selected there. False at the end.
  bool next(const Search& search);
  /// Selects them again, where the user has looked at something else.
  bool show() const;
  /// Whether that text is edited, with the place selected.
  bool isAt(const TEXT* edited) const;
  /// The same, or it can't be edited there, and what shows it is selected.
  bool isWhereUserIs(const WVGDoc& document) const;
  /// What stands there; empty when it was changed meanwhile.
  std::string words() const;
  std::string language() const;
  /// Makes a step of it. False when it was changed meanwhile, or is locked.
  bool replace(std::string_view words);

 private:
  const text::Story* story() const;

  std::vector<WritingPiece> pieces_;
  std::size_t piece_ = 0;
  int from_ = -1;
  text::Range place_;
  std::string words_;
};

/// Selects letters where the user sees them. Of a text in which he can't write there, what shows it
/// is selected. False when there is nothing to see.
bool showLetters(WNodeHandle text, text::Range range);
