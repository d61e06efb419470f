import { setImmediate } from 'node:timers/promises';
import { makeTurns } from '../limits/makeTurns.ts';

/** All who wait have room in the memory, which bounds how many there can be. */
const takeTurn = makeTurns('large messages that arrive', 1, Number.POSITIVE_INFINITY);

/**
 * Waits until the next piece of a large message may be read. In each turn of the event loop, Node reads up to two
 * megabytes from every connection, but accepts only one new one: while a hundred sent much at once, a save waited for
 * seconds. So the senders take turns, and everybody else is served between two pieces.
 */
export const arriveInTurn = (sender: string): Promise<void> => takeTurn(() => setImmediate(), { key: sender });
