// An FTP server for FtpSite that speaks only to who encrypts, and whose files go only to who can
// show that he is the one who has asked for them.
#pragma once

constexpr const char* encryptedFtp = R"(
import contextlib, os, socket, socketserver, ssl, sys, tempfile
from OpenSSL import crypto
key = crypto.PKey()
key.generate_key(crypto.TYPE_RSA, 2048)
proof = crypto.X509()
proof.get_subject().CN = 'localhost'
proof.gmtime_adj_notBefore(0)
proof.gmtime_adj_notAfter(3600)
proof.set_issuer(proof.get_subject())
proof.set_pubkey(key)
proof.sign(key, 'sha256')
file = tempfile.NamedTemporaryFile()
file.write(crypto.dump_privatekey(crypto.FILETYPE_PEM, key))
file.write(crypto.dump_certificate(crypto.FILETYPE_PEM, proof))
file.flush()
context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
context.load_cert_chain(file.name)

class Visit(socketserver.BaseRequestHandler):
    def say(self, text):
        self.control.write((text + '\r\n').encode())
        self.control.flush()

    def carry(self, work):
        self.say('150 Here it comes')
        with context.wrap_socket(self.door.accept()[0], server_side=True) as way:
            isSame = way.session_reused
            with way.makefile('rwb') as data:
                work(data)
            with contextlib.suppress(OSError):
                way.unwrap()
        self.say('226 Done' if isSame else '522 Somebody else has come')

    def list(self, folder, data):
        for entry in os.scandir(folder):
            kind = 'dir' if entry.is_dir() else 'file'
            size = entry.stat().st_size
            data.write(f'type={kind};size={size}; {entry.name}\r\n'.encode())

    def answer(self, order, path):
        place = sys.argv[1] + os.path.normpath(os.path.join(self.here, path))
        if order == 'CWD':
            os.listdir(place)
            self.here = os.path.normpath(os.path.join(self.here, path))
        elif order == 'EPSV':
            self.door = socket.create_server(('127.0.0.1', 0))
            return f'229 Come in (|||{self.door.getsockname()[1]}|)'
        elif order == 'MLSD':
            return self.carry(lambda data: self.list(place, data))
        elif order == 'RETR':
            return self.carry(lambda data: data.write(open(place, 'rb').read()))
        elif order == 'STOR':
            return self.carry(lambda data: open(place, 'wb').write(data.read()))
        elif order == 'MKD':
            os.mkdir(place)
        elif order == 'DELE':
            os.remove(place)
        elif order == 'RNFR':
            os.stat(place)
            self.old = place
            return '350 And now?'
        elif order == 'RNTO':
            os.rename(self.old, place)
        return {'USER': '331 Prove it', 'PASS': '230 Welcome', 'PWD': f'257 "{self.here}"',
                'MKD': '257 Made'}.get(order, '250 Done')

    def handle(self):
        self.here, self.old, isSafe = '/', '', False
        self.control = self.request.makefile('rwb')
        self.say('220 Hello')
        while line := self.control.readline().decode():
            order, _, path = line.rstrip('\r\n').partition(' ')
            if order == 'AUTH':
                self.say('234 Go on')
                self.request = context.wrap_socket(self.request, server_side=True)
                self.control = self.request.makefile('rwb')
                isSafe = True
                continue
            try:
                answer = self.answer(order, path) if isSafe else '530 Not in the clear'
            except OSError as error:
                answer = f'550 {error.strerror}'
            if answer:
                self.say(answer)

server = socketserver.ThreadingTCPServer(('127.0.0.1', 0), Visit)
server.daemon_threads = True
print(server.server_address[1], flush=True)
server.serve_forever()
)";
