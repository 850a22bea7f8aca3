// A page with formatted text and links. It fetches nothing: what is not given to it, or lies beside
// a page of the program's own, stays out.
#pragma once

#include <QTextBlock>
#include <QTextBrowser>
#include <unordered_map>

namespace native {

class Hypertext : public QTextBrowser {
 public:
  explicit Hypertext(QWidget* parent = nullptr);

  /// Text that comes from anywhere. Its links are told, and nobody follows them here.
  void showForeign(const QString& html, const QUrl& address);
  /// From bytes: the encoding is that of the server, or else what the page says itself.
  static QString decoded(const QByteArray& page, const QByteArray& charset);
  /// What showForeign() would need besides.
  const std::vector<QUrl>& missingPictures() const { return missing_; }
  void addPicture(const QUrl& address, const QByteArray& content);

  /// By the words of a heading, or as the anchor of a link names it: "exact-changes".
  /// "Layer.Delete" is the item "Delete" of the lists below "Layer"; "Delete" alone is the first
  /// such item.
  bool scrollToHeading(const QString& heading);

 protected:
  QVariant loadResource(int type, const QUrl& name) override;

 private:
  QTextBlock blockOf(const QString& heading) const;
  /// No wider than the window.
  QImage fitted(const QByteArray& content) const;

  bool isForeign_ = false;
  std::vector<QUrl> missing_;
  std::unordered_map<std::string, QByteArray> pictures_;
};

}  // namespace native
