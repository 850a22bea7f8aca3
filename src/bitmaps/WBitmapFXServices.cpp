/*
 * Connects bitmap effects of a component with the drawing, in two ways. Effects run by name go
 * through withEffectOfComponent(), which install() registers with the document operations. A
 * component that works by itself calls the services instead: Initialize() picks the selected
 * bitmap, GetImages() hands over its samples, and PreviewEffect() or ApplyEffect() brings a result
 * back through changeTo(). Both ways use handedOver() and takenOver() to translate between raster
 * images and the component's flat samples. The handle bitmap_ is what the calls share, so
 * Initialize() has to come first.
 */
#include "module/bitmaps/WBitmapFXServices.h"

#include <cerrno>

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "com/PluginLibrary.h"
#include "document/KeyFrames.h"
#include "document/PictureLinks.h"
#include "document/PixelAt.h"
#include "document/Reach.h"
#include "filters/ForeignPicture.h"
#include "module/app/IDrawComponentManager.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/FormatTypes.h"
#include "names/texts/bitmap-effects.h"
#include "names/texts/operations.h"
#include "plugins/PixelExchange.h"
#include "raster/Convert.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace {

using document::operations::NewPixels;
using raster::Kind;

std::shared_ptr<const colour::Conversion> conversion() {
  return g_pVGApp->GetAppColorInfo().conversion();
}

// Null without a manager or an effect component, which callers have to check before use.
IBitmapEffects* effectsOfComponent() {
  const IDrawComponentManager* const manager = GetAppComponentManager();
  INubixCmn_Component* const component = manager ? manager->FindEffectComponent() : nullptr;
  return component ? interfaceOf<IBitmapEffects>(*component) : nullptr;
}

/// All of them, as they lie in the samples.
std::optional<PluginPixels> pixelsOf(const WBitmapFXObject& bitmap) {
  if (bitmap.planes < 1) return {};
  PluginPixels pixels{.area = {0, 0, bitmap.width, bitmap.height}};
  // Planes count from 0 and transparency comes after the colours: three colour planes end at 2, or
  // at 3 with transparency.
  pixels.lastPlane = bitmap.planes - (bitmap.hasTransparency ? 0 : 1);
  const auto bytes = plugins::layOut(pixels, 8);
  // The samples may come from a component, so their number is compared with what the sizes require
  // before anything is read or written through the pointer.
  if (!bytes || *bytes != bitmap.samples.size()) return {};
  // The constness is cast away because PluginPixels serves both directions. takenOver() just reads
  // through it; handedOver() writes, but to a bitmap of its own that is not const.
  pixels.data = const_cast<std::uint8_t*>(bitmap.samples.data());
  return pixels;
}

Outcome<WBitmapFXObject> handedOver(const raster::Image& image) {
  const Kind kind = image.kind();
  const bool isGrey = kind == Kind::grey || kind == Kind::grey16 || kind == Kind::blackWhite;
  // Components get one of three kinds. 16-bit grey and black and white become plain grey, and what
  // is neither grey nor CMYK becomes RGB.
  const Kind known = isGrey ? Kind::grey : kind == Kind::cmyk ? Kind::cmyk : Kind::rgb;
  const auto plain = raster::converted(image, known, *conversion());
  if (!plain) return plain.result();
  const raster::Properties& properties = image.properties();
  WBitmapFXObject bitmap{.width = image.width(),
                         .height = image.height(),
                         .planes = (*plain)->planes(),
                         .hasTransparency = (*plain)->alpha() != nullptr,
                         .horizontalResolution = properties.horizontal.perInch(),
                         .verticalResolution = properties.vertical.perInch()};
  const auto planes = std::size_t(bitmap.planes + bitmap.hasTransparency);
  bitmap.samples.resize(std::size_t(bitmap.width) * std::size_t(bitmap.height) * planes);
  // Needs the samples at their full size already, since pixelsOf() gives nothing for a size that
  // does not fit.
  plugins::copyOut(plugins::Rows::of(**plain), *pixelsOf(bitmap));
  return bitmap;
}

Result failed(const std::string& effect) {
  return Result::failure(filled(loadString(texts::pluginFailed), {effect}));
}

