/*
 * Turns a macro's wishes for an import into the ImportOptions the importer takes, and keeps a
 * prepared import as an object until it is carried out. importOptionsOf opens the file, settles on
 * a filter, copies the plain wishes, and for a picture to be cropped or resampled reads its header
 * and works out the new pixels. Those come either from numbers in the record or from a macro's
 * handler object, which gets a request record to change. coVGImportFilter then holds the layer,
 * path and options, and its finish() does the import, so bad wishes throw before the layer is
 * touched.
 */
#include "module/automation/ImportOptions.h"

#include <cerrno>

#include "application/CZozivorApp.h"
#include "com/CallSite.h"
#include "filters/WFilterManager.h"
#include "module/automation/coVGPage.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

namespace {

/// What a macro is told of a picture, and answers.
struct PictureRequest {
  std::string file;
  std::int32_t filter = 0;
  std::int32_t handlerData = 0;
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t dpiX = 0;
  std::int32_t dpiY = 0;
};

/// Moving a side moves the whole part.
struct StructImportCropOptions : Record<StructImportCropOptions>, PictureRequest {
  // The base is built before the members, so cropWidth and cropHeight start from the copied
  // picture size. With left and top at 0, a handler that changes nothing keeps the whole picture.
  explicit StructImportCropOptions(const PictureRequest& picture)
      : PictureRequest(picture), cropWidth(width), cropHeight(height) {}
  static const com::Class& type();

