import { BlockDoctorAvatar } from '../../team/BlockDoctorAvatar';
import { AppointmentStatusBadge } from '../AppointmentStatusBadge';
import { isStatusBadgeVisible } from '../appointmentStatus';
import { type CalendarItemMeta, isAppointment, ownerIdOf } from './calendarItem';

type Props = { meta: CalendarItemMeta; place: 'top' | 'bottom'; background: string };

/** What became of an item, else whose it is. */
export function BlockCorner({ meta, place, background }: Props) {
  const className = place === 'bottom' ? 'top-auto bottom-1' : undefined;
  const { status, starts_at, ends_at } = isAppointment(meta) ? meta : {};
  const owner = ownerIdOf(meta);
  if (starts_at && ends_at && isStatusBadgeVisible(status, { starts_at, ends_at }, new Date())) {
    return <AppointmentStatusBadge status={status} startsAt={starts_at} endsAt={ends_at} className={className} />;
  }
  return owner ? <BlockDoctorAvatar userId={owner} background={background} className={className} /> : null;
}
