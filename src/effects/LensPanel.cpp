#include "module/effects/LensPanel.h"

#include <algorithm>

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/Paper.h"
#include "document/Reach.h"
#include "effects/lens/Lens.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/effects/LensPreview.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/dialogs/LensPanel.h"
#include "names/texts/effects.h"
#include "panels/BoundPage.h"
#include "panels/ColourComboBox.h"
#include "tools/base/Creation.h"
#include "tools/lens/LensViewPoint.h"
#include "windows/controls/CStatic.h"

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

/// What shows other places changes the empty page with them.
bool canKeepPage(const Kind& kind) {
  return kind.kind != LensKind::fishEye && kind.kind != LensKind::magnify;
}

constexpr std::size_t mostObjects = 201;

bool hasInk(const document::Node& node) {
  const bool isFilledSo =
      node.fill &&
      std::ranges::any_of(node.fill->colours(), [](const auto* each) { return each->isSpot(); });
  return isFilledSo || (node.outline && !node.outline->isNone() && node.outline->colour.isSpot());
}

/// Whether a lens on the object would show spot colours, its own among them.
bool liesOnInks(const document::Version& version, const document::Node& object) {
  const document::Node* const page = version.pageOf(object);
  if (!page) return false;
  const auto below = version.objectsIn(*page, version.box(object));
  return std::ranges::any_of(below, [&](const document::Node* each) {
    return hasInk(*each) && !version.isBehind(object, *each);
  });
}

/// A right click on it chooses the colour of what the sample lens lies on.
class Preview : public CStatic {
 public:
  colour::Colour sample = colour::Colour::rgb(11, 114, 133);
  std::function<void()> changed;

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<Preview>(CStatic::GetMessageMap()).message(WM_RBUTTONUP, &Preview::choose);
    return map;
  }

 private:
  void choose() {
    const auto chosen = panels::askForColour(*GetParent(), GetWindowRect(), sample, false);
    if (!chosen) return;
    sample = *chosen;
    changed();
  }
};

