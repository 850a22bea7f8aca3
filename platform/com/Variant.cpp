#include "com/Variant.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <optional>

#include "base/Text.h"
#include "com/Dispatch.h"

namespace {

using com::Error;

constexpr std::size_t mostElements = 100'000'000;
constexpr double secondsOfDay = 86400;
constexpr std::chrono::sys_days firstDay = std::chrono::year(1899) / 12 / 30;

/// Numbers are written the same in every country, so that a macro does the same on every machine.
std::string written(double number, int digits) {
  char text[64];
  const auto end =
      std::to_chars(text, std::end(text), number, std::chars_format::general, digits).ptr;
  return toUpper(std::string_view(text, end));
}

std::optional<double> numberIn(std::string_view text) {
  text = trimmed(text);
  int base = 10;
  if (startsWithIgnoringCase(text, "&H")) base = 16;
  if (startsWithIgnoringCase(text, "&O")) base = 8;
  if (base != 10) text.remove_prefix(2);
  if (text.starts_with('+')) text.remove_prefix(1);
  const char* const end = text.data() + text.size();
  if (base != 10) {
    std::uint32_t number = 0;
    const auto [stop, error] = std::from_chars(text.data(), end, number, base);
    if (error != std::errc() || stop != end) return std::nullopt;
    return static_cast<std::int32_t>(number);
  }
  double number = 0;
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end || !std::isfinite(number)) return std::nullopt;
  return number;
}

/// "2026-12-26", "09:30:00" or both with a blank between.
std::string written(com::Date date) {
  // The time of day counts forwards on days before the first one too.
  double days = std::trunc(date.days);
  auto seconds = std::llround(std::abs(date.days - days) * secondsOfDay);
  if (seconds == std::llround(secondsOfDay)) {
    seconds = 0;
    ++days;
  }
  const std::chrono::year_month_day day = firstDay + std::chrono::days(std::llround(days));
  char text[64] = "";
  std::string both;
  if (days != 0) {
    std::snprintf(text, sizeof text, "%04d-%02u-%02u", int(day.year()), unsigned(day.month()),
                  unsigned(day.day()));
    both = text;
  }
  if (seconds != 0 || days == 0) {
    std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", seconds / 3600, seconds / 60 % 60,
                  seconds % 60);
    both.append(both.empty() ? "" : " ").append(text);
  }
  return both;
}

std::optional<com::Date> dateIn(const std::string& text) {
  int year = 0;
  unsigned month = 0, day = 0, hour = 0, minute = 0, second = 0;
  int end = 0;
  double days = 0;
  const char* rest = text.c_str();
  if (std::sscanf(rest, "%4d-%2u-%2u%n", &year, &month, &day, &end) == 3) {
    const auto date = std::chrono::year(year) / month / day;
    if (!date.ok()) return std::nullopt;
    days = (std::chrono::sys_days(date) - firstDay).count();
    rest += end;
    if (!*rest) return com::Date{days};
  }
  end = 0;
  if (std::sscanf(rest, "%2u:%2u%n", &hour, &minute, &end) != 2) return std::nullopt;
  rest += end;
  if (*rest == ':' && std::sscanf(rest, ":%2u%n", &second, &end) == 1) rest += end;
  if (*rest || hour > 23 || minute > 59 || second > 59) return std::nullopt;
  const double time = (hour * 3600 + minute * 60 + second) / secondsOfDay;
  return com::Date{days < 0 ? days - time : days + time};
}

[[noreturn]] void mismatch() {
  throw Error(DISP_E_TYPEMISMATCH);
}

template <class... Functions>
struct Overloaded : Functions... {
  using Functions::operator()...;
};
template <class... Functions>
Overloaded(Functions...) -> Overloaded<Functions...>;

/// What an object stands for when a plain value is wanted.
VARIANT defaultOf(const ComPtr<IDispatch>& object) {
  if (!object) mismatch();
  DISPPARAMS none;
  VARIANT value = object->Invoke(DISPID_VALUE, InvokeKind::get, none);
  // One that stands for an object again could go on for ever.
  if (value.get<ComPtr<IDispatch>>()) mismatch();
  return value;
}

