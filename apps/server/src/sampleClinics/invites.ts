/*
 * Makes up invitations to join the clinic, all through one function that derives title, expiry and
 * status time from the invitee and the day. Days are counted from day 0 and negative ones are
 * past, so how an invitation stands follows from its day together with its status. A few fixed
 * ones cover the different ways to invite; the long history of a large clinic draws from `aside`,
 * which leaves the results of the main random source as they are.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { Enum } from '@quorvelane/domain/enums';
import type { SpokenGender } from '@quorvelane/domain/spokenGender';
import { INVITE_CODE_TTL_MS, type PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import type { Member } from './clinic.ts';
import { FAMILIES, WOMEN } from './content/people.ts';
import type { Draft } from './draft.ts';

type Invitee = {
  name: string;
  gender: SpokenGender;
  role: Enum<'user_organization_roles'>;
  /** When they were invited. */
  day: number;
  email?: string;
  /** With the country code, and without a plus. */
  phone?: string;
  code?: string;
  formValues?: PermissionFormValues;
  status?: Enum<'user_organization_invite_status'>;
};

/**
 * In minutes after midnight, as the calendar counts them.
 */
const TEN_O_CLOCK = 10 * 60;

/**
 * The code's lifetime is turned from milliseconds into minutes for the calendar, and without a
 * code there is no code expiry. A settled invitation got its status two days after it was sent.
 */
export const addInvite = (
  { add, calendar, clinicId }: Draft,
  inviterUserId: string,
  { name, email, phone, code, gender, role, day, formValues, status = 'pending' }: Invitee,
): string =>
  add('user_organization_invites', {
    organization_id: clinicId,
    inviter_user_id: inviterUserId,
    invited_email: email,
    invited_phone: phone,
    invited_name: name,
    invited_title: role === 'doctor' ? 'dr' : gender === 'female' ? 'miss' : 'mr',
    invited_gender: gender,
    roles: JSON.stringify([role]),
    status,
    status_updated_at: status === 'pending' ? null : calendar.past(day + 2, TEN_O_CLOCK),
    code,
    code_expires_at: code && calendar.at(day, TEN_O_CLOCK + INVITE_CODE_TTL_MS / MINUTE_MS),
    expires_at: calendar.at(day + 30, TEN_O_CLOCK),
    metadata: formValues && JSON.stringify({ formValues }),
    created_at: calendar.at(day, TEN_O_CLOCK),
  });

/** Who was asked to join, in each way: some may still, the others no longer. */
export const addInvites = (draft: Draft, { userId }: Member): void => {
  // The invitee's type leaves out `gender`, so the default always stands.
  const invite = (invitee: Omit<Invitee, 'gender'>) => addInvite(draft, userId, { gender: 'female', ...invitee });
  const emailOf = (key: string) => `${key}@demo.quorvelane.test`;
  invite({ name: 'لمى قبّاني', role: 'doctor', day: -3, email: emailOf('lama') });
  invite({ name: 'ميساء الشامي', role: 'assistant', day: -1, code: '48205937' });
  invite({ name: 'غادة زيتون', role: 'assistant', day: -2, phone: '963944718205' });
  invite({
    name: 'دانة عبد الله',
    role: 'assistant',
    day: -5,
    email: emailOf('dana'),
    formValues: { insights: { view: true }, patients: { archive: false } },
  });
  // Still 'pending', but its time ran out: sent on day -80, it expired on day -50.
  invite({ name: 'سلمى درويش', role: 'assistant', day: -80, email: emailOf('salma') });
  invite({ name: 'ريم حدّاد', role: 'assistant', day: -200, email: emailOf('reem'), status: 'rejected' });
};

const CLOSED_IN_YEARS = 300;

/** Those who never came to a clinic that has been hiring for years. */
export const yearsOfInvites = (draft: Draft, { userId }: Member): void => {
  const { aside, firstDay } = draft;
  for (let index = 0; index < CLOSED_IN_YEARS; index++) {
    // Spreads the days evenly from the first day towards now. With `firstDay` -1000, index 0 gives
    // -1000, index 150 gives -500 and index 299 gives -3.
    addInvite(draft, userId, {
      name: `${aside.pick(WOMEN)} ${aside.pick(FAMILIES)}`,
      gender: 'female',
      role: aside.pick(['doctor', 'assistant']),
      day: Math.ceil(firstDay * (1 - index / CLOSED_IN_YEARS)),
      email: `candidate${index + 1}@demo.quorvelane.test`,
      status: 'rejected',
    });
  }
};
