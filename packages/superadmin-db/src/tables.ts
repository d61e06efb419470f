import { Constants } from '@quorvelane/domain/enums';
import { MEMBER_ROLES } from '@quorvelane/domain/permissions/roles';
import { z } from 'zod';

/*
 * The platform's tables as the operators' console reads and writes them. Each has schemas for its id, a stored row, an
 * insert (`Initializer`) and an update (`Mutator`). Times are `Date` objects here, not text.
 */

const { Enums } = Constants.public;

export const alertLevel = ['info', 'warn', 'error'] as const;
export const alertAudience = ['all', 'authenticated', 'unauthenticated'] as const;
export const alertDismissibility = ['dismissable', 'persistent'] as const;
export const organizationSimulation = Enums.organization_simulation;
export const locale = Enums.Locale;
export const countryCode = Enums.country_code;

const times = { created_at: z.date(), updated_at: z.date() };

export const systemAlertsId = z.uuid();
export const systemAlerts = z.object({
  id: systemAlertsId,
  level: z.enum(alertLevel),
  audience: z.enum(alertAudience),
  dismissibility: z.enum(alertDismissibility),
  /** Null: it never expires. */
  expires_at: z.date().nullable(),
  ...times,
});
export const systemAlertsInitializer = systemAlerts.partial();
export const systemAlertsMutator = systemAlerts.partial();

/** The text of an alert, in one row for each language. */
export const alertTranslationsId = z.uuid();
export const alertTranslations = z.object({
  id: alertTranslationsId,
  alert_id: systemAlertsId,
  locale: z.enum(locale),
  message: z.string(),
  ...times,
});
export const alertTranslationsInitializer = alertTranslations.partial({ id: true, created_at: true, updated_at: true });
export const alertTranslationsMutator = alertTranslations.partial();

export const organizationsId = z.uuid();
export const organizations = z.object({
  id: organizationsId,
  name: z.string(),
  description: z.string().nullable(),
  created_at: z.date(),
  created_by: z.uuid().nullable(),
  updated_at: z.date(),
  address_line_1: z.string().nullable(),
  address_line_2: z.string().nullable(),
  city: z.string().nullable(),
  country: z.enum(countryCode).nullable(),
  locale: z.enum(locale).nullable(),
  postal_code: z.string().nullable(),
  state: z.string().nullable(),
  timezone: z.string().nullable(),
  simulation: z.enum(organizationSimulation),
  deletion_scheduled_for: z.date().nullable(),
  show_public_treatment_types: z.boolean(),
  latitude: z.number().nullable(),
  longitude: z.number().nullable(),
  location_source: z.string().nullable(),
  altitude: z.number().nullable(),
  location_verified_at: z.date().nullable(),
});
export const organizationsInitializer = organizations.partial().required({ name: true });
export const organizationsMutator = organizations.partial();

/** A clinic as the console lists it. */
export const organizationDtoSchema = z.object({
  id: z.string(),
  name: z.string(),
  created_at: z.date(),
  owner_user_id: z.string().nullable(),
});

/** One user's place in one clinic, as the console lists it. */
export const userMembershipDtoSchema = z.object({
  id: z.string(),
  user_id: z.string(),
  organization_id: z.string(),
  organization_name: z.string(),
  roles: z.array(z.enum(MEMBER_ROLES)),
  disabled_at: z.date().nullable(),
  created_at: z.date(),
});

export type SystemAlert = z.infer<typeof systemAlerts>;
export type AlertTranslation = z.infer<typeof alertTranslations>;
export type OrganizationDto = z.infer<typeof organizationDtoSchema>;
export type UserMembershipDto = z.infer<typeof userMembershipDtoSchema>;
