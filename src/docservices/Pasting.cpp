/*
 * Brings clipboard data, dropped data and files into a drawing. pasteData() goes through the
 * formats on offer, and PasteDataObjectFormat() sends each its own way: files to placeFiles() and
 * the importer, objects of this program to insertNative(), and other data through contentOf() into
 * a drawing of their own that is then inserted. Failures with ENODATA mean that the data did not
 * come, and make pasteData() try the next format; with any other result it stops. What takes
 * several edits is wrapped in allOrNothing().
 */
#include "module/docservices/Pasting.h"

#include <cerrno>
#include <cmath>
#include <filesystem>
#include <span>

#include "application/Status.h"
#include "application/text/TextClipboard.h"
#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/CreatedObjects.h"
#include "document/DocumentData.h"
#include "document/Insertion.h"
#include "document/LinkPlaces.h"
#include "document/OneStep.h"
#include "document/PageData.h"
#include "document/PageTree.h"
#include "document/Paper.h"
#include "document/PastedClones.h"
#include "document/SharedPlane.h"
#include "document/Step.h"
#include "document/StyledLook.h"
#include "document/SymbolCopies.h"
#include "document/TextFrames.h"
#include "document/TimeLine.h"
#include "document/Within.h"
#include "document/operations/Objects.h"
#include "document/operations/Symbols.h"
#include "filters/Embedding.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/Flows.h"
#include "filters/exchange/Incoming.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/display/RulerUnits.h"
#include "module/docview/ProgressStack.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/Losses.h"
#include "module/docview/files/TableOutlines.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/docview/transfer/ZAdadSrvrItem.h"
#include "module/filters/Importing.h"
#include "module/filters/Placing.h"
#include "names/texts/docservices.h"
#include "names/texts/drawing.h"
#include "names/texts/editing.h"
#include "raster/Dib.h"
#include "raster/Files.h"
#include "styles/WStyleList.h"
#include "text/Layout.h"
#include "tools/base/Creation.h"

