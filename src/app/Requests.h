// What a later start of the program asks the running one for.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Result.h"
#include "module/app/CommandLine.h"

class WVGApp;

struct Request {
  enum class Kind { open, print, import };
  Kind kind = Kind::open;
  /// Absolute: the programs may run in different folders.
  std::string file;

  friend bool operator==(const Request&, const Request&) = default;

  std::string text() const;
  static std::optional<Request> read(const std::string& text);
};

/// Gives the files of a command line to the running program. False when none runs.
bool handToRunningProgram(const CommandLine& line);

/// Whether the running program still waits for an answer about what it offers at its start. That
/// comes to the front then, and another start would only hide it.
bool showsOfferOfRunningProgram();

/// Who prints or imports a file, from the install() of a feature.
void carryOutBy(Request::Kind kind, std::function<Result(const std::string& file)> work);

Result carryOut(WVGApp& app, const Request& request);

/// Shows that a request has come. None for one that is read and waits to be carried out: the user
/// may have a dialog to answer.
std::optional<Result> answerAtOnce(WVGApp& app, const std::string& request);
