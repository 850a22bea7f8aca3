// Gives the numbers of the resources their names: make_names RESOURCES HEADERS
//
//   commands.tsv, its column "name"                      cmd::toFront
//   texts/en/editing.ts, <extra-name> or the id          texts::severalLayers
//   dialogs/Resample.ui, its property "dialogId"         dialogs::resample
//   the control "width" there, with its "controlId"      dialogs::Resample::width
//
// A second name in commands.tsv stands for the end of a range.
//
// What stands twice, or a text that a dialog has and the texts don't, ends the build here. A header
// that would say the same as before is left alone, so that only those who use a new name are
// compiled again.
#include <QDir>
#include <QHash>
#include <QRegularExpression>
#include <QTextStream>
#include <QXmlStreamReader>
#include <cstdlib>

namespace {

/// A file that is read, and how far.
struct Source {
  explicit Source(const QString& path) : file(path) {
    if (!file.open(QFile::ReadOnly)) stop(file.errorString());
  }
  // Ends the whole program with status 1, so callers need no path for failure and can use what
  // name() and number() return at once.
  [[noreturn]] void stop(const QString& what) const {
    QTextStream(stderr) << place() << ": error: " << what << '\n';
    std::exit(1);
  }
  QString place() const { return file.fileName() + ':' + QString::number(line); }

  QString name(const QString& text) const {
    static const QRegularExpression form("^[a-z][A-Za-z0-9]*$");
    if (!form.match(text).hasMatch()) stop('"' + text + "\" is no name such as severalLayers.");
    return text;
  }
  int number(const QString& text) const {
    bool isNumber = false;
    const int number = text.toInt(&isNumber);
    if (!isNumber) stop('"' + text + "\" is no number.");
    return number;
  }

  QFile file;
  // Raised by nameCommands for each row and set by readXml for each token, so that stop() points
  // at what is being read.
  qint64 line = 1;
};

/// Calls the visitor at the start and the end of each element.
template <class Visitor>
void readXml(Source& source, Visitor visit) {
  // A visitor may read on by itself. What it consumes, such as the end tag after readElementText,
  // is then not shown to it again.
  QXmlStreamReader xml(&source.file);
  while (!xml.atEnd()) {
    xml.readNext();
    source.line = xml.lineNumber();
    if (xml.isStartElement() || xml.isEndElement()) visit(xml, xml.name().toString());
  }
  // Broken XML also ends the loop, so the error is looked for only here. The callers write their
  // header after this, and so never from half a file.
  if (xml.hasError()) source.stop(xml.errorString());
}

/// Names or numbers of one kind, each with the place where it stands.
class Once {
 public:
  // Keeps the first place of a key, so that the message about a second one can name both.
  void add(const QString& key, const Source& source) {
    if (places_.contains(key)) source.stop('"' + key + "\" is also in " + places_[key] + '.');
    places_[key] = source.place();
  }
  void add(int number, const Source& source) { add(QString::number(number), source); }
  bool contains(const QString& key) const { return places_.contains(key); }

 private:
  QHash<QString, QString> places_;
};

/// "import.no-text" as importNoText.
QString nameOfText(const QString& id) {
  // A separator is dropped and raises the next letter. Different ids can thus meet in one name, as
  // a.b and a-b both give aB, which namesOfTexts_ catches.
  QString name;
  bool isStart = false;
  for (const QChar letter : id) {
    if (letter == '.' || letter == '-' || letter == '_') {
      isStart = true;
    } else {
      name += std::exchange(isStart, false) ? letter.toUpper() : letter;
    }
  }
  return name;
}

// Turns each resource file into a header. Texts and dialogs have to be unique across all their
// files, so what is known of them is kept here from call to call, while the numbers of commands
// and controls are compared within one file.
class Maker {
 public:
  explicit Maker(const QString& headers) : headers_(headers) {}

  void nameCommands(Source source) {
    QString text = "namespace cmd {\n";
    Once names, numbers;
    // Trimming takes the line end away and also empty fields at the end, so a row can be shorter
    // than the heading.
    const auto row = [&] { return QString(source.file.readLine()).trimmed().split('\t'); };
    const qsizetype column = row().indexOf("name");
    if (column < 0) source.stop("there is no column \"name\".");
    while (!source.file.atEnd()) {
      const QStringList fields = row();
      ++source.line;
      if (fields.size() <= column) source.stop("the command has no name.");
      numbers.add(source.number(fields[0]), source);
      // Names with a space between them all get the number of their row. Two spaces in a row would
      // give an empty name, which name() refuses.
      for (const QString& name : fields[column].split(' ')) {
        names.add(source.name(name), source);
        text += "inline constexpr unsigned " + name + " = " + fields[0] + ";\n";
      }
    }
    write("commands.h", text + "}\n");
  }

