#include "windows/native/Hypertext.h"

#include <QAbstractTextDocumentLayout>
#include <QImage>
#include <QScrollBar>
#include <QStringConverter>
#include <QTextBlock>
#include <QTextFrame>

namespace native {

namespace {

/// "Exact changes" as a link writes it.
QString anchorOf(const QString& heading) {
  QString anchor;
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
  pictures_.clear();
  setOpenLinks(false);
  document()->setBaseUrl(address);
  setHtml(html);
}

QString Hypertext::decoded(const QByteArray& page, const QByteArray& charset) {
  const auto known = QStringConverter::encodingForName(charset.constData());
  QStringDecoder decoder = known ? QStringDecoder(*known) : QStringDecoder::decoderForHtml(page);
  if (!decoder.isValid()) decoder = QStringDecoder(QStringConverter::Latin1);
  return decoder.decode(page);
}

void Hypertext::addPicture(const QUrl& address, const QByteArray& content) {
  pictures_[address.toString().toStdString()] = content;
  document()->addResource(QTextDocument::ImageResource, address, fitted(content));
  document()->markContentsDirty(0, document()->characterCount());
}

QImage Hypertext::fitted(const QByteArray& content) const {
  const QImage picture = QImage::fromData(content);
  const int room = std::max(1, viewport()->width() - 2 * int(document()->documentMargin()));
  return picture.width() > room ? picture.scaledToWidth(room, Qt::SmoothTransformation) : picture;
}

bool Hypertext::scrollToHeading(const QString& heading) {
  for (QTextBlock each = document()->begin(); each.isValid(); each = each.next()) {
    if (each.blockFormat().headingLevel() == 0) continue;
    if (each.text() != heading && anchorOf(each.text()) != heading) continue;
    const double top = document()->documentLayout()->blockBoundingRect(each).top();
    // The last headings too stand at the top, or the eye would fall on others.
    const double missing = top + viewport()->height() - document()->size().height();
    if (missing > 0) {
      QTextFrameFormat format = document()->rootFrame()->frameFormat();
      format.setBottomMargin(format.bottomMargin() + missing);
      document()->rootFrame()->setFrameFormat(format);
    }
    verticalScrollBar()->setValue(int(top));
    return true;
  }
  return false;
}

QVariant Hypertext::loadResource(int type, const QUrl& name) {
  if (!isForeign_) return QTextBrowser::loadResource(type, name);
  const QUrl whole = document()->baseUrl().resolved(name);
  const auto given = pictures_.find(whole.toString().toStdString());
  if (given != pictures_.end()) return fitted(given->second);
  if (type == QTextDocument::ImageResource && std::ranges::count(missing_, whole) == 0)
    missing_.push_back(whole);
  return {};
}

}  // namespace native
