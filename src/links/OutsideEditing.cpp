#include "module/links/OutsideEditing.h"

#include <algorithm>
#include <map>

#include "base/Answering.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/ColourMasks.h"
#include "document/PixelAt.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/operations/BitmapPixels.h"
#include "filters/ForeignPicture.h"
#include "filters/LinkedPictures.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/files/Opening.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/links/EmbeddedObjects.h"
#include "module/links/FilePicture.h"
#include "module/links/HeldFiles.h"
#include "module/links/LinkOpening.h"
#include "module/links/LinkedObjects.h"
#include "module/selection/text/EditedText.h"
#include "names/texts/links.h"
#include "raster/Files.h"
#include "tools/base/Creation.h"

namespace links {

namespace {

namespace fs = std::filesystem;

constexpr int clock = 1;
constexpr int period = 1000;

/// In a format that keeps all colours.
Outcome<fs::path> writePicture(const fs::path& folder, const raster::Image& image) {
  using enum raster::Kind;
  const bool isCommon = image.kind() == rgb || image.kind() == grey || image.kind() == blackWhite ||
                        image.kind() == palette;
  const auto format = isCommon ? raster::FileFormat::png : raster::FileFormat::tiff;
  const auto bytes = raster::toBytes(image, format, *colour::Conversion::plain());
  if (!bytes) return bytes.result();
  const fs::path path =
      folder / (loadString(texts::linksPictureName) + (isCommon ? ".png" : ".tif"));
  if (Result written = replaceFile(path, *bytes); !written) return written;
  return path;
}

/// With the colours of its dots, if it has some: few programs give it back in black and white.
raster::ImagePtr pictureToEdit(const document::Node& bitmap) {
  return document::dotColoursOf(bitmap)
             ? document::inDotColours(bitmap, *g_pVGApp->GetAppColorInfo().conversion())
             : document::unmaskedPicture(bitmap);
}

}  // namespace

struct OutsideEditing::Edit {
  WNodeHandle object;
  /// None for a linked file, which is edited where it is.
  std::optional<TemporaryFile> folder;
  fs::path file;
  /// As it was when the file was written or taken last.
  document::Node shown;
  /// All drawings when the object was there last.
  std::map<const CDocument*, document::Version> before = {};
  /// As the drawing has it, and as it was seen last: a program may still be writing.
  std::optional<document::PictureLink> taken;
  std::optional<document::PictureLink> seen;
  bool isBeingTaken = false;
  /// How often the clock has looked who holds the file, and has seen somebody.
  int looks = 0;
  int looksHeld = 0;

  /// A program that only hands the file to another one ends at once, and that one does not tell.
  static constexpr int fewestHeld = 4;
  void lookWhoHoldsIt() {
    constexpr int most = 20;
    if (looksHeld < fewestHeld && looks++ < most) looksHeld += isHeldByProgram(file);
  }
  bool isSurelyClosed() const {
    return isDrawing(file) ? !FindDocumentByPathName(file)
                           : looksHeld >= fewestHeld && !isHeldByProgram(file);
  }

  /// Who cuts an object and pastes it elsewhere goes on with that.
  void follow() {
    const bool isThere = object.NodeInUse();
    if (isThere) before.clear();
    for (CDocument* const open : g_pVGApp->documents()) {
      auto& document = static_cast<WVGDoc&>(*open);
      const document::Version now = document.latest();
      if (isThere)
        before.emplace(open, now);
      else if (const document::Node* const copy = newCopyIn(now, before[open]))
        return void(object = document.handle(*copy));
    }
  }
  const document::Node* newCopyIn(const document::Version& now,
                                  const document::Version& then) const {
    for (const document::Node* const each : everything(now)) {
      const bool isCopy = each->pathType == shown.pathType && each->details &&
                          each->details->image == shown.details->image;
      if (isCopy && !then.find(each->id)) return each;
    }
    return nullptr;
  }

  /// Null when it has gone, or has no more to do with the file: what was linked may have been
  /// embedded since, and keeps what it holds.
  const document::Node* node() const {
    const document::Node* const now = nodeOf(object);
    if (!now || now->pathType != shown.pathType) return nullptr;
    const auto link = document::fileLinkOf(*now);
    const bool isTied = folder ? !link : link && fs::absolute(link->file) == file;
    return isTied ? now : nullptr;
  }

