/*
 * Keeps the side of thumbnails in the settings and lets the user choose it from presets, by typing
 * or by pulling a corner of a sample. All three ways meet in the dialog's show(), which limits the
 * side and brings the controls into line with it. Controls may report such changes as if the user
 * had made them, so values are compared before anything is set again. Only OK saves the side, and
 * then thumbnailSizeChanged() tells those who listen.
 */
#include "module/scrapbook/ThumbnailSizeDialog.h"

#include "base/Settings.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "names/dialogs/ThumbnailSize.h"
#include "names/texts/scrapbook.h"
#include "surface/Icons.h"
#include "windows/PaintDC.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CSpinButtonCtrl.h"

namespace scrapbook {
namespace {

namespace ui = dialogs::ThumbnailSize;

// OnPreset() takes the position in the box as an index here, so the box must list these first and
// in this order.
constexpr std::pair<int, TextId> presets[] = {
    {32, texts::browseSmall}, {64, texts::browseMedium}, {largestThumbnail, texts::browseLarge}};
// Half the side of the squares at the corners, which are therefore drawn 6 pixels wide.
constexpr int handle = 3;

constexpr auto section = "ScrapBook", key = "Thumbnail size";

}  // namespace

int thumbnailSize() {
  constexpr int usual = 64;
  const auto kept = Settings(g_pVGApp->settingsFile()).number(section, key).value_or(usual);
  // Limited while it still has 64 bits: a huge number in the settings would otherwise change its
  // value on becoming an int, before the limits apply.
  return int(std::clamp<std::int64_t>(kept, smallestThumbnail, largestThumbnail));
}

Event<>& thumbnailSizeChanged() {
  static Event<> event;
  return event;
}

bool chooseThumbnailSize() {
  ThumbnailSizeDialog dialog(thumbnailSize());
  if (dialog.DoModal() != IDOK) return false;
  Settings settings(g_pVGApp->settingsFile());
  settings.set(section, key, dialog.side);
  (void)settings.save();
  // Told after saving, so that whoever calls thumbnailSize() in answer gets the new side.
  thumbnailSizeChanged().tell();
  return true;
}

const MessageMap& ThumbnailSample::GetMessageMap() const {
  using Sample = ThumbnailSample;
  static const auto map = MessageMapOf<Sample>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &Sample::OnPaint)
                              .message(WM_MOUSEMOVE, &Sample::OnMouseMove)
                              .message(WM_LBUTTONDOWN,
                                       [](Sample& sample, WPARAM, LPARAM point) {
                                         sample.isPulled_ = sample.isCorner(point.point());
                                         // With the capture, moves and the release arrive here
                                         // even when the pointer has left the sample.
                                         if (sample.isPulled_) sample.SetCapture();
                                       })
                              .message(WM_LBUTTONUP, [](Sample& sample) {
                                if (std::exchange(sample.isPulled_, false)) ReleaseCapture();
                              });
  return map;
}

void ThumbnailSample::show(int side) {
  if (std::exchange(side_, side) != side) Invalidate();
}

// The square stays in the middle: a side of 64 in a room 200 wide reaches from 68 to 132.
// OnMouseMove() relies on this when it works out the side from the pointer.
PixelRect ThumbnailSample::square() const {
  const PixelRect room = GetClientRect();
  const int left = (room.width() - side_) / 2, top = (room.height() - side_) / 2;
  return {left, top, left + side_, top + side_};
}

bool ThumbnailSample::isCorner(PixelPoint at) const {
  const PixelRect box = square();
  // Up to 6 pixels away counts, twice as far as the drawn squares reach from the corner, so that
  // they are easier to catch.
  const auto isNear = [](int a, int b) { return std::abs(a - b) <= 2 * handle; };
  return (isNear(at.x, box.left) || isNear(at.x, box.right)) &&
         (isNear(at.y, box.top) || isNear(at.y, box.bottom));
}

