/*
 * Speaks just enough SMTP to receive mails and keep them, parsed, in memory. Each connection is
 * read line by line: a recipient line sets `to`, DATA starts collecting, and a lone dot hands the
 * lines to `readMail`. Tests steer the replies through the shared `behaviour` object and can take
 * the server off its port and bring it back.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { createInterface } from 'node:readline';
import { setTimeout } from 'node:timers/promises';

export type Mail = { to: string; headers: string; text: string; html: string };

const decode = (part: string): string => {
  const [, encoding = '', body = ''] = /content-transfer-encoding: *(\S+)[\s\S]*?\r\n\r\n([\s\S]*)/i.exec(part) ?? [];
  if (encoding === 'base64') return Buffer.from(body, 'base64').toString();
  // Soft line breaks go first, then each escape becomes one character per byte. `=D8=B9` gives two
  // such characters, which are read back as the bytes of a single UTF-8 letter, ع.
  const bytes = body
    .replace(/=\r\n/g, '')
    .replace(/=([0-9A-F]{2})/g, (_, hex) => String.fromCharCode(parseInt(hex, 16)));
  return encoding === 'quoted-printable' ? Buffer.from(bytes, 'latin1').toString() : body;
};

const readMail = (to: string, source: string): Mail => {
  const [headers = ''] = source.split('\r\n\r\n', 1);
  const boundary = /boundary="([^"]+)"/.exec(headers)?.[1] ?? '\0';
  // What stands before the first boundary is skipped; the next two parts must be the plain text
  // and the HTML, in this order. Without a boundary both stay empty.
  const [, text = '', html = ''] = source.split(`--${boundary}`).map(decode);
  return { to, headers: headers.replace(/\r\n\s+/g, ' '), text, html };
};

/**
 * A mail server that takes everything, unless it is told otherwise: `refuses` an address as unknown, or `delays` each
 * answer. Its port answers nothing while it is `away`.
 */
export const startMailServer = async () => {
  const mails: Mail[] = [];
  const behaviour = { refuses: (_to: string): boolean => false, delays: (_to: string): number => 0 };
  const sockets = new Set<Socket>();

  const server = createServer(async (socket) => {
    // A socket error without a listener would be thrown and end the test process.
    sockets.add(socket.on('error', () => {}));
    const say = (line: string) => socket.write(`${line}\r\n`);
    let to = '';
    let content: string[] | undefined;
    say('220 mail.test');
    for await (const line of createInterface({ input: socket, crlfDelay: Number.POSITIVE_INFINITY })) {
      if (content) {
        // SMTP senders double a dot at the start of a line, so `..a` stands for `.a`.
        if (line !== '.') content.push(line.replace(/^\./, ''));
        else {
          mails.push(readMail(to, content.join('\r\n')));
          content = undefined;
          say('250 taken');
        }
        continue;
      }
      const recipient = /^RCPT TO:<(.*)>/i.exec(line)?.[1];
      if (recipient) {
        to = recipient;
        // Later lines wait as well, since the loop handles one at a time.
        await setTimeout(behaviour.delays(to));
        say(behaviour.refuses(to) ? '550 no such mailbox' : '250 fine');
      } else if (/^DATA/i.test(line)) {
        content = [];
        say('354 go on');
      } else if (/^QUIT/i.test(line)) socket.end('221 bye\r\n');
      else say('250 fine');
    }
  });
  const listen = async (port: number) => {
    server.listen(port, '127.0.0.1');
    await once(server, 'listening');
    return (server.address() as AddressInfo).port;
  };
  const port = await listen(0);
  const stop = async () => {
    const closed = once(server, 'close');
    server.close();
    // The `close` event comes only after the last connection has ended.
    for (const socket of sockets) socket.destroy();
    await closed;
  };

  return {
    url: `smtp://127.0.0.1:${port}`,
    mails,
    behaviour,
    /** The last mail to an address. */
    find: (to: string) => mails.findLast((mail) => mail.to === to),
    leave: stop,
    // Takes the same port again, so `url` stays valid.
    comeBack: () => listen(port),
    stop: () => (server.listening ? stop() : undefined),
  };
};
