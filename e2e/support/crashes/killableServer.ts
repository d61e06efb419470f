/*
 * Forks a server process that counts as started at its first message, and remembers it for a later
 * kill.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';
import type { ServerOptions } from '../../../apps/server/src/startServer.ts';

const main = fileURLToPath(new URL('server.mts', import.meta.url));

/** A server as a process of its own, which can be killed as by a power cut. */
export const killableServer = (options: ServerOptions) => {
  let running: ChildProcess | undefined;
  return {
    start: async () => {
      const started = fork(main, [JSON.stringify(options)], { execArgv: ['--import', 'tsx'] });
      running = started;
      // An exit resolves to text instead of rejecting, so a later kill causes no unhandled
      // rejection once the race is won.
      const failure = once(started, 'exit').then(([code]) => `The server ended while it started (${code})`);
      const answer = await Promise.race([once(started, 'message'), failure]);
      if (typeof answer === 'string') throw new Error(answer);
    },
    kill: async () => {
      // After a signal `exitCode` stays null, so both are checked: waiting for an exit that has
      // already happened would never end.
      if (!running || running.exitCode !== null || running.signalCode !== null) return;
      running.kill('SIGKILL');
      await once(running, 'exit');
    },
  };
};
