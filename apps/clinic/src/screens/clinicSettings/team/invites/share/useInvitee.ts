import type { SpokenGender } from '@quorvelane/domain/spokenGender';
import { useMemo } from 'react';
import { formForGender, honorificFrom, normalizeGender, referTo } from '#/records/team/honorifics';
import type { InviteRow } from '../inviteRow';

/** Whoever was invited without a name. */
export const GENERIC_INVITEE = 'العضو الجديد';

/** How sentences speak about the invited person. */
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
