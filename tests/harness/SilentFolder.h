// A folder of another machine that has stopped answering: whoever asks it waits until this object
// ends. Only the administrator can make one.
#pragma once

#include <fcntl.h>
#include <sys/mount.h>
#include <unistd.h>

#include <filesystem>
#include <string>

class SilentFolder {
 public:
  /// What lies in `folder` is there again afterwards.
  explicit SilentFolder(std::filesystem::path folder)
      : folder_(std::move(folder)), server_(::open("/dev/fuse", O_RDWR | O_CLOEXEC)) {
    // Nobody reads what is asked there.
    const std::string options =
        "fd=" + std::to_string(server_) + ",rootmode=40000,user_id=0,group_id=0";
    isSilent_ = server_ >= 0 && ::mount("silent", folder_.c_str(), "fuse", 0, options.c_str()) == 0;
  }
  ~SilentFolder() {
    if (isSilent_) ::umount2(folder_.c_str(), MNT_DETACH);
    if (server_ >= 0) ::close(server_);
  }
  SilentFolder(const SilentFolder&) = delete;
  SilentFolder& operator=(const SilentFolder&) = delete;

  explicit operator bool() const { return isSilent_; }

 private:
  std::filesystem::path folder_;
  int server_;
  bool isSilent_ = false;
};