template <class Whole>
Whole rounded(const VARIANT& value) {
  const double number = std::nearbyint(value.toDouble());
  if (number < double(std::numeric_limits<Whole>::min()) ||
      number > double(std::numeric_limits<Whole>::max())) {
    throw Error(DISP_E_OVERFLOW);
  }
  return static_cast<Whole>(number);
}

}  // namespace

VARIANT::VARIANT(std::string_view text) : value_(toUtf16(text)) {}

VARTYPE VARIANT::type() const {
  constexpr VARTYPE types[] = {VT_EMPTY,   VT_NULL, VT_I2,   VT_I4,       VT_R4,    VT_R8,
                               VT_CY,      VT_DATE, VT_BSTR, VT_DISPATCH, VT_ERROR, VT_BOOL,
                               VT_UNKNOWN, VT_I1,   VT_UI1,  VT_UI2,      VT_UI4};
  if (const auto* array = get<SAFEARRAY>()) return VARTYPE(VT_ARRAY | array->elementType());
  return types[value_.index()];
}

bool VARIANT::isMissing() const {
  const auto* error = get<com::ErrorValue>();
  return error && error->code == DISP_E_PARAMNOTFOUND;
}

bool VARIANT::isNumber() const {
  return std::visit(
      []<class Type>(const Type&) {
        return (std::is_arithmetic_v<Type> && !std::is_same_v<Type, bool>) ||
               std::is_same_v<Type, com::Currency>;
      },
      value_);
}

double VARIANT::toDouble() const {
  return std::visit(
      Overloaded{
          [](std::monostate) { return 0.0; },
          [](bool value) { return value ? -1.0 : 0.0; },
          [](com::Currency value) { return double(value.tenThousandths) / 10000; },
          [](com::Date value) { return value.days; },
          [](const BSTR& text) {
            const auto number = numberIn(toUtf8(text));
            return number ? *number : throw Error(DISP_E_TYPEMISMATCH);
          },
          [](const ComPtr<IDispatch>& object) { return defaultOf(object).toDouble(); },
          []<class Type>(const Type& value) {
            if constexpr (std::is_arithmetic_v<Type>) {
              return double(value);
            } else {
              mismatch();
              return 0.0;
            }
          },
      },
      value_);
}

std::int32_t VARIANT::toInteger() const {
  if (const auto* number = get<std::int32_t>()) return *number;
  return rounded<std::int32_t>(*this);
}

bool VARIANT::toBool() const {
  if (const auto* flag = get<bool>()) return *flag;
  if (const auto* object = get<ComPtr<IDispatch>>()) return defaultOf(*object).toBool();
  if (const auto* text = get<BSTR>()) {
    if (equalsIgnoringCase(toUtf8(*text), "true")) return true;
    if (equalsIgnoringCase(toUtf8(*text), "false")) return false;
  }
  return toDouble() != 0;
}

std::string VARIANT::toText() const {
  return std::visit(
      Overloaded{
          [](std::monostate) { return std::string(); },
          [](const BSTR& text) { return toUtf8(text); },
          [](bool value) { return std::string(value ? "True" : "False"); },
          [](float value) { return written(value, 7); },
          [](double value) { return written(value, 15); },
          [](com::Currency value) { return written(double(value.tenThousandths) / 10000, 19); },
          [](com::Date value) { return written(value); },
          [](const ComPtr<IDispatch>& object) { return defaultOf(object).toText(); },
          []<class Type>(const Type& value) {
            if constexpr (std::is_arithmetic_v<Type>) {
              return std::to_string(value);
            } else {
              mismatch();
              return std::string();
            }
          },
      },
      value_);
}

BSTR VARIANT::toBstr() const {
  if (const auto* text = get<BSTR>()) return *text;
  return toUtf16(toText());
}

