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

/** A mail server refuses an address, or a text, for good with a number from 500 on. */
const isFinal = ({ code, responseCode = 0 }: { code?: string; responseCode?: number }) =>
  (code === 'EENVELOPE' || code === 'EMESSAGE') && responseCode >= 500;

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
    verify: () => transport().verify(),
    send: async (parcel, signal) => {
      try {
        await transport().sendMail({ ...writeMail(parcel, from), signal });
      } catch (error) {
        throw isFinal(error as object) ? new Refused((error as Error).message) : error;
      }
      return {};
    },
  };
};
