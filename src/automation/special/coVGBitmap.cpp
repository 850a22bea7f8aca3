#include "module/automation/special/coVGBitmap.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
#include "com/WrittenValues.h"
#include "document/CutOff.h"
#include "document/PictureLinks.h"
#include "document/operations/BitmapEffects.h"
#include "document/operations/Bitmaps.h"
#include "filters/LinkedPictures.h"
#include "filters/WFilterManager.h"
#include "geometry/Bounds.h"
#include "module/app/WVGApp.h"
#include "module/automation/ExportOptions.h"
#include "module/automation/curves/coVGCurve.h"
#include "module/automation/special/coVGDuotone.h"
#include "module/docview/WVGDoc.h"
#include "module/links/LinkedObjects.h"
#include "names/texts/macro-text.h"
#include "names/texts/macros.h"
#include "raster/effects/Catalogue.h"

using raster::Kind;

coVGBitmap::coVGBitmap(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
    : ShapePart(type(), std::move(drawing), node, [](const document::Node& each) {
        return each.pathType == document::PathType::bitmap && each.details && each.details->image;
      }) {}

namespace {

/// By its own name, or by that of its command.
const raster::effects::Effect* effectCalled(const std::string& name) {
  const auto& all = raster::effects::catalogue();
  const auto isMeant = [&](const raster::effects::Effect& each) {
    return each.name == name || loadString("effect." + std::string(each.name)) == name;
  };
  const auto found = std::ranges::find_if(all, isMeant);
  return found == all.end() ? nullptr : &*found;
}

/// Says which of the values an effect cannot take.
void needValues(const raster::effects::Effect& effect, std::string_view given) {
  for (const auto& [name, parameter, numbers] : raster::effects::valuesIn(given, effect)) {
    if (!parameter) {
      std::string all;
      for (const auto& each : effect.parameters)
        all += (all.empty() ? "" : ", ") + std::string(each.name);
      com::fail(E_INVALIDARG, texts::automationNoParameter, {effect.name, name, all});
    }
    if (numbers.empty()) com::fail(E_INVALIDARG, texts::automationNoNumber, {name});
    for (const int number : numbers) needWithin(name, number, parameter->least, parameter->most);
  }
}

}  // namespace

const raster::Image& coVGBitmap::image() const {
  return *data().details->image;
}
int coVGBitmap::resolutionX() const {
  return int(
      std::lround(width() * double(unitsPerInch) / std::max(document::sizeOfImage(data()).x, 1.0)));
}
int coVGBitmap::resolutionY() const {
  return int(std::lround(height() * double(unitsPerInch) /
                         std::max(document::sizeOfImage(data()).y, 1.0)));
}

kvtImageType coVGBitmap::mode() const {
  switch (image().kind()) {
    case Kind::blackWhite:
      return kvtImageType::blackAndWhite;
    case Kind::grey:
    case Kind::grey16:
    case Kind::mask:
      return kvtImageType::grey;
    case Kind::palette:
      return image().isDuotone() ? kvtImageType::duotone : kvtImageType::palette;
    case Kind::cmyk:
    case Kind::deviceN:
      return kvtImageType::cmyk;
    case Kind::lab:
      return kvtImageType::lab;
    case Kind::rgb:
    case Kind::rgb16:
      break;
  }
  return kvtImageType::rgb;
}

// ---- The file that it follows

bool coVGBitmap::isLinked() const {
  return document::isLinkedPicture(data());
}
bool coVGBitmap::isEps() const {
  const filters::Filter* const filter = WFilterManager::instance().ofName(linkedFile());
  return filter && filter->format().id == filters::epsId;
}
document::PictureLink coVGBitmap::link() const {
  const auto link = document::pictureLinkOf(data());
  if (!link) com::fail(E_FAIL, texts::automationNotFollowing);
  return *link;
}
std::string coVGBitmap::linkedFile() const {
  return isLinked() ? link().file : std::string();
}
void coVGBitmap::linkTo(const std::string& file) const {
  if (file.empty()) throw com::Error(E_INVALIDARG);
  (void)link();
  need(doAndWait(links::linkTo(document(), node(), file)));
}
com::Date coVGBitmap::linkedFileDate() const {
  constexpr std::int64_t second = 1'000'000'000;
  return com::localDate(link().written / second);
}
void coVGBitmap::updateLink() const {
  (void)link();
  need(doAndWait(links::updateLinks(document(), {node()})));
}
void coVGBitmap::resolveLink() const {
  if (filters::presentLink(link())) return updateLink();
  const auto found = links::askForFile(document(), node());
  if (!found) throw com::Error(E_ABORT);
  need(doAndWait(*found));
}

// ---- Other colours

void coVGBitmap::convert(raster::ColourMode mode) const {
  need(LogBmpConvFx(
      subject(), {.mode = std::move(mode), .colours = g_pVGApp->GetAppColorInfo().conversion()}));
}

// ---- Other pixels

void coVGBitmap::resample(int width, int height, bool isSmooth) const {
  if (width < 0 || height < 0 || (width == 0 && height == 0)) throw com::Error(E_INVALIDARG);
  const auto other = [](int given, int own, int across) {
    return inRange(std::max<std::int64_t>(std::int64_t(given) * own / across, 1));
  };
  const PixelSize size{width > 0 ? width : other(height, this->width(), this->height()),
                       height > 0 ? height : other(width, this->height(), this->width())};
  need(LogBitmapResample(
      subject(),
      {.size = size, .scaling = isSmooth ? raster::Scaling::smooth : raster::Scaling::nearest}));
}
void coVGBitmap::inflate(int width, int height) const {
  constexpr int most = 1 << 20;
  needWithin("Width", width, 1, most);
  needWithin("Height", height, 1, most);
  need(LogBitmapInflate(subject(), {{width, height}}));
}
void coVGBitmap::applyEffect(const std::string& name, const std::string& parameters) const {
  if (name.empty()) throw com::Error(E_INVALIDARG);
  const raster::effects::Effect* const known = effectCalled(name);
  if (known) needValues(*known, parameters);
  const std::string own = known ? std::string(known->name) : name;
  need(LogBmpFx(subject(), {.effect = own + " " + parameters,
                            .title = name,
                            .colours = g_pVGApp->GetAppColorInfo().conversion()}));
}

ComPtr<coVGExportFilter> coVGBitmap::saveAs(const std::string& file, kvtFilter filter,
                                            int compression) const {
  raster::ImagePtr whole = data().details->image;
  if (const auto link = document::pictureLinkOf(data())) {
    Progress progress;
    auto read = filters::readLinked(*link, progress);
    need(read.result());
    whole = *std::move(read);
  }
  // As large as it is on the page, for who places it again.
  const auto perInch = [](int pixels, double length) {
    return Resolution::perInch(pixels * double(unitsPerInch) / std::max(length, 1.0));
  };
  const RealPoint size = document::sizeOfImage(data());
  raster::Properties properties = whole->properties();
  properties.horizontal = perInch(width(), size.x);
  properties.vertical = perInch(height(), size.y);
  const auto seen = document::cutOut(data(), whole->with(std::move(properties)),
                                     *g_pVGApp->GetAppColorInfo().conversion());
  need(seen.result());
  const auto options = makeCom<StructExportOptions>();
  options->width = (*seen)->width();
  options->height = (*seen)->height();
  options->compression = kvtCompressionType(compression);
  auto begun = beginExport(document(), file, filter, {.objects = {data().id}}, *options, nullptr);
  begun->write(*seen);
  return begun;
}

// ---- What is seen of it

bool coVGBitmap::canCrop() const {
  return document::canBeCropped(data());
}
void coVGBitmap::crop() const {
  // The pixels of one that follows a file cannot be changed, and the user hears of it.
  if (canCrop() || !hasOwnPixels(data())) need(LogBitmapCrop(subject()));
}
ComPtr<coVGCurve> coVGBitmap::cropEnvelope() const {
  return makeCom<coVGCurve>(drawing(), node(), coVGCurve::Source::crop);
}
ComPtr<coVGCurve> coVGBitmap::frame() const {
  return makeCom<coVGCurve>(drawing(), node(), coVGCurve::Source::frame);
}
bool coVGBitmap::isCropped() const {
  const std::vector<Point> points = cropEnvelope()->path()->own().points;
  if (points == frame()->path()->own().points) return false;
  // A rectangle through the outermost pixels still shows them all.
  const Rect box = geometry::bounds(cropEnvelope()->path()->own());
  const auto isCorner = [&](Point at) {
    return (at.x == box.left || at.x == box.right) && (at.y == box.top || at.y == box.bottom);
  };
  return !std::ranges::all_of(points, isCorner) || !hasOwnPixels(data()) || canCrop();
}
void coVGBitmap::resetCrop() const {
  if (isCropped()) cropEnvelope()->keep(frame()->path()->own());
}

// ---- Names

const com::Class& coVGBitmap::type() {
  using B = coVGBitmap;
  using com::method;
  using com::property;
  static const com::Class type(
      "Bitmap",
      {property("SizeWidth", &B::width),
       property("SizeHeight", &B::height),
       property("ResolutionX", &B::resolutionX),
       property("ResolutionY", &B::resolutionY),
       property("Mode", &B::mode),
       property("Masked", &B::isMasked),
       property("ExternallyLinked", &B::isLinked),
       property("Embedded", &B::isEmbedded),
       property("OPI", &B::isNever),
       property("EPS", &B::isEps),
       property("RecordFlag16", &B::isNever),
       property("LinkFileName", &B::linkedFile, &B::linkTo),
       property("LinkFileDate", &B::linkedFileDate),
       method("UpdateLink", &B::updateLink),
       method("ResolveLink", &B::resolveLink),
       method("ConvertTo", &B::convertTo, "Mode"),
       method("ConvertToPaletted", &B::convertToPaletted,
              "PaletteType=3, DitherType=0, DitherIntensity=100, Smoothing=0, NumColors=256, "
              "ColorSensitive=False, TargetColor=16777215, Importance=500, Lightness=300, "
              "ToleranceA=300, ToleranceB=100, Palette=0"),
       method("ConvertToPaletted2", &B::convertWith, "Options=Nothing"),
       method("ConvertToBW", &B::convertToBlackAndWhite,
              "RenderType=0, Intensity=100, Threshold=128, Halftone=0, HalftoneAngle=45, "
              "HalftoneSize=0"),
       property("Duotone", &B::duotone),
       method("ConvertToDuotone", &B::convertToDuotone, "Duotone"),
       method("Resample", &B::resample, "Width, Height=0, AntiAlias=True"),
       method("Inflate", &B::inflate, "Width, Height"),
       method("ApplyBitmapEffect", &B::applyEffect, "EffectName, Params"),
       method("SaveAs", &B::saveAs, "FileName, Filter=0, Compression=0"),
       property("CanCrop", &B::canCrop),
       method("Crop", &B::crop),
       property("Cropped", &B::isCropped),
       method("ResetCropEnvelope", &B::resetCrop),
       property("CropEnvelope", &B::cropEnvelope),
       property("SizeRectCurve", &B::frame)});
  return type;
}
