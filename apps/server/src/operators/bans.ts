import { randomUUID } from 'node:crypto';
import { parseRoles } from '@quorvelane/domain/permissions';
import type { BanReason } from '@quorvelane/superadmin-db/bans';
import { accountDeletionsOf } from '../auth/deletion/accountDeletions.ts';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import type { Services } from '../services.ts';
import { reviewsOf } from '../signUps/reviews.ts';
import { applyChange } from '../sync/applyChange.ts';
import { waitingUploadsOf } from '../sync/upload/waitingUploads.ts';
import { clinicBansOf } from './clinicBans.ts';
import { isBanned } from './isBanned.ts';
import { platformHistoryOf } from './platformHistory.ts';

type Decision = { actorId: string; note: string };
type Ban = Decision & { reason: BanReason };

/** Opens or closes clinics as their bans say. What their devices sent meanwhile is applied after the opening. */
const followBans = (services: Services, actorId: string, clinics: readonly string[]): void => {
  const { rows, store } = services;
  for (const id of clinics) {
    const clinic = rows.read('organizations', id);
    const banned_at = clinicBansOf(store).since(id);
    if (!clinic || clinic.banned_at === banned_at) continue;
    const row = { ...clinic, banned_at, updated_at: new Date().toISOString() };
    const actor = { userId: actorId, isOperator: true, batchId: randomUUID() };
    applyChange(services, actor, { table: 'organizations', id, row });
    if (!banned_at) waitingUploadsOf(store).noteOpening();
  }
};

/**
 * The clinics that a user's ban closes: those in which the user is an owner, also one among several, and those that
 * were made for them. An owner could otherwise go on through a partner; where the partners are to be spared, an
 * operator opens their clinic again (`unbanClinic`). Clinics that the user set up for others as an operator are not
 * among them.
 */
const clinicsOf = ({ rows, store }: Services, userId: string): string[] => {
  const owned = rows
    .find('user_organization_associations', { user_id: userId, disabled_at: null })
    .filter(({ roles }) => parseRoles(roles).includes('owner'))
    .flatMap(({ organization_id }) => organization_id ?? []);
  const madeFor = clinicOpeningsOf(store)
    .since(userId, '')
    .map(({ organization_id }) => organization_id);
  return [...new Set([...owned, ...madeFor])];
};

/**
 * Repeated, it closes what the user has come to own since. By itself that closes no clinic: a colleague could have made
 * the user an owner without knowing of the ban.
 */
export const banUser = (services: Services, userId: string, { actorId, reason, note }: Ban): void => {
  const { accounts, rows, store } = services;
  store.transaction(() => {
    const now = new Date().toISOString();
    // Synced, so that the user's devices learn why their sessions end.
    if (!isBanned(rows, userId)) {
      rows.write('user_bans', { id: randomUUID(), user_id: userId, created_at: now, updated_at: now });
    }
    accounts.suspendSessions(userId);
    reviewsOf(store).change(userId, { from: 'pending', to: 'banned' });
    const clinics = clinicsOf(services, userId);
    for (const id of clinics) clinicBansOf(store).add(id, userId);
    followBans(services, actorId, clinics);
    const event = { actor_id: actorId, action: 'users.ban', target: userId, reason, details: { note, clinics } };
    platformHistoryOf(store).note(event);
  });
};

/** Opens what was closed because of this user alone. */
export const unbanUser = (services: Services, userId: string, { actorId, note }: Decision): void => {
  const { accounts, rows, store } = services;
  store.transaction(() => {
    for (const { id } of rows.find('user_bans', { user_id: userId })) rows.remove('user_bans', id);
    accounts.resumeSessions(userId);
    // Somebody has looked at the account again by now: it needs no second decision.
    reviewsOf(store).change(userId, { from: 'banned', to: 'cleared' });
    // A deletion that was scheduled has waited for the end of the ban. Its whole period of grace begins anew, since the
    // user could not cancel it meanwhile.
    if (accountDeletionsOf(store).find(userId)) accountDeletionsOf(store).schedule(userId);
    const clinics = clinicBansOf(store).liftFor(userId);
    followBans(services, actorId, clinics);
    const event = {
      actor_id: actorId,
      action: 'users.unban',
      target: userId,
      reason: null,
      details: { note, clinics },
    };
    platformHistoryOf(store).note(event);
  });
};

export const banClinic = (services: Services, id: string, { actorId, reason, note }: Ban): void => {
  const { store } = services;
  store.transaction(() => {
    clinicBansOf(store).add(id);
    followBans(services, actorId, [id]);
    const event = { actor_id: actorId, action: 'organizations.ban', target: id, reason, details: { note } };
    platformHistoryOf(store).note(event);
  });
};

/** Opens the clinic, also if it was closed because of an owner, who stays banned: the others can work again. */
export const unbanClinic = (services: Services, id: string, { actorId, note }: Decision): void => {
  const { store } = services;
  store.transaction(() => {
    clinicBansOf(store).lift(id);
    followBans(services, actorId, [id]);
    const event = { actor_id: actorId, action: 'organizations.unban', target: id, reason: null, details: { note } };
    platformHistoryOf(store).note(event);
  });
};
