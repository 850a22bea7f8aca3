/*
 * Brings files into an open drawing in three steps: ImportReading::begin finds the format and asks
 * what must be known first, read does the slow part, and finish asks the rest and builds what is
 * to be placed. readForImport runs the three while the user waits, ReadBesideWork hands the middle
 * one to the document's operations. ImportFileIntoDocument first sorts out empty files, templates
 * and files of features, then works out size, plane and shift for placeFile, which tells
 * filePlaced after success. Answers of the user go back into the options, so that the choices told
 * there can repeat the import without him.
 */
#include "module/filters/Importing.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <numeric>

#include "application/Status.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/Turn.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/SharedPlane.h"
#include "document/TextFrames.h"
#include "document/operations/Styles.h"
#include "filters/LinkedPictures.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/Flows.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/Opening.h"
#include "module/docview/files/TableOutlines.h"
#include "module/docview/files/Templates.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/filters/ImportDialogs.h"
#include "module/filters/ImportPictureDialog.h"
#include "module/filters/Placing.h"
#include "names/texts/exchange.h"
#include "names/texts/files.h"
#include "names/texts/operations.h"
#include "names/texts/print.h"
#include "names/texts/start.h"
#include "raster/Transform.h"

namespace {

using filters::Drawing;
using filters::Filter;

constexpr const char* settingsKey = "Import";

/// For the user, and for what is made of the file: those of old files need not be UTF-8.
std::string nameOf(const std::string& path) {
  return toUtf8(toUtf32(std::filesystem::path(path).filename().string()));
}

/// Counted from 1.
Outcome<std::vector<int>> choosePages(const std::string& name, int count,
                                      const ImportOptions& options) {
  // Numbers given beforehand count only where nobody is asked. One that is not there refuses the
  // whole file rather than being left out: {1, 4} fails for a file of 3 pages.
  if (!options.asksForPages && !options.pages.empty()) {
    const auto isThere = [count](int page) { return page >= 1 && page <= count; };
    if (std::ranges::all_of(options.pages, isThere)) return options.pages;
    return document::refused(texts::operationNoPage);
  }
  if (count < 2 || !options.asksForPages) {
    std::vector<int> all(std::size_t(std::max(count, 1)));
    std::iota(all.begin(), all.end(), 1);
    return all;
  }
  ImportPagesDialog dialog(name, count);
  if (dialog.DoModal() != IDOK) return Result::cancelled();
  return dialog.pages;
}

/// From now on the options say it, without the user.
void keepPages(ImportOptions& options, const std::vector<int>& chosen, int count) {
  // An empty list means all pages. Of 3 pages, a choice of {1, 3} is kept as it is, while {1, 2,
  // 3} becomes empty.
  options.pages = int(chosen.size()) < count ? chosen : std::vector<int>();
}

template <class Work>
Outcome<raster::ImagePtr> makePicture(const std::string& name, Work&& work) {
  return answerStoppable<Outcome<raster::ImagePtr>>(filled(loadString(texts::busyReading), {name}),
                                                    std::forward<Work>(work));
}

/// Pixels that are made fewer or more leave the picture as large as it was.
Outcome<raster::ImagePtr> partOf(const raster::ImagePtr& image, const PixelRect& area,
                                 PixelSize size) {
  // Cropping comes first, so `size` is that of the finished part and not of the whole image. A
  // step that would change nothing is left out; with the full area and the same size the image
  // itself comes back. A failed crop is answered as it is.
  const auto part = area == image->area() ? image : raster::cropped(*image, area);
  return !part || (*part)->size() == size ? part : raster::resized(**part, size);
}

/// The options say afterwards what the user has chosen.
Outcome<raster::ImagePtr> cropAndResample(const raster::ImagePtr& image, const std::string& name,
                                          ImportOptions& options) {
  if (options.cropsAndResamples) {
    ImportPictureDialog dialog(name, image);
    if (dialog.DoModal() != IDOK) return Result::cancelled();
    // What an earlier picture or the caller left here must go, since below a value is set only
    // where it differs. For an image of 800 x 600, an area of 400 x 300 at 400 x 300 pixels sets
    // the crop and leaves resample empty; at 200 x 150 both are set.
    options.crop.reset();
    options.resample.reset();
    if (dialog.area != image->area()) options.crop = dialog.area;
    if (dialog.size != PixelSize{dialog.area.width(), dialog.area.height()})
      options.resample = dialog.size;
  }
  // Without any wish the same image goes on, and no message about reading appears.
  if (!options.crop && !options.resample && !options.horizontal && !options.vertical) return image;
  return makePicture(name, [&](Progress&) -> Outcome<raster::ImagePtr> {
    const PixelRect wanted = options.crop.value_or(image->area());
    // Without a wished size the part keeps its own pixels: a crop of 400 x 300 stays 400 x 300 and
    // is not stretched to the size of the whole image.
    const auto part = partOf(image, wanted,
                             options.resample.value_or(PixelSize{wanted.width(), wanted.height()}));
    if (!part || (!options.horizontal && !options.vertical)) return part;
    // Only the resolution changes here, and not the pixels, so the picture gets another size on
    // the page. A direction without a wish keeps what it had after the crop.
    raster::Properties properties = (*part)->properties();
    properties.horizontal = options.horizontal.value_or(properties.horizontal);
    properties.vertical = options.vertical.value_or(properties.vertical);
    return (*part)->with(properties);
  });
}

// No file to write to, or a picture without a profile, counts as success; only a failed write
// stops the import.
Result keepProfile(const raster::Image& image, const std::string& file) {
  const colour::ProfilePtr& profile = image.properties().profile;
  if (file.empty() || !profile) return {};
  return replaceFile(
      file, {reinterpret_cast<const char*>(profile->bytes().data()), profile->bytes().size()});
}

/// Each page has one. Numbers count from 1.
void linkPictures(document::Drawing& drawing, const std::string& path,
                  const std::vector<int>& numbers) {
  // The link must not depend on the folder in which the program happens to work, so the path is
  // made absolute before it is stored.
  const std::string file = std::filesystem::absolute(path).lexically_normal().string();
  document::Draft draft(drawing.version, drawing.lastId);
  // These nodes belong to the version from before the changes. The draft gathers the links
  // meanwhile, and drawing.version is replaced only after the loop, so the pointers stay good
  // throughout.
  const std::vector<const document::Node*> pages = drawing.version.pages();
  for (std::size_t i = 0; i < std::min(pages.size(), numbers.size()); ++i) {
    const document::Node& page = *pages[i];
    for (const document::Node* picture :
         drawing.version.drawn(page, drawing.version.paintedBox(page))) {
      if (!document::hasOwnPixels(*picture)) continue;
      draft.changeDetails(picture->id, [&](document::Details& details) {
        // Page numbers count from 1, images in a link from 0: page 3 links to image 2. The place
        // in `numbers` matches the place of the page, not its number, so with {2, 5} the second
        // page links to image 4.
        setPictureLink(details, filters::measuredLink({.file = file, .image = numbers[i] - 1}));
      });
    }
  }
  // Where the draft does not settle, the drawing keeps its pictures without links, and the import
  // goes on.
  if (draft.settle()) drawing.version = draft.version();
}

/// Others learn of it by its mark, and the user reads "Import" in the menu.
Result logImported(const document::Subject& objects) {
  const Result marked = LogImport(objects.document());
  return marked ? LogObjectCreate(objects) : marked;
}

Result loadStyles(WVGDoc& document, const std::string& path) {
  const auto model = LoadDocumentFile(path);
  if (!model) return model.result();
  // Only the styles of the template's version are handed on; the message appears once they have
  // been taken over.
  const Result loaded = LogStyleSheetLoad(document, path, model->content.version);
  if (loaded) StatusSetMessageText(filled(loadString(texts::importStyles), {nameOf(path)}));
  return loaded;
}

// Made on first use, so a feature can register whatever the order in which the parts of the
// program start. The order in the list counts: begin uses the first converter that takes the file.
std::vector<FileConverter>& converters() {
  static std::vector<FileConverter> all;
  return all;
}

std::vector<OtherFiles>& others() {
  static std::vector<OtherFiles> all;
  return all;
}

}  // namespace

