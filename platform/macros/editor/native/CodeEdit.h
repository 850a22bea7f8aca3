// A field for the text of a macro, with line numbers and the colours of its words.
#pragma once

#include <QCompleter>
#include <QPlainTextEdit>
#include <functional>

#include "macros/Completion.h"

namespace macros::editor {

class CodeEdit : public QPlainTextEdit {
 public:
  explicit CodeEdit(QWidget* parent = nullptr);

  /// From 1 on; 0 marks none.
  void markLine(int line);
  void goToLine(int line);
  int line() const { return textCursor().blockNumber() + 1; }
  /// Up to the end of the word that the caret stands in or behind.
  std::string textToWord() const;
  /// Asked for what can stand at the caret: behind a dot, and when the user wants to see it by
  /// Ctrl+Space.
  std::function<Completions(const std::string& textBefore)> complete;

  /// The next place from the caret on, then from the beginning. False when there is none.
  bool findNext(const QString& text);

 protected:
  void resizeEvent(QResizeEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;

 private:
  class Numbers;

  /// Unasked only while there is something to choose from.
  void offerWords(bool isAsked);

  int numbersWidth() const;
  void paintNumbers(QPainter& painter, const QRect& area);
  void layOutNumbers();

  QWidget* numbers_;
  QCompleter* words_;
  qsizetype typed_ = 0;
};

}  // namespace macros::editor
