#include "filters/Saving.h"

#include <set>

#include "base/SignalStack.h"
#include "document/DesktopObjects.h"
#include "document/DocumentData.h"
#include "document/Extract.h"
#include "document/operations/Containers.h"
#include "filters/NativeFile.h"
#include "filters/PagePicture.h"

namespace filters {
namespace {

constexpr const char* macrosName = "apc";

/// Those on which the objects lie; the active one for objects of the master page.
std::vector<document::NodeId> pagesOf(const document::Version& version,
                                      const std::vector<document::NodeId>& objects) {
  std::set<document::NodeId> pages;
  for (const document::NodeId id : objects) {
    const document::Node* node = version.find(id);
    while (node && node->parent != document::pagesRoot) node = version.parent(*node);
    if (node) pages.insert(node->id);
  }
  if (pages.empty()) return {version.data().activePage};
  return {pages.begin(), pages.end()};
}

/// The user works on, so that his own drawing stays as it is.
void tidy(document::Drawing& drawing) {
  document::Draft draft(drawing.version, drawing.lastId);
  while (!draft.version().data().openContainers.empty()) document::closeContainer(draft);
  if (draft.version().pages().size() > 1) {
    document::sortDesktop(draft, draft.version().data().activePage);
  }
  if (draft.settle()) drawing.version = draft.version();
}

void embed(document::Drawing& drawing, colour::ProfilePtr profile) {
  document::Draft draft(drawing.version, drawing.lastId);
  draft.data().profile = std::move(profile);
  drawing.version = draft.version();
}

}  // namespace

bool hasMacros(const Drawing& drawing) {
  return drawing.others.storage(macrosName) || drawing.others.stream(macrosName);
}

Result save(Drawing drawing, const SaveOptions& options, const std::filesystem::path& path,
            Progress& progress) {
  if (!options.objects.empty()) {
    drawing.content = document::extracted(
        drawing.content, pagesOf(drawing.content.version, options.objects), options.objects);
  }
  tidy(drawing.content);
  if (!options.keepsMacros) {
    drawing.others.storages.erase(macrosName);
    drawing.others.streams.erase(macrosName);
  }
  const colour::ProfilePtr own = drawing.content.version.data().profile;
  if (!options.keepsProfile || !own)
    embed(drawing.content, options.keepsProfile ? options.profile : nullptr);
  Task<std::string> thumbnail([&](Progress&) {
    const SignalStack signalStack;
    return thumbnailOf(drawing.content.version, options.thumbnailPixels);
  });
  // First, since they may be what fills the disk.
  removeLeftovers(path.parent_path());
  return save(drawing, std::move(thumbnail), path, progress);
}

}  // namespace filters
