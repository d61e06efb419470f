import { perStore } from '../store/perStore.ts';

export type PlatformEvent = {
  actor_id: string;
  /** The call that did it: "admins.setRoles". */
  action: string;
  /** Whom or what it changed: a user, a clinic, a capability. */
  target: string;
  reason: string | null;
  details: object;
};

/** What the service's operators did, and why. To be written in the transaction that does it. */
export const platformHistoryOf = perStore(({ sqlite }) => {
  const insert = sqlite.prepare(`
    insert into platform_history (at, actor_id, action, target, reason, details)
    values (@at, @actor_id, @action, @target, @reason, @details)
  `);
  const select = sqlite.prepare<[string], Omit<PlatformEvent, 'details'> & { at: string; details: string }>(
    'select at, actor_id, action, target, reason, details from platform_history where target = ? order by id desc',
  );
  const blankDetails = sqlite.prepare("update platform_history set details = '{}' where target = ?");
  return {
    note: (event: PlatformEvent): void =>
      void insert.run({ ...event, at: new Date().toISOString(), details: JSON.stringify(event.details) }),
    /** The newest first. */
    about: (target: string): (PlatformEvent & { at: string })[] =>
      select.all(target).map((event) => ({ ...event, details: JSON.parse(event.details) })),
    /** Blanks the names and addresses of a deleted account. Who did what to it, and why, stays. */
    forgetDetails: (target: string): void => void blankDetails.run(target),
  };
});