/// Its settings wait for "Apply", unless the user wants to see each change at once.
class LensPanel : public panels::BoundPage {
 public:
  LensPanel() : BoundPage(dialogs::lensPanel) {}
  ~LensPanel() override { LeaveLensViewPointEditing(); }

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_IDLEUPDATECMDUI) {
      refresh();
      if (seen_ != selectionNow()) showPreview();
    }
    return BoundPage::WindowProc(message, wParam, lParam);
  }

 protected:
  using enum dialogs::LensPanel::Control;

  void bind() override {
    preview_.SubclassDlgItem(preview, *this);
    preview_.changed = [this] { showPreview(); };
    bindChoice(
        kindList,
        {texts::lensNone, texts::lensBrighten, texts::lensAddColour, texts::lensLimitColour,
         texts::lensMapColours, texts::lensFishEye, texts::lensHeatMap, texts::lensInvert,
         texts::lensMagnify, texts::lensTintedGrey, texts::lensTransparency, texts::lensWireframe},
        [this] { return place_; },
        [this](int place) {
          place_ = std::max(place, 0);
          LeaveLensViewPointEditing();
          if (const Kind* kind = chosen()) {
            lens_.kind = kind->kind;
            lens_.rate = kind->usual;
            if (!canKeepPage(*kind)) lens_.changesPage = true;
          }
          changed();
        });
    bindNumber(
        rateBox, {.range = {-1000, 1000}, .text = {.decimals = 1}}, [this] { return lens_.rate; },
        [this](double rate) {
          if (const Kind* kind = chosen()) lens_.rate = std::clamp(rate, kind->least, kind->most);
          changed();
        });
    bindColours();
    bindViewPoint();
    bindSwitch(
        freezes, [this] { return isFrozen_; }, [this](bool on) { isFrozen_ = on; });
    bindSwitch(
        keepsPage, [this] { return !lens_.changesPage; },
        [this](bool on) { lens_.changesPage = !on; });
    bindCheck(
        appliesAtOnce, [] { return preferences().GetAutoApplyLensDocker(); },
        [this](bool on) {
          preferences().SetAutoApplyLensDocker(on);
          if (on && isPending_) apply();
        });
    bindButton(applyLens, [this] {
      if (takeTyped()) applyNow();
    });
  }

  // The panel stays open.
  void OnOK() override { applyNow(); }
  void OnCancel() override {}

  void showRest() override {
    const Kind* kind = chosen();
    const bool canApply = document() != nullptr;
    const bool isLens = canApply && kind;
    const bool isWireframe = isLens && kind->kind == LensKind::wireframe;
    const bool isMap = isLens && kind->kind == LensKind::mapColours;
    enableItem(kindList, canApply);
    enableItem(rateBox, isLens && kind->least < kind->most);
    enableItem(wayList, isMap);
    enableItem(swapColours, isMap);
    enableItem(firstColour, isLens && kind->colours > 0 && !(isWireframe && lens_.first.isNone()));
    enableItem(secondColour,
               isLens && kind->colours > 1 && !(isWireframe && lens_.second.isNone()));
    for (const int id : {keepsOutline, keepsFill}) enableItem(id, isWireframe);
    enableItem(hasViewPoint, isLens);
    // What lies below an object that moves changes from frame to frame.
    enableItem(freezes, isLens && !(document()->version().data().timeLineEnds &&
                                    selection::any(*document(), document::isKeyFrame)));
    for (const int id : {viewPointX, viewPointY, moveViewPoint}) {
      enableItem(id, isLens && lens_.viewPoint);
    }
    SetDlgItemText(moveViewPoint, loadString(IsEditingLensViewPoint() ? texts::lensViewPointDone
                                                                      : texts::lensMoveViewPoint));
    enableItem(keepsPage, isLens && canKeepPage(*kind));
    // What is shown can be given to all that are selected, also when the first one has it.
    enableItem(applyLens, canApply && !preferences().GetAutoApplyLensDocker());
    showPreview();
  }

 private:
  static WPrefsApp& preferences() { return g_pVGApp->GetAppPrefs(); }

  void measureAsRulers() {
    const WPrefsDoc& rulers = document()->version().preferences();
    for (const int id : {viewPointX, viewPointY}) {
      WNumbox& box = *GetDlgItem<WNumbox>(id);
      NumberFormat format = drawnLength(rulers, box.format().range, id == viewPointY);
      format.units = box.format().units;
      if (format != box.format()) box.SetFormat(format);
    }
  }

  const Kind* chosen() const { return place_ > 0 ? &kinds[place_ - 1] : nullptr; }

  void bindSwitch(int id, Get<bool> get, const Set<bool>& set) {
    bindCheck(id, std::move(get), [this, set](bool on) {
      set(on);
      changed();
    });
  }

  void bindColours() {
    bindChoice(
        wayList, {texts::effectStraight, texts::effectClockwise, texts::effectAnticlockwise},
        [this] { return int(lens_.way); },
        [this](int place) {
          lens_.way = fills::FountainBlend(std::max(place, 0));
          changed();
        });
    for (const auto& [id, colour] :
         {std::pair(firstColour, &Lens::first), std::pair(secondColour, &Lens::second)}) {
      bindColour(
          id, false, [this, colour = colour] { return lens_.*colour; },
          [this, colour = colour](colour::Colour chosen) {
            lens_.*colour = chosen;
            changed();
          });
    }
    bindButton(swapColours, [this] {
      std::swap(lens_.first, lens_.second);
      changed();
    });
    // Where no colour is given the objects keep their own.
    for (const auto& [id, colour] :
         {std::pair(keepsOutline, &Lens::first), std::pair(keepsFill, &Lens::second)}) {
      bindSwitch(
          id, [this, colour = colour] { return (lens_.*colour).isNone(); },
          [this, colour = colour](bool on) { showColour(lens_, colour, !on); });
    }
  }

  void bindViewPoint() {
    bindSwitch(
        hasViewPoint, [this] { return lens_.viewPoint.has_value(); },
        [this](bool on) {
          LeaveLensViewPointEditing();
          lens_.viewPoint = on ? std::optional(middle()) : std::nullopt;
        });
    const auto bindPlace = [this](int id, std::int32_t Point::*side, double (*origin)()) {
      bindNumber(
          id, panels::lengths(Unit::millimetre, -35'000'000, 35'000'000),
          [this, side, origin] {
            return lens_.viewPoint ? (*lens_.viewPoint).*side - origin() : 0;
          },
          [this, side, origin](double value) {
            if (!lens_.viewPoint) return;
            (*lens_.viewPoint).*side = toUnit(value + origin());
            MoveLensViewPoint(*lens_.viewPoint);
            changed();
          });
    };
    bindPlace(viewPointX, &Point::x, [] {
      const WVGDoc* drawing = GetActiveVGDoc();
      return drawing ? double(zeroOf(drawing->version()).x) : 0;
    });
    bindPlace(viewPointY, &Point::y, [] {
      const WVGDoc* drawing = GetActiveVGDoc();
      return drawing ? double(zeroOf(drawing->version()).y) : 0;
    });
    bindButton(moveViewPoint, [this] {
      if (IsEditingLensViewPoint()) {
        LeaveLensViewPointEditing();
      } else if (lens_.viewPoint) {
        EnterLensViewPointEditing({.place = *lens_.viewPoint,
                                   .moved =
                                       [this](Point place) {
                                         lens_.viewPoint = place;
                                         isPending_ = true;
                                         show();
                                       },
                                   .dropped = [this] { changed(); },
                                   .ended = [this] { show(); }});
      }
      show();
    });
  }

  /// Null while nothing is selected that can be a lens.
  static WVGDoc* document() {
    WVGDoc* document = GetActiveVGDoc();
    const document::Node* node = selected();
    return node && effects::canTakeLens(document->version(), *node) ? document : nullptr;
  }
  static const document::Node* selected() {
    const WVGDoc* document = GetActiveVGDoc();
    return document ? document->version().find(document->selection().first()) : nullptr;
  }
  static Point middle() {
    const document::Node* node = selected();
    return node ? rounded(GetActiveVGDoc()->version().box(*node).centre()) : Point();
  }

  void changed() {
    isPending_ = true;
    preferences().GetAutoApplyLensDocker() ? apply() : show();
  }

  void applyNow() {
    LeaveLensViewPointEditing();
    apply();
  }

  void apply() {
    WVGDoc* target = document();
    if (!target) return;
    const auto& ids = target->selection().ids();
    if (objectsMeant(target->version(), ids, document::toChange).size() > mostObjects) {
      return ShowWarningText(loadString(texts::lensTooManyObjects));
    }
    warnOfInks(*target);
    tools::report(applied(*target));
    isPending_ = false;
    refresh();
    show();
  }

  /// Once for each object, as it becomes a lens.
  void warnOfInks(const WVGDoc& target) const {
    if (!chosen() || !preferences().GetWarnUserForSpotLens()) return;
    const bool isMeant =
        selection::any(target, [](const document::Version& version, const document::Node& node) {
          return !effects::lensOf(version, node) && liesOnInks(version, node);
        });
    if (!isMeant) return;
    bool notAgain = false;
    RunWarningDialog({}, loadString(texts::lensOnInks), notAgain, false);
    preferences().SetWarnUserForSpotLens(!notAgain);
  }

  /// What was changed goes to each lens, and leaves plain objects as they are. Where nothing was,
  /// or the first one is plain, all get what is shown.
  Result applied(WVGDoc& target) const {
    if (!chosen()) return LogLens(target, Each<Lens>::gone());
    if (!isPending_ || !shown_) return LogLens(target, Each<Lens>::alike(lens_), isFrozen_);
    return LogLens(target, Each<Lens>::changed(*shown_, lens_),
                   isFrozen_ == isShownFrozen_ ? std::nullopt : std::optional(isFrozen_));
  }

  /// What the selected object has. The user's own settings stay until another one is selected.
  void refresh() {
    const WVGDoc* target = document();
    const document::Node* node = target ? selected() : nullptr;
    if (target) measureAsRulers();
    // In another drawing the same number means another object.
    const WNodeHandle handle = node ? target->handle(*node) : WNodeHandle();
    const bool isOther = !(handle == shownFor_);
    if (!isOther && isPending_) return;
    const auto lens = node ? effects::lensOf(target->version(), *node) : nullptr;
    const bool isFrozen = node && effects::isFrozenLens(*node);
    shown_ = lens ? std::optional(*lens) : std::nullopt;
    isShownFrozen_ = isFrozen;
    const int place =
        lens ? int(std::ranges::find(kinds, lens->kind, &Kind::kind) - std::begin(kinds)) + 1 : 0;
    if (!isOther && place == place_ && isFrozen == isFrozen_ && (!lens || *lens == lens_)) {
      return;
    }
    if (isOther) LeaveLensViewPointEditing();
    shownFor_ = handle;
    isPending_ = false;
    place_ = place;
    isFrozen_ = isFrozen;
    if (lens) {
      lens_ = *lens;
      lens_.viewPoint ? MoveLensViewPoint(*lens_.viewPoint) : LeaveLensViewPointEditing();
    } else if (isOther) {
      lens_.viewPoint.reset();
      lens_.changesPage = true;
      for (const auto colour : {&Lens::first, &Lens::second}) showColour(lens_, colour, true);
      // A new lens begins with the colour of its object.
      const auto* plain = node && node->fill ? node->fill->as<fills::Uniform>() : nullptr;
      if (plain) lens_.first = plain->colour;
    }
    show();
  }

  /// Another number after each change of what is selected.
  static std::uint64_t selectionNow() {
    const WVGDoc* drawing = GetActiveVGDoc();
    return drawing ? drawing->GetSelectionInfo().GetSelectionSerial() : 0;
  }

  void showPreview() {
    seen_ = selectionNow();
    const WVGDoc* drawing = GetActiveVGDoc();
    const bool isOne = document() && drawing->selection().size() == 1;
    constexpr PixelSize size{160, 120};
    preview_.SetBitmap(
        RenderLensPreviewImage(drawing ? drawing->version() : document::Version(),
                               isOne ? drawing->selection().first() : document::noNode,
                               chosen() ? &lens_ : nullptr, preview_.sample, size));
  }

  Preview preview_;
  std::uint64_t seen_ = 0;
  int place_ = 0;
  Lens lens_{.first = colour::Colour::black(), .second = colour::Colour::white()};
  bool isFrozen_ = false;
  /// What the selected object had before they were changed; none for a plain one.
  std::optional<Lens> shown_;
  bool isShownFrozen_ = false;
  /// There are settings that the drawing has not got.
  bool isPending_ = false;
  WNodeHandle shownFor_;
};

}  // namespace

void registerLensPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = dockerIds::lens,
                        .caption = loadString(texts::lensPanel),
                        .make =
                            [](CWnd& parent) {
                              auto panel = std::make_unique<LensPanel>();
                              panel->Create(dialogs::lensPanel, &parent);
                              return panel;
                            },
                        .command = cmd::lens});
}
