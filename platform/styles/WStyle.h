// A named set of attributes that objects and text take over.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "fills/WFillHandle.h"
#include "fills/WOutlineHandle.h"
#include "styles/StyleFlags.h"
#include "text/Attributes.h"

namespace styles {

/// The numbers stand in files and macros.
enum class Kind : std::uint8_t { artisticText = 0, paragraphText = 1, graphic = 2 };
constexpr int kinds = 3;

}  // namespace styles

/// Never changes: a list with a changed style holds a new one. What a style does not set itself it
/// takes from the style that it is based on.
class WStyle {
 public:
  struct Parts {
    styles::Kind kind = styles::Kind::graphic;
    std::string name;
    /// Sets what the style carries itself. Of graphic styles only fill and outline count.
    TXT_Attributes own;
    /// '0' to '9', or 0.
    char hotKey = 0;
    /// What a newer version of the program has stored in it.
    std::string unknown;
  };

  /// Without a base the style carries everything: only default styles are made so.
  explicit WStyle(Parts parts, std::shared_ptr<const WStyle> base = nullptr);

  const Parts& parts() const { return parts_; }
  styles::Kind kind() const { return parts_.kind; }
  const std::string& GetName() const { return parts_.name; }
  char hotKey() const { return parts_.hotKey; }
  /// Every document has one of each kind. It is neither deleted nor renamed.
  bool IsDefault() const { return !base_; }
  const std::shared_ptr<const WStyle>& base() const { return base_; }

  STYLEFLAGS flags() const { return STYLEFLAGS::of(parts_.own.set); }
  /// Everything, with what comes from the styles below. Of a graphic style, fill and outline are
  /// set only where a named style sets them: objects keep the other one.
  const TXT_Attributes& GetProperties() const { return all_; }
  WFillHandle fill() const { return all_.character.fill; }
  WOutlineHandle outline() const { return all_.character.outline; }

  friend bool operator==(const WStyle& a, const WStyle& b);

 private:
  Parts parts_;
  std::shared_ptr<const WStyle> base_;
  TXT_Attributes all_;
};

using WStylePtr = std::shared_ptr<const WStyle>;
