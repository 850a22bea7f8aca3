/*
 * Runs work against an FTP server and asks the user for a login, or for consent to an unencrypted
 * way, when the result calls for it. speakTo() loops: it copies the host's entry from a shared
 * map, calls the work and, on a refusal that a question can settle, lets ask() change the entry
 * before the next round. One mutex guards the map; a second one lets a single question be open at
 * a time.
 */
#include "module/sites/SiteAccess.h"

#include <cerrno>
#include <map>
#include <mutex>
#include <thread>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/sites/UserQuestion.h"
#include "names/texts/sites.h"

namespace sites {

namespace {

struct Access {
  std::optional<Login> login;
  bool mayBePlain = false;
  /// What the user has said last about this site.
  bool isWelcome = false;
  /// How often the user was asked about this site.
  int questions = 0;
};

std::mutex mutex;

std::map<std::string, Access>& accesses() {
  static std::map<std::string, Access> all;
  return all;
}

Access accessTo(const std::string& host) {
  const std::lock_guard lock(mutex);
  Access& access = accesses()[host];
  if (!access.login) {
    const auto link = ReadLinkFile(linkPathOf(host));
    // A site without a link, or with an anonymous one, gets an empty login at once. A link marked
    // otherwise leaves it unset, which makes speakTo() ask before it connects.
    if (!link || link->isAnonymous) access.login = Login();
  }
  return access;
}

/// Changes the access by what the user says; false when he wants no more. Several folders of a site
/// may be read at once: one question is enough for them.
bool ask(const std::string& host, int questionsBefore, const Progress& progress,
         const std::function<bool(Access&)>& question) {
  static std::mutex asking;
  // Polling instead of a plain lock lets a waiting thread notice that its work was cancelled.
  while (!asking.try_lock()) {
    if (progress.isCancelled()) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  const std::lock_guard isAsking(asking, std::adopt_lock);
  // Another thread has asked meanwhile: if this one came with 0 questions and the count is now 1,
  // that answer holds and no second dialog appears.
  if (const Access now = accessTo(host); now.questions != questionsBefore) return now.isWelcome;
  const auto isAccepted = std::make_shared<bool>(false);
  const bool isAnswered = askUser(
      [=] {
        // The question works on a copy, and the map's mutex is held just to read and to store.
        // Other threads can use the map while the dialog is open.
        Access access = accessTo(host);
        *isAccepted = access.isWelcome = question(access);
        ++access.questions;
        const std::lock_guard lock(mutex);
        accesses()[host] = access;
      },
      progress);
  return isAnswered && *isAccepted;
}

bool askForLogin(const std::string& host, Access& access) {
  // Who lets others read his files has not said so of his password.
  if (!access.login || access.login->user.empty()) access.mayBePlain = false;
  access.login = AskUserName(host);
  return access.login.has_value();
}

bool askForPlain(const std::string& host, Access& access) {
  const bool isAnonymous = access.login->user.empty();
  const TextId question = isAnonymous ? texts::sitePlainFiles : texts::sitePlain;
  const int answer = AppMessageBox({.text = filled(loadString(question), {host}),
                                    .type = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2});
  access.mayBePlain = answer == IDYES;
  return access.mayBePlain;
}

}  // namespace

void forgetAccess(const std::string& host) {
  const std::lock_guard lock(mutex);
  accesses().erase(host);
}

Result speakTo(const std::string& host, const std::string& folder, Progress& progress,
               const std::function<Result(const transfer::FtpServer&)>& work) {
  const Result stopped = Result::cancelled(texts::siteStopped);
  for (;;) {
    const Access access = accessTo(host);
    if (!access.login) {
      const auto question = [host](Access& changed) { return askForLogin(host, changed); };
      if (!ask(host, access.questions, progress, question)) return stopped;
      continue;
    }
    // The work is called again after each accepted answer, so it must be able to start afresh.
    const Result done = work({.name = host,
                              .folder = folder,
                              .user = access.login->user,
                              .password = access.login->password,
                              .mayBePlain = access.mayBePlain});
    std::function<bool(Access&)> question;
    // Once consent is given, the same error goes back to the caller instead of raising the
    // question for ever.
    if (done.systemError() == transfer::notEncrypted && !access.mayBePlain)
      question = [host](Access& changed) { return askForPlain(host, changed); };
    if (done.systemError() == transfer::loginRefused)
      question = [host](Access& changed) { return askForLogin(host, changed); };
    if (done || !question) return done;
    if (!ask(host, access.questions, progress, question)) return stopped;
  }
}

}  // namespace sites
