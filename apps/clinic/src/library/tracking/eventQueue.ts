import { appState } from '#/device/appState';
import { isAnalyticsOptedOut } from '../analytics/analyticsChoice';
import type { AnalyticsClient } from '../analytics/createAnalyticsClient';
import { getAnalyticsClient } from '../analytics/getAnalyticsClient';

const FLUSH_INTERVAL_MS = 30_000;
const BATCH_SIZE = 50;
const MAX_RETRIES = 3;

type QueuedEvent = { name: string; properties: Readonly<Record<string, unknown>>; timestamp: string };

let queue: QueuedEvent[] = [];
let failures = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

const captureQueuedEvents = (client: AnalyticsClient, events: readonly QueuedEvent[]) => {
  for (const { name, properties, timestamp } of events) client.capture(name, properties, timestamp);
};

/** Sends the queued events through the analytics client, whose code is loaded for the first batch. */
const flush = async () => {
  clearTimeout(timer);
  timer = undefined;
  const batch = queue;
  queue = [];
  if (batch.length === 0 || isAnalyticsOptedOut()) return;
  try {
    const client = await getAnalyticsClient();
    captureQueuedEvents(client, batch);
    // In the background the application may be ended at any time, so the events are sent at once.
    if (appState.current() !== 'active') void client.flush();
    failures = 0;
  } catch {
    failures += 1;
    if (failures > MAX_RETRIES) {
      failures = 0;
      return;
    }
    queue = [...batch, ...queue];
    timer ??= setTimeout(flush, FLUSH_INTERVAL_MS);
  }
};

appState.subscribe((state) => {
  if (state !== 'active') void flush();
});

/** Without consent nothing is queued: a later yes does not cover what people did before. */
export const queueEvent = (name: string, properties: QueuedEvent['properties']): void => {
  if (isAnalyticsOptedOut()) return;
  queue.push({ name, properties, timestamp: new Date().toISOString() });
  if (queue.length >= BATCH_SIZE) void flush();
  else timer ??= setTimeout(flush, FLUSH_INTERVAL_MS);
};
