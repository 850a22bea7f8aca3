/*
 * Joins a tree of projects and modules, a text field and a pane for printed text into one window,
 * and hands the actual work to a Workbench. projects_ is the window's own copy: edits go into it
 * first and are then passed on by tellOfChange. Typing starts the timer pause_; keepText takes the
 * text into its module when that runs out, or earlier, as before saving and running. place_ holds
 * indices into projects_, so what must outlast a new list goes by project id and module name.
 * isFilling_ keeps the signal handlers from taking the window's own changes for the user's.
 */
#include "macros/editor/native/EditorWindow.h"

#include <QAction>
#include <QLabel>
#include <QLineEdit>
#include <QScrollBar>
#include <QSplitter>
#include <QStatusBar>
#include <QTextBlock>
#include <QToolBar>
#include <QTreeWidget>
#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "com/Dispatch.h"
#include "macros/MacroList.h"
#include "macros/Merging.h"
#include "macros/editor/native/CodeEdit.h"
#include "names/texts/macros.h"
#include "names/texts/saving.h"
#include "windows/CWinApp.h"
#include "windows/native/ThemeIcon.h"

namespace macros::editor {
namespace {

constexpr int typingPause = 400;  // milliseconds

/// The procedure that a line stands in, or right above: a macro is run from there.
std::string procedureAt(const std::string& text, int line) {
  std::string name;
  int begin = 1;
  for (const ProcedureText& each : proceduresOf(text)) {
    if (begin > line) break;
    name = each.name;
    begin += int(std::ranges::count(each.text, '\n'));
  }
  return name;
}

/// Whether a macro lacks its name alone, which is typed there next.
bool isNameMissingAt(const QTextCursor& caret) {
  QString line = caret.block().text();
  const auto hasMacro = [&] { return !macrosIn({}, line.toStdString()).empty(); };
  if (hasMacro()) return false;
  // Tries the line with a letter at the caret: `Sub ()` with the caret before the bracket becomes
  // `Sub x()`. Only this copy changes, not the document.
  line.insert(caret.positionInBlock(), 'x');
  return hasMacro();
}

}  // namespace

EditorWindow::EditorWindow(CWnd* object, QWidget* parent, Workbench& workbench)
    : Native(object, parent),
      workbench_(workbench),
      tree_(new QTreeWidget),
      code_(new CodeEdit),
      printed_(new QPlainTextEdit),
      message_(new QLabel) {
  tree_->setHeaderHidden(true);
  code_->complete = [this](const std::string& text) { return workbench_.complete(text); };
  printed_->setReadOnly(true);
  printed_->setFont(code_->font());
  auto* const texts = new QSplitter(Qt::Vertical);
  texts->addWidget(code_);
  texts->addWidget(printed_);
  texts->setStretchFactor(0, 4);
  texts->setStretchFactor(1, 1);
  auto* const all = new QSplitter;
  all->addWidget(tree_);
  all->addWidget(texts);
  all->setStretchFactor(1, 1);
  all->setSizes({200, 600});
  // The widgets were made without parents. The splitters and this call adopt them, so they are
  // deleted along with the window.
  setCentralWidget(all);
  statusBar()->addWidget(message_, 1);
  makeBar();
  resize(900, 640);
  // Qt does so for dialogs alone.
  if (parent) move(parent->window()->frameGeometry().center() - rect().center());

  pause_.setSingleShot(true);
  pause_.setInterval(typingPause);
  // While the name is missing, the timer starts again and the check repeats after each pause.
  // Direct calls of keepText, as before a run, don't wait for the name.
  connect(&pause_, &QTimer::timeout, this, [this] {
    // A macro without a name would be gone, and another one could not have its keys and buttons.
    isNameMissingAt(code_->textCursor()) ? pause_.start() : keepText();
  });
  connect(code_, &QPlainTextEdit::textChanged, this, [this] {
    // open and refresh fill the field as well, which must not count as typing.
    if (isFilling_) return;
    pause_.start();
    forgetFault();
  });
  tree_->setToolTip(native::toQt(loadString(texts::macrosTreeTip)));
  tree_->setEditTriggers(QTreeView::DoubleClicked | QTreeView::EditKeyPressed);
  connect(tree_, &QTreeWidget::itemChanged, this, [this](QTreeWidgetItem* item) {
    if (!isFilling_ && item->parent()) rename(*item);
  });
  connect(tree_, &QTreeWidget::currentItemChanged, this, [this](QTreeWidgetItem* item) {
    // Rows of projects have no parent and open nothing. For modules the row numbers serve directly
    // as indices, which holds because fillTree adds the rows in the order of projects_.
    if (!isFilling_ && item && item->parent()) {
      open({std::size_t(tree_->indexOfTopLevelItem(item->parent())),
            std::size_t(item->parent()->indexOfChild(item))});
    }
  });
}

EditorWindow::~EditorWindow() {
  // After hideEvent the timer is stopped, so the workbench is called here only if something was
  // typed since, or the window was never hidden.
  if (pause_.isActive()) keepText();
}

/// Once it is closed it may go after its workbench.
void EditorWindow::hideEvent(QHideEvent* event) {
  if (pause_.isActive()) keepText();
  // Goes by shown_ because the workbench wants the project's id, while place_ has only its index.
  if (place_) workbench_.leave(shown_.first, shown_.second, code_->line());
  Native::hideEvent(event);
}

QAction* EditorWindow::addAction(const char* icon, const char* text, const QKeySequence& key,
                                 void (EditorWindow::*work)()) {
  auto* const action = new QAction(native::themeIcon(icon), native::toQt(loadString(text)), this);
  action->setShortcut(key);
  connect(action, &QAction::triggered, this, [this, work] { (this->*work)(); });
  // Adding the action to the window makes its key work wherever the focus is inside it. The base
  // is named because this class's own addAction hides it.
  QMainWindow::addAction(action);
  return action;
}

void EditorWindow::makeBar() {
  auto* const bar = addToolBar(QString());
  bar->setMovable(false);
  bar->setIconSize({16, 16});
  runs_ = addAction("media-playback-start", "macros.run", Qt::Key_F5, &EditorWindow::run);
  stops_ = addAction("media-playback-stop", "macros.stop", Qt::CTRL | Qt::Key_Pause,
                     &EditorWindow::stop);
  stops_->setEnabled(false);
  bar->addActions({runs_, stops_});
  bar->addSeparator();
  bar->addAction(addAction("document-new", "macros.new-module", {}, &EditorWindow::addModule));
  bar->addAction(addAction("code-class", "macros.new-class", {}, &EditorWindow::addClass));
  bar->addAction(addAction("edit-delete", "macros.remove", {}, &EditorWindow::removeModule));
  bar->addSeparator();
  wanted_ = new QLineEdit;
  wanted_->setPlaceholderText(native::toQt(loadString(texts::macrosFind)));
  wanted_->setMaximumWidth(240);
  bar->addWidget(wanted_);
  connect(wanted_, &QLineEdit::returnPressed, this, [this] { findNext(); });
  bar->addAction(
      addAction("go-down-search", "macros.find-next", Qt::Key_F3, &EditorWindow::findNext));
  // For keys that have no button on the bar.
  const auto addKey = [this](const QKeySequence& key, auto work) {
    auto* const action = new QAction(this);
    action->setShortcut(key);
    connect(action, &QAction::triggered, this, work);
    QMainWindow::addAction(action);
  };
  addKey(Qt::Key_F1, [this] { workbench_.help(code_->textToWord()); });
  addKey(QKeySequence::Save, [this] { save(); });
  addKey(QKeySequence::Find, [this] {
    wanted_->setFocus();
    wanted_->selectAll();
  });
}

// ---- Projects and modules

std::size_t EditorWindow::placeOf(std::size_t id) const {
  // For an unknown id this is projects_.size(), which callers have to check before they use it as
  // an index.
  return std::size_t(std::ranges::find(projects_, id, &Workbench::Project::id) - projects_.begin());
}

void EditorWindow::refresh() {
  // Has to come before projects_ is replaced, or the text typed last would be lost with the old
  // list.
  if (pause_.isActive()) keepText();
  // Copies of the id and name, since the module itself goes away with the old list and its indices
  // may mean something else in the new one.
  const std::size_t id = place_ ? projects_[place_->project].id : 0;
  const std::string name = place_ ? module()->name : std::string();
  const bool wasOpen = place_.has_value();
  // If it stayed set, open would take an equal pair of indices for the module already shown and
  // return early.
  place_.reset();
  projects_ = workbench_.projects();
  fillTree();
  // Goes back to the same module if it still exists. Otherwise the first module with text is
  // opened, then the first of all, and with no modules the field is emptied and locked.
  if (wasOpen && showPlace(id, name, 0)) return;
  // The first one in which something stands.
  std::optional<Place> first;
  for (std::size_t i = 0; i < projects_.size(); ++i) {
    const std::vector<StoredModule>& modules = projects_[i].modules;
    const auto written =
        std::ranges::find_if_not(modules, &std::string::empty, &StoredModule::text);
    if (written != modules.end()) return open({i, std::size_t(written - modules.begin())});
    if (!first && !modules.empty()) first = Place{i, 0};
  }
  if (first) return open(*first);
  isFilling_ = true;
  code_->clear();
  // Forgets the module shown before, so that open doesn't take the emptied field for it.
  shown_ = {};
  isFilling_ = false;
  code_->setReadOnly(true);
}

void EditorWindow::fillTree() {
  // Clearing and filling the tree sends signals for changed and current items, which would
  // otherwise end up in rename and open.
  isFilling_ = true;
  tree_->clear();
  for (const Workbench::Project& project : projects_) {
    auto* const item = new QTreeWidgetItem(tree_, {native::toQt(project.name)});
    for (const StoredModule& module : project.modules) {
      const bool isClass = module.kind == StoredModule::Kind::classModule;
      auto* const child = new QTreeWidgetItem(item, {native::toQt(module.name)});
      child->setIcon(0, native::themeIcon(isClass ? "code-class" : "text-x-script"));
      // The only guard for locked projects and document modules: rename itself doesn't check for
      // them.
      if (!project.isLocked && module.kind != StoredModule::Kind::document)
        child->setFlags(child->flags() | Qt::ItemIsEditable);
    }
  }
  tree_->expandAll();
  isFilling_ = false;
}

StoredModule* EditorWindow::module() {
  // The pointer is good only until projects_ or the project's list of modules changes.
  return place_ ? &projects_[place_->project].modules[place_->module] : nullptr;
}

void EditorWindow::open(Place place) {
  if (place_ == place) return;
  // Must come before place_ is set, since keepText writes the field's text into the module that
  // place_ names.
  if (pause_.isActive()) keepText();
  place_ = place;
  isFilling_ = true;
  // The caret and what can be undone stay where nothing else is shown.
  const QString text = native::toQt(module()->text);
  const std::pair shown(projects_[place.project].id, module()->name);
  // The exchange stands first so that shown_ is updated in any case. The text is set anew only for
  // another module, or when the stored text differs from the field.
  if (std::exchange(shown_, shown) != shown || code_->toPlainText() != text) {
    code_->setPlainText(text);
    forgetFault();
  }
  code_->setReadOnly(projects_[place.project].isLocked);
  // Makes the row current while isFilling_ is still set, so the tree's signal doesn't call open
  // again.
  tree_->setCurrentItem(tree_->topLevelItem(int(place.project))->child(int(place.module)));
  isFilling_ = false;
  code_->setFocus();
  if (code_->isReadOnly()) tellLocked(place.project);
}

void EditorWindow::keepText() {
  pause_.stop();
  StoredModule* const now = module();
  if (!now) return;
  std::string text = code_->toPlainText().toStdString();
  // Without a difference the workbench hears nothing, so calling this often costs little.
  if (text == now->text) return;
  now->text = std::move(text);
  tellOfChange(place_->project);
}

void EditorWindow::tellOfChange(std::size_t project) {
  // The parameter is an index into projects_, but the workbench is told the id.
  workbench_.change(projects_[project].id, projects_[project].modules);
}

void EditorWindow::tell(const std::string& text) {
  message_->setText(native::toQt(text));
}

void EditorWindow::forgetFault() {
  tell({});
  code_->markLine(0);
}

void EditorWindow::tellLocked(std::size_t project) {
  tell(filled(loadString(texts::macrosReadOnly), {projects_[project].name}));
}

void EditorWindow::save() {
  keepText();
  if (!place_) return;
  // Turns null if the window is deleted during the save; message_ would then be gone as well.
  const QPointer<QWidget> alive(this);
  const std::string name = projects_[place_->project].name;
  const bool isSaved = workbench_.save(projects_[place_->project].id);
  if (alive && isSaved) tell(filled(loadString(texts::saveDone), {name}));
}

std::size_t EditorWindow::chosenProject() const {
  QTreeWidgetItem* item = tree_->currentItem();
  if (item && item->parent()) item = item->parent();
  // With nothing selected this is 0, even when there are no projects, so add compares it with the
  // size first.
  return item ? std::size_t(tree_->indexOfTopLevelItem(item)) : 0;
}

void EditorWindow::add(StoredModule::Kind kind, const char* name) {
  const std::size_t project = chosenProject();
  if (project >= projects_.size()) return;
  if (projects_[project].isLocked) return tellLocked(project);
  keepText();
  std::vector<StoredModule>& modules = projects_[project].modules;
  std::string free;
  // Takes the lowest free number: next to Module1 and Module3 the new one is Module2.
  // com::sameName decides what counts as taken.
  for (int number = 1; free.empty(); ++number) {
    const std::string each = name + std::to_string(number);
    const auto isSame = [&](const StoredModule& module) {
      return com::sameName(module.name, each);
    };
    if (std::ranges::none_of(modules, isSame)) free = each;
  }
  modules.push_back({.name = free, .kind = kind, .text = "Option Explicit\n\n"});
  // Kept because the projects may be read anew once the change is told; the module is then found
  // by id and name.
  const std::size_t id = projects_[project].id;
  tellOfChange(project);
  fillTree();
  showPlace(id, free, 0);
  // The new text ends in two line breaks, so the caret lands on the third line, below an empty
  // one.
  code_->moveCursor(QTextCursor::End);
}

void EditorWindow::rename(QTreeWidgetItem& item) {
  const auto project = std::size_t(tree_->indexOfTopLevelItem(item.parent()));
  const auto place = std::size_t(item.parent()->indexOfChild(&item));
  keepText();
  std::vector<StoredModule>& modules = projects_[project].modules;
  const std::string wanted = item.text(0).trimmed().toStdString();
  const bool isFree = canBeCalled(modules, place, wanted);
  const bool isOther = isFree && modules[place].name != wanted;
  if (isOther) {
    // The field still shows the same module under its new name. Without this, open would take it
    // for another one and lose the caret and the steps to undo.
    if (place_ == Place{project, place}) shown_.second = wanted;
    modules[place].name = wanted;
  }
  isFilling_ = true;
  // Shows the trimmed name, or the old one when the wanted name was refused. isFilling_ keeps this
  // from calling rename once more.
  item.setText(0, native::toQt(modules[place].name));
  isFilling_ = false;
  tell(isFree ? std::string() : loadString(texts::macrosNoName));
  // Comes last, since filling the tree anew would delete the item that is used above.
  if (isOther) tellOfChange(project);
}

void EditorWindow::removeModule() {
  const StoredModule* const now = module();
  if (!now || now->kind == StoredModule::Kind::document || projects_[place_->project].isLocked)
    return;
  const std::string question = filled(loadString(texts::macrosRemoveQuestion), {now->name});
  if (AfxMessageBox(question, MB_OKCANCEL | MB_ICONQUESTION) != IDOK) return;
  // Text typed last belongs to the module that goes away and must not be kept.
  pause_.stop();
  // After the erase the same index would mean the next module, or none. With place_ empty, refresh
  // looks for a module to open by itself.
  const Place place = *std::exchange(place_, std::nullopt);
  std::vector<StoredModule>& modules = projects_[place.project].modules;
  modules.erase(modules.begin() + std::ptrdiff_t(place.module));
  tellOfChange(place.project);
  refresh();
}

// Names that the text of macros uses are the same in every language.
void EditorWindow::addModule() {
  add(StoredModule::Kind::standard, "Module");
}
void EditorWindow::addClass() {
  add(StoredModule::Kind::classModule, "Class");
}

// ---- Running

void EditorWindow::run() {
  keepText();
  // A disabled runs_ means that a macro is still running, so a second one can't start meanwhile.
  if (!module() || !runs_->isEnabled()) return;
  const std::size_t project = projects_[place_->project].id;
  const std::string name = module()->name, procedure = procedureAt(module()->text, code_->line());
  if (procedure.empty()) return tell(loadString(texts::macrosNoProcedure));
  forgetFault();
  // What the last run has written stays apart.
  if (!printed_->document()->isEmpty()) print("\n");
  tell(loadString(texts::macrosRunning));
  runs_->setEnabled(false);
  stops_->setEnabled(true);
  // The macro may close this window.
  const QPointer<QWidget> alive(this);
  // Comes back only when the macro has ended. From here on no member may be touched before `alive`
  // is checked.
  const Workbench::Outcome outcome = workbench_.run(project, name, procedure);
  if (!alive) return;
  runs_->setEnabled(true);
  stops_->setEnabled(false);
  tell(outcome.hasRun ? loadString(outcome.isStopped ? "macros.stopped" : "macros.finished") : "");
  // After the message above, because the text of the fault replaces it.
  if (outcome.fault) showFault(project, *outcome.fault);
  // Drawings that it has opened, and its questions, have come to the front.
  raise();
  activateWindow();
}

void EditorWindow::stop() {
  workbench_.stop();
}

void EditorWindow::print(const std::string& text) {
  // The user may have put the caret elsewhere in the pane, and text is inserted at the caret.
  printed_->moveCursor(QTextCursor::End);
  printed_->insertPlainText(native::toQt(text));
  printed_->verticalScrollBar()->setValue(printed_->verticalScrollBar()->maximum());
}

bool EditorWindow::showPlace(std::size_t id, const std::string& name, int line) {
  const std::size_t project = placeOf(id);
  // Covers both an unknown id and an empty list of projects.
  if (project >= projects_.size()) return false;
  const std::vector<StoredModule>& modules = projects_[project].modules;
  const auto found = std::ranges::find_if(
      modules, [&](const StoredModule& module) { return com::sameName(module.name, name); });
  if (found == modules.end()) return false;
  open({project, std::size_t(found - modules.begin())});
  if (line > 0) code_->goToLine(line);
  return true;
}

void EditorWindow::showFault(std::size_t project, const Fault& fault) {
  if (showPlace(project, fault.module, fault.at.line)) code_->markLine(fault.at.line);
  // Told last, since opening the module may clear the message or say that the project is locked.
  // It is told even if the module can't be found.
  tell(filled(loadString(texts::macrosFault),
              {fault.module, std::to_string(fault.at.line), fault.text}));
}

void EditorWindow::findNext() {
  tell(code_->findNext(wanted_->text()) ? std::string() : loadString(texts::macrosNotFound));
}

}  // namespace macros::editor