  std::int32_t left = 0;
  std::int32_t top = 0;
  std::int32_t cropWidth;
  std::int32_t cropHeight;
};

// Adds no fields: the handler writes the wanted size and dots over the picture's own values in the
// base. resample() therefore compares the result with the untouched PictureRequest it was copied
// from.
struct StructImportResampleOptions : Record<StructImportResampleOptions>, PictureRequest {
  explicit StructImportResampleOptions(const PictureRequest& picture) : PictureRequest(picture) {}
  static const com::Class& type();
};

const com::Class& StructImportCropOptions::type() {
  using S = StructImportCropOptions;
  // Two names may lead to one member, so a script that sets "FilterID" also changes "Filter".
  // "Width" here is the width of the picture, not of the part; the part has only "CropWidth".
  static const com::Class type(
      "StructImportCropOptions",
      {field<&S::file>("FileName"), field<&S::filter>("Filter"),
       field<&S::handlerData>("HandlerData"), field<&S::width>("ImageWidth"),
       field<&S::height>("ImageHeight"), field<&S::dpiX>("ImageDpiX"), field<&S::dpiY>("ImageDpiY"),
       field<&S::cropWidth>("CropWidth"), field<&S::cropHeight>("CropHeight"),
       field<&S::left>("CropLeft"), field<&S::top>("CropTop"),
       // Scripts know some of them by a second name.
       field<&S::filter>("FilterID"), field<&S::handlerData>("ImportOption"),
       field<&S::width>("Width"), field<&S::height>("Height"), field<&S::dpiX>("DpiX"),
       field<&S::dpiY>("DpiY")});
  return type;
}

const com::Class& StructImportResampleOptions::type() {
  using S = StructImportResampleOptions;
  // The same members as in the crop request, but width and dpiX are published as "ResampleWidth"
  // and "ResampleDpiX", because here they are the answer and not just information.
  static const com::Class type(
      "StructImportResampleOptions",
      {field<&S::file>("FileName"), field<&S::filter>("Filter"),
       field<&S::handlerData>("HandlerData"), field<&S::width>("ResampleWidth"),
       field<&S::height>("ResampleHeight"), field<&S::dpiX>("ResampleDpiX"),
       field<&S::dpiY>("ResampleDpiY"), field<&S::filter>("FilterID"),
       field<&S::handlerData>("ImportOption"), field<&S::width>("Width"),
       field<&S::height>("Height"), field<&S::dpiX>("DpiX"), field<&S::dpiY>("DpiY")});
  return type;
}

/// Calls the first method of an object of the macro's own.
void ask(IDispatch& handler, const ComPtr<IDispatch>& request) {
  // The name of the handler's method is free: members that are not methods are passed over, and
  // the first method found is called with two unnamed arguments.
  for (const com::Member& member : handler.GetTypeInfo().members()) {
    if (!member.isMethod) continue;
    VARIANT picture(request), isCancelled(false);
    // Both arguments go as pointers to local variants, so the handler can write to isCancelled.
    // Its changes to the picture are made in the request object, which the caller still holds.
    VARIANT* const given[] = {&picture, &isCancelled};
    com::CallSite(std::string(member.name), {"", ""}).call(handler, given);
    // A handler that sets the Boolean ends the whole import: the exception leaves importOptionsOf
    // before any options are returned.
    if (isCancelled.toBool()) throw com::Error(E_ABORT);
    return;
  }
  // Reached only when the object has no method at all, since the loop returns after the first one.
  throw com::Error(DISP_E_MEMBERNOTFOUND);
}

// Reads just the header through the chosen filter, so size and resolution are known without an
// import. The filter number told is that of the filter really used, which may differ from the one
// the macro named.
PictureRequest requestOf(const std::string& path, const filters::Filter& filter,
                         const StructImportOptions& wanted) {
  const auto file = InputFile::open(path);
  need(file.result());
  const auto header = filter.readHeader(*file);
  need(header.result());
  // Requests carry whole dots per inch, so a resolution of 299.7 is told as 300.
  const auto dots = [](const Resolution& resolution) {
    return std::int32_t(std::lround(resolution.perInch()));
  };
  return {path,
          filter.format().id,
          wanted.handlerData,
          header->size.width,
          header->size.height,
          dots(header->horizontal),
          dots(header->vertical)};
}

// Takes the part from the handler if there is one, otherwise from the record, and then fits it
// into the picture. The limits come from picture and not from part, so a handler that overwrites
// "ImageWidth" doesn't move them.
void crop(ImportOptions& options, const PictureRequest& picture,
          const StructImportOptions& wanted) {
  const auto part = makeCom<StructImportCropOptions>(picture);
  if (wanted.cropHandler) {
    ask(*wanted.cropHandler, part);
  } else {
    // Without a handler, a missing size is an error, as the record's crop sizes start at 0.
    if (wanted.cropWidth < 1 || wanted.cropHeight < 1)
      com::fail(E_INVALIDARG, texts::automationNothingToCrop);
    part->left = wanted.cropLeft, part->top = wanted.cropTop;
    part->cropWidth = wanted.cropWidth, part->cropHeight = wanted.cropHeight;
  }
  // Gives begin and end of one side, at least one pixel long. With whole = 100, begin -10 and
  // length 30 give 0 to 20; begin 90 and length 30 give 90 to 100; begin 150 gives 99 to 100. The
  // sum is made in 64 bits because begin and length together can exceed 32.
  const auto within = [](std::int32_t begin, std::int32_t length, std::int32_t whole) {
    const std::int32_t first = std::clamp(begin, 0, whole - 1);
    return std::pair(first, std::int32_t(std::clamp<std::int64_t>(std::int64_t(begin) + length,
                                                                  first + 1, whole)));
  };
  const auto [left, right] = within(part->left, part->cropWidth, picture.width);
  const auto [top, bottom] = within(part->top, part->cropHeight, picture.height);
  options.crop = PixelRect{left, top, right, bottom};
}

// A handler may only shrink the picture or leave it as it is; numbers in the record may also
// enlarge it. In both cases the resolution goes into the options only where it changes.
void resample(ImportOptions& options, const PictureRequest& picture,
              const StructImportOptions& wanted) {
  const auto target = makeCom<StructImportResampleOptions>(picture);
  if (wanted.resampleHandler) {
    ask(*wanted.resampleHandler, target);
    // More pixels than there are tell nothing more.
    if (target->width < 1 || target->width > picture.width) target->width = picture.width;
    if (target->height < 1 || target->height > picture.height) target->height = picture.height;
  } else {
    // Size and dots each count only as a pair: a width without a height is taken as no size.
    const bool hasSize = wanted.width > 0 && wanted.height > 0;
    const bool hasDots = wanted.dpiX > 0 && wanted.dpiY > 0;
    if (!hasSize && !hasDots) com::fail(E_INVALIDARG, texts::automationNothingToCrop);
    // Keeps the printed size: 600 pixels at 300 dots per inch become 600 * 150 / 300 = 300 at 150.
    // A picture that tells 0 dots is reckoned with 1, which avoids a division by zero.
    const auto scaled = [](std::int32_t size, std::int32_t now, std::int32_t before) {
      return std::int32_t(std::lround(double(size) * now / std::max(before, 1)));
    };
    if (hasDots) target->dpiX = wanted.dpiX, target->dpiY = wanted.dpiY;
    // When both pairs are given, the size decides the pixels and the dots are only noted as the
    // resolution.
    target->width = hasSize ? wanted.width : scaled(picture.width, wanted.dpiX, picture.dpiX);
    target->height = hasSize ? wanted.height : scaled(picture.height, wanted.dpiY, picture.dpiY);
  }
  // Scaling can round down to nothing, as 1 pixel from 300 to 72 dots gives 0.24, so one pixel is
  // the least.
  options.resample = PixelSize{std::max(target->width, 1), std::max(target->height, 1)};
  if (target->dpiX > 0 && target->dpiX != picture.dpiX)
    options.horizontal = Resolution::perInch(target->dpiX);
  if (target->dpiY > 0 && target->dpiY != picture.dpiY)
    options.vertical = Resolution::perInch(target->dpiY);
}

/// By the number that pasting has for it, too.
filters::KeptLook lookOf(std::int32_t textFormatting) {
  // Checked before the cast, so that only 0 to 2 become a TXTFormatAmt. A value that is neither
  // all nor none keeps the formats but not the fonts.
  needWithin("TextFormatting", textFormatting, 0, 2);
  const auto kept = TXTFormatAmt(textFormatting);
  return {.fonts = kept == TXTFormatAmt::all, .formats = kept != TXTFormatAmt::none};
}

filters::TableOutline outlineOf(std::int32_t tableOutline) {
  // The upper limit follows from count, which has to stay the last entry of the enumeration.
  needWithin("TableOutline", tableOutline, 0, int(filters::TableOutline::count) - 1);
  return filters::TableOutline(tableOutline);
}

}  // namespace

