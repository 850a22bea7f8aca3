// How an operation that macros can call says that it failed: it throws, and the macro can catch.
#pragma once

#include <exception>
#include <initializer_list>
#include <string>
#include <string_view>

#include "base/TextId.h"
#include "com/Unknown.h"

constexpr HRESULT DISP_E_MEMBERNOTFOUND = static_cast<HRESULT>(0x80020003);
constexpr HRESULT DISP_E_PARAMNOTFOUND = static_cast<HRESULT>(0x80020004);
constexpr HRESULT DISP_E_TYPEMISMATCH = static_cast<HRESULT>(0x80020005);
constexpr HRESULT DISP_E_UNKNOWNNAME = static_cast<HRESULT>(0x80020006);
constexpr HRESULT DISP_E_EXCEPTION = static_cast<HRESULT>(0x80020009);
constexpr HRESULT DISP_E_OVERFLOW = static_cast<HRESULT>(0x8002000A);
constexpr HRESULT DISP_E_BADINDEX = static_cast<HRESULT>(0x8002000B);
constexpr HRESULT DISP_E_BADPARAMCOUNT = static_cast<HRESULT>(0x8002000E);

namespace com {

/// The errors that the macro language numbers itself have this form: error 11 is 0x800A000B.
constexpr HRESULT basicError(int number) {
  return static_cast<HRESULT>(0x800A0000 | static_cast<std::uint32_t>(number));
}

struct Error : std::exception {
  explicit Error(HRESULT code, std::string text = {}, std::string source = {}, int helpContext = 0)
      : code(code), text(std::move(text)), source(std::move(source)), helpContext(helpContext) {}

  const char* what() const noexcept override { return text.c_str(); }

  HRESULT code;
  std::string text;  // empty: the usual one of the code
  std::string source;
  int helpContext;
};

/// Throws an Error with a text from the resources, its places filled with words.
[[noreturn]] void fail(HRESULT code, TextId message,
                       std::initializer_list<std::string_view> words = {});
[[noreturn]] void fail(HRESULT code);

}  // namespace com
