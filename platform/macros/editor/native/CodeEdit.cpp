/*
 * Shows and edits the text of a module in a plain text field with coloured words, a strip of line
 * numbers at its left and a popup that completes words. Keys arrive in keyPressEvent, which leaves
 * them to the popup, gives them to the plain field or copies the indentation into a new line.
 * offerWords sends the text before the caret to the callback `complete`, fills the popup and keeps
 * in typed_ how many letters a chosen word will replace. The strip is a child widget that calls
 * back into the field to be painted, and the field's left margin is kept as wide as the strip.
 */
#include "macros/editor/native/CodeEdit.h"

#include <QAbstractItemView>
#include <QFontDatabase>
#include <QKeyEvent>
#include <QPainter>
#include <QStringListModel>
#include <QSyntaxHighlighter>
#include <QTextBlock>
#include <utility>

#include "com/Dispatch.h"
#include "macros/Lexer.h"

namespace macros::editor {
namespace {

/// Colours each line by the words that the compiler would find in it.
class Colours : public QSyntaxHighlighter {
 public:
  explicit Colours(CodeEdit& edit) : QSyntaxHighlighter(edit.document()), edit_(edit) {}

 protected:
  // Each line is split into tokens by itself, so no state passes from one line to the next.
  void highlightBlock(const QString& text) override {
    const QByteArray bytes = text.toUtf8();
    const std::string_view line(bytes.constData(), std::size_t(bytes.size()));
    bool followsDot = false;
    for (const Token& token : tokensOf(line)) {
      // Members may be called like keywords.
      const bool isMember = std::exchange(followsDot, token.text == ".");
      QTextCharFormat format;
      const QPalette& palette = edit_.palette();
      if (token.kind == Token::Kind::comment) {
        format.setForeground(palette.placeholderText());
        format.setFontItalic(true);
      } else if (token.kind == Token::Kind::word && !isMember && isKeyword(token.text)) {
        format.setForeground(palette.link());
        format.setFontWeight(QFont::DemiBold);
      } else if (token.kind == Token::Kind::literal) {
        format.setForeground(palette.linkVisited());
      } else {
        continue;
      }
      // Tokens count bytes, the document letters.
      const auto lettersIn = [](std::string_view part) {
        return int(QString::fromUtf8(part.data(), qsizetype(part.size())).size());
      };
      // This works only because the tokens are views into `line`. In `"é" 'c` the comment begins
      // at byte 5 but at letter 4, since é takes two bytes in UTF-8 and one letter in the
      // document.
      const std::size_t begin = std::size_t(token.text.data() - line.data());
      setFormat(lettersIn(line.substr(0, begin)), lettersIn(token.text), format);
    }
  }

 private:
  CodeEdit& edit_;
};

}  // namespace

// Nested in CodeEdit so that it can reach the private paintNumbers, which in turn needs block
// positions that QPlainTextEdit gives only to derived classes.
class CodeEdit::Numbers : public QWidget {
 public:
  explicit Numbers(CodeEdit& edit) : QWidget(&edit), edit_(edit) {}

 protected:
  void paintEvent(QPaintEvent*) override {
    QPainter painter(this);
    edit_.paintNumbers(painter, rect());
  }

