#include "base/Country.h"

#include <QLocale>

std::string GetListSeparator() {
  return QLocale().decimalPoint() == "," ? ";" : ",";
}

std::string languageName(std::string_view code) {
  const auto language = QLocale(QString::fromUtf8(code.data(), qsizetype(code.size()))).language();
  return language == QLocale::C ? std::string(code)
                                : QLocale::languageToString(language).toStdString();
}