// The order matters: the file must open before its format is sensed, and the filter must be
// settled before a picture's header is read with it. A default number means that the macro named
// no filter.
ImportOptions importOptionsOf(const std::string& path, kvtFilter number,
                              const StructImportOptions& wanted) {
  if (path.empty()) com::fail(E_INVALIDARG, texts::automationNotOpened, {path});
  need(InputFile::open(path).result());
  const WFilterManager& all = WFilterManager::instance();
  const filters::Filter* const sensed = all.AutosenseFile(path);
  // May still be null here if no filter was named and none was sensed. The test below refuses a
  // named filter that is unknown or can't read.
  const filters::Filter* filter = number == kvtFilter() ? sensed : all.find(int(number));
  if (number != kvtFilter() && (!filter || !filter->format().canRead))
    com::fail(E_INVALIDARG, texts::automationNotReadable);
  // Some files are of another format than their names say. But nearly everything passes for text.
  const bool isSure = sensed && (!sensed->format().isText || filter->format().isText);
  // isSure also guards the pointer: if something was sensed, filter is either that or a named one
  // that passed the test above.
  if (isSure && !filter->recognises(*InputFile::open(path))) {
    filter = sensed;
    // The named number no longer fits, so the options go out with the default one, as if the macro
    // had named none.
    number = kvtFilter();
  }
  ImportOptions options{.filter = int(number),
                        .keepsLayers = wanted.keepsLayers,
                        .codePage = wanted.codePage,
                        .look = lookOf(wanted.textFormatting),
                        .tableOutline = outlineOf(wanted.tableOutline),
                        .linksPictures = wanted.linksBitmaps && wanted.mode == kvtImportMode::whole,
                        .asksForPages = false,
                        .isProjected = true};
  // With 0 the pages keep their default; a number above it selects that single picture.
  if (wanted.image > 0) options.pages = {wanted.image};
  if (wanted.extractsProfile) options.profileFile = wanted.profileFile;
  const bool isPicture = filter && filter->format().nature == filters::Format::Nature::picture;
  // Crop and resample wishes are passed over without an error for files that are no pictures, and
  // handlers are not asked then.
  if (!isPicture || wanted.mode == kvtImportMode::whole) return options;
  const PictureRequest picture = requestOf(path, *filter, wanted);
  if (wanted.mode == kvtImportMode::crop) crop(options, picture, wanted);
  if (wanted.mode == kvtImportMode::resample) resample(options, picture, wanted);
  return options;
}

