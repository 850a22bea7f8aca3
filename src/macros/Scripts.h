// Scripts: files in the language of macros, whose statements run from the top. The user chooses
// one, drops one on a drawing, or the program runs one when something happens: "OnStart.scs" and
// its like.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "base/Geometry.h"
#include "base/Result.h"

class WVGDoc;

constexpr std::string_view scriptEnding = ".scs";
/// Of scripts that say so in their first bytes, too.
constexpr std::string_view compiledScriptEnding = ".scb";

/// By its name.
bool IsScriptFile(const std::filesystem::path& file);
/// Begins with the mark that older programs put before scripts which they had compiled.
bool IsCompiledScript(const std::filesystem::path& file);
/// What the comments at its beginning say.
std::string ReadScriptDescription(const std::filesystem::path& file);

/// Where scripts of the user lie.
std::filesystem::path ResolveScriptPath();

bool IsScriptRunning();
/// Runs one to its end; the user is told why it does not. `later`: when the program has come to
/// rest.
void StartScriptRun(const std::filesystem::path& file, bool later = false);
/// The user chooses it.
void LaunchScriptCommand();
/// Asks first, and selects what lies at the place for the script.
void RunScriptDroppedOnObject(WVGDoc& document, const std::filesystem::path& file,
                              std::optional<Point> place);

enum class ScriptEvent { OnStart, OnExit, OnOpen, OnClose, OnNew, OnPrint };

/// Empty when there is none, the user holds Shift, or another script runs.
std::filesystem::path FindEventScriptFile(ScriptEvent event);
/// Of events of a drawing it finds that drawing in front.
bool RunEventScript(ScriptEvent event, WVGDoc* document = nullptr);
