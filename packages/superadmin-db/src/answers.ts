import type { DistributionVariant, UpdateLevel } from '@quorvelane/domain/clientCapabilities';
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import type { PlatformPermissionOverride, PlatformRole } from '@quorvelane/domain/platformPermissions';

/*
 * The answers of the `platform.` procedures. Phone numbers begin with "+".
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
  /** When one of their devices last contacted the server; null if none ever has. */
  lastActivityAt: Date | null;
  isBanned: boolean;
};

/** An account on its own page. */
export type UserDetail = UserSummary & {
  emailConfirmedAt: Date | null;
  phoneConfirmedAt: Date | null;
  /** Whether the first steps after signing up are complete. */
  hasCompletedOnboarding: boolean;
};

/** A clinic found by a search. Owner and city are only given for clinics that share their name with others. */
export type ClinicHit = { id: string; name: string; ownerName?: string; city?: string };

/** A clinic in the list of those that an operator looks after. */
export type DirectoryClinic = {
  id: string;
  name: string;
  simulation: string | null;
  /** The first owner. */
  owner: { name: string | null } | null;
  /** The operator who opened it for its owner. Always null for viewers who may not see all clinics. */
  onboardedBy: { name: string | null } | null;
};

/** An operator who can be made responsible for a clinic. */
export type ClinicOperator = { userId: string; name: string | null; email: string | null; roles: PlatformRole[] };

export type ClinicAssignments = {
  assigned: ClinicOperator[];
  /** The operators who could be assigned, too. Empty for viewers who may not assign any. */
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

/** A published release that has a capability, for one variant. */
export type CapabilityRelease = {
  variant: DistributionVariant;
  store?: { minVersion?: string; minBuildNumber?: number; reachedDevices: boolean };
  /** The number of over-the-air bundles that have the capability. */
  otaBundles: number;
  /** The number of active devices for which there is no update with the capability. */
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
  /** Installs and users count as active if they contacted the server in the last so many days. */
  windowDays: number;
  active: { installs: number; users: number };
  /** Installs whose capabilities are unknown, as the server doesn't know their build. */
  preRegistry: { sessions: number; users: number; organizations: number; byVariant: CountByVariant };
};

/** Installs of the same build that lack a capability. */
export type LaggingInstalls = {
  variant: DistributionVariant;
  appVersion: string | null;
  bundleId: string | null;
  nativeBuild: string | null;
  installs: number;
  users: number;
  lastSeenAt: Date;
};
