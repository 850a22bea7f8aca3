#include "module/animation/Player.h"

#include "document/DocumentData.h"
#include "module/display/WDesktopPageView.h"
#include "module/display/WTabView.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/WVGView.h"
#include "names/commands.h"

namespace animation {

namespace {

/// Lives in the view that plays, and ends with it. It has the keyboard meanwhile: any key stops.
class Player : public CWnd {
 public:
  Player(WVGView& view, WVGDoc& document)
      : view_(view),
        root_(document.handle(document::pagesRoot)),
        documentChanged_(document.changed.listen([this](const ZAdadTransDoc::Changed& change) {
          // The user has gone on working, or to another page.
          const bool isHere = change.before.data().activePage == change.after.data().activePage;
          if (!isHere || !change.before.isSameAs(change.after)) PostMessage(WM_CLOSE);
        })),
        selectionChanged_(document.selectionChanged.listen([this] { PostMessage(WM_CLOSE); })) {}

  bool begin() {
    if (!Create(&view_, {0, 0, 1, 1})) return false;
    setTimer();
    SetFocus();
    return true;
  }

  WVGDoc* document() const { return dynamic_cast<WVGDoc*>(root_.GetDocument()); }

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<Player>(CWnd::GetMessageMap())
                                .message(WM_TIMER, &Player::step)
                                .message(WM_KEYDOWN, &Player::end)
                                .message(WM_CLOSE, &Player::end)
                                .message(WM_DESTROY, [](Player& player) {
                                  if (WVGDoc* document = player.document())
                                    document->setAnimationPlaying(false);
                                  playingEnded().tell();
                                  return player.Default();
                                });
    return map;
  }

 private:
  static constexpr int timer = 24;

  /// Another rate holds from the next frame on.
  void setTimer() { SetTimer(timer, std::max(int(1000 / document()->GetFrameRate()), 1)); }

  void end() {
    if (WVGDoc* const playing = document()) stop(*playing);
  }

  void step() {
    WVGDoc* const playing = document();
    // What is drawn slowly is seen whole all the same.
    if (!playing || !view_.isPictureFinished()) return;
    const int before = playing->GetActiveFrame();
    const int next = before < playing->GetLastFrameUsed() ? before + 1 : 1;
    playing->SetActiveFrame(next);
    framePlayed().tell({*playing, before, next});
    // Somebody may have stopped it, and closed the drawing.
    if (document() && document()->IsAnimationPlaying()) setTimer();
  }

  WVGView& view_;
  WNodeHandle root_;
  Subscription documentChanged_;
  Subscription selectionChanged_;
};

std::unique_ptr<Player> player;

/// Its button shows whether the drawing plays.
void showState(WVGView& view) {
  if (WDesktopPageView* const page = view.pageView()) page->tabView().followPages();
}

}  // namespace

Event<const PlayedFrame&>& framePlayed() {
  static Event<const PlayedFrame&> event;
  return event;
}

Event<>& playingEnded() {
  static Event<> event;
  return event;
}

Event<WVGDoc&>& frameActionsWanted() {
  static Event<WVGDoc&> event;
  return event;
}

void play(WVGDoc& document) {
  WVGView* const view = GetActiveVGView();
  if (!view || view->GetDocument() != &document || document.GetLastFrameUsed() == 1 ||
      document.IsAnimationPlaying())
    return;
  if (player && player->document()) stop(*player->document());
  restartBaseState();
  document.TreeMgr()->ClearSel();
  player = std::make_unique<Player>(*view, document);
  if (!player->begin()) return player.reset();
  document.setAnimationPlaying(true);
  showState(*view);
  const int frame = document.GetActiveFrame();
  framePlayed().tell({document, frame, frame});
}

void stop(WVGDoc& document) {
  if (!document.IsAnimationPlaying()) return;
  document.setAnimationPlaying(false);
  const bool hadFocus = player && player->HasFocus();
  if (player) player->DestroyWindow();
  WVGView* const view = GetActiveVGView();
  if (!view || view->GetDocument() != &document) return;
  if (hadFocus) view->SetFocus();
  showState(*view);
}

void goToFrame(WVGDoc& document, int frame) {
  stop(document);
  frame = std::clamp(frame, 1, document::mostFrames);
  if (frame == document.GetActiveFrame()) return;
  document.TreeMgr()->ClearSel();
  document.SetActiveFrame(frame);
}

void addPlayerCommands(DocumentCommands& map) {
  map.command(cmd::playAnimation, &play)
      .command(cmd::stopAnimation, &stop)
      .command(cmd::firstFrame, [](WVGDoc& document) { goToFrame(document, 1); })
      .command(cmd::previousFrame,
               [](WVGDoc& document) { goToFrame(document, document.GetActiveFrame() - 1); })
      .command(cmd::lastFrame,
               [](WVGDoc& document) { goToFrame(document, document.GetLastFrameUsed()); })
      .command(cmd::nextFrame,
               [](WVGDoc& document) { goToFrame(document, document.GetActiveFrame() + 1); });
  map.update(cmd::playAnimation,
             [](WVGDoc& document, CCmdUI& ui) {
               ui.Enable(document.GetLastFrameUsed() > 1 && !document.IsAnimationPlaying());
             })
      .update(cmd::stopAnimation,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(document.IsAnimationPlaying()); });
}

}  // namespace animation
