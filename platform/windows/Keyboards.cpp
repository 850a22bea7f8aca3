/*
 * Asks the X server which layouts are set up, which is in use and whether their keys write Arabic
 * or Hebrew, and switches between them. The Xlib functions are looked up by name when needed;
 * without a display or one of them, the answers are empty, false or 0 and a switch does nothing.
 */
#include "windows/Keyboards.h"

#include <algorithm>
#include <array>

#include "base/Text.h"
#include "windows/native/X11.h"

namespace {

using Symbol = unsigned long;

bool runsLeft(Symbol symbol) {
  constexpr Symbol firstArabic = 0x5AC, lastArabic = 0x5F2, firstHebrew = 0xCE0, lastHebrew = 0xCFA;
  return (symbol >= firstArabic && symbol <= lastArabic) ||
         (symbol >= firstHebrew && symbol <= lastHebrew);
}

}  // namespace

bool hasRightToLeftKeyboard() {
  Display* const display = x11Screen();
  if (!display) return false;
  const auto symbolsOf = inX11<Symbol*(Display*, unsigned char, int, int*)>("XGetKeyboardMapping");
  const auto release = inX11<int(void*)>("XFree");
  // The keys for letters lie among these on every keyboard.
  constexpr int firstKey = 24, keys = 40;
  int perKey = 0;
  // The table must be released with XFree, so it is not even asked for when that function is
  // missing.
  Symbol* const symbols =
      symbolsOf && release ? symbolsOf(display, firstKey, keys, &perKey) : nullptr;
  if (!symbols) return false;
  // The table holds perKey symbols for each key, one key after the other: with 4 per key it has
  // 160.
  const bool isThere = std::any_of(symbols, symbols + keys * perKey, &runsLeft);
  release(symbols);
  return isThere;
}

std::vector<std::string> keyboardLayouts() {
  using Id = unsigned long;
  Display* const display = x11Screen();
  if (!display) return {};
  const auto named = inX11<Id(Display*, const char*, int)>("XInternAtom");
  const auto root = inX11<Id(Display*)>("XDefaultRootWindow");
  const auto read =
      inX11<int(Display*, Id, Id, long, long, int, Id, Id*, int*, Id*, Id*, unsigned char**)>(
          "XGetWindowProperty");
  const auto release = inX11<int(void*)>("XFree");
  if (!named || !root || !read || !release) return {};
  constexpr long longest = 1024;
  Id type = 0, size = 0, more = 0;
  int format = 0;
  unsigned char* bytes = nullptr;
  read(display, root(display), named(display, "_XKB_RULES_NAMES", true), 0, longest, false, 0,
       &type, &format, &size, &more, &bytes);
  if (!bytes) return {};
  // Rules, model, layouts, variants and options.
  const std::vector<std::string> names =
      split({reinterpret_cast<const char*>(bytes), format == 8 ? size : 0}, '\0');
  // The names are strings of their own by now, so the bytes can go.
  release(bytes);
  // A third name of "us,at" gives two layouts, "us" and "at".
  return names.size() > 2 && !names[2].empty() ? split(names[2], ',') : std::vector<std::string>();
}

std::size_t keyboardLayout() {
  Display* const display = x11Screen();
  const auto ask =
      display ? inX11<int(Display*, unsigned, unsigned char*)>("XkbGetState") : nullptr;
  // It begins with the number, and has room for more.
  std::array<unsigned char, 64> state{};
  // Layouts count from 0, so 1 means the second; 0 also stands for no answer.
  return ask && ask(display, coreKeyboard, state.data()) == 0 ? state[0] : 0;
}

void chooseKeyboardLayout(std::size_t layout) {
  Display* const display = x11Screen();
  const auto choose = display ? inX11<int(Display*, unsigned, unsigned)>("XkbLockGroup") : nullptr;
  if (choose) choose(display, coreKeyboard, unsigned(layout));
}
