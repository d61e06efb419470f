import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { setFlagsFromString } from 'node:v8';
import { remedyOf, reportFailure } from './http/reportFailure.ts';
import { readPublicSettings, WrongSetting } from './publicSettings.ts';
import { startPublicly } from './startPublicly.ts';

const usage = `Runs Quorvelane's local back end.

  --port NUMBER      or PORT           where to listen (3000)
  --data-dir FOLDER  or DATA_DIR       the database (./data)
  --web-root FOLDER  or WEB_ROOT       the application's web build
                        WEB_ADDRESS    where the application is served instead, while it is developed
                        DEMO_PASSWORD  for the members of the demonstration clinic (made once)
                        OBJECT_STORAGE an S3 bucket for photos and papers, as https://KEY:SECRET@HOST/BUCKET
                        ANDROID_CERTIFICATES, APPLE_TEAM
                                       who signs the application for phones, which may then use passkeys

For clinics that rely on it, behind a proxy on this machine (else it runs a demonstration):

  PUBLIC_URL           its address, as https://clinic.example
  SMTP_URL, MAIL_FROM  the server that sends its e-mail, as smtps://USER:PASSWORD@HOST, and the sender
  MESSAGES_URL         the gateway for WhatsApp and SMS
  RATES_URL            exchange rates of the day
  SIGN_UP              "open" lets anybody open an account, not only those who are invited
  EXPO_PUBLIC_SUPPORT_EMAIL
                       whom people ask for help (the mailbox in MAIL_FROM)`;

const readSettings = () => {
  const text = { type: 'string' } as const;
  const { values } = parseArgs({
    options: { port: text, 'data-dir': text, 'web-root': text, help: { type: 'boolean' } },
  });
  const webRoot = values['web-root'] ?? process.env.WEB_ROOT;
  return {
    help: values.help,
    port: Number(values.port ?? process.env.PORT ?? 3000),
    dataDir: resolve(values['data-dir'] ?? process.env.DATA_DIR ?? 'data'),
    webRoot: webRoot ? resolve(webRoot) : undefined,
    webAddress: process.env.WEB_ADDRESS,
    objectStorage: process.env.OBJECT_STORAGE || undefined,
    publicly: readPublicSettings(process.env),
    phoneAppSigners: {
      androidCertificates: process.env.ANDROID_CERTIFICATES?.split(/[\s,]+/).filter(Boolean),
      appleTeam: process.env.APPLE_TEAM,
    },
  };
};

const explain = (error: unknown): string | undefined => {
  if (error instanceof WrongSetting) return error.message;
  const { code, message } = error as NodeJS.ErrnoException;
  switch (code) {
    case 'EADDRINUSE':
      return 'The port is taken, perhaps by a Quorvelane that still runs. End that program, or choose another port with PORT.';
    case 'ERR_INVALID_URL':
      return `OBJECT_STORAGE is no address.\n\n${usage}`;
    case 'ERR_SOCKET_BAD_PORT':
    case 'ERR_PARSE_ARGS_UNKNOWN_OPTION':
    case 'ERR_PARSE_ARGS_INVALID_OPTION_VALUE':
    case 'ERR_PARSE_ARGS_UNEXPECTED_POSITIONAL':
      return `${message}\n\n${usage}`;
    default:
      return remedyOf(error);
  }
};

const main = async () => {
  const { help, ...settings } = readSettings();
  if (help) return console.log(usage);
  // Else the heap may grow to several times what is in use before garbage is collected, and a large upload fills the
  // memory of a small computer.
  setFlagsFromString('--heap-growing-percent=30');

  const { publicly } = settings;
  const server = publicly
    ? await startPublicly(settings, publicly)
    : await (await import('./demo/startDemo.ts')).startDemo(settings);

  // An error that one request left uncaught must not end the process, and with it all other requests.
  process.on('uncaughtException', (error: NodeJS.ErrnoException) => {
    // EPIPE: the terminal was closed. Reporting that would fail in the same way, in an endless loop.
    if (error.code !== 'EPIPE') reportFailure('Unexpected', error);
  });
  // A terminal's Ctrl+C may arrive twice: from the terminal and from the command that started this one.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.on(signal, () => void server.stop().then(() => process.exit()));
  }
};

main().catch((error: unknown) => {
  console.error(explain(error) ?? error);
  process.exitCode = 1;
});