// What the caller has set for worldScale, profile and textPage is replaced by the values of this
// document; all other options pass unchanged. The document must have an active page that can be
// found.
ImportOptions optionsFor(const WVGDoc& document, ImportOptions options) {
  options.worldScale = document.version().preferences().GetWorldScale();
  options.profile = document.version().data().drawingProfile;
  const document::PageData& page =
      *document.version().find(document.version().data().activePage)->details->page;
  options.textPage = {
      .paper = {.width = page.width, .height = page.height, .paperType = page.paperType},
      .room = document::roomForText(page.area(), document.version().preferences())};
  return options;
}

ImportOptions usualImportOptions() {
  const Settings settings(g_pVGApp->settingsFile());
  // Where the setting was never written, layers are kept.
  return {.keepsLayers = settings.number(settingsKey, "MaintainLayers").value_or(1) != 0};
}

void rememberImportOptions(const ImportOptions& options) {
  Settings settings(g_pVGApp->settingsFile());
  // The other settings are read from the file before this one is set. A failed save is passed
  // over, since the import itself does not depend on it.
  settings.set(settingsKey, "MaintainLayers", std::int64_t(options.keepsLayers));
  (void)settings.save();
}

void addFileConverter(FileConverter converter) {
  converters().push_back(converter);
}

