// The loop of the product's application.

#include "application/CZozivorDoc.h"
#include "module/app/Occasions.h"
#include "module/app/WPelitrexApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/DocumentFile.h"
#include "windows/MessageLoop.h"

int WPelitrexApp::Run() {
  RunMessageLoop(true);
  return ExitInstance();
}

WPelitrexApp::LoopEnd WPelitrexApp::RunMessageLoop(bool isMainLoop) {
  const int depth = ++loopDepth_;
  if (isMainLoop && mainLoopDepth_ == 0) mainLoopDepth_ = depth;
  LoopEnd end = LoopEnd::stopped;
  while (!macros_ || macros_->MayContinue(isMainLoop)) {
    const Turn turn = TakeTurn();
    if (turn == Turn::quit) {
      end = LoopEnd::quit;
      break;
    }
    if (turn == Turn::idle) {
      if (macros_) macros_->OnAboutToWait();
      messageLoop::wait();
    }
  }
  if (depth == mainLoopDepth_) mainLoopDepth_ = 0;
  if (--loopDepth_ == mainLoopDepth_) PostPendingClose();
  return end;
}

bool WPelitrexApp::letMacrosIdle(long count) {
  using Idle = IMacroRuntime::Idle;
  if (!macros_) return false;
  if (count != 1 && macros_->DoIdle(Idle::periodic)) return true;
  return count > 0 && (macros_->DoIdle(Idle::urgent) || macros_->DoIdle(Idle::rare));
}

bool WPelitrexApp::OnIdle(long count) {
  if (CZozivorDoc::s_bVBAOptimization) return false;
  PostPendingClose();
  const bool macrosWantMore = letMacrosIdle(count);
  const bool wantsMore = WVGApp::OnIdle(count);
  // Work that never ends must not take a whole processor.
  if (macrosWantMore && count > 10) messageLoop::waitAtMost(std::chrono::milliseconds(100));
  return macrosWantMore || wantsMore;
}

bool WPelitrexApp::PreTranslateMessage(MSG& message) {
  return (macros_ && macros_->PreTranslateMessage(message)) || WVGApp::PreTranslateMessage(message);
}

bool WPelitrexApp::agreesToEnd() {
  // While a macro runs nobody is asked: that is done once, when it has come to its end.
  isClosePending_ = macros_ && !macros_->MayTerminate();
  if (isClosePending_ || !announce({Occasion::mayQuit})) return false;
  if (WVGApp::QueryCloseApplication()) return true;
  // He has thought better of it, also of those that he was asked about first.
  for (CDocument* const each : documents()) static_cast<WVGDoc*>(each)->file().goOn();
  return false;
}

bool WPelitrexApp::QueryCloseApplication() {
  if (!agreesToEnd()) return false;
  announce({Occasion::quitting});
  return true;
}

void WPelitrexApp::PostPendingClose() {
  if (macros_ && !macros_->MayTerminate()) return;
  if (std::exchange(isClosePending_, false) && m_pMainWnd) m_pMainWnd->PostMessage(WM_CLOSE);
}
