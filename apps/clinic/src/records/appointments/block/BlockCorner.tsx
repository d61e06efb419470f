/*
 * Fills the corner of a block with a status or with the owner's face. A status wins if the corner
 * is meant for one and the item has one to tell; otherwise the owner follows, and without an owner
 * the corner stays empty.
 */
import { BlockDoctorAvatar } from '#/records/team/BlockDoctorAvatar';
import { AppointmentStatusBadge } from '../AppointmentStatusBadge';
import type { BlockRoom } from './blockRoom';
import { type CalendarItemMeta, isStillToCome, ownerIdOf } from './calendarItem';
import { toldStatusOf } from './toldStatusOf';

type Props = { meta: CalendarItemMeta } & NonNullable<BlockRoom['corner']>;

const PLACES = { top: 'static -my-0.5 -me-1.5 ms-auto shrink-0', bottom: 'top-auto bottom-1' };

/** What became of an item, or whose it is. */
export function BlockCorner({ meta, holds, place }: Props) {
  const status = holds === 'status' && toldStatusOf(meta);
  const owner = ownerIdOf(meta);
  if (status) return <AppointmentStatusBadge {...status} className={PLACES[place]} />;
  return owner ? <BlockDoctorAvatar userId={owner} isComing={isStillToCome(meta)} className={PLACES[place]} /> : null;
}
