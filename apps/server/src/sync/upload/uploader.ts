import { RefusalCode } from '@quorvelane/domain/upload';
import { rightsOf } from '../../rights/rightsOf.ts';
import type { Rows } from '../../store/rows.ts';
import type { Uploader } from './judgeRow.ts';

/** Looks the uploader's rights up once for each clinic of a transaction. */
export const makeUploader = (rows: Rows, userId: string): Uploader => {
  const known = new Map<string, ReturnType<Uploader['rightsIn']>>();

  const lookUp = (organizationId: string): ReturnType<Uploader['rightsIn']> => {
    const rights = rightsOf(rows, userId, organizationId);
    if (rights) return rights;
    const wasMember = rows.find('user_organization_associations', { user_id: userId, organization_id: organizationId });
    return wasMember.length > 0
      ? { code: RefusalCode.Forbidden, reason: 'عضويتك في هذه العيادة معطّلة.' }
      : { code: RefusalCode.OtherClinic, reason: 'لا عضوية لك في هذه العيادة.' };
  };

  return {
    userId,
    rightsIn: (organizationId) => {
      const rights = known.get(organizationId) ?? lookUp(organizationId);
      known.set(organizationId, rights);
      return rights;
    },
  };
};
