/*
 * Converts between UTF-8 and the encoding of a dictionary with an ICU converter, by way of UTF-16;
 * without a converter the bytes stay as they are, and toUtf8 only checks them.
 */
#include "spelling/Encoding.h"

#include <unicode/ucnv.h>

#include "base/Text.h"

namespace spelling {

Encoding::Encoding(std::string name) {
  constexpr std::string_view maker = "microsoft-";
  // "microsoft-cp1251" becomes "cp1251".
  if (startsWithIgnoringCase(name, maker)) name.erase(0, maker.size());
  if (equalsIgnoringCase(name, "UTF-8")) return;
  UErrorCode status = U_ZERO_ERROR;
  converter_ = ucnv_open(name.c_str(), &status);
  if (!converter_) return;
  // By default ICU writes a substitute for a character that the encoding lacks; fromUtf8 would
  // then answer another word instead of nothing.
  ucnv_setFromUCallBack(converter_, UCNV_FROM_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &status);
}

Encoding::~Encoding() {
  if (converter_) ucnv_close(converter_);
}

std::optional<std::string> Encoding::fromUtf8(std::string_view text) const {
  if (!converter_) return std::string(text);
  const std::u16string units = toUtf16(text);
  std::string bytes(UCNV_GET_MAX_BYTES_FOR_STRING(units.size(), ucnv_getMaxCharSize(converter_)),
                    '\0');
  UErrorCode status = U_ZERO_ERROR;
  const int length = ucnv_fromUChars(converter_, bytes.data(), int(bytes.size()), units.data(),
                                     int(units.size()), &status);
  if (U_FAILURE(status)) return std::nullopt;
  bytes.resize(std::size_t(length));
  return bytes;
}

std::string Encoding::toUtf8(std::string_view bytes) const {
  if (!converter_) return isUtf8(bytes) ? std::string(bytes) : "";
  // Room for a surrogate pair from each byte, and for the closing zero.
  std::u16string units(bytes.size() * 2 + 1, u'\0');
  UErrorCode status = U_ZERO_ERROR;
  const int length = ucnv_toUChars(converter_, units.data(), int(units.size()), bytes.data(),
                                   int(bytes.size()), &status);
  if (U_FAILURE(status)) return {};
  units.resize(std::size_t(length));
  return ::toUtf8(units);
}

}  // namespace spelling
