// Lets the user drop files into the folders that a window shows.
#pragma once

#include "folders/Errand.h"
#include "folders/Folder.h"
#include "module/scrapbook/FileActions.h"
#include "windows/transfer/COleDropTarget.h"

namespace scrapbook {

class FolderDropTarget : public COleDropTarget {
 public:
  /// Null where nothing can be dropped. Asked at each move of the pointer, so it looks at no disc.
  std::function<folders::FolderPtr(CWnd& window, PixelPoint at)> folderAt;
  /// Marks the folder; none takes the mark away.
  std::function<void(CWnd& window, std::optional<PixelPoint> at)> mark;
  std::function<void(const folders::FolderPtr& folder, const std::vector<std::string>& files,
                     bool moves)>
      put = &putFiles;

  unsigned OnDragOver(CWnd& window, const COleDataObject& data, UINT keys, PixelPoint at) override;
  void OnDragLeave(CWnd& window) override;
  bool OnDrop(CWnd& window, const COleDataObject& data, unsigned effect, PixelPoint at) override;
  /// Copies what the source doesn't let be moved.
  unsigned OnDropEx(CWnd& window, const COleDataObject& data, unsigned effect, unsigned allowed,
                    PixelPoint at) override;

 private:
  /// False also for a disc that doesn't answer at once.
  bool areOnSameDisc(const std::string& file, const std::string& folder);

  /// The last two that were compared.
  std::pair<std::string, std::string> compared_;
  std::shared_ptr<std::atomic<bool>> areOnSameDisc_;
  Errand comparing_;
};

}  // namespace scrapbook
