// The executable: it hands the command line to the program and does nothing else.

#include <cstdio>

#include "application/OtherStarts.h"
#include "module/app/IAppHost.h"
#include "module/start/StartApp.h"
#include "windows/Message.h"

namespace {

/// The start takes less time than a person needs to read, so its steps are not shown.
class QuietStatus : public IStartupStatus {
 public:
  void SetText(const std::string&) override {}
  void Close() override {}
};

class Host : public IAppHost {
 public:
  explicit Host(std::vector<std::string> arguments) : arguments_(std::move(arguments)) {}

  int GetStartFlag() override { return 0; }
  void OnApplicationInitialised() override {}
  void SetApplication(CWinApp*) override {}
  IStartupStatus& GetStartupStatus() override { return status_; }
  int GetShowCommand() override { return SW_SHOWNORMAL; }
  const std::vector<std::string>& GetCommandLine() override { return arguments_; }
  bool hasUser() const override { return isOnScreen(); }

 private:
  std::vector<std::string> arguments_;
  QuietStatus status_;
};

}  // namespace

int main(int count, char** arguments) {
  Host host({arguments + 1, arguments + count});
  return StartApp(host);
}
