/*
 * Turns an item and its visit state into the full content that `roomOfBlock` then cuts down to
 * what fits.
 */
import { useContext } from 'react';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import { BlockFacesContext } from '#/records/team/BlockDoctorAvatar';
import type { BlockContent } from './blockRoom';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemMeta, isAppointment, ownerIdOf } from './calendarItem';
import { isOver, VISIT_STATE_LABELS, type VisitState } from './visitState';

const signsOf = (meta: CalendarItemMeta) => {
  if (isAppointment(meta)) return meta.patient_profile?.archived_at ? 1 : 0;
  // `roomOfBlock` reserves width by this count: at a space scale of 1, two signs take 12 + 4 + 12
  // = 28 points.
  return meta.type === 'calendar-event-hybrid' ? 2 : 1;
};

/** What a block would show with room for everything. */
export const useBlockContent = (meta: CalendarItemMeta = {}, state: VisitState | null): BlockContent => {
  const faces = useContext(BlockFacesContext);
  const writeNumber = useNamesakeText();
  // A state that is over gets no words, so `roomOfBlock` gives it an icon at most. Without faces
  // from the context, `owner` stays undefined.
  return {
    ...blockTextsOf(meta),
    firstName: isAppointment(meta) ? meta.patient_profile?.first_name : undefined,
    number: isAppointment(meta) ? writeNumber(meta.patient_profile?.number) : undefined,
    signs: signsOf(meta),
    hasTime: meta.type !== 'member-blocked',
    state: state ? { words: isOver(state) ? undefined : VISIT_STATE_LABELS[state] } : undefined,
    owner: faces?.get(ownerIdOf(meta) ?? ''),
  };
};