  /// False when the object was changed here: the other program would bring back what it was.
  bool isUpToDate() const {
    const document::Node* const now = node();
    if (!now || !filters::presentLink({.file = file.string()})) return false;
    if (!folder || now->details == shown.details) return true;
    return document::isEmbeddedFile(*now)
               ? document::embeddedFileOf(*now).bytes == document::embeddedFileOf(shown).bytes
               : now->details->image == shown.details->image;
  }
};

OutsideEditing& OutsideEditing::instance() {
  static OutsideEditing editing;
  if (!editing) editing.Create(AfxGetMainWnd(), {}, 0, WS_CHILD);
  return editing;
}

bool OutsideEditing::isOpen(const WNodeHandle& object) const {
  return std::ranges::any_of(
      edits_, [&](const auto& edit) { return edit->object == object && edit->node(); });
}

bool OutsideEditing::hasNews(const WNodeHandle& object) const {
  return std::ranges::any_of(edits_, [&](const auto& edit) {
    return edit->object == object && edit->node() &&
           filters::presentLink({.file = edit->file.string()}) != edit->taken;
  });
}

void OutsideEditing::begin(const WNodeHandle& object) {
  const document::Node* const node = nodeOf(object);
  if (!node) return;
  const auto known = std::ranges::find_if(edits_, [&](const auto& edit) {
    return edit->object == object && (edit->isBeingTaken || edit->isUpToDate());
  });
  if (known != edits_.end()) return openBesideWork((*known)->file.string());

  const bool isFile = document::isEmbeddedFile(*node);
  if (!isFile && !document::hasOwnPixels(*node)) return;
  const auto link = isFile ? document::fileLinkOf(*node) : std::nullopt;
  if (link && !filters::linkWithinReach(*link)) return ShowWarningText(missingText(link->file));
  if (isFile) {
    // What is opened, whatever the object is called.
    const std::string name =
        link ? fs::absolute(link->file).string() : document::embeddedName(*node);
    if (isRefusedAsProgram(name)) return;
    if (!isDrawing(fs::absolute(name)) &&
        AppMessageBox({.text = filled(loadString(texts::linksOpenFile), {name}),
                       .type = MB_OKCANCEL | MB_ICONQUESTION}) != IDOK) {
      return;
    }
  }
  open(object);
}

void OutsideEditing::open(const WNodeHandle& object) {
  const document::Node* const node = nodeOf(object);
  if (!node) return;
  const auto edit = std::make_shared<Edit>(Edit{.object = object, .shown = *node});
  const bool isFile = document::isEmbeddedFile(*node);
  const auto link = isFile ? document::fileLinkOf(*node) : std::nullopt;
  if (link) {
    edit->file = fs::absolute(link->file);
  } else {
    const auto folder = TemporaryFile::createFolder();
    if (!folder) return tools::report(folder.result());
    edit->folder = *folder;
    const auto written = isFile ? writeInto(folder->path(), *node)
                                : writePicture(folder->path(), *pictureToEdit(*node));
    if (!written) return tools::report(written.result());
    edit->file = *written;
  }
  edit->taken = edit->seen = filters::presentLink({.file = edit->file.string()});
  edit->follow();
  edits_.push_back(edit);
  SetTimer(clock, period);
  openBesideWork(edit->file.string(), [this, edit] { std::erase(edits_, edit); });
}

LRESULT OutsideEditing::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_TIMER) look();
  return CWnd::WindowProc(message, wParam, lParam);
}

void OutsideEditing::look() {
  std::erase_if(edits_, [](const auto& edit) { return !edit->object.GetDocument(); });
  if (edits_.empty()) KillTimer(clock);
  for (const auto& edit : std::vector(edits_)) {
    if (!isAnswering(edit->file)) continue;
    edit->follow();
    edit->lookWhoHoldsIt();
    // It goes with the program.
    if (edit->folder && isDrawing(edit->file)) g_pVGApp->recentFiles().remove(edit->file);
    const auto now = filters::presentLink({.file = edit->file.string()});
    const bool isAtRest = now == std::exchange(edit->seen, now);
    if (!now || now == edit->taken || !isAtRest || edit->isBeingTaken || !edit->node()) continue;
    // While the drawing is taken up, or a change is only tried out, it waits for the next look.
    WVGDoc& document = static_cast<WVGDoc&>(*edit->object.GetDocument());
    if (document.IsExclusiveOperationRunning() ||
        document.GetTransactionMgr()->IsDoingTempTrans() ||
        textInDialog().GetDocument() == &document) {
      continue;
    }
    edit->taken = now;
    take(edit);
  }
}

