// What the program wants from the executable that starts it.
#pragma once

#include <string>
#include <vector>

class CWinApp;

/// Shows what the start-up is doing.
class IStartupStatus {
 public:
  virtual ~IStartupStatus() = default;
  virtual void SetText(const std::string& text) = 0;
  virtual void Close() = 0;
};

class IAppHost {
 public:
  virtual ~IAppHost() = default;

  /// Not 0: the main window stays as it is and nothing is opened by itself.
  virtual int GetStartFlag() = 0;
  /// The program stands, but has no window yet.
  virtual void OnApplicationInitialised() = 0;
  virtual void SetApplication(CWinApp* application) = 0;
  virtual IStartupStatus& GetStartupStatus() = 0;
  /// How the main window is to be shown (SW_...).
  virtual int GetShowCommand() = 0;
  /// The arguments of the command line, without the program's name.
  virtual const std::vector<std::string>& GetCommandLine() = 0;
  /// Whether somebody sees the windows, and can answer them.
  virtual bool hasUser() const { return true; }
};
