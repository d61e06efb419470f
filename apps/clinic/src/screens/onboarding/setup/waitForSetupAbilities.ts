import { pause } from '#/utils/pause';

/** What the member may set up in a clinic. */
export type SetupAbilities = {
  chairs: boolean;
  expenseCategories: boolean;
  services: boolean;
  editOwnHours: boolean;
};

/** How many rows of the member's rights in the clinic are on the device. */
export type ClinicDataPresence = { permissions: number };

/** What the screens' ability checker answers now, and for which clinic. */
export type AbilityProviderSnapshot = {
  permissionOrgId: string | null;
  grantedPermissions: number;
  abilities: SetupAbilities;
};

type Options = {
  organizationId: string;
  currentUserId: () => string | null | undefined;
  readPresence: (organizationId: string, userId: string) => Promise<ClinicDataPresence>;
  readProviders: () => AbilityProviderSnapshot;
  timeoutMs: number;
  pollMs?: number;
  now?: () => number;
  sleep?: (ms: number) => Promise<unknown>;
};

const EVERYTHING: SetupAbilities = { chairs: true, expenseCategories: true, services: true, editOwnHours: true };

/** While the member's rights are unknown, every step is offered: what isn't allowed is refused in it. */
export const setupAbilitiesFor = (ready: boolean, abilities: SetupAbilities) => (ready ? abilities : EVERYTHING);

export const clinicDataReady = ({ permissions }: ClinicDataPresence) => permissions > 0;

export const providersReflectClinic = (
  organizationId: string,
  { permissionOrgId, grantedPermissions }: AbilityProviderSnapshot,
) => permissionOrgId === organizationId && grantedPermissions !== 0;

/** Waits until the member's rights in this clinic are on the device, and the screens go by them. */
export const waitForSetupAbilities = async ({
  organizationId,
  currentUserId,
  readPresence,
  readProviders,
  timeoutMs,
  pollMs = 150,
  now = Date.now,
  sleep = pause,
}: Options): Promise<{ ready: boolean; abilities: SetupAbilities }> => {
  const deadline = now() + timeoutMs;
  for (;;) {
    const userId = currentUserId();
    const presence = userId && (await readPresence(organizationId, userId).catch(() => null));
    if (presence && clinicDataReady(presence)) {
      const snapshot = readProviders();
      if (providersReflectClinic(organizationId, snapshot)) return { ready: true, abilities: snapshot.abilities };
    }
    if (now() > deadline) return { ready: false, abilities: EVERYTHING };
    await sleep(pollMs);
  }
};
