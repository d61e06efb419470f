import type { DistributionVariant, UpdateLevel } from '@quorvelane/domain/clientCapabilities';
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import type { PlatformPermissionOverride, PlatformRole } from '@quorvelane/domain/platformPermissions';

/*
 * What the procedures of `platform.` answer. Numbers of telephones begin with "+", instants are dates.
 */

type PersonName = { firstName: string | null; lastName: string | null };

/** Somebody who runs the service. */
export type PlatformAdmin = PersonName & {
  userId: string;
  email: string | null;
  roles: PlatformRole[];
  overrides: PlatformPermissionOverride[];
};

/** Somebody who could be made one. */
export type AdminCandidate = PersonName & { userId: string; email: string | null };

/** An account in a list. */
export type UserSummary = PersonName & {
  userId: string;
  email: string | null;
  phone: string | null;
  createdAt: Date;
  /** When a device of theirs was last here; null when none ever was. */
  lastActivityAt: Date | null;
  isBanned: boolean;
};

/** An account on its own page. */
export type UserDetail = UserSummary & {
  emailConfirmedAt: Date | null;
  phoneConfirmedAt: Date | null;
  /** No first steps are left. */
  hasCompletedOnboarding: boolean;
};

/** A clinic that was searched for. Those of the same name also say whose they are, and where. */
export type ClinicHit = { id: string; name: string; ownerName?: string; city?: string };

/** A clinic in the list of all that an operator looks after. */
export type DirectoryClinic = {
  id: string;
  name: string;
  simulation: string | null;
  /** The first owner. */
  owner: { name: string | null } | null;
  /** The operator who opened it for its owner; null for whoever doesn't see all clinics. */
  onboardedBy: { name: string | null } | null;
};

/** Somebody who runs the service and can be made responsible for a clinic. */
export type ClinicOperator = { userId: string; name: string | null; email: string | null; roles: PlatformRole[] };

export type ClinicAssignments = {
  assigned: ClinicOperator[];
  /** Those who could be assigned as well; nobody for whoever may not assign them. */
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
  /** Bundles over the air that bring it. */
  otaBundles: number;
  /** Active devices that no update with it can reach. */
  unfixable: number;
};

export type CapabilityEntry = {
  token: string;
  level: UpdateLevel;
  defaultLevel: UpdateLevel;
  /** The level was set by an operator. */
  isOverridden: boolean;
  lacking: { byVariant: CountByVariant };
  releases: CapabilityRelease[];
};

export type CapabilityList = {
  capabilities: CapabilityEntry[];
  /** Who was here within so many days counts. */
  windowDays: number;
  active: { installs: number; users: number };
  /** Installs from before versions said what they can. */
  preRegistry: { sessions: number; users: number; organizations: number; byVariant: CountByVariant };
};

/** Installs of one kind that lack a capability. */
export type LaggingInstalls = {
  variant: DistributionVariant;
  appVersion: string | null;
  bundleId: string | null;
  nativeBuild: string | null;
  installs: number;
  users: number;
  lastSeenAt: Date;
};
