/*
 * Searches beside the user's work for linked files that have changed, and offers to update the
 * objects that show them. look() starts a task on a version of the drawing; its end posts a
 * message to this window, where WindowProc takes the result and leaves offer() for a moment of
 * rest. Time has passed by then, so offer() compares everything with the drawing once more before
 * it asks.
 */
#include "module/links/ChangedFiles.h"

#include <algorithm>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/links/OutsideEditing.h"
#include "names/texts/links.h"

namespace links {

namespace {

constexpr UINT lookedThrough = WM_USER + 1;

std::string namesOf(const std::set<std::string>& files) {
  constexpr std::size_t most = 5;
  std::string names;
  std::size_t count = 0;
  for (const std::string& each : files) {
    // With 7 files, five names are followed by the ellipsis.
    if (count++ == most) return names + "…";
    names += (names.empty() ? "" : ", ") + each;
  }
  return names;
}

}  // namespace

ChangedFiles& ChangedFiles::instance() {
  static ChangedFiles files;
  if (!files) files.Create(AfxGetMainWnd(), {}, 0, WS_CHILD);
  return files;
}

void ChangedFiles::look(const WVGDoc& document) {
  // Its end would have to be waited for, and disks may be slow.
  if (task_ && !task_->isDone()) return;
  drawing_ = document.handle(document::pagesRoot);
  task_.reset();
  // The task gets a version and a window handle, not the document, which the user may go on
  // changing.
  task_.emplace([version = document.latest()](
                    const Progress& progress) { return changedFiles(version, progress); },
                [window = GetSafeHwnd()] { ::PostMessage(window, lookedThrough); });
}

LRESULT ChangedFiles::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == lookedThrough && task_ && task_->isDone()) {
    std::vector<ChangedFile> changed = task_->take();
    task_.reset();
    const WVGDoc* const document = GetActiveVGDoc();
    // The user has gone to another drawing: this result is dropped and that one is searched
    // instead.
    if (document && drawing_.GetDocument() != document) {
      look(*document);
    } else if (!changed.empty()) {
      whenAtRest([this, changed = std::move(changed)] { offer(changed); });
    }
  }
  return CWnd::WindowProc(message, wParam, lParam);
}

void ChangedFiles::offer(const std::vector<ChangedFile>& changed) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || drawing_.GetDocument() != document) return;
  document::Nodes objects;
  std::set<std::string> names;
  decltype(told_) states;
  for (const auto& [id, now] : changed) {
    const document::Node* const node = document->version().find(id);
    const auto known = node ? document::fileLinkOf(*node) : std::nullopt;
    // What the user edits from here comes by itself.
    if (!known || *known == now || OutsideEditing::instance().isOpen(document->handle(id)))
      continue;
    const std::tuple state(&document->key(), now.file, now.written, now.size);
    if (told_.contains(state)) continue;
    // Kept apart from told_ until the loop ends. Otherwise the second of two objects that follow
    // the same file would count as told and miss the update.
    states.insert(state);
    names.insert(std::filesystem::path(now.file).filename().string());
    objects.push_back(document->handle(id));
  }
  if (objects.empty()) return;
  // Noted before the question, so a No holds as well, until the file's time or size changes again.
  told_.merge(states);
  const TextId question = names.size() == 1 ? texts::linksOneChanged : texts::linksSeveralChanged;
  if (AppMessageBox({.text = filled(loadString(question), {namesOf(names)}),
                     .type = MB_YESNO | MB_ICONQUESTION}) == IDYES) {
    doBesideWork(*document, updateLinks(*document, objects));
  }
}

}  // namespace links
