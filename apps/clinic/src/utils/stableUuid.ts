import { derivedId } from '@quorvelane/domain/derivedIds';
import { sha256 } from './sha256';

/**
 * Makes the same UUID from the same text on all devices of a clinic. As the id of a row, it keeps two offline devices
 * from adding the same thing twice.
 */
export const stableUuid = async (organizationId: string, text: string): Promise<string> =>
  derivedId(organizationId, await sha256(text));