  void nameTexts(Source source) {
    // The id and the name outlive a single visit, because a message starts in one call and ends in
    // another.
    QString text = "#include \"base/TextId.h\"\nnamespace texts {\n", id, name;
    readXml(source, [&](QXmlStreamReader& xml, const QString& element) {
      if (element == "message" && xml.isStartElement()) {
        id = xml.attributes().value("id").toString();
        name = nameOfText(id);
      } else if (element == "message") {
        // Only at the end of the message is it certain whether an extra-name has replaced the name
        // made from the id.
        texts_.add(id, source);
        namesOfTexts_.add(source.name(name), source);
        text += "inline constexpr TextId " + name + "{\"" + id + "\"};\n";
      } else if (element == "extra-name" && xml.isStartElement()) {
        name = xml.readElementText();
      }
    });
    write("texts/" + QFileInfo(source.file).completeBaseName() + ".h", text + "}\n");
  }

  // Needs the texts of all files to be known already, since it looks up the ids of the dialog's
  // strings in texts_.
  void nameDialog(Source source) {
    const QString dialog = QFileInfo(source.file).completeBaseName();
    const QString constant = source.name(dialog.left(1).toLower() + dialog.mid(1));
    // The widgets that are open at the moment, the innermost last. A controlId belongs to that one
    // and takes its name.
    QStringList widgets, controls;
    Once numbers;
    int id = 0;
    readXml(source, [&](QXmlStreamReader& xml, const QString& element) {
      const auto value = [&](const char* name) { return xml.attributes().value(name).toString(); };
      if (element == "widget") {
        xml.isStartElement() ? widgets.push_back(value("name")) : widgets.pop_back();
      } else if (element == "string" && value("id") != "" && !texts_.contains(value("id"))) {
        source.stop("there is no text \"" + value("id") + "\".");
      } else if (element == "property" &&
                 (value("name") == "dialogId" || value("name") == "controlId")) {
        // Has to be asked before reading on, because the reader then stands at the child element
        // that holds the number and no longer at the property.
        const bool isControl = value("name") == "controlId";
        xml.readNextStartElement();
        const int number = source.number(xml.readElementText());
        if (!isControl) id = number;
        // Zero and negative numbers may be shared by several controls; only positive ones have to
        // be unique.
        if (isControl && number > 0) numbers.add(number, source);
        if (isControl) controls += source.name(widgets.back()) + " = " + QString::number(number);
      }
    });
    // Zero stands for a dialogId that was not found, so no dialog can have that number.
    if (id == 0) source.stop("the outermost widget needs a property \"dialogId\", a number.");
    dialogs_.add(id, source);
    // For Resample.ui this gives the constant resample beside the namespace Resample. Only the
    // case of the first letter keeps them apart, so the file's name has to begin with a capital.
    write("dialogs/" + dialog + ".h", "namespace dialogs {\ninline constexpr int " + constant +
                                          " = " + QString::number(id) + ";\nnamespace " + dialog +
                                          " {\nenum Control : int { " + controls.join(", ") +
                                          " };\n}\n}\n");
    files_ += "    case " + QString::number(id) + ": return \"" + dialog + ".ui\";\n";
  }

  void listDialogs() {
    // Comes after the last nameDialog, which adds one case for each dialog to files_. An unknown
    // number gives an empty name.
    write("dialogs.h",
          "namespace dialogs {\ninline const char* fileOf(int dialog) {\n  switch (dialog) {\n" +
              files_ + "    default: return \"\";\n  }\n}\n}\n");
  }

 private:
  void write(const QString& name, const QString& text) const {
    QFile header(headers_ + '/' + name);
    QDir().mkpath(QFileInfo(header).path());
    const QByteArray bytes = ("#pragma once\n" + text).toUtf8();
    if (header.open(QFile::ReadOnly) && header.readAll() == bytes) return;
    // A file that is still open from the comparison could not be opened again for writing.
    header.close();
    // Flushing brings a full disk to light here, where it can still be reported, and not in the
    // destructor.
    if (!header.open(QFile::WriteOnly) || header.write(bytes) < 0 || !header.flush()) {
      QTextStream(stderr) << header.fileName() << ": error: " << header.errorString() << '\n';
      std::exit(1);
    }
  }

  QString headers_;
  Once texts_, namesOfTexts_, dialogs_;
  QString files_;
};

// The folder's default order is by name, so the cases in dialogs.h keep their order and the header
// stays the same from run to run. Folders inside are not searched.
QStringList filesIn(const QString& folder, const char* pattern) {
  const QDir place(folder);
  QStringList paths;
  for (const QString& name : place.entryList({pattern})) paths += place.filePath(name);
  return paths;
}

}  // namespace

int main(int count, char** words) {
  // A wrong call gives 2, an error in the resources 1.
  if (count != 3) return 2;
  const QString resources = QString::fromLocal8Bit(words[1]);
  Maker maker(QString::fromLocal8Bit(words[2]));
  maker.nameCommands(Source(resources + "/commands.tsv"));
  for (const QString& path : filesIn(resources + "/texts/en", "*.ts"))
    maker.nameTexts(Source(path));
  // Stands after the texts, which the dialogs are checked against.
  for (const QString& path : filesIn(resources + "/dialogs", "*.ui"))
    maker.nameDialog(Source(path));
  maker.listDialogs();
  return 0;
}