namespace {

using document::Draft;
using document::NodeId;
using Kind = PasteFormat::Kind;
using Objects = std::vector<NodeId>;

/// Who fetches files has told the user why they don't come.
bool isToldElsewhere(const COleDataObject& data, const std::vector<std::string>& paths) {
  // An empty list alone isn't enough: there must have been files to fetch.
  return paths.empty() && !data.filesElsewhere().empty();
}

Result notDelivered() {
  // The error number matters more than the text here, as pasteData() goes on to the next format
  // because of it.
  return Result::failure(texts::pasteGone, ENODATA);
}

Rect boxOf(const Draft& draft, const Objects& objects) {
  Rect box;
  for (const NodeId id : objects) box.include(draft.version().box(*draft.find(id)));
  return box;
}

void move(Draft& draft, const Objects& objects, RealPoint from, Point to) {
  // The way is rounded once for all objects. Rounding each by itself could shift them against one
  // another.
  const Point way = rounded(RealPoint(to) - from);
  for (const NodeId id : objects) draft.shift(id, way.x, way.y);
}

/// They keep their place as rulers count it. What would lie beside a smaller page comes to its
/// middle: nobody would see that it was pasted.
void changePaper(Draft& draft, const Objects& objects, const Rect& from) {
  // Measured before the paper changes. What already lay beside the old page was put there on
  // purpose or by its place, and isn't fetched to the middle.
  const bool wasOnPaper = boxOf(draft, objects).touches(from);
  for (const NodeId id : objects) changePaper(draft, id, from);
  if (!wasOnPaper) return;
  // Changing the paper has moved the objects, so the box from before no longer holds.
  const Rect box = boxOf(draft, objects);
  const Rect paper = paperOf(draft.version(), *draft.find(objects.front()));
  if (!box.touches(paper)) move(draft, objects, box.centre(), rounded(paper.centre()));
}

/// Like dimensions, a title block tells of the drawing in which it lies.
void followScale(Draft& draft, const Objects& objects, const WPrefsDoc& before) {
  const double scale = draft.version().preferences().GetWorldScale();
  if (scale == before.GetWorldScale()) return;
  const ScaleWords words(before.GetWorldScale(), scale);
  for (const NodeId id : objects) {
    const document::Node& object = *draft.find(id);
    // Null when the text says nothing that depends on the scale; then its story stays untouched.
    if (auto said = isText(object) ? words.in(*object.details->story) : nullptr)
      setStory(draft, id, std::move(said));
  }
}

/// `paper` and `plane` are those that the objects lie on in the other drawing; without a plane they
/// stay as they are.
Result insertNative(WVGDoc& document, const document::Version& other,
                    const std::function<Outcome<Objects>(Draft&)>& put, const Rect& paper,
                    const std::optional<document::DrawnPlane>& plane, std::optional<Point> drop) {
  // The order counts: the drop comes last because a change of paper or plane moves the objects,
  // and the corner that goes to the drop has to be that of the final box.
  const auto arrive = [&](Draft& draft) {
    auto objects = put(draft);
    if (!objects) return objects;
    followScale(draft, *objects, other.preferences());
    changePaper(draft, *objects, paper);
    if (plane) changePlane(draft, *objects, *plane, matrixOfPlaneInUse(document));
    if (drop) {
      const Rect box = boxOf(draft, *objects);
      move(draft, *objects, Point{box.left, box.top}, *drop);
    }
    return objects;
  };
  return placeObjects(document, arrive).result();
}

/// What was cut and pasted in one frame is seen when it was, also in all others. `come` is the
/// drawing in which the objects had just arrived.
Result comeBack(WVGDoc& document, const ZAdadSrvrItem& item, const document::Version& come,
                const Objects& pasted) {
  const document::Version& now = document.version();
  // After a copy, or when another frame is active than at the time of the cut, the objects keep
  // the time lines they got on arrival.
  if (!item.wasCut() || item.version().data().shownFrames.active != now.data().shownFrames.active)
    return {};
  Objects timed;
  for (const NodeId id : pasted) {
    forEachWithin(come, *come.find(id), [&](const document::Node& node) {
      const document::Node* const here = now.find(node.id);
      // Placing may have changed or removed parts, so each is looked up again, and only those
      // whose time line differs are noted.
      if (here && timeLineOf(*here) != timeLineOf(node)) timed.push_back(node.id);
    });
  }
  // Without this a paste that needs no correction would still make a further edit.
  if (timed.empty()) return {};
  return changeDrawing(document, document::Operation::timeLine, [&](Draft& draft) {
    for (const NodeId id : timed) setTimeLine(draft, id, timeLineOf(*come.find(id)));
    return Result();
  });
}

/// Two drawings may both have gone on with a symbol that they share.
void tellOfOwnSymbols(const document::Version& here, const document::Version& other,
                      const Objects& pasted) {
  std::string names;
  for (const NodeId symbol : document::symbolsShownBy(other, pasted)) {
    const SYMBOLDEFPROP copied = document::propertiesOf(*other.find(symbol));
    here.forEachChild(*here.find(document::symbolRoot), [&](const document::Node& each) {
      const SYMBOLDEFPROP own = document::propertiesOf(each);
      // The same id with another time is the same symbol in two states. The user is told the names
      // under which this drawing knows them, as in "Door, Window"; nothing is changed.
      if (own.id == copied.id && own.time != copied.time)
        names += (names.empty() ? "" : ", ") + own.name;
    });
  }
  if (!names.empty()) StatusSetMessageText(filled(loadString(texts::pasteOwnSymbols), {names}));
}

/// Without formats of its own a text looks as others in the drawing, and is in their language.
void takeUsualLook(const WVGDoc& document, document::Drawing& read) {
  Draft draft(read.version, read.lastId);
  document::forEachOnPages(read.version, [&](const document::Node& text) {
    if (!isText(text) || text.details->frame != 0) return;
    const text::Story& story = *text.details->story;
    const WStyle& usual = *document.version().data().styles->defaultOf(document::styleKindOf(text));
    TXT_Attributes look = lookFrom(usual, text);
    // Marks the language as given, so that apply() sets it along with the rest of the look.
    look.set.add(text::Field::language);
    setStory(draft, text.id, story.apply({0, story.length()}, look).story);
  });
  // The draft is a separate state until it has settled; if that fails, the text keeps the look it
  // came with.
  if (draft.settle()) read.version = draft.version();
}

/// What lies below and beside a table can be clicked as before.
void fitFrameOfTable(filters::Drawing& text) {
  Draft draft(text.content.version, text.content.lastId);
  document::forEachOnPages(text.content.version, [&](const document::Node& node) {
    if (!isText(node)) return;
    const text::Layout& layout = *node.details->layout;
    const std::vector<filters::Table::Row>& rows = text.tables.front().rows;
    text::Frame frame = frameOf(node);
    // The frame only ever shrinks, and stays at least 1 high: a text 300 deep in a frame of 5000
    // gets 300, and one that is deeper than its frame leaves it as it is.
    frame.height = std::clamp(toUnit(std::ceil(layout.depth(0))), 1, frame.height);
    // The edges belong to rows and the layout knows paragraphs, so the width can be judged only
    // when there is one paragraph for each row.
    if (int(rows.size()) == layout.story()->paragraphCount()) {
      double right = node.transformation.c;
      // Edges are counted as the text's own position is, so the width is the difference: a text at
      // 100 whose widest row ends at 700 needs 600.
      for (const filters::Table::Row& row : rows) right = std::max(right, row.edges.back());
      text::Frame narrow = frame;
      narrow.width = std::clamp(toUnit(right - node.transformation.c), 1, frame.width);
      // Words too long for the last column would go on in another line.
      if (!layout.updated(layout.story(), {narrow})->overflows()) frame = narrow;
    }
    setFrame(draft, node.id, frame);
  });
  if (draft.settle()) text.content.version = draft.version();
}

/// As it comes when its file is imported: one that a page has no room for fills several, and the
/// user says which lines its tables have. False when he thinks better of it.
bool layText(const WVGDoc& document, filters::Drawing& text, const PasteFormat& format) {
  // Comes before the flowing, because the size of the letters decides how many lines and pages
  // there will be.
  if (format.filter == filters::plainTextId) takeUsualLook(document, text.content);
  // A copy is flowed, so that a short text without tables keeps the form in which it was read.
  filters::Drawing flowing = text;
  filters::flowOnto(*optionsFor(document, {}).textPage, flowing);
  // What stands beside lines stays in its frame, which has to fit the page.
  if (flowing.content.version.pages().size() > 1 || !flowing.tables.empty())
    text = std::move(flowing);
  // A table that goes on over several pages keeps its frames; only one that fits a single page is
  // trimmed.
  if (text.content.version.pages().size() == 1 && !text.tables.empty()) fitFrameOfTable(text);
  return outlineTables(text, loadString(format.name));
}

Result insertOnPages(WVGDoc& document, const document::Version& text) {
  filters::Incoming content{.drawing = text};
  // All pages are listed, so the whole text comes in. Each page keeps its own arrangement, which
  // is why no place is asked for.
  for (const document::Node* const page : text.pages()) content.pages.push_back(page->id);
  return placeObjects(document, [&](Draft& draft) { return content.putInto(draft, {}); }).result();
}

Result insertCentred(WVGDoc& document, const document::Version& other, std::optional<Point> drop,
                     const PasteFormat& format) {
  const auto arrive = [&](Draft& draft) -> Outcome<Objects> {
    // Without a drop, as after a paste from the menu, the objects go to the document's usual
    // place.
    Point place = drop.value_or(usualPlace(document));
    const auto inserted = insertObjects(draft, other);
    if (!inserted) return inserted;
    const Objects& objects = *inserted;
    // Frames are fitted before anything is measured, because both the scale and the centring
    // depend on the box.
    fitFrames(draft, objects);
    if (format.kind == Kind::picture) {
      const Rect box = boxOf(draft, objects);
      const double scale = scaleToPage(draft.version(), double(box.width()), double(box.height()));
      // Scaling works from the origin and so shifts the objects as well; the move at the end makes
      // up for it.
      for (const NodeId id : objects) draft.transform(id, Matrix::scaling(scale, scale));
      if (drop && scale < 1) {
        // The box is still the one from before the scaling, hence the factor: 4000 wide at 0.5
        // counts as 2000. A picture that needed no shrinking stays exactly where it was dropped.
        place = placeOnPage(draft.version(), box.width() * scale, box.height() * scale, place);
      }
    }
    if (!isSeenInProjection(draft.version(), objects, draft.data().drawingProfile))
      changePlane(draft, objects, {}, matrixOfPlaneInUse(document));
    // Measured anew, since scaling and a change of plane both alter the box.
    move(draft, objects, boxOf(draft, objects).centre(), place);
    return objects;
  };
  return placeObjects(document, arrive).result();
}

/// Some programs leave the head of a BMP file out.
std::string withFileHead(std::string_view bitmap) {
  // Two letters, the size of the file, a zero and the start of the pixels, the last three with 4
  // bytes each, make 14.
  constexpr std::size_t head = 14;
  std::string file = "BM";
  appendNumber(file, std::uint32_t(head + bitmap.size()));
  appendNumber(file, std::uint32_t(0));
  // The pixels begin after both heads: with 40 bytes of bitmap header and no palette that is 54.
  appendNumber(file, std::uint32_t(head + raster::dibHeaderSize(bitmap)));
  return file.append(bitmap);
}

/// With all the checks that a file goes through.
Outcome<filters::Drawing> read(const PasteFormat& format, std::string bytes,
                               const std::shared_ptr<const colour::Conversion>& colours,
                               Progress& progress) {
  // Embedded objects are opened straight from memory and need no temporary file.
  if (format.kind == Kind::native) {
    auto storage = com::Storage::open(std::move(bytes));
    if (!storage) return storage.result();
    auto embedded = filters::fromEmbedding(std::move(*storage), progress);
    if (!embedded) return embedded.result();
    return std::move(embedded->drawing);
  }
  // The head has to be added before the next test, which would turn away a bitmap without it.
  if (format.format == formats::bmp && !raster::formatOf(bytes)) bytes = withFileHead(bytes);
  if (format.kind == Kind::picture && !raster::formatOf(bytes)) {
    return Result::failure(texts::importDamaged);
  }
  // Owns the file for the rest of this function, so reading must be finished before it returns.
  const auto path = TemporaryFile::create();
  if (!path) return path.result();
  if (Result written = replaceFile(path->path(), bytes); !written) return written;
  if (format.kind == Kind::picture) return filters::readDrawing(path->path(), progress);
  const auto file = InputFile::open(path->path());
  if (!file) return file.result();
  // As what comes into another drawing.
  const filters::ReadRequest request{.worldScale = 1, .colours = colours};
  // The filter follows from the format and not from looking at the bytes, so the format must name
  // a filter that exists.
  auto content = WFilterManager::instance().find(format.filter)->read(*file, request, progress);
  if (!content) return content.result();
  return std::get<filters::Drawing>(std::move(*content));
}

/// Words from texts of this program come with all that they have.
Outcome<filters::Drawing> contentOf(const PasteFormat& format, const COleDataObject& data) {
  // Words that were copied here are used as they are, without the way through bytes and a filter,
  // but only when rich text was asked for.
  if (const auto words = ownWordsIn(data); words && format.filter == filters::richTextId) {
    // With lines no longer than in a letter.
    const document::PageData paper{.width = 210 * unitsPerMillimetre,
                                   .height = 297 * unitsPerMillimetre};
    return filters::drawingOf(text::Story().replace({}, *words).story, {paper});
  }
  std::optional<std::string> bytes = data.GetData(format.format);
  // Some sources name a format and then deliver nothing. Empty bytes count as that too, so that
  // the next format gets its chance.
  if (!bytes || bytes->empty()) return notDelivered();
  const auto colours = g_pVGApp->GetAppColorInfo().conversion();
  auto drawing = answerStoppable<Outcome<filters::Drawing>>(
      loadString(texts::pasteReading),
      [&](Progress& progress) { return read(format, *std::move(bytes), colours, progress); });
  if (drawing) return drawing;
  // The reason goes below a general sentence, and the error number is handed on so that callers
  // can still tell a cancelled reading from a failed one.
  return Result::failure(loadString(texts::clipboardNotUsable) + "\n" + drawing.reason(),
                         drawing.result().systemError());
}

std::vector<FileAction>& fileActions() {
  // Made at the first call, so that actions can be added while other parts of the program are
  // still being set up.
  static std::vector<FileAction> all;
  return all;
}

EmbedAction& embedder() {
  static EmbedAction action;
  return action;
}

bool IsScriptFile(const std::string& path) {
  constexpr std::string_view compiled = "|SCRIPT";
  const auto file = InputFile::open(path);
  if (!file || file->size() < compiled.size()) return false;
  const auto start = file->read(0, compiled.size());
  // Judged by the first bytes and not by the name, so a script with any ending is recognised.
  return start && (*start == compiled || start->starts_with("#!"));
}

ImportOptions optionsOfPlacing() {
  ImportOptions options = usualImportOptions();
  options.fitsPage = true;
  return options;
}

/// By its name. If it is not, it is broken, and the user hears of it.
bool shouldBeReadable(const std::string& path) {
  const filters::Filter* const filter = WFilterManager::instance().ofName(path);
  return filter && filter->format().canRead;
}

/// What is left to do and to tell when all files have been looked at.
struct Placing {
  std::vector<std::string> losses = {};
  /// That no filter reads.
  std::vector<std::string> others = {};
};

Result PlaceFileInDocument(WVGDoc& document, const std::string& path, std::optional<Point> drop,
                           Outcome<ImportReading>* read, Placing& placing) {
  const std::string name = std::filesystem::path(path).filename().string();
  std::error_code ignored;
  // With the error code a missing file gives a status that is neither a directory nor a regular
  // file, instead of an exception.
  const auto status = std::filesystem::status(path, ignored);
  if (is_directory(status))
    return Result::failure(filled(loadString(texts::onlyFilesCanBePlaced), {path}));
  if (!is_regular_file(status))
    return Result::failure(filled(loadString(texts::noSuchFile), {path}));
  const auto takes = [&](const FileAction& action) { return action(document, path, drop); };
  // The actions are asked in the order in which they were added, and the first that takes the file
  // ends the matter; neither the script test nor the importer sees it then.
  if (std::ranges::any_of(fileActions(), takes)) return {};
  if (IsScriptFile(path)) return Result::failure(filled(loadString(texts::pasteScript), {name}));
  // Only put aside when something can embed it, when it has content, and when neither its content
  // nor its name points to a filter. A damaged picture still goes to the importer, whose reason
  // the user then hears.
  if (embedder() && !isEmptyFile(path) && !canBeImported(path) && !shouldBeReadable(path)) {
    placing.others.push_back(path);
    return {};
  }
  const auto placed = ImportFileIntoDocument(&document, path, optionsOfPlacing(), drop, read);
  if (placed) std::ranges::copy(placed->losses, std::back_inserter(placing.losses));
  // A cancelled import is returned bare, because placeFiles() stops on it; other failures get the
  // name of the file, as several may be listed together.
  if (placed || placed.result().isCancelled()) return placed.result();
  return Result::failure(filled(loadString(texts::couldNotBePlaced), {name, placed.reason()}));
}

/// Empty for one that has not been read yet.
using FileToPlace = std::pair<std::string, std::optional<Outcome<ImportReading>>>;

Result placeFiles(WVGDoc& document, std::span<FileToPlace> files, std::optional<Point> drop) {
  if (const auto place = placeOfNewObjects(document.version()); !place) return place.result();
  ProgressStack& progress = document.progress();
  progress.BeginProgress(true);
  progress.SetProgress(0, loadString(texts::pastePlacing));
  progress.PushProgressLevel(100);
  progress.SetProgressTotal(int(files.size()));
  // Has its counterpart after the edits, as BeginProgress() has. A return between them would leave
  // both open.
  BeginCollectCreatedObjects();

  Placing placing;
  std::string failures;
  (void)document::allOrNothing(document, [&] {
    for (auto& [path, read] : files) {
      const Result placed =
          PlaceFileInDocument(document, path, drop, read ? &*read : nullptr, placing);
      // Stopping ends the loop but doesn't take back the files that were placed before.
      if (placed.isCancelled()) break;
      // One bad file doesn't hold up the rest; the reasons are gathered, one to a line.
      if (!placed) failures += (failures.empty() ? "" : "\n") + placed.reason();
      if (progress.StepProgress()) break;
    }
    if (!GetCollectedObjects().empty()) SelectCollectedObjects(document);
    // What could be placed stays.
    return Result();
  });
  EndCollectCreatedObjects();
  // The progress ends before losses are told and embedding begins, so that it doesn't stand over
  // questions to the user.
  progress.EndProgress();
  tellLosses(std::move(placing.losses));
  // Files are put on this list only when there is an embedder, so it can be called without a test.
  if (!placing.others.empty()) embedder()(document, placing.others, Kind::embeddedFiles, drop);
  return failures.empty() ? Result() : Result::failure(failures);
}

}  // namespace

