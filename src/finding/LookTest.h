// The fills and outlines of objects, as a search asks for them. Many objects share few of them:
// each is looked at once.
#pragma once

#include <unordered_map>

#include "document/TextFrames.h"
#include "document/Version.h"
#include "module/finding/LetterSearch.h"

namespace finding {

/// The line of a dimension with its arrowheads stands for its outline; other nodes for themselves.
const document::Node* bearerOfOutline(const document::Version& version, const document::Node& node);

template <class Look, class Member, class See>
void eachLook(const document::Node& object, const Look& own, Member ofLetters, See& see) {
  if (!document::isText(object) || object.details->story->isEmpty()) {
    if (own) see(own);
    return;
  }
  eachStretch(*object.details->story, document::rangeOfFrame(object),
              [&](text::Range letters, const text::CharacterFormat& format, const auto&) {
                const Look& look = format.*ofLetters ? format.*ofLetters : own;
                if (look && !letters.isEmpty()) see(look);
              });
}

/// Calls `see` for the fills that an object shows: of a text those of its letters. None is null.
template <class See>
void eachFill(const document::Node& object, See&& see) {
  eachLook(object, object.fill, &text::CharacterFormat::fill, see);
}
template <class See>
void eachOutline(const document::Node& object, See&& see) {
  eachLook(object, object.outline, &text::CharacterFormat::outline, see);
}

/// What users take for the same line.
double outlineTolerance(const document::Version& version);

class LookTest {
 public:
  /// Both outlive it.
  LookTest(const CFindInfo& info, const document::Version& version);

  bool matchesFill(const document::Node& object);
  bool matchesOutline(const document::Node& node);

 private:
  bool suits(const fills::Fill& fill) const;
  bool suits(const fills::Outline& outline, double width) const;

  const CFindInfo& info_;
  const document::Version& version_;
  const double tolerance_;
  std::unordered_map<const fills::Fill*, bool> fills_;
  /// Of outlines whose width does not depend on the object.
  std::unordered_map<const fills::Outline*, bool> outlines_;
  const fills::Outline* lastOutline_ = nullptr;
  bool lastSuits_ = false;
};

}  // namespace finding
