/*
 * Turns changes of the engine's transfer list into starts, updates and ends of system tasks, one
 * task per transfer kind. An announced change queues a run of `show`, which rereads the whole
 * list, extends the batch of each kind and derives the task's state from it. The runs take turns,
 * since they share `tasks` and wait for the engine and the system midway. `start` subscribes;
 * `stop` unsubscribes and ends the open tasks.
 */
import { makeMutex } from '@quorvelane/domain/makeMutex';
import { createLogger } from '#/library/logging/createLogger';
import { TransferKind } from '../vocabulary';
import { ContinuedProcessing } from './ContinuedProcessing';
import { completionMessage, DOWNLOAD_TITLE, UPLOAD_TITLE } from './completionMessage';
import type { TransferSource } from './createDownloadNotificationBridge';
import { downloadingFilesText, uploadingFilesText } from './fileCountTexts';
import { type Batch, extendBatch, viewBatch } from './viewBatch';

const WORDS = {
  [TransferKind.Upload]: { title: UPLOAD_TITLE, describe: uploadingFilesText },
  [TransferKind.Download]: { title: DOWNLOAD_TITLE, describe: downloadingFilesText },
};
const NOTHING: Batch = new Set();

const logger = createLogger('TransferFeedback');

/** Shows all uploads as one task of the system, and all downloads as another, where the system has such tasks. */
export const createTransferFeedbackBridge = (
  engine: Pick<TransferSource, 'listTransfers' | 'watch'>,
  processing: ContinuedProcessing = ContinuedProcessing,
) => {
  /** A task with a batch but no `identifier` was refused or ended by the system. */
  const tasks = Object.values(TransferKind).map((kind) => ({
    kind,
    batch: NOTHING,
    identifier: null as string | null,
  }));
  let stopListening: (() => void)[] = [];
  const inTurn = makeMutex();

  const show = async () => {
    const transfers = await engine.listTransfers();
    for (const task of tasks) {
      const { kind } = task;
      // Has to be read before the batch is extended, as an empty batch is what marks a new task.
      // If the system refuses the task, the batch fills all the same, so the system isn't asked
      // again until these files have ended.
      const isNew = task.batch.size === 0;
      task.batch = extendBatch(task.batch, transfers, kind);
      const view = viewBatch(task.batch, transfers, kind);
      const subtitle = WORDS[kind].describe(view.total);
      if (isNew && view.remaining) task.identifier = await processing.start({ title: WORDS[kind].title, subtitle });
      if (view.remaining) {
        if (task.identifier) processing.update(task.identifier, { fraction: view.fraction, subtitle });
      } else {
        if (task.identifier) processing.finish(task.identifier, completionMessage(kind, view));
        // The next transfer thus begins a new batch instead of adding to the files that have just
        // ended.
        Object.assign(task, { batch: NOTHING, identifier: null });
      }
    }
  };
  const update = () => void inTurn(show).catch((error) => logger.error('transfers could not be shown', error));

  return {
    start: async () => {
      if (!processing.isSupported()) return;
      // The batch is kept, so files that are still running don't open a second task.
      const forget = (identifier: string) => {
        for (const task of tasks) if (task.identifier === identifier) task.identifier = null;
      };
      stopListening = [engine.watch(update), processing.addExpiredListener(forget)];
      // Shows transfers that were already running, without waiting for the first change.
      update();
    },
    stop: async () => {
      for (const stop of stopListening) stop();
      stopListening = [];
      // Waits its turn so that a run of `show` that is still starting a task has stored the
      // identifier by then.
      await inTurn(async () => {
        for (const { identifier } of tasks) if (identifier) processing.finish(identifier, null);
      });
    },
  };
};
