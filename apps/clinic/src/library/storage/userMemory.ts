import { openKeyValueStore } from '#/device/keyValue';

/** The keys of values that the device keeps for each clinic of a user, outside the database. A sign-out wipes them. */
const MEMORIES = ['onboardingServicesStep', 'publicServicesPending'] as const;

/** The key of what a new user has typed in their first steps, before there is a clinic. */
export const FIRST_STEPS_DRAFT = 'firstSteps.draft';
/** The key of unfinished messages to the support. */
export const SUPPORT_DRAFTS = 'support.drafts';
/** The key of messages to the support that have not arrived yet. */
export const UNSENT_SUPPORT_MESSAGES = 'support.unsent';
/** The key of the starts of the server that were met last. Earlier builds keep them only there. */
export const FORMER_STARTS = 'serverStarts';

const storeOf = (userId: string) => openKeyValueStore(`user.${userId}`);

/**
 * A value for each clinic of a user. It is read from the device each time, so that all tabs have the same, and none can
 * store an old value again after a sign-out.
 */
export const userMemory = <T>(name: (typeof MEMORIES)[number], isValid: (value: unknown) => value is T) => {
  const readAll = (userId: string): Record<string, unknown> => {
    try {
      return { ...JSON.parse(storeOf(userId).getString(name) ?? '{}') };
    } catch {
      return {};
    }
  };
  const writeAll = (userId: string, values: Record<string, unknown>) => {
    if (Object.keys(values).length > 0) storeOf(userId).set(name, JSON.stringify(values));
    else storeOf(userId).remove(name);
  };
  const get = (userId: string, clinicId: string): T | undefined => {
    const value = readAll(userId)[clinicId];
    return isValid(value) ? value : undefined;
  };

  return {
    get,
    set: (userId: string, clinicId: string, value: T) => writeAll(userId, { ...readAll(userId), [clinicId]: value }),
    clear: (userId: string, clinicId: string) => {
      const { [clinicId]: _, ...others } = readAll(userId);
      writeAll(userId, others);
    },
    clinics: (userId: string) => Object.keys(readAll(userId)),
  };
};

export const forgetUserMemories = (userId: string) => {
  const names = [...MEMORIES, FIRST_STEPS_DRAFT, SUPPORT_DRAFTS, UNSENT_SUPPORT_MESSAGES, FORMER_STARTS];
  for (const name of names) storeOf(userId).remove(name);
};
