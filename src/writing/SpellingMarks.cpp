/*
 * Draws waves under misspelt words of the active view, working in idle time. Each idle turn,
 * workOn() takes a snapshot of what the marks depend on and stops if it matches the last finished
 * one. Otherwise it checks the visible paragraphs for a short slice of time, keeping the errors of
 * each, so that the next turn gets further. The new path replaces the old one only when it is
 * complete. A change of the user's words discards both the kept errors and the snapshot.
 */
#include "module/writing/SpellingMarks.h"

#include <cmath>

#include "application/text/OnscreenText.h"
#include "application/text/ShownFrames.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGView.h"
#include "module/writing/Writing.h"
#include "spelling/UserWords.h"

using document::Node;

namespace {

/// The user may go on at any moment.
constexpr auto longestSlice = std::chrono::milliseconds(2);
constexpr display::Pixel red = display::pixel(0xD0, 0x30, 0x30);
// In pixels.
constexpr double smallestLine = 6;
// The length of one stroke up or down; height is how far the wave swings.
constexpr double step = 2;
constexpr double height = 1.6;

/// From one place on the page to another, in equal steps up and down.
void addWave(geometry::Path& path, RealPoint from, RealPoint to, RealPoint down, double pixel) {
  // A way of 20 pixels gets 20 / 2 = 10 strokes. Rounding to whole strokes stretches them slightly
  // so that the last ends exactly at the goal, and a very short way still gets one. The points lie
  // 0.4 and 0.4 + 1.6 = 2 pixels below the line by turns, which requires down to have length 1.
  const RealPoint way = to - from;
  const int steps = std::max(1, int(std::lround(length(way) / (pixel * step))));
  for (int i = 0; i <= steps; ++i) {
    const RealPoint at =
        from + way * (double(i) / steps) + down * ((i % 2 == 0 ? 0.4 : 0.4 + height) * pixel);
    i == 0 ? path.moveTo(rounded(at)) : path.lineTo(rounded(at));
  }
}

SpellingMarks& marks() {
  static SpellingMarks one;
  return one;
}

}  // namespace

void markSpelling() {
  onIdle([] { return marks().workOn(); });
  static Subscription wordsChanged;
  // Static, so that the subscription lasts beyond this call.
  wordsChanged = spelling::UserWords::instance().changed.listen([] { marks().lookAgain(); });
}

void SpellingMarks::lookAgain() {
  // Both have to go: with the snapshot kept, workOn() would see nothing new and never check again.
  checked_.clear();
  shown_.reset();
}

// Nothing means that no marks are wanted: no view, checking switched off, or no text edited while
// only the edited one is to be marked.
std::optional<SpellingMarks::Seen> SpellingMarks::look() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const WVGView* const view = GetActiveVGView();
  if (!view || !preferences.GetSpellCheckWhileTyping()) return std::nullopt;
  const WVGDoc& document = *view->GetDocument();
  const OnscreenText* const edited = OnscreenText::of(document);
  if (!edited && !preferences.GetSpellCheckAllTexts()) return std::nullopt;
  return Seen{.view = view->GetSafeHwnd(),
              .version = document.version(),
              .page = document.version().data().activePage,
              .edited = edited,
              .inAllTexts = preferences.GetSpellCheckAllTexts(),
              .area = view->zoom().GetCurrentZoomRect(),
              .caret = edited ? edited->stream().caret().position : -1};
}

void SpellingMarks::showIn(HWND view) {
  // Takes the marks out of the former view before they enter the new one; an empty handle only
  // removes them. Either window may be gone, so both lookups are tested.
  if (view_ == view) return;
  if (auto* const before = CWnd::FromHandle<WVGView>(view_)) {
    before->GetTransientObjectMgr().RemoveObject(*this);
    before->GetTransientObjectMgr().UpdateObjects();
  }
  view_ = view;
  if (auto* const now = CWnd::FromHandle<WVGView>(view))
    now->GetTransientObjectMgr().AddObject(*this);
}

const std::vector<spelling::Word>* SpellingMarks::check(
    const std::shared_ptr<const text::Paragraph>& paragraph) {
  // Kept errors are given even when the time is up, so a later turn passes quickly over what is
  // done. The address can serve as the key because the entry also holds the paragraph, whose
  // memory cannot be reused meanwhile.
  if (const auto found = checked_.find(paragraph.get()); found != checked_.end())
    return &found->second.errors;
  // Null means not known yet, in contrast to an empty list, which means no errors.
  if (std::chrono::steady_clock::now() >= until_) return nullptr;
  // Once a dictionary is read, the next idle turn goes on.
  auto errors = spelling::errorsIn(*paragraph, [] { PostMessage({}, WM_USER); });
  if (!errors) return nullptr;
  return &checked_.emplace(paragraph.get(), Checked{paragraph, std::move(*errors)})
              .first->second.errors;
}

bool SpellingMarks::isBeingTyped(const Node& text, text::Range word) const {
  // Only the word that ends right at the place of typing is spared, and only in that very story.
  return text.details->layout->story().get() == typedIn_ && word.end == typedAt_;
}

