// Which server is asked by FTP, and as whom.
#pragma once

#include <string>

namespace transfer {

struct FtpServer {
  /// As in "ftp.example.org" or "ftp.example.org:2121".
  std::string name;
  /// Below the one that the server begins with; empty for that.
  std::string folder;
  /// Without a name the login is anonymous.
  std::string user;
  std::string password;
  /// Otherwise nothing is sent, not even the name, unless the way there is encrypted and the server
  /// can prove who it is.
  bool mayBePlain = false;
};

/// What a failure has as its systemError() when a server offers no such way.
constexpr int notEncrypted = -1;
/// The same when it does not know the name or the password.
constexpr int loginRefused = -2;
/// The same when it shows nobody what is in the folder. Files may still be sent there.
constexpr int notListed = -3;

}  // namespace transfer