// Expects options that importOptionsOf has worked out already; nothing is checked here. The
// reference to the layer keeps its object in being until finish() is called.
coVGImportFilter::coVGImportFilter(ComPtr<coVGLayer> layer, std::string path, ImportOptions options)
    : Object(type()),
      layer_(std::move(layer)),
      path_(std::move(path)),
      options_(std::move(options)) {}
coVGImportFilter::~coVGImportFilter() = default;

// The import has no life of its own in the drawing: it is usable as long as its layer is, and
// shares the layer's steps.
void coVGImportFilter::checkAlive() const {
  layer_->checkAlive();
}
std::shared_ptr<com::Steps> coVGImportFilter::steps() const {
  return layer_->steps();
}
// The file is named by path only and no handle is held from the check, so it has to be there
// still. A failed import throws from inside bringHere.
void coVGImportFilter::finish() {
  layer_->bringHere(
      [&] { need(ImportFileIntoDocument(&layer_->document(), path_, options_).result()); });
}

const com::Class& coVGImportFilter::type() {
  static const com::Class type("ImportFilter", {com::method("Finish", &coVGImportFilter::finish)});
  return type;
}

const com::Class& StructImportOptions::type() {
  using S = StructImportOptions;
  // Ties the names scripts use to the members. Bare names belong to resampling here:
  // "ResampleWidth" fills width, while "CropWidth" fills cropWidth.
  static const com::Class type("StructImportOptions",
                               {field<&S::linksBitmaps>("LinkBitmapExternally"),
                                field<&S::combinesLayers>("CombineMultilayerBitmaps"),
                                field<&S::extractsProfile>("ExtractICCProfile"),
                                field<&S::profileFile>("ICCFileName"),
                                field<&S::keepsLayers>("MaintainLayers"),
                                field<&S::usesOpiLinks>("UseOPILinks"),
                                field<&S::detectsWatermark>("DetectWatermark"),
                                field<&S::mode>("Mode"),
                                field<&S::handlerData>("HandlerData"),
                                field<&S::image>("ImageIndex"),
                                field<&S::cropHandler>("CropHandler"),
                                field<&S::resampleHandler>("ResampleHandler"),
                                field<&S::textFormatting>("TextFormatting"),
                                field<&S::tableOutline>("TableOutline"),
                                field<&S::codePage>("CodePage"),
                                field<&S::width>("ResampleWidth"),
                                field<&S::height>("ResampleHeight"),
                                field<&S::cropLeft>("CropLeft"),
                                field<&S::cropTop>("CropTop"),
                                field<&S::cropWidth>("CropWidth"),
                                field<&S::cropHeight>("CropHeight"),
                                field<&S::dpiX>("ResampleDpiX"),
                                field<&S::dpiY>("ResampleDpiY")});
  return type;
}