void ThumbnailSample::OnMouseMove(WPARAM, LPARAM point) {
  const PixelPoint at = point.point();
  const PixelRect room = GetClientRect();
  if (isPulled_ && pulled) {
    // The side is twice the distance from the middle: at x = 150 in a room 200 wide, |300 - 200|
    // gives 100. The larger of both directions counts, since the sample is a square.
    const int across = std::abs(2 * at.x - room.width()), down = std::abs(2 * at.y - room.height());
    return pulled(std::max(across, down));
  }
  // Left and above, or right and below, are the two corners on the falling diagonal.
  const bool isFalling = (2 * at.x < room.width()) == (2 * at.y < room.height());
  SetCursor(!isCorner(at) ? Cursor::arrow : isFalling ? Cursor::diagonalDown : Cursor::diagonalUp);
}

void ThumbnailSample::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect room = GetClientRect(), box = square();
  dc.FillSolidRect(room, colours.base);
  dc.FrameRect(room, colours.border);
  dc.DrawTransparent(box, surface::icon("image-x-generic", side_, GetScale()));
  dc.FrameRect(box, colours.border);
  for (const int x : {box.left, box.right}) {
    for (const int y : {box.top, box.bottom})
      dc.FillSolidRect({x - handle, y - handle, x + handle, y + handle}, colours.highlight);
  }
}

ThumbnailSizeDialog::ThumbnailSizeDialog(int now) : CDialog(dialogs::thumbnailSize), side(now) {}

const MessageMap& ThumbnailSizeDialog::GetMessageMap() const {
  using Dialog = ThumbnailSizeDialog;
  static const auto map = MessageMapOf<Dialog>(CDialog::GetMessageMap())
                              .control(CBN_SELCHANGE, ui::preset, &Dialog::OnPreset)
                              .control(EN_CHANGE, ui::pixels, &Dialog::OnTyped);
  return map;
}

bool ThumbnailSizeDialog::OnInitDialog() {
  // The field tells of its range as if the user had typed.
  const int now = side;
  std::vector<std::string> names;
  for (const auto& [size, name] : presets) names.push_back(loadString(name));
  names.push_back(loadString(texts::browseOwnSize));
  GetDlgItem<CComboBox>(ui::preset)->SetStrings(names);
  GetDlgItem<CSpinButtonCtrl>(ui::pixels)->SetRange(smallestThumbnail, largestThumbnail);
  sample_.SubclassDlgItem(ui::sample, *this);
  sample_.pulled = [this](int wanted) { show(wanted); };
  // Brings back the side given at the start, which OnTyped() may have replaced while the range was
  // set.
  show(now);
  return CDialog::OnInitDialog();
}

void ThumbnailSizeDialog::show(int wanted) {
  side = std::clamp(wanted, smallestThumbnail, largestThumbnail);
  auto& pixels = *GetDlgItem<CSpinButtonCtrl>(ui::pixels);
  // Left alone when it already holds the side, so that the field isn't rewritten under the user's
  // hands.
  if (pixels.GetPos() != side) pixels.SetPos(side);
  // A side that is no preset leads to the end of the three, index 3, which is the entry for a size
  // of one's own.
  const auto preset = std::ranges::find(presets, side, &std::pair<int, TextId>::first);
  GetDlgItem<CComboBox>(ui::preset)->SetCurSel(int(preset - std::begin(presets)));
  sample_.show(side);
}

void ThumbnailSizeDialog::OnPreset() {
  const auto chosen = std::size_t(GetDlgItem<CComboBox>(ui::preset)->GetCurSel());
  // The entry for a size of one's own lies just past the presets and changes nothing, nor does an
  // empty choice, whose -1 becomes a huge index.
  if (chosen < std::size(presets)) show(presets[chosen].first);
}

void ThumbnailSizeDialog::OnTyped() {
  const int typed = GetDlgItem<CSpinButtonCtrl>(ui::pixels)->GetPos();
  if (typed != side) show(typed);
}

void ThumbnailSizeDialog::OnOK() {
  side = GetDlgItem<CSpinButtonCtrl>(ui::pixels)->GetPos();
  EndDialog(IDOK);
}

}  // namespace scrapbook
