// What macros ask of the user, the system and other objects.
#include <unistd.h>

#include <cstdlib>

#include "base/Text.h"
#include "com/Automation.h"
#include "com/CallSite.h"
#include "com/ClassObjects.h"
#include "macros/Machine.h"
#include "macros/library/KeyStrokes.h"
#include "macros/library/Library.h"
#include "macros/library/Processes.h"
#include "names/texts/macros.h"

namespace macros::library {
namespace {

/// Words of a command line; quotation marks keep blanks. No shell reads it.
std::vector<std::string> wordsOf(std::string_view line) {
  std::vector<std::string> words;
  // Two flags, because a word can go on after its closing quotation mark: run "a b"c "" gives
  // three words, namely run, then a bc, then an empty one. Only a blank outside quotation marks
  // ends a word, and a mark that is never closed holds to the end of the line.
  bool isQuoted = false, isInWord = false;
  for (const char c : line) {
    if (c == '"') {
      isQuoted = !isQuoted;
      // The mark itself begins the word, or "" would give no argument at all.
      if (!isInWord) words.emplace_back();
      isInWord = true;
    } else if (c == ' ' && !isQuoted) {
      isInWord = false;
    } else {
      if (!isInWord) words.emplace_back();
      isInWord = true;
      words.back() += c;
    }
  }
  return words;
}

// Passes requests on to the functions of the host. Each of these may be unset, and calling an
// empty std::function throws, so each is tested first. Without them MsgBox answers OK, InputBox
// acts as if cancelled, Beep does nothing, and SendKeys and AppActivate fail.
class Interaction : public com::Object {
 public:
  explicit Interaction(Context& context) : Object(type()), context_(context) {}
  static const com::Class& type();

  std::int32_t messageBox(const VARIANT& prompt, std::int32_t buttons,
                          const std::optional<std::string>& title, const std::optional<VARIANT>&,
                          const std::optional<VARIANT>&) {
    constexpr std::int32_t ok = 1;
    const Host& host = context_.host;
    return host.messageBox ? host.messageBox(prompt.toText(), buttons, title.value_or(host.title))
                           : ok;
  }
  /// What was left empty is a text without letters; what was cancelled is no text at all.
  BSTR inputBox(const VARIANT& prompt, const std::optional<std::string>& title,
                const std::optional<std::string>& preset, const com::Rest&) {
    const Host& host = context_.host;
    if (!host.inputBox) return {};
    const auto answer =
        host.inputBox(prompt.toText(), title.value_or(host.title), preset.value_or(""));
    if (!answer) return {};
    // An empty answer needs blank(), so that StrPtr can tell it from the cancelled one above.
    return answer->empty() ? BSTR::blank() : BSTR(toUtf16(*answer));
  }
  void sendKeys(const std::string& keys, bool waits) {
    // The whole notation is read before the host gets anything, so a mistake near its end means
    // that no key is pressed.
    const std::vector<KeyStroke> strokes = keyStrokesOf(keys);
    if (!context_.host.sendKeys || !context_.host.sendKeys(strokes, waits)) com::fail(E_INVALIDARG);
  }
  /// Other programs can't be reached.
  void activate(const std::string& title, bool) {
    if (!context_.host.activate || !context_.host.activate(title)) com::fail(E_INVALIDARG);
  }
  std::int32_t doEvents() {
    if (context_.host.doEvents) context_.host.doEvents();
    // What the user does next is for DoEvents too.
    context_.machine.putOffPoll();
    return 0;
  }
  void beep() {
    if (context_.host.beep) context_.host.beep();
  }
  std::string commandLine() { return context_.host.commandLine; }
  // By name it gives the value alone; by number, counted from 1, the whole entry with name and
  // value. A name that isn't set and a number past the last entry give an empty text. The loop
  // walks there step by step, because only the null at the end tells how many there are.
  std::string environment(const VARIANT& variable) {
    if (variable.type() == VT_BSTR) {
      const char* const value = std::getenv(variable.toText().c_str());
      return value ? value : "";
    }
    const std::int32_t number = variable.toInteger();
    if (number < 1) com::fail(E_INVALIDARG);
    for (std::int32_t i = 0; environ[i]; ++i) {
      if (i + 1 == number) return environ[i];
    }
    return {};
  }
  double shell(const std::string& line, const std::optional<std::int32_t>&) {
    const std::vector<std::string> words = wordsOf(line);
    if (words.empty()) com::fail(E_INVALIDARG);
    return startProgram(words);
  }
  VARIANT callByName(const ComPtr<IDispatch>& object, const std::string& name, std::int32_t kind,
                     const com::Rest& given) {
    // 4 and 8 write a property; any other number reads it or calls the method.
    constexpr std::int32_t let = 4, set = 8;
    if (!object) throw com::Error(com::basicError(91));
    const com::Use use = kind == let   ? com::Use::put
                         : kind == set ? com::Use::putObject
                                       : com::Use::get;
    // Writing needs at least the new value. This also keeps the subtraction below from going under
    // zero.
    if (use != com::Use::get && given.empty()) com::fail(DISP_E_PARAMNOTFOUND);
    std::vector<VARIANT> values(given);
    std::vector<VARIANT*> arguments;
    for (VARIANT& value : values) arguments.push_back(&value);
    // When writing, the last value is what is assigned and isn't counted as an argument: with kind
    // 4 and the values "k" and 5, count is 1 and arguments holds both. The pointers lead into
    // values, which must not grow any more.
    const std::size_t count = values.size() - (use != com::Use::get);
    return com::CallSite(name, std::vector<std::string>(count), use)
        .call(*object, arguments.data());
  }
  VARIANT createObject(const std::string& name, const std::optional<std::string>&) {
    // Classes of the surroundings come first and so hide a class object of the same name. A class
    // that is found but yields no object ends in 429, as an unknown name does.
    if (auto object = context_.surroundings.make(name)) return object;
    if (const auto id = com::findClass(name)) {
      if (auto object = com::createObject<IDispatch>(*id)) return object;
    }
    throw com::Error(com::basicError(429));
  }
  /// What stands for a file, or an object of a class.
  VARIANT getObject(const std::string& path, const std::string& name) {
    if (path.empty()) return createObject(name, {});
    constexpr int notFound = 432;
    // A host that can't open files and a file that can't be opened look the same to the macro:
    // error 432. The class name matters only when the path is empty.
    auto object = context_.host.openFile ? context_.host.openFile(path) : nullptr;
    if (!object) throw com::Error(com::basicError(notFound));
    return object;
  }

