import { clinicsPartOf, isDerivedId } from '@quorvelane/domain/derivedIds';
import { perStore } from '../../store/perStore.ts';
import type { Store } from '../../store/store.ts';

const clinicsByPart = perStore(({ sqlite }) =>
  sqlite.prepare<[string, string], string>('select id from organizations where id >= ? and id < ?').pluck(),
);

/**
 * Whether a new row's id is one that only devices of another clinic derive (see `derivedIds.ts`). Ids from before they
 * began with their clinic's are nobody's, and may still arrive from devices that were offline.
 */
export const isForOtherClinic = (store: Store, id: string, organizationId: string | null): boolean => {
  if (!isDerivedId(id)) return false;
  const part = clinicsPartOf(id);
  const clinics = clinicsByPart(store).all(part, `${part}~`);
  return clinics.length > 0 && !clinics.some((clinic) => clinic === organizationId);
};
