/*
 * Starts the server with demo data, then prints where it runs and who can sign in. The password is
 * a getter handed to `startServer`, so its file is read or created when somebody asks for it, not
 * before. The sign-ins are looked up after the start, since they come from the running server's
 * services.
 */
import { randomInt } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type RunningServer, type ServerOptions, startServer } from '../startServer.ts';
import { operatorEmails } from './hireOperators.ts';
import { demoSignIns } from './memberPasswords.ts';

const readPassword = (dataDir: string): string => {
  // A password from the environment wins and no file is touched; an empty one counts as unset.
  if (process.env.DEMO_PASSWORD) return process.env.DEMO_PASSWORD;
  const file = join(dataDir, 'demo-password');
  // An existing file is kept, so the password stays the same across restarts.
  if (!existsSync(file)) {
    // Without letters and digits that look alike.
    const letters = 'abcdefghjkmnpqrstuvwxyz23456789';
    const password = Array.from({ length: 10 }, () => letters[randomInt(letters.length)]).join('');
    mkdirSync(dataDir, { recursive: true, mode: 0o700 });
    writeFileSync(file, `${password}\n`, { mode: 0o600 });
  }
  // Read back even when just written, so that both cases lose the line break in the same way.
  return readFileSync(file, 'utf8').trim();
};

/** Starts a server with made-up clinics, and says who can sign in there. */
export const startDemo = async (settings: ServerOptions): Promise<RunningServer> => {
  const demo = {
    withOthers: true,
    /** Asked for, and written, only once the start knows that the folder isn't a clinic's. */
    get password() {
      return readPassword(settings.dataDir);
    },
  };
  const server = await startServer({ ...settings, demo });
  const { given, own } = demoSignIns(server.services);
  const operators = demoSignIns(server.services, operatorEmails).given;
  const lines = [
    `Quorvelane runs at ${settings.webAddress ?? server.url}`,
    given.length > 0 && `  sign in as:  ${given.join(', ')}\n  password:    ${demo.password}`,
    own.length > 0 && `  also:        ${own.join(', ')} (with the password chosen there)`,
    operators.length > 0 && `  operators:   ${operators.join(', ')} (they also need the code that is then at /outbox)`,
    `  messages:    ${server.url}/outbox (what it would send)`,
    `  questions:   ${server.url}/helpdesk (what people ask the support)`,
    `  data:        ${settings.dataDir}`,
  ];
  // Lines whose list of addresses is empty are `false` and drop out here.
  console.log(lines.filter(Boolean).join('\n'));
  return server;
};
