/*
 * Builds the row changes for the service catalogue that clinics share; nothing is stored here. A
 * service becomes a `treatment_types` row and an Arabic translation, both with ids derived from
 * its base name, so the translation can point to its parent without a lookup.
 */
import type { Enum } from '@quorvelane/domain/enums';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { stableId } from '../store/stableId.ts';
import type { RowChange } from '../sync/applyChange.ts';
import type { Calendar } from './calendar.ts';
import { OTHER_SHARED_SERVICES, SERVICES, type ToothPlace } from './content/services.ts';

/**
 * The type parameter checks the columns against the table at each call; the cast then gives up
 * that link, which `RowChange` doesn't express here.
 */
const change = <T extends TableName>(table: T, id: string, row: Partial<StoredRow<T>>): RowChange => ({
  table,
  id,
  row: row as RowChange['row'],
});

const sharedServiceId = (base: string) => stableId('shared-service', base);

/**
 * `any` has no entry, so such a service ends up without a restriction.
 */
const RESTRICTIONS: Readonly<Partial<Record<ToothPlace, Enum<'treatments_restrictions'>>>> = {
  front: 'anterior',
  back: 'posterior',
  wisdom: 'posterior',
  milk: 'primary_dentition',
};

const services = (times: { created_at: string; updated_at: string }): RowChange[] => {
  // Services without a `base` are left out, since both the id and the untranslated name are made
  // from it.
  const offered = SERVICES.flatMap(({ base, name, place }) => (base ? [{ base, name, place }] : []));
  const others = OTHER_SHARED_SERVICES.map(([base, name]) => ({ base, name, place: undefined }));
  return [...offered, ...others].flatMap(({ base, name, place }): RowChange[] => {
    const id = sharedServiceId(base);
    // 'front' is stored as the JSON text '["anterior"]'; no place, or one without an entry, is
    // stored as null.
    const restriction = place && RESTRICTIONS[place];
    return [
      change('treatment_types', id, {
        name: base,
        restrictions: restriction ? JSON.stringify([restriction]) : null,
        ...times,
      }),
      change('treatment_types_translations', stableId('shared-service', base, 'ar_SY'), {
        treatment_type_id: id,
        locale: 'ar_SY',
        name,
        ...times,
      }),
    ];
  });
};

/** The catalogue of services that all clinics share. */
export const sharedRows = (calendar: Calendar, firstDay: number): RowChange[] =>
  services({ created_at: calendar.at(firstDay, 0), updated_at: calendar.at(firstDay, 0) });
