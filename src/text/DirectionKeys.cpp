/*
 * Gathers the keys that go down as bits in `pressed` and weighs them when a key comes up.
 * ApplyRtlDirectionKeys then sets the text direction if they were Control and one Shift key alone.
 * Keys, clicks or the wheel used meanwhile add a bit that spoils the pair. The state is shared by
 * all views, so losing the focus clears the keys.
 */
#include "module/text/DirectionKeys.h"

#include "document/TUSR.h"
#include "module/selection/text/TextAttributes.h"
#include "text/Breaks.h"
#include "tools/base/Creation.h"
#include "windows/Keyboards.h"
#include "windows/Keys.h"

namespace {

/// What was pressed since a key last came up.
enum Pressed { control = 1, leftShift = 2, rightShift = 4, other = 8 };
int pressed = 0;
bool isButtonHeld = false;

/// Where the desktop keeps its keyboards to itself, the text tells.
bool writesRightToLeft(WVGDoc& document) {
  const CurrentText& now = currentText(document);
  if (now.attributes.paragraph.isRightToLeft || hasRightToLeftKeyboard()) return true;
  if (now.texts.empty()) return false;
  const TEXT& text = *textOf(now.texts.front());
  return text::hasRightToLeft(text.story()->paragraph(text.GetCaret().paragraph).characters);
}

void ApplyRtlDirectionKeys(WVGDoc& document, int keys) {
  // Compared as a whole: Control with the right Shift is 1 + 4 = 5, and one more key makes it 13,
  // which is no pair.
  const bool isPair = keys == (control | leftShift) || keys == (control | rightShift);
  if (isPair && !isButtonHeld && meansText(document) && writesRightToLeft(document)) {
    tools::report(SetTextDirection(document, (keys & rightShift) != 0));
  }
}

}  // namespace

void watchDirectionKeys(WVGDoc& document, const MSG& message) {
  const auto key = [&] { return int(message.wParam.number()); };
  switch (message.message) {
    case WM_KEYDOWN:
      // The message names Shift without its side, so the right key is asked for directly.
      pressed |= key() == VK_CONTROL    ? control
                 : key() != VK_SHIFT    ? other
                 : isKeyDown(VK_RSHIFT) ? rightShift
                                        : leftShift;
      break;
    case WM_KEYUP: {
      // Cleared at the first release, so the second key of the pair finds nothing and the
      // direction is set once.
      const int keys = std::exchange(pressed, 0);
      if (key() == VK_SHIFT || key() == VK_CONTROL) ApplyRtlDirectionKeys(document, keys);
      break;
    }
    case WM_MOUSEMOVE:
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP:
      // In mouse messages this parameter holds the buttons that are down, not a key.
      isButtonHeld = (key() & (MK_LBUTTON | MK_RBUTTON)) != 0;
      if (message.message == WM_MOUSEMOVE) break;
      [[fallthrough]];
    case WM_CHAR:
    case WM_MOUSEWHEEL:
      // The keys were held for this.
      if (pressed != 0 && isKeyDown(VK_CONTROL)) pressed |= other;
      break;
    case WM_KILLFOCUS:
      // The release may go to another window, and a leftover bit would join the next keys.
      pressed = 0;
      break;
    default:
      break;
  }
}
