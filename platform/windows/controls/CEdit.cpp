/*
 * Gives one interface to two Qt widgets, QLineEdit for one line and QPlainTextEdit for several.
 * The methods hand `either` a function for each kind, or `both` a single one where the Qt names
 * agree, and the type of the widget decides at run time which is called. Text, selection and
 * modified flag live in the widget. Without a fitting widget nothing runs, and getters return a
 * default value.
 */
#include "windows/controls/CEdit.h"

#include <QLineEdit>
#include <QPlainTextEdit>
#include <algorithm>

#include "windows/native/Control.h"

namespace {

/// Runs one of two functions: for the field of one line or for that of several.
template <class OfLine, class OfText>
auto either(const CEdit& edit, OfLine ofLine, OfText ofText) {
  using Answer = std::invoke_result_t<OfLine, QLineEdit&>;
  QWidget* widget = native::widgetOf(&edit);
  if (auto* line = qobject_cast<QLineEdit*>(widget)) return ofLine(*line);
  if (auto* text = qobject_cast<QPlainTextEdit*>(widget)) return ofText(*text);
  // Answer comes from the function for one line, so the other must return the same type. This also
  // compiles for void.
  return Answer();
}

/// Runs what both have under the same name.
template <class Do>
auto both(const CEdit& edit, Do run) {
  // `run` has to be generic, since it is compiled once for each of the two widget types.
  return either(edit, run, run);
}

}  // namespace

std::unique_ptr<native::Window> CEdit::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QLineEdit", this, native::widgetOf(create.parent));
}

TextRange CEdit::GetSel() const {
  return either(
      *this,
      [](QLineEdit& line) {
        // Without a selection QLineEdit reports -1 as its start, so the cursor's place stands for
        // an empty range.
        if (!line.hasSelectedText()) return TextRange{line.cursorPosition(), line.cursorPosition()};
        return TextRange{line.selectionStart(), line.selectionEnd()};
      },
      [](QPlainTextEdit& text) {
        const QTextCursor cursor = text.textCursor();
        // Start is never behind end here, even when the user selected backwards; which end holds
        // the cursor is lost.
        return TextRange{cursor.selectionStart(), cursor.selectionEnd()};
      });
}

void CEdit::SetSel(TextRange range) {
  either(
      *this,
      [&](QLineEdit& line) {
        const int length = static_cast<int>(line.text().size());
        const int start = std::clamp(range.start, 0, length);
        // The end is clamped to no less than the start, so the length cannot be negative. In a
        // text of 5, {2, 9} selects 3 characters from 2, and {4, 1} becomes an empty selection at
        // 4.
        line.setSelection(start, std::clamp(range.end, start, length) - start);
      },
      [&](QPlainTextEdit& text) {
        // Qt counts the closing paragraph separator too: 5 letters give 6, and 5 is the last place
        // for a cursor.
        const int length = text.document()->characterCount() - 1;
        QTextCursor cursor = text.textCursor();
        cursor.setPosition(std::clamp(range.start, 0, length));
        // The anchor stays at the start, so a reversed range is kept: {4, 1} selects from 1 to 4
        // with the cursor at 1.
        cursor.setPosition(std::clamp(range.end, 0, length), QTextCursor::KeepAnchor);
        // textCursor() gave a copy; the widget changes only here.
        text.setTextCursor(cursor);
      });
}

void CEdit::SelectAll() {
  both(*this, [](auto& field) { field.selectAll(); });
}

void CEdit::ReplaceSel(const std::string& text) {
  either(
      *this, [&](QLineEdit& line) { line.insert(native::toQt(text)); },
      [&](QPlainTextEdit& field) { field.insertPlainText(native::toQt(text)); });
}

// For one line, 0 or less brings back 32767, Qt's own default, and a longer text is cut.
// QPlainTextEdit has no limit of its own, so the number is only stored on it as a property,
// unchanged.
void CEdit::LimitText(int characters) {
  either(
      *this, [&](QLineEdit& line) { line.setMaxLength(characters > 0 ? characters : 32767); },
      [&](QPlainTextEdit& text) { text.setProperty("maxLength", characters); });
}

bool CEdit::GetModify() const {
  return either(
      *this, [](QLineEdit& line) { return line.isModified(); },
      [](QPlainTextEdit& text) { return text.document()->isModified(); });
}

void CEdit::SetModify(bool on) {
  either(
      *this, [&](QLineEdit& line) { line.setModified(on); },
      [&](QPlainTextEdit& text) { text.document()->setModified(on); });
}

void CEdit::SetReadOnly(bool on) {
  both(*this, [&](auto& field) { field.setReadOnly(on); });
}

void CEdit::ShowMarks(bool ofBlanks, bool ofLineEnds) {
  auto* const text = qobject_cast<QPlainTextEdit*>(native::widgetOf(this));
  if (!text) return;
  QTextOption option = text->document()->defaultTextOption();
  const QTextOption::Flags before = option.flags();
  // Starting from the flags in force keeps those that have nothing to do with marks.
  QTextOption::Flags flags = before;
  flags.setFlag(QTextOption::ShowTabsAndSpaces, ofBlanks);
  flags.setFlag(QTextOption::ShowLineAndParagraphSeparators, ofLineEnds);
  // Setting the option makes Qt lay out the whole text again, which equal flags do not need.
  if (flags == before) return;
  option.setFlags(flags);
  text->document()->setDefaultTextOption(option);
}

void CEdit::Undo() {
  both(*this, [](auto& field) { field.undo(); });
}
void CEdit::Cut() {
  both(*this, [](auto& field) { field.cut(); });
}
void CEdit::Copy() {
  both(*this, [](auto& field) { field.copy(); });
}
void CEdit::Paste() {
  both(*this, [](auto& field) { field.paste(); });
}

void CEdit::Clear() {
  // Putting nothing in place of the selection deletes it and, unlike Cut, leaves the clipboard
  // alone. Without a selection the text stays as it is.
  ReplaceSel({});
}
