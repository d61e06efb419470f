/*
 * What the server must know of each copy of the application before it relies on it. A build names the capabilities of
 * its own source; whoever lacks one that the operators push is told to update.
 */

/** How the application came to a device. "other": nobody knows. */
export const DISTRIBUTION_VARIANTS = ['android-play', 'android-standalone', 'ios', 'web', 'other'] as const;
export type DistributionVariant = (typeof DISTRIBUTION_VARIANTS)[number];

/** From low to high. */
export const UPDATE_LEVELS = ['optional', 'recommended', 'required'] as const;
export type UpdateLevel = (typeof UPDATE_LEVELS)[number];

type Capability = {
  /** The default; the operators can choose another. */
  level: UpdateLevel;
  /** The first version that has it, for copies whose build the server doesn't know. */
  since: string;
};

/** What the server expects of each copy today. */
export const CLIENT_CAPABILITIES = {
  /** Sends all that was saved together as one transaction. Halves of a payment could be refused otherwise. */
  whole_transactions: { level: 'optional', since: '0.1.0' },
  /** Packs its uploads. An import of thousands of patients is too large for a request otherwise, and never arrives. */
  packed_uploads: { level: 'optional', since: '0.1.0' },
  /** Finds all refused changes in an answer that gives each reason once. People don't learn of the others otherwise. */
  grouped_refusals: { level: 'optional', since: '0.1.0' },
  /**
   * Says whose working hours it deletes, and shows what the server answers when a saved week took the place of one that
   * its sender didn't know.
   */
  replaced_weeks: { level: 'optional', since: '0.1.0' },
  /** Sends what a form's answers were before. Those that another device gave meanwhile are lost otherwise. */
  former_answers: { level: 'optional', since: '0.1.0' },
} as const satisfies Record<string, Capability>;
export type ClientCapability = keyof typeof CLIENT_CAPABILITIES;

/** How urgently the copy that asks must be updated, and which updates would bring what it lacks. */
export type UpdatePolicy = {
  /** "none": it lacks nothing. */
  level: 'none' | UpdateLevel;
  missing: string[];
  /** The missing ones that the operators push now; absent for all of them. */
  pushing?: string[];
  satisfiedBy?: {
    ota?: { bundleIds: string[] };
    /** The lowest builds that have them. */
    store?: {
      standalone?: { minVersionCode: number };
      play?: { minVersionCode: number };
      ios?: { minVersion: string };
    };
  };
};