bool OutsideEditing::mayEnd(const WVGDoc& document) {
  const auto edit = std::ranges::find_if(
      edits_, [&](const auto& each) { return each->object.GetDocument() == &document; });
  if (edit == edits_.end()) return true;
  const std::string name = (*edit)->file.filename().string();
  // The second time what was just written is at rest. Edits of other drawings may end here.
  for (int i = 0; i < 2; ++i) look();
  // A drawing that is closed does not come to rest before that: what is read goes in at once.
  Progress progress;
  waitStoppable(filled(loadString(texts::linksEmbedding), {name}), progress, [&] {
    doWhatWaitsForRest();
    return progress.isCancelled() || std::ranges::none_of(edits_, [&](const auto& each) {
             return each->isBeingTaken && each->object.GetDocument() == &document;
           });
  });
  const auto open = std::ranges::find_if(edits_, [&](const auto& each) {
    return each->object.GetDocument() == &document && each->node() && !each->isSurelyClosed();
  });
  if (open == edits_.end()) return true;
  const std::string stillOpen = (*open)->file.filename().string();
  return AppMessageBox({.text = filled(loadString(texts::linksStillOpen), {stillOpen}),
                        .type = MB_OKCANCEL | MB_ICONEXCLAMATION}) == IDOK;
}

void OutsideEditing::take(const std::shared_ptr<Edit>& edit) {
  WVGDoc& document = static_cast<WVGDoc&>(*edit->object.GetDocument());
  struct Saved {
    document::Node before;
    std::string bytes;
    raster::ImagePtr picture;
  };
  const auto saved = std::make_shared<Saved>(Saved{*edit->node(), {}, {}});
  edit->isBeingTaken = true;
  const auto read = [saved, edit](Progress& progress) -> Result {
    const document::Node& node = saved->before;
    if (!document::isEmbeddedFile(node)) {
      const auto file = InputFile::open(edit->file);
      auto picture = file ? filters::readPicture(*file, progress) : file.result();
      if (picture) saved->picture = *std::move(picture);
      return picture.result();
    }
    if (edit->folder) {
      auto bytes = readFile(edit->file, largestEmbeddedFile);
      if (!bytes) return bytes.result();
      saved->bytes = *std::move(bytes);
    }
    saved->picture = newPictureOf(edit->file, node, progress);
    return saved->picture ? Result() : Result::failure(texts::linksNoPicture);
  };
  const auto change = [saved, edit, &document]() -> Result {
    const document::Node* const node = edit->node();
    if (!node) return {};
    if (document::isEmbeddedFile(*node)) {
      document::EmbeddedFile file = document::embeddedFileOf(*node);
      file.bytes = saved->bytes;
      if (file.link) file.link = edit->taken;
      return takeContent(document, edit->object, saved->picture, file);
    }
    Result hidden;
    const Result changed = document::changeEach(
        {document, {edit->object}}, document::Operation::replaceObject,
        [&](document::Draft& draft, document::NodeId id) {
          const document::Details& now = *draft.find(id)->details;
          // The other program knows nothing of other pixels that it has got here in the same place.
          const bool isInPlace = now.imageBox == edit->shown.details->imageBox;
          const PixelRect old = (isInPlace ? edit->shown.details->image : now.image)->area();
          // What was cut off or added shows on the page: pixels stay as large as they were.
          const auto mask = document::colourMaskOf(*draft.find(id));
          document::operations::setPixels(draft, id, {saved->picture, old});
          if (!mask) return;
          draft.changeDetails(id, [&](document::Details& details) {
            hidden = document::renewColourMask(details, *mask,
                                               *g_pVGApp->GetAppColorInfo().conversion());
          });
        });
    return changed ? hidden : changed;
  };
  doBesideWork(
      document,
      {filled(loadString(texts::linksEmbedding), {edit->file.filename().string()}), read, change},
      [edit](const Result& taken) {
        edit->isBeingTaken = false;
        if (const document::Node* const now = taken ? edit->node() : nullptr) edit->shown = *now;
      });
}

}  // namespace links