com::Date VARIANT::toDate() const {
  // Years 100 to 9999, as far as dates can be written.
  constexpr double first = -657434, last = 2958466;
  com::Date date;
  if (const auto* text = get<BSTR>()) {
    const auto read = dateIn(toUtf8(*text));
    date = read ? *read : com::Date{toDouble()};
  } else {
    date = {toDouble()};
  }
  if (!(date.days >= first && date.days < last)) throw Error(DISP_E_OVERFLOW);
  return date;
}

ComPtr<IUnknown> VARIANT::toObject() const {
  if (const auto* object = get<ComPtr<IDispatch>>()) return *object;
  if (const auto* object = get<ComPtr<IUnknown>>()) return *object;
  mismatch();
}

VARIANT VARIANT::to(VARTYPE type) const {
  if (type == this->type() || type == VT_VARIANT) return *this;
  switch (type) {
    case VT_EMPTY:
      return {};
    case VT_NULL:
      return com::Null();
    case VT_I1:
      return rounded<std::int8_t>(*this);
    case VT_UI1:
      return rounded<std::uint8_t>(*this);
    case VT_I2:
      return rounded<std::int16_t>(*this);
    case VT_UI2:
      return rounded<std::uint16_t>(*this);
    case VT_I4:
      return toInteger();
    case VT_UI4:
      return rounded<std::uint32_t>(*this);
    case VT_R4: {
      const auto number = static_cast<float>(toDouble());
      return std::isfinite(number) ? number : throw Error(DISP_E_OVERFLOW);
    }
    case VT_R8:
      return toDouble();
    case VT_CY: {
      const double amount = std::nearbyint(toDouble() * 10000);
      if (!(std::abs(amount) < 0x1p63)) throw Error(DISP_E_OVERFLOW);
      return com::Currency{static_cast<std::int64_t>(amount)};
    }
    case VT_DATE:
      return toDate();
    case VT_BSTR:
      return toBstr();
    case VT_BOOL:
      return toBool();
    case VT_DISPATCH: {
      const ComPtr<IUnknown> object = toObject();
      auto wanted = object.as<IDispatch>();
      if (object && !wanted) mismatch();
      return wanted;
    }
    case VT_UNKNOWN:
      return toObject();
    default:
      mismatch();
  }
}

SAFEARRAY::SAFEARRAY(std::vector<VARIANT> row, VARTYPE elementType)
    : elementType_(elementType),
      bounds_{{0, static_cast<std::uint32_t>(row.size())}},
      elements_(std::make_shared<std::vector<VARIANT>>(std::move(row))) {}

SAFEARRAY::SAFEARRAY(std::vector<Bound> bounds, VARTYPE elementType)
    : elementType_(elementType), bounds_(std::move(bounds)) {
  std::size_t count = bounds_.empty() ? 0 : 1;
  for (const Bound& bound : bounds_) {
    if (bound.count > 0 && count > mostElements / bound.count) throw Error(E_OUTOFMEMORY);
    count *= bound.count;
  }
  elements_->resize(count);
}

std::size_t SAFEARRAY::place(const std::vector<std::int32_t>& indexes) const {
  if (indexes.size() != bounds_.size()) throw Error(DISP_E_BADINDEX);
  std::size_t place = 0;
  for (std::size_t i = bounds_.size(); i-- > 0;) {
    const std::int64_t index = std::int64_t(indexes[i]) - bounds_[i].lowest;
    if (index < 0 || index >= bounds_[i].count) throw Error(DISP_E_BADINDEX);
    place = place * bounds_[i].count + static_cast<std::size_t>(index);
  }
  return place;
}

const VARIANT& SAFEARRAY::at(const std::vector<std::int32_t>& indexes) const {
  return (*elements_)[place(indexes)];
}

void SAFEARRAY::set(const std::vector<std::int32_t>& indexes, VARIANT value) {
  const std::size_t at = place(indexes);
  value = value.to(elementType_);
  if (elements_.use_count() > 1) elements_ = std::make_shared<std::vector<VARIANT>>(*elements_);
  (*elements_)[at] = std::move(value);
}
