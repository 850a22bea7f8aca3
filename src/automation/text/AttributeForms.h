// The forms that attributes of text have, for the two files that describe them.
#pragma once

#include <cmath>

#include "module/automation/text/TextAttributes.h"

namespace look {

constexpr double percent = text::whole / 100.0;

inline float inPoints(std::int32_t units) {
  constexpr double exactness = 1000;
  return float(std::round(text::toPoints(units) * exactness) / exactness);
}

/// A `Part` leads to a ratio; macros have it in per cent.
template <class Value, class Part>
TextAttribute<Value> ratio(Part, const char* name, text::Field field, double lowest, double highest,
                           Value mixed) {
  return {.name = name,
          .fields = {field},
          .mixed = mixed,
          .read = [](const auto& look, const com::Units&) { return Value(Part()(look) / percent); },
          .write = [](auto& look, const Value& value,
                      const com::Units&) { Part()(look) = toUnit(value * percent); },
          .lowest = lowest,
          .highest = highest};
}

template <class Part>
TextAttribute<double> length(Part, const char* name, text::Field field) {
  return {.name = name,
          .fields = {field},
          .mixed = mixedDouble,
          .read = [](const auto& look,
                     const com::Units& units) { return Part()(look) / units.factor[0]; },
          .write = [](auto& look, const double& value,
                      const com::Units& units) { Part()(look) = toUnit(value * units.factor[0]); },
          .highest = 1000.0 * unitsPerInch,
          .measure = TextAttribute<double>::Measure::length,
          .isFramed = true};
}

/// One of several that are set together, so each paragraph tells its own.
template <class Value, class Part>
TextAttribute<Value> member(Part, const char* name, text::Field field, double highest = 0,
                            bool (*applies)(const TXT_Attributes&) = nullptr) {
  return {.name = name,
          .fields = {field},
          .mixed = Value(),
          .read = [](const auto& look, const com::Units&) { return Value(Part()(look)); },
          .write = [](auto& look, const Value& value, const com::Units&) { Part()(look) = value; },
          .highest = highest,
          .applies = applies};
}

}  // namespace look
