/*
 * What the server must know of each copy of the application before it relies on it. A build names the capabilities of its
 * own source; whoever lacks one that the operators push is told to update.
 */

/** From low to high. */
export const UPDATE_LEVELS = ['optional', 'recommended', 'required'] as const;
export type UpdateLevel = (typeof UPDATE_LEVELS)[number];

/** Every capability, with the level that holds until the operators choose another. */
export const CLIENT_CAPABILITIES = {
  /** Sends all that was saved together as one transaction. */
  whole_transactions: 'optional',
} as const satisfies Record<string, UpdateLevel>;
export type ClientCapability = keyof typeof CLIENT_CAPABILITIES;

/** How urgently the copy that asks must be updated, and which updates would bring what it lacks. */
export type UpdatePolicy = {
  /** "none": it lacks nothing. */
  level: 'none' | UpdateLevel;
  missing: string[];
  /** Those that the operators push now; without it, all that are missing. */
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
