/*
 * Reads offered data through Qt's QMimeData. The readers reach it by way of dataOf(), so an object
 * without an offer behaves like one that offers nothing. GetData() asks IsDataAvailable() first,
 * and areFilesCut() builds on GetData(), while text(), bitmap() and files() rely on Qt's own
 * conversions.
 */
#include "windows/transfer/COleDataObject.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QImage>
#include <QUrl>

#include "windows/native/MimeData.h"
#include "windows/native/Window.h"

namespace {

const QMimeData* dataOf(const std::shared_ptr<const native::OfferedData>& offered) {
  return offered ? offered->data.get() : nullptr;
}

}  // namespace

COleDataObject COleDataObject::clipboard() {
  return COleDataObject(std::make_shared<native::OfferedData>(
      native::OfferedData{QGuiApplication::clipboard()->mimeData()}));
}

std::vector<std::string> COleDataObject::formats() const {
  std::vector<std::string> names;
  if (const QMimeData* data = dataOf(offered_)) {
    for (const QString& name : data->formats()) names.push_back(name.toStdString());
  }
  return names;
}

bool COleDataObject::IsDataAvailable(std::string_view format) const {
  const QMimeData* data = dataOf(offered_);
  return data && data->hasFormat(native::toQt(format));
}

std::optional<std::string> COleDataObject::GetData(std::string_view format) const {
  if (!IsDataAvailable(format)) return std::nullopt;
  const QByteArray bytes = dataOf(offered_)->data(native::toQt(format));
  // A null array means that the format was listed but not delivered. An array that is empty but
  // not null still counts as data.
  if (bytes.isNull()) return std::nullopt;
  return bytes.toStdString();
}

std::string COleDataObject::text() const {
  const QMimeData* data = dataOf(offered_);
  return data ? data->text().toStdString() : std::string();
}

CBitmap COleDataObject::bitmap() const {
  const QMimeData* data = dataOf(offered_);
  if (!data || !data->hasImage()) return {};
  const QImage image =
      data->imageData().value<QImage>().convertToFormat(QImage::Format_ARGB32_Premultiplied);
  // Lines of 32-bit pixels have no gaps.
  return {PixelSize{image.width(), image.height()},
          {reinterpret_cast<const std::uint32_t*>(image.constBits()),
           std::size_t(image.width()) * std::size_t(image.height())}};
}

bool COleDataObject::areFilesCut() const {
  // Either mark is enough. A format that is missing reads as empty text here.
  return GetData(native::cutMark).value_or("").starts_with('1') ||
         GetData(native::cutList).value_or("").starts_with(native::cutWord);
}

std::vector<std::string> COleDataObject::files() const {
  std::vector<std::string> paths;
  if (const QMimeData* data = dataOf(offered_)) {
    for (const QUrl& address : data->urls()) {
      if (!address.isLocalFile()) continue;
      // Addresses of folders may end with a slash.
      const QUrl file = address.adjusted(QUrl::StripTrailingSlash);
      // Names of old files need not be UTF-8: they are taken byte by byte.
      paths.push_back(file.host().isEmpty()
                          ? QByteArray::fromPercentEncoding(file.path(QUrl::FullyEncoded).toUtf8())
                                .toStdString()
                          : file.toLocalFile().toStdString());
    }
  }
  return paths;
}
