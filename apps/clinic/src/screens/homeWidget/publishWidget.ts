import { homeWidget, type WidgetVariant } from '#/device/homeWidget';
import { localDayKey } from './dayKeys';
import {
  renderSignedOutVariants,
  renderUpcomingAppointmentsVariants,
  UPCOMING_APPOINTMENTS_WIDGET_ID,
} from './homeWidgetPicture';
import type { WidgetItem } from './widgetItem';

/** What the published widget shows, except the time of drawing. Null if it names nobody, or if publishing failed. */
let shownContent: string | null = null;

const contentOf = (items: readonly WidgetItem[], now: Date) => JSON.stringify([localDayKey(now), items]);

/** Whether the widget shows these items already, so that a new one would differ only in its time. */
export const isOnHomeScreen = (items: readonly WidgetItem[], now: Date) => shownContent === contentOf(items, now);

const publish = async (content: string | null, render: () => readonly WidgetVariant[]) => {
  if (!homeWidget) throw new Error('لا توجد ودجات على هذا الجهاز');
  shownContent = content;
  try {
    await homeWidget.publish(UPCOMING_APPOINTMENTS_WIDGET_ID, render);
  } catch (error) {
    shownContent = null;
    throw error;
  }
};

export const publishUpcomingAppointmentsWidget = (items: readonly WidgetItem[], now: Date) =>
  publish(contentOf(items, now), () => renderUpcomingAppointmentsVariants(items, now));

export const publishSignedOutWidget = () => publish(null, renderSignedOutVariants);