 private:
  CodeEdit& edit_;
};

CodeEdit::CodeEdit(QWidget* parent)
    : QPlainTextEdit(parent), numbers_(new Numbers(*this)), words_(new QCompleter(this)) {
  words_->setWidget(this);
  words_->setCaseSensitivity(Qt::CaseInsensitive);
  words_->popup()->setObjectName("completions");
  // The completer is only attached to this widget, so the text has to be put in here. With `ran`
  // typed, typed_ is 3: three letters to the left are selected and replaced, so the word ends up
  // spelled as in the list.
  connect(words_, qOverload<const QString&>(&QCompleter::activated), this,
          [this](const QString& word) {
            QTextCursor place = textCursor();
            place.movePosition(QTextCursor::Left, QTextCursor::KeepAnchor, int(typed_));
            place.insertText(word);
          });
  setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
  setLineWrapMode(NoWrap);
  // Measured after setFont, because the metrics are those of the current font.
  setTabStopDistance(4 * fontMetrics().horizontalAdvance(' '));
  // The document becomes the parent of the highlighter and deletes it.
  new Colours(*this);
  connect(this, &QPlainTextEdit::blockCountChanged, this, &CodeEdit::layOutNumbers);
  // Scrolling is reported by this signal too, so the numbers move along with the text.
  connect(this, &QPlainTextEdit::updateRequest, this, [this] { numbers_->update(); });
  layOutNumbers();
}

int CodeEdit::numbersWidth() const {
  return 12 + fontMetrics().horizontalAdvance(QString::number(std::max(blockCount(), 100)));
}

void CodeEdit::layOutNumbers() {
  setViewportMargins(numbersWidth(), 0, 0, 0);
  const QRect area = contentsRect();
  numbers_->setGeometry(area.left(), area.top(), numbersWidth(), area.height());
}

void CodeEdit::resizeEvent(QResizeEvent* event) {
  QPlainTextEdit::resizeEvent(event);
  layOutNumbers();
}

void CodeEdit::paintNumbers(QPainter& painter, const QRect& area) {
  painter.fillRect(area, palette().window());
  painter.setPen(palette().placeholderText().color());
  painter.setFont(font());
  for (QTextBlock block = firstVisibleBlock(); block.isValid(); block = block.next()) {
    const QRectF line = blockBoundingGeometry(block).translated(contentOffset());
    // Blocks come from top to bottom, so the first one below the area ends the work however long
    // the text is.
    if (line.top() > area.bottom()) break;
    painter.drawText(QRectF(0, line.top(), area.width() - 6, line.height()), Qt::AlignRight,
                     QString::number(block.blockNumber() + 1));
  }
}

void CodeEdit::offerWords(bool isAsked) {
  const QTextCursor caret = textCursor();
  const Completions found = complete(toPlainText().left(caret.position()).toStdString());
  const bool isWritten = std::ranges::any_of(
      found.words, [&found](const std::string& word) { return com::sameName(word, found.typed); });
  // Unasked, the list stays shut once the typed word is complete, and also where nothing is typed
  // and no dot stands before the caret.
  const bool isWanted = isAsked || (!isWritten && (found.isBehindDot || !found.typed.empty()));
  QStringList words;
  for (const std::string& word : found.words) {
    if (isWanted) words.append(QString::fromStdString(word));
  }
  // Counted in letters of the document, as the cursor moves by those and not by bytes of UTF-8.
  typed_ = QString::fromStdString(found.typed).size();
  // The completer is the parent of each model, so setting a new one deletes the one before.
  words_->setModel(new QStringListModel(words, words_));
  words_->setCompletionPrefix(QString::fromStdString(found.typed));
  if (words.isEmpty()) return words_->popup()->hide();
  QRect place = cursorRect();
  // cursorRect counts from the viewport, which begins to the right of the numbers.
  place.translate(numbersWidth(), 0);
  place.setWidth(words_->popup()->sizeHintForColumn(0) + 40);
  words_->complete(place);
  words_->popup()->setCurrentIndex(words_->completionModel()->index(0, 0));
}

/// A new line begins where the one before it does.
void CodeEdit::keyPressEvent(QKeyEvent* event) {
  const bool isOpen = words_->popup()->isVisible();
  const bool wantsWords =
      event->key() == Qt::Key_Space && event->modifiers() == Qt::ControlModifier;
  if (wantsWords && complete && !isReadOnly()) return offerWords(true);
  if (isOpen) {
    // These choose from the list or close it.
    constexpr int ofList[] = {Qt::Key_Return, Qt::Key_Enter, Qt::Key_Escape, Qt::Key_Tab};
    // An ignored key goes back to the completer, which then picks the word or closes the list. If
    // it were accepted here, the popup would never act on it.
    if (std::ranges::find(ofList, event->key()) != std::end(ofList)) return event->ignore();
    QPlainTextEdit::keyPressEvent(event);
    if (!event->text().isEmpty()) offerWords(false);
    return;
  }
  const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
  if (!isReturn || isReadOnly()) {
    QPlainTextEdit::keyPressEvent(event);
    // The dot is already in the text by now, so `complete` sees it as the last letter.
    if (event->text() == "." && complete && !isReadOnly()) offerWords(false);
    return;
  }
  const QString line = textCursor().block().text().left(textCursor().positionInBlock());
  const auto end = std::find_if(line.begin(), line.end(), [](QChar c) { return !c.isSpace(); });
  // Only blanks before the caret are copied: at the end of `    x = 1` that is four, with the
  // caret in column 2 it is two. A single insertion also makes it a single step to undo.
  textCursor().insertText("\n" + line.left(end - line.begin()));
  ensureCursorVisible();
}

std::string CodeEdit::textToWord() const {
  const QString text = toPlainText();
  qsizetype end = textCursor().position();
  while (end < text.size() && (text[end].isLetterOrNumber() || text[end] == '_')) ++end;
  return text.left(end).toStdString();
}

void CodeEdit::goToLine(int line) {
  const QTextBlock block = document()->findBlockByNumber(line - 1);
  if (!block.isValid()) return;
  setTextCursor(QTextCursor(block));
  centerCursor();
}

void CodeEdit::markLine(int line) {
  QList<QTextEdit::ExtraSelection> marks;
  const QTextBlock block = document()->findBlockByNumber(line - 1);
  if (line > 0 && block.isValid()) {
    QTextEdit::ExtraSelection mark;
    QColor colour = palette().highlight().color();
    colour.setAlphaF(0.25F);
    mark.format.setBackground(colour);
    mark.format.setProperty(QTextFormat::FullWidthSelection, true);
    // The cursor selects nothing; the full-width property is what stretches the colour over the
    // line.
    mark.cursor = QTextCursor(block);
    marks.append(mark);
    goToLine(line);
  }
  setExtraSelections(marks);
}

bool CodeEdit::findNext(const QString& text) {
  if (text.isEmpty()) return false;
  if (find(text)) return true;
  const QTextCursor before = textCursor();
  // The second search covers the text from its start. When that fails too, the caret and selection
  // are put back as they were.
  moveCursor(QTextCursor::Start);
  if (find(text)) return true;
  setTextCursor(before);
  return false;
}

}  // namespace macros::editor
