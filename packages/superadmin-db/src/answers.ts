import type { DistributionVariant, UpdateLevel } from '@quorvelane/domain/clientCapabilities';
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import type { PlatformPermissionOverride, PlatformRole } from '@quorvelane/domain/platformPermissions';

/*
 * The answers of the procedures under `platform.`. Phone numbers begin with "+", instants are of the type `Date`.
 */

type PersonName = { firstName: string | null; lastName: string | null };

/** An operator: somebody who runs the service. */
export type PlatformAdmin = PersonName & {
  userId: string;
  email: string | null;
  roles: PlatformRole[];
  overrides: PlatformPermissionOverride[];
};

/** Somebody who could be made an operator. */
export type AdminCandidate = PersonName & { userId: string; email: string | null };

/** An account in a list. */
export type UserSummary = PersonName & {
  userId: string;
  email: string | null;
  phone: string | null;
  createdAt: Date;
  /** When one of the user's devices last called the server; null if none ever did. */
  lastActivityAt: Date | null;
  isBanned: boolean;
};

/** Why the caller can't change this account, though they may change others: a sentence for them. */
export type AccountRefusals = Record<'name' | 'waysIn' | 'ban', string | null>;

/** An account on its own page. */
export type UserDetail = UserSummary & {
  emailConfirmedAt: Date | null;
  phoneConfirmedAt: Date | null;
  hasCompletedOnboarding: boolean;
  /** Earlier servers say it only once the change is sent. */
  refusals?: AccountRefusals;
  /** The last digits of the numbers that get the codes of the second factor; earlier servers don't tell them. */
  codePhoneEndings?: string[];
};

/** A clinic that a search has found, with its owner and city if another one has the same name. */
export type ClinicHit = { id: string; name: string; ownerName?: string; city?: string };

/** A clinic in the list of those that an operator looks after. */
export type DirectoryClinic = {
  id: string;
  name: string;
  simulation: string | null;
  /** The first owner. */
  owner: { name: string | null } | null;
  /** The operator who opened it for its owner. Null also if the caller may not see all clinics. */
  onboardedBy: { name: string | null } | null;
};

/** An operator who can be made responsible for a clinic. */
export type ClinicOperator = { userId: string; name: string | null; email: string | null; roles: PlatformRole[] };

export type ClinicAssignments = {
  assigned: ClinicOperator[];
  /** Those who could be assigned as well; empty if the caller may not assign anybody. */
  available: ClinicOperator[];
};

export type ClinicMember = PersonName & {
  membershipId: string;
  userId: string;
  email: string | null;
  phone: string | null;
  roles: MemberRole[];
  disabled: boolean;
};

export type CountByVariant = Partial<Record<DistributionVariant, number>>;

/** How the installs of one variant get a capability. */
export type CapabilityRelease = {
  variant: DistributionVariant;
  /** The first release in the variant's store that has it. */
  store?: { minVersion?: string; minBuildNumber?: number; reachedDevices: boolean };
  /** The number of updates over the air that bring it. */
  otaBundles: number;
  /** The number of active installs that no update with it can reach. */
  unfixable: number;
};

export type CapabilityEntry = {
  token: string;
  level: UpdateLevel;
  defaultLevel: UpdateLevel;
  /** Whether an operator has set the level. */
  isOverridden: boolean;
  lacking: { byVariant: CountByVariant };
  releases: CapabilityRelease[];
};

export type CapabilityList = {
  capabilities: CapabilityEntry[];
  /** Only installs that were used within this many days are counted. */
  windowDays: number;
  active: { installs: number; users: number };
  /** Installs that are too old to report their capabilities. */
  preRegistry: { sessions: number; users: number; organizations: number; byVariant: CountByVariant };
};

/** The installs of one build that lacks a capability. */
export type LaggingInstalls = {
  variant: DistributionVariant;
  appVersion: string | null;
  bundleId: string | null;
  nativeBuild: string | null;
  installs: number;
  users: number;
  lastSeenAt: Date;
};
