#include "base/Strings.h"

#include <QCoreApplication>
#include <QLocale>
#include <QTranslator>

// The names that this makes must stand outside any namespace.
static void openResource() {
  Q_INIT_RESOURCE(texts);
}

static QTranslator& translator() {
  static QTranslator* const translator = [] {
    openResource();
    // It outlives everything that may still speak while the program ends.
    auto* made = new QTranslator;
    if (!made->load(QLocale(), {}, {}, ":/texts")) (void)made->load(":/texts/en.qm");
    return made;
  }();
  return *translator;
}

std::string loadString(int id) {
  return loadString(std::to_string(id));
}

std::string loadString(std::string_view name) {
  return translator().translate(nullptr, std::string(name).c_str()).toStdString();
}

void installStrings() {
  QCoreApplication::installTranslator(&translator());
}