void addFileAction(FileAction action) {
  fileActions().push_back(std::move(action));
}

void embedFilesBy(EmbedAction action) {
  embedder() = std::move(action);
}

Result PlaceFilesInDocument(WVGDoc& document, const std::vector<std::string>& paths,
                            std::optional<Point> drop) {
  std::vector<FileToPlace> files;
  // No reading is attached, so each file is read at the moment when it is placed.
  for (const std::string& path : paths) files.emplace_back(path, std::nullopt);
  return placeFiles(document, files, drop);
}

Result PlaceFilesBesideWork(WVGDoc& document, const std::vector<std::string>& paths,
                            std::optional<Point> drop) {
  if (const auto place = placeOfNewObjects(document.version()); !place) return place.result();
  // Shared by the reading and by the placing that follows, either of which may run after this
  // function has returned.
  const auto files = std::make_shared<std::vector<FileToPlace>>();
  for (const std::string& path : paths) {
    auto reading = ImportReading::begin(path, optionsFor(document, optionsOfPlacing()));
    // Files begun before this one are still read and placed. A reading that failed is kept as
    // well, so that placeFiles() can tell why.
    if (reading.result().isCancelled()) break;
    files->emplace_back(path, std::move(reading));
  }
  const auto readAll = [files](Progress& progress) {
    for (auto& [path, reading] : *files) {
      if (*reading) (*reading)->read(progress);
    }
    // A cancelled reading ends as a failure, and then the step below places nothing.
    return progress.isCancelled() ? Result::cancelled() : Result();
  };
  const auto placed = std::make_shared<std::optional<Result>>();
  // Tells whether this function has already returned when the placing is done. If not, the result
  // goes back to the caller; if so, nobody waits for it any more and it is reported directly.
  const auto isLate = std::make_shared<bool>(false);
  document.operations().WaitFor(loadString(texts::pasteReading), readAll,
                                [=, &document](const Result& read) {
                                  *placed = read ? placeFiles(document, *files, drop) : Result();
                                  if (*isLate) tools::report(**placed);
                                });
  *isLate = true;
  // With the reading still under way there is no result yet, and the caller is told of success; a
  // later failure comes through the report above.
  return placed->value_or(Result());
}