Outcome<NewPixels> takenOver(const WBitmapFXObject& made, const raster::Image& old,
                             const std::string& effect) {
  const auto pixels = pixelsOf(made);
  // Any other number of planes falls to RGB here and is turned down by the comparison below: 2
  // planes do not match the 3 of an RGB image.
  const Kind kind = made.planes == 1 ? Kind::grey : made.planes == 4 ? Kind::cmyk : Kind::rgb;
  auto image = raster::Builder::make(kind, {made.width, made.height});
  if (!image) return image.result();
  if (!pixels || image->planes() != made.planes) return failed(effect);
  std::optional<raster::Builder> alpha;
  if (made.hasTransparency) {
    auto mask = raster::Builder::make(Kind::mask, image->size());
    if (!mask) return mask.result();
    // Colours that are hidden can come back: see document/ColourMasks.h.
    if (old.alpha() && old.size() == image->size()) mask->properties = old.alpha()->properties();
    alpha = *std::move(mask);
  }
  plugins::copyIn(*pixels, plugins::Rows::of(*image, alpha ? &*alpha : nullptr));
  // Finishing the mask has to wait until copyIn() has filled it.
  if (alpha) image->properties.alpha = alpha->finish();
  // Unless both resolutions are positive, the new image keeps those its builder began with.
  if (made.horizontalResolution > 0 && made.verticalResolution > 0) {
    image->properties.horizontal = Resolution::perInch(made.horizontalResolution);
    image->properties.vertical = Resolution::perInch(made.verticalResolution);
  }
  // The origin may be negative when an effect has let the picture grow. 100 by 100 pixels with 10
  // more on each side come back as 120 by 120 at -10, -10 and so cover -10, -10 to 110, 110.
  const auto [left, top] = made.origin;
  return NewPixels{image->finish(),
                   {0, 0, made.width, made.height},
                   {left, top, left + made.width, top + made.height}};
}

Outcome<NewPixels> withEffectOfComponent(const std::string& effect, const raster::Image& image) {
  IBitmapEffects* const effects = effectsOfComponent();
  if (!effects) return Result::failure(texts::operationUnknownEffect);
  auto bitmap = handedOver(image);
  if (!bitmap) return bitmap.result();
  const HRESULT done = com::callPlugin([&] { return effects->RunEffect(effect, *bitmap); });
  // Has to be asked separately, as S_FALSE is a success code that FAILED() lets through.
  if (done == S_FALSE) return Result::failure(texts::operationUnknownEffect);
  // Messages name the effect without its parameters: "blur 5" becomes "blur". Without a space the
  // whole text is taken, as find() then gives npos.
  const std::string name = effect.substr(0, effect.find(' '));
  return FAILED(done) ? failed(name) : takenOver(*bitmap, image, name);
}

/// Also in a group; none where something is selected that effects can't change.
WNodeHandle firstBitmap(const WVGDoc& drawing) {
  WNodeHandle first;
  for (const document::NodeId id :
       objectsMeant(drawing.version(), document::selectedNow(drawing), document::toChange)) {
    const document::Node& node = *drawing.version().find(id);
    if (!hasOwnPixels(node) || node.details->image->kind() == Kind::deviceN) return {};
    // The loop goes on after the first bitmap, because a later object can still rule out the whole
    // selection.
    if (!first) first = drawing.handle(id);
  }
  return first;
}

HRESULT answer(const Result& result) {
  if (result) return S_OK;
  // Whoever has cancelled needs no message, so this is told apart from a failure before report().
  if (result.isCancelled()) return S_FALSE;
  tools::report(result);
  return E_FAIL;
}

}  // namespace

void WBitmapFXServices::install() {
  document::operations::setOtherEffects(&withEffectOfComponent);
  onMoment(Moment::started, [] {
    // Static because the component is handed a reference, which must stay valid after this
    // function has returned.
    static WBitmapFXServices services;
    if (IBitmapEffects* const effects = effectsOfComponent()) effects->UseServices(services);
  });
}

WVGDoc* WBitmapFXServices::drawing() const {
  return bitmap_ ? static_cast<WVGDoc*>(bitmap_.GetDocument()) : nullptr;
}

const document::Node* WBitmapFXServices::bitmap() const {
  return bitmap_ ? drawing()->version().find(bitmap_.GetStaticID()) : nullptr;
}

// Chooses the bitmap for the calls that follow. The handle stays until the next call, even if the
// selection changes meanwhile; S_FALSE means that there is nothing to work on.
HRESULT WBitmapFXServices::Initialize() {
  const WVGDoc* const drawing = GetActiveVGDocIfIdle();
  bitmap_ = drawing ? firstBitmap(*drawing) : WNodeHandle();
  return bitmap_ ? S_OK : S_FALSE;
}

HRESULT WBitmapFXServices::GetImages(WBitmapFXObject& bitmap) {
  const document::Node* const node = this->bitmap();
  if (!node) return E_FAIL;
  auto found = handedOver(*document::inDotColours(*node, *conversion()));
  // The caller's bitmap is replaced on success alone and otherwise keeps its content.
  if (found) bitmap = *std::move(found);
  return answer(found.result());
}

