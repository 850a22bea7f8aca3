/*
 * Runs a modal dialog for files or folders on a QFileDialog and hands back paths that are
 * completed and checked. DoModal hangs extra widgets and signal handlers on the window that
 * makeNative sets up, then shows it repeatedly until a choice passes the checks or the user gives
 * up. In a round the type is settled first, then the ending is added, then folder, replacement and
 * the hook OnFileNameOK are asked. The handlers keep the chosen type in step with the list, and
 * choose can end a round with paths of its own. The folder of the last accepted choice is shared
 * between dialogs.
 */
#include "windows/dialogs/CFileDialog.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QGridLayout>
#include <QHeaderView>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QShortcut>
#include <QSplitter>
#include <QTreeView>
#include <filesystem>

#include "base/Answering.h"
#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/commands.h"
#include "names/texts/dialogs.h"
#include "windows/CDocument.h"
#include "windows/CFrameWnd.h"
#include "windows/CWinApp.h"
#include "windows/MessageLoop.h"
#include "windows/dialogs/DialogTurn.h"
#include "windows/dialogs/WindowPositions.h"
#include "windows/native/Window.h"

namespace fs = std::filesystem;

namespace {

// Null as long as there is no window, or when its widget is no QFileDialog; goToFolder,
// currentFolder and choose rely on that.
QFileDialog* dialogOf(const CWnd* window) {
  return dynamic_cast<QFileDialog*>(native::widgetOf(window));
}

/// "*.svg" → ".svg"; empty for patterns that tell no ending.
std::string_view endingOf(std::string_view pattern) {
  // The first character is taken for the star and dropped; min keeps substr from throwing on an
  // empty pattern. "*.*" leaves ".*", which still has a star and so gives no ending. The result
  // points into the caller's string, which must outlive it.
  const std::string_view ending = trimmed(pattern).substr(std::min<size_t>(1, pattern.size()));
  return ending.starts_with('.') && ending.find('*') == ending.npos ? ending : std::string_view();
}

/// Qt hides what stands in the last parentheses. Long lists of endings would be cut off anyway.
QString filterOf(const CFileDialog::Type& type) {
  // "Drawing" with "*.svg;*.svgz" becomes "Drawing (*.svg *.svgz) (*.svg *.svgz)", of which the
  // user sees the first pair. Beyond 32 characters the first pair is left out and the bare name is
  // seen; the last pair stays, as Qt filters by it.
  constexpr int longest = 32;
  const QString patterns = native::toQt(type.patterns).replace(';', ' ');
  const QString inList = patterns.size() > longest ? QString() : " (" + patterns + ')';
  return native::toQt(type.name) + inList + " (" + patterns + ')';
}

// Patterns without an ending, such as "*.*", never match here. Otherwise a type for any file would
// claim each name, and typeOfName could not tell the types apart.
bool isNamedAs(const CFileDialog::Type& type, const std::string& path) {
  return std::ranges::any_of(split(type.patterns, ';'), [&path](const std::string& pattern) {
    const std::string_view ending = endingOf(pattern);
    return !ending.empty() && endsWithIgnoringCase(path, ending);
  });
}

/// A name that ends as those of another type do is of that one.
int typeOfName(const std::string& path, const std::vector<CFileDialog::Type>& types, int chosen) {
  const auto fits = [&path](const CFileDialog::Type& type) { return isNamedAs(type, path); };
  // The chosen type has precedence, even if an earlier one fits too. With types for ".svg" and
  // ".png" and 0 chosen, "a.png" gives 1, while "a.xyz" fits none and stays at 0. An index out of
  // range comes back unchanged, so callers may get it again.
  if (chosen < 0 || chosen >= static_cast<int>(types.size()) || fits(types[chosen])) return chosen;
  const auto other = std::ranges::find_if(types, fits);
  return other == types.end() ? chosen : static_cast<int>(other - types.begin());
}

/// Qt lists no files whose names are not UTF-8, as old disks and archives have them.
std::vector<std::string> unlistedFiles(const std::string& folder, const CFileDialog::Type* type) {
  std::vector<std::string> files;
  // Without a type there is no filter, and each name is wanted.
  const auto isWanted = [&](const std::string& name) {
    return !type || std::ranges::any_of(split(type->patterns, ';'), [&](const std::string& each) {
      return endsWithIgnoringCase(name, endingOf(each));
    });
  };
  std::error_code error;
  // Asked before the iterator touches the folder, which is opened only if it answers.
  if (!isAnswering(folder)) return files;
  // An error ends the walk without an exception, and what was found until then is kept. The status
  // of a single file has an error code of its own below, so one unreadable entry doesn't stop the
  // rest.
  for (fs::directory_iterator each(folder, error), end; !error && each != end;
       each.increment(error)) {
    const std::string name = each->path().filename().string();
    std::error_code none;
    if (!isUtf8(name) && isWanted(name) && each->is_regular_file(none))
      files.push_back(each->path().string());
  }
  std::ranges::sort(files);
  return files;
}

/// A button below the list, for the files that this leaves out. It is there when there are any.
class UnlistedFiles : public QPushButton {
 public:
  using Choose = std::function<void(const std::string& path)>;

