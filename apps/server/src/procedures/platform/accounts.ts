/*
 * Lets platform operators create accounts, correct names, email, phone and password, and put
 * people into clinics or take them out. The procedures work inside store.transaction, except
 * setPassword, which hands its checks to accounts.setPassword as a callback. The helpers above the
 * router are shared: giveContact serves new accounts as well as contact changes, and assign serves
 * both create and the procedure of the same name. A refusal may come after earlier writes, so the
 * transaction is what keeps half a change from staying. Changes are noted in the platform history
 * under the account's id.
 */
import type { MemberRole } from '@quorvelane/domain/permissions';
import {
  assignmentSchema,
  createUserSchema,
  emailSchema,
  nameSchema,
  type OrganizationInput,
  passwordSchema,
  phoneSchema,
} from '@quorvelane/superadmin-db/accountForms';
import { z } from 'zod';
import type { Account } from '../../auth/accounts.ts';
import { changeWaysIn } from '../../auth/changeWaysIn.ts';
import { type Contact, kindOf, readContact } from '../../auth/contacts.ts';
import { contactGivenMessage } from '../../auth/messages.ts';
import { completeOnboarding } from '../../onboarding/completeOnboarding.ts';
import { memberOnboardingsOf } from '../../onboarding/memberOnboardings.ts';
import { openClinic } from '../../onboarding/openClinic.ts';
import { saveProfile } from '../../onboarding/saveProfile.ts';
import { clinicFor } from '../../operators/clinicFor.ts';
import { demandOwnPerson } from '../../operators/demandOwnPerson.ts';
import { demandWayIn } from '../../operators/demandWayIn.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import type { Services } from '../../services.ts';
import { addMember } from '../../team/addMember.ts';
import { removedMembershipsOf } from '../../team/removedMemberships.ts';
import { removeMember } from '../../team/removeMember.ts';
import { ApiError } from '../ApiError.ts';
import { type Operator, operator, router } from '../base.ts';
import { NO_CODES_TO_NUMBERS } from '../sendCodesFor.ts';

const user = z.object({ userId: z.uuid() });
const autoConfirm = z.boolean();

/**
 * Keyed by what kindOf returns, so that giveContact can pick the sentence by the kind of contact.
 */
const TAKEN = {
  email: 'هذا البريد الإلكتروني مستخدم في حساب آخر.',
  phone: 'رقم الهاتف هذا مستخدم في حساب آخر.',
};

const UNCONFIRMABLE = `${NO_CODES_TO_NUMBERS}، ولذلك لا يمكن لصاحب الرقم تأكيده.`;

/**
 * Throws rather than returning nothing, so some callers run it only to make sure that the account
 * exists and drop the result.
 */
const readAccount = ({ accounts }: Services, userId: string): Account => {
  const account = accounts.findAccount({ id: userId });
  if (!account) throw new ApiError('NOT_FOUND', {}, 'لم يعد هذا الحساب موجودًا.');
  return account;
};

/**
 * The target is the account even when a clinic is concerned; the clinic's id then belongs in
 * details. Call it in the transaction of the change, so that neither is kept without the other.
 */
const note = ({ store }: Services, caller: Operator, action: string, userId: string, details: object) =>
  platformHistoryOf(store).note({ actor_id: caller.userId, action, target: userId, reason: null, details });

type ContactChange = { userId: string; contact: Contact; isConfirmed: boolean };

/**
 * Must run in a transaction: the contact is written before the check on unreachable phones can
 * throw.
 */
const giveContact = (
  { accounts, outbox, origin }: Services,
  { userId, contact, isConfirmed }: ContactChange,
): Account => {
  const kind = kindOf(contact);
  const owner = accounts.findAccount(contact);
  // Finding the same user again is no conflict, so giving somebody the contact they already have
  // passes this check.
  if (owner && owner.id !== userId) throw new ApiError('CONFLICT', {}, TAKEN[kind]);
  const account = accounts.giveContact(userId, contact, { isConfirmed });
  // Goes by the account as it stands after the change, not by isConfirmed: a contact that is
  // already confirmed needs no message.
  if (!account[`${kind}_confirmed_at`]) {
    if (kind === 'phone' && !outbox.reachesPhones) throw new ApiError('BAD_REQUEST', {}, UNCONFIRMABLE);
    outbox.send(contactGivenMessage(contact, origin()));
  }
  return account;
};

