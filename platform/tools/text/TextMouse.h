// The mouse in a text that is being edited: it sets the caret, selects, and drags words, handles
// and edges.
#pragma once

#include <chrono>
#include <memory>
#include <optional>

#include "tools/text/TextDrag.h"

namespace tools {

class TextMouse {
 public:
  TextMouse(CZozivorView& view, OnscreenText& editor, const TextHandles& handles)
      : view_(view), editor_(editor), handles_(handles) {}
  ~TextMouse() { stop(); }

  // False where there is nothing of the text.
  bool press(const Pointer& at, bool isDouble);
  bool pressRight(const Pointer& at);
  /// The same as a press in the letters, which has happened before the text was edited.
  void beginSelecting(Point at, int clicks = 1, bool extends = false);

  void move(const Pointer& to);
  /// Again to where the pointer is, after Shift, Control or Alt have changed.
  void follow();
  /// Answers the handle that links frames if one was clicked.
  std::optional<TextHandle> release(const Pointer& at);
  /// Whether it was a click, which asks for the menu.
  bool releaseRight(const Pointer& at);
  /// Gives up what is being dragged.
  void stop();

  bool isPressed() const { return action_ != Action::none; }
  bool isDragging() const { return drag_ != nullptr; }
  /// Nothing beside the text and its handles.
  std::optional<Cursor> cursorAt(const Pointer& at) const;

 private:
  enum class Action { none, select, handle, edge, words, menu };
  struct Edge {
    WNodeHandle frame;
    document::TextEdge edge;
  };

  std::optional<Edge> edgeAt(Point place) const;
  bool holdsWords(Point place) const;
  int clicksAt(PixelPoint at, bool isDouble);
  void begin(Action action, const Pointer& at);
  std::unique_ptr<TextDrag> makeDrag();
  /// False when nothing was dragged.
  bool drop(const Pointer& at);

  CZozivorView& view_;
  OnscreenText& editor_;
  const TextHandles& handles_;

  Action action_ = Action::none;
  bool isRight_ = false;
  Pointer pressed_;
  Pointer last_;
  TextHandle handle_;
  Edge edge_;
  /// From the moment when the pointer has really moved.
  std::shared_ptr<TextDrag> drag_;

  int clicks_ = 0;
  PixelPoint clickedAt_;
  std::chrono::steady_clock::time_point lastClick_;
};

}  // namespace tools
