// A text that the user edits right in the drawing: takes keys, mouse and clipboard for it, shows
// its caret and selection above the picture, and makes steps of what was changed.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "application/transient/TransientObject.h"
#include "base/Event.h"
#include "document/TEXT.h"

class CZozivorDoc;
class CZozivorView;
namespace document {
struct BegunText;
}

class OnscreenText : public Tarmis::CBaseTransientObject {
 public:
  /// `begun`: of a text that was made for this and is no step of the history yet; else null.
  OnscreenText(CZozivorView& view, WNodeHandle frame, std::shared_ptr<document::BegunText> begun);
  ~OnscreenText() override;

  /// The one that the user works in; null while no text is edited in a drawing.
  static OnscreenText* current();
  /// The same if it belongs to that document.
  static OnscreenText* of(const ZAdadTransDoc& document);

  /// False when all frames of the text are gone, by undo for example.
  bool isThere() const { return text_.IsThere(); }
  /// False when the user has selected something else meanwhile, or gone to another page.
  bool isSelected() const;
  TEXT& stream() const { return text_; }
  /// Keys come one after the other. False while the caret only stands there.
  bool isBeingTyped() const;
  /// A new text that nobody has written anything into.
  bool isUnlogged() const { return begun_ != nullptr; }
  /// The frame that has the caret.
  WNodeHandle frame() const;
  /// The frame of the text at a place of the drawing; none beside the text.
  WNodeHandle frameAt(Point place) const;

  bool isInSelection(Point place) const;

  // What the user does. Keys answer whether they mean something to a text.
  bool key(int key);
  void type(char32_t character);
  /// `focus` is what the input method works on, counted in those words; where empty, its caret.
  void compose(const std::string& unfinished, text::Range focus = {});
  void press(Point place, bool extends, int clicks);
  void drag(Point place);

  void copy() const;
  void cut();
  void paste();
  static bool canPaste();

  /// Changes the text and makes a step of it. When `change` answers false, nothing has happened.
  bool change(const std::function<bool(TEXT& text)>& change);
  /// The caret or the text has changed: the view, the page and the selection follow the caret.
  void refresh();
  /// The same where the user looks at something else than the caret: the view stays.
  void refreshInPlace();
  /// Ends what an input method has begun.
  void settle();

  void blink();
  void Draw(Tarmis::IDrawingSurface& surface) override;

  /// Makes a step of a new text before it has letters, since others begin to build on it.
  void keep();
  /// Without letters it leaves nothing behind: a new text goes without a trace.
  void leave();

 private:
  void log();
  void followCaret();
  void removeEmpty();
  void drawStretch(Tarmis::IDrawingSurface& surface, text::Range range, bool isUnfinished) const;

  CZozivorView& view_;
  CZozivorDoc& document_;
  TEXT& text_;
  std::shared_ptr<document::BegunText> begun_;
  /// What an input method has not finished in a text that was there before.
  std::shared_ptr<document::BegunText> unfinished_;
  bool isCaretShown_ = true;
  /// What a drag goes on to choose: letters, words or paragraphs.
  int clicks_ = 1;
  text::Range pressed_;
  text::Range focus_;
  std::chrono::steady_clock::time_point lastKey_;
  Subscription changed_;
};

/// Told when the caret moves, or when a text gets or loses it: what shows the look of the text
/// looks again.
Event<>& onscreenTextChanged();
/// A character has been typed, and stands before the caret.
Event<char32_t>& onscreenTextTyped();