/**
 * Shared by changeEmail and setPhone. The kind of the contact alone decides which column is
 * compared and which action is noted.
 */
const changeContact = (services: Services, caller: Operator, change: ContactChange): void =>
  services.store.transaction(() => {
    const { userId, contact, isConfirmed } = change;
    // Read first for two reasons: a missing account is answered with NOT_FOUND before rights are
    // judged, and the history needs the old value.
    const before = readAccount(services, userId);
    demandWayIn(services, caller, userId);
    const kind = kindOf(contact);
    // The change is passed as a callback, so that changeWaysIn has control of the moment at which
    // it is made.
    const after = changeWaysIn(services, userId, kind, () => giveContact(services, change));
    const action = kind === 'email' ? 'users.changeEmail' : 'users.setPhone';
    note(services, caller, action, userId, { from: before[kind], to: after[kind], isConfirmed });
  });

/** Adds a user to an existing clinic or opens one for them, and returns its id. To be called in a transaction. */
const assign = (
  services: Services,
  caller: Operator,
  userId: string,
  { organization, roles }: { organization: OrganizationInput; roles: MemberRole[] },
): string => {
  if (organization.kind === 'new') {
    // The two branches need different rights: opening a clinic asks for organizations/create,
    // joining an existing one for team_members/create.
    caller.demand({ on: 'organizations', action: 'create' });
    const clinic = clinicFor(services, readAccount(services, userId), organization);
    return openClinic(services, userId, clinic, { operatorId: caller.userId, roles });
  }
  const { organizationId } = organization;
  caller.demand({ on: 'team_members', action: 'create' });
  // Having the right in general is not enough; the clinic must also be among the caller's own.
  // This comes before the lookup, so an id outside that set gets FORBIDDEN whether or not such a
  // clinic exists.
  if (!caller.clinics.has(organizationId)) throw new ApiError('FORBIDDEN');
  if (!services.rows.read('organizations', organizationId)) throw new ApiError('NOT_FOUND');
  // Only for its NOT_FOUND: create has just made the account, but the assign procedure passes an
  // id that came from the client.
  readAccount(services, userId);
  addMember(services, { userId: caller.userId, isOperator: true }, { organizationId, userId }, roles);
  return organizationId;
};

