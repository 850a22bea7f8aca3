// The functions, objects and constants that every macro knows.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "macros/Surroundings.h"
#include "macros/library/OpenFiles.h"

namespace macros {

class Machine;

/// SendKeys
struct KeyStroke {
  int key = 0;  // as vbKeyReturn; of letters what they write
  std::string text = {};
  bool hasShift = false, hasControl = false, hasAlt = false;
};

/// What macros ask of the program that runs them. What is missing does nothing.
struct Host {
  /// Debug.Print: with its line end.
  std::function<void(const std::string& text)> print;
  /// Gives the number of the chosen button; the numbers are those of the constants vbOK and so on.
  std::function<int(const std::string& text, int buttons, const std::string& title)> messageBox;
  /// Nothing when it was cancelled.
  std::function<std::optional<std::string>(const std::string& text, const std::string& title,
                                           const std::string& preset)>
      inputBox;
  /// Asked some times a second, with the time to draw windows. True stops the macro.
  std::function<bool()> poll;
  /// DoEvents: the user's input and whatever else waits is handled as if no macro ran.
  std::function<void()> doEvents;
  std::function<void()> beep = {};
  /// GetObject: what stands for a file. Null when it can't be opened.
  std::function<ComPtr<IDispatch>(const std::string& path)> openFile = {};
  std::string title;
  /// Whether a key is held down; the numbers are those of vbKeyShift and its like.
  std::function<bool(int key)> isKeyDown = {};
  /// Presses keys in the program's own windows as soon as the user could; `waits` until then. False
  /// when another program is in use.
  std::function<bool(const std::vector<KeyStroke>& keys, bool waits)> sendKeys = {};
  /// Raises the window of the program with this title, or one that begins so. False: there is none.
  std::function<bool(const std::string& title)> activate = {};
  /// What the program was started with, without its name.
  std::string commandLine = {};
  /// Where SaveSetting keeps values.
  std::filesystem::path settingsFile = {};
};

namespace library {

struct Context {
  Machine& machine;
  const Host& host;
  const Surroundings& surroundings;
  OpenFiles files = {};
  std::uint32_t random = 0x50000;
};

// Each knows its functions by their names alone.
ComPtr<IDispatch> makeStrings();
ComPtr<IDispatch> makeByteStrings();
ComPtr<IDispatch> makeSettings(Context& context);
ComPtr<IDispatch> makeNumbers(Context& context);
ComPtr<IDispatch> makeDates();
ComPtr<IDispatch> makeInformation(Context& context);
ComPtr<IDispatch> makeInteraction(Context& context);
ComPtr<IDispatch> makeFileSystem(Context& context);
ComPtr<IDispatch> makeFinancial();
/// What macros declare from libraries of another system, as far as it has its like here.
ComPtr<IDispatch> makeSystem(Context& context);
/// What carries out the statements for files and some others.
ComPtr<IDispatch> makeStatements(Context& context);
ComPtr<IDispatch> makeDebug();
void addCollection(Surroundings& surroundings);

/// Adds all of them, the class Collection and the constants.
void install(Surroundings& surroundings, Context& context);

std::string format(const VARIANT& value, std::string_view pattern, int firstDayOfWeek = 1,
                   int firstWeekOfYear = 1);

/// Whether a class belongs to the language itself, and not to the program.
bool hasClass(std::string_view name);
/// "Long" for VT_I4.
std::string plainNameOf(VARTYPE type);
/// How many bytes Put writes for it.
std::size_t storedSize(const VARIANT& value);
/// One byte for each letter, as older programs write texts; "?" for letters that they don't know.
std::string singleBytes(std::u16string_view text);
char16_t letterOf(unsigned char byte);
VARIANT bytesFrom(std::string_view bytes);
/// What a file holds, also when an older program has written it with one byte for each letter.
std::string readableText(std::string bytes);
/// Whether a name fits a pattern with * and ?. Without these it is one name, and no other.
bool isNameLike(const std::string& name, const std::string& pattern);

}  // namespace library
}  // namespace macros