 private:
  Context& context_;
};

const com::Class& Interaction::type() {
  using I = Interaction;
  using com::method;
  static const com::Class type(
      "Interaction",
      {
          method("MsgBox", &I::messageBox, "Prompt, Buttons=0, Title, HelpFile, Context"),
          method("InputBox", &I::inputBox, "Prompt, Title, Default, Place"),
          method("SendKeys", &I::sendKeys, "String, Wait=False"),
          method("AppActivate", &I::activate, "Title, Wait=False"),
          method("DoEvents", &I::doEvents),
          method("Beep", &I::beep),
          method("Command", &I::commandLine),
          method("Environ", &I::environment, "Expression"),
          method("Shell", &I::shell, "PathName, WindowStyle"),
          method("CallByName", &I::callByName, "Object, ProcName, CallType, Args"),
          method("CreateObject", &I::createObject, "Class, ServerName"),
          method("GetObject", &I::getObject, "PathName=\"\", Class=\"\""),
      });
  return type;
}

class Debug : public com::Object {
 public:
  Debug() : Object(type()) {}
  static const com::Class& type() {
    static const com::Class type("Debug", {com::method("Assert", &Debug::assertTrue, "Condition")});
    return type;
  }
  /// Ends the macro at this line.
  void assertTrue(bool condition) {
    // The error has a text of its own, so that a failed assertion can be told from other failures
    // with E_FAIL.
    if (!condition) com::fail(E_FAIL, texts::basicAssertion);
  }
};

}  // namespace

ComPtr<IDispatch> makeInteraction(Context& context) {
  // The object keeps a reference to the context, which must therefore outlive it.
  return makeCom<Interaction>(context);
}
ComPtr<IDispatch> makeDebug() {
  return makeCom<Debug>();
}

}  // namespace macros::library
