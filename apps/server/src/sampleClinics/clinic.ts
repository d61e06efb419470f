import type { Enum } from '@quorvelane/domain/enums';
import type { Draft } from './draft.ts';

export type ClinicCard = {
  name: string;
  city: string;
  latitude: number;
  longitude: number;
  phones: readonly string[];
  simulation: Enum<'organization_simulation'>;
  /** Differ from clinic to clinic, so that people see at a glance when they have changed to another one. */
  looks: { hour_cycle: Enum<'hour_cycle_preference'>; numbering_system: string; primary_hex_color?: string };
};

export const addClinic = (draft: Draft, { phones, looks, simulation, ...card }: ClinicCard): void => {
  const { add, currencies, clinicId, country } = draft;
  add('organizations', {
    ...card,
    id: clinicId,
    country: country.code,
    location_source: 'map',
    timezone: country.timezone,
    locale: country.locale,
    // As in every clinic that chose its own services in the first steps.
    show_public_treatment_types: 0,
    simulation,
  });
  for (const value of phones) add('org_phone_numbers', { organization_id: clinicId, value });
  add('organization_preferences', {
    organization_id: clinicId,
    ...looks,
    currency_display_preference: 'standard',
    enabled_currencies: JSON.stringify(currencies),
    tooth_numbering_system: 'iso_3950',
    // The wallets show what lies in them, patients' credit included.
    wallet_include_credits: 1,
    reminders_enabled: 1,
    reminders_lead_hours: 24,
  });
};

export type Member = { id: string; userId: string; roles: readonly string[] };

export const addMember = ({ add, clinicId }: Draft, userId: string, roles: readonly string[]): Member => ({
  id: add('user_organization_associations', {
    organization_id: clinicId,
    user_id: userId,
    roles: JSON.stringify(roles),
  }),
  userId,
  roles,
});

/** The copies that were made of the clinic's data. What they hold is counted once all of it is there. */
export const addBackups = ({ add, calendar, clinicId }: Draft): void => {
  for (const [index, day] of [-1, -8, -15, -22, -29].entries()) {
    add('backup_records', {
      organization_id: clinicId,
      status: index === 2 ? 'failed' : 'succeeded',
      destination_type: 'supabase_storage',
      trigger_type: index === 0 ? 'manual' : 'automatic',
      download_available: index === 0 ? 1 : 0,
      table_count: 0,
      total_rows: 0,
      created_at: calendar.at(day, 3 * 60),
    });
  }
};

/** Allows a member one thing more than their roles do. */
export const widenRights = ({ add, clinicId }: Draft, { userId }: Member, on: string, action: string): void => {
  add('permission_overrides', { organization_id: clinicId, user_id: userId, on, action, effect: 'allow' });
};
