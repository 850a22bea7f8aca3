/*
 * Finds the type of a file by its name in Qt's MIME database, and asks xdg-mime which desktop
 * entry opens a type, to look up the program's name from that entry.
 */
#include "application/FileTypes.h"

#include <QMimeDatabase>
#include <QProcess>
#include <QStandardPaths>

#include "application/OtherPrograms.h"

FileType fileTypeOf(const std::string& fileName) {
  const QMimeType type = QMimeDatabase().mimeTypeForFile(QString::fromStdString(fileName),
                                                         QMimeDatabase::MatchExtension);
  return {type.name().toStdString(), type.comment().toStdString()};
}

std::string programForType(const std::string& id) {
  constexpr int patience = 3000;
  QProcess question;
  question.start("xdg-mime", {"query", "default", QString::fromStdString(id)});
  // False after a timeout and also when xdg-mime could not be started, so both end as no program.
  if (!question.waitForFinished(patience)) return {};
  const QString entry = QString::fromUtf8(question.readAllStandardOutput()).trimmed();
  if (entry.isEmpty()) return {};
  return nameOfProgram(
      QStandardPaths::locate(QStandardPaths::ApplicationsLocation, entry).toStdString());
}
