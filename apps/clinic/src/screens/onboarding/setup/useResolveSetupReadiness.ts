import type { Ability } from '@quorvelane/domain/permissions';
import { useCallback, useLayoutEffect, useRef } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { isMemberSchedulesEnabled$, resolveMemberSchedulesEnabled } from '#/library/flags/featureFlags';
import { knownFlags$ } from '#/library/flags/knownFlags';
import { createLogger } from '#/library/logging/createLogger';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useNullableUser } from '#/library/user/userContext';
import { pause } from '#/utils/pause';
import type { SetupReadiness } from '../form/chapters';
import { type AbilityProviderSnapshot, waitForSetupAbilities } from './waitForSetupAbilities';

const LISTING_TIMEOUT_MS = 15_000;
const ABILITIES_TIMEOUT_MS = 10_000;
/** The feature flags never arrive if their service can't be reached. */
const FLAGS_TIMEOUT_MS = 3000;
const POLL_MS = 150;

const logger = createLogger('OnboardingSetup');

type Wait = {
  organizationId: string;
  /** Whether nobody waits any more. The clinic must not be opened then: the user may be working in another one. */
  isOver?: () => boolean;
};

/**
 * Waits for a clinic that was just opened or joined, opens it, and tells what the member may set up in it. It never
 * fails: a large clinic takes longer than it waits.
 */
export const useResolveSetupReadiness = () => {
  const { db } = useSystem();
  const current = { organization: useNullableOrganization(), user: useNullableUser(), checker: useAbilityChecker() };
  const permission = usePermissionChecker();
  const latest = useRef({ ...current, permission });
  useLayoutEffect(() => {
    latest.current = { ...current, permission };
  });

  const clinicDataPresence = useCallback(
    async (organizationId: string, userId: string) => {
      const { permissions } = await db
        .selectFrom('resolved_permissions')
        .where('organization_id', '=', organizationId)
        .where('user_id', '=', userId)
        .select(({ fn }) => fn.countAll<number>().as('permissions'))
        .executeTakeFirstOrThrow();
      return { permissions };
    },
    [db],
  );

  return useCallback(
    async ({ organizationId, isOver }: Wait): Promise<SetupReadiness> => {
      const flags = waitForFlags();
      await latest.current.organization.refetchOrganizations().catch(() => {});
      const timedOut = !(await openOnceListed({ organizationId, isOver }, () => latest.current.organization));
      const readProviders = (): AbilityProviderSnapshot => {
        const { checker, permission } = latest.current;
        const can = (on: string, action: string) => checker?.can({ on, action } as Ability) ?? false;
        return {
          permissionOrgId: permission?.orgId ?? null,
          grantedPermissions: permission?.list().length ?? 0,
          abilities: {
            chairs: can('chairs', 'add'),
            expenseCategories: can('expense_categories', 'add'),
            services: can('treatment_types', 'add') && can('treatment_types', 'edit'),
            editOwnHours: can('own_appointments', 'edit'),
          },
        };
      };
      const { ready, abilities } = await waitForSetupAbilities({
        organizationId,
        currentUserId: () => latest.current.user.userId,
        readPresence: clinicDataPresence,
        readProviders,
        // A clinic's rights don't arrive before it does.
        timeoutMs: timedOut ? 0 : ABILITIES_TIMEOUT_MS,
        pollMs: POLL_MS,
      });
      if (!ready) logger.warn("The clinic's permissions did not sync in time");
      const { editOwnHours, ...entitlements } = abilities;
      await flags;
      const hasOwnHours = resolveMemberSchedulesEnabled(isMemberSchedulesEnabled$.peek());
      return { entitlements, canEditOwnSchedule: hasOwnHours && editOwnHours, timedOut };
    },
    [clinicDataPresence],
  );
};

/** After an invitation's link on a new device, this page is reached before the feature flags have arrived. */
const waitForFlags = async () => {
  const deadline = Date.now() + FLAGS_TIMEOUT_MS;
  while (Object.keys(knownFlags$.peek()).length === 0 && Date.now() < deadline) await pause(POLL_MS);
};

type Organizations = ReturnType<typeof useNullableOrganization>;

const openOnceListed = async ({ organizationId: id, isOver }: Wait, read: () => Organizations) => {
  const deadline = Date.now() + LISTING_TIMEOUT_MS;
  for (;;) {
    if (isOver?.()) return false;
    const { allOrganizations, organizationId, setSelectedOrganizationId } = read();
    const isListed = allOrganizations.some((clinic) => clinic.id === id);
    if (isListed && organizationId === id) return true;
    if (isListed) setSelectedOrganizationId(id);
    if (Date.now() > deadline) return false;
    await pause(POLL_MS);
  }
};