/** What operators put right in somebody's account. */
export const accountsRouter = router({
  /** All of it, or nothing: an account without the clinic that was meant for it would be in the way of a second try. */
  create: operator('users.create')
    .input(createUserSchema)
    .mutation(({ ctx: { services, operator: caller }, input }): { userId: string } =>
      services.store.transaction(() => {
        const { email, phone, firstName, lastName, organization, roles } = input;
        const { id: userId } = services.accounts.addAccount({ confirmed: false });
        // Each contact has its own switch, looked up by kind below: an email can be taken as
        // confirmed while the phone still has to be.
        const isConfirmed = { email: input.autoConfirmEmail, phone: input.autoConfirmPhone };
        // A contact that was left out is falsy here and skipped. With an email and no phone, the
        // list is one object and one empty value, and giveContact runs once.
        for (const contact of [email && { email }, phone && { phone }]) {
          if (!contact) continue;
          const read = readContact(contact);
          giveContact(services, { userId, contact: read, isConfirmed: isConfirmed[kindOf(read)] });
        }
        // Contacts and names are saved before the clinic is dealt with, because assign reads the
        // account anew when it opens one.
        saveProfile(services, userId, { first_name: firstName, last_name: lastName });
        const organizationId =
          organization.kind === 'none' ? null : assign(services, caller, userId, { organization, roles });
        // organizationId is null if no clinic was wanted; otherwise it is the id that assign
        // returned, which for a new clinic is not in the input.
        note(services, caller, 'users.create', userId, { ...input, organizationId });
        return { userId };
      }),
    ),

  updateProfile: operator('users.updateProfile')
    .input(user.extend({ firstName: nameSchema, lastName: nameSchema, completeOnboarding: z.boolean() }))
    .mutation(({ ctx: { services, operator: caller }, input: { userId, ...input } }): void =>
      services.store.transaction(() => {
        readAccount(services, userId);
        demandOwnPerson(services, caller, userId);
        saveProfile(services, userId, { first_name: input.firstName, last_name: input.lastName });
        // False leaves the onboarding as it is; it does not reopen one that was finished.
        if (input.completeOnboarding) {
          completeOnboarding(services, userId);
          memberOnboardingsOf(services.store).finishAll(userId);
        }
        // input no longer holds userId, which was taken out above and is noted as the target.
        note(services, caller, 'users.updateProfile', userId, input);
      }),
    ),

  changeEmail: operator('users.changeEmail')
    .input(user.extend({ email: emailSchema, autoConfirm }))
    .mutation(({ ctx: { services, operator: caller }, input: { userId, email, autoConfirm: isConfirmed } }): void =>
      changeContact(services, caller, { userId, contact: readContact({ email }), isConfirmed }),
    ),

  setPhone: operator('users.setPhone')
    .input(user.extend({ phone: phoneSchema, autoConfirm }))
    .mutation(({ ctx: { services, operator: caller }, input: { userId, phone, autoConfirm: isConfirmed } }): void =>
      changeContact(services, caller, { userId, contact: readContact({ phone }), isConfirmed }),
    ),

  setPassword: operator('users.setPassword')
    .input(user.extend({ password: passwordSchema }))
    .mutation(async ({ ctx: { services, operator: caller, session }, input: { userId, password } }): Promise<void> => {
      const judge = () => {
        readAccount(services, userId);
        demandWayIn(services, caller, userId);
      };
      // A first judgement before the slow part, so that a missing account or a forbidden one is
      // refused without any hashing.
      judge();
      await services.accounts.setPassword(userId, password, {
        keepSession: session.sessionId,
        // Judged again, since hashing a password takes a while.
        judge: () => {
          // The caller's right may have been withdrawn during the hashing, so it is demanded again
          // along with the checks on the account.
          caller.demand({ on: 'passwords', action: 'reset' });
          judge();
          // The callback only writes the note, since the password itself is the business of
          // accounts.setPassword. The details stay empty: the history must not hold the password.
          changeWaysIn(services, userId, 'password', () => note(services, caller, 'users.setPassword', userId, {}));
        },
      });
    }),

  assign: operator('users.assign')
    .input(user.and(assignmentSchema))
    .mutation(({ ctx: { services, operator: caller }, input: { userId, organization, roles } }): void =>
      services.store.transaction(() => {
        const organizationId = assign(services, caller, userId, { organization, roles });
        note(services, caller, 'users.assign', userId, { organizationId, kind: organization.kind, roles });
      }),
    ),

  removeMembership: operator('users.removeMembership')
    .input(user.extend({ membershipId: z.uuid() }))
    .mutation(({ ctx: { services, operator: caller }, input: { userId, membershipId } }): void =>
      services.store.transaction(() => {
        const { rows, store } = services;
        // Looked up by both ids, so a membership of another user is not found even if its own id
        // is right.
        const [membership] = rows.find('user_organization_associations', { id: membershipId, user_id: userId });
        // One answer for both: it must not tell who works in a clinic of somebody else.
        if (!membership?.organization_id || !caller.clinics.has(membership.organization_id)) {
          throw new ApiError('NOT_FOUND');
        }
        // A repeated request succeeds quietly and leaves no second note.
        if (removedMembershipsOf(store).has(membership)) return;
        removeMember(services, { userId: caller.userId, isOperator: true }, membership);
        const { organization_id: organizationId } = membership;
        note(services, caller, 'users.removeMembership', userId, { organizationId, membershipId });
      }),
    ),
});
