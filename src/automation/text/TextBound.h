// What belongs to a text of a drawing, known by one of its frames; and a stretch of its words.
#pragma once

#include "module/automation/ShapePart.h"
#include "module/automation/text/FollowedText.h"

class OnscreenText;

class TextBound : public ShapePart {
 public:
  TEXT& stream() const;
  /// In which the user edits it now; null while he does not.
  OnscreenText* editor() const;
  std::shared_ptr<const text::Story> story() const { return stream().story(); }

  bool isFramed() const;
  /// Throws for text without a frame.
  void needFramed() const;

  using Change = std::function<bool(TEXT& text)>;
  /// Makes a step of what `change` does to the text. When it answers false, all is as it was. It
  /// finds the stretch selected; where the user has just that selected, or the caret there, it
  /// works with his: he goes on behind new words, and types as it was chosen. `also` changes what
  /// belongs to the frame, in the same step.
  void edit(const Change& change, std::optional<text::Range> selected = {},
            const std::function<void(document::Draft& draft)>& also = {}) const;

 protected:
  TextBound(const com::Class& type, std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
};

class TextStretch : public TextBound {
 public:
  /// Its words may be in another text by now.
  void checkAlive() const override;
  /// Where its words are now.
  text::Range range() const;
  /// Kept within the text.
  void moveTo(text::Range range);
  /// It means its own words, also where these are all that there are.
  void leaveStory() { isStory_ = false; }

 protected:
  TextStretch(const com::Class& type, const TextBound& text, text::Range range);
  /// Of the same text, which is quicker.
  TextStretch(const com::Class& type, const TextStretch& other, text::Range range);

  /// Puts words where it stands, and stands around them then. It knows of nothing else that the
  /// change does.
  void replaceWords(const Change& put);
  /// Changes with each other wording of the text.
  std::size_t wording() const { return followed_->changes(); }

 private:
  void follow() const;

  mutable std::shared_ptr<FollowedText> followed_;
  mutable text::Range range_;
  /// All of the text, whatever comes in.
  bool isStory_ = false;
  mutable std::size_t seen_;
};
