/*
 * Makes a self-signed certificate byte by byte and serves HTTPS with it on a free local port,
 * passing requests and WebSocket upgrades on to a plain HTTP server. The certificate comes first:
 * its name is taken from the origin, and the hash of its key goes to the caller beside the host.
 * Requests are piped both ways, while upgrades are answered by hand and then joined socket to
 * socket.
 */
import { createHash, generateKeyPairSync, randomBytes, sign } from 'node:crypto';
import { once } from 'node:events';
import { type IncomingMessage, request } from 'node:http';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { DAY_MS } from '@quorvelane/domain/durations';

/** One value in the form of certificates (ASN.1 DER). */
const value = (tag: number, ...content: (Buffer | string)[]): Buffer => {
  const body = Buffer.concat(content.map((part) => Buffer.from(part as string)));
  const size = body.length;
  // Sizes from 128 on start with a byte that tells how many follow: 300 gives 0x82, 0x01, 0x2c.
  // Content must stay below 65,536 bytes.
  const length = size < 128 ? [size] : size < 256 ? [0x81, size] : [0x82, size >> 8, size & 0xff];
  return Buffer.concat([Buffer.from([tag, ...length]), body]);
};
const [INTEGER, BITS, OBJECT_ID, TEXT, TIME, LIST, SET] = [0x02, 0x03, 0x06, 0x0c, 0x17, 0x30, 0x31] as const;
const ECDSA_WITH_SHA256 = value(LIST, value(OBJECT_ID, Buffer.from('2a8648ce3d040302', 'hex')));
const COMMON_NAME = value(OBJECT_ID, Buffer.from('550403', 'hex'));

/**
 * Drops the century, the separators and the fraction, which leaves twelve digits from year to
 * second before the Z.
 */
const timeIn = (days: number) =>
  value(TIME, `${new Date(Date.now() + days * DAY_MS).toISOString().replace(/^..|[-:T]|\..*$/g, '')}Z`);

/** A certificate that nobody but the browser of a journey trusts, by the hash of its key. */
const makeCertificate = (name: string) => {
  const { privateKey, publicKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const key = publicKey.export({ type: 'spki', format: 'der' });
  const holder = value(LIST, value(SET, value(LIST, COMMON_NAME, value(TEXT, name))));
  // The leading 1 keeps the number positive, whatever the random bytes are.
  const serial = value(INTEGER, Buffer.from([1]), randomBytes(8));
  // The holder stands here twice, as issuer and as subject, since the certificate is signed with
  // its own key.
  const content = value(LIST, serial, ECDSA_WITH_SHA256, holder, value(LIST, timeIn(-1), timeIn(9)), holder, key);
  const signature = value(BITS, Buffer.from([0]), sign('sha256', content, privateKey));
  const certificate = value(LIST, content, ECDSA_WITH_SHA256, signature).toString('base64');
  return {
    cert: `-----BEGIN CERTIFICATE-----\n${certificate}\n-----END CERTIFICATE-----\n`,
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }),
    keyHash: createHash('sha256').update(key).digest('base64'),
  };
};

/** Stands before a server with a public address, as Caddy or nginx do: it has the certificate, and adds who calls. */
export const startTlsProxy = async (origin: string, server: string) => {
  const { keyHash, ...certificate } = makeCertificate(new URL(origin).hostname);
  const pass = ({ url, method, headers, socket }: IncomingMessage) =>
    request(`${server}${url}`, { method, headers: { ...headers, 'x-forwarded-for': socket.remoteAddress } });

  const proxy = createServer(certificate, (incoming, outgoing) => {
    const asked = pass(incoming);
    asked.on('response', (answer) => {
      outgoing.writeHead(answer.statusCode ?? 502, answer.headers);
      answer.pipe(outgoing);
    });
    // Once the headers are out, the status can't change any more, so a late failure can only break
    // the connection.
    asked.on('error', () => (outgoing.headersSent ? outgoing.destroy() : outgoing.writeHead(502).end()));
    outgoing.on('close', () => asked.destroy());
    incoming.pipe(asked);
  });
  proxy.on('upgrade', (incoming, socket, head) => {
    const asked = pass(incoming);
    socket.on('error', () => asked.destroy());
    asked.on('error', () => socket.destroy());
    asked.on('upgrade', ({ rawHeaders }, upgraded, first) => {
      // Names and values alternate in this flat list, so each even index starts a line.
      const lines = rawHeaders.flatMap((name, index) => (index % 2 ? [] : [`${name}: ${rawHeaders[index + 1]}\r\n`]));
      socket.write(`HTTP/1.1 101 Switching Protocols\r\n${lines.join('')}\r\n`);
      // Bytes that came together with the headers are in `first` and `head`; the pipes would not
      // deliver them.
      socket.write(first);
      upgraded.write(head);
      upgraded.on('error', () => socket.destroy()).pipe(socket);
      socket.on('close', () => upgraded.destroy()).pipe(upgraded);
    });
    asked.end();
  });
  proxy.listen(0, '127.0.0.1');
  await once(proxy, 'listening');

  return {
    host: `127.0.0.1:${(proxy.address() as AddressInfo).port}`,
    keyHash,
    close: () => {
      proxy.close();
      proxy.closeAllConnections();
    },
  };
};