void addOtherFiles(OtherFiles files) {
  others().push_back(files);
}

const std::vector<OtherFiles>& otherFiles() {
  return others();
}

// The pointer leads into the list itself, so it must not be kept across a later addOtherFiles,
// which may move the entries.
const OtherFiles* otherFilesWith(const std::string& path) {
  const auto found =
      std::ranges::find_if(others(), [&path](const OtherFiles& each) { return each.takes(path); });
  return found == others().end() ? nullptr : &*found;
}

bool canBeConverted(const std::string& path) {
  return std::ranges::any_of(converters(),
                             [&](const FileConverter& each) { return each.takes(path); });
}

bool canBeImported(const std::string& path) {
  return otherFilesWith(path) || WFilterManager::instance().AutosenseFile(path) ||
         canBeConverted(path);
}

Outcome<ImportReading> ImportReading::begin(const std::string& path, const ImportOptions& options) {
  for (const FileConverter& converter : converters()) {
    // Converters come before the filters, so a file that both know is converted. The inner begin
    // then sees the temporary file as if it were the user's own.
    if (!converter.takes(path)) continue;
    const auto converted = converter.convert(path, options);
    if (!converted) return converted.result();
    // A converter that succeeds without giving a file counts as stopped by the user, and nothing
    // is reported as broken.
    if (!*converted) return Result::cancelled();
    auto reading = begin((*converted)->path(), options);
    if (!reading) return reading;
    // The reading holds on to the temporary file because readContent opens it by its path later.
    // That it is set also rules out a link to it, and lets finish treat the content as a model.
    reading->converted_ = **converted;
    // Names and captions are made from this path, so the user sees his own file and not the
    // temporary one.
    reading->chosen_ = path;
    return reading;
  }
  ImportReading reading(path, options);
  const auto file = InputFile::open(path);
  if (!file) return file.result();
  const WFilterManager& manager = WFilterManager::instance();
  // This may stay null when nothing knows the file. It then counts as no picture, and
  // ReadDocumentFile decides in readContent what becomes of it.
  reading.filter_ =
      options.filter == 0 ? manager.AutosenseFile(path) : manager.find(options.filter);
  // Pictures tell in their header how many they are, so the user can be asked before the slow
  // part. The pages of a drawing are known only after reading, and finish asks for them.
  if (!reading.isPicture()) return reading;
  const auto header = reading.filter_->readHeader(*file);
  if (!header) return header.result();
  auto numbers = choosePages(nameOf(path), header->images, options);
  if (!numbers) return numbers.result();
  reading.numbers_ = *std::move(numbers);
  keepPages(reading.options_, reading.numbers_, header->images);
  reading.drawing_.losses = header->losses;
  return reading;
}

