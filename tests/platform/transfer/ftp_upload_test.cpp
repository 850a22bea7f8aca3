#include "transfer/FtpUpload.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "base/Files.h"

namespace {

namespace fs = std::filesystem;

/// One without encryption, which lets anybody in who has a certain name.
class FtpSite {
 public:
  explicit FtpSite(const fs::path& folder) {
    int ends[2];
    EXPECT_EQ(::pipe(ends), 0);
    process_ = ::fork();
    if (process_ == 0) {
      ::dup2(ends[1], 1);
      const std::string program =
          "import sys, logging\n"
          "from pyftpdlib.authorizers import DummyAuthorizer\n"
          "from pyftpdlib.handlers import FTPHandler\n"
          "from pyftpdlib.servers import FTPServer\n"
          "logging.disable()\n"
          "a = DummyAuthorizer()\n"
          "a.add_user('anna', 'secret', sys.argv[1], perm='elradfmwMT')\n"
          "FTPHandler.authorizer = a\n"
          "s = FTPServer(('127.0.0.1', 0), FTPHandler)\n"
          "print(s.address[1], flush=True)\n"
          "s.serve_forever()\n";
      ::execl("/usr/bin/python3", "python3", "-c", program.c_str(), folder.c_str(), nullptr);
      ::_exit(1);
    }
    ::close(ends[1]);
    char port[16] = {};
    (void)!::read(ends[0], port, sizeof port - 1);
    ::close(ends[0]);
    address = "127.0.0.1:" + std::to_string(std::atoi(port));
    isThere = std::atoi(port) > 0;
  }
  ~FtpSite() {
    ::kill(process_, SIGTERM);
    ::waitpid(process_, nullptr, 0);
  }
  FtpSite(const FtpSite&) = delete;

  std::string address;
  bool isThere = false;

 private:
  pid_t process_ = 0;
};

std::string contentOf(const fs::path& file) {
  std::ifstream in(file);
  return {std::istreambuf_iterator<char>(in), {}};
}

}  // namespace

TEST(FtpUpload, ReplacesFilesWhenAllHaveArrivedAndNeverTellsAPasswordInTheClear) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path local = folder->path() / "local", there = folder->path() / "there";
  fs::create_directories(local);
  fs::create_directories(there / "site");
  ASSERT_TRUE(replaceFile(local / "a.htm", "new"));
  ASSERT_TRUE(replaceFile(there / "site" / "a.htm", "old"));
  const FtpSite site(there);
  ASSERT_TRUE(site.isThere) << "python3-pyftpdlib is missing";

  transfer::FtpServer server{
      .name = site.address, .folder = "\\site", .user = "anna", .password = "secret"};
  std::vector<transfer::FileToSend> files{{local / "a.htm", "a.htm"},
                                          {local / "a.htm", "a b/#1.htm"}};
  Progress progress;
  EXPECT_EQ(transfer::uploadFiles(server, files, progress).systemError(), transfer::notEncrypted);

  server.mayBePlain = true;
  files.push_back({local / "missing.htm", "c.htm"});
  EXPECT_FALSE(transfer::uploadFiles(server, files, progress));
  EXPECT_EQ(contentOf(there / "site" / "a.htm"), "old");
  files.pop_back();
  const Result sent = transfer::uploadFiles(server, files, progress);
  EXPECT_TRUE(sent) << sent.reason();
  EXPECT_EQ(contentOf(there / "site" / "a.htm"), "new");
  EXPECT_EQ(contentOf(there / "site" / "a b" / "#1.htm"), "new");
}
