// The selected words of the edited text, dragged.

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/text/OnscreenText.h"
#include "application/text/TextClipboard.h"
#include "application/text/TextDrop.h"
#include "base/Strings.h"
#include "document/NewTexts.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Step.h"
#include "document/TUSR.h"
#include "document/operations/text/TextLog.h"
#include "tools/base/Creation.h"
#include "tools/text/TextDrag.h"
#include "windows/transfer/COleDataSource.h"

namespace tools {

namespace {

/// Words that are outside the view of their text. That may not be edited any more, as they may have
/// been in another drawing.
struct Outside {
  TEXT& text;
  // Holds only as long as the text is not changed.
  text::Range from;
  text::Fragment words;
  // Set when dropInOwnText has put the words in place itself, so that move deletes nothing more.
  bool areBack = false;
};
// Points to a local of WordDrag::move, and only while DoDragDrop runs there; null at other times.
Outside* outside = nullptr;

// Goes through the onscreen editor if that still edits this text. Otherwise the text gets an edit
// of its own, begun and ended here; if it is no longer there, nothing happens.
void changeText(TEXT& text, const std::function<bool(TEXT&)>& change) {
  OnscreenText* const current = OnscreenText::current();
  if (current && &current->stream() == &text) {
    current->change(change);
  } else if (text.IsThere()) {
    report(LogTextEdit(text.FirstFrame(), [&](TEXT& in, document::Draft&) {
      if (!in.BeginEdit(TEXT::EditState::byProgram)) return false;
      const bool isDone = change(in);
      in.EndEdit();
      return isDone;
    }));
  }
}

// Positions count as before the change. To move the range 5 to 10 to position 20, its 5 characters
// are deleted first, so the words go in at 15; a position before the range stays as it is.
void moveWords(TEXT& text, text::Range from, const text::Fragment& words, int to,
               bool leavesOriginal) {
  // A move into the selection or to its edges would change nothing. A copy may go there.
  if (!leavesOriginal && to >= from.begin && to <= from.end) return;
  changeText(text, [&](TEXT& in) {
    in.Select(from);
    if (!leavesOriginal && in.DeleteSelection() && to > from.end) to -= from.length();
    in.Select({to, to});
    const bool isPut = in.Paste(words);
    // Leaves the new words selected, from the drop position to the caret after the paste.
    in.Select({to, in.caret().position});
    return isPut;
  });
}

// Inside the view, drop does the work. Once the pointer leaves it, move hands the words to the
// desktop and finishes the drag itself.
class WordDrag : public TextDrag {
 public:
  WordDrag(CZozivorView& view, OnscreenText& edited)
      : view_(view), edited_(edited), words_(edited.stream().Copy()), target_(view) {}

  bool move(const Pointer& to) override {
    if (CWnd::WindowFromPoint(view_.ClientToScreen(to.pixel)) == &view_) {
      view_.SetCursor(target_.pointAt(to.place) ? Cursor::arrow : Cursor::cross);
      return true;
    }
    // Outside the view, and in windows that lie over it, the desktop takes over.
    // The drag ends with the editing of its text.
    Outside words{edited_.stream(), edited_.stream().GetSelection(), words_};
    outside = &words;
    const unsigned done =
        offerText(words.words).DoDragDrop(view_, DROPEFFECT_COPY | DROPEFFECT_MOVE);
    outside = nullptr;
    // The receiver only tells that it was a move; taking the words away is left to this side.
    // After dropInOwnText the range is out of date, and deleting it would take other text.
    if (done == DROPEFFECT_MOVE && !words.areBack) {
      changeText(words.text, [&](TEXT& in) {
        in.Select(words.from);
        return in.DeleteSelection();
      });
    }
    return false;
  }

  Result drop(const Pointer& to) override {
    target_.pointAt(to.place);
    if (target_.text() == &edited_.stream()) {
      moveWords(edited_.stream(), edited_.stream().GetSelection(), words_, target_.position(),
                to.control);
      return {};
    }
    CZozivorDoc& document = *view_.GetDocument();
    // Pasting and deleting belong together: if the paste fails, the original words stay.
    return document::allOrNothing(document, [&] {
      const auto paste = [&](TEXT& text) { return text.Paste(words_); };
      const bool isPut = target_.text() ? target_.drop(paste) : dropOnPage(view_, to.place, paste);
      if (!isPut) return placeOfNewObjects(document.version()).result();
      if (!to.control) edited_.change([](TEXT& text) { return text.DeleteSelection(); });
      return Result();
    });
  }

 private:
  CZozivorView& view_;
  OnscreenText& edited_;
  const text::Fragment words_;
  TextDrop target_;
};

}  // namespace

// Makes an empty line of text at `place`, then has `insert` fill it. Both are under allOrNothing,
// so that a refused insert leaves no empty text behind.
bool dropOnPage(CZozivorView& view, Point place, const std::function<bool(TEXT&)>& insert) {
  CZozivorDoc& document = *view.GetDocument();
  const auto below = placeOfNewObjects(document.version());
  if (!below) return false;
  const auto add = [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
    return std::vector{addArtisticText(draft, place, {}, *below)};
  };
  return document::allOrNothing(
             document,
             [&] {
               const auto made = document::addObjects(document, document::Operation::createObject,
                                                      document::Selects::nothing, add);
               if (!made) return made.result();
               return LogTextEdit(made->front(),
                                  [&](TEXT& text, document::Draft&) { return insert(text); });
             })
      .ok();
}

bool areWordsOutside() {
  return outside != nullptr;
}

// Reached while move still waits in DoDragDrop. With a null text, another text or no words outside
// it answers false and changes nothing.
bool dropInOwnText(const TEXT* text, int position, bool leavesOriginal) {
  if (!outside || text != &outside->text) return false;
  outside->areBack = true;
  moveWords(outside->text, outside->from, outside->words, position, leavesOriginal);
  return true;
}

std::unique_ptr<TextDrag> dragOfWords(CZozivorView& view, OnscreenText& edited) {
  return std::make_unique<WordDrag>(view, edited);
}

}  // namespace tools
