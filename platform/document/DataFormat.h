// How the values of a data field are written and read: "General", "0.00 mm", "#,##0.00 €", "0 %",
// "dd.MM.yyyy". A zero is a digit that is always there, "#,##0" groups the thousands; what stands
// between quotation marks is written as it is.
#pragma once

#include <string>
#include <string_view>

#include "base/Result.h"
#include "base/Units.h"

namespace document {

/// What an object says in one field.
struct DataValue {
  enum class Kind : std::uint8_t { number, date, text };

  Kind kind = Kind::text;
  /// A length in document units; a date in days since 30 December 1899.
  double number = 0;
  std::string text = {};

  friend bool operator==(const DataValue&, const DataValue&) = default;
};

class DataFormat {
 public:
  /// Macros know these numbers.
  enum class Type { general = 1, date, length, number };

  /// The general one.
  DataFormat() = default;
  static Outcome<DataFormat> read(std::string_view text);

  Type type() const { return type_; }
  /// Can be added up.
  bool isSummable() const { return type_ == Type::length || type_ == Type::number; }

  std::string write(const DataValue& value) const;
  std::string write(double number) const {
    return write(DataValue{DataValue::Kind::number, number});
  }
  /// Without words around a number, so that other programs can calculate with it, and so that
  /// valueOf() answers the same again.
  std::string writePlainly(const DataValue& value) const;
  /// A number as the format counts it, in its unit or in per cent, and what such an amount stands
  /// for.
  double amountOf(double number) const;
  DataValue valueOfAmount(double amount) const;
  /// Of what the user types. Only dates refuse anything: elsewhere it is a text then.
  Outcome<DataValue> valueOf(std::string_view text) const;
  /// Of what was typed while another format held.
  DataValue valueFrom(const DataFormat& before, const DataValue& value) const;

 private:
  std::string writeDate(double days) const;
  Outcome<DataValue> dateOf(std::string_view text) const;

  Type type_ = Type::general;
  Unit unit_ = Unit::count;
  int decimals_ = -1;
  bool isGrouped_ = false;
  bool isPercentage_ = false;
  /// Of its unit in grams; 0 where it counts no weights.
  double weight_ = 0;
  /// Around a number.
  std::string before_, after_;
  /// Of dates.
  std::string pattern_;
};

}  // namespace document
