// What stands in a panel beside the drawing: a dialog without a frame, drawn like all others, that
// is told when to look again.
//
//   class MarksPanel : public WDrawDockPPage {
//    public:
//     MarksPanel() : WDrawDockPPage(dialogs::marks) {}
//
//    protected:
//     void Refresh() override { ... shows what the drawing holds now ... }
//   };
//
//   frame.registerDocker(
//       {.id = marksPanel, .make = framework::panel<MarksPanel>(), .command = cmd::showMarks});
#pragma once

#include "framework/Docker.h"
#include "windows/dialogs/CDialog.h"

/// Something has changed that panels may show. For panels that know codes wParam says what, and
/// lParam carries more about it.
constexpr UINT WM_DOCKEREVENT = 0x5094;
/// Units or other settings have changed.
constexpr UINT WM_DOCKERSETTINGS = 0x400E;
/// The pages of the properties read everything again, also what the user has typed there.
constexpr UINT WM_DOCKERRELOAD = 0x4032;
/// A panel that floats takes the size that its content wants.
constexpr UINT WM_DOCKERSIZE = 0x43D;

class WDrawDockPPage : public CDialog {
 public:
  /// Sees every message of the page first. Without an answer it is left to the page.
  using Procedure = std::function<std::optional<LRESULT>(CWnd& page, const MSG& message)>;

  explicit WDrawDockPPage(int templateId, Procedure procedure = {})
      : CDialog(templateId), procedure_(std::move(procedure)) {}

  enum class DockPos { top, bottom, left, right, floating };
  DockPos GetDockPos() const;
  /// Where the user may put the panel. One that is high and narrow belongs to the sides.
  enum class DockType { anywhere = 0, sides = 4 };
  void SetDockType(DockType type);
  /// The user sees nothing of it: it lies behind another panel, or is rolled up.
  bool IsWindowMinimized() const { return !IsWindowVisible(); }
  /// What its tab says, for panels that have several faces; before, that is their command's
  /// caption.
  void SetTabTextString(const std::string& text);

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

 protected:
  /// Looks at everything anew. It comes at first, and whenever the program comes to rest after
  /// something has changed. A panel out of sight waits until it is seen again.
  virtual void Refresh() {}
  /// A single event, at once and only while the panel is in sight. True: the panel has followed it
  /// and needs no Refresh.
  virtual bool OnDockerEvent(int /*code*/, const LPARAM&) { return false; }

  // A panel is not left by Enter or Escape.
  void OnOK() override {}
  void OnCancel() override {}

 private:
  Procedure procedure_;
  bool isOutdated_ = true;
};

namespace framework {

/// Makes the panel when it is first shown.
template <class Page>
MakeWindow panel() {
  return [](CWnd& place) -> std::unique_ptr<CWnd> {
    auto page = std::make_unique<Page>();
    if (!page->Create(page->templateId(), &place)) return nullptr;
    return page;
  };
}

}  // namespace framework
