/*
 * Offers data to the clipboard or to a drag, in formats that are ready or rendered on demand. The
 * methods that add formats fill one Offer, which copies of the source and the OurData handed to Qt
 * hold together, so it outlives the source while Qt still needs it. Qt's requests end in
 * OurData::retrieveData(), which lets the Offer render. When this program reads its own data back,
 * a cast to OurData finds the Offer again, and with it what was attached.
 */
#include "windows/transfer/COleDataSource.h"

#include <QClipboard>
#include <QDrag>
#include <QGuiApplication>
#include <QImage>

#include "base/Address.h"
#include "base/Log.h"
#include "windows/native/MimeData.h"
#include "windows/native/ThemeIcon.h"
#include "windows/native/Window.h"

/// The formats of one source, shared by all who still may ask for them.
struct COleDataSource::Offer {
  // An empty `render` means that nothing is left to run: the data were cached, are rendered
  // already, or stay invalid because rendering threw.
  struct Format {
    QString name;
    std::function<QVariant()> render;
    QVariant data;
  };
  std::vector<Format> formats;
  std::vector<std::string> filesElsewhere;
  std::any attached;

  void add(std::string_view name, std::function<QVariant()> render) {
    formats.push_back({native::toQt(name), std::move(render), {}});
  }

  // The pointer holds until another format is added, as the vector may then move its elements. Of
  // two formats with one name the first is found.
  Format* find(const QString& name) {
    const auto found = std::find_if(formats.begin(), formats.end(),
                                    [&](const Format& each) { return each.name == name; });
    return found == formats.end() ? nullptr : &*found;
  }

  static QVariant dataOf(Format& format) {
    // `render` is taken out before it runs, so neither an exception nor a request that comes in
    // meanwhile starts it twice. Such a request gets an invalid QVariant.
    if (const auto render = std::exchange(format.render, nullptr)) {
      try {
        format.data = render();
      } catch (const std::exception& error) {
        logWarning("No data as " + format.name.toStdString() + ": " + error.what());
      }
    }
    return format.data;
  }

  // Unlike dataOf(), this keeps `render` until a fetch has brought something.
  static QVariant filesOf(Format& format) {
    if (!format.render) return format.data;
    // Runs a copy: a second request during a slow fetch may succeed first and clear
    // `format.render`.
    const auto fetch = format.render;
    if (QVariant files = fetch(); files.isValid()) {
      format.data = std::move(files);
      format.render = nullptr;
    }
    return format.data;
  }
};

namespace {

using Offer = COleDataSource::Offer;

class OurData : public QMimeData {
 public:
  explicit OurData(std::shared_ptr<Offer> offer) : offer_(std::move(offer)) {}

  const std::shared_ptr<Offer>& offer() const { return offer_; }

  QStringList formats() const override {
    QStringList names;
    for (const auto& each : offer_->formats) names.append(each.name);
    return names;
  }
  bool hasFormat(const QString& name) const override { return offer_->find(name); }

 protected:
  QVariant retrieveData(const QString& name, QMetaType) const override {
    // While the user waits for files somebody else may take the clipboard, and this is gone.
    const std::shared_ptr<Offer> offer = offer_;
    Offer::Format* const format = offer->find(name);
    if (!format) return {};
    return offer->filesElsewhere.empty() ? Offer::dataOf(*format) : Offer::filesOf(*format);
  }

 private:
  std::shared_ptr<Offer> offer_;
};

// The cast fails for data that no COleDataSource of this program made.
const OurData* oursIn(const std::shared_ptr<const native::OfferedData>& offered) {
  return offered ? dynamic_cast<const OurData*>(offered->data.get()) : nullptr;
}

const OurData* onClipboard() {
  return dynamic_cast<const OurData*>(QGuiApplication::clipboard()->mimeData());
}

QByteArray toBytes(const std::string& data) {
  return {data.data(), static_cast<qsizetype>(data.size())};
}

// Ends each line with CR LF, as text/uri-list demands, the last one too.
QByteArray listOf(const std::vector<std::string>& paths) {
  QByteArray list;
  for (const std::string& path : paths) list += toBytes("file://" + encodedPath(path) + "\r\n");
  return list;
}

}  // namespace

