// The text of macros, which count in UTF-16 units.
#pragma once

#include <string>
#include <string_view>

#include "com/Shared.h"

/// Copies share the text until one is changed.
class BSTR {
 public:
  using Shared = com::Shared<std::u16string>;

  BSTR() = default;
  BSTR(std::u16string text) {
    if (!text.empty()) shared_ = Shared(std::move(text));
  }
  BSTR(std::u16string_view text) : BSTR(std::u16string(text)) {}
  BSTR(const char16_t* text) : BSTR(std::u16string(text)) {}

  /// A text that is there, but has no letters.
  static BSTR blank() { return BSTR(Shared(std::u16string())); }

  /// Copies have the same, and a text that is not there has none.
  const void* identity() const { return shared_.get(); }
  std::u16string_view view() const {
    const std::u16string* text = shared_.get();
    return text ? std::u16string_view(*text) : std::u16string_view();
  }
  operator std::u16string_view() const { return view(); }
  std::size_t size() const { return view().size(); }
  bool empty() const { return view().empty(); }

  /// For a change that no other copy sees.
  std::u16string& own() { return shared_.own(); }

  friend bool operator==(const BSTR& a, const BSTR& b) { return a.view() == b.view(); }

 private:
  friend class VARIANT;
  explicit BSTR(Shared shared) : shared_(std::move(shared)) {}

  Shared shared_;
};
