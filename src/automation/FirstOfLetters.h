// What macros are told of a text in several colours.
#pragma once

#include "document/Node.h"
#include "document/TextFrames.h"
#include "text/AlikeLetters.h"

/// The first look that is seen of a text whose letters have some of their own, which hide that of
/// the object; null for all others.
template <class Look>
std::shared_ptr<const Look> firstOfLetters(
    const document::Node& object, std::shared_ptr<const Look> text::CharacterFormat::*ofLetters,
    std::shared_ptr<const Look> document::Node::*ofObject) {
  if (!document::isText(object) || !object.details->story) return nullptr;
  std::shared_ptr<const Look> first;
  bool areAlone = false;
  for (const text::AlikeLetters& piece :
       alikeLettersOf(*object.details->story, document::rangeOfFrame(object))) {
    const std::shared_ptr<const Look>& own = (*piece.format).*ofLetters;
    areAlone = areAlone || own;
    if (!first || first->isNone()) first = own ? own : object.*ofObject;
  }
  return areAlone ? first : nullptr;
}
