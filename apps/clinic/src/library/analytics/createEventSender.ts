import { deviceStorage } from '../storage/persisted';
import { RefusedRequest, requestJson } from './requestJson';

const BATCH_SIZE = 50;
const FLUSH_INTERVAL_MS = 30_000;
const MAX_WAITING_EVENTS = 1000;
const QUEUE_KEY = 'analyticsQueue';

export type WireEvent = {
  uuid: string;
  event: string;
  distinct_id: string;
  timestamp: string;
  properties: Readonly<Record<string, unknown>>;
};

const readQueue = (): WireEvent[] => {
  try {
    return JSON.parse(deviceStorage.getString(QUEUE_KEY) ?? '[]');
  } catch {
    return [];
  }
};

const saveQueue = (queue: readonly WireEvent[]) => {
  try {
    if (queue.length > 0) deviceStorage.set(QUEUE_KEY, JSON.stringify(queue));
    else deviceStorage.remove(QUEUE_KEY);
  } catch {
    // The device's storage is full: the events are sent if the application stays open.
  }
};

/** Whether a retry would fail again. */
const isFinal = (error: unknown) =>
  error instanceof RefusedRequest && error.status < 500 && error.status !== 408 && error.status !== 429;

/** Keeps events on the device until the analytics service has them. */
export const createEventSender = (host: string, projectKey: string) => {
  let queue = readQueue();
  let isSaveDue = false;
  let isSending = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const replaceQueue = (events: readonly WireEvent[]) => {
    queue = events.slice(-MAX_WAITING_EVENTS);
    if (isSaveDue) return;
    isSaveDue = true;
    // Batches all events of the same moment.
    queueMicrotask(() => {
      isSaveDue = false;
      saveQueue(queue);
    });
  };

  const flushLater = () => {
    if (queue.length > 0) timer ??= setTimeout(flush, FLUSH_INTERVAL_MS);
  };

  const flush = async () => {
    clearTimeout(timer);
    timer = undefined;
    if (isSending) return;
    isSending = true;
    while (queue.length > 0) {
      const batch = queue.slice(0, BATCH_SIZE);
      try {
        await requestJson(`${host}/batch/`, { api_key: projectKey, batch });
      } catch (error) {
        if (!isFinal(error)) break;
      }
      const done = new Set(batch);
      replaceQueue(queue.filter((event) => !done.has(event)));
    }
    isSending = false;
    flushLater();
  };

  flushLater();
  return {
    add: (event: WireEvent) => {
      replaceQueue([...queue, event]);
      if (queue.length >= BATCH_SIZE) void flush();
      else flushLater();
    },
    /** Removes the events to which `isDropped` applies, if they are still unsent. */
    drop: (isDropped: (event: WireEvent) => boolean) => replaceQueue(queue.filter((event) => !isDropped(event))),
    flush,
  };
};
