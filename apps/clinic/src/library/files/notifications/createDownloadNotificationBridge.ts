/*
 * Keeps one system notification in step with the engine's downloads. A change that the engine
 * announces runs `schedule`, which spaces the renders a second apart; `render` then reads the
 * engine anew and posts, updates or removes the notification. `isPosted` remembers whether there
 * is one. `render` and the `dismiss` in `stop` take turns on one mutex, since both change that
 * flag around their awaits.
 */
import { makeMutex } from '@quorvelane/domain/makeMutex';
import type { NotificationContent, OngoingNotifications } from '#/device/transfers/Transfers';
import { createLogger } from '#/library/logging/createLogger';
import type { DocumentsEngineApi } from '../createDocumentsEngineApi';
import { TransferKind } from '../vocabulary';
import { DOWNLOAD_TITLE } from './completionMessage';
import { downloadingFilesText } from './fileCountTexts';
import { type DownloadSummary, summarizeDownloads } from './summarizeDownloads';

const NOTIFICATION_ID = 'quorvelane-downloads';
const CHANNEL_ID = 'attachment_downloads';
const RENDER_EVERY_MS = 1000;

export const PAUSE_DOWNLOADS_LINK = 'quorvelane://transfers-pause';
export const RESUME_DOWNLOADS_LINK = 'quorvelane://transfers-resume';

const logger = createLogger('DownloadNotification');

/** The part of the documents engine that notifications show. */
export type TransferSource = Pick<DocumentsEngineApi, 'listTransfers' | 'pausedKinds' | 'watch'>;

/** The notification's button; null: none. */
export const downloadNotificationAction = (
  { count }: DownloadSummary,
  { enabled, paused }: { enabled: boolean; paused: boolean },
) => {
  if (!enabled || count === 0) return null;
  return paused
    ? { title: 'استئناف', deepLinkUrl: RESUME_DOWNLOADS_LINK }
    : { title: 'إيقاف مؤقت', deepLinkUrl: PAUSE_DOWNLOADS_LINK };
};

/** Shows a notification while files are being downloaded. */
export const createDownloadNotificationBridge = (
  engine: TransferSource,
  notifications: OngoingNotifications,
  areActionsEnabled: () => boolean,
) => {
  let unwatch: (() => void) | undefined;
  let channel: Promise<void> | undefined;
  let isPosted = false;
  let lastRenderAt = 0;
  let cancelRender: (() => void) | undefined;
  const inTurn = makeMutex();

  const dismiss = async () => {
    if (!isPosted) return;
    isPosted = false;
    await notifications.stop(NOTIFICATION_ID);
  };

  const describe = async (summary: DownloadSummary): Promise<NotificationContent> => {
    const { count, percent } = summary;
    const paused = (await engine.pausedKinds()).includes(TransferKind.Download);
    const action = downloadNotificationAction(summary, { enabled: areActionsEnabled(), paused });
    return {
      v: 1,
      kind: 'progress',
      title: DOWNLOAD_TITLE,
      text: downloadingFilesText(count),
      value: percent ?? 0,
      max: 100,
      indeterminate: percent === null,
      ...(percent !== null && { shortCriticalText: `${percent}٪` }),
      ...(action && { actions: [action] }),
    };
  };

  const render = async () => {
    const summary = summarizeDownloads(await engine.listTransfers());
    // `dismiss` runs directly: `render` has the turn already, and waiting here for another one
    // would never end.
    if (summary.count === 0) return dismiss();
    channel ??= notifications.createChannel(CHANNEL_ID, DOWNLOAD_TITLE);
    await channel;
    const content = await describe(summary);
    if (isPosted) {
      const { ok, reason } = await notifications.update(NOTIFICATION_ID, content);
      // `not_found` means that the system has dropped the notification, so it is posted again
      // below. After another failure it still counts as posted, and the next render tries to
      // update it.
      if (ok || reason !== 'not_found') return;
      isPosted = false;
    }
    const { ok, reason } = await notifications.start(content, {
      notificationId: NOTIFICATION_ID,
      channelId: CHANNEL_ID,
      requestPromotedOngoing: true,
    });
    // One that exists already counts as posted, so that later renders update it and `dismiss` can
    // remove it.
    isPosted = ok || reason === 'already_exists';
  };

  const schedule = () => {
    // A waiting render covers further changes, as it reads the engine only when it runs. After a
    // render at 5000 ms, a change at 5300 waits 700 ms, and one at 7000 not at all.
    cancelRender ??= notifications.drawSoon(
      () => {
        // Cleared first, so that a change during the render schedules the next one.
        cancelRender = undefined;
        lastRenderAt = Date.now();
        inTurn(render).catch((error) => logger.error('notification render failed', error));
      },
      Math.max(0, lastRenderAt + RENDER_EVERY_MS - Date.now()),
    );
  };

  return {
    start: async () => {
      if (!notifications.isSupported) return;
      // Takes over the notification of a process that died.
      isPosted = await notifications.isActive(NOTIFICATION_ID);
      unwatch ??= engine.watch(schedule);
      // Draws without waiting for a change: downloads may be running already, or a notification
      // may be left over.
      schedule();
    },
    stop: async () => {
      // The order matters: first no change can schedule a render, then the waiting one is
      // cancelled, and only a running one is left to wait for.
      unwatch?.();
      unwatch = undefined;
      cancelRender?.();
      cancelRender = undefined;
      // After a running `render`, which could still post the notification: nobody would remove it.
      await inTurn(dismiss).catch(() => {});
    },
  };
};
