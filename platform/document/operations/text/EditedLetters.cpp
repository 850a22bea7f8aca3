#include "document/operations/text/EditedLetters.h"

#include "document/ChosenLetters.h"
#include "document/TEXT.h"
#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"

namespace document {

namespace {

using text::CharacterFormat;

template <class Value>
using Shared = std::shared_ptr<const Value>;

template <class Value>
bool change(Work& work, text::Field field, Shared<Value> CharacterFormat::*ofLetter,
            Shared<Value> Node::*ofObject,
            const std::function<Shared<Value>(const Shared<Value>&)>& next) {
  TEXT* const text = work.nodes.size() == 1 ? work.document.text(work.nodes.front()) : nullptr;
  if (!text) return false;
  const Node& object = work.node(work.nodes.front());
  const auto reformat = [&](CharacterFormat& format) {
    Shared<Value>& own = format.*ofLetter;
    own = next(own ? own : object.*ofObject);
  };
  if (const auto& chosen = ChosenLetters::of(work.document, object.id); !chosen.empty()) {
    auto story = object.details->story;
    for (const text::Range& letters : chosen) story = story->reformat(letters, reformat).story;
    setStory(work.draft, object.id, story);
    return true;
  }
  if (text->GetEditState() != TEXT::EditState::onScreen) return false;
  if (text->HasSelection()) {
    setStory(work.draft, object.id, text->story()->reformat(text->GetSelection(), reformat).story);
    return true;
  }
  // What is dropped on a text colours all of it.
  if (!work.isOnSelection || text->IsEmpty()) return false;
  TXT_SetAttributes typing = text->GetSelectionAttributes();
  reformat(typing.character);
  typing.set = {field};
  text->SetTypingAttributes(typing);
  return true;
}

}  // namespace

bool changeEditedFills(Work& work,
                       const std::function<fills::FillPtr(const fills::FillPtr&)>& next) {
  return change<fills::Fill>(work, text::Field::fill, &CharacterFormat::fill, &Node::fill,
                             [&](const auto& before) {
                               // Letters without a fill of their own would show the object's.
                               const fills::FillPtr after = next(before);
                               return after ? after : std::make_shared<const fills::Fill>();
                             });
}

bool changeEditedOutlines(Work& work,
                          const std::function<fills::OutlinePtr(const fills::OutlinePtr&)>& next) {
  return change(work, text::Field::outline, &CharacterFormat::outline, &Node::outline, next);
}

}  // namespace document
