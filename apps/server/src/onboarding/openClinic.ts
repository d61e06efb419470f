import { randomUUID } from 'node:crypto';
import { presetFor } from '@quorvelane/domain/countryPresets';
import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { fallbackCurrenciesFor } from '@quorvelane/domain/enabledCurrencies';
import { sortRoleSet } from '@quorvelane/domain/permissions/roles';
import { anyCountryFromTimezone } from '@quorvelane/domain/places/countrySignals';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { makePace } from '../limits/makePace.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { signUpsOf } from '../signUps/signUps.ts';
import { perStore } from '../store/perStore.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { clinicOpeningsOf } from './clinicOpenings.ts';
import type { CreateOrganizationInput } from './createOrganizationInput.ts';
import { memberOnboardingsOf } from './memberOnboardings.ts';
import { onboardingState } from './onboardingState.ts';
import { simulationFor } from './simulationFor.ts';

/** Whoever opens more is no dentist, but a script. */
const CLINICS = 10;
const ANOTHER_CLINIC_MS = HOUR_MS / CLINICS;
const openingsLimitOf = perStore(() => makePace('new clinics of one account', CLINICS, ANOTHER_CLINIC_MS));

const SAME_PRESS_MS = 15 * MINUTE_MS;

/**
 * The zone of a clinic's appointments. The computer that opens it may be set to another country than it stands in: then
 * the clinic's own counts.
 */
const clinicTimezone = (country: string | undefined, sent: string | undefined): string | null => {
  const zoneCountry = anyCountryFromTimezone(sent);
  const isOfClinic = country ? zoneCountry === country : zoneCountry !== null;
  return (isOfClinic && sent) || (presetFor(country)?.timezone ?? null);
};

const clinicColumns = ({
  name,
  country,
  city,
  location,
  ...input
}: CreateOrganizationInput): Partial<StoredRow<'organizations'>> => ({
  name,
  country: country ?? null,
  city: city || null,
  latitude: location?.latitude ?? null,
  longitude: location?.longitude ?? null,
  altitude: location?.altitude ?? null,
  location_source: location?.source ?? null,
  description: input.description || null,
  address_line: input.addressLine || null,
  timezone: clinicTimezone(country, input.timezone),
  locale: presetFor(country)?.locale ?? 'ar_SY',
});

const preferenceColumns = ({
  country,
  enabledCurrencies,
  preferences,
}: CreateOrganizationInput): Partial<StoredRow<'organization_preferences'>> => ({
  hour_cycle: preferences.hourCycle,
  numbering_system: preferences.numberingSystem,
  currency_display_preference: preferences.currencyDisplayPreference,
  tooth_numbering_system: preferences.toothNumberingSystem,
  primary_hex_color: preferences.primaryHexColor,
  enabled_currencies: JSON.stringify([
    ...new Set(enabledCurrencies?.length ? enabledCurrencies : fallbackCurrenciesFor(country)),
  ]),
});

/** The clinic that an earlier press has opened, if its answer may have been lost. */
const openedJustNow = ({ rows, store }: Services, userId: string, openerId: string, name: string) =>
  clinicOpeningsOf(store)
    .since(userId, new Date(Date.now() - SAME_PRESS_MS).toISOString())
    .filter(({ onboarded_by }) => onboarded_by === openerId)
    .map(({ organization_id }) => rows.read('organizations', organization_id))
    .find(
      (clinic) =>
        clinic?.name === name &&
        !memberOnboardingsOf(store).hasFinished({ organization_id: clinic.id, user_id: userId }),
    );

/** The clinic that an operator has opened for its owner, who only now says where it is. */
const openedWithoutPlace = (services: Services, userId: string) => {
  const membership = onboardingState(services, userId).memberships.find(
    ({ isWithoutPlace, completed, roles }) => isWithoutPlace && !completed && roles.includes('owner'),
  );
  return membership && services.rows.read('organizations', membership.organizationId);
};

type OpenOptions = {
  /** The operator who opens the clinic in the owner's place. */
  operatorId?: string;
  /** The owner's roles in the clinic. */
  roles?: readonly string[];
};

/**
 * Opens a clinic for a user, who is its owner and a doctor in it, and returns its id. Somebody who presses again
 * because the answer was lost gets the same clinic, as it was described last.
 */
export const openClinic = (
  services: Services,
  userId: string,
  input: CreateOrganizationInput,
  { operatorId, roles = ['doctor', 'owner'] }: OpenOptions = {},
): string => {
  const { rows, store } = services;
  const openerId = operatorId ?? userId;
  return store.transaction(() => {
    const now = new Date().toISOString();
    const known =
      openedJustNow(services, userId, openerId, input.name) ??
      (operatorId ? undefined : openedWithoutPlace(services, userId));
    // A random id, not one that begins with the time as rows' do: see `derivedIds.ts`.
    const id = known?.id ?? randomUUID();
    const place = { organization_id: id, user_id: userId };
    const [preferences] = rows.find('organization_preferences', { organization_id: id });
    const times = { created_at: now, updated_at: now };
    const changes: RowChange[] = [];
    const write = <T extends TableName>(table: T, id: string, row: Partial<StoredRow<T>>) =>
      changes.push({ table, id, row } as RowChange);

    const fresh = { ...times, show_public_treatment_types: 1, simulation: simulationFor(store, userId) } as const;
    write('organizations', id, { ...fresh, ...known, ...clinicColumns(input), updated_at: now });
    write('organization_preferences', preferences?.id ?? randomUUID(), {
      ...times,
      organization_id: id,
      ...preferences,
      ...preferenceColumns(input),
      updated_at: now,
    });
    if (!known) {
      const retryAfterSeconds = openingsLimitOf(store).take(userId);
      if (retryAfterSeconds > 0) throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds });
      clinicOpeningsOf(store).add({ organization_id: id, onboarded_by: openerId, created_by: userId, opened_at: now });
      memberOnboardingsOf(store).begin(place);
      signUpsOf(store).setDue(userId, new Date(now));
      write('user_organization_associations', randomUUID(), {
        ...place,
        ...times,
        roles: JSON.stringify(sortRoleSet(roles)),
      });
    }
    applyChanges(services, { userId: openerId, isOperator: openerId !== userId, batchId: randomUUID() }, changes);
    return id;
  });
};
