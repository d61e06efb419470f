import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { bundleOf } from '../../../tools/buildPhones.mjs';
import type { PhoneSettings } from './phone.types.ts';
import type { Person } from './screen/makePerson.ts';

const main = fileURLToPath(new URL('main.mts', import.meta.url));

/** Today's offset in Syria, under the name of a zone that has no other; see `writeInZone`. */
const ZONE = { timeZone: 'Asia/Damascus', today: 'Etc/GMT-3' };

type Message = { fault?: string; isOn?: boolean; id?: number; result?: unknown; error?: string };
type Waiting = { resolve(result: unknown): void; reject(error: Error): void };

/**
 * A phone with the application, as a process of its own: it can be killed at any moment, and what it has kept is there
 * when it is started again. Nothing is drawn, and the rest of a phone is made up in `natives`.
 */
export const openPhone = async (
  { system, folder, server }: Pick<PhoneSettings, 'system' | 'folder' | 'server'>,
  onFault: (fault: string) => void,
) => {
  mkdirSync(folder, { recursive: true });
  const waiting = new Map<number, Waiting>();
  let lastId = 0;

  const start = async ({
    hasNetwork = true,
    link = null,
  }: Partial<Pick<PhoneSettings, 'hasNetwork' | 'link'>> = {}) => {
    const settings: PhoneSettings = {
      system,
      folder,
      server,
      bundle: bundleOf(system),
      timeZone: ZONE.timeZone,
      hasNetwork,
      link,
    };
    const started = fork(main, [JSON.stringify(settings)], {
      execArgv: ['--import', 'tsx'],
      // Names may be regular expressions, which JSON can't hold.
      serialization: 'advanced',
      env: { ...process.env, TZ: ZONE.today },
    });
    const isOn = new Promise<void>((resolve, reject) => {
      started.on('message', (message: Message) => {
        if (message.isOn) resolve();
        if (message.fault) onFault(message.fault);
        const call = waiting.get(message.id ?? 0);
        if (!call) return;
        waiting.delete(message.id ?? 0);
        if (message.error) call.reject(new Error(message.error));
        else call.resolve(message.result);
      });
      started.on('exit', (code) => {
        const ended = new Error(`The phone went off (${code})`);
        reject(ended);
        for (const call of waiting.values()) call.reject(ended);
        waiting.clear();
      });
    });
    await isOn;
    return started;
  };
  let running = await start();

  type Action = keyof Person;
  const ask =
    <Name extends Action>(action: Name) =>
    (...args: Parameters<Person[Name]>) =>
      new Promise<Awaited<ReturnType<Person[Name]>>>((resolve, reject) => {
        const id = ++lastId;
        waiting.set(id, { resolve: resolve as Waiting['resolve'], reject });
        running.send({ id, action, args });
      });

  const kill = async () => {
    if (running.exitCode !== null || running.signalCode !== null) return;
    running.kill('SIGKILL');
    await once(running, 'exit');
  };

  return {
    press: ask('press'),
    type: ask('type'),
    sees: ask('sees'),
    leaves: ask('leaves'),
    texts: ask('texts'),
    open: ask('open'),
    hold: ask('hold'),
    pull: ask('pull'),
    answer: ask('answer'),
    /** Ends the application at once, as the system may do. */
    kill,
    close: kill,
    /** Starts the application again with all that it has kept. */
    restart: async (options?: Parameters<typeof start>[0]) => {
      await kill();
      running = await start(options);
    },
  };
};
