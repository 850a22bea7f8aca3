// A text as it is edited: one story with its caret and selection, and all that keys, menus and
// macros do with it. It knows no window.
//
//   TEXT& text = *textOf(node);
//   text.SetCaret({0, 0});
//   text.ExtendSelectionBy(text::Step::nextWord);
//   text.ReplaceSelection("Turn");
//
// Whoever changes a text of the drawing does so within LogTextEdit(), which makes a step of it.
// A text that is only begun shows at once what is changed beside that, and becomes a step when its
// record is logged: see BegunText.h.
//
// Whatever changes the characters from outside, undo too, leaves the caret where the change was.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "document/WNodeHandle.h"
#include "text/Case.h"
#include "text/Layout.h"
#include "text/Spacing.h"

class ZAdadTransDoc;
namespace document {
class Draft;
class Version;
}  // namespace document

/// A text as it was before it was changed: what makes a step of the change.
struct TEXT_GLOBALUNDORECORD {
  WNodeHandle frame;
  std::shared_ptr<const text::Story> story;
  /// Goes on with what the last step has typed, and becomes a part of it.
  bool continuesTyping = false;
};

class TEXT {
 public:
  /// Any frame of the story.
  explicit TEXT(WNodeHandle frame);
  TEXT(const TEXT&) = delete;
  TEXT& operator=(const TEXT&) = delete;

  // Its frames

  /// False when all its frames are gone; then the text is empty, and nothing can be changed.
  bool IsThere() const { return layout() != nullptr; }
  WNodeHandle FirstFrame() const { return frame(0); }
  WNodeHandle GetLastFrame() const;
  /// None at the ends, and for frames of other texts.
  WNodeHandle NextFrame(WNodeHandle frame) const;
  WNodeHandle PrevFrame(WNodeHandle frame) const;
  bool FrameHasText(WNodeHandle frame) const;
  /// Null when the text is gone. What is returned lives on while the text is changed.
  std::shared_ptr<const text::Layout> layout() const;
  std::shared_ptr<const text::Story> story() const;

  // What it says

  bool IsEmpty() const { return ParagraphLength() == 0 && ParagraphCount() <= 1; }
  /// Whether a break of a line never ends a paragraph: text without a frame is one paragraph.
  bool LineBreaksAreCharacters() const;
  bool IsVerticalText() const;
  bool IsRightToLeftStream() const;
  int ParagraphCount() const;
  /// Without its end; of the whole text for -1.
  int ParagraphLength(int paragraph = -1) const;

  // Sessions

  enum class EditState { closed = 0, byProgram = 1, onScreen = 3 };
  EditState GetEditState() const { return state_; }
  /// The caret of the user on the screen stays while a program works on the text in between.
  /// False when the text is gone or locked.
  bool BeginEdit(EditState state);
  void EndEdit() { state_ = EditState::closed; }

  /// All that `change` does with the text goes into a version that is being made; LogTextEdit()
  /// makes a step of it.
  bool ChangeIn(document::Draft& draft, const std::function<bool(TEXT& text)>& change);

  /// Between these, changes are laid out only when somebody looks at the lines. They nest.
  void BeginChange() { ++openChanges_; }
  void EndChange();

  // Caret and selection

  /// False when there is no such place.
  bool SetCaret(text::Place place);
  /// False at the end of the way.
  bool MoveCaret(text::Step step) { return move(step, false); }
  bool ExtendSelectionBy(text::Step step) { return move(step, true); }
  /// The place that the mouse points at, in page coordinates.
  void SetCaretAt(WNodeHandle frame, Point point) { pointAt(frame, point, false); }
  void ExtendSelectionTo(WNodeHandle frame, Point point) { pointAt(frame, point, true); }
  enum class Unit { word, sentence, paragraph };
  /// What a double click, and a triple one, choose.
  void SelectUnitAt(int position, Unit unit);
  void Select(text::Range range);
  void SelectAll();

  text::Place GetCaret() const;
  /// The caret stands at one end of it.
  text::Range GetSelection() const;
  bool HasSelection() const { return !GetSelection().isEmpty(); }
  bool IsPointInSelection(WNodeHandle frame, Point point) const;
  const text::Caret& caret() const;
  /// On the page; nothing where the caret's text has no room in the frames.
  struct CaretInfo {
    WNodeHandle frame;
    RealPoint foot;
    RealPoint head;
    RealPoint base;
  };
  std::optional<CaretInfo> GetCaretInfo() const;

  // Changes. They answer false, and change nothing, when the text is gone or would get too long.

