// Operations that change what a bitmap shows.
#pragma once

#include <functional>
#include <map>

#include "base/Threads.h"
#include "colour/Conversion.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/operations/BitmapPixels.h"

namespace document::operations {

using PixelsOfBitmaps = std::map<NodeId, NewPixels>;

/// How work is run that may take long: as it is, unless the program lets the user see and stop it.
/// The work touches nothing that belongs to one thread.
using LongWork =
    std::function<Result(const std::string& title, const std::function<Result(Progress&)>& work)>;
void setLongWork(LongWork run);
Result runLongWork(const std::string& title, const std::function<Result(Progress&)>& work);

}  // namespace document::operations

struct IDrawBitmapEffectData {
  static constexpr IID iid = "{42236440-3306-11D4-B6B2-00D0B72C7854}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::bitmapEffect};
  /// With its parameters, as in "GammaEffect Gamma_Level=120": see raster/effects/Catalogue.h.
  /// Several, with ';' between them, work one after the other. Components may know more.
  std::string effect{};
  /// As users know it.
  std::string title{};
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  /// What becomes of bitmaps, where that is known already. It isn't kept for a repetition.
  document::operations::PixelsOfBitmaps made{};
};

struct IDrawBitmapInflateData {
  static constexpr IID iid = "{FB1BC682-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::resizeCanvas};
  /// Of all pixels afterwards. Where it is smaller than before, the edges go.
  PixelSize size{};
};

/// Some effects change the colours of drawn objects too: see raster::effects::isForColours().
Result LogBmpFx(const document::Subject& bitmaps, IDrawBitmapEffectData data);
/// Puts clear room around a bitmap, for effects that need it, or takes its edges away.
Result LogBitmapInflate(const document::Subject& bitmaps, IDrawBitmapInflateData data);

namespace raster::effects {
class Settings;
struct Run;
}  // namespace raster::effects
namespace document::operations {

/// A picture after an effect. With `makesRoom` it grows by what a blur spreads beyond its edges,
/// with `keepsHidden` colours that a mask hides can come back: a preview has no use for that.
Outcome<NewPixels> withEffect(const raster::Image& image, const raster::effects::Settings& settings,
                              bool makesRoom, const raster::effects::Run& run,
                              bool keepsHidden = false);

/// Effects that aren't in the catalogue, by the text that would name one of it. They fail for a
/// name that nobody knows.
using OtherEffects =
    std::function<Outcome<NewPixels>(const std::string& effect, const raster::Image& image)>;
void setOtherEffects(OtherEffects effects);

Result applyBitmapEffect(Work& work, IDrawBitmapEffectData& data);
Result inflateBitmaps(Work& work, IDrawBitmapInflateData& data);

}  // namespace document::operations
