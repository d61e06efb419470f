import { Constants, type Enum } from '@quorvelane/domain/enums';
import type { StoredRow } from '@quorvelane/domain/tables';
import { OPENS_BY_ITSELF } from '@quorvelane/domain/tips';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';

export const tipId = (type: Enum<'tip_type'>) => stableId('tip', type);

/** Lets the devices show the notes on what is new, also from data that were made before the newest of them. */
export const addMissingTips = (services: Services, now: Date): void => {
  const times = { created_at: now.toISOString(), updated_at: now.toISOString() };
  const changes = Constants.public.Enums.tip_type
    .filter((type) => !services.rows.read('tips', tipId(type)))
    .map((type): RowChange => {
      const row: Partial<StoredRow<'tips'>> = { type, intrusive: Number(OPENS_BY_ITSELF[type]), ...times };
      return { table: 'tips', id: tipId(type), row };
    });
  if (changes.length > 0) applyChanges(services, null, changes);
};
