import { setTimeout as pause } from 'node:timers/promises';
import type { Random } from '../../apps/server/src/sampleClinics/random.ts';
import type { TestServer } from '../../apps/server/src/test/startTestServer.ts';
import type { Device } from './makeDevice';
import type { BadLine } from './openBadLine';

type Scene = { random: Random; line: BadLine; server: TestServer; devices: readonly Device[] };

/** Faults to choose from: a lost connection, lost answers, a server or a device that restarts. */
export const makeTroubles = ({ random, line, server, devices }: Scene): (() => unknown)[] => [
  line.cut,
  async () => {
    line.loseAnswers();
    await pause(random.whole(0, 60));
    line.cut();
  },
  server.restart,
  async () => {
    const device = random.pick(devices);
    await device.close();
    await device.open();
  },
];