  /// What the user types. It replaces the selection and looks like the text before it, or as it was
  /// chosen since the caret last moved.
  bool Type(std::string_view text);
  bool InsertParagraphBreak() { return Type("\n"); }
  /// What an input method has not finished yet. It stands in the text until the next call, or until
  /// Type() brings the final words; an empty one goes without a trace.
  bool Compose(std::string_view text);
  /// Where such text stands, to be marked on the screen; empty when there is none.
  text::Range GetComposition() const { return composition_.value_or(text::Range()); }
  /// Text from outside: line feeds end paragraphs.
  bool ReplaceSelection(std::string_view text);
  /// Words as the page shows them: they look alike here.
  bool Paste(const text::Fragment& seen);
  /// The same in the text's own measures.
  bool Insert(const text::Fragment& words);
  bool DeleteSelection();
  /// The selection, or else what lies between the caret and the step's end.
  bool Delete(text::Step step);
  /// Without a selection, of the word at the caret.
  bool ChangeCase(text::Case wanted);

  /// What the selection has in common, or what would be typed at the caret.
  TXT_Attributes GetSelectionAttributes() const;
  TXT_Attributes GetCharacterAttributes(text::Place place) const;
  /// Without a selection, the attributes of characters count for what is typed next.
  bool ApplyAttributes(const TXT_SetAttributes& change);
  /// Only for what is typed next, until the caret moves.
  void SetTypingAttributes(const TXT_SetAttributes& change);
  /// Each letter gets the size that `next` makes of its own (see text/Sizes.h). False when that
  /// changes none.
  bool ChangeSizes(const std::function<std::int32_t(std::int32_t size)>& next);
  /// Moves letters, words or lines apart in the whole text, as if it had become so many times as
  /// wide or high.
  bool ApplySpacing(text::Spread what, double factor);

  /// Carries out what the keys and menus of text editors send: from cmd::firstCaretMove on they
  /// move the caret by the steps in their order, those to columns left out, and from
  /// cmd::firstCaretSelection on they select on the same ways; then come moveLettersApart to
  /// deleteWordBehind; all others change attributes (see text/Commands.h). False for what it does
  /// not know.
  bool RunEditCommand(int command);

  // Out and in

  std::string GetSelectedText() const;
  /// As the page shows it.
  text::Fragment Copy() const;
  /// Selects the next place behind the selection where the words stand, or the first of the text.
  bool FindText(std::string_view wanted, bool fromStart, bool matchesCase);

  // Undo

  /// What was changed and not logged yet: at most one record, for all changes together.
  /// None while an input method is at work.
  const TEXT_GLOBALUNDORECORD* GetUndoRecord() const {
    return record_ && !composition_ ? &*record_ : nullptr;
  }
  /// For a change that was made to its frames from outside, and is to be logged like its own.
  void KeepUndoRecord();
  void ClearUndoRecords() { record_.reset(); }

 private:
  struct Selection {
    text::Caret caret;
    int anchor = 0;
    /// Where up and down would like to go on.
    std::optional<double> goal;
    /// Chosen for what is typed next.
    std::optional<TXT_SetAttributes> typing;
  };
  enum class Kind { typing, other };

  ZAdadTransDoc* document() const { return home_.GetDocument(); }
  /// As the text finds its drawing now.
  const document::Version& version() const;
  bool edit(const std::function<void(document::Draft& draft)>& change) const;
  /// One of its frames; null when all are gone.
  const document::Node* node() const;
  const std::vector<document::NodeId>& frames() const;
  /// That with the caret, or else the first one.
  const document::Node* nodeAtCaret() const;
  WNodeHandle frame(int index) const;
  /// Its number in the story; -1 for frames of other texts.
  int indexOf(WNodeHandle frame) const;
  /// A point of the page in the coordinates of a frame, with that frame's number.
  std::optional<std::pair<int, RealPoint>> placeIn(WNodeHandle frame, Point point) const;

  Selection& selection() const;
  /// Moves the carets when the story was changed from outside.
  void follow() const;
  void put(text::Caret caret, bool extends);
  void pointAt(WNodeHandle frame, Point point, bool extends);
  bool move(text::Step step, bool extends);

  bool insert(std::string_view text, Kind kind);
  bool change(const text::Edit& edit, Kind kind = Kind::other);
  /// A change after which the same words are selected.
  bool reform(const text::Edit& edit);
  bool applyToFrame(const TXT_SetAttributes& change);
  /// Lets the frames show what was held back.
  bool publish() const;

  /// A frame of the story; another one when this was deleted.
  mutable WNodeHandle home_;
  /// All frames, as they were when the text was last used, and the layout in them.
  mutable std::vector<document::NodeId> frames_;
  mutable std::shared_ptr<const text::Layout> framesOf_;
  EditState state_ = EditState::closed;
  /// The user's, and that of programs.
  mutable Selection selections_[2];
  /// The story that the selections belong to.
  mutable std::shared_ptr<const text::Story> known_;
  int openChanges_ = 0;
  /// The version that is being made; null where the drawing shows at once what is changed.
  document::Draft* draft_ = nullptr;
  /// Changed, but not laid out yet.
  mutable std::shared_ptr<const text::Story> held_;
  std::optional<TEXT_GLOBALUNDORECORD> record_;
  std::optional<text::Range> composition_;
  /// Where typing would go on.
  int typedEnd_ = -1;
};
