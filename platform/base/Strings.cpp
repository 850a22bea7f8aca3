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

std::string loadString(TextId text) {
  return translator().translate(nullptr, text.id).toStdString();
}

std::string loadString(std::string_view id) {
  return loadString(TextId{std::string(id).c_str()});
}

std::string loadString(int id) {
  return loadString(std::to_string(id));
}

void installStrings() {
  QCoreApplication::installTranslator(&translator());
}