std::optional<IDrawBitmapEffectData> WBitmapFXServices::changeTo(
    const WBitmapFXObject& result) const {
  IBitmapEffects* const effects = effectsOfComponent();
  if (!effects || !bitmap_) return {};
  IDrawBitmapEffectData data{.colours = conversion()};
  effects->GetCurrentEffect(data.title, data.effect);
  const auto pixels = takenOver(result, *bitmap()->details->image, data.title);
  // A failure has been shown to the user by answer() at this point, so callers just return E_FAIL
  // without another message.
  if (answer(pixels.result()) != S_OK) return {};
  data.made.emplace(bitmap_.GetStaticID(), *pixels);
  return data;
}

HRESULT WBitmapFXServices::PreviewEffect(const WBitmapFXObject& result) {
  // The former preview goes first, so that none is left standing when the new result can't be
  // used.
  EndPreview();
  const auto data = changeTo(result);
  if (!data) return E_FAIL;
  preview_.emplace(*drawing()).show([&](WVGDoc& shown) { (void)LogBmpFx(shown, *data); });
  return S_OK;
}

HRESULT WBitmapFXServices::EndPreview() {
  preview_.reset();
  return S_OK;
}

HRESULT WBitmapFXServices::ApplyEffect(const WBitmapFXObject& result) {
  // The preview has to be gone before the change is made to the drawing itself.
  EndPreview();
  auto data = changeTo(result);
  return data ? answer(LogBmpFx(*drawing(), *std::move(data))) : E_FAIL;
}

HRESULT WBitmapFXServices::ImageToDevice(PixelPoint& place) {
  const document::Node* const node = bitmap();
  const WVGView* const view = GetActiveVGView();
  if (!node || !view) return E_FAIL;
  const RealPoint pixel{double(place.x), double(place.y)};
  place = view->zoom().toPixels(rounded(document::onPage(*node, pixel)));
  return S_OK;
}

HRESULT WBitmapFXServices::DeviceToImage(PixelPoint& place) {
  const document::Node* const node = bitmap();
  const WVGView* const view = GetActiveVGView();
  const auto pixel =
      node && view ? document::inPixels(*node, view->zoom().toDrawing(place)) : std::nullopt;
  if (!pixel) return E_FAIL;
  // Rounds down rather than towards zero: -0.5 is outside and becomes -1, where a plain conversion
  // would give pixel 0 inside the picture.
  place = {int(std::floor(pixel->x)), int(std::floor(pixel->y))};
  return S_OK;
}

HRESULT WBitmapFXServices::GetColorAtPoint(PixelPoint place, std::array<std::uint8_t, 3>& colour) {
  const WVGView* const view = GetActiveVGView();
  const Point onPage = view ? view->zoom().toDrawing(place) : Point();
  // Looks at whatever object lies under the point, not just at the bitmap of Initialize(). If none
  // is there or it shows no colour, the result is S_FALSE and the given colour stays as it was.
  const document::Node* const node = view ? tools::objectAt(*view, onPage) : nullptr;
  const auto pixel = node ? document::colourSeenAt(*node, onPage, *conversion()) : std::nullopt;
  if (!pixel) return S_FALSE;
  const colour::Rgb rgb = conversion()->rgb(*pixel);
  colour = {rgb.red, rgb.green, rgb.blue};
  return S_OK;
}

HRESULT WBitmapFXServices::ImportImageFile(const char* path, WBitmapFXObject& image) {
  const auto file = InputFile::open(path);
  if (!file) return answer(file.result());
  // Reading can be stopped by the user; a cancelled result then becomes S_FALSE in answer().
  const auto read = answerStoppable<Outcome<raster::ImagePtr>>(
      path, [&](Progress& progress) { return filters::readPicture(*file, progress); });
  if (!read) return answer(read.result());
  auto found = handedOver(**read);
  if (found) image = *std::move(found);
  return answer(found.result());
}

HRESULT WBitmapFXServices::ImportImageWithDialog(const char* title, WBitmapFXObject& image) {
  CFileDialog dialog(CFileDialog::For::opening);
  dialog.title = title;
  dialog.types = readableTypes([](const filters::Format& format) {
    return format.nature == filters::Format::Nature::picture;
  });
  return dialog.DoModal() == IDOK ? ImportImageFile(dialog.GetPathName().c_str(), image) : S_FALSE;
}

bool WBitmapFXServices::GetAutoInflateBitmaps() {
  WVGDoc* const document = drawing();
  // Without a bitmap there is no drawing to ask for its preferences, and the answer is no.
  return document && document->GetDocPrefs()->GetAutoInflateBitmapsForEffects();
}