  explicit UnlistedFiles(Choose choose)
      : QPushButton(native::toQt(loadString(texts::fileUnlisted))), choose_(std::move(choose)) {
    // The menu belongs to the button and goes with it. The button stays hidden until show gets
    // files.
    setMenu(new QMenu(this));
    hide();
  }

  // Replaces the whole menu, so it can be called again for each folder or type. It hides
  // QWidget::show, which takes no arguments.
  void show(const std::vector<std::string>& files) {
    menu()->clear();
    for (const std::string& file : files) {
      // A single "&" would mark the next letter as a shortcut and vanish from the name; "A&B" has
      // to be given as "A&&B".
      const QString name = native::toQt(fs::path(file).filename().string()).replace('&', "&&");
      // The path is captured by value, because the list ends long before the user clicks.
      menu()->addAction(name, [this, file] { choose_(file); });
    }
    setVisible(!files.empty());
  }

 private:
  Choose choose_;
};

/// Where the user has chosen files last, in any dialog.
std::string& lastFolder() {
  // One string for the whole process. DoModal writes it after an accepted choice, and usualFolder
  // reads it.
  static std::string folder;
  return folder;
}

/// The last one, that of the drawing which the user works on, or his documents.
std::string usualFolder() {
  std::error_code none;
  // The order matters: an empty path is dropped first, and the disk is asked for the directory
  // only after the folder is known to answer.
  const auto isUsable = [&none](const fs::path& folder) {
    return !folder.empty() && isAnswering(folder) && fs::is_directory(folder, none);
  };
  if (isUsable(lastFolder())) return lastFolder();
  const auto* const frame = dynamic_cast<const CFrameWnd*>(AfxGetMainWnd());
  const CDocument* const document = frame ? frame->GetActiveDocument() : nullptr;
  // A document without a path gives an empty folder here, which isUsable refuses, so the documents
  // folder is taken.
  const fs::path folder = document ? fs::path(document->GetPathName()).parent_path() : fs::path();
  return isUsable(folder) ? folder.string() : folders::documents().string();
}

// Room for the files alone; DoModal adds the width of the options page to it. The 720 is also the
// sum of the two parts in tidy, 150 and 570.
constexpr QSize listSize{720, 480};

/// Of the dialog that Qt draws itself.
void tidy(QFileDialog& dialog) {
  // Needs the dialog that Qt draws, as its button box is used without a check. DoModal calls it
  // only where the dialog has a grid layout and the options page was made.
  QList<QUrl> places = dialog.sidebarUrls();
  const QUrl documents = QUrl::fromLocalFile(native::toQt(folders::documents().string()));
  if (!places.contains(documents)) dialog.setSidebarUrls(places << documents);
  // Wide enough for the names of the usual places.
  if (auto* parts = dialog.findChild<QSplitter*>()) parts->setSizes({150, 570});
  if (const auto* list = dialog.findChild<QTreeView*>()) {
    // The order is that of the columns in Qt's file model, since the values serve as section
    // numbers.
    enum Column { name, size, type, date };
    QHeaderView& header = *list->header();
    header.setStretchLastSection(false);
    // The name takes what the fixed columns leave: of 570 about 570 - 90 - 160 = 320, less frame
    // and scroll bar.
    header.setSectionResizeMode(name, QHeaderView::Stretch);
    header.resizeSection(size, 90);
    header.hideSection(type);
    header.resizeSection(date, 160);
  }
  for (QPushButton* button : dialog.findChild<QDialogButtonBox*>()->findChildren<QPushButton*>()) {
    button->setIcon({});
  }
}

/// Qt takes all behind the last point for an ending, and puts that of a new type in its place: of
/// "Pump 2.1" only "Pump 2" would be left.
void keepPoints(QFileDialog& dialog, const std::vector<CFileDialog::Type>& types) {
  // The types are held by reference in a handler below, so they must outlive the dialog. DoModal
  // passes its own member.
  auto* const name = dialog.findChild<QLineEdit*>("fileNameEdit");
  const auto* const list = dialog.findChild<QComboBox*>("fileTypeCombo");
  if (!name || !list) return;
  // Shared by both handlers: the first stores the name when the index changes, which is before Qt
  // replaces the ending; the second runs after that and can put it back.
  const auto before = std::make_shared<QString>();
  QObject::connect(list, qOverload<int>(&QComboBox::currentIndexChanged), name,
                   [name, before] { *before = name->text(); });
  QObject::connect(&dialog, &QFileDialog::filterSelected, name, [name, before, &types] {
    // Taking the text also empties it, so an old name can't come back at a later signal.
    const QString typed = std::exchange(*before, {});
    const auto isItsEnding = [&](const auto& type) { return isNamedAs(type, typed.toStdString()); };
    // With types for ".svg" and ".png", "Pump 2.1" has none of their endings and is restored.
    // "Pump.svg" has one, so Qt's change to "Pump.png" stands.
    if (!typed.isEmpty() && std::ranges::none_of(types, isItsEnding)) name->setText(typed);
  });
}

/// F1, and a button where the dialog is drawn by Qt.
void offerHelp(QFileDialog& dialog, int topic) {
  CWinApp* const app = AfxGetApp();
  // Without help on the topic neither key nor button appears, so there is none that leads nowhere.
  if (!app || !app->HasHelp(topic)) return;
  const auto help = [app, topic] { app->ShowHelp(topic, 0); };
  QObject::connect(new QShortcut(QKeySequence(Qt::Key_F1), &dialog), &QShortcut::activated, help);
  if (auto* buttons = dialog.findChild<QDialogButtonBox*>()) {
    buttons->addButton(QDialogButtonBox::Help)->setIcon({});
    QObject::connect(buttons, &QDialogButtonBox::helpRequested, help);
  }
}

/// Or gets one, if the user wants it.
bool hasFolder(const std::string& path) {
  const fs::path folder = fs::path(path).parent_path();
  std::error_code none;
  // A bare name without a folder passes, as there is nothing to make.
  if (folder.empty() || fs::exists(folder, none)) return true;
  const std::string question = filled(loadString(texts::fileMakeFolder), {folder.string()});
  // False sends the user back to the open dialog, where DoModal goes on with the next round.
  if (AfxMessageBox(question, MB_YESNO | MB_ICONQUESTION) != IDYES) return false;
  // Where that fails, the file cannot be written either, and that is told.
  fs::create_directories(folder, none);
  return true;
}

}  // namespace

