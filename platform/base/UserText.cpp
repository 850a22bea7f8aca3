/*
 * Formats points in time and byte counts with the default QLocale; the three time functions share
 * one conversion to local time, which works in whole seconds.
 */
#include "base/UserText.h"

#include <QDateTime>
#include <QLocale>

namespace {

QDateTime localTime(std::chrono::system_clock::time_point time) {
  return QDateTime::fromSecsSinceEpoch(std::chrono::system_clock::to_time_t(time));
}

}  // namespace

std::string timeText(std::chrono::system_clock::time_point time) {
  return QLocale().toString(localTime(time), QLocale::ShortFormat).toStdString();
}

std::string clockText(std::chrono::system_clock::time_point time) {
  return QLocale().toString(localTime(time).time(), QLocale::ShortFormat).toStdString();
}

std::string dateText(std::chrono::system_clock::time_point time) {
  return QLocale().toString(localTime(time).date(), QLocale::ShortFormat).toStdString();
}

// The SI format steps by powers of 1000, so 1400000 bytes read 1.4 MB in English.
std::string fileSizeText(std::uint64_t bytes) {
  return QLocale().formattedDataSize(qint64(bytes), 1, QLocale::DataSizeSIFormat).toStdString();
}
