import type { LockContext } from '@powersync/common';

export type Work<T> = (tx: LockContext) => Promise<T>;

/** How long more reads may join: afterwards another tab gets the connection. */
const OPEN_MS = 100;

/**
 * One use of a connection, shared by reads that are requested at about the same time. If each took the lock by itself,
 * the next one would wait until the page has rendered the last result, and only then releases the lock.
 */
export class ReadingTurn {
  readonly #tx: Promise<LockContext>;
  readonly #begunAt = performance.now();
  #reads = 0;
  #end = () => {};

  constructor(
    take: (work: Work<void>) => Promise<void>,
    private readonly openMs = OPEN_MS,
  ) {
    this.#tx = new Promise((resolve, reject) => {
      const waitForAll = (tx: LockContext) =>
        new Promise<void>((end) => {
          this.#end = end;
          resolve(tx);
        });
      take(waitForAll).catch(reject);
    });
  }

  /** How many reads share it now. */
  get reads() {
    return this.#reads;
  }

  get isOpen() {
    return this.#reads > 0 && performance.now() < this.#begunAt + this.openMs;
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
