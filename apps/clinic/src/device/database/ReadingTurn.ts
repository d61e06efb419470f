import type { LockContext } from '@powersync/common';

export type Work<T> = (tx: LockContext) => Promise<T>;

/** For how long more reads may join: then another tab has its turn. */
const OPEN_MS = 100;

/**
 * One turn at a connection, shared by reads that are asked for at about the same time. Were each a turn of its own, the
 * next would wait until the page, busy drawing what the last one found, has time to pass the turn on.
 */
export class ReadingTurn {
  readonly #tx: Promise<LockContext>;
  readonly #begunAt = performance.now();
  #reads = 0;
  #end = () => {};

  constructor(take: (work: Work<void>) => Promise<void>) {
    this.#tx = new Promise((resolve, reject) => {
      const waitForAll = (tx: LockContext) =>
        new Promise<void>((end) => {
          this.#end = end;
          resolve(tx);
        });
      take(waitForAll).catch(reject);
    });
  }

  get isOpen() {
    return this.#reads > 0 && performance.now() < this.#begunAt + OPEN_MS;
  }

  async read<T>(work: Work<T>): Promise<T> {
    this.#reads += 1;
    try {
      return await work(await this.#tx);
    } finally {
      this.#reads -= 1;
      if (this.#reads === 0) this.#end();
    }
  }
}
