#include "base/SortKey.h"

#include <QCollator>

#include "base/Text.h"

namespace {

QString toQt(std::string_view text) {
  return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

const QCollator& userOrder() {
  static thread_local const QCollator collator = [] {
    // The "C" locale would compare bytes, which no user expects.
    const QLocale locale;
    QCollator made(locale.language() == QLocale::C ? QLocale(QLocale::English) : locale);
    made.setNumericMode(true);
    made.setCaseSensitivity(Qt::CaseInsensitive);
    return made;
  }();
  return collator;
}

}  // namespace

struct SortKey::Content {
  QCollatorSortKey key;
};

SortKey::SortKey(std::string_view text)
    : content_(std::make_shared<Content>(Content{userOrder().sortKey(toQt(text))})) {}

bool operator<(const SortKey& a, const SortKey& b) {
  return a.content_ && b.content_ ? a.content_->key.compare(b.content_->key) < 0
                                  : !a.content_ && b.content_;
}

int compareForUser(std::string_view a, std::string_view b) {
  return userOrder().compare(toQt(a), toQt(b));
}