// Needs a filter, which callers check first. Pictures that the user cuts, and files that were
// converted, do not follow: what is in the drawing would not be what the file on disk gives.
bool ImportReading::follows() const {
  return options_.linksPictures && !options_.cropsAndResamples && !converted_ &&
         filters::canBeFollowed(filter_->format());
}

bool ImportReading::isPicture() const {
  return filter_ && (follows() || filter_->format().nature == filters::Format::Nature::picture);
}

std::optional<ImportOptions> ImportReading::choices() const {
  // Each picture may have been cut in its own way. What has a title comes from a file that goes.
  if ((options_.cropsAndResamples && images_.size() > 1) || !options_.title.empty()) return {};
  ImportOptions choices = options_;
  // The format that was found is fixed, so a repetition need not find it again. After a conversion
  // it would be that of the temporary file and not of the user's, so the option stays as it was.
  if (filter_ && !converted_) choices.filter = filter_->format().id;
  choices.linksPictures = filter_ && follows();
  // The answers are in pages, crop, resample and tableOutline by now. With these flags left on, a
  // repetition would ask again.
  choices.cropsAndResamples = choices.asksForPages = false;
  return choices;
}

std::string ImportReading::caption() const {
  return filled(loadString(texts::busyReading), {nameOf(chosen_)});
}

// Asks nothing, as it may run beside the user's thread. The colour profiles were taken when the
// reading was made, in begin, and are only used here.
Result ImportReading::readContent(Progress& progress) {
  if (!isPicture()) {
    auto drawing = ReadDocumentFile(path_,
                                    {.codePage = options_.codePage,
                                     .filter = options_.filter,
                                     .look = options_.look,
                                     .worldScale = options_.worldScale,
                                     .colours = profiles_.colours()},
                                    progress);
    if (!drawing) return drawing.result();
    drawing_ = *std::move(drawing);
    // The text is spread over pages before finish looks at them, so that finish finds as many
    // pages as the text fills.
    if (filter_ && filter_->format().isText && options_.textPage)
      filters::flowOnto(*options_.textPage, drawing_);
    return {};
  }
  const auto file = InputFile::open(path_);
  if (!file) return file.result();
  const auto picture = [&](int place) -> Outcome<raster::ImagePtr> {
    if (follows()) return filters::readStandIn({.file = path_, .image = place}, progress);
    const auto content = filter_->read(*file, {.image = place}, progress);
    if (!content) return content.result();
    return std::get<raster::ImagePtr>(*content);
  };
  // The first picture that fails ends the reading; those before it are not placed alone.
  for (const int number : numbers_) {
    const auto image = picture(number - 1);
    if (!image) return image.result();
    // Before the conversion below, which may give the picture another profile: the file gets the
    // one that the picture brought.
    if (Result kept = keepProfile(**image, options_.profileFile); !kept) return kept;
    // A picture that follows its file is read from there again.
    const auto wanted = follows() ? image : profiles_.applied(*image);
    if (!wanted) return wanted.result();
    images_.push_back(*wanted);
  }
  return {};
}

