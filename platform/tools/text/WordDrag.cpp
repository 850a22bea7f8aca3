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

/// The text that they come from, while they are outside its view.
const TEXT* source = nullptr;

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
    TEXT& text = edited_.stream();
    const text::Range from = text.GetSelection();
    source = &text;
    const unsigned done = offerText(words_).DoDragDrop(view_, DROPEFFECT_COPY | DROPEFFECT_MOVE);
    source = nullptr;
    if (done == DROPEFFECT_MOVE) removeFrom(text, from);
    return false;
  }

  Result drop(const Pointer& to) override {
    target_.pointAt(to.place);
    if (target_.text() == &edited_.stream()) {
      dropInOwnText(to.control);
      return {};
    }
    CZozivorDoc& document = *view_.GetDocument();
    return document::allOrNothing(document, [&] {
      const auto paste = [&](TEXT& text) { return text.Paste(words_); };
      const bool isPut = target_.text() ? target_.drop(paste) : dropOnPage(view_, to.place, paste);
      if (!isPut) return placeOfNewObjects(document.version()).result();
      if (!to.control) edited_.change([](TEXT& text) { return text.DeleteSelection(); });
      return Result();
    });
  }

 private:
  /// The text may not be edited any more: its words went to another drawing.
  void removeFrom(TEXT& text, text::Range words) {
    const auto remove = [&](TEXT& from) {
      from.Select(words);
      return from.DeleteSelection();
    };
    OnscreenText* const current = OnscreenText::current();
    if (current && &current->stream() == &text) {
      current->change(remove);
    } else if (text.IsThere()) {
      report(LogTextEdit(text.FirstFrame(), [&](TEXT& from, document::Draft&) {
        if (!from.BeginEdit(TEXT::EditState::byProgram)) return false;
        const bool isGone = remove(from);
        from.EndEdit();
        return isGone;
      }));
    }
  }

  void dropInOwnText(bool leavesOriginal) {
    const text::Range from = edited_.stream().GetSelection();
    int to = target_.position();
    if (!leavesOriginal && to >= from.begin && to <= from.end) return;
    edited_.change([&](TEXT& text) {
      if (!leavesOriginal && text.DeleteSelection() && to > from.end) to -= from.length();
      text.Select({to, to});
      const bool isPut = text.Paste(words_);
      text.Select({to, text.caret().position});
      return isPut;
    });
  }

  CZozivorView& view_;
  OnscreenText& edited_;
  const text::Fragment words_;
  TextDrop target_;
};

}  // namespace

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

bool areWordsDraggedInto(const TEXT* text) {
  return source && source != text;
}

std::unique_ptr<TextDrag> dragOfWords(CZozivorView& view, OnscreenText& edited) {
  return std::make_unique<WordDrag>(view, edited);
}

}  // namespace tools
