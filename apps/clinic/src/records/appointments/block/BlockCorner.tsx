import { BlockDoctorAvatar } from '../../team/BlockDoctorAvatar';
import { AppointmentStatusBadge } from '../AppointmentStatusBadge';
import { type CalendarItemMeta, ownerIdOf } from './calendarItem';
import { toldStatusOf } from './toldStatusOf';

type Props = { meta: CalendarItemMeta; place: 'top' | 'bottom'; background: string };

/** What became of an item, else whose it is. Who waits is told before the name where the badge has no room beside it. */
export function BlockCorner({ meta, place, background }: Props) {
  const className = place === 'bottom' ? 'top-auto bottom-1' : undefined;
  const told = toldStatusOf(meta);
  const owner = ownerIdOf(meta);
  if (told && !(place === 'bottom' && told.status === 'checked_in')) {
    return <AppointmentStatusBadge {...told} className={className} />;
  }
  return owner ? <BlockDoctorAvatar userId={owner} background={background} className={className} /> : null;
}
