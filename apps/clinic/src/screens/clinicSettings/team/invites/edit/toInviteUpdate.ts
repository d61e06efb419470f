/*
 * Turns the edit form's values into the smallest update for the server, and a synced invitation
 * into the form's starting values. Contacts start empty even if the invitation has some, since the
 * form only adds them.
 */
import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import { HONORIFICS, type HonorificKey, honorificFrom } from '#/records/team/honorifics';
import type { InviteRow } from '../inviteRow';

export type EditInviteFormValues = {
  name: string;
  honorific: HonorificKey | '';
  hasEmail: boolean;
  email: string;
  hasPhone: boolean;
  phone: string;
  /** Absent until they are changed. */
  permissionFormValues?: PermissionFormValues;
};

type Sent = { canAddEmail: boolean; canAddPhone: boolean; sendsPermissions: boolean };

export const toEditInviteValues = ({
  invited_name,
  invited_title,
  invited_gender,
}: InviteRow): EditInviteFormValues => ({
  name: invited_name ?? '',
  honorific: honorificFrom(invited_title, invited_gender) ?? '',
  hasEmail: false,
  email: '',
  hasPhone: false,
  phone: '',
});

/** Contains only the changed fields: a colleague may have changed the others meanwhile. */
export const toInviteUpdate = (began: EditInviteFormValues, values: EditInviteFormValues, sent: Sent) => {
  // Trimmed on both sides of the comparison; a name that was emptied is sent as null, which takes
  // it away.
  const name = values.name.trim();
  // An empty text stands for a contact that is switched off, blank or not allowed, and is left out
  // below.
  const email = sent.canAddEmail && values.hasEmail ? values.email.trim() : '';
  const phone = sent.canAddPhone && values.hasPhone ? values.phone.trim() : '';
  const { honorific, permissionFormValues } = values;
  // Spreading false or an empty text adds no key, so unchanged fields are absent.
  return {
    ...(name !== began.name.trim() && { name: name || null }),
    ...(honorific &&
      honorific !== began.honorific && {
        title: HONORIFICS[honorific].title,
        gender: HONORIFICS[honorific].gender,
      }),
    ...(email && { email }),
    ...(phone && { phone }),
    ...(sent.sendsPermissions && { metadata: { formValues: permissionFormValues ?? {} } }),
  };
};
