#include "module/effects/LensPanel.h"

#include <algorithm>

#include "base/Strings.h"
#include "effects/lens/Lens.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/dialogs/LensPanel.h"
#include "names/texts/effects.h"
#include "panels/BoundPage.h"
#include "tools/base/Creation.h"

namespace {

using fills::Lens;
using fills::LensKind;

/// As the list shows them, after "none".
struct Kind {
  LensKind kind;
  TextId name;
  /// Of the rate; equal ones for kinds without any.
  double least;
  double most;
  double usual;
  int colours;
};
constexpr Kind kinds[] = {
    {LensKind::brighten, texts::lensBrighten, -100, 100, 50, 0},
    {LensKind::addColour, texts::lensAddColour, 0, 100, 50, 1},
    {LensKind::limitColour, texts::lensLimitColour, 0, 100, 50, 1},
    {LensKind::mapColours, texts::lensMapColours, 0, 0, 0, 2},
    {LensKind::fishEye, texts::lensFishEye, -1000, 1000, 100, 0},
    {LensKind::heatMap, texts::lensHeatMap, 0, 100, 0, 0},
    {LensKind::invert, texts::lensInvert, 0, 0, 0, 0},
    {LensKind::magnify, texts::lensMagnify, 0.1, 100, 2, 0},
    {LensKind::tintedGrey, texts::lensTintedGrey, 0, 0, 0, 1},
    {LensKind::transparency, texts::lensTransparency, 0, 100, 50, 1},
    {LensKind::wireframe, texts::lensWireframe, 0, 0, 0, 2},
};

/// Every change shows at once.
class LensPanel : public panels::BoundPage {
 public:
  LensPanel() : BoundPage(dialogs::lensPanel) {}

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_IDLEUPDATECMDUI) refresh();
    return BoundPage::WindowProc(message, wParam, lParam);
  }

 protected:
  using enum dialogs::LensPanel::Control;

  void bind() override {
    bindChoice(
        kindList,
        {texts::lensNone, texts::lensBrighten, texts::lensAddColour, texts::lensLimitColour,
         texts::lensMapColours, texts::lensFishEye, texts::lensHeatMap, texts::lensInvert,
         texts::lensMagnify, texts::lensTintedGrey, texts::lensTransparency, texts::lensWireframe},
        [this] { return place_; },
        [this](int place) {
          place_ = std::max(place, 0);
          if (const Kind* kind = chosen()) {
            lens_.kind = kind->kind;
            lens_.rate = kind->usual;
          }
          apply();
        });
    bindNumber(
        rateBox, {.range = {-1000, 1000}, .text = {.decimals = 1}}, [this] { return lens_.rate; },
        [this](double rate) {
          if (const Kind* kind = chosen()) lens_.rate = std::clamp(rate, kind->least, kind->most);
          apply();
        });
    bindColour(
        firstColour, false, [this] { return lens_.first; },
        [this](colour::Colour colour) {
          lens_.first = colour;
          apply();
        });
    bindColour(
        secondColour, false, [this] { return lens_.second; },
        [this](colour::Colour colour) {
          lens_.second = colour;
          apply();
        });
    bindCheck(
        freezes, [this] { return isFrozen_; },
        [this](bool on) {
          isFrozen_ = on;
          apply();
        });
    bindCheck(
        keepsPage, [this] { return !lens_.changesPage; },
        [this](bool on) {
          lens_.changesPage = !on;
          apply();
        });
  }

  void showRest() override {
    const Kind* kind = chosen();
    const bool canApply = document() != nullptr;
    enableItem(kindList, canApply);
    enableItem(rateBox, canApply && kind && kind->least < kind->most);
    enableItem(firstColour, canApply && kind && kind->colours > 0);
    enableItem(secondColour, canApply && kind && kind->colours > 1);
    for (const int id : {freezes, keepsPage}) enableItem(id, canApply && kind);
  }

 private:
  const Kind* chosen() const { return place_ > 0 ? &kinds[place_ - 1] : nullptr; }

  /// Null while nothing is selected that can be a lens.
  static WVGDoc* document() {
    WVGDoc* document = GetActiveVGDoc();
    const document::Node* node =
        document ? document->version().find(document->selection().first()) : nullptr;
    return node && effects::canTakeLens(document->version(), *node) ? document : nullptr;
  }

  void apply() {
    WVGDoc* target = document();
    if (!target) return;
    tools::report(chosen() ? LogLensSet(*target, lens_, isFrozen_) : LogLensClear(*target));
    refresh();
  }

  /// What the selected object has; its own choice stays while that has no lens.
  void refresh() {
    const WVGDoc* target = document();
    const document::Node* node =
        target ? target->version().find(target->selection().first()) : nullptr;
    const auto lens = node ? effects::lensOf(target->version(), *node) : nullptr;
    const bool isFrozen = node && effects::isFrozenLens(*node);
    const int place =
        lens ? int(std::ranges::find(kinds, lens->kind, &Kind::kind) - std::begin(kinds)) + 1 : 0;
    const document::NodeId id = node ? node->id : document::noNode;
    if (id == shownFor_ && place == place_ && isFrozen == isFrozen_ && (!lens || *lens == lens_)) {
      return;
    }
    shownFor_ = id;
    place_ = place;
    isFrozen_ = isFrozen;
    if (lens) lens_ = *lens;
    show();
  }

  int place_ = 0;
  Lens lens_{.first = colour::Colour::black(), .second = colour::Colour::white()};
  bool isFrozen_ = false;
  document::NodeId shownFor_ = document::noNode;
};

}  // namespace

void registerLensPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({dockerIds::lens, loadString(texts::lensPanel), [](CWnd& parent) {
                          auto panel = std::make_unique<LensPanel>();
                          panel->Create(dialogs::lensPanel, &parent);
                          return panel;
                        }});
}

void addLensCommands(FrameCommands& map) {
  map.command(cmd::lens, [](CMainFrame& frame) { frame.ToggleDocker(dockerIds::lens); })
      .update(cmd::lens, [](CMainFrame& frame, CCmdUI& ui) {
        ui.SetCheck(frame.isDockerVisible(dockerIds::lens));
      });
}
