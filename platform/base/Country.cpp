#include "base/Country.h"

#include <QDateTime>
#include <QLocale>

std::string GetListSeparator() {
  return QLocale().decimalPoint() == "," ? ";" : ",";
}

std::string languageOfUser() {
  const QLocale locale;
  return locale.language() == QLocale::C ? "en-US" : locale.name().replace('_', '-').toStdString();
}

std::string languageName(std::string_view code) {
  const auto language = QLocale(QString::fromUtf8(code.data(), qsizetype(code.size()))).language();
  return language == QLocale::C ? std::string(code)
                                : QLocale::languageToString(language).toStdString();
}

std::string nameOfDialect(std::string_view code) {
  const std::string language = languageName(code);
  if (code.find('-') == std::string_view::npos || language == code) return language;
  const auto country = QLocale(QString::fromUtf8(code.data(), qsizetype(code.size()))).territory();
  return language + " (" + QLocale::territoryToString(country).toStdString() + ')';
}

std::string withSeparators(std::int64_t number) {
  return QLocale().toString(qlonglong(number)).toStdString();
}

std::string dateAndTime(std::chrono::system_clock::time_point time) {
  const auto seconds = std::chrono::system_clock::to_time_t(time);
  return QLocale()
      .toString(QDateTime::fromSecsSinceEpoch(seconds), QLocale::ShortFormat)
      .toStdString();
}