COleDataSource::COleDataSource() : offer_(std::make_shared<Offer>()) {}

void COleDataSource::CacheData(std::string_view format, std::string data) {
  offer_->formats.push_back({native::toQt(format), nullptr, toBytes(data)});
}

void COleDataSource::DelayRenderData(std::string_view format, Render render) {
  offer_->add(format, [render = std::move(render)] { return toBytes(render()); });
}

void COleDataSource::DelayRenderBitmap(std::function<CBitmap()> render) {
  // QMimeData::hasImage() and imageData() look under this very name, so COleDataObject::bitmap()
  // finds the picture.
  offer_->add(formats::bitmap, [render = std::move(render)]() -> QVariant {
    return native::toPixmap(render()).toImage();
  });
}

void COleDataSource::CacheFiles(const std::vector<std::string>& paths) {
  offer_->formats.push_back({native::toQt(formats::files), nullptr, listOf(paths)});
}

void COleDataSource::CacheCutFiles(const std::vector<std::string>& paths) {
  CacheFiles(paths);
  // Each desktop looks for a mark of its own.
  CacheData(native::cutMark, "1");
  const std::string list = listOf(paths).replace("\r\n", "\n").trimmed().toStdString();
  CacheData(native::cutList, std::string(native::cutWord) + "\n" + list);
}

void COleDataSource::OfferFilesElsewhere(std::vector<std::string> addresses,
                                         std::function<std::vector<std::string>()> fetch) {
  offer_->filesElsewhere = std::move(addresses);
  offer_->add(formats::files, [fetch = std::move(fetch)] {
    const std::vector<std::string> paths = fetch();
    // An invalid QVariant tells filesOf() that the fetch brought nothing and may be repeated.
    return paths.empty() ? QVariant() : listOf(paths);
  });
}

void COleDataSource::Attach(std::any original) {
  offer_->attached = std::move(original);
}

std::any COleDataObject::attached() const {
  const OurData* const ours = oursIn(offered_);
  return ours ? ours->offer()->attached : std::any();
}

std::vector<std::string> COleDataObject::filesElsewhere() const {
  const OurData* const ours = oursIn(offered_);
  return ours ? ours->offer()->filesElsewhere : std::vector<std::string>();
}

void COleDataSource::SetClipboard() const {
  // The clipboard takes ownership of the OurData; the Offer stays shared with this source.
  QGuiApplication::clipboard()->setMimeData(new OurData(offer_));
}

bool COleDataSource::isOnClipboard() const {
  const OurData* data = onClipboard();
  // Compares the Offer, not the source, so a copy of the source that was set answers the same.
  return data && data->offer() == offer_;
}

void COleDataSource::FlushClipboard() {
  const OurData* const data = onClipboard();
  if (!data) return;
  // A source without formats takes the place of the old one, and nothing is fetched.
  if (!data->offer()->filesElsewhere.empty()) return COleDataSource().SetClipboard();
  for (auto& format : data->offer()->formats) Offer::dataOf(format);
}

unsigned COleDataSource::DoDragDrop(CWnd& from, unsigned allowed,
                                    const DragPicture& picture) const {
  QWidget* widget = native::widgetOf(&from);
  if (!widget) return DROPEFFECT_NONE;
  CWnd::ReleaseCapture();
  // Qt deletes the QDrag after the drag, and with it the OurData that it owns.
  auto* drag = new QDrag(widget);
  drag->setMimeData(new OurData(offer_));
  if (picture.picture) {
    drag->setPixmap(native::toPixmap(picture.picture));
    drag->setHotSpot(native::toQt(picture.pointer));
  }
  return native::toEffect(drag->exec(native::toActions(allowed)));
}
