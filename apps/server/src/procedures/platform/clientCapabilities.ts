/*
 * Shows operators how many recent installs lack each client capability, and lets them override how
 * hard such installs are pushed to update. Both queries start from readInstalls: `list` counts per
 * capability and sets apart the installs whose capabilities are unknown, while `lagging` gives the
 * groups lacking one token, largest first and the latest seen first among equals. Both mutations
 * end in changeLevel, where clearing is the same change with a null level.
 */
import {
  CLIENT_CAPABILITIES,
  type ClientCapability,
  UPDATE_LEVELS,
  type UpdateLevel,
} from '@quorvelane/domain/clientCapabilities';
import type { CapabilityList, LaggingInstalls } from '@quorvelane/superadmin-db/answers';
import { REASON_LENGTH } from '@quorvelane/superadmin-db/reasonLength';
import { z } from 'zod';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import type { Services } from '../../services.ts';
import { capabilityLevelsOf } from '../../updates/capabilityLevels.ts';
import {
  countByVariant,
  countInstalls,
  lackingIn,
  readInstalls,
  releasesOf,
  usersOf,
  WINDOW_DAYS,
} from '../../updates/installs.ts';
import { operator, router } from '../base.ts';

const token = z.enum(Object.keys(CLIENT_CAPABILITIES) as ClientCapability[]);
/**
 * The reason is trimmed before its length is checked, so blanks alone do not count towards the
 * minimum.
 */
const change = z.object({ token, reason: z.string().trim().min(REASON_LENGTH.min).max(REASON_LENGTH.max) });

/**
 * The ids travel as one JSON array in a single bound parameter, so the statement stays the same
 * for any number of users. A clinic shared by several of them counts once, disabled memberships do
 * not count, and an empty list gives 0.
 */
const countClinics = ({ store }: Services, users: readonly string[]): number =>
  store.sqlite
    .prepare<[string], number>(`
      select count(distinct organization_id) from user_organization_associations
      where disabled_at is null and user_id in (select value from json_each(?))
    `)
    .pluck()
    .get(JSON.stringify(users)) ?? 0;

type LevelChange = z.infer<typeof change> & {
  /** Null: back to the capability's default level. */
  level: UpdateLevel | null;
};

/**
 * Reading the old level, writing the new one and noting it in the history share one transaction,
 * so that `before` is the level this change really replaced.
 */
const changeLevel = ({ store }: Services, actor_id: string, { token, reason, level }: LevelChange): void =>
  store.transaction(() => {
    const levels = capabilityLevelsOf(store);
    const before = levels.chosen().get(token) ?? null;
    // Compares with the chosen level, not the effective one. Clearing what was never chosen stops
    // here, null against null, but choosing 'optional' where that is already the default is still
    // written and makes the capability overridden.
    if (level === before) return;
    if (level) levels.set(token, level, reason);
    else levels.clear(token);
    const action = `clientCapabilities.${level ? 'setOverride' : 'clearOverride'}`;
    platformHistoryOf(store).note({ actor_id, action, target: token, reason, details: { before, after: level } });
  });

/** Which installed builds lack what the server expects, and how hard they are pushed to update. */
export const clientCapabilitiesRouter = router({
  list: operator('clientCapabilities.list').query(({ ctx: { services } }): CapabilityList => {
    const installs = readInstalls(services);
    // An install whose build is known to have no capabilities is not among these, because an empty
    // list is truthy.
    const unknown = installs.filter(({ capabilities }) => !capabilities);
    const levels = capabilityLevelsOf(services.store);
    // Read besides levels.read(), which has a level for defaults too: only this map tells whether
    // an operator chose it.
    const chosen = levels.chosen();
    return {
      capabilities: Object.entries(levels.read()).map(([name, level]) => ({
        token: name,
        level,
        defaultLevel: CLIENT_CAPABILITIES[name as ClientCapability].level,
        isOverridden: chosen.has(name),
        lacking: { byVariant: countByVariant(lackingIn(installs, name)) },
        releases: releasesOf(installs, name),
      })),
      windowDays: WINDOW_DAYS,
      active: { installs: countInstalls(installs), users: usersOf(installs).length },
      preRegistry: {
        sessions: countInstalls(unknown),
        users: usersOf(unknown).length,
        organizations: countClinics(services, usersOf(unknown)),
        byVariant: countByVariant(unknown),
      },
    };
  }),

  lagging: operator('clientCapabilities.lagging')
    .input(z.object({ token }))
    .query(({ ctx: { services }, input }): LaggingInstalls[] =>
      lackingIn(readInstalls(services), input.token)
        .map(({ variant, version, build, bundle, sessions, userIds, seenAt }) => ({
          variant,
          appVersion: version,
          bundleId: bundle,
          nativeBuild: build,
          installs: sessions,
          users: userIds.length,
          lastSeenAt: seenAt,
        }))
        .sort((one, other) => other.installs - one.installs || Number(other.lastSeenAt) - Number(one.lastSeenAt)),
    ),

  setOverride: operator('clientCapabilities.setOverride')
    .input(change.extend({ level: z.enum(UPDATE_LEVELS) }))
    .mutation(({ ctx: { services, operator: caller }, input }) => changeLevel(services, caller.userId, input)),

  clearOverride: operator('clientCapabilities.clearOverride')
    .input(change)
    .mutation(({ ctx: { services, operator: caller }, input }) =>
      changeLevel(services, caller.userId, { ...input, level: null }),
    ),
});