std::unique_ptr<native::Window> CFileDialog::makeNative(const CREATESTRUCT& create) {
  auto made = std::make_unique<native::Native<QFileDialog>>(this, native::widgetOf(create.parent));
  QFileDialog& dialog = *made;
  // Set before the other properties, as it decides which kind of dialog they apply to. A page of
  // options can only be placed in the layout of the one that Qt draws.
  dialog.setOption(QFileDialog::DontUseNativeDialog, options != nullptr);
  // Asked here, for the name that is really written.
  dialog.setOption(QFileDialog::DontConfirmOverwrite);
  dialog.setOption(QFileDialog::HideNameFilterDetails);
  dialog.setAcceptMode(purpose_ == For::saving ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
  dialog.setFileMode(purpose_ == For::saving           ? QFileDialog::AnyFile
                     : purpose_ == For::opening        ? QFileDialog::ExistingFile
                     : purpose_ == For::openingSeveral ? QFileDialog::ExistingFiles
                                                       : QFileDialog::Directory);
  dialog.setOption(QFileDialog::ShowDirsOnly, purpose_ == For::choosingFolder);
  if (purpose_ == For::saving) {
    dialog.setLabelText(QFileDialog::LookIn, native::toQt(loadString(texts::fileSaveIn)));
    dialog.setLabelText(QFileDialog::FileType, native::toQt(loadString(texts::fileSaveAsType)));
  }
  if (!title.empty()) dialog.setWindowTitle(native::toQt(title));
  if (!button.empty()) dialog.setLabelText(QFileDialog::Accept, native::toQt(button));
  // A given folder that doesn't answer is passed over in favour of the usual one, so that opening
  // the dialog doesn't hang on it.
  const bool hasFolder = !folder.empty() && isAnswering(folder);
  dialog.setDirectory(native::toQt(hasFolder ? folder : usualFolder()));
  QStringList filters;
  // One filter for each type in the same order, so an index into the filters is also one into
  // types. DoModal depends on this when it takes the index of the list as the type.
  for (const Type& each : types) filters.append(filterOf(each));
  if (!filters.isEmpty()) dialog.setNameFilters(filters);
  if (type >= 0 && type < filters.size()) dialog.selectNameFilter(filters[type]);
  // Comes after the directory, because a bare name is looked up in the one that is set.
  if (!fileName.empty()) dialog.selectFile(native::toQt(fileName));
  return made;
}

int CFileDialog::DoModal() {
  // With nobody to answer, the dialog counts as cancelled instead of waiting.
  if (!DialogTurn::hasUser()) return IDCANCEL;
  const DialogTurn turn;
  CREATESTRUCT create;
  create.parent = parent_ ? parent_ : AfxGetMainWnd();
  create.style = 0;
  if (!CreateEx(std::move(create))) return IDCANCEL;
  // Handlers and hooks run while the loop below turns, and the window may be gone afterwards. The
  // pointer then becomes null, which is why it is asked again so often.
  const QPointer<QFileDialog> dialog = dialogOf(this);
  auto* const parts = qobject_cast<QGridLayout*>(dialog->layout());
  auto* const listed = dialog->findChild<QFileSystemModel*>();
  QPointer<UnlistedFiles> unlisted;
  // Both are null where the desktop draws the dialog, and then the extra button is left out. When
  // saving or choosing a folder there is no existing file to pick.
  if (parts && listed && (purpose_ == For::opening || purpose_ == For::openingSeveral)) {
    unlisted = new UnlistedFiles([this](const std::string& path) { choose({path}); });
    // A new row below the last one, across the full width.
    parts->addWidget(unlisted, parts->rowCount(), 0, 1, parts->columnCount(), Qt::AlignLeft);
    const auto look = [this, unlisted] {
      const bool hasType = type >= 0 && type < static_cast<int>(types.size());
      unlisted->show(unlistedFiles(currentFolder(), hasType ? &types[type] : nullptr));
    };
    QObject::connect(listed, &QFileSystemModel::rootPathChanged, unlisted, look);
    // Queued, because the handler that updates type is connected further down and would run later.
    // Called directly, look would still filter by the old type.
    QObject::connect(dialog, &QFileDialog::filterSelected, unlisted, look, Qt::QueuedConnection);
    look();
  }
  if (options && options->Create(optionsTemplate, this)) {
    if (parts) {
      // A new column right of the others, as high as the rows there are.
      parts->addWidget(native::widgetOf(options), 0, parts->columnCount(), parts->rowCount(), 1);
      // The list keeps its room.
      dialog->resize(listSize + QSize(native::widgetOf(options)->sizeHint().width(), 0));
      tidy(*dialog);
    }
  }
  const CWinApp* const app = AfxGetApp();
  const int usualTopic = int(purpose_ == For::saving ? cmd::saveAs : cmd::openDrawings);
  // Help on the options page goes first; without it the topic is that of the command for saving or
  // opening.
  const bool hasOwnTopic = options && app && app->HasHelp(optionsTemplate);
  offerHelp(*dialog, hasOwnTopic ? optionsTemplate : usualTopic);
  QObject::connect(dialog, &QFileDialog::currentChanged, [this](const QString& path) {
    // A folder, or a path that doesn't exist, is told as an empty name, so the options show
    // nothing for it.
    const bool isFile = QFileInfo(path).isFile();
    OnFileNameChange(isFile ? path.toStdString() : std::string());
  });
  if (auto* field = dialog->findChild<QLineEdit*>("fileNameEdit")) {
    // Follows typing only, not names set by the program. What is typed is taken relative to the
    // folder shown, so "a.svg" becomes a full path if that file exists there.
    QObject::connect(field, &QLineEdit::textEdited, [this, dialog](const QString& name) {
      const QFileInfo typed(dialog->directory(), name);
      OnFileNameChange(typed.isFile() ? typed.filePath().toStdString() : std::string());
    });
  }
  // Connected before the next handler, so a name that Qt cut short is whole again when
  // OnTypeChange runs.
  if (purpose_ == For::saving) keepPoints(*dialog, types);
  QObject::connect(dialog, &QFileDialog::filterSelected, [this, dialog](const QString& filter) {
    const auto* const list = dialog->findChild<QComboBox*>("fileTypeCombo");
    // The index tells types with equal texts apart; the search by text would find the first of
    // them.
    type = list ? list->currentIndex() : static_cast<int>(dialog->nameFilters().indexOf(filter));
    OnTypeChange();
  });
  OnInitDone();
  // With options beside the files it needs more room.
  const std::string name = "open save" + (options ? ' ' + std::to_string(optionsTemplate) : "");
  windowPositions::restore(*this, name);

  int result = IDCANCEL;
  for (bool again = true; again && dialog;) {
    // Open to one window alone it would lose the keyboard to that one at a click there.
    dialog->setModal(true);
    // The result of the round before would still be "accepted" when a choice was refused, so it is
    // reset before the dialog appears again.
    dialog->setResult(QDialog::Rejected);
    dialog->show();
    messageLoop::run([&] { return dialog && dialog->isVisible(); });
    // If the window was destroyed meanwhile, the result stays IDCANCEL and OnCancelled isn't
    // called.
    again = dialog && dialog->result() == QDialog::Accepted;
    if (dialog && !again) OnCancelled();
    if (!again) break;
    paths_.clear();
    const QStringList chosen = dialog->selectedFiles();
    if (purpose_ == For::saving && !chosen.empty()) {
      // Must come before completed. "a.png" typed under a type for ".svg" first changes the type
      // to ".png"; otherwise it would become "a.png.svg".
      const int asked = typeOfName(chosen.front().toStdString(), types, type);
      if (asked != type) {
        dialog->selectNameFilter(dialog->nameFilters()[asked]);
        // Selecting a filter by program doesn't raise filterSelected, so type and hook are served
        // here.
        type = asked;
        OnTypeNamed();
      }
    }
    for (const QString& path : chosen) {
      paths_.push_back(completed(path.toStdString()));
    }
    // Paths from choose replace what Qt has selected and aren't completed. They are taken out at
    // once, so a further round doesn't find them again.
    if (!chosen_.empty()) paths_ = std::exchange(chosen_, {});
    // Stops at the first refusal. The hook comes last and so sees only names whose folder and
    // replacement are settled.
    if (paths_.empty() || (purpose_ == For::saving && !hasFolder(paths_.front())) ||
        !mayBeReplaced(paths_.front()) || !OnFileNameOK(paths_)) {
      continue;
    }
    result = IDOK;
    again = false;
  }
  // A refused choice may still stand here from an earlier round; after a cancel, GetPathName has
  // to be empty.
  if (result != IDOK) paths_.clear();
  // When a folder was chosen, this is the one around it: "/a/b" leaves "/a".
  if (!paths_.empty()) lastFolder() = fs::path(paths_.front()).parent_path().string();
  if (dialog) windowPositions::remember(*this, name);
  // Qt begins the next dialog where this one was, before it can be told another folder. That may
  // not answer any more.
  if (dialog) dialog->setDirectory(native::toQt(folders::documents().string()));
  // It may still be about to look at another type, and this is gone before its window.
  delete unlisted;
  DestroyWindow();
  return result;
}

void CFileDialog::goToFolder(const std::string& path) {
  QFileDialog* const dialog = dialogOf(this);
  if (!dialog) return;
  // Read before the directory changes, since the selection belongs to the old one.
  const QStringList typed = dialog->selectedFiles();
  dialog->setDirectory(native::toQt(path));
  if (typed.isEmpty() || QFileInfo(typed.front()).isDir()) return;
  // Only the name is carried over, so it now stands for a file in the new folder.
  dialog->selectFile(QFileInfo(typed.front()).fileName());
}

std::string CFileDialog::currentFolder() const {
  const QFileDialog* const dialog = dialogOf(this);
  // Before the window exists this is the folder that was asked for, which may be empty.
  return dialog ? dialog->directory().absolutePath().toStdString() : folder;
}

void CFileDialog::choose(std::vector<std::string> paths) {
  chosen_ = std::move(paths);
  // Hides the dialog as the button would, which ends the loop in DoModal; that then picks up
  // chosen_.
  if (QDialog* const dialog = dialogOf(this)) dialog->done(QDialog::Accepted);
}

std::string CFileDialog::completed(const std::string& path) const {
  if (purpose_ != For::saving || type < 0 || type >= static_cast<int>(types.size())) return path;
  const std::vector<std::string> patterns = split(types[type].patterns, ';');
  // Points into the strings of patterns, which therefore has to live until the return.
  std::string_view usual;
  for (const std::string& pattern : patterns) {
    const std::string_view own = endingOf(pattern);
    // A type that takes any name.
    if (own.empty())
      return ending.empty() || fs::path(path).has_extension() ? path : path + '.' + ending;
    // Any ending of the type will do: for "*.svg;*.svgz", "a.SVGZ" is kept, while "a" and "Pump
    // 2.1" get ".svg", the first.
    if (endsWithIgnoringCase(path, own)) return path;
    if (usual.empty()) usual = own;
  }
  return path + std::string(usual);
}

bool CFileDialog::mayBeReplaced(const std::string& path) const {
  std::error_code none;
  // Asked with the completed name, which Qt doesn't know. If the file can't be examined, it counts
  // as absent and nothing is asked.
  if (purpose_ != For::saving || !fs::exists(path, none)) return true;
  const std::string name = fs::path(path).filename().string();
  // "No" is the default button, so a hasty Enter replaces nothing.
  return AfxMessageBox(filled(loadString(texts::fileReplace), {name}),
                       MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) == IDYES;
}
