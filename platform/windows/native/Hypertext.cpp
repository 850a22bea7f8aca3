/*
 * Shows HTML and finds headings or list items in it by name. For foreign pages loadResource()
 * answers only from pictures handed in before and notes the rest as missing; the owner can read
 * that list and supply each through addPicture(). The bytes are kept as they came and scaled
 * whenever they are asked for.
 */
#include "windows/native/Hypertext.h"

#include <QAbstractTextDocumentLayout>
#include <QImage>
#include <QRegularExpression>
#include <QScrollBar>
#include <QStringConverter>
#include <QTextFrame>
#include <QTextList>

namespace native {

namespace {

const QRegularExpression wordLetter("\\w");

/// "Exact changes" as a link writes it.
QString anchorOf(const QString& heading) {
  QString anchor;
  // Other signs are dropped: "Undo/Redo (2)" becomes "undoredo-2".
  for (const QChar sign : heading.toLower()) {
    if (sign.isLetterOrNumber()) anchor += sign;
    if (sign == ' ' || sign == '-') anchor += '-';
  }
  return anchor;
}

}  // namespace

Hypertext::Hypertext(QWidget* parent) : QTextBrowser(parent) {
  document()->setDocumentMargin(16);
}

void Hypertext::showForeign(const QString& html, const QUrl& address) {
  isForeign_ = true;
  missing_.clear();
  // Emptied before the new text is set, as its pictures are noted afresh when they are asked for.
  pictures_.clear();
  setOpenLinks(false);
  document()->setBaseUrl(address);
  setHtml(html);
}

QString Hypertext::decoded(const QByteArray& page, const QByteArray& charset) {
  const auto known = QStringConverter::encodingForName(charset.constData());
  QStringDecoder decoder = known ? QStringDecoder(*known) : QStringDecoder::decoderForHtml(page);
  // Latin-1 gives every byte a character, so it serves as the last resort.
  if (!decoder.isValid()) decoder = QStringDecoder(QStringConverter::Latin1);
  return decoder.decode(page);
}

void Hypertext::addPicture(const QUrl& address, const QByteArray& content) {
  pictures_[address.toString().toStdString()] = content;
  document()->addResource(QTextDocument::ImageResource, address, fitted(content));
  // Text already laid out without the picture has to be laid out again to make room for it.
  document()->markContentsDirty(0, document()->characterCount());
}

QImage Hypertext::fitted(const QByteArray& content) const {
  const QImage picture = QImage::fromData(content);
  // A viewport of 600 with margins of 16 leaves 568. At least 1 remains, however narrow the window
  // is.
  const int room = std::max(1, viewport()->width() - 2 * int(document()->documentMargin()));
  return picture.width() > room ? picture.scaledToWidth(room, Qt::SmoothTransformation) : picture;
}

QTextBlock Hypertext::blockOf(const QString& heading) const {
  // "Layer.Delete" splits into "Layer" and "Delete"; without a dot the first part is empty and
  // items below any heading count.
  const QString above = heading.section('.', 0, -2), name = heading.section('.', -1);
  QTextBlock item;
  bool isBelow = above.isEmpty();
  for (QTextBlock each = document()->begin(); each.isValid(); each = each.next()) {
    const QString text = each.text();
    if (each.blockFormat().headingLevel() != 0) {
      // A heading ends the search at once and so wins over an item found earlier.
      if (text == heading || anchorOf(text) == heading) return each;
      isBelow = above.isEmpty() || text.compare(above, Qt::CaseInsensitive) == 0;
    } else if (isBelow && !item.isValid() && each.textList() && !name.isEmpty() &&
               text.startsWith(name, Qt::CaseInsensitive) &&
               !text.mid(name.size(), 1).contains(wordLetter)) {
      // Only the first match is kept. For "Delete" the item "Delete all" fits, but "Deleted" does
      // not, as a word letter follows.
      item = each;
    }
  }
  return item;
}

bool Hypertext::scrollToHeading(const QString& heading) {
  const QTextBlock block = blockOf(heading);
  if (!block.isValid()) return false;
  const double top = document()->documentLayout()->blockBoundingRect(block).top();
  // The last headings too stand at the top, or the eye would fall on others.
  const double missing = top + viewport()->height() - document()->size().height();
  if (missing > 0) {
    // With a heading at 900, a viewport of 400 and a document of 1000, the bottom margin grows by
    // 300.
    QTextFrameFormat format = document()->rootFrame()->frameFormat();
    format.setBottomMargin(format.bottomMargin() + missing);
    document()->rootFrame()->setFrameFormat(format);
  }
  verticalScrollBar()->setValue(int(top));
  return true;
}

QVariant Hypertext::loadResource(int type, const QUrl& name) {
  if (!isForeign_) return QTextBrowser::loadResource(type, name);
  const QUrl whole = document()->baseUrl().resolved(name);
  const auto given = pictures_.find(whole.toString().toStdString());
  if (given != pictures_.end()) return fitted(given->second);
  // A picture used several times on the page is listed once.
  if (type == QTextDocument::ImageResource && std::ranges::count(missing_, whole) == 0)
    missing_.push_back(whole);
  return {};
}

}  // namespace native
