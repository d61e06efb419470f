import { useCallback, useEffect, useRef, useState } from 'react';
import type { ExportFormat } from '#/library/export/exportDocument';
import { createLogger } from '#/library/logging/createLogger';
import type { Steps } from '#/utils/inSteps';
import { showToast } from '../toast';

/** Resolves with whether a file was saved. */
export type RunExport = (format: ExportFormat, steps: Required<Steps>) => Promise<boolean>;

/** Exports that are done sooner show no progress. */
const SHOWN_AFTER_MS = 400;

const logger = createLogger('export');

/** Runs one export at a time, with its progress and a way to cancel it. Unmounting cancels it, too. */
export const useExport = (run: RunExport) => {
  const running = useRef<AbortController>(null);
  /** Undefined while there is nothing to show, null while nobody knows how much is left. */
  const [progress, setProgress] = useState<number | null>();

  const cancel = useCallback(() => {
    running.current?.abort();
    setProgress(undefined);
  }, []);
  useEffect(() => () => running.current?.abort(), []);

  const start = async (format: ExportFormat) => {
    cancel();
    const ended = new AbortController();
    running.current = ended;
    const { signal } = ended;
    let done: number | null = null;
    let isShown = false;
    const timer = setTimeout(() => {
      isShown = true;
      setProgress(done);
    }, SHOWN_AFTER_MS);
    const hide = () => {
      clearTimeout(timer);
      isShown = false;
      if (!signal.aborted) setProgress(undefined);
    };
    const onProgress = (share: number) => {
      // In whole percents: drawing each of thousands of steps would take as long as the steps.
      done = Math.floor(share * 100) / 100;
      // The file is ready: the progress must not cover the folder picker or the print dialog.
      if (share >= 1) hide();
      else if (isShown && !signal.aborted) setProgress(done);
    };
    try {
      const isSaved = await run(format, { signal, onProgress });
      if (isSaved) showToast({ id: 'export', text: 'اكتمل التصدير', tone: 'success' });
    } catch (error) {
      if (signal.aborted) return;
      logger.error('The export failed', error);
      showToast({ id: 'export', text: 'تعذّر التصدير. يرجى المحاولة مرة أخرى.', tone: 'error' });
    } finally {
      hide();
    }
  };

  return { progress, start, cancel };
};
