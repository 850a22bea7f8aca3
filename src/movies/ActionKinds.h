// The actions that users can choose, and what they set for each of them.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/TextId.h"
#include "document/operations/Behaviours.h"

namespace movies {

/// Whose actions these are, and with that the moment in which they happen.
enum class Owner { frame, rollover, object };

/// What the user says in a field.
enum class Content {
  none,
  label,
  frame,
  steps,
  level,
  symbol,
  movie,
  address,
  browserFrame,
  soundFile
};
/// As it stands in front of the field.
TextId captionOf(Content content);

/// What the user can set for an action.
struct ActionFields {
  /// One of several forms that the action has.
  struct Way {
    TextId name{};
    Content text = Content::none;
    Content number = Content::none;
    Content text2 = Content::none;
  };

  BEHAVIORITEM::Kind kind = BEHAVIORITEM::none;
  TextId name{};
  bool hasTarget = false;
  /// By the numbers of BEHAVIORITEM::mode; none for an action with one form alone.
  std::vector<Way> ways = {};
  /// In all forms.
  Content text = Content::none;
  Content text2 = Content::none;
  /// A list has it once at most.
  bool isSingle = false;
};

/// Null for the kinds of newer versions.
const ActionFields* fieldsOf(std::uint32_t kind);
/// In the order of the list. Sounds belong to what the pointer does.
std::vector<BEHAVIORITEM::Kind> kindsFor(Owner owner, bool hasSound);

/// What the form that an action has adds to what all have.
ActionFields::Way wayOf(const BEHAVIORITEM& action);
/// Whether all is there that it needs.
bool isComplete(const BEHAVIORITEM& action);
/// In one line, as in "Go to 'Wheel'; Frame 12".
std::string summaryOf(const BEHAVIORITEM& action);

}  // namespace movies
