/*
 * Writes the rows that make a clinic, its settings and its members, into a draft. The draft
 * carries the clinic's id, which ties all these rows together.
 */
import type { Enum } from '@quorvelane/domain/enums';
import type { Draft } from './draft.ts';

type NewClinic = { name: string; city: string; currencies?: readonly Enum<'Currency'>[] };

export const addClinic = (draft: Draft, { name, city, currencies }: NewClinic) => {
  const { add, clinicId } = draft;
  add('organizations', {
    id: clinicId,
    name,
    city,
    country: 'SY',
    timezone: 'Asia/Damascus',
    locale: 'ar_SY',
    show_public_treatment_types: 0,
    simulation: 'demo',
  });
  // Only a missing list of currencies gets the default; an empty one stays empty.
  add('organization_preferences', {
    organization_id: clinicId,
    hour_cycle: 'h12',
    numbering_system: 'follow_locale',
    currency_display_preference: 'standard',
    enabled_currencies: JSON.stringify(currencies ?? ['USD', 'SYP_adjusted2026', 'EUR']),
    tooth_numbering_system: 'iso_3950',
    wallet_include_credits: 0,
    reminders_enabled: 1,
    reminders_lead_hours: 24,
  });
  const phone = '+963112345678';
  // Verified at 10:00 in Damascus, 700 days before the draft's today.
  add('org_phone_numbers', { organization_id: clinicId, value: phone, verified_at: draft.calendar.at(-700, 600) });
};

export type Member = { id: string; userId: string };

/**
 * The returned id is that of the membership, not of the user: somebody in two clinics has two.
 */
export const addMember = ({ add, clinicId }: Draft, userId: string, roles: readonly string[]): Member => ({
  id: add('user_organization_associations', {
    organization_id: clinicId,
    user_id: userId,
    roles: JSON.stringify(roles),
  }),
  userId,
});
