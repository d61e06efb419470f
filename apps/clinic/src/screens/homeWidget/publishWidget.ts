import { homeWidget, type WidgetVariant } from '../../device/homeWidget';
import {
  renderSignedOutVariants,
  renderUpcomingAppointmentsVariants,
  UPCOMING_APPOINTMENTS_WIDGET_ID,
} from './homeWidgetPicture';
import type { WidgetItem } from './widgetItem';

const publish = async (layOut: () => readonly WidgetVariant[]) => {
  if (!homeWidget) throw new Error('لا توجد ودجات على هذا الجهاز');
  await homeWidget.publish(UPCOMING_APPOINTMENTS_WIDGET_ID, layOut);
};

export const publishUpcomingAppointmentsWidget = (items: readonly WidgetItem[], now: Date) =>
  publish(() => renderUpcomingAppointmentsVariants(items, now));

export const publishSignedOutWidget = () => publish(renderSignedOutVariants);
