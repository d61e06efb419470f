import { createRequire } from 'node:module';
import { isIP } from 'node:net';
import { type Carry, Refused } from './parcel.ts';
import { writeMail } from './writeMail.ts';

/** What is used here of a package that is loaded with the first mail: a demonstration does without. */
type Nodemailer = {
  createTransport(options: object): { sendMail(mail: object): Promise<unknown>; verify(): Promise<unknown> };
};

const CONNECTION_MS = 10_000;
const SILENCE_MS = 30_000;

const isThisMachine = (host: string) => host === 'localhost' || (isIP(host) === 4 && host.startsWith('127.'));

type Failure = Error & { code?: string; command?: string; responseCode?: number; originalCode?: string };

/** A mail server refuses an address, or a text, for good with a number from 500 on. The sender is the same for all. */
const isFinal = ({ code, command, responseCode = 0 }: Failure) =>
  (code === 'EENVELOPE' || code === 'EMESSAGE') && command !== 'MAIL FROM' && responseCode >= 500;

/**
 * On port 465, mail servers speak encrypted from the first word on; on others, such as 587, only once they are asked to.
 * OpenSSL's words for that help nobody.
 */
const explain = (error: Failure, account: string): Failure => {
  const { protocol, port, host } = new URL(account);
  if (protocol !== 'smtps:' || ['', '465'].includes(port) || !error.originalCode?.startsWith('ERR_SSL_')) return error;
  return new Error(`begin SMTP_URL with smtp:// for ${host}, not with smtps://. It is encrypted all the same.`);
};

const openTransport = (account: string) => {
  const { createTransport } = createRequire(import.meta.url)('nodemailer') as Nodemailer;
  const { password, hostname } = new URL(account);
  return createTransport({
    url: account,
    // Without it, whoever sits between could ask for the password in plain words.
    requireTLS: password !== '' && !isThisMachine(hostname),
    connectionTimeout: CONNECTION_MS,
    greetingTimeout: CONNECTION_MS,
    socketTimeout: SILENCE_MS,
    disableFileAccess: true,
    disableUrlAccess: true,
  });
};

/** Sends mail by an account such as smtps://USER:PASSWORD@HOST */
export const makeMailer = (account: string, from: string): { send: Carry; verify(): Promise<unknown> } => {
  let opened: ReturnType<typeof openTransport> | undefined;
  const transport = () => {
    opened ??= openTransport(account);
    return opened;
  };
  return {
    verify: () =>
      transport()
        .verify()
        .catch((error) => {
          throw explain(error, account);
        }),
    send: async (parcel, signal) => {
      try {
        await transport().sendMail({ ...writeMail(parcel, from), signal });
      } catch (error) {
        throw isFinal(error as Failure) ? new Refused((error as Error).message) : explain(error as Failure, account);
      }
      return {};
    },
  };
};
