// How a record with named members is written and read: one function names its fields for both.
//
//   template <class Record, class Visit>
//   requires std::is_same_v<std::remove_const_t<Record>, RectangleRecipe>
//   void visitFields(Record& r, Visit visit) {
//     visit(1, r.width);
//     visit(2, r.height);
//   }
//
// Numbers of fields that were ever written keep their meaning for good. Of an enumeration,
// `lastValue(Kind())` tells the greatest value.
#pragma once

#include <string>

#include "base/Wire.h"
#include "colour/Colour.h"
#include "fills/Stored.h"
#include "geometry/Path.h"

namespace document {

struct FieldWriter {
  wire::Writer& out;

  void operator()(std::uint32_t field, const std::string& text) { out.text(field, text); }
  void operator()(std::uint32_t field, double number) { out.real(field, number); }
  void operator()(std::uint32_t field, const colour::Colour& colour) {
    fills::write(out, field, colour);
  }
  void operator()(std::uint32_t field, const geometry::Path& path) {
    if (!path.isEmpty()) fills::write(out, field, path);
  }
  template <class Number>
  void operator()(std::uint32_t field, const Number& number) {
    out.integer(field, std::int64_t(number));
  }
};

/// Reads the field that the reader stands at, if it is the visited one.
struct FieldReader {
  wire::Reader& in;

  template <class Value>
  void operator()(std::uint32_t field, Value& value) {
    if (in.field() == field) read(value);
  }

 private:
  void read(std::string& text) { text = in.text(); }
  void read(double& number) { number = in.real(); }
  void read(bool& isOn) { isOn = in.integer() != 0; }
  void read(colour::Colour& colour) { fills::read(in, colour); }
  void read(geometry::Path& path) { fills::read(in, path); }
  template <class Number>
  void read(Number& number) {
    if constexpr (std::is_enum_v<Number>) {
      number = Number(in.integerBetween(0, int(lastValue(number))));
    } else {
      number = in.integer<Number>();
    }
  }
};

}  // namespace document
