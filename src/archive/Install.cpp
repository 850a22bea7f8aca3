// Commands for earlier versions of drawings. They are there as soon as a library for them is.

#include "base/Strings.h"
#include "framework/Commands.h"
#include "module/app/AppCommands.h"
#include "module/app/Messages.h"
#include "module/archive/VersionArchive.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/FileDialogs.h"
#include "module/docview/files/Opening.h"
#include "module/docview/files/Templates.h"
#include "module/docview/files/WOpenTemplateDialog.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"
#include "names/texts/archive.h"
#include "tools/base/Creation.h"

namespace {

VersionArchive& versions() {
  return VersionArchive::instance();
}

/// False when there is none; the user has been told why then.
bool withVersionOf(const std::string& drawing, const std::function<void(const std::string&)>& use) {
  const auto copy = versions().RetrieveDocumentVersion(drawing);
  copy ? use(*copy) : ShowWarningText(copy.reason());
  return bool(copy);
}

bool openVersionOf(const std::string& drawing) {
  return withVersionOf(drawing, [&](const std::string& copy) {
    // The copy lies under a path of its own, so revertTo is told which drawing it belongs to. If
    // the copy cannot be opened the result is still true: it tells only that a version was
    // retrieved.
    if (WVGDoc* const opened = OpenFileByType(copy)) opened->file().revertTo(drawing);
  });
}

bool beginWithVersionOf(const std::string& model, bool withContents) {
  return withVersionOf(
      model, [=](const std::string& copy) { NewDocumentFromTemplate(copy, withContents); });
}

// The archive is given a path, so saving comes first, and when that returns false nothing is
// archived. The path is read again afterwards, since DoSave may have given a new drawing its name.
void archiveDrawing(WVGDoc& document) {
  // The archive keeps files. Whether the last changes belong into this one, the user decides.
  const bool isReady = document.file().hasFile() ? saveOpenOnes({document.GetPathName()})
                                                 : document.DoSave(document.GetPathName());
  if (isReady) tools::report(versions().archive(document.GetPathName()));
}

// An untitled drawing without changes has nothing to keep. Once changed it can be archived, as
// archiveDrawing has it saved first.
void updateArchive(WVGDoc& document, CCmdUI& ui) {
  ui.Enable((document.HasPathName() || document.IsModified()) && versions().canArchive());
}

void retrieveVersion(WVGDoc& document) {
  openVersionOf(document.GetPathName());
}

void updateRetrieve(WVGDoc& document, CCmdUI& ui) {
  // The path is tested first, so that the library is not asked about a drawing without one.
  ui.Enable(document.HasPathName() && versions().versionsOf(document.GetPathName()) > 0);
}

void openArchivedVersion(WVGApp&) {
  // One failure ends the whole run: if the second of three drawings has no version, the third is
  // not tried. Cancelling the template dialog only passes over that template.
  for (const std::string& path : file_dialogs::chooseDrawings().paths) {
    if (!templates::isTemplate(path)) {
      if (!openVersionOf(path)) return;
    } else if (WOpenTemplateDialog dialog(path); dialog.DoModal() == IDOK) {
      const bool isFound = dialog.isForEditing()
                               ? openVersionOf(path)
                               : beginWithVersionOf(path, dialog.isWithContents());
      if (!isFound) return;
    }
  }
}

// Goes by the settings alone and does not load the library. One that is listed but cannot be used
// still has its commands offered.
void offerCommands() {
  constexpr struct {
    UINT command;
    TextId caption, tip;
  } rows[] = {{cmd::archiveDrawing, texts::archiveKeep, texts::archiveKeepTip},
              {cmd::retrieveArchivedVersion, texts::archiveBack, texts::archiveBackTip},
              {cmd::openArchivedVersion, texts::archiveOpen, texts::archiveOpenTip}};
  for (const auto& row : rows) {
    if (VersionArchive::isListed()) {
      framework::Commands::offer(
          {.id = row.command, .caption = loadString(row.caption), .tip = loadString(row.tip)});
    } else {
      framework::Commands::withdraw(row.command);
    }
  }
}

}  // namespace

namespace archive {

void install() {
  addFields([](WCmnUI_FrameWrkMgr&) {
    // A fresh archive forgets the library and that it was tried, so the next question loads what
    // the settings list by then.
    versions() = {};
    offerCommands();
  });
  addCommands<WVGDoc>([](DocumentCommands& map) {
    map.command(cmd::archiveDrawing, &archiveDrawing)
        .update(cmd::archiveDrawing, &updateArchive)
        .command(cmd::retrieveArchivedVersion, &retrieveVersion)
        .update(cmd::retrieveArchivedVersion, &updateRetrieve);
  });
  // Updating this command can be what loads the library, since isLoaded tries it when first asked.
  addCommands<WVGApp>([](AppCommands& map) {
    map.command(cmd::openArchivedVersion, &openArchivedVersion)
        .update(cmd::openArchivedVersion,
                [](WVGApp&, CCmdUI& ui) { updateCommandEnable(ui, versions().isLoaded()); });
  });
}

}  // namespace archive
