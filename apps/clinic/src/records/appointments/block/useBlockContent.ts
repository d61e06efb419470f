import { useContext } from 'react';
import { BlockFacesContext } from '#/records/team/BlockDoctorAvatar';
import { getAppointmentStatusLabel } from '../appointmentStatus';
import type { BlockContent } from './blockRoom';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemMeta, isAppointment, ownerIdOf } from './calendarItem';
import { toldStatusOf } from './toldStatusOf';

const signsOf = (meta: CalendarItemMeta) => {
  if (isAppointment(meta)) return meta.patient_profile?.archived_at ? 1 : 0;
  return meta.type === 'calendar-event-hybrid' ? 2 : 1;
};

/** What a block would show with room for everything. */
export const useBlockContent = (meta: CalendarItemMeta = {}): BlockContent => {
  const faces = useContext(BlockFacesContext);
  const owner = ownerIdOf(meta);
  const status = toldStatusOf(meta)?.status;
  return {
    ...blockTextsOf(meta),
    signs: signsOf(meta),
    status: status && getAppointmentStatusLabel(status),
    isWaiting: status === 'checked_in',
    hasFace: Boolean(owner && (!faces || faces.has(owner))),
  };
};