Outcome<ImportedFile> ImportReading::finish() {
  // A reading that failed or was stopped is answered here, which is why readForImport need not
  // look at it.
  if (!read_) return read_;
  const std::string name = options_.title.empty() ? nameOf(chosen_) : options_.title;
  if (isPicture()) {
    for (raster::ImagePtr& image : images_) {
      // Each picture passes its own dialog when the user cuts, but all write to the same options.
      // Those of the last one remain, so choices() gives nothing for several.
      auto wanted = cropAndResample(image, name, options_);
      if (!wanted) return wanted.result();
      image = *std::move(wanted);
    }
    auto drawing = filters::drawingOf(images_);
    if (!drawing) return drawing.result();
    drawing_.content = *std::move(drawing);
    // After the drawing is made, since the links go to the picture objects on its pages. The
    // numbers stand in the same order as the images from which those pages came.
    if (follows()) linkPictures(drawing_.content, path_, numbers_);
  }

  // The flag about pages decides about this question too. Where nobody is to be asked and nothing
  // was given, the tables are drawn without outlines below.
  if (!drawing_.tables.empty() && !options_.tableOutline && options_.asksForPages) {
    options_.tableOutline = askForTableOutline(name);
    if (!options_.tableOutline) return Result::cancelled();
  }
  drawOutlines(drawing_.content, drawing_.tables,
               options_.tableOutline.value_or(filters::TableOutline::none));

  // Converted files count as 3D models even when the caller did not say so: their outlines scale
  // with them, and they are not laid onto the drawing plane.
  const bool isModel = options_.isModel || converted_;
  ImportedFile file{{.drawing = drawing_.content.version,
                     .keepsLayers = options_.keepsLayers,
                     .name = name,
                     .scalesOutlines = options_.scalesOutlines || isModel,
                     .scale = options_.scale,
                     .isModel = isModel},
                    std::move(drawing_.losses),
                    filter_ && filter_->format().isText};
  filters::Incoming& content = file.content;
  const std::vector<const document::Node*> pages = content.drawing.pages();
  if (isPicture() || file.isText) {
    // The pictures were already chosen in begin, and a text needs all the pages it flows over, so
    // nothing is asked here.
    for (const document::Node* page : pages) content.pages.push_back(page->id);
  } else {
    const auto numbers = choosePages(name, int(pages.size()), options_);
    if (!numbers) return numbers.result();
    // Kept before empty pages are dropped, so that the numbers still fit the file when the import
    // is repeated.
    keepPages(options_, *numbers, int(pages.size()));
    for (const int number : *numbers) content.pages.push_back(pages[std::size_t(number - 1)]->id);
  }
  // An empty page can't be placed by hand.
  while (!content.pages.empty() && content.box().isEmpty())
    content.pages.erase(content.pages.begin());
  // Pages fall away from the front while the box is empty, so nothing is left only when there was
  // nothing to see from any chosen page on.
  if (content.pages.empty()) return Result::failure(texts::importNothing);
  if (content.losesHiddenObjects()) file.losses.push_back(loadString(texts::importLostHidden));
  const bool isOwn = filter_ && filter_->format().nature == filters::Format::Nature::native;
  const CDrawingProfile profile(options_.profile.value_or(DrawingProfileParams()));
  // A native drawing is left out even if it looks projected; a converted file is counted without
  // looking at its objects.
  content.showsBodies =
      converted_ || (!isOwn && isSeenInProjection(content.drawing, content.pages, profile));
  file.isProjected = isModel || content.showsBodies ||
                     (isOwn && !sharedPlane(content.drawing, content.pages, EDrawingPlane::flat));
  // Last, because crop, pages and outlines are settled in the options only by the steps above.
  file.choices = choices();
  file.isPicture = isPicture();
  return file;
}

Outcome<ImportedFile> readForImport(const std::string& path, const ImportOptions& options) {
  auto reading = ImportReading::begin(path, options);
  if (!reading) return reading.result();
  runStoppable(reading->caption(), [&reading](Progress& progress) { reading->read(progress); });
  return reading->finish();
}

void ReadBesideWork(WVGDoc& document, const std::string& path, const ImportOptions& options,
                    std::function<void(const Outcome<ImportedFile>&)> then) {
  auto begun = ImportReading::begin(path, optionsFor(document, options));
  // A file that fails at once is told before this function returns, so `then` must be ready for a
  // call from within it.
  if (!begun) return then(begun.result());
  // Shared, because the work and the answer after it both need the same reading, and this function
  // has returned by the time the answer comes.
  const auto reading = std::make_shared<ImportReading>(*std::move(begun));
  document.operations().WaitFor(
      reading->caption(), [reading](Progress& progress) { return reading->read(progress); },
      [reading, then = std::move(then)](const Result& read) {
        then(read ? reading->finish() : read);
      });
}

Outcome<document::Nodes> placeImport(WVGDoc& document, const filters::Incoming& content,
                                     const Matrix& toPlace) {
  const auto put = [&](document::Draft& draft) {
    auto objects = content.putInto(draft, toPlace);
    // Frames are fitted inside the same draft, once the objects have their final place, so one
    // undo takes back both.
    if (objects) fitFrames(draft, *objects);
    return objects;
  };
  return placeObjects(document, put, &logImported);
}

Event<const PlacedFile&>& filePlaced() {
  static Event<const PlacedFile&> event;
  return event;
}

