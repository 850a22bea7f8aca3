// Filters that plug-ins bring, as commands and as an operation.
#pragma once

#include "colour/Conversion.h"
#include "com/Guid.h"
#include "document/Operation.h"
#include "module/bitmaps/EffectTargets.h"

struct IDrawBitmapPluginData {
  static constexpr IID iid = "{A663AA44-693C-11D4-B6C1-00D0B72C7854}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::bitmapFilter};
  /// As users know it, and the file that it comes from: two may have the same name.
  std::string filter{};
  std::string library{};
  /// What the user has chosen, as the filter keeps it.
  std::string parameters{};
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
};

Result LogBmpPlugins(const document::Subject& bitmaps, IDrawBitmapPluginData data);
