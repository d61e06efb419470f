/*
 * Reduces each listed transfer to a one-line summary and writes it only when it differs from the
 * last one for the same file and kind. A signal from `watch` lists all transfers anew, while the
 * map of last summaries lives on between signals.
 */
import { attDebug } from './attDebug';
import { transferKey } from './transferRules';
import type { ListedTransfer } from './vocabulary';

const summarize = ({ status, progress, numRetries, deadLettered, errorCode }: ListedTransfer) =>
  [
    status,
    progress === null ? '–' : `${Math.round(progress * 100)}%`,
    `try ${numRetries}`,
    deadLettered && 'dead',
    errorCode,
  ]
    .filter(Boolean)
    .join(' · ');

/** Writes each step of a transfer to the console, where `__attachments.dump()` lists them all. */
export const traceTransfers = (
  listTransfers: () => Promise<ListedTransfer[]>,
  watch: (listener: () => void) => void,
  now: () => number,
) => {
  const traced = new Map<string, string>();
  const trace = async () => {
    for (const transfer of await listTransfers()) {
      const { fileId, kind, collection, error, nextEligibleAt } = transfer;
      const [key, summary] = [transferKey(fileId, kind), summarize(transfer)];
      // Error text and waiting time aren't in the summary, so a change in these alone writes
      // nothing.
      if (traced.get(key) === summary) continue;
      traced.set(key, summary);
      const nextEligibleInMs = nextEligibleAt === null ? null : nextEligibleAt - now();
      attDebug('transfer', `${collection}/${fileId.slice(0, 8)} ${kind}: ${summary}`, { error, nextEligibleInMs });
    }
  };
  // A listing that fails is dropped without an unhandled rejection; the next change lists again.
  watch(() => void trace().catch(() => {}));
  Object.assign(globalThis, { __attachments: { dump: listTransfers } });
};
