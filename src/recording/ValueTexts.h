// Values as macros write them. Whatever a drawing holds, it stays a value: texts are quoted, and
// characters that could change how a line reads are told by their numbers.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "colour/Colour.h"
#include "macros/Surroundings.h"

/// Six decimals, and always a point.
std::string numberText(double number);
std::string boolText(bool on);
/// Of more than 800 characters it runs over several lines.
std::string textLiteral(std::string_view text);
/// "Array(1, 2)"; `bare` the numbers alone.
std::string arrayText(std::span<const int> numbers, bool bare = false);

/// An expression that makes the colour.
std::string colourText(const colour::Colour& colour, const macros::Surroundings& names);
/// What follows an object that has a colour, to give it this one: ".RGBAssign 255, 0, 0".
std::string colourAssignment(const colour::Colour& colour, const macros::Surroundings& names);

/// The name of a constant; its number when it has none.
std::string constantText(const macros::Surroundings& names, std::string_view enumeration,
                         std::int32_t value);