Result PasteDataObjectFormat(WVGDoc& document, const PasteFormat& format,
                             const COleDataObject& data, std::optional<Point> drop) {
  if (const auto place = placeOfNewObjects(document.version()); !place) return place.result();
  if (format.kind == Kind::files) {
    const std::vector<std::string> paths = GetDroppedFileList(data, format.format);
    // Cancelled and not ENODATA, because pasteData() would otherwise paste the same files in
    // another format.
    if (isToldElsewhere(data, paths)) return Result::cancelled();
    if (paths.empty()) return Result::failure(texts::clipboardNotUsable, ENODATA);
    return PlaceFilesBesideWork(document, paths, drop);
  }
  // Relies on the order of the enumeration: the kinds from embeddedFiles on are the ones that go
  // to the embedder. A new kind must be put on the proper side.
  if (format.kind >= Kind::embeddedFiles) {
    if (!embedder()) return notDelivered();
    const std::vector<std::string> paths = data.files();
    if (isToldElsewhere(data, paths)) return Result::cancelled();
    embedder()(document, paths, format.kind, drop);
    return {};
  }
  const std::any attached = data.attached();
  const auto* own = std::any_cast<std::shared_ptr<const ZAdadSrvrItem>>(&attached);
  if (own && format.kind == Kind::native) {
    const ZAdadSrvrItem& item = **own;
    Objects inserted;
    // Replaced in put() by the state right after insertion, before paper, plane and place are
    // changed. comeBack() takes the original time lines from it.
    document::Version come = document.version();
    const auto put = [&](Draft& draft) {
      auto objects = insertObjects(draft, item.version(), item.objects());
      // Back in the drawing they came from, objects can join again with places and masters that
      // are still there. In another drawing inserted stays empty.
      if (objects && item.isOf(document)) {
        followPlaces(draft, *objects, item.version());
        followMasters(draft, *objects, item.version(), item.objects(), item.wasCut());
        inserted = *objects;
        come = draft.version();
      }
      return objects;
    };
    // Inserting and correcting the time lines are two edits, so they are bound together: if the
    // second fails, the first must not remain.
    const Result pasted = document::allOrNothing(document, [&] {
      const Result done =
          insertNative(document, item.version(), put, item.paper(), item.plane(), drop);
      return done ? comeBack(document, item, come, inserted) : done;
    });
    if (pasted && !item.isOf(document))
      tellOfOwnSymbols(document.version(), item.version(), item.objects());
    return pasted;
  }

  auto drawing = contentOf(format, data);
  if (!drawing) return drawing.result();
  const document::Version& other = drawing->content.version;
  if (format.kind == Kind::native) {
    // Objects of the other drawing's pages and of its master are both taken.
    const Objects all{document::pagesRoot, document::masterRoot};
    const Result pasted = insertNative(
        document, other, [&](Draft& draft) { return insertObjects(draft, other); },
        paperOf(other, *other.pages().front()),
        // They were laid flat there, unless they lay on several planes.
        sharedPlane(other, all, EDrawingPlane::flat), drop);
    if (pasted) tellOfOwnSymbols(document.version(), other, all);
    return pasted;
  }
  const bool isPlainText = format.filter == filters::plainTextId;
  // A text that is being edited has the first claim: what it takes doesn't become an object of its
  // own.
  if (dropIntoText(document, other, drop, isPlainText)) return {};
  // This may exchange the content of the drawing. The reference other still names the same member,
  // so the number of pages tested below is that after the flowing.
  if (format.kind == Kind::text && !layText(document, *drawing, format)) return Result::cancelled();
  const Result pasted = format.kind == Kind::text && other.pages().size() > 1
                            ? insertOnPages(document, other)
                            : insertCentred(document, other, drop, format);
  // Losses are told only for what has really arrived.
  if (pasted) tellLosses(drawing->losses);
  return pasted;
}

Result pasteData(WVGDoc& document, const COleDataObject& data, std::optional<Point> drop) {
  // Stands when the data offer no usable format at all.
  Result pasted = Result::failure(texts::clipboardNotUsable);
  for (const PasteFormat* format : pasteFormatsOf(data)) {
    pasted = PasteDataObjectFormat(document, *format, data, drop);
    // Success ends the search as well as a real error or a cancelled paste; only data that did not
    // come lead on to the next format.
    if (pasted.systemError() != ENODATA) break;
  }
  return pasted;
}
