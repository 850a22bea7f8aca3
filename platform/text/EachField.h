// Every member of an attributes record once, so that merging, comparing and applying are one loop
// each.
#pragma once

#include <algorithm>
#include <cstdlib>

#include "fills/Fill.h"
#include "fills/Outline.h"
#include "fonts/Library.h"
#include "text/Attributes.h"

namespace text {

template <class Value>
bool isSame(const Value& a, const Value& b) {
  return a == b;
}

/// Values held by pointers are compared themselves.
template <class Value>
bool isSame(const std::shared_ptr<Value>& a, const std::shared_ptr<Value>& b) {
  return a == b || (a && b && *a == *b);
}

/// Whether two lengths are one: those that were given to texts enlarged in different ways are a
/// little apart.
inline bool isSameLength(std::int32_t a, std::int32_t b) {
  constexpr std::int32_t unseen = 10;
  return std::abs(std::int64_t(a) - b) <= unseen;
}

/// The same, but for lengths that are a little apart.
template <class Value, class... Length>
bool isSameBut(Value a, const Value& b, Length Value::*... lengths) {
  const auto even = [&](auto length) {
    if (isSameLength(a.*length, b.*length)) a.*length = b.*length;
  };
  (even(lengths), ...);
  return a == b;
}

/// Whether nobody can see a difference: letters without a font of their own have the usual one.
template <class Value>
bool looksSame(Field field, const Value& a, const Value& b) {
  if constexpr (std::is_same_v<Value, std::int32_t>) return isSameLength(a, b);
  if constexpr (std::is_same_v<Value, Bullet>)
    return isSameBut(a, b, &Bullet::size, &Bullet::shift);
  if constexpr (std::is_same_v<Value, DropCap>) return isSameBut(a, b, &DropCap::distance);
  if constexpr (std::is_same_v<Value, Tabs>) {
    return a.leader == b.leader && a.leaderSpacing == b.leaderSpacing &&
           std::ranges::equal(a.stops, b.stops, [](const TabStop& one, const TabStop& other) {
             return isSameBut(one, other, &TabStop::position);
           });
  }
  if constexpr (std::is_same_v<Value, Columns>) {
    using Column = Columns::Column;
    return a.areEqual == b.areEqual &&
           std::ranges::equal(a.columns, b.columns, [](const Column& one, const Column& other) {
             return isSameBut(one, other, &Column::width, &Column::gutter);
           });
  }
  if constexpr (std::is_same_v<Value, std::string>) {
    if (a.empty() != b.empty() && Fields::ofAllScripts(Field::family).has(field))
      return a + b == fonts::Library::installed().defaultFamily();
  }
  return isSame(a, b);
}

/// Calls `visit(field, access)` for each field of characters; `access(format)` is its member in a
/// CharacterFormat, const or not.
template <class Visit>
void eachCharacterField(Visit&& visit) {
  for (int i = 0; i < scriptGroups; ++i) {
    const auto group = ScriptGroup(i);
    const auto type = [&](Field field, auto member) {
      visit(
          of(field, group), [=](auto& format) -> auto& { return format.types[i].*member; });
    };
    type(Field::family, &Type::family);
    type(Field::size, &Type::size);
    type(Field::underline, &Type::underline);
    type(Field::overline, &Type::overline);
    type(Field::strikeout, &Type::strikeout);
    type(Field::elevation, &Type::elevation);
    type(Field::capitals, &Type::capitals);
    visit(
        of(Field::weight, group), [=](auto& format) -> auto& {
          return format.types[i].style.weight;
        });
    visit(
        of(Field::slant, group), [=](auto& format) -> auto& {
          return format.types[i].style.italic;
        });
  }
  visit(
      Field::language, [](auto& format) -> auto& { return format.language; });
  visit(
      Field::fill, [](auto& format) -> auto& { return format.fill; });
  visit(
      Field::outline, [](auto& format) -> auto& { return format.outline; });
  visit(
      Field::kerning, [](auto& format) -> auto& { return format.kerning; });
  visit(
      Field::horizontalShift, [](auto& format) -> auto& { return format.horizontalShift; });
  visit(
      Field::verticalShift, [](auto& format) -> auto& { return format.verticalShift; });
  visit(
      Field::angle, [](auto& format) -> auto& { return format.angle; });
  visit(
      Field::link, [](auto& format) -> auto& { return format.link; });
  visit(
      Field::mergeField, [](auto& format) -> auto& { return format.field; });
}

/// The same for the fields of a ParagraphFormat.
template <class Visit>
void eachParagraphField(Visit&& visit) {
  visit(
      Field::alignment, [](auto& format) -> auto& { return format.alignment; });
  visit(
      Field::direction, [](auto& format) -> auto& { return format.isRightToLeft; });
  const auto spacing = [&](Field field, auto member) {
    visit(
        field, [=](auto& format) -> auto& { return format.spacing.*member; });
  };
  spacing(Field::characterSpacing, &Spacing::character);
  spacing(Field::wordSpacing, &Spacing::word);
  spacing(Field::spacingUnit, &Spacing::unit);
  spacing(Field::lineSpacing, &Spacing::line);
  spacing(Field::spaceBefore, &Spacing::before);
  spacing(Field::spaceAfter, &Spacing::after);
  spacing(Field::largestCharacterSpacing, &Spacing::largestCharacter);
  spacing(Field::smallestWordSpacing, &Spacing::smallestWord);
  spacing(Field::largestWordSpacing, &Spacing::largestWord);
  const auto indent = [&](Field field, auto member) {
    visit(
        field, [=](auto& format) -> auto& { return format.indents.*member; });
  };
  indent(Field::bulletIndent, &Indents::bullet);
  indent(Field::rightIndent, &Indents::right);
  indent(Field::firstIndent, &Indents::first);
  indent(Field::leftIndent, &Indents::left);
  visit(
      Field::hyphenation, [](auto& format) -> auto& { return format.hyphenation; });
  visit(
      Field::tabs, [](auto& format) -> auto& { return format.tabs; });
  visit(
      Field::bullet, [](auto& format) -> auto& { return format.bullet; });
  visit(
      Field::dropCap, [](auto& format) -> auto& { return format.dropCap; });
  visit(
      Field::style, [](auto& format) -> auto& { return format.style; });
}

/// The same for a whole TXT_Attributes.
template <class Visit>
void eachField(Visit&& visit) {
  eachCharacterField([&](Field field, auto access) {
    visit(
        field, [=](auto& attributes) -> auto& { return access(attributes.character); });
  });
  eachParagraphField([&](Field field, auto access) {
    visit(
        field, [=](auto& attributes) -> auto& { return access(attributes.paragraph); });
  });
  visit(
      Field::columns, [](auto& attributes) -> auto& { return attributes.columns; });
  visit(
      Field::verticalAlignment,
      [](auto& attributes) -> auto& { return attributes.verticalAlignment; });
  visit(
      Field::verticalWriting, [](auto& attributes) -> auto& { return attributes.isVertical; });
  visit(
      Field::lineBreakRules, [](auto& attributes) -> auto& { return attributes.rules; });
}

}  // namespace text
