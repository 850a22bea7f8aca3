#include "base/UserText.h"

#include <QDateTime>
#include <QLocale>

std::string timeText(std::chrono::system_clock::time_point time) {
  const auto local = QDateTime::fromSecsSinceEpoch(std::chrono::system_clock::to_time_t(time));
  return QLocale().toString(local, QLocale::ShortFormat).toStdString();
}

std::string fileSizeText(std::uint64_t bytes) {
  return QLocale().formattedDataSize(qint64(bytes), 1, QLocale::DataSizeSIFormat).toStdString();
}
