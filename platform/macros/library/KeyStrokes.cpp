// The notation of SendKeys: "^c", "+(ab)", "{ENTER}", "{LEFT 3}".
#include "macros/library/KeyStrokes.h"
#include "base/Text.h"
#include "com/Dispatch.h"

namespace macros::library {
namespace {

// Turns the notation into a flat list of key strokes, each with the modifiers held for it.
// keyStrokesOf gives the text to a Reader, whose position moves forward once through it; next
// takes one key or group, calls itself for the keys inside parentheses, and leaves braces to their
// own method. Any mistake throws, so the caller gets a complete list or none.
struct Named {
  std::string_view name;
  int key;
};
constexpr Named namedKeys[] = {
    {"BACKSPACE", 8}, {"BS", 8},        {"BKSP", 8},      {"TAB", 9},          {"ENTER", 13},
    {"BREAK", 3},     {"CAPSLOCK", 20}, {"ESC", 27},      {"PGUP", 33},        {"PGDN", 34},
    {"END", 35},      {"HOME", 36},     {"LEFT", 37},     {"UP", 38},          {"RIGHT", 39},
    {"DOWN", 40},     {"PRTSC", 44},    {"INSERT", 45},   {"INS", 45},         {"DELETE", 46},
    {"DEL", 46},      {"HELP", 47},     {"NUMLOCK", 144}, {"SCROLLLOCK", 145},
};
constexpr int firstFunctionKey = 112, functionKeys = 16, returnKey = 13;

int keyNamed(std::string_view name) {
  for (const Named& each : namedKeys)
    if (com::sameName(each.name, name)) return each.key;
  // F1 to F16 follow each other from 112, so "F12" is found at i = 11 and gives 123. 0 means that
  // there is no such name, which is why no key in the table may be 0.
  for (int i = 0; i < functionKeys; ++i)
    if (com::sameName("F" + std::to_string(i + 1), name)) return firstFunctionKey + i;
  return 0;
}

class Reader {
 public:
  explicit Reader(std::u32string text) : text_(std::move(text)) {}

  std::vector<KeyStroke> all() {
    while (at_ < text_.size()) next({});
    return std::move(strokes_);
  }

 private:
  /// A key, or several in parentheses, with those that are held.
  void next(KeyStroke held) {
    for (; at_ < text_.size(); ++at_) {
      if (text_[at_] == '+')
        held.hasShift = true;
      else if (text_[at_] == '^')
        held.hasControl = true;
      else if (text_[at_] == '%')
        held.hasAlt = true;
      else
        break;
    }
    // A modifier with nothing after it, as in "a+", is an error.
    if (at_ == text_.size()) com::fail(E_INVALIDARG);
    const char32_t c = text_[at_++];
    if (c == '{') return braces(held);
    if (c == ')' || c == '}') com::fail(E_INVALIDARG);
    // The modifiers are passed on by value: in "+(^ab)" the a has Shift and Control, but the b
    // only Shift.
    if (c != '(') return c == '~' ? press(held, returnKey) : write(held, c);
    while (at_ < text_.size() && text_[at_] != ')') next(held);
    // Steps over the closing parenthesis; if the text ended first, it was never closed.
    if (at_++ == text_.size()) com::fail(E_INVALIDARG);
  }

  /// "{ENTER}", "{+}", "{LEFT 3}"
  void braces(const KeyStroke& held) {
    // "{}}" is the brace itself.
    const std::size_t end = text_.find(U'}', at_ + 1);
    if (end == text_.npos) com::fail(E_INVALIDARG);
    std::u32string name = text_.substr(at_, end - at_);
    at_ = end + 1;
    std::int32_t count = 1;
    // The search begins at 1, so that "{ }" is the blank itself. In "{LEFT 3}" the blank is at 4:
    // the count becomes 3 and the name is cut to LEFT. A count of 0 is allowed and presses
    // nothing.
    if (const std::size_t blank = name.find(U' ', 1); blank != name.npos) {
      constexpr std::int32_t most = 10'000;
      count = VARIANT(toUtf8(std::u32string_view(name).substr(blank + 1))).toInteger();
      if (count < 0 || count > most) com::fail(E_INVALIDARG);
      name.resize(blank);
    }
    // A single character is written as it is and never looked up, so "{+}" gives a plus sign and
    // no Shift.
    const int key = name.size() == 1 ? 0 : keyNamed(toUtf8(std::u32string_view(name)));
    if (!key && name.size() != 1) com::fail(E_INVALIDARG);
    for (std::int32_t i = 0; i < count; ++i) key ? press(held, key) : write(held, name[0]);
  }

  void press(KeyStroke held, int key) {
    held.key = key;
    strokes_.push_back(std::move(held));
  }
  void write(KeyStroke held, char32_t letter) {
    held.text = toUtf8(std::u32string_view(&letter, 1));
    strokes_.push_back(std::move(held));
  }

  std::u32string text_;
  std::size_t at_ = 0;
  std::vector<KeyStroke> strokes_;
};

}  // namespace

std::vector<KeyStroke> keyStrokesOf(std::string_view notation) {
  // In UTF-32 each letter is one element, so the test for a single character in braces holds for
  // letters beyond ASCII too.
  return Reader(toUtf32(notation)).all();
}

}  // namespace macros::library
