/*
 * Tells during a drag whether a drop would copy or move, marks the folder under the pointer, and
 * hands dropped files to `put`. `folderAt` and `mark` have to be set before the first drag.
 */
#include "module/scrapbook/FolderDropTarget.h"

#include <sys/stat.h>

#include "windows/Keys.h"

namespace scrapbook {

bool FolderDropTarget::areOnSameDisc(const std::string& file, const std::string& folder) {
  // A new pair starts a comparison, while the same pair only reads the answer, as the pointer
  // moves often. Each comparison has its own flag, so a late answer for an old pair can't be taken
  // for the new one.
  if (std::pair pair{file, folder}; compared_ != pair) {
    compared_ = std::move(pair);
    areOnSameDisc_ = std::make_shared<std::atomic<bool>>(false);
    comparing_ = Errand([file, folder, answer = areOnSameDisc_](Progress&) {
      struct stat first = {};
      struct stat second = {};
      *answer = ::stat(file.c_str(), &first) == 0 && ::stat(folder.c_str(), &second) == 0 &&
                first.st_dev == second.st_dev;
    });
    constexpr auto patience = std::chrono::milliseconds(20);
    // A disc that takes longer counts as another one for now, which means copying. When its answer
    // comes, the next move of the pointer finds it.
    comparing_.waitFor(patience);
  }
  return *areOnSameDisc_;
}

unsigned FolderDropTarget::OnDragOver(CWnd& window, const COleDataObject& data, UINT keys,
                                      PixelPoint at) {
  const folders::FolderPtr folder = folderAt(window, at);
  const std::vector<std::string> elsewhere = data.filesElsewhere();
  const std::vector<std::string> files = elsewhere.empty() ? data.files() : elsewhere;
  const auto isThere = [&](const std::string& file) {
    // Refuses to drop /a/x into /a, where it already lies, or a folder onto itself.
    return std::filesystem::path(file).parent_path() == folder->address() ||
           file == folder->address();
  };
  if (!folder || files.empty() || std::ranges::any_of(files, isThere)) {
    mark(window, std::nullopt);
    return DROPEFFECT_NONE;
  }
  mark(window, at);
  // Ctrl wins over Shift, and files from elsewhere are only copied. Without a key, the disc of the
  // first file decides for all.
  if (keys & MK_CONTROL || !elsewhere.empty()) return DROPEFFECT_COPY;
  const bool moves = keys & MK_SHIFT || areOnSameDisc(files.front(), folder->address());
  return moves ? DROPEFFECT_MOVE : DROPEFFECT_COPY;
}

void FolderDropTarget::OnDragLeave(CWnd& window) {
  mark(window, std::nullopt);
}

bool FolderDropTarget::OnDrop(CWnd& window, const COleDataObject& data, unsigned effect,
                              PixelPoint at) {
  const folders::FolderPtr folder = folderAt(window, at);
  mark(window, std::nullopt);
  if (!folder) return false;
  put(folder, data.files(), effect == DROPEFFECT_MOVE);
  // The files have been moved already: nobody else is to remove them.
  return effect != DROPEFFECT_MOVE;
}

unsigned FolderDropTarget::OnDropEx(CWnd& window, const COleDataObject& data, unsigned effect,
                                    unsigned allowed, PixelPoint at) {
  const bool mayMove = allowed & DROPEFFECT_MOVE;
  // Becomes none when the source allows no copy either. Then OnDrop isn't reached, so the mark is
  // taken away below.
  if (effect == DROPEFFECT_MOVE && !mayMove) effect = allowed & DROPEFFECT_COPY;
  if (effect != DROPEFFECT_NONE) return COleDropTarget::OnDropEx(window, data, effect, allowed, at);
  OnDragLeave(window);
  return DROPEFFECT_NONE;
}

}  // namespace scrapbook
