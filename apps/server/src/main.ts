import { randomInt } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { operatorEmails } from './demo/hireOperators.ts';
import { demoSignIns } from './demo/memberPasswords.ts';
import { remedyOf, reportFailure } from './http/reportFailure.ts';
import { readPublicSettings, WrongSetting } from './publicSettings.ts';
import { startServer } from './startServer.ts';

const usage = `Runs Quorvelane's local back end.

  --port NUMBER      or PORT           where to listen (3000)
  --data-dir FOLDER  or DATA_DIR       the database (./data)
  --web-root FOLDER  or WEB_ROOT       the application's web build
                        WEB_ADDRESS    where the application is served instead, while it is developed
                        DEMO_PASSWORD  for the members of the demonstration clinic (made once)
                        OBJECT_STORAGE an S3 bucket for photos and papers, as https://KEY:SECRET@HOST/BUCKET
                        ANDROID_CERTIFICATES, APPLE_TEAM
                                       who signs the application for phones, which may then use passkeys`;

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

const readDemoPassword = (dataDir: string): string => {
  if (process.env.DEMO_PASSWORD) return process.env.DEMO_PASSWORD;
  const file = join(dataDir, 'demo-password');
  if (!existsSync(file)) {
    // Without letters and digits that look alike.
    const letters = 'abcdefghjkmnpqrstuvwxyz23456789';
    const password = Array.from({ length: 10 }, () => letters[randomInt(letters.length)]).join('');
    mkdirSync(dataDir, { recursive: true, mode: 0o700 });
    writeFileSync(file, `${password}\n`, { mode: 0o600 });
  }
  return readFileSync(file, 'utf8').trim();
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

  const password = readDemoPassword(settings.dataDir);
  const demo = settings.publicly ? undefined : { password, withOthers: true };
  const server = await startServer({ ...settings, demo });

  // An error that one request left uncaught must not end the process, and with it all other requests.
  process.on('uncaughtException', (error: NodeJS.ErrnoException) => {
    // EPIPE: the terminal was closed. Reporting that would fail in the same way, in an endless loop.
    if (error.code !== 'EPIPE') reportFailure('Unexpected', error);
  });
  // A terminal's Ctrl+C may arrive twice: from the terminal and from the command that started this one.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.on(signal, () => void server.stop().then(() => process.exit()));
  }

  const { given, own } = demoSignIns(server.services);
  const operators = demoSignIns(server.services, operatorEmails).given;
  const lines = [
    `Quorvelane runs at ${settings.webAddress ?? server.url}`,
    given.length > 0 && `  sign in as:  ${given.join(', ')}\n  password:    ${password}`,
    own.length > 0 && `  also:        ${own.join(', ')} (with the password chosen there)`,
    operators.length > 0 && `  operators:   ${operators.join(', ')} (they also need the code that is then at /outbox)`,
    `  messages:    ${server.url}/outbox (what it would send)`,
    `  questions:   ${server.url}/helpdesk (what people ask the support)`,
    `  data:        ${settings.dataDir}`,
  ];
  console.log(lines.filter(Boolean).join('\n'));
};

main().catch((error: unknown) => {
  console.error(explain(error) ?? error);
  process.exitCode = 1;
});