Outcome<document::Nodes> placeFile(WVGDoc& document, const std::string& path,
                                   const ImportedFile& file, const Matrix& toPlace) {
  auto placed = placeImport(document, file.content, toPlace);
  // Told only after success, with the matrix that was really used; listeners hear nothing of a
  // file that could not be placed.
  if (placed) filePlaced().tell({path, file.choices, toPlace});
  return placed;
}

Outcome<Imported> ImportFileIntoDocument(WVGDoc* document, const std::string& path,
                                         const ImportOptions& options, std::optional<Point> drop,
                                         Outcome<ImportReading>* read) {
  if (!document) {
    document = NewDocument();
    if (!document) return Result::failure(texts::noNewDrawing);
    auto imported = ImportFileIntoDocument(document, path, options, drop, read);
    // The user has not asked for an empty drawing.
    if (!imported) document->OnCloseDocument();
    return imported;
  }
  Imported imported{.document = document};
  if (isEmptyFile(path)) return imported;
  if (templates::isTemplate(path)) {
    if (Result loaded = loadStyles(*document, path); !loaded) return loaded;
    return imported;
  }
  if (const OtherFiles* const other = otherFilesWith(path)) {
    const auto brought = other->bring(*document, path);
    if (!brought) return brought.result();
    imported.objects = {*brought};
    return imported;
  }
  // A reading that is handed over was begun with its own options; those given here no longer
  // change what it reads, only where it is placed. If its begin failed, that failure is answered.
  const auto file = !read   ? readForImport(path, optionsFor(*document, options))
                    : *read ? (*read)->finish()
                            : read->result();
  if (!file) return file.result();
  imported.losses = file->losses;
  const Filter* filter = WFilterManager::instance().AutosenseFile(path);
  const bool isPlain = filter && filter->format().id == filters::plainTextId;
  // What goes into a text makes no objects of its own: the answer has none, and filePlaced does
  // not tell of it.
  if (dropIntoText(*document, file->content.drawing, drop, isPlain)) return imported;
  const Rect box = file->content.box();
  // Only pictures shrink to the page; drawings and texts keep the size that their file gives.
  const double scale =
      options.fitsPage && file->isPicture
          ? scaleToPage(document->version(), double(box.width()), double(box.height()))
          : 1;
  const RealPoint centre = box.centre();
  if (drop && scale < 1)
    drop = placeOnPage(document->version(), box.width() * scale, box.height() * scale, *drop);
  // A text of several pages has its place on each.
  const bool fillsPages = file->isText && file->content.pages.size() > 1;
  // With its own centre as the place, a text of several pages is hardly shifted, and a drop point
  // does not count for it.
  Point place = fillsPages ? rounded(centre) : drop.value_or(usualPlace(*document));
  if (options.fitsPage)
    place = besideSame(document->version(), place, box.width() * scale, box.height() * scale);
  // What the user drops or pastes lies on the plane on which he draws, as what he places by
  // himself.
  const bool isFlat =
      (drop || options.fitsPage) && !file->isProjected && !options.isProjected && !file->isText;
  // Scaling comes first and the plane after it. Both may move the centre, so the shift is worked
  // out from where the centre has gone.
  const Matrix laid =
      then(Matrix::scaling(scale, scale), isFlat ? matrixOfPlaneInUse(*document) : Matrix());
  // With scale 0.5, no plane, a centre of (200, 100) and a place of (300, 300), the centre goes to
  // (100, 50) and the shift is (200, 250), which brings it to the place.
  const Point way = rounded(RealPoint(place) - laid.map(centre));
  auto placed = placeFile(*document, path, *file, then(laid, Matrix::translation(way.x, way.y)));
  if (!placed) return placed.result();
  imported.objects = *std::move(placed);
  return imported;
}

bool isEmptyFile(const std::string& path) {
  std::error_code none;
  // For a file that is missing or can't be asked, file_size answers its largest value instead of
  // 0, so it does not count as empty and fails later with a reason.
  const bool isEmpty = std::filesystem::file_size(path, none) == 0;
  return isEmpty && (com::MacrosTurn::now() || WFilterManager::instance().isBlank(path));
}
