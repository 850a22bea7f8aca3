/*
 * Reads, writes and removes the small ini files that each stand for one FTP site. hostOf() turns
 * what was typed or stored into a bare lower-case host, and reading a link builds on it.
 * WriteLinkFile() enters this process into the file's list of visitors, which isVisited() looks up
 * and PurgeTemporaryLinks() consults before it removes a temporary link. Hosts given to
 * expectSite() wait in a set behind a mutex until siteWasReached() takes them out and, on failure,
 * removes their link.
 */
#include "module/sites/LinkFiles.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <mutex>
#include <set>

#include "base/Folders.h"
#include "base/IniFile.h"
#include "base/Text.h"

namespace sites {

namespace fs = std::filesystem;

namespace {

constexpr const char* section = "InternetShortcut";
constexpr const char* ending = ".ulk";
/// The programs that have been there, by the numbers of their processes.
constexpr const char* visitorsKey = "PROCESSES";

/// Those that still run.
std::vector<std::string> otherVisitors(const IniFile& link) {
  std::vector<std::string> all = split(link.value(section, visitorsKey, ""), ' ');
  std::erase_if(all, [](const std::string& each) {
    const int process = std::atoi(each.c_str());
    // Signal 0 just tests whether a process exists. ESRCH alone means that it is gone; a process
    // of another user gives EPERM and stays in the list. Numbers below 1 would address groups of
    // processes.
    return process <= 0 || process == ::getpid() || (::kill(process, 0) != 0 && errno == ESRCH);
  });
  return all;
}

}  // namespace

std::string hostOf(const std::string& address) {
  std::string_view rest = trimmed(address);
  if (const std::size_t scheme = rest.find("://"); scheme != rest.npos) {
    if (!equalsIgnoringCase(rest.substr(0, scheme), "ftp")) return {};
    rest.remove_prefix(scheme + 3);
  }
  // The path goes first, so that an @ in it isn't taken for the end of a user name.
  rest = rest.substr(0, rest.find('/'));
  if (const std::size_t user = rest.rfind('@'); user != rest.npos) rest.remove_prefix(user + 1);
  const bool isHost =
      !rest.empty() && rest.front() != '.' && std::ranges::all_of(rest, [](unsigned char each) {
        // Bytes from 0x80 up let names outside ASCII pass; the colon and the brackets admit a port
        // and an IPv6 address.
        return std::isalnum(each) || each >= 0x80 ||
               std::string_view(".-_:[]").find(char(each)) != std::string::npos;
      });
  return isHost ? toLower(rest) : std::string();
}

fs::path linksFolder() {
  return folders::userData() / "Sites";
}

fs::path linkNamed(const std::string& name) {
  return linksFolder() / (name + ending);
}

fs::path linkPathOf(const std::string& host) {
  std::error_code error;
  const fs::path usual = linkNamed(host);
  if (fs::exists(usual, error)) return usual;
  for (const auto& entry : fs::directory_iterator(linksFolder(), error)) {
    // This comparison minds case, so the caller must pass a host in the form that hostOf() gives.
    const auto link = ReadLinkFile(entry.path());
    if (link && link->host == host) return entry.path();
  }
  return usual;
}

bool IsLinkFile(const fs::path& file) {
  return equalsIgnoringCase(file.extension().string(), ending);
}

std::optional<SiteLink> ReadLinkFile(const fs::path& file) {
  std::error_code none;
  if (!IsLinkFile(file) || !fs::is_regular_file(file, none)) return std::nullopt;
  const IniFile ini(file);
  const std::string anonymous = ini.value(section, "ANONYMOUS", "Y");
  const SiteLink link{.host = hostOf(ini.value(section, "URL", "")),
                      .isAnonymous = anonymous.empty() || anonymous == "Y",
                      .isTemporary = ini.number(section, "USAGE", 1) <= 0};
  return link.host.empty() ? std::nullopt : std::optional(link);
}

Result WriteLinkFile(const fs::path& file, const SiteLink& link) {
  std::error_code error;
  fs::create_directories(file.parent_path(), error);
  IniFile ini(file);
  ini.set(section, "URL", link.host);
  ini.setNumber(section, "USAGE", link.isTemporary ? 0 : 1);
  ini.set(section, "ANONYMOUS", link.isAnonymous ? "Y" : "N");
  std::string visitors = std::to_string(::getpid());
  // Processes that have ended drop out here, so the list doesn't grow with every run.
  for (const std::string& other : otherVisitors(ini)) visitors += ' ' + other;
  ini.set(section, visitorsKey, visitors);
  return ini.save();
}

bool isVisited(const fs::path& file) {
  const std::vector<std::string> all = split(IniFile(file).value(section, visitorsKey, ""), ' ');
  return std::ranges::count(all, std::to_string(::getpid())) > 0;
}

void PurgeTemporaryLinks() {
  std::error_code error;
  // Collected first and removed afterwards, so that the folder doesn't change while it is walked.
  std::vector<fs::path> unused;
  for (const auto& entry : fs::directory_iterator(linksFolder(), error)) {
    const auto link = ReadLinkFile(entry.path());
    if (link && link->isTemporary && otherVisitors(IniFile(entry.path())).empty())
      unused.push_back(entry.path());
  }
  for (const fs::path& file : unused) fs::remove(file, error);
}

namespace {

std::mutex expecting;

std::set<std::string>& expected() {
  static std::set<std::string> all;
  return all;
}

}  // namespace

void expectSite(const std::string& host) {
  const std::lock_guard lock(expecting);
  expected().insert(host);
}

void siteWasReached(const std::string& host, bool isReached) {
  const std::lock_guard lock(expecting);
  // The host leaves the set whatever the outcome, so just the first result after expectSite() can
  // remove a link.
  if (expected().erase(host) == 0 || isReached) return;
  std::error_code none;
  fs::remove(linkPathOf(host), none);
}

}  // namespace sites
