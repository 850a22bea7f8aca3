// Marks where the links of the shown page are, for as long as the user wants to see that.

#include <ranges>

#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/shapes/PagePaths.h"
#include "filters/Outgoing.h"
#include "geometry/Shapes.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGView.h"
#include "module/web/ClickAreas.h"
#include "module/web/Web.h"
#include "names/commands.h"

namespace web {

namespace {

using document::Node;

struct Mark {
  geometry::Path outline;
  display::Pixel line = Tarmis::accent;
  display::Pixel area = display::clearPixel;
};

// Used as alpha for areas with a colour of their own. The usual area takes half of it, 0x28 or 40,
// as the factor for the accent colour.
constexpr unsigned pale = 0x50;

display::Pixel paleAccent() {
  return display::scaled(Tarmis::accent, pale / 2);
}

display::Pixel pixelOf(const colour::Colour& colour, unsigned alpha, display::Pixel usual) {
  // A default colour stands for none chosen, and then the usual pixel is taken unchanged, with its
  // own alpha.
  if (colour == colour::Colour()) return usual;
  const colour::Rgb rgb = colour::Conversion::plain()->rgb(colour);
  return display::pixel(rgb.red, rgb.green, rgb.blue, alpha);
}

// One object serves all views. follow() moves it to the view at hand and collects the marks, and
// Draw() paints them without looking at the drawing.
class LinkMarks : public Tarmis::CBaseTransientObject {
 public:
  /// Follows the drawing in idle turns; nothing to do when it has not changed.
  bool follow() {
    // When the marks are switched off the view counts as missing. The steps below then take the
    // object out of its window and clear the marks.
    WVGView* const view =
        g_pVGApp->GetAppPrefs().GetShowUrlImageMap() ? GetActiveVGView() : nullptr;
    const document::Version now = view ? view->GetDocument()->version() : document::Version();
    const HWND window = view ? view->GetSafeHwnd() : HWND();
    const document::NodeId page = view ? now.data().activePage : document::noNode;
    // Window, page and version must all be unchanged. Without a view the version does not count.
    if (window == window_ && page == page_ && (!view || now.isSameAs(version_))) return false;
    if (window != window_) {
      // The window may have been closed in the meantime. Then no view is found for its handle, and
      // there is nothing to remove.
      if (auto* const before = CWnd::FromHandle<WVGView>(window_)) {
        before->GetTransientObjectMgr().RemoveObject(*this);
        before->GetTransientObjectMgr().UpdateObjects();
      }
      if (view) view->GetTransientObjectMgr().AddObject(*this);
    }
    // Set after the move, which still needs the old handle.
    window_ = window;
    page_ = page;
    version_ = now;
    marks_.clear();
    if (!view) return false;
    // Where a click leads in what the user gives to others.
    const filters::Seen seen = filters::Outgoing(view->GetDocument()->drawing()).seenInSmall();
    // The nodes belong to the version that is seen, not to the one of the document, so look() is
    // given that version.
    seen.forEachOn(page, [&](const Node& node) { look(seen.version(), node); });
    changed();
    view->GetTransientObjectMgr().UpdateObjects();
    return false;
  }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    for (const Mark& mark : marks_) {
      surface.PushPenStyle({.colour = mark.line, .dotted = true});
      surface.PushBrushStyle({.colour = mark.area});
      // Outline and area are drawn in one go with both styles in force, and the styles are taken
      // off in reverse order.
      surface.DrawCurve(mark.outline);
      surface.PopBrushStyle();
      surface.PopPenStyle();
    }
  }

 private:
  void look(const document::Version& version, const Node& node) {
    // A node can give several marks: one for each linked piece of its text and one for its own
    // address.
    for (const LinkedLetters& letters : linkedLettersOf(node)) {
      geometry::Path outline;
      // There must be at least one corner. With four, the path starts at the first, has three
      // lines and is closed by the fourth.
      outline.moveTo(rounded(letters.corners.front()));
      for (const RealPoint corner : letters.corners | std::views::drop(1))
        outline.lineTo(rounded(corner));
      outline.close();
      marks_.push_back({.outline = std::move(outline), .area = paleAccent()});
    }
    // The address comes from the node that linkedBy() gives, but the outline below is that of the
    // node itself.
    const URLINFO url = document::webAddressOf(document::linkedBy(version, node));
    if (!url.address.empty()) {
      geometry::Path outline = url.region == URLINFO::Region::shape
                                   ? document::pathOnPage(version, node)
                                   : geometry::Path();
      // Serves links that cover the rectangle, and also shapes for which there is no path.
      if (outline.isEmpty()) outline = geometry::rectangle(version.box(node));
      outline = seenOf(version, node, std::move(outline));
      // The line gets full alpha, the area the pale one. Each falls back to the accent when the
      // link has no colour for it.
      marks_.push_back({std::move(outline), pixelOf(url.foreground, 0xFF, Tarmis::accent),
                        pixelOf(url.background, pale, paleAccent())});
    }
  }

  // A handle rather than a pointer, so that a view that is gone can be noticed.
  HWND window_{};
  document::NodeId page_ = document::noNode;
  document::Version version_;
  std::vector<Mark> marks_;
};

}  // namespace

void showLinkAreas() {
  addCommands<WVGApp>([](CommandMap<WVGApp>& map) {
    // This merely flips the setting. The marks appear or go when follow() runs in the next idle
    // turn.
    map.command(cmd::showLinkAreas,
                [](WVGApp& app) {
                  WPrefsApp& preferences = app.GetAppPrefs();
                  preferences.SetShowUrlImageMap(!preferences.GetShowUrlImageMap());
                })
        .update(cmd::showLinkAreas, [](WVGApp& app, CCmdUI& ui) {
          ui.Enable();
          ui.SetCheck(app.GetAppPrefs().GetShowUrlImageMap());
        });
  });
  onIdle([] {
    // Static, so that what was last followed is still known in the next idle turn.
    static LinkMarks marks;
    return marks.follow();
  });
}

}  // namespace web
