import { homeWidget, type WidgetVariant } from '#/device/homeWidget';
import { localDayKey } from './dayKeys';
import {
  renderSignedOutVariants,
  renderUpcomingAppointmentsVariants,
  UPCOMING_APPOINTMENTS_WIDGET_ID,
} from './homeWidgetPicture';
import type { WidgetItem } from './widgetItem';

/** What the last picture tells, but for the time at which it was drawn. Null where it named nobody, or failed. */
let shownContent: string | null = null;

const contentOf = (items: readonly WidgetItem[], now: Date) => JSON.stringify([localDayKey(now), items]);

/** Whether another picture would only tell a later time. */
export const isOnHomeScreen = (items: readonly WidgetItem[], now: Date) => shownContent === contentOf(items, now);

const publish = async (content: string | null, layOut: () => readonly WidgetVariant[]) => {
  if (!homeWidget) throw new Error('لا توجد ودجات على هذا الجهاز');
  shownContent = content;
  try {
    await homeWidget.publish(UPCOMING_APPOINTMENTS_WIDGET_ID, layOut);
  } catch (error) {
    shownContent = null;
    throw error;
  }
};

export const publishUpcomingAppointmentsWidget = (items: readonly WidgetItem[], now: Date) =>
  publish(contentOf(items, now), () => renderUpcomingAppointmentsVariants(items, now));

export const publishSignedOutWidget = () => publish(null, renderSignedOutVariants);
