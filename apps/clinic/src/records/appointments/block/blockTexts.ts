import { getFullName } from '#/utils/getFullName';
import {
  BLOCKED_BLOCK_LABEL,
  type BlockedItemMeta,
  type CalendarItemMeta,
  EXTERNAL_EVENT_LABEL,
  HIDDEN_PATIENT_LABEL,
  ORG_WIDE_CLOSURE_LABEL,
} from './calendarItem';

/** The name of an item, and what else is said of it, such as the service. */
type BlockTexts = { name: string; detail?: string };

const blockedTexts = ({ assigned_organization_member_id, assignee_name, reason }: BlockedItemMeta): BlockTexts =>
  assigned_organization_member_id
    ? { name: BLOCKED_BLOCK_LABEL, detail: [assignee_name, reason].filter(Boolean).join(': ') || undefined }
    : { name: ORG_WIDE_CLOSURE_LABEL, detail: reason || undefined };

export const blockTextsOf = (meta: CalendarItemMeta): BlockTexts => {
  switch (meta.type) {
    case 'task':
      return { name: meta.description || 'مهمة' };
    case 'member-blocked':
      return blockedTexts(meta);
    case 'calendar-event-local':
    case 'calendar-event-remote':
      return { name: meta.title || EXTERNAL_EVENT_LABEL };
    case 'calendar-event-hybrid':
      return { name: meta.remote.title || meta.local.title || EXTERNAL_EVENT_LABEL };
    default: {
      const service = meta.treatment_type?.name || undefined;
      // Where all appointments are one patient's, they are named after their service.
      return meta.patient_profile
        ? { name: getFullName(meta.patient_profile) || HIDDEN_PATIENT_LABEL, detail: service }
        : { name: service ?? 'موعد' };
    }
  }
};

/** The text for a single line. An absence is named by whose it is, which says more than that it is one. */
export const shortTextOf = (meta: CalendarItemMeta) => {
  const { name, detail } = blockTextsOf(meta);
  return meta.type === 'member-blocked' && meta.assigned_organization_member_id ? (detail ?? name) : name;
};
