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
  /// `own` sets what the style carries itself; of graphic styles only fill and outline count.
  /// Without a base the style carries everything: only default styles are made so.
  WStyle(styles::Kind kind, std::string name, TXT_Attributes own,
         std::shared_ptr<const WStyle> base = nullptr, char hotKey = 0);

  styles::Kind kind() const { return kind_; }
  const std::string& GetName() const { return name_; }
  /// Every document has one of each kind. It is neither deleted nor renamed.
  bool IsDefault() const { return !base_; }
  /// '0' to '9', or 0.
  char hotKey() const { return hotKey_; }
  const std::shared_ptr<const WStyle>& base() const { return base_; }

  /// What the style carries itself.
  const TXT_Attributes& own() const { return own_; }
  STYLEFLAGS flags() const { return STYLEFLAGS::of(own_.set); }
  /// Everything, with what comes from the styles below.
  const TXT_Attributes& GetProperties() const { return all_; }
  WFillHandle fill() const { return all_.character.fill; }
  WOutlineHandle outline() const { return all_.character.outline; }

  /// An object or a text that looks so departs from the style.
  bool isOverriddenBy(const TXT_Attributes& attributes) const;

  friend bool operator==(const WStyle& a, const WStyle& b);

 private:
  styles::Kind kind_;
  char hotKey_;
  std::string name_;
  std::shared_ptr<const WStyle> base_;
  TXT_Attributes own_;
  TXT_Attributes all_;
};

using WStylePtr = std::shared_ptr<const WStyle>;
