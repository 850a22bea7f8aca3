#include "framework/native/Letters.h"

#include <QSet>

namespace framework {

namespace {

/// A text without its underlined letter. Two & stand for one that is shown.
QString plain(QString text) {
  for (qsizetype i = text.indexOf('&'); i >= 0; i = text.indexOf('&', i + 1)) {
    if (text.mid(i + 1, 1) == "&") {
      ++i;
    } else {
      text.remove(i, 1);
    }
  }
  return text;
}

qsizetype freeLetterIn(const QString& text, const QSet<QChar>& taken) {
  const qsizetype end = text.contains('\t') ? text.indexOf('\t') : text.size();
  const auto find = [&](bool onlyFirstOfWords) -> qsizetype {
    for (qsizetype i = 0; i < end; ++i) {
      const bool isFirst = i == 0 || text[i - 1].isSpace();
      if (!text[i].isLetterOrNumber() || (onlyFirstOfWords && !isFirst)) continue;
      if (!taken.contains(text[i].toLower())) return i;
    }
    return -1;
  };
  const qsizetype first = find(true);
  return first >= 0 ? first : find(false);
}

}  // namespace

void giveLetters(const QList<QAction*>& entries) {
  QSet<QChar> taken;
  for (QAction* entry : entries) {
    if (entry->isSeparator() || !entry->isVisible()) continue;
    QString text = plain(entry->text());
    const qsizetype place = freeLetterIn(text, taken);
    if (place >= 0) {
      taken.insert(text[place].toLower());
      text.insert(place, '&');
    }
    if (text != entry->text()) entry->setText(text);
  }
}

}  // namespace framework
