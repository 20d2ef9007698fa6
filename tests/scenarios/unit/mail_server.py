"""A mail server on loopback for the user "hall" with the password "sesame": mail_server.py FOLDER

It makes its certificate FOLDER/server.pem, then prints lines of JSON: first its ports for TCP, TLS and STARTTLS, then
each login and each mail, as a mail program would show it.
"""

import asyncio
import email
import email.policy
import json
import logging
import ssl
import subprocess
import sys
import warnings

from aiosmtpd.smtp import SMTP, AuthResult


def tell(**facts):
    print(json.dumps(facts), flush=True)


def authenticate(server, session, envelope, mechanism, data):
    tell(login=mechanism, secured=server.transport.get_extra_info("ssl_object") is not None)
    return AuthResult(success=(data.login, data.password) == (b"hall", b"sesame"), handled=False)


class Handler:
    async def handle_DATA(self, server, session, envelope):
        if envelope.rcpt_tos == ["nobody@example.org"]:
            return "550-No such user\r\n550 Ask the porter"
        if envelope.rcpt_tos == ["scanned@example.org"]:
            tell(scans=True)
            await asyncio.sleep(60)
        mail = email.message_from_bytes(envelope.content, policy=email.policy.default)
        body = mail.get_body(("plain", "html"))
        tell(recipients=" ".join(envelope.rcpt_tos), headers=" ".join(mail.keys()), sender=mail["From"], to=mail["To"],
             subject=mail["Subject"], body=body.get_content().replace("\r\n", "\n") if body else "",
             files=" ".join(f"{part.get_filename()}={part.get_content()}" for part in mail.iter_attachments()))
        return "250 OK"


async def serve(folder):
    certificate, key = f"{folder}/server.pem", f"{folder}/server.key"
    subprocess.run(["openssl", "req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes",
                    "-subj", "/CN=mail", "-addext", "subjectAltName=IP:127.0.0.1", "-keyout", key, "-out", certificate],
                   check=True, capture_output=True)
    tls = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
    tls.load_cert_chain(certificate, key)

    async def listen(at_once=None, on_request=None):
        def session():
            return SMTP(Handler(), hostname="mail", tls_context=on_request, authenticator=authenticate,
                        auth_required=True, auth_require_tls=False)
        server = await asyncio.get_running_loop().create_server(session, "127.0.0.1", 0, ssl=at_once)
        return server.sockets[0].getsockname()[1]

    tell(ports=[await listen(), await listen(at_once=tls), await listen(on_request=tls)])
    await asyncio.to_thread(sys.stdin.read)


logging.disable()
warnings.simplefilter("ignore")
asyncio.run(serve(sys.argv[1]))
