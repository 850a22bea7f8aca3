// An FTP server on this machine, for as long as it lives. It lets anybody look, and "anna" with
// "secret" change things. With the same password, "guest" may give no file another name, and
// "sender" only send files.
#pragma once

#include <gtest/gtest.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <string>

#include "harness/EncryptedFtp.h"

class FtpSite {
 public:
  enum class Kind {
    plain,
    old,        ///< it knows only the list that is made for people
    encrypted,  ///< with a certificate that nobody knows
    members,    ///< for who has a name and a password
    cut,        ///< its line breaks whenever a file is to come
    stubborn,   ///< it refuses the fourth and the fifth new name, and goes on to expect one
    secretive,  ///< it calls each folder empty, and tells only in words that it can't open it
    moody,      ///< it refuses orders, its disk gets full and its line breaks, by chance
    pausing,    ///< it keeps who sends the second file waiting until it may go on
  };

  explicit FtpSite(const std::filesystem::path& folder, Kind kind = Kind::plain, int seed = 0) {
    int ends[2];
    EXPECT_EQ(::pipe(ends), 0);
    process_ = ::fork();
    if (process_ == 0) {
      // Also when the test is killed.
      ::prctl(PR_SET_PDEATHSIG, SIGKILL);
      ::dup2(ends[1], 1);
      ::execl("/usr/bin/python3", "python3", "-c", kind == Kind::encrypted ? encryptedFtp : program,
              folder.c_str(), std::to_string(int(kind)).c_str(), std::to_string(seed).c_str(),
              nullptr);
      ::_exit(1);
    }
    ::close(ends[1]);
    char port[16] = {};
    (void)!::read(ends[0], port, sizeof port - 1);
    ::close(ends[0]);
    address = "127.0.0.1:" + std::to_string(std::atoi(port));
    EXPECT_GT(std::atoi(port), 0) << "python3-pyftpdlib or python3-openssl is missing";
  }
  ~FtpSite() {
    ::kill(process_, SIGKILL);
    ::waitpid(process_, nullptr, 0);
  }
  FtpSite(const FtpSite&) = delete;

  void goOn() const { ::kill(process_, SIGCONT); }

  std::string address;

 private:
  static constexpr const char* program = R"(
import logging, os, random, signal, sys
from pyftpdlib.authorizers import DummyAuthorizer
from pyftpdlib.handlers import DTPHandler, FTPHandler
from pyftpdlib.servers import FTPServer
logging.disable()
chance = random.Random(int(sys.argv[3]))

class MoodyData(DTPHandler):
    def handle_read(self):
        mood = chance.random()
        if mood < 0.03:
            return self.cmd_channel.close()
        if mood < 0.06:
            self._resp = ('552 The disk is full.', lambda *any: None)
            return self.close()
        super().handle_read()

class Moody(FTPHandler):
    dtp_handler = MoodyData

    def process_command(self, order, *rest, **more):
        mood = chance.random()
        if order in ('STOR', 'RNTO', 'DELE', 'MKD', 'RMD') and mood < 0.05:
            return self.respond('550 Not now.')
        if mood < 0.97 or chance.random() < 0.5:
            super().process_command(order, *rest, **more)
        if mood >= 0.97:
            self.close()

class Cut(FTPHandler):
    def process_command(self, order, *rest, **more):
        if order == 'TYPE' and rest[0] == 'I':
            return self.close()
        super().process_command(order, *rest, **more)

class Stubborn(FTPHandler):
    names = 0

    def process_command(self, order, *rest, **more):
        if order == 'RNTO':
            Stubborn.names += 1
            if Stubborn.names in (4, 5):
                return self.respond('550 Not now.')
        super().process_command(order, *rest, **more)

class SecretiveData(DTPHandler):
    def close(self):
        if self.cmd == 'MLSD':
            self._resp = ('226 Done (but failed to open directory).', lambda *any: None)
        super().close()

class Secretive(FTPHandler):
    dtp_handler = SecretiveData

    def ftp_MLSD(self, path):
        self.push_dtp_data(b'', cmd='MLSD')

class Pausing(FTPHandler):
    files = 0

    def ftp_STOR(self, *file, **more):
        Pausing.files += 1
        if Pausing.files == 2:
            os.kill(os.getpid(), signal.SIGSTOP)
        return super().ftp_STOR(*file, **more)

kinds = {'4': Cut, '5': Stubborn, '6': Secretive, '7': Moody, '8': Pausing}
handler = kinds.get(sys.argv[2], FTPHandler)
if sys.argv[2] == '1':
    del handler.proto_cmds['MLSD']
all = DummyAuthorizer()
all.add_user('anna', 'secret', sys.argv[1], perm='elradfmwMT')
all.add_user('guest', 'secret', sys.argv[1], perm='elrdw')
all.add_user('sender', 'secret', sys.argv[1], perm='ew')
if sys.argv[2] != '3':
    all.add_anonymous(sys.argv[1])
handler.authorizer = all
handler.auth_failed_timeout = 0
server = FTPServer(('127.0.0.1', 0), handler)
print(server.address[1], flush=True)
server.serve_forever()
)";

  pid_t process_ = 0;
};
