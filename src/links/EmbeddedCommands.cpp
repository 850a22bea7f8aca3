// Puts files of other programs into the drawing, and takes the user to them.

#include "application/FileTypes.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "filters/WFilterManager.h"
#include "module/docservices/Pasting.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/FormatTypes.h"
#include "module/docview/files/Opening.h"
#include "module/filters/Importing.h"
#include "module/links/EmbeddedObjects.h"
#include "module/links/LinkCommands.h"
#include "module/links/LinkedObjects.h"
#include "module/links/OutsideEditing.h"
#include "names/commands.h"
#include "names/dialogs/InsertObject.h"
#include "names/texts/links.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "windows/dialogs/CFileDialog.h"

namespace links {

namespace {

constexpr std::string_view noteEnding = ".txt";

/// Null unless it is the only selected object.
const document::Node* selectedObject(const WVGView& view) {
  const WVGDoc& drawing = *view.GetDocument();
  const document::Node* const node = tools::onlySelected(drawing);
  return node && isFree(drawing.version(), *node, document::toChange) ? node : nullptr;
}

// The name decides: any embedded file with this ending counts as a note, also one that came in
// through insertObject.
bool isNote(const document::Node& node) {
  return document::isEmbeddedFile(node) && document::embeddedName(node).ends_with(noteEnding);
}

document::Nodes notesOf(const WVGDoc& document) {
  document::Nodes notes;
  const document::Version& version = document.version();
  for (const document::Node* const node : everything(version))
    if (isNote(*node) && canBeUpdated(version, *node)) notes.push_back(document.handle(*node));
  return notes;
}

void insertObject(WVGView& view) {
  // The page goes with the dialog.
  struct Choice : CFileDialog {
    using CFileDialog::CFileDialog;
    // Filled when a file is accepted, and read only after DoModal has returned IDOK.
    EmbedOptions chosen;
    bool OnFileNameOK(const std::vector<std::string>&) override {
      chosen.isLinked = options->IsDlgButtonChecked(dialogs::InsertObject::links) != 0;
      chosen.look.isIcon = options->IsDlgButtonChecked(dialogs::InsertObject::icon) != 0;
      return true;
    }
  } choice(CFileDialog::For::opening);
  CDialog page;
  choice.title = loadString(texts::linksInsert);
  choice.button = loadString(texts::linksInsertButton);
  // The dialog keeps a pointer to the page, which therefore has to live until DoModal returns.
  choice.options = &page;
  choice.optionsTemplate = dialogs::insertObject;
  WVGDoc& document = *view.GetDocument();
  if (choice.DoModal() == IDOK)
    doBesideWork(document, embedding(document, {choice.GetPathName()}, choice.chosen));
}

void insertNote(WVGView& view) {
  WVGDoc& document = *view.GetDocument();
  const auto step = embeddingNew(document, NewFile::note);
  // When no note can be made the user is told, and nothing is placed or opened.
  if (!step) return tools::report(step.result());
  doBesideWork(document, *step, [&document](const Result& placed) {
    // It is there to be written.
    if (placed) OutsideEditing::instance().open(document.TreeMgr()->FirstSelected());
  });
}

// Adds a pair of commands that lead to the same look, an icon or the content: `one` for the
// selected object, `all` for every note in the drawing that can be updated.
template <bool asIcon>
void addNoteViews(ViewCommands& map, UINT one, UINT all) {
  map.command(one,
              [](WVGView& view) {
                WVGDoc& document = *view.GetDocument();
                // There must be a selected object here; the update below enables the command only
                // when there is one.
                showAsIcons(document, {document.handle(*selectedObject(view))}, asIcon);
              })
      .update(one,
              [](WVGView& view, CCmdUI& ui) {
                const document::Node* const node = selectedObject(view);
                // Offered only where it would change something: an object that is an icon already
                // can't be made one again.
                ui.Enable(node && document::isEmbeddedFile(*node) &&
                          document::embeddedLookOf(*node).isIcon != asIcon);
              })
      .command(all, [](WVGView& view) {
        showAsIcons(*view.GetDocument(), notesOf(*view.GetDocument()), asIcon);
      });
}

void changeIcons(WVGDoc& document, const document::Nodes& notes) {
  // Comes before the dialog, so that nobody chooses an icon for no notes.
  if (notes.empty()) return;
  CFileDialog dialog(CFileDialog::For::opening);
  dialog.title = loadString(texts::linksChooseIcon);
  dialog.types = readableTypes([](const filters::Format& format) {
    return format.nature == filters::Format::Nature::picture;
  });
  // The look is passed along with the picture, so an object that showed its content becomes an
  // icon too.
  if (dialog.DoModal() == IDOK) showAsIcons(document, notes, true, dialog.GetPathName());
}

/// Of a kind that the desktop knows. One of ours that is broken is told of instead.
bool isOnlyForOthers(const std::string& path) {
  // With an error code a path that can't be examined counts as no regular file, instead of
  // throwing.
  std::error_code unknown;
  return std::filesystem::is_regular_file(path, unknown) && !isEmptyFile(path) &&
         !canBeImported(path) && !WFilterManager::instance().ofName(path) &&
         fileTypeOf(path).id != "application/octet-stream";
}

}  // namespace

void addEmbeddedCommands(ViewCommands& map) {
  map.command(cmd::insertObject, &insertObject).command(cmd::insertNote, &insertNote);
  for (const UINT command : {cmd::insertObject, cmd::insertNote}) {
    map.update(command, [](WVGView& view, CCmdUI& ui) {
      // Both commands need a place for new objects in the present version of the drawing.
      ui.Enable(document::placeOfNewObjects(view.GetDocument()->version()).ok());
    });
  }
  for (const UINT command : {cmd::editBitmap, cmd::editEmbeddedFile}) {
    map.command(command, [](WVGView& view) {
      WVGDoc& document = *view.GetDocument();
      // Without a single object that is free to change, the command does nothing.
      if (const document::Node* const node = selectedObject(view))
        OutsideEditing::instance().begin(document.handle(*node));
    });
  }
  map.update(cmd::editEmbeddedFile, [](WVGView& view, CCmdUI& ui) {
    const document::Node* const node = selectedObject(view);
    ui.Enable(node && document::isEmbeddedFile(*node));
  });
  // The template argument is the look to arrive at: false for the content, true for the icon.
  addNoteViews<false>(map, cmd::showNoteContent, cmd::showContentOfAllNotes);
  addNoteViews<true>(map, cmd::showNoteAsIcon, cmd::showAllNotesAsIcons);
  map.command(cmd::changeNoteIcon,
              [](WVGView& view) {
                WVGDoc& document = *view.GetDocument();
                changeIcons(document, {document.handle(*selectedObject(view))});
              })
      .update(cmd::changeNoteIcon,
              [](WVGView& view, CCmdUI& ui) {
                const document::Node* const node = selectedObject(view);
                ui.Enable(node && document::isEmbeddedFile(*node));
              })
      .command(cmd::changeAllNoteIcons, [](WVGView& view) {
        WVGDoc& document = *view.GetDocument();
        document::Nodes notes = notesOf(document);
        // Those that show their words go on doing so.
        std::erase_if(notes, [&](const WNodeHandle& note) {
          // Looked up by its ID in the present version, as the list holds handles and not nodes.
          return !document::embeddedLookOf(*document.version().find(note.GetStaticID())).isIcon;
        });
        changeIcons(document, notes);
      });
}

// Hands two functions to the code that pastes, drops and opens files, which thereby gets the
// embedding done here.
void takeOtherFiles() {
  using Kind = PasteFormat::Kind;
  embedFilesBy([](WVGDoc& document, const std::vector<std::string>& paths, Kind kind,
                  std::optional<Point> drop) {
    // Files come in as links, as icons or, for any other kind, embedded with their content
    // showing. Without a drop the place stays empty.
    const EmbedOptions options{.isLinked = kind == Kind::linkedFiles,
                               .look = {.isIcon = kind == Kind::fileIcons},
                               .place = drop};
    doBesideWork(document, embedding(document, {paths.begin(), paths.end()}, options));
  });
  openForeignFilesBy(
      {.takes = &isOnlyForOthers, .place = [](WVGDoc& document, const std::string& path) {
         // Whoever opens a file needs the outcome, so this waits for the work, while pasted and
         // dropped files are embedded beside it.
         return doAndWait(embedding(document, {path}));
       }});
}

}  // namespace links
