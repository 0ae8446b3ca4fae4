"""Servers on loopback for the tests. Prints its port, and ends when its input does.

servers.py http [certificate]
servers.py ftp folder [certificate [port]]
"""
import gzip, http.server, logging, os, ssl, sys, threading, time


class Http(http.server.BaseHTTPRequestHandler):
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
        self.send_response(status)
        for header in {"Content-Length": len(answer) + (what == "cut"), **headers}.items():
            self.send_header(*header)
        self.end_headers()
        self.wfile.write(answer)

    do_POST = do_GET

    def log_message(self, *_):
        pass


def serve_http(certificate=None):
    server = http.server.ThreadingHTTPServer(("127.0.0.1", 0), Http)
    if certificate:
        context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
        context.load_cert_chain(certificate)
        server.socket = context.wrap_socket(server.socket, server_side=True)
    return server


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


server = {"http": serve_http, "ftp": serve_ftp}[sys.argv[1]](*sys.argv[2:])
print(server.socket.getsockname()[1], flush=True)
threading.Thread(target=server.serve_forever, daemon=True).start()
sys.stdin.read()
os._exit(0)
