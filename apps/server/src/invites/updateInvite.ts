/*
 * Edits an open invitation within one store transaction. The editor's scope is judged first, then
 * new permissions, then new contacts, and each part adds its columns to one `changes` object that
 * is written at the end. The order matters: raised permissions may clear a contact or rotate the
 * code, and a contact entered in the same edit is laid over that result. Records of who set what
 * are written along the way, before later checks that can still throw, so they depend on the
 * surrounding transaction.
 */
import { randomUUID } from 'node:crypto';
import { parseRoles } from '@quorvelane/domain/permissions';
import {
  extractInviteFormValues,
  INVITE_EXPIRED_CLOSED_REASON,
  inviteEditRaisesGrants,
  inviteEditScope,
  isAwaitingCodeMarked,
  parseInviteMetadata,
} from '@quorvelane/domain/teamPolicies';
import { ApiError } from '../procedures/ApiError.ts';
import type { MemberRights } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { applyChanges } from '../sync/applyChange.ts';
import type { NewInvite } from './createInvite.ts';
import { demandReachable } from './demandReachable.ts';
import { findOpenInvite } from './findOpenInvite.ts';
import { closedInvite, inviteChange } from './inviteChange.ts';
import { inviteSettersOf } from './inviteSetters.ts';
import type { Invite } from './invitesFor.ts';
import { inviteContext } from './mayGrant.ts';
import { readInviteContacts } from './readInviteContacts.ts';
import { refuseBadPermissions } from './refuseBadPermissions.ts';
import { type ClearedBecause, type ContactKind, revokeExcessAccess } from './revokeExcessAccess.ts';

/** Values that are left out stay as they are. */
type InviteUpdate = Partial<Pick<NewInvite, 'name' | 'title' | 'gender' | 'metadata'>> & {
  inviteId: string;
  email?: string;
  phone?: string;
};

/**
 * Both contact fields are absent unless the edit raised the permissions; if it did and nothing was
 * cleared, they are empty.
 */
type InviteUpdated = {
  contactsCleared?: ContactKind[];
  contactsClearedBecause?: Partial<Record<ContactKind, ClearedBecause>>;
  codeRotated: boolean;
};

/**
 * Contacts can be added but not replaced here: an invitation with an email can still gain a phone.
 * One that has or awaits a code takes neither, even when its code has expired.
 */
const refuseContacts = (invite: Invite, { email, phone }: InviteUpdate) => {
  if (invite.code_expires_at || isAwaitingCodeMarked(invite.metadata)) {
    throw new ApiError('BAD_REQUEST', { inviteReason: 'code_invite_contact' });
  }
  if (email && invite.invited_email) throw new ApiError('CONFLICT', { inviteReason: 'email_already_set' });
  if (phone && invite.invited_phone) throw new ApiError('CONFLICT', { inviteReason: 'phone_already_set' });
};

/** Changes an open invitation. If that raises its permissions, `revokeExcessAccess` may clear contacts and code. */
export const updateInvite = (services: Services, editor: MemberRights, update: InviteUpdate): InviteUpdated =>
  services.store.transaction(() => {
    const { organizationId, userId } = editor;
    const { name, title, gender, email, phone, metadata } = update;
    const invite = findOpenInvite(services, organizationId, update.inviteId);
    const roles = parseRoles(invite.roles);
    const context = inviteContext(editor, roles);
    const saved = extractInviteFormValues(invite.metadata);
    const addsContact = Boolean(email || phone);
    const scope = inviteEditScope({ ...context, savedFormValues: saved });
    // With `name_only`, title and gender pass as well. A `metadata` of null counts as a change of
    // permissions, whereas an empty email or phone adds no contact.
    if (scope === 'none' || (scope === 'name_only' && (metadata !== undefined || addsContact))) {
      throw new ApiError('FORBIDDEN');
    }

    // Only values that were given become columns: an empty name is stored as null, an omitted one
    // is left alone.
    const changes: Partial<Invite> = {
      ...(name !== undefined && { invited_name: name || null }),
      ...(title !== undefined && { invited_title: title }),
      ...(gender !== undefined && { invited_gender: gender }),
    };
    const setters = inviteSettersOf(services.store);
    let answer: InviteUpdated = { codeRotated: false };

    if (metadata !== undefined) {
      const formValues = metadata?.formValues ?? {};
      refuseBadPermissions(context, formValues);
      // Replaces the form values alone and keeps the other entries of the saved metadata.
      changes.metadata = JSON.stringify({ ...parseInviteMetadata(invite.metadata), formValues });
      // From now on `authorizerOf` names this editor, so the invitation lapses once they could no
      // longer grant these permissions.
      setters.set(invite.id, 'permissions', userId);
      if (inviteEditRaisesGrants(roles, saved, formValues)) {
        // The new form values are passed along because `invite` still holds the old ones.
        const dropped = revokeExcessAccess(services, invite, formValues);
        const { contactsClearedBecause, codeRotated } = dropped;
        Object.assign(changes, dropped.changes);
        const contactsCleared = Object.keys(contactsClearedBecause) as ContactKind[];
        answer = { contactsCleared, contactsClearedBecause, codeRotated };
      }
    }

    const replaced: Invite[] = [];
    if (addsContact) {
      refuseContacts(invite, update);
      // The invitation's own id is passed so that it doesn't count as a duplicate of itself.
      const read = readInviteContacts(services, organizationId, { email, phone }, invite.id);
      Object.assign(changes, read.contacts);
      // Judges the invitation as it will be saved, with cleared and added contacts.
      demandReachable(services, { ...invite, ...changes });
      replaced.push(...read.replaced);
      if (email) setters.set(invite.id, 'email', userId);
      if (phone) setters.set(invite.id, 'phone', userId);
    }
    applyChanges(services, { userId, batchId: randomUUID() }, [
      ...replaced.map((expired) => closedInvite(expired, INVITE_EXPIRED_CLOSED_REASON)),
      inviteChange(invite.id, { ...invite, ...changes }),
    ]);
    return answer;
  });
