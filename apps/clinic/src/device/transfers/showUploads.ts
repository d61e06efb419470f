/*
 * Draws one notification from a shared map that holds a fraction for each running upload. Changes
 * only mark a redraw as due, so many updates lead to one drawing, which reads the map as it is by
 * then. Drawings run one after another, and an empty map takes the notification away.
 */
import { makeMutex } from '@quorvelane/domain/makeMutex';
import { ongoingNotifications } from './ongoingNotifications';

const ID = 'quorvelane-uploads';
const CHANNEL = 'attachment_uploads';
const TITLE = 'رفع الملفات';
const REDRAW_MS = 1_000;

const fractions = new Map<string, number>();
let isDue = false;
let channel: Promise<void> | undefined;

const draw = async () => {
  if (fractions.size === 0) return ongoingNotifications.stop(ID);
  channel ??= ongoingNotifications.createChannel(CHANNEL, TITLE);
  await channel;
  // Only running uploads count: at 1 and 0.2 it shows 60, and 20 once the first has ended.
  const mean = [...fractions.values()].reduce((sum, fraction) => sum + fraction, 0) / fractions.size;
  const value = Math.round(100 * mean);
  const text = `${value}٪`;
  await ongoingNotifications.start(
    {
      v: 1,
      kind: 'progress',
      title: TITLE,
      text,
      shortCriticalText: text,
      value,
      max: 100,
      indeterminate: value === 0,
    },
    { notificationId: ID, channelId: CHANNEL, requestPromotedOngoing: true },
  );
};

const inTurn = makeMutex();

const redraw = () => {
  if (isDue) return;
  isDue = true;
  ongoingNotifications.drawSoon(() => {
    // Cleared before drawing, so that a change during the drawing asks for another one.
    isDue = false;
    // Without the permission there is nothing to show.
    inTurn(draw).catch(() => {});
  }, REDRAW_MS);
};

/** Removes the notification that a former run of the application left: it would stay for ever. */
export const removeFormerNotification = () => {
  // At the start the map is still empty, so this redraw stops the notification.
  if (ongoingNotifications.isSupported) redraw();
};

/** One notification tells how far all uploads are. */
export const showUploads = (id: string) => {
  const update = (fraction: number) => {
    fractions.set(id, fraction);
    if (ongoingNotifications.isSupported) redraw();
  };
  update(0);
  return {
    update,
    end: () => {
      fractions.delete(id);
      redraw();
    },
  };
};
