/*
 * Opens accounts for those colleagues whose email has none yet, then introduces them and makes
 * them members of the clinic. The email decides who is new, so a repeated call with the same
 * people changes nothing. `users` is read by the same index as `fresh`, so neither may be
 * reordered or filtered in between.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Colleague } from '../sampleClinics/content/people.ts';
import { introduce } from '../sampleClinics/introduce.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChange } from '../sync/applyChange.ts';
import { emailOf, openAccounts } from './team.ts';

/**
 * How long ago those with `hasLeft` were disabled. They still get a membership row, only with
 * `disabled_at` set.
 */
const SINCE_LEFT_MS = 40 * DAY_MS;

/**
 * Takes in those who don't work there yet. They come when the clinic stands, so that older demonstrations get them too.
 */
export const hireColleagues = async (
  services: Services,
  clinicId: string,
  colleagues: readonly Colleague[],
  now: Date,
): Promise<void> => {
  const fresh = colleagues.filter((colleague) => !services.accounts.findAccount({ email: emailOf(colleague) }));
  if (fresh.length === 0) return;
  const users = openAccounts(services, fresh);
  const at = now.toISOString();
  const leftAt = new Date(now.getTime() - SINCE_LEFT_MS).toISOString();
  services.store.transaction(() => {
    introduce(services, fresh, users);
    for (const [index, { key, roles, hasLeft }] of fresh.entries()) {
      applyChange(services, null, {
        table: 'user_organization_associations',
        id: stableId('demo', clinicId, key, 'membership'),
        row: {
          organization_id: clinicId,
          user_id: users[index],
          roles: JSON.stringify(roles),
          disabled_at: hasLeft ? leftAt : null,
          created_at: at,
          updated_at: at,
        },
      });
    }
  });
};
