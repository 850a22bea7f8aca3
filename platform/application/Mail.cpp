/*
 * Begins a mail by running the desktop's mail command with a subject and one --attach for each
 * file, and turns the way the start went into a Result.
 */
#include "application/Mail.h"

#include <algorithm>

#include "application/DesktopOpener.h"
#include "base/Programs.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/exchange.h"

namespace {

constexpr const char* mailer = "xdg-email";

}  // namespace

bool isMailAvailable() {
  return isInstalled(mailer);
}

std::string fitForMail(std::string text) {
  constexpr std::string_view special = "'\",/\\`$";
  std::ranges::replace_if(
      text,
      [&](char c) {
        // Where char is signed, the bytes of a UTF-8 letter such as "ä" are negative and would
        // pass for control characters; the cast keeps them.
        return static_cast<unsigned char>(c) < ' ' || special.find(c) != special.npos;
      },
      '_');
  return text;
}

Result SendMailWithAttachments(const std::string& subject,
                               const std::vector<std::filesystem::path>& files) {
  std::vector<std::string> command{mailer, "--utf8", "--subject", fitForMail(subject)};
  for (const std::filesystem::path& file : files) command.insert(command.end(), {"--attach", file});
  switch (handToDesktop(command)) {
    case Handed::yes:
      return {};
    case Handed::notInstalled:
      return Result::failure(texts::noMailProgram);
    default:
      return Result::failure(texts::mailProgramOpenedNothing);
  }
}
