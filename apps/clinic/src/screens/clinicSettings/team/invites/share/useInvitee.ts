import type { SpokenGender } from '@quorvelane/domain/spokenGender';
import { useMemo } from 'react';
import { formForGender, honorificFrom, normalizeGender, referTo } from '#/records/team/honorifics';
import type { InviteRow } from '../inviteRow';

/** Refers to a person who was invited without a name. */
export const GENERIC_INVITEE = 'العضو الجديد';

/** The words for the invited person: `ref` is their name with title, and `g` chooses the form for their gender. */
export type Invitee = {
  ref: string;
  gender: SpokenGender | null;
  g: (masculine: string, feminine: string) => string;
};

type Named = Pick<InviteRow, 'invited_name' | 'invited_title' | 'invited_gender'>;

export const useInvitee = ({ invited_name, invited_title, invited_gender }: Named): Invitee =>
  useMemo(() => {
    const gender = normalizeGender(invited_gender);
    const name = invited_name?.trim();
    return {
      ref: name ? referTo(name, honorificFrom(invited_title, invited_gender)) : GENERIC_INVITEE,
      gender,
      g: (masculine, feminine) => formForGender(gender, masculine, feminine),
    };
  }, [invited_name, invited_title, invited_gender]);