// False means that a paragraph is still unchecked. The path is then incomplete and the caller
// drops it.
bool SpellingMarks::addMarks(const Node& text, const WVGView& view, geometry::Path& path) {
  const text::Layout& layout = *text.details->layout;
  const text::Story& story = *layout.story();
  const Matrix& toPage = text.transformation;
  const Rect area = view.zoom().GetCurrentZoomRect();
  // The size of one screen pixel in units of the drawing, so that waves look alike at every zoom.
  const double pixel = view.zoom().pixelsInDrawing(1);
  for (const text::Line& line : layout.lines(text.details->frame)) {
    const double size = length(toPage.mapVector({0, line.ascent - line.descent}));
    const Rect place =
        Rect::between(rounded(toPage.map(line.start)), rounded(toPage.map(line.end)));
    // Lines that are empty, lower than six pixels or out of sight are skipped before the costly
    // check.
    if (line.range.isEmpty() || size < smallestLine * pixel || !place.grown(size).touches(area))
      continue;
    const int index = story.place(line.range.begin).paragraph;
    const auto* const errors = check(story.paragraphs()[index]);
    if (!errors) return false;
    // Errors are counted from the start of their paragraph, lines from the start of the story;
    // this offset brings them together.
    const int start = story.position({index, 0});
    for (const spelling::Word& error : *errors) {
      const text::Range word{start + error.begin, start + error.end};
      // A word broken across lines gets a wave on each. A word from 10 to 20 on a line that ends
      // at 15 gives 10 to 15 here and the rest on the next line.
      const text::Range part{std::max(word.begin, line.range.begin),
                             std::min(word.end, line.range.end)};
      if (part.isEmpty() || isBeingTyped(text, word)) continue;
      const auto from = layout.caretLine({part.begin});
      const auto to = layout.caretLine({part.end, true});
      if (!from || !to) continue;
      // Taken from the caret after the transformation, so the waves also lie beneath turned text.
      const RealPoint down = toPage.mapVector(from->foot - from->head);
      addWave(path, toPage.map(from->base), toPage.map(to->base), down * (1 / length(down)), pixel);
    }
  }
  return true;
}

bool SpellingMarks::workOn() {
  const std::optional<Seen> now = look();
  if (!now) {
    // Clears up once after the marks are switched off; later idle turns find nothing left to do.
    if (std::exchange(shown_, std::nullopt) || view_) showIn({});
    return false;
  }
  if (shown_ && shown_->isSameAs(*now)) return false;
  until_ = std::chrono::steady_clock::now() + longestSlice;

  const WVGView& view = *GetActiveVGView();
  const WVGDoc& document = *view.GetDocument();
  const OnscreenText* const edited = OnscreenText::of(document);
  // The word that is being typed is not wrong yet.
  const text::Story* const story = edited ? edited->stream().story().get() : nullptr;
  // A new story under the same editing means that something was typed or deleted, so the word
  // ending at the caret is spared. If the caret moves while the story stays the same, the user has
  // left the word, and it may be marked.
  if (shown_ && shown_->edited == edited && story != typedIn_) {
    typedAt_ = now->caret;
  } else if (now->caret != typedAt_) {
    typedAt_ = -1;
  }
  typedIn_ = story;

  std::vector<const Node*> texts;
  const document::Version& version = document.version();
  if (now->inAllTexts) {
    if (const Node* const page = version.find(version.data().activePage)) {
      for (const Node* each : version.drawn(*page, now->area)) {
        if (isText(*each) && !each->details->bends) texts.push_back(each);
      }
    }
  } else {
    // A text is certainly being edited here, since look() gives nothing otherwise.
    for (const WNodeHandle& frame : shownFrames(edited->stream().FirstFrame()))
      texts.push_back(version.find(frame.GetStaticID()));
  }
  geometry::Path path;
  for (const Node* text : texts) {
    // True asks for another idle turn because the time ran out. False means waiting for a
    // dictionary, whose arrival posts a message that wakes the idle work. The old marks stay until
    // then.
    if (!addMarks(*text, view, path)) return std::chrono::steady_clock::now() >= until_;
  }
  // Paragraphs that were changed or went out of sight.
  constexpr std::size_t mostKept = 20'000;
  // The finished path holds no reference to the kept errors, so all can go at once; what is still
  // visible is checked again when needed.
  if (checked_.size() > mostKept) checked_.clear();
  // Set only after a complete pass; earlier, the next turn would take half the work for finished.
  shown_ = *now;
  showIn(now->view);
  // Without marks before and now there is nothing to redraw.
  if (path.isEmpty() && path_.isEmpty()) return false;
  path_ = std::move(path);
  changed();
  GetActiveVGView()->GetTransientObjectMgr().UpdateObjects();
  return false;
}

void SpellingMarks::Draw(Tarmis::IDrawingSurface& surface) {
  if (path_.isEmpty()) return;
  surface.PushPenStyle({.colour = red});
  surface.DrawCurve(path_);
  surface.PopPenStyle();
}
