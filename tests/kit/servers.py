"""Servers on loopback for the tests. Prints its port, and ends when its input does.

servers.py http [certificate [seconds until it answers a handshake [folder with files]]]
servers.py ftp folder [certificate [port]]
servers.py smtp folder plain|starttls|tls [certificate]
servers.py services folder answers certificate
"""
import asyncio, contextlib, email.policy, gzip, http.server, logging, os, pathlib, socket, ssl, sys, tempfile
import re, threading, time, warnings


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

    def __init__(self, handler, certificate, pause, port=0):
        super().__init__(("127.0.0.1", int(port)), handler)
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

class Services(http.server.BaseHTTPRequestHandler):
    """The online services that events work with, all on one port. Each request must be exactly as its row says: the order
    of the query, headers and body count. What differs is answered with 400 and stands in the file "faults". Uploads are
    kept. A file "trouble" says what happens to the next request instead: "status 500 text", "silent", "cut", "half", or
    "certificate" with the file of the one to show."""

    protocol_version, wbufsize = "HTTP/1.1", -1  # connections stay open, and an answer leaves in one piece
    folder = answers = None
    day = r"\d{4}-\d\d-\d\d"
    # service: headers, the status for a wrong account or key; "*" is the right one
    services = {
        "Eventor": ({"Username": "anna", "Password": "*"}, 401),
        "ORIS": ({"Username": "", "Password": ""}, 401),
        "ol-events": ({"Authorization": "Bearer *"}, 403),
        "SportIdent Center": ({"Authorization": "Bearer *", "Content-Type": "application/xml;charset=UTF-8",
                               "X-Content-Format": "iofxml30"}, 401),
        "OResults": ({}, 403),
    }
    rows = [
        ("Eventor", "GET", rf"/api/events\?(fromDate={day}&)?(toDate={day}&)?organisationIds=5", "eventor_events.xml"),
        ("Eventor", "GET", r"/api/authenticatePerson", "eventor_person.xml"),
        ("Eventor", "GET", r"/api/export/classes\?eventId=4711&version=3.0", "ClassList.xml"),
        ("Eventor", "GET", r"/api/export/entries\?eventId=4711&includeContactDetails=true&version=3.0", "EntryList1.xml"),
        ("Eventor", "GET", r"/api/export/cachedcompetitors\?organisationIds=1&zip=false&version=3.0",
         "CompetitorList.xml"),
        ("Eventor", "GET", r"/api/export/(clubs|organisations)\?version=3.0", "OrganisationList.xml"),
        ("Eventor", "POST", r"/api/import/startlist", b"<StartList"),
        ("Eventor", "POST", r"/api/import/resultlist", b"<ResultList"),
        ("ORIS", "GET", rf"/api/\?format=xml&method=getEventList&all=1(&datefrom={day})?(&dateto={day})?(&club=205)?",
         "oris_events.xml"),
        ("ORIS", "GET", r"/ExportIOF30\?agenda=classes&comp=4711", "ClassList.xml"),
        ("ORIS", "GET", r"/ExportIOF30\?agenda=entries&comp=4711", "EntryList1.xml"),
        ("ORIS", "GET", r"/ExportIOF30\?agenda=clubs&officialonly=false", "oris_clubs.xml"),
        ("ORIS", "GET", r"/ExportIOF30\?agenda=registration&sport=1", "oris_competitors.xml"),
        ("ORIS", "GET", r"/ranking_export\?sport=1&gender=M", "oris_ranking_M.txt"),
        ("ORIS", "GET", r"/ranking_export\?sport=1&gender=F", "oris_ranking_F.txt"),
        ("ol-events", "GET", r"/api/iof/v1/eventlist", "olevents_events.xml"),
        ("ol-events", "GET", r"/api/iof/v1/races/4711/classlist", "ClassList.xml"),
        ("ol-events", "GET", r"/api/iof/v1/races/4711/entrylist", "olevents_entries.xml"),
        ("ol-events", "POST", r"/api/iof/v1/races/4711/startlist", b"<StartList"),
        ("ol-events", "POST", r"/api/iof/v1/races/4711/resultlist", b"<ResultList"),
        ("ol-events", "POST", r"/api/xml/v1/races/4711/radiocontrollist", b"<RadioControlList"),
        ("SportIdent Center", "GET", rf"/api/rest/v1/events\?(dateFrom={day}&)?(dateTo={day}&)?projection=detail",
         "sicenter_events.json"),
        ("SportIdent Center", "POST", r"/api/rest/v1/events/4711/results", b"<ResultList"),
        ("OResults", "GET", r"/events/[^/?]*", "oresults_event.json"),
        ("OResults", "POST", r"/start-lists", b"<StartList"),
        ("OResults", "POST", r"/results", b"<ResultList"),
        ("OResults", "POST", r"/courses", b"<RadioControlList"),
        ("OResults", "POST", r"/punches/external", b'{"api_key":'),
    ]
    key = "k3y-Tannenzapfen"

    def trouble(self):
        file = pathlib.Path(self.folder, "trouble")
        text = file.read_text("utf-8") if file.exists() else ""
        if text.startswith("certificate"):  # is for the handshake
            return ""
        file.unlink(missing_ok=True)
        return text

    def fault(self, text):
        with open(pathlib.Path(self.folder, "faults"), "a") as file:
            print(self.command, self.path, text, file=file)
        self.answer(400, text.encode())

    def answer(self, status, body, length=None, headers={}):
        self.send_response(status)
        for header in {"Content-Length": len(body) if length is None else length, **headers}.items():
            if header[1] != "":
                self.send_header(*header)
        self.end_headers()
        self.wfile.write(body)

    def do_GET(self):
        body = self.rfile.read(int(self.headers.get("Content-Length", 0)))
        with open(pathlib.Path(self.folder, "calls"), "a") as file:
            print(self.command, self.path, file=file)
        what, _, text = self.trouble().partition(" ")
        if what == "silent":
            return time.sleep(60)
        if what == "slow":
            time.sleep(2)
        if what == "status":
            status, _, text = text.partition(" ")
            return self.answer(int(status), text.encode(), headers={"Error-Message": text.splitlines()[0] if text else ""})
        rows = [row for row in self.rows if row[1] == self.command and re.fullmatch(row[2], self.path)]
        if not rows:
            return self.fault("is no request of any service")
        service, _, _, content = rows[0]
        headers, unknown = self.services[service]
        if not self.headers["User-Agent"].startswith("Brenvold "):
            return self.fault("User-Agent")
        for name, wanted in headers.items():
            sent = (self.headers[name] or "").strip()
            if sent != wanted.replace("*", self.key):
                return self.answer(unknown, b"unknown") if "*" in wanted else self.fault(f"{name}: {sent}")
        if self.command == "GET":
            return self.send_file(service, content, what)
        if service == "OResults" and b"api_key" not in content:
            if b'name="apiKey"' not in body or self.headers["Accept"] != "text/xml":
                return self.fault("is no form with a key")
            if f"\r\n\r\n{self.key}\r\n".encode() not in body:
                return self.answer(unknown, b"unknown")
            body = body.split(b'name="file"')[1].split(b"\r\n\r\n", 1)[1].rsplit(b"\r\n--", 1)[0]
        if content not in body:
            return self.fault("brings no " + content.decode())
        if b"api_key" in content:
            with open(pathlib.Path(self.folder, "punches"), "ab") as file:
                file.write(body + b"\n")
            return self.answer(200, b"{}")
        uploads = pathlib.Path(self.folder, "uploads")
        uploads.mkdir(exist_ok=True)
        (uploads / f"{len(list(uploads.iterdir())):04}.xml").write_bytes(body)
        self.send_body(b"accepted", what)

    def send_file(self, service, name, trouble):
        if service == "OResults":
            if self.headers["Accept"] != "text/csv":
                return self.fault("Accept")
            if self.path != "/events/" + self.key:
                return self.answer(404, b"unknown")
        body = next(pathlib.Path(folder, name) for folder in self.answers if pathlib.Path(folder, name).exists())
        self.send_body(body.read_bytes().replace(b'creator="HOST"', f'creator="{self.headers["Host"]}"'.encode()), trouble)

    def send_body(self, body, trouble):
        if trouble == "cut":
            self.close_connection = True
            return self.answer(200, body[:len(body) // 2], len(body))
        if trouble == "half":
            self.answer(200, body[:len(body) // 2], "", {"Connection": "close"})
            self.wfile.flush()
            with contextlib.suppress(OSError):
                self.connection.unwrap()  # says that this is the end
            return
        self.answer(200, body)

    do_POST = do_GET

    def log_message(self, *_):
        pass


class ServicesServer(Https):
    def __init__(self, certificate, port):
        super().__init__(Services, certificate, 0, port)

    def finish_request(self, request, address):
        trouble = pathlib.Path(Services.folder, "trouble")
        what, _, certificate = trouble.read_text().partition(" ") if trouble.exists() else ("", "", "")
        context = self.context
        if what == "certificate":
            trouble.unlink()
            context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
            context.load_cert_chain(certificate)
        with context.wrap_socket(request, server_side=True) as secure:
            Services(secure, address, self)


def serve_services(folder, answers, certificate, port=0):
    Services.folder, Services.answers = folder, answers.split(":")
    return ServicesServer(certificate, port)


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


server = {"http": serve_http, "ftp": serve_ftp, "smtp": Smtp, "services": serve_services}[sys.argv[1]](*sys.argv[2:])
print(server.socket.getsockname()[1], flush=True)
threading.Thread(target=server.serve_forever, daemon=True).start()
sys.stdin.read()
os._exit(0)
