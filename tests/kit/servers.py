"""Servers on loopback for the tests. Prints its port, and ends when its input does.

servers.py http [certificate [seconds until it answers a handshake [folder with files]]]
servers.py ftp folder [certificate [port]]
servers.py smtp folder plain|starttls|tls [certificate]
"""
import asyncio, contextlib, email.policy, gzip, http.server, logging, os, pathlib, socket, ssl, sys, tempfile
import threading, time, warnings


class Http(http.server.BaseHTTPRequestHandler):
    files = None

    def do_GET(self):
        body = self.rfile.read(int(self.headers.get("Content-Length", 0)))
        what, _, value = self.path[1:].partition("/")
        status, headers, answer = 200, {}, f"{self.command}\n{self.headers}".encode() + body
        if what == "status":
            status, headers, answer = int(value), {"Error-Message": "no such class"}, b"page"
        elif what == "moved":
            status, headers = 302, {"Location": "/echo"}
        elif what == "empty":
            answer = b""
        elif what == "gzip" and "gzip" in self.headers.get("Accept-Encoding", ""):
            headers, answer = {"Content-Encoding": "gzip"}, gzip.compress(b"runner;" * 1000)
        elif what == "silent":
            return time.sleep(60)
        elif self.files:
            file = pathlib.Path(self.files, self.path[1:])
            status, answer = (200, file.read_bytes()) if file.is_file() else (404, b"page")
        self.send_response(status)
        for header in {"Content-Length": len(answer) + (what in ("cut", "stalled")), **headers}.items():
            self.send_header(*header)
        self.end_headers()
        self.wfile.write(answer)
        if what == "stalled":
            self.wfile.flush()
            time.sleep(60)

    do_POST = do_GET

    def log_message(self, *_):
        pass


class Https(http.server.ThreadingHTTPServer):
    """Each handshake on a thread of its own, so that one which hangs or fails disturbs no other request."""

    def __init__(self, handler, certificate, pause):
        super().__init__(("127.0.0.1", 0), handler)
        self.pause, self.context = float(pause), ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
        self.context.load_cert_chain(certificate)

    def finish_request(self, request, address):
        time.sleep(self.pause)
        with self.context.wrap_socket(request, server_side=True) as secure:
            super().finish_request(secure, address)

    def handle_error(self, *_):
        pass


def serve_http(certificate=None, pause=0, files=None):
    Http.files = files
    if certificate:
        return Https(Http, certificate, pause)
    return http.server.ThreadingHTTPServer(("127.0.0.1", 0), Http)


def serve_ftp(folder, certificate=None, port=0):
    from pyftpdlib import authorizers, handlers, servers

    class Ftp(handlers.TLS_FTPHandler if certificate else handlers.FTPHandler):
        authorizer = authorizers.DummyAuthorizer()
        auth_failed_timeout = 0.01
        certfile = certificate
        tls_control_required = tls_data_required = True

        def pre_process_command(self, line, command, argument):
            if command == "PASS":
                print("password", flush=True)
            super().pre_process_command(line, command, argument)

    class PatientData(handlers.TLS_DTPHandler):
        """Like other servers, lets a handshake that comes before the command wait for it, and does not hang up."""

        def readable(self):
            return self._initialized and super().readable()

    if certificate:
        Ftp.dtp_handler = PatientData
    Ftp.authorizer.add_user("olv", "geheim", folder, perm="elrmw")
    logging.basicConfig(level=logging.CRITICAL)
    return servers.FTPServer(("127.0.0.1", int(port)), Ftp)


class Smtp:
    """Keeps each mail as a reader sees it, in a folder that is named after its recipient."""

    def __init__(self, folder, security, certificate=None):
        self.folder, self.security = folder, security
        self.context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
        if certificate:
            self.context.load_cert_chain(certificate)
        for port in range(2000 + os.getpid() % 7000, 10000):  # users can enter four digits
            with contextlib.suppress(OSError):
                self.socket = socket.create_server(("127.0.0.1", port))
                break

    def log_in(self, server, session, envelope, mechanism, login):
        from aiosmtpd.smtp import AuthResult

        pathlib.Path(self.folder, "password").touch()
        return AuthResult(success=login == (b"olv", b"geheim"), handled=False)

    async def handle_RCPT(self, server, session, envelope, address, options):
        if address.startswith("nobody"):
            return "550 no such user"
        envelope.rcpt_tos.append(address)
        return "250 OK"

    async def handle_DATA(self, server, session, envelope):
        if envelope.rcpt_tos[0].startswith("full"):
            return "552 mailbox full"
        mail = email.message_from_bytes(envelope.content, policy=email.policy.default)
        box = pathlib.Path(tempfile.mkdtemp(prefix=",".join(envelope.rcpt_tos) + " ", dir=self.folder))
        names = [f"{one.display_name}|{one.addr_spec}" for one in mail["From"].addresses + mail["To"].addresses]
        (box / "text").write_text("\n".join(names + [mail["Subject"], mail.get_body().get_content()]), "utf-8")
        for part in mail.iter_attachments():
            (box / part.get_filename()).write_bytes(part.get_content())
        return "250 OK"

    def serve_forever(self):
        from aiosmtpd.smtp import SMTP

        logging.disable()
        warnings.simplefilter("ignore")
        loop = asyncio.new_event_loop()
        upgrade = self.security == "starttls"
        session = lambda: SMTP(self, hostname="loopback", loop=loop, authenticator=self.log_in, auth_required=True,
                               auth_require_tls=upgrade, require_starttls=upgrade,
                               tls_context=self.context if upgrade else None)
        tls = self.context if self.security == "tls" else None
        loop.run_until_complete(loop.create_server(session, sock=self.socket, ssl=tls))
        loop.run_forever()


server = {"http": serve_http, "ftp": serve_ftp, "smtp": Smtp}[sys.argv[1]](*sys.argv[2:])
print(server.socket.getsockname()[1], flush=True)
threading.Thread(target=server.serve_forever, daemon=True).start()
sys.stdin.read()
os._exit(0)
