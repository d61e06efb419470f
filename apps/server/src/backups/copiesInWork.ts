import { makeMutex } from '@quorvelane/domain/makeMutex';
import { ApiError } from '../procedures/ApiError.ts';
import { perStore } from '../store/perStore.ts';

/** Copies that are being made: one after the other, since each keeps a processor and the disk busy. */
export const copiesInWork = perStore(() => {
  const running = new Map<string, { organizationId: string; work: Promise<string> }>();
  const ending = new AbortController();
  const inTurn = makeMutex();

  return {
    signal: ending.signal,
    isCopying: (organizationId: string) => [...running.values()].some((copy) => copy.organizationId === organizationId),
    /** Whoever asks for a copy that is being made already gets the same one. */
    join: (organizationId: string, name: string, make: () => Promise<string>): Promise<string> => {
      const key = `${organizationId}/${name}`;
      const known = running.get(key);
      if (known) return known.work;
      const work = inTurn(() => make().finally(() => running.delete(key)));
      running.set(key, { organizationId, work });
      return work;
    },
    end: async () => {
      ending.abort(new ApiError('SERVICE_UNAVAILABLE'));
      await inTurn(async () => {});
    },
  };
});
