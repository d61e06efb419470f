import type { Duplex } from 'node:stream';

/** Connections on which somebody has shown a valid session. */
export const atWork = new WeakSet<Duplex>();
